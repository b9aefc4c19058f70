import type { Host } from '../Host';
import type { HostApi } from '../HostApi';

export type SceneApi = Pick<
  HostApi,
  | 'SAL_getCanvas'
  | 'SAL_setCanvas'
  | 'SAL_openDebugger'
  | 'SAL_setFPS'
  | 'SAL_globalUpdate'
  | 'SAL_getGlobalZoomRatio'
  | 'SALContainer'
  | 'SALShowContainer'
  | 'SALSprite'
  | 'SALButton'
  | 'SALGraphic'
  | 'SALColor'
  | 'SALAnimation'
  | 'SALWeather'
  | 'SAL_addElement'
  | 'SAL_removeElement'
  | 'SAL_setElementIndex'
  | 'SAL_getElementCount'
  | 'SAL_destroyElement'
  | 'SAL_setPosition'
  | 'SAL_setContainerOffset'
  | 'SAL_setElementSize'
  | 'SAL_setElementScale'
  | 'SAL_setElementOpacity'
  | 'SAL_setRotate'
  | 'SAL_setElementAnchor'
  | 'SAL_setElementVisible'
  | 'SAL_setElementMirrorType'
  | 'SAL_setElementClip'
  | 'SAL_ninePartDivide'
  | 'SAL_setMask'
  | 'SAL_resetElement'
  | 'SAL_setTransparencyFiltering'
  | 'SAL_setAnimationPlay'
  | 'SAL_getElementPosX'
  | 'SAL_getElementPosY'
  | 'SAL_getElementWidth'
  | 'SAL_getElementHeight'
  | 'SAL_getElementCurWidth'
  | 'SAL_getElementCurHeight'
  | 'SAL_manualGC'
  | 'SAL_getCapture'
>;

/** The canvas, pictures, shapes and containers, their tree, their properties and captures. */
export function sceneApi(_host: Host): SceneApi {
  throw new Error('not built yet');
}
