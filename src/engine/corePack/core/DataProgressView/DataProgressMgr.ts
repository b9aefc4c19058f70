import { across, down } from '../../../root/designPixels';
import { LSprite } from '../../../root/LSprite';
import { PublicWatch } from '../../../root/PublicWatch';
import { Tween } from '../../../root/Tween';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { SYSInterface } from '../../../sal/SYSInterface';
import { CoreObserver } from '../../CoreObserver';
import { changeText } from '../../data/changeText';
import { DataStore } from '../../data/DataStore';
import type { SystemValue } from '../../data/storyValues';
import { UIData } from '../../file/UIData';
import type { ValueBarRecord } from '../../file/valueBarRecord';
import { NqModel } from '../../NqModel';
import type { SavedBar } from '../../SaveLoad/SaveRecord';
import type { BarLook } from './barLook';
import { CircleProgress } from './CircleProgress';
import { FadeQueue } from './FadeQueue';
import { ProgressCustomUI } from './ProgressCustomUI';
import { ProgressView } from './ProgressView';
import { ResolvedBar } from './ResolvedBar';

/** How the bar stands, as saves know it. */
export const ProgressStatue = { NormalIn: 0, NormalOut: 1, Fadeing: 2, Outing: 3 } as const;

type Status = (typeof ProgressStatue)[keyof typeof ProgressStatue];

/** The system value that the bar shows. */
const MAIN_VALUE = 0;
const TOLD = 1;
const TOAST_TIME = 500;
/** Milliseconds of the host's time. */
const HIDE_DELAY = 1000;
const RETURN_DELAY = 1000;
/** Milliseconds of a fade that nobody is to see. */
const AT_ONCE = 1;

/** What the variable store tells of a changed system value. */
interface ValueChange {
  sysValue: SystemValue;
  conditionType?: string;
  changeVar?: unknown;
  isShowAni?: boolean | number;
  /** In fast-forward too. */
  isForced?: boolean | number;
}

interface Written {
  key: string | number;
}

interface Step {
  value: number;
  isQuick: boolean;
}

/**
 * The value bar: the meter of the work's main value. It comes when the value changes or the story asks for it, and goes
 * with a tap or a command.
 */
export class DataProgressMgr extends LSprite {
  private static _instance: DataProgressMgr | null = null;

  /** Whether the work has a value bar. */
  isOpenPlay = false;
  private _source: ValueBarRecord | null = null;
  private _bar: ResolvedBar | null = null;
  private _look!: BarLook;
  /** The value on show. */
  private _value: number | null = null;
  private _status: Status | null = null;
  private _isHeld = false;
  private _isInit = false;
  /** A scene is open, whose taps it must not take. */
  private _isOverScene = false;
  /** The values still to be shown, the first one being on its way. */
  private _steps: Step[] = [];
  private readonly _fades = new FadeQueue(this);
  private _slide?: Tween;
  private _hideTimer?: number;
  private _returnTimer?: number;
  /** What a save says of the bar, until it's built. */
  private _saved: SavedBar | null | undefined;
  /** Takes the taps while the bar can be tapped away. */
  private readonly _mask = new LSprite();
  private _ground?: LSprite;
  private _sides?: ProgressCustomUI;
  private _track?: ProgressView;

  private readonly _onValue = (change: ValueChange) => this._showChange(change);
  private readonly _onNumber = ({ key }: Written) => this._followNumber(key);
  private readonly _onText = ({ key }: Written) => this._followText(key);
  private readonly _onQuick = () => this.fadeOut();

  constructor() {
    super();
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_X, BASE_RATIO_Y } = WindowStatic;
    this.x = BASE_RATIO_X;
    this.y = BASE_RATIO_Y;
    this._mask.resizeWidthHeight(SCREEN_WIDTH, SCREEN_HEIGHT);
    this._mask.x = -BASE_RATIO_X;
    this._mask.addEventListener(LSprite.CLICK, () => this.fadeOut());
    this.addChild(this._mask);
    if (NqCommon.model === NqModel.RECORD) return;
    const { observe } = PublicWatch.instance;
    observe.watch(PublicWatch.CHANGE_SYS_VALUE, this._onValue);
    observe.watch(PublicWatch.CHANGE_VAR_VALUE, this._onNumber);
    observe.watch(PublicWatch.CHANGE_STRING_VALUE, this._onText);
    NqCommon.observer.watch('setQuick', this._onQuick);
  }

  static get instance(): DataProgressMgr {
    DataProgressMgr._instance ??= new DataProgressMgr();
    return DataProgressMgr._instance;
  }

  /** Ends the bar if there is one. */
  static end(): void {
    DataProgressMgr._instance?.dispose();
  }

  /** The codes in it are resolved once the bar is built. */
  get progressData(): ValueBarRecord | null {
    return this._bar?.record ?? this._source;
  }

  set progressData(bar: ValueBarRecord | null | undefined) {
    this._source = bar ?? null;
    this._bar = null;
  }

  get curValue(): number | null {
    return this._value;
  }

  get isInit(): boolean {
    return this._isInit;
  }

  /** The story has the bar shown: only the story hides it again. */
  get isHeld(): boolean {
    return this._isHeld;
  }

  /** Builds the bar, once the work's values and the look are there. */
  init(): void {
    const saved = this._saved;
    this._saved = undefined;
    if (saved !== undefined) {
      this._rebuild(saved);
      return;
    }
    const isFresh = this._value === null;
    if (isFresh) {
      // Before there is a bar that would show the change.
      const { start_value } = this._source!.value_area;
      DataStore.instance.setValue(DataStore.SYS_VAR, MAIN_VALUE, Number(start_value));
    }
    this._build(isFresh);
  }

  /** The bounds of a section, as texts. */
  analysisRange(section: number): [from: string, to: string] | undefined {
    this._endReturn();
    const { value_area, section_area } = this.progressData ?? {};
    if (!value_area || !section_area || !(section >= 0 && section < section_area.section_length))
      return undefined;
    const { section_list } = section_area;
    const from = section > 0 ? section_list[section - 1].section_value : value_area.min_value;
    return [String(from), String(section_list[section].section_value)];
  }

  getSectionName(section: number): string {
    return this.progressData?.section_area.section_list[section]?.section_name ?? '';
  }

  /** Shows a value, or without one the current value again. */
  refresh(value?: number | null, isQuick = false): void {
    if (!this.isOpenPlay || !this._isInit) return;
    const atOnce = isQuick || NqCommon.isQuickSkip;
    const shown = value == null || atOnce ? this._value! : value;
    const told = this._clamped(shown);
    const isAnimated = value != null && !atOnce;
    CircleProgress.instance.updateProgress(shown, isAnimated, told, this._sectionOf(told));
    this._value = shown;
    this._steps.push({ value: shown, isQuick: atOnce });
    if (this._steps.length === 1) this._goOn();
  }

  /** Shows the bar; for the story it stays until the story hides it. */
  fadeIn(isEvent = false, callback?: () => void, isForced = false): void {
    if (NqCommon.model === NqModel.RECORD) return;
    this._endReturn();
    if (!this._isInit || !this.isOpenPlay) {
      callback?.();
      return;
    }
    if (isEvent) this._hold(true);
    const { NormalIn, NormalOut, Fadeing } = ProgressStatue;
    // In fast-forward only what the story wants on show is seen.
    if (NqCommon.isQuickSkip && !this._isHeld && !isForced) this._stand(false, NormalOut, callback);
    else if (NqCommon.isQuickSkip || this._status === NormalIn || this._status === Fadeing) {
      this._stand(true, NormalIn, callback);
    } else {
      if (!this._fades.isRunning) this.alpha = 0;
      this._slideTo(this._shownTop);
      this._status = Fadeing;
      if (NqCommon.bAutoPlayStory) this._stopHiding();
      this._fades.add(1, this._fadeTime, () => {
        if (this._status === Fadeing) this._status = NormalIn;
        callback?.();
      });
    }
  }

  /** Hides the bar, unless the story holds it. The callback doesn't wait for the fade, which takes `time` ms. */
  fadeOut(callback?: () => void, isEvent = false, time?: number): void {
    if (!this._isInit || !this.isOpenPlay) {
      callback?.();
      return;
    }
    if (isEvent) this._hold(false);
    const { NormalOut, Outing } = ProgressStatue;
    if (this._status === Outing) {
      this._stand(false, NormalOut, callback);
      return;
    }
    if (this._isHeld) return;
    this._slideTo(this._hiddenTop);
    this._status = Outing;
    this._fades.add(0, time ?? this._fadeTime, () => {
      if (this._status === Outing) this._status = NormalOut;
    });
    callback?.();
  }

  /** The work begins again, with the bar hidden and at its start value. */
  reBackTitle(): void {
    if (!this.isOpenPlay || !this._isInit) return;
    this._hold(false);
    this.fadeOut(undefined, false, AT_ONCE);
    SALInterface.SAL_clearTimeout(this._returnTimer);
    this._returnTimer = SALInterface.SAL_setTimeout(() => this._endReturn(), RETURN_DELAY);
  }

  /** Null while the bar has no value. */
  save(): SavedBar | null {
    this._endReturn();
    if (this._value !== null) {
      return { status: this._status, isEventIn: this._isHeld, _currentValue: this._value };
    }
    if (!this._saved) return null;
    const { status, isEventIn, _currentValue } = this._saved;
    return { status, isEventIn, _currentValue };
  }

  /** Builds the bar anew, as a save has it; without one it's hidden and shows the value as the story knows it. */
  restore(saved: SavedBar | null): void {
    if (!this._isInit || !this.isOpenPlay) {
      this._saved = saved;
      return;
    }
    this._rebuild(saved);
    this.refresh(null, true);
  }

  /** Over a scene nobody taps it away: it goes by itself. */
  override __update(): void {
    super.__update();
    const isOverScene = SYSInterface.sys_isActive();
    if (isOverScene !== this._isOverScene) {
      this._isOverScene = isOverScene;
      this._mask.mouseThrough = isOverScene;
    }
    const isAtRest = this._status === ProgressStatue.NormalIn && this._steps.length === 0;
    if (isOverScene && isAtRest && !this._isHeld && this._hideTimer === undefined) this._hideSoon();
  }

  override dispose(): void {
    if (this._isDispose) return;
    const { observe } = PublicWatch.instance;
    observe.removeWatch(PublicWatch.CHANGE_SYS_VALUE, this._onValue);
    observe.removeWatch(PublicWatch.CHANGE_VAR_VALUE, this._onNumber);
    observe.removeWatch(PublicWatch.CHANGE_STRING_VALUE, this._onText);
    NqCommon.observer.removeWatch('setQuick', this._onQuick);
    SALInterface.SAL_clearTimeout(this._returnTimer);
    this._stopHiding();
    this._fades.clear();
    if (DataProgressMgr._instance === this) DataProgressMgr._instance = null;
    super.dispose();
  }

  // Building

  /** Draws the bar, hidden; at the beginning of a reading with its start value. */
  private _build(isFresh: boolean, changedNumber?: string | number): void {
    this._look = UIData.progress_ui as BarLook;
    // What the resolving writes is no change of the story's.
    this._bar = null;
    this._bar = new ResolvedBar(this._source!, isFresh, changedNumber);
    if (isFresh) this._takeValue(Number(this._bar.record.value_area.start_value));
    this._mask.y = -this._shownTop;
    this._hold(false);
    this._place(false);
    this._status = null;
    this._isInit = true;
    this._addParts();
  }

  private _rebuild(saved: SavedBar | null): void {
    this._stopReturn();
    this._stopHiding();
    this._takeApart();
    this._build(false);
    const { _currentValue, isEventIn, status } = saved ?? {};
    // The story may have gone on a little since the save.
    const known = DataStore.instance.getSysVar(MAIN_VALUE);
    this._takeValue(numberOf(known ? known.var_val : _currentValue));
    const { max_value, min_value } = this._limits;
    CircleProgress.instance.reSetMaxValue(max_value, min_value);
    this._hold(Boolean(isEventIn));
    const { NormalIn, Fadeing } = ProgressStatue;
    const isShown = status === NormalIn || status === Fadeing;
    if (this._isHeld || (isShown && !NqCommon.isQuickSkip)) this._stand(true, NormalIn);
  }

  private _takeApart(): void {
    this._steps = [];
    for (const part of [this._sides, this._track, this._ground]) if (part) this.removeChild(part);
  }

  private _addParts(): void {
    const { width, height, size_grid } = this._look.progressBg;
    const { src } = this._look.progressView;
    const { BASE_RATIO_SCALE, BASE_UI_WIDTH } = WindowStatic;
    const ground = new LSprite();
    const stretch = (extraHeight = 0) =>
      ground.sizeGrid(size_grid, width, height + extraHeight / BASE_RATIO_SCALE);
    ground.scale = BASE_RATIO_SCALE;
    ground.setAtlas(WindowStatic.PLAY_COMMON_UI, [src.x, src.y, src.w, src.h]);
    ground.x = across((BASE_UI_WIDTH - width) / 2);
    stretch();
    const { record } = this._bar!;
    const sides = new ProgressCustomUI();
    sides.init(record, this._look);
    this._track = new ProgressView();
    this._track.init(record, this._look, extraHeight => {
      stretch(extraHeight);
      sides.reSetProgressHeight(extraHeight);
    });
    this._ground = ground;
    this._sides = sides;
    for (const part of [ground, sides, this._track]) this.addChild(part);
  }

  /** The limits have changed: the bar is drawn anew, and shows its value at once. */
  private _replaceTrack(): void {
    this._steps = [];
    this.removeChild(this._track!);
    this._track = new ProgressView();
    this._track.init(this._bar!.record, this._look);
    this.addChild(this._track);
    const { max_value, min_value } = this._limits;
    CircleProgress.instance.reSetMaxValue(max_value, min_value);
    this._takeValue(this._storyValue);
    this.refresh(null, true);
  }

  // The return to the start

  /** What comes of the new reading finds the bar at its start. */
  private _endReturn(changedNumber?: string | number): void {
    if (this._returnTimer === undefined) return;
    this._stopReturn();
    this._stopHiding();
    this._takeApart();
    this._build(true, changedNumber);
    const { max_value, min_value } = this._limits;
    CircleProgress.instance.reSetMaxValue(max_value, min_value);
    this.refresh(null, true);
  }

  private _stopReturn(): void {
    SALInterface.SAL_clearTimeout(this._returnTimer);
    this._returnTimer = undefined;
  }

  // Values

  private _showChange(change: ValueChange): void {
    if (!this.isOpenPlay || !this._isInit) return;
    this._endReturn();
    this._sides!.showAutoText();
    const { sysValue, conditionType, changeVar, isShowAni } = change;
    const isForced = Boolean(change.isForced);
    this._value = numberOf(sysValue.var_val);
    const showValue = () => {
      this._takeValue(this._value!);
      this.refresh(this._value);
    };
    this.fadeIn(false, showValue, isForced);
    const isTold = this._bar!.record.animation_area.value_change_tips_status === TOLD || isShowAni;
    const text = isTold ? changeText(sysValue.key_name, conditionType, changeVar, sysValue.var_val) : null;
    if (text) CoreObserver.instance.toast(text, TOAST_TIME, 'center', isForced);
  }

  private _followNumber(key: string | number): void {
    this._endReturn(key);
    if (!this._isInit || !this._bar?.namesNumber(key)) return;
    const { max_value, min_value } = this._limits;
    this._bar = new ResolvedBar(this._source!, false, key);
    const limits = this._limits;
    if (limits.max_value !== max_value || limits.min_value !== min_value) this._replaceTrack();
    this._showTexts();
  }

  private _followText(key: string | number): void {
    this._endReturn();
    if (!this._isInit || !this._bar?.namesText(key)) return;
    this._bar = new ResolvedBar(this._source!);
    this._showTexts();
  }

  private _showTexts(): void {
    const { record } = this._bar!;
    this._sides!.refresh(record);
    for (const [at, { section_name }] of record.section_area.section_list.entries()) {
      this._track!.refreshSectionName(at, section_name);
    }
  }

  /** One value after the other, each to its end. */
  private _goOn(): void {
    const steps = this._steps;
    const [next] = steps;
    if (!next) {
      this._sides!.hiddenAutoText();
      return;
    }
    const done = () => {
      if (steps !== this._steps) return;
      if (NqCommon.bAutoPlayStory) {
        PublicWatch.instance.observe.notice('progressAniFinish');
        this._hideSoon();
      }
      steps.shift();
      this._goOn();
    };
    this._track!.refresh(next.value, done, next.isQuick);
  }

  private get _storyValue(): number {
    return numberOf(DataStore.instance.getSysVar(MAIN_VALUE)?.var_val);
  }

  private get _limits(): { max_value: number; min_value: number } {
    const { max_value, min_value } = this._bar!.record.value_area;
    return { max_value: Number(max_value), min_value: Number(min_value) };
  }

  private _clamped(value: number): number {
    const { max_value, min_value } = this._limits;
    const [low, high] = max_value > min_value ? [min_value, max_value] : [max_value, min_value];
    return Math.min(Math.max(value, low), high);
  }

  private _takeValue(value: number): void {
    this._value = this._clamped(value);
  }

  /** The name of the section that holds a value. */
  private _sectionOf(value: number): string {
    const { section_list } = this._bar!.record.section_area;
    const at = section_list.findIndex(({ section_value }) => Number(section_value) >= value);
    return section_list[at]?.section_name ?? ' ';
  }

  // Coming and going

  private get _shownTop(): number {
    return down(this._look.y) + WindowStatic.BASE_RATIO_Y;
  }

  private get _hiddenTop(): number {
    return this._shownTop + down(this._look.progressAni.aniMoveY);
  }

  private get _fadeTime(): number {
    return NqCommon.isQuickSkip ? AT_ONCE : this._look.progressAni.fadeInTime;
  }

  private _hold(isHeld: boolean): void {
    this._isHeld = isHeld;
    this._mask.mouseEnable = !isHeld;
  }

  private _slideTo(top: number): void {
    this._slide?.remove();
    this._slide = Tween.get(this).to({ y: top }, this._fadeTime);
  }

  /** Puts the bar there at once; answers what waited for fades that are dropped now. */
  private _place(isShown: boolean): (() => void)[] {
    this._slide?.remove();
    this._slide = undefined;
    const waiting = this._fades.clear();
    this.y = isShown ? this._shownTop : this._hiddenTop;
    this.alpha = isShown ? 1 : 0;
    this.visible = isShown;
    return waiting;
  }

  private _stand(isShown: boolean, status: Status, callback?: () => void): void {
    const waiting = this._place(isShown);
    this._status = status;
    for (const done of waiting) done();
    callback?.();
  }

  private _hideSoon(): void {
    this._stopHiding();
    this._hideTimer = SALInterface.SAL_setTimeout(() => {
      this._hideTimer = undefined;
      this.fadeOut();
    }, HIDE_DELAY);
  }

  private _stopHiding(): void {
    SALInterface.SAL_clearTimeout(this._hideTimer);
    this._hideTimer = undefined;
  }
}

const numberOf = (value: unknown): number => Number(value) || 0;
