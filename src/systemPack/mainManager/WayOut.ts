import { TapWatch } from '../../engine/root/TapWatch';
import { BaseEventManagerT } from '../eventManager/BaseEventManagerT';
import { ComponentTypeEnum } from '../interface/CultivateInterface';
import { Container } from '../middleWidget/Container';
import type { CultivateDisplayObject, Point } from '../middleWidget/CultivateDisplayObject';
import type { ListView } from '../middleWidget/list/ListView';
import type { ScrollView } from '../middleWidget/ScrollView';
import type { UIBaseView } from '../middleWidget/UIBaseView';
import type { ShopWin } from '../ShopWin/ShopWin';
import { AuthorLog } from '../tool/error/AuthorLog';
import { SystemViewStatic } from '../tool/SystemViewStatic';
import type { SceneManager } from './SceneManager';

const { LISTVIEW, SHOPWIN, TEXTVIEW } = ComponentTypeEnum;

/**
 * Where nothing can be tapped, in a scene or beside it, and no script runs, any tap closes it: its author has left no other
 * way out. Only what lies below the reader's own scenes stays.
 */
export class WayOut {
  /** One of the reader's own lies above. The tap that closes that is none on this one. */
  private _isBelow = false;

  constructor(private readonly _scene: SceneManager) {
    const { stage } = _scene;
    const glass = new Container();
    stage.addChild(glass);
    glass.setWH(stage.width, stage.height);
    glass.mouseThrough = true;
    // Whoever scrolls a list reads on in it.
    const tap = new TapWatch();
    glass.touchDown((touch: Point) => tap.press(touch, isGlidingAt(seenAt(touch), _scene.view)));
    glass.touchMove((touch: Point) => tap.follow(touch));
    glass.click((touch: Point) => {
      tap.follow(touch);
      if (!tap.isTap || this._isBelow || !this.isNeeded) return;
      if (buttonsBeside(_scene).length === 0) this.take();
    });
  }

  get isNeeded(): boolean {
    const { isAtRest, view } = this._scene;
    return isAtRest && !isBusy(this._scene) && buttonsIn(this._scene, view).length === 0;
  }

  take(): void {
    AuthorLog.within(this._scene, () => AuthorLog.tell('nothing in the scene leads on'));
    this._scene.closeScene(null, true);
  }

  /** Noted before the next tap: one that closes a scene above comes to this one, too. */
  endFrame(): void {
    this._isBelow = !this._scene.isSys && this._scene.mainManger.hasHoverButton();
  }
}

/**
 * What a scene leaves free of the one that has opened it, where it's a part of that, as a purse is one of a map: nothing there
 * waits for its end. It stays as long as the reader can go on beside it.
 */
function buttonsBeside({ opener, mainManger, isModal, view }: SceneManager): UIBaseView[] {
  const script = BaseEventManagerT.dic.getValue(opener);
  const whole = mainManger.updateModel.find(scene => scene === script?.gameMgr?.sceneManager);
  if (!whole?.endsWith(script!) || isModal) return [];
  const covers = (view.childList as UIBaseView[]).flatMap(coversIn);
  const isFree = (button: UIBaseView) => {
    const middle = pointOf(button, 0.5);
    return isOver(view.parent!, middle) && !covers.some(cover => isOver(cover, middle));
  };
  return [...buttonsIn(whole, whole.view), ...buttonsBeside(whole)].filter(isFree);
}

/**
 * What can be tapped to some effect, of a widget and all that is in it. A list counts as one: its rows are scrolled. What is
 * hidden in a busy scene may come back.
 */
function buttonsIn(scene: SceneManager, widget: UIBaseView): UIBaseView[] {
  const { visible, clickEvents = '', $type } = widget;
  if (!visible && !isBusy(scene)) return [];
  const within = (widget.childList as UIBaseView[]).flatMap(child => buttonsIn(scene, child));
  if ($type === LISTVIEW && (within.length > 0 || showsButton(scene, widget as ListView))) return [widget];
  return scene.getEvent(clickEvents) ? [widget, ...within] : within;
}

/** Whether a row can be picked, and a button shows only while the value of the pick says so. */
function showsButton(scene: SceneManager, { bindSelectKey: key, numItems }: ListView): boolean {
  if (!key || numItems === 0) return false;
  const isButton = ({ clickEvents = '' }: UIBaseView) => scene.getEvent(clickEvents);
  const isShownByPick = ({ visible, $followed }: UIBaseView) =>
    !visible && $followed?.get('visible')?.text.includes(key);
  return isSomeIn(scene.view, each => isShownByPick(each) && isSomeIn(each, isButton));
}

/** Whether this holds for a widget, or for one in it. */
function isSomeIn(widget: UIBaseView, holds: (each: UIBaseView) => unknown): boolean {
  return Boolean(holds(widget)) || (widget.childList as UIBaseView[]).some(child => isSomeIn(child, holds));
}

/** Whether a list in it does, there. */
const isGlidingAt = (point: Point, view: UIBaseView) =>
  isSomeIn(view, each => (each as Partial<ScrollView>).isGliding && isOver(each, point));

/** Whether it answers a tap, or a showcase in it is still to come or runs scripts of its own. */
const isBusy = ({ isAnswering, view }: SceneManager) =>
  isAnswering || isSomeIn(view, each => (each as Partial<ShopWin>).isWorking);

/** What hides a scene below, or takes its taps. Texts, groups and showcases are clear, unless their author wants a ground. */
function coversIn(widget: UIBaseView): UIBaseView[] {
  const { $type, visible, touchEable, mouseThrough, backgroundColor } = widget;
  if (!visible || !touchEable || mouseThrough) return [];
  if (backgroundColor || Number(widget.getDataSource()?.interceptEvent)) return [widget];
  if ($type === TEXTVIEW) return [];
  const isGroup = widget.constructor === Container || $type === SHOPWIN;
  return isGroup ? (widget.childList as UIBaseView[]).flatMap(coversIn) : [widget];
}

function isOver(widget: CultivateDisplayObject, { x, y }: Point): boolean {
  const [start, end] = [pointOf(widget, 0), pointOf(widget, 1)];
  return x > start.x && x < end.x && y > start.y && y < end.y;
}

/** A touch in the units of widgets. */
function seenAt({ x, y }: Point): Point {
  const { BASE_RATIO_SCALE: scale } = SystemViewStatic;
  return { x: x / scale, y: y / scale };
}

/** Where this part of a widget's width and height is seen. */
function pointOf(widget: CultivateDisplayObject, part: number): Point {
  let [x, y] = [widget.innerWidth * part, widget.innerHeight * part];
  for (let each: CultivateDisplayObject | null = widget; each; each = each.parent) {
    x = each.x + x * each.scaleX;
    y = each.y + y * each.scaleY;
  }
  return { x, y };
}
