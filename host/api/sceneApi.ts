/*
 * Builds the scene part of the host's call table as closures over one host: calls that make
 * elements, hang them into a tree, change them and read them back. Elements come in loosely typed,
 * so a call first checks them with `alive`, `isHolder` or `instanceof`, and a value that doesn't
 * fit is passed by or gets a fallback answer. What fits is handed to the element's own methods,
 * which hold the state. Captures go through the host's painter instead and need the host's first
 * canvas.
 */
import type { Host } from '../Host';
import type { HostApi, HostElement, MaybeElement } from '../HostApi';
import type { Surface } from '../Machine';
import { AnimationElement } from '../scene/AnimationElement';
import { ButtonElement } from '../scene/ButtonElement';
import { CanvasElement } from '../scene/CanvasElement';
import { ContainerElement } from '../scene/ContainerElement';
import { Element, ParentElement } from '../scene/Element';
import { GraphicElement } from '../scene/GraphicElement';
import { Masks } from '../scene/Masks';
import { ShowContainerElement } from '../scene/ShowContainerElement';
import { SpriteElement } from '../scene/SpriteElement';
import { WeatherElement } from '../scene/WeatherElement';

/**
 * Picked by name from HostApi, so the signatures are kept in one place and a name that HostApi
 * lacks doesn't compile.
 */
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
export function sceneApi(host: Host): SceneApi {
  const { machine } = host;
  // One instance serves the SAL_setMask calls of this table.
  const masks = new Masks(host);

  return {
    SAL_getCanvas: (id, fullScreen, width, height) =>
      new CanvasElement(host, machine.createSurface(id, fullScreen, width, height)),
    SAL_setCanvas: surface => new CanvasElement(host, asSurface(surface)),
    // `describe` takes null as well, so an absent or destroyed canvas logs an empty text instead
    // of throwing.
    SAL_openDebugger: canvas => machine.log(describe(alive(canvas))),
    SAL_setFPS: (canvas, rate) => {
      if (canvas instanceof CanvasElement) canvas.setRate(rate);
    },
    SAL_globalUpdate: (canvas, callback) => {
      // A left-out callback becomes null, which takes away the one set before.
      if (canvas instanceof CanvasElement) canvas.onFrame = callback ?? null;
    },
    SAL_getGlobalZoomRatio: () => 1,

    SALContainer: (width, height) => new ContainerElement(width, height),
    SALShowContainer: (width, height) => new ShowContainerElement(width, height),
    SALSprite: (url, onLoaded, onFailed) => {
      const sprite = new SpriteElement(host, onLoaded, onFailed);
      // Without an address nothing is loaded yet; SAL_resetElement can give the sprite its content
      // later through the same `reset`.
      if (url) sprite.reset(url);
      return sprite;
    },
    SALButton: (normalUrl, pressedUrl, caption, onLoaded, onFailed, bitmapFont) =>
      new ButtonElement(host, [normalUrl, pressedUrl, caption], onLoaded, onFailed, bitmapFont),
    SALGraphic: (type, geometry, color) => GraphicElement.make(type, geometry, color),
    // Three arguments make an opaque colour: (0, 200, 0) becomes red 0, green 200, blue 0, alpha
    // 255. The channels aren't checked for their range.
    SALColor: (red, green, blue, alpha = 255) => ({ red, green, blue, alpha }),
    SALAnimation: (frames, onLoaded, onFailed) => new AnimationElement(host, frames, onLoaded, onFailed),
    SALWeather: particleUrl => new WeatherElement(host, particleUrl),

    SAL_addElement: (parent, element) => {
      // A destroyed parent turns into null here and fails the holder check, so nothing can be hung
      // into it any more.
      const holder = alive(parent);
      if (!isHolder(holder)) return;
      // An inert shape is told its parent and isn't handed to `holder.add`. It has to be tested by
      // its kind, because the interface doesn't exist at run time.
      if (isInert(element)) element.setContainer(holder);
      else if (element instanceof Element && !element.destroyed) holder.add(element);
    },
    SAL_removeElement: (parent, element) => {
      // Only the classes are checked, not `destroyed`, so the removal is still passed on for an
      // element that is already destroyed.
      if (isHolder(parent) && element instanceof Element) parent.remove(element);
    },
    SAL_setElementIndex: (parent, element, index) => {
      const holder = alive(parent);
      const child = alive(element);
      if (!isHolder(holder) || !child) return;
      // An element that hangs elsewhere or nowhere is added to this holder first, since `reorder`
      // is meant for the holder's own children.
      if (child.parent !== holder) holder.add(child);
      holder.reorder(child, index);
    },
    // A value that can't hold children answers 0 here and not NO_ELEMENT, so callers can loop up
    // to the count without a check.
    SAL_getElementCount: parent => (isHolder(parent) ? parent.children.length : 0),
    SAL_destroyElement: element => {
      if (element instanceof Element || isInert(element)) element.destroy();
    },

    // The setters from here on share one pattern: `alive` gives null for what isn't a living
    // element, and `?.` then skips the call. The numbers are passed on as they come.
    SAL_setPosition: (element, x, y) => alive(element)?.setPosition(x, y),
    SAL_setContainerOffset: (container, x, y) => {
      if (container instanceof ContainerElement && !container.destroyed) container.setOffset(x, y);
    },
    SAL_setElementSize: (element, width, height) => alive(element)?.setSize(width, height),
    SAL_setElementScale: (element, x, y) => alive(element)?.setScale(x, y),
    SAL_setElementOpacity: (element, opacity) => alive(element)?.setOpacity(opacity),
    SAL_setRotate: (element, angle, centerX, centerY) => alive(element)?.setRotation(angle, centerX, centerY),
    SAL_setElementAnchor: (element, x, y) => alive(element)?.setAnchor(x, y),
    SAL_setElementVisible: (element, visible) => alive(element)?.setVisible(visible),
    SAL_setElementMirrorType: (element, type) => alive(element)?.setMirror(type),
    // The call names the size before the offset, while `clip` takes the offset first, so the order
    // changes on the way. Without an offset the clip starts at 0, 0.
    SAL_setElementClip: (element, width, height, x = 0, y = 0) => {
      if (element instanceof SpriteElement && !element.destroyed) element.clip(x, y, width, height);
    },
    SAL_ninePartDivide: (element, insets, width, height) => {
      // TypeScript carries the narrowing of `element` through this constant into the next line.
      // That works only as long as the parameter is never reassigned.
      const stretched = element instanceof SpriteElement || element instanceof ButtonElement;
      if (stretched && !element.destroyed) element.divide(insets, width, height);
    },
    SAL_setMask: (element, mask, material, onDone) => {
      const masked = alive(element);
      if (masked) masks.apply(masked, mask, material, onDone);
    },
    SAL_resetElement: (element, content) => alive(element)?.reset(content),
    SAL_setTransparencyFiltering: (element, option) => {
      // The option may be of another type than boolean; whatever is truthy switches the filtering
      // on.
      if (element instanceof SpriteElement || element instanceof ButtonElement) element.onlyOpaque = !!option;
    },
    SAL_setAnimationPlay: (animation, playing) => {
      if (animation instanceof AnimationElement) animation.playing = playing;
    },

    // `??` falls back for null and undefined only, so an element at position 0 answers 0.
    SAL_getElementPosX: element => alive(element)?.x ?? NO_ELEMENT,
    SAL_getElementPosY: element => alive(element)?.y ?? NO_ELEMENT,
    SAL_getElementWidth: element => alive(element)?.width ?? NO_ELEMENT,
    SAL_getElementHeight: element => alive(element)?.height ?? NO_ELEMENT,
    // The width after scaling: a width of 40 with a scaleX of 0.5 answers 20, while
    // SAL_getElementWidth still answers 40. Rotation isn't taken into account.
    SAL_getElementCurWidth: element => {
      const measured = alive(element);
      return measured ? measured.width * measured.scaleX : NO_ELEMENT;
    },
    SAL_getElementCurHeight: element => {
      const measured = alive(element);
      return measured ? measured.height * measured.scaleY : NO_ELEMENT;
    },

    SAL_manualGC: () => host.pictures.free(),
    SAL_getCapture: (elements, width, height) => {
      const canvas = host.canvases[0];
      // The comparisons are negated so that NaN is refused, too; `width < 1` would let it through.
      // The empty text tells the caller that there is no picture.
      if (!canvas || !(width >= 1) || !(height >= 1)) return '';
      // Takes one element as well as a list: both `a` and `[a]` become `[a]`. Deeper lists aren't
      // unpacked, and their inner arrays drop out together with absent and destroyed elements. The
      // order is kept.
      const parts = [elements].flat().filter(isAlive);
      return host.painter.capture(
        parts.map(part => part.view),
        canvas.surface.canvas,
        width,
        height,
      );
    },
  };
}

/** What queries answer for anything but an element. */
const NO_ELEMENT = -1;

/** Stands where an element is expected and draws nothing; it takes itself out of its parent. */
interface InertShape extends HostElement {
  readonly kind: 'shape';
  setContainer(parent: ParentElement): void;
  destroy(): void;
}

/**
 * Goes by the kind alone; null and undefined answer false through `?.`.
 */
function isInert(element: MaybeElement): element is InertShape {
  return element?.kind === 'shape';
}

/** The element, unless it's absent, destroyed or none of ours: those are passed by. */
function alive(element: MaybeElement): Element | null {
  // `instanceof` is false for null and undefined, so they need no check of their own.
  return element instanceof Element && !element.destroyed ? element : null;
}

/**
 * The same test as a type guard, so that `filter` yields a list typed as elements without null.
 */
function isAlive(element: MaybeElement): element is Element {
  return alive(element) !== null;
}

/** Buttons and animations are built of elements, too, but players can't put any into them. */
function isHolder(element: MaybeElement): element is CanvasElement | ContainerElement {
  return element instanceof ContainerElement || element instanceof CanvasElement;
}

/** Players that bring their own canvas handle its pointer themselves. */
function asSurface(canvas: unknown): Surface {
  // The cast isn't checked at run time. Because `dispose` does nothing, the canvas stays with
  // whoever brought it.
  return { canvas: canvas as HTMLCanvasElement, onPointer() {}, onWheel() {}, dispose() {} };
}

/** One line for each element, indented by its depth. */
function describe(element: Element | null, depth = 0): string {
  // Null can come only from the first call; the recursion passes on children of the tree.
  if (!element) return '';
  const { kind, x, y, width, height, index, visible } = element;
  // Two spaces for each level, so a grandchild of the first element starts with four. Visible
  // elements get no suffix.
  const line = `${'  '.repeat(depth)}${kind} at ${x}, ${y}, ${width} by ${height}, index ${index}${visible ? '' : ', hidden'}`;
  const children = element instanceof ParentElement ? element.children : [];
  // The parent's line comes before those of its children, and each child brings its whole subtree
  // before the next one begins. A leaf yields just its own line.
  return [line, ...children.map(child => describe(child, depth + 1))].join('\n');
}
