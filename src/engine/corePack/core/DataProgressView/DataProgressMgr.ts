import { LSprite } from '../../../root/LSprite';
import { PublicWatch } from '../../../root/PublicWatch';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SYSInterface } from '../../../sal/SYSInterface';
import { CoreObserver } from '../../CoreObserver';
import { changeText } from '../../data/changeText';
import { DataStore } from '../../data/DataStore';
import type { SystemValue } from '../../data/storyValues';
import { UIData } from '../../file/UIData';
import type { ValueBarRecord } from '../../file/valueBarRecord';
import { NqModel } from '../../NqModel';
import type { SavedBar } from '../../SaveLoad/SaveRecord';
import { BarPicture } from './BarPicture';
import { AT_ONCE, BarPresence, isShownIn } from './BarPresence';
import type { BarLook } from './barLook';
import { CircleProgress } from './CircleProgress';
import { ResolvedBar } from './ResolvedBar';
import { ReturnToStart } from './ReturnToStart';

/** The system value that the bar shows. */
const MAIN_VALUE = 0;
const TOLD = 1;
const TOAST_TIME = 500;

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

/** The value bar, the meter of the work's main value: it comes whenever that changes, or when the story wants it. */
export class DataProgressMgr extends LSprite {
  private static _instance: DataProgressMgr | null = null;

  /** Whether the work has a value bar. */
  isOpenPlay = false;
  private _source: ValueBarRecord | null = null;
  private _bar: ResolvedBar | null = null;
  private _picture: BarPicture | null = null;
  private readonly _presence = new BarPresence(this);
  /** What comes of a new reading finds the bar at its start. */
  private readonly _return = new ReturnToStart(changedNumber => this._startAgain(changedNumber));
  /** The value on show. */
  private _value: number | null = null;
  /** What a save says of the bar, until it's built. */
  private _saved: SavedBar | null | undefined;

  private readonly _onValue = (change: ValueChange) => this._showChange(change);
  private readonly _onNumber = ({ key }: Written) => this._followNumber(key);
  private readonly _onText = ({ key }: Written) => this._followText(key);
  /** The reader fast-forwards. An article has a haste of its own, which leaves the bar alone. */
  private readonly _onQuick = () => this.fadeOut();
  /** The story may begin to go on by itself while the bar is there. */
  private readonly _onAutoPlay = () => {
    if (NqCommon.bAutoPlayStory && this._picture) this._presence.leaveAlone(this._picture.isAtRest);
  };

  constructor() {
    super();
    const { BASE_RATIO_X, BASE_RATIO_Y } = WindowStatic;
    this.x = BASE_RATIO_X;
    this.y = BASE_RATIO_Y;
    if (NqCommon.model === NqModel.RECORD) return;
    const { observe } = PublicWatch.instance;
    observe.watch(PublicWatch.CHANGE_SYS_VALUE, this._onValue);
    observe.watch(PublicWatch.CHANGE_VAR_VALUE, this._onNumber);
    observe.watch(PublicWatch.CHANGE_STRING_VALUE, this._onText);
    NqCommon.observer.watch('setQuick', this._onQuick);
    NqCommon.observer.watch('bAutoPlayStory', this._onAutoPlay);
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
    return this._picture !== null;
  }

  /** The story has the bar shown: only the story hides it again. */
  get isHeld(): boolean {
    return this._presence.isHeld;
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
    this._return.end();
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
    if (!this._isThere) return;
    const atOnce = isQuick || NqCommon.isQuickSkip;
    const shown = value == null || atOnce ? this._value! : value;
    const told = this._bar!.clamped(shown);
    const isAnimated = value != null && !atOnce;
    CircleProgress.instance.updateProgress(shown, isAnimated, told, this._bar!.sectionOf(told));
    this._value = shown;
    this._picture!.show(shown, atOnce);
  }

  /** Shows the bar; for the story it stays until the story hides it. */
  fadeIn(isEvent = false, callback?: () => void, isForced = false): void {
    if (NqCommon.model === NqModel.RECORD) return;
    this._return.end();
    if (!this._isThere) {
      callback?.();
      return;
    }
    if (isEvent) this._presence.hold(true);
    this._presence.come(callback, isForced);
  }

  /** Hides the bar, unless the story holds it. The callback doesn't wait for that. */
  fadeOut(callback?: () => void, isEvent = false): void {
    if (!this._isThere) {
      callback?.();
      return;
    }
    if (isEvent) this._presence.hold(false);
    this._presence.leave(callback);
  }

  /** The work begins again, with the bar hidden and at its start value. */
  reBackTitle(): void {
    if (!this._isThere) return;
    this._presence.hold(false);
    this._presence.leave(undefined, AT_ONCE);
    this._return.begin();
  }

  /** Null while the bar has no value. */
  save(): SavedBar | null {
    this._return.end();
    if (this._value !== null) {
      const { status, isHeld } = this._presence;
      return { status, isEventIn: isHeld, _currentValue: this._value };
    }
    if (!this._saved) return null;
    const { status, isEventIn, _currentValue } = this._saved;
    return { status, isEventIn, _currentValue };
  }

  /** Builds the bar anew, as a save has it; without one it's hidden and shows the value as the story knows it. */
  restore(saved: SavedBar | null): void {
    if (!this._isThere) {
      this._saved = saved;
      return;
    }
    this._rebuild(saved);
    this.refresh(null, true);
  }

  override __update(): void {
    super.__update();
    if (this._picture) this._presence.standOver(SYSInterface.sys_isActive(), this._picture.isAtRest);
  }

  override dispose(): void {
    if (this._isDispose) return;
    const { observe } = PublicWatch.instance;
    observe.removeWatch(PublicWatch.CHANGE_SYS_VALUE, this._onValue);
    observe.removeWatch(PublicWatch.CHANGE_VAR_VALUE, this._onNumber);
    observe.removeWatch(PublicWatch.CHANGE_STRING_VALUE, this._onText);
    NqCommon.observer.removeWatch('setQuick', this._onQuick);
    NqCommon.observer.removeWatch('bAutoPlayStory', this._onAutoPlay);
    this._return.drop();
    this._presence.dispose();
    if (DataProgressMgr._instance === this) DataProgressMgr._instance = null;
    super.dispose();
  }

  // Building

  /** Draws the bar, hidden; at the beginning of a reading with its start value. */
  private _build(isFresh: boolean, changedNumber?: string | number): void {
    // What the resolving writes is no change of the story's.
    this._bar = null;
    this._bar = new ResolvedBar(this._source!, isFresh, changedNumber);
    const { record } = this._bar;
    if (isFresh) this._takeValue(Number(record.value_area.start_value));
    const look = UIData.progress_ui as BarLook;
    this._presence.begin(look);
    if (this._picture) this.removeChild(this._picture);
    this._picture = new BarPicture(record, look, () => this._hasShown());
    this.addChild(this._picture);
  }

  private _rebuild(saved: SavedBar | null): void {
    this._return.drop();
    this._build(false);
    const { _currentValue, isEventIn, status } = saved ?? {};
    // The story may have gone on a little since the save.
    const known = DataStore.instance.getSysVar(MAIN_VALUE);
    this._takeValue(numberOf(known ? known.var_val : _currentValue));
    this._limitGauge();
    this._presence.hold(Boolean(isEventIn));
    if (isEventIn || (isShownIn(status) && !NqCommon.isQuickSkip)) this._presence.show();
  }

  /** The work has begun again. */
  private _startAgain(changedNumber?: string | number): void {
    this._build(true, changedNumber);
    this._limitGauge();
    this.refresh(null, true);
  }

  private _limitGauge(): void {
    const { min, max } = this._bar!.limits;
    CircleProgress.instance.reSetMaxValue(max, min);
  }

  // Values

  private _showChange(change: ValueChange): void {
    if (!this._isThere) return;
    this._return.end();
    const { sysValue, conditionType, changeVar, isShowAni } = change;
    const isForced = Boolean(change.isForced);
    // The others, such as the reader's money, have nothing to do with the bar.
    const isShown = Number(sysValue.index) === MAIN_VALUE;
    if (isShown) this._showValue(numberOf(sysValue.var_val), isForced);
    const isToldByBar = isShown && this._bar!.record.animation_area.value_change_tips_status === TOLD;
    const isTold = isToldByBar || isShowAni;
    const text = isTold ? changeText(sysValue.key_name, conditionType, changeVar, sysValue.var_val) : null;
    if (text) CoreObserver.instance.toast(text, TOAST_TIME, 'center', isForced);
  }

  private _showValue(value: number, isForced: boolean): void {
    this._picture!.announce();
    this._value = value;
    const show = () => {
      this._takeValue(this._value!);
      this.refresh(this._value);
    };
    this.fadeIn(false, show, isForced);
  }

  private _followNumber(key: string | number): void {
    this._return.end(key);
    if (!this._picture || !this._bar?.namesNumber(key)) return;
    const before = this._bar.limits;
    this._bar = new ResolvedBar(this._source!, false, key);
    const { record, limits } = this._bar;
    if (limits.max !== before.max || limits.min !== before.min) {
      this._picture.replaceTrack(record);
      this._limitGauge();
      this._takeValue(numberOf(DataStore.instance.getSysVar(MAIN_VALUE)?.var_val));
      this.refresh(null, true);
    }
    this._picture.showTexts(record);
  }

  private _followText(key: string | number): void {
    this._return.end();
    if (!this._picture || !this._bar?.namesText(key)) return;
    this._bar = new ResolvedBar(this._source!);
    this._picture.showTexts(this._bar.record);
  }

  /** A value is on show: in auto-play the story goes on, and the bar leaves by itself. */
  private _hasShown(): void {
    if (!NqCommon.bAutoPlayStory) return;
    PublicWatch.instance.observe.notice('progressAniFinish');
    this._presence.leaveSoon();
  }

  private _takeValue(value: number): void {
    this._value = this._bar!.clamped(value);
  }

  /** Whether there is a bar that can be shown. */
  private get _isThere(): boolean {
    return this.isOpenPlay && this._picture !== null;
  }
}

const numberOf = (value: unknown): number => Number(value) || 0;
