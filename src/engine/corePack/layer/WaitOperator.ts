/*
 * Puts hints for the awaited gestures on the screen and judges each touch until a gesture is met
 * or the story has moved on. A wait begins with startRun; setCondition and showTips come after it,
 * because startRun ends a wait that is still running and clears its hints. A press and its release
 * become one Gesture, which _check holds against the entries of the command. The match goes back
 * through selectIndex and finish of that command. Whether by a match, an update or disposal, a
 * wait closes through _end.
 */
import type { HostTouch } from '../../../../host/HostApi';
import { STATIC_RES } from '../../resources/STATIC_RES';
import { across, down } from '../../root/designPixels';
import { LSprite } from '../../root/LSprite';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';
import { SALInterface } from '../../sal/SALInterface';
import { wallTime } from '../../sal/wallTime';
import { CoreMgr } from '../CoreMgr';
import { type GestureEntry, WaitOperate } from '../core/cmdEvent/WaitOperate';
import type { GestureWait } from './stageLayers';

/** Screen pixels: a finger that moves less rests, and one that moves farther swipes. */
const RESTING = 5;
/**
 * From 5 to 20 pixels a touch is neither: 15 to the right fails a hold as well as a swipe.
 */
const SWIPE = 20;

/** The sheets of the hints: square frames along rows of eight, in design pixels. */
const FRAME = 300;
const COLUMNS = 8;

interface Sheet {
  name: string;
  rows: number;
  frames: number;
}

const swipe = (name: string): Sheet => ({ name, rows: 7, frames: 49 });
/**
 * sildeDir picks from this list, so its order of left, right, up, down has to match the distances
 * in _isMet.
 */
const SWIPES = [swipe('左滑'), swipe('右滑'), swipe('上滑'), swipe('下滑')];
const PINCHES: Sheet[] = [
  { name: '缩小', rows: 6, frames: 46 },
  { name: '放大', rows: 6, frames: 46 },
];

function sheetOf({ operateType, operatePara }: GestureEntry): Sheet | undefined {
  switch (operateType) {
    case WaitOperate.CLICK:
      return { name: '点击', rows: 6, frames: 46 };
    case WaitOperate.HOLD_DOWN:
      return { name: '长按', rows: 8, frames: 60 };
    case WaitOperate.SLIDE:
      return SWIPES[Number(operatePara.sildeDir)];
    case WaitOperate.DOUBLE_SCALE:
      return PINCHES[Number(operatePara.scalePara)];
    case WaitOperate.PAINT:
      return { name: '涂抹', rows: 7, frames: 46 };
    default:
      return undefined;
  }
}

/** What a finger did from its coming to its going. */
interface Gesture {
  down: HostTouch;
  /** Milliseconds that it rested; 0 for one that moved. */
  time: number;
  /** Screen pixels; 0 for one that rested. */
  moved: { x: number; y: number };
}

/** Shows which gestures the story waits for, and takes them. */
export class WaitOperator extends LSprite implements GestureWait {
  private readonly _operatorContainer = new LSprite();
  private _allGifs: LSprite[] = [];
  private _timers: number[] = [];
  private _condition: WaitOperate | null = null;
  /** How often each of the gestures was tapped. */
  private _taps: number[] = [];
  private _touchDownInfo: HostTouch | null = null;
  private _touchStartTime = 0;

  constructor() {
    super();
    this.visible = false;
    this._operatorContainer.resizeWidthHeight(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
    this.addChild(this._operatorContainer);
  }

  /** Nobody can hurry past what he has to do. */
  startRun(): void {
    this.stopRun();
    this.clearGifs();
    this.visible = true;
    NqCommon.holdQuick(this);
    const { container } = this._operatorContainer;
    SALInterface.SAL_addTouchDown(container, this._onDown, undefined, this);
    SALInterface.SAL_addTouchUp(container, this._onUp, undefined, this);
    SALInterface.SAL_addTouchCancel(container, this._forgetTouch, undefined, this);
  }

  stopRun(): void {
    // Being visible doubles as the sign that a wait is running, so a second call does nothing and
    // each holdQuick gets one releaseQuick.
    if (!this.visible) return;
    this.visible = false;
    this._condition = null;
    this._forgetTouch();
    NqCommon.releaseQuick(this);
    const { container } = this._operatorContainer;
    SALInterface.SAL_removeTouchDown(container, this._onDown, this);
    SALInterface.SAL_removeTouchUp(container, this._onUp, this);
    SALInterface.SAL_removeTouchCancel(container, this._forgetTouch, this);
  }

  setCondition(command: WaitOperate): void {
    this._condition = command;
    this._taps = command.data.map(() => 0);
  }

  /**
   * ShowGuideTime counts seconds: 2 shows the hint after 2000 ms, a missing or unreadable value
   * shows it at once, and a negative one shows none.
   */
  showTips(gestures: GestureEntry[]): void {
    for (const gesture of gestures) {
      const delay = Number.parseInt(String(gesture.ShowGuideTime), 10) || 0;
      if (delay === 0) this._createGif(gesture);
      else if (delay > 0) {
        this._timers.push(SALInterface.SAL_setTimeout(() => this._createGif(gesture), delay * 1000));
      }
    }
  }

  /**
   * Timers go too, or a delayed hint would turn up after its wait had ended.
   */
  clearGifs(): void {
    for (const timer of this._timers) SALInterface.SAL_clearTimeout(timer);
    for (const hint of this._allGifs) hint.dispose();
    this._timers = [];
    this._allGifs = [];
  }

  /** The story may go on without the gesture: by a recorder, or into another chapter. */
  override __update(): void {
    super.__update();
    const wait = this._condition;
    // The wait is also over when there is no core or it runs another command. _end empties
    // _condition, so this happens once for a wait.
    if (wait && (wait.finish || CoreMgr.instance.core?.current_cmd !== wait)) this._end();
  }

  override dispose(): void {
    if (this._isDispose) return;
    this._end();
    super.dispose();
  }

  private _end(): void {
    this.stopRun();
    this.clearGifs();
  }

  private _createGif(gesture: GestureEntry): void {
    const sheet = sheetOf(gesture);
    if (!sheet) return;
    const { left, right, top, bottom } = gesture.operateArea;
    const hint = new LSprite();
    hint.scale = WindowStatic.BASE_RATIO_SCALE;
    // Areas are in fractions of the screen: 0 to 0.5 has its middle at 0.25, and taking off half a
    // frame centres the hint there.
    hint.x = (left + right) / 2 - across(FRAME / 2);
    hint.y = (top + bottom) / 2 - down(FRAME / 2);
    hint.addEventListener(LSprite.LOAD_COMPLETE, () => {
      hint.initClipAnimation(FRAME, FRAME, COLUMNS, sheet.rows, sheet.frames, true);
      hint.runAnimation(1, 1, null, null, true);
    });
    hint.src = STATIC_RES.get(`engine/手势图集/${sheet.name}图集.png`);
    this._operatorContainer.addChild(hint);
    this._allGifs.push(hint);
  }

  private _onDown(touch: HostTouch): void {
    // With no press noted, the release that follows is ignored as well.
    if (this._condition?.core?.isHidden) return;
    this._touchDownInfo = touch;
    this._touchStartTime = wallTime();
  }

  private _forgetTouch(): void {
    this._touchDownInfo = null;
  }

  private _onUp(up: HostTouch): void {
    const down = this._touchDownInfo;
    this._touchDownInfo = null;
    if (!down) return;
    const moved = { x: up.x - down.x, y: up.y - down.y };
    // A shift of 3 across and 4 down still rests and keeps its time; 5 in one direction moves, and
    // the time becomes 0.
    const isResting = Math.abs(moved.x) < RESTING && Math.abs(moved.y) < RESTING;
    this._check(
      isResting
        ? { down, time: wallTime() - this._touchStartTime, moved: { x: 0, y: 0 } }
        : { down, time: 0, moved },
    );
  }

  /** Of several that one touch meets, the last one counts. */
  private _check(touch: Gesture): void {
    const wait = this._condition;
    if (!wait) return;
    let met = -1;
    // Goes through the entries to the end even after a match, as _isMet also counts the taps. The
    // area is tested first, so a tap outside it adds nothing.
    wait.data.forEach((entry, at) => {
      if (isWithin(touch.down, entry) && this._isMet(entry, at, touch)) met = at;
    });
    if (met < 0) return;
    this._end();
    // Set before finish, so that whoever sees the command finished finds the choice already there.
    wait.selectIndex = met;
    wait.finish = true;
  }

  private _isMet({ operateType, operatePara }: GestureEntry, at: number, { time, moved }: Gesture): boolean {
    const { clickNum, clickTime, sildeDir } = operatePara;
    switch (operateType) {
      case WaitOperate.CLICK:
        // A touch that began in the area counts, however long or far it went; without a clickNum
        // one is enough.
        return ++this._taps[at] >= (clickNum || 1);
      case WaitOperate.HOLD_DOWN:
        // A touch that moved has time 0 and is refused here even if clickTime asks for nothing.
        return time > 0 && time / 1000 >= (Number.parseInt(String(clickTime), 10) || 0);
      case WaitOperate.SLIDE:
        // A move of 60 to the right gives 60 at index 1 and nothing above 20 elsewhere; a slanting
        // move can pass for two directions.
        return [-moved.x, moved.x, -moved.y, moved.y][Number(sildeDir)] > SWIPE;
      case WaitOperate.PAINT:
        return Math.max(Math.abs(moved.x), Math.abs(moved.y)) > SWIPE;
      default:
        // One finger does for two, and a touch for what no player can take: the story must go on.
        return true;
    }
  }
}

/**
 * The edges belong to the area, so a touch at exactly 0.5 lies in both halves of the screen.
 */
function isWithin({ x, y }: HostTouch, { operateArea }: GestureEntry): boolean {
  const { left, right, top, bottom } = operateArea;
  const at = { x: x / WindowStatic.SCREEN_WIDTH, y: y / WindowStatic.SCREEN_HEIGHT };
  return left <= at.x && at.x <= right && top <= at.y && at.y <= bottom;
}
