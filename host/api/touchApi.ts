import type { Host } from '../Host';
import type { HostApi, MaybeElement, TouchCallback } from '../HostApi';
import { CanvasElement } from '../scene/CanvasElement';
import { Element } from '../scene/Element';
import { type TouchKind, TouchListeners } from '../touch/TouchListeners';

export type TouchApi = Pick<
  HostApi,
  | 'SAL_addClick'
  | 'SAL_addTouchDown'
  | 'SAL_addTouchUp'
  | 'SAL_addTouchMove'
  | 'SAL_addTouchCancel'
  | 'SAL_addTouchEnter'
  | 'SAL_removeClick'
  | 'SAL_removeTouchDown'
  | 'SAL_removeTouchUp'
  | 'SAL_removeTouchMove'
  | 'SAL_removeTouchCancel'
  | 'SAL_removeTouchEnter'
  | 'SAL_removeAllTouchEvent'
  | 'SAL_addTouchHover'
  | 'SAL_removeTouchHover'
  | 'SAL_addWheel'
  | 'SAL_removeWheel'
  | 'SAL_setElementMouseEnable'
  | 'SAL_setElementBlockTouch'
>;

/** Touch and wheel listeners, and what takes a touch. */
export function touchApi(_host: Host): TouchApi {
  return {
    SAL_addClick: adder('click'),
    SAL_addTouchDown: adder('down'),
    SAL_addTouchUp: adder('up'),
    SAL_addTouchMove: adder('move'),
    SAL_addTouchCancel: adder('cancel'),
    SAL_addTouchEnter: adder('enter'),
    SAL_removeClick: remover('click'),
    SAL_removeTouchDown: remover('down'),
    SAL_removeTouchUp: remover('up'),
    SAL_removeTouchMove: remover('move'),
    SAL_removeTouchCancel: remover('cancel'),
    SAL_removeTouchEnter: remover('enter'),
    SAL_addTouchHover: adder('hover'),
    SAL_removeTouchHover: remover('hover'),
    SAL_removeAllTouchEvent(element) {
      if (element instanceof Element) element.listeners?.clear();
    },
    SAL_setElementMouseEnable(element, enabled) {
      if (element instanceof Element) element.touchable = enabled;
    },
    SAL_setElementBlockTouch(element, blocks) {
      if (element instanceof Element) element.blocksTouch = blocks;
    },
    SAL_addWheel(canvas, callback) {
      if (canvas instanceof CanvasElement) canvas.wheelListeners.add(callback);
    },
    SAL_removeWheel(canvas, callback) {
      if (canvas instanceof CanvasElement) canvas.wheelListeners.delete(callback);
    },
  };
}

function adder(kind: TouchKind) {
  return (element: MaybeElement, callback: TouchCallback, parameter?: unknown, caller?: unknown): void => {
    if (!(element instanceof Element) || element.destroyed || !callback) return;
    element.listeners ??= new TouchListeners();
    element.listeners.add(kind, callback, caller, parameter);
  };
}

function remover(kind: TouchKind) {
  return (element: MaybeElement, callback: TouchCallback, caller?: unknown): void => {
    if (element instanceof Element) element.listeners?.remove(kind, callback, caller);
  };
}
