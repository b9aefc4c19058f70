import { TapWatch } from '../../engine/root/TapWatch';
import { BaseEventManagerT } from '../eventManager/BaseEventManagerT';
import { ComponentTypeEnum } from '../interface/CultivateInterface';
import { Container } from '../middleWidget/Container';
import type { CultivateDisplayObject, Point } from '../middleWidget/CultivateDisplayObject';
import type { UIBaseView } from '../middleWidget/UIBaseView';
import { AuthorLog } from '../tool/error/AuthorLog';
import { movementsOf } from '../tool/movement';
import type { SceneManager } from './SceneManager';

/**
 * Where nothing can be tapped and no script runs, any tap closes a scene: its author has left no other way out. Only
 * displays stay, and what lies below the reader's own scenes.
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
    glass.touchDown((touch: Point) => tap.press(touch));
    glass.click((touch: Point) => {
      tap.follow(touch);
      if (tap.isTap && !this._isBelow && this.isNeeded && !isDisplay(_scene)) this.take();
    });
  }

  get isNeeded(): boolean {
    const { isAtRest, view } = this._scene;
    return isAtRest && buttonsIn(this._scene, view).length === 0 && !hasWorkIn(view);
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
 * Whether a scene is a part of the one that has opened it, as a purse is one of a map: nothing there waits for its end, and
 * it leaves the buttons free.
 */
function isDisplay({ opener: number, mainManger, isModal, view }: SceneManager): boolean {
  const script = BaseEventManagerT.dic.getValue(number);
  const opener = mainManger.updateModel.find(scene => scene === script?.gameMgr?.sceneManager);
  if (!opener?.endsWith(script!) || isModal) return false;
  const buttons = buttonsIn(opener, opener.view);
  const covers = (view.childList as UIBaseView[]).filter(stopsTaps);
  // What moves below it comes out again.
  const isFree = (button: UIBaseView) =>
    movementsOf(button).length > 0 || !covers.some(cover => liesOver(cover, button));
  return isDisplay(opener) || (buttons.length > 0 && buttons.every(isFree));
}

/** What can be tapped to some effect, of a widget and all that is in it. A list counts as one: its rows are scrolled. */
function buttonsIn(scene: SceneManager, widget: UIBaseView): UIBaseView[] {
  const { visible, clickEvents = '', $type } = widget;
  if (!visible) return [];
  const within = (widget.childList as UIBaseView[]).flatMap(child => buttonsIn(scene, child));
  if ($type === ComponentTypeEnum.LISTVIEW && within.length > 0) return [widget];
  return scene.getEvent(clickEvents) ? [widget, ...within] : within;
}

/** Whether a showcase in it is still to come, or runs scripts of its own. */
function hasWorkIn(widget: CultivateDisplayObject): boolean {
  return Boolean((widget as { isWorking?: boolean }).isWorking) || widget.childList.some(hasWorkIn);
}

/** Texts never do. */
const stopsTaps = ({ $type, visible, touchEable, mouseThrough }: UIBaseView) =>
  visible && touchEable && !mouseThrough && $type !== ComponentTypeEnum.TEXTVIEW;

/** Whether one widget lies over the middle of another. */
function liesOver(upper: UIBaseView, lower: UIBaseView): boolean {
  const [start, middle, end] = [pointOf(upper, 0), pointOf(lower, 0.5), pointOf(upper, 1)];
  return middle.x > start.x && middle.x < end.x && middle.y > start.y && middle.y < end.y;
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
