import { CoreType } from '../../../config/CoreType';
import { LSprite } from '../../../root/LSprite';
import type { CommandRecord } from '../../createScript/chapterScript';
import { makeEvent } from '../../createScript/makeEvent';
import type { DataObserver } from '../../data/DataObserver';
import { ChapterInfoList } from '../../file/ChapterInfoList';
import type { RoleEntry } from '../../file/RoleList';
import { UIData } from '../../file/UIData';
import type { BaseCore } from '../BaseCore';
import type { ShowText } from '../cmdEvent/ShowText';
import { HalfCoreStatic, type Pose } from './HalfCoreStatic';
import type { FiguresLook } from './halfLook';
import { PICTURE_SCALE, type Poses, posesOf } from './poses';

type Done = (() => void) | null;

/** By the position that lines name. */
const SIDES: readonly string[] = [
  HalfCoreStatic.TALK_LEFT,
  HalfCoreStatic.TALK_CENTER,
  HalfCoreStatic.TALK_RIGHT,
];

const { TALK_NONE, TALK_LEFT, TALK_CENTER, TALK_RIGHT } = HalfCoreStatic;
const { TALK_STATUS_NONE, TALK_STATUS_LISTEN, TALK_STATUS_TALKING } = HalfCoreStatic;

/** Places among the figures. */
const LISTENING = 0;
const TALKING = 10;

/** The view that makes the figures and carries their notices. */
interface FigureOwner {
  readonly viewCore: BaseCore;
  readonly observer: Pick<DataObserver, 'notice'>;
}

/** What the oldest saves keep of a figure. */
export interface SavedFigure {
  _textEvent: CommandRecord;
  _talkPos: string;
  _lastTalkPos: string;
  _currentTalkStatus: string;
  _roleId: string;
  _tempZIndex: number | null;
}

/**
 * A side role as a single picture that steps through the poses of its side. Its owner puts it on a layer, calls
 * `update` once per frame and `checkStatus` on the others when one speaks, and listens on the view's bus: the figure
 * says when its line may be shown, and when it wants to be taken away.
 */
export class SupportRole extends LSprite {
  /** It stands as a save has it: its picture changes nothing when it comes. */
  isRestore = false;
  private _talkPos: string = TALK_NONE;
  private _lastTalkPos: string = TALK_NONE;
  private _currentTalkStatus: string = TALK_STATUS_NONE;
  /** The place among the figures that `update` gives it. */
  private _tempZIndex: number | null = null;
  private _textEvent: ShowText | null = null;
  private _readyCallBack: Done = null;
  /** Milliseconds of a change of pose. */
  private readonly _actTime: number;
  private readonly _show_animation: boolean;

  constructor(
    readonly roleData: RoleEntry,
    private _roleId: string,
    private readonly _view: FigureOwner,
  ) {
    super();
    const look = UIData.coreUiData(CoreType.HALFCORE) as FiguresLook | undefined;
    this._actTime = look?.animation?.supportRoleActTime ?? 0;
    const chapter = ChapterInfoList.instance.getChapterInfo(_view.viewCore.chapterId);
    this._show_animation = chapter?.show_animation ?? true;
    this.setAnchor(0.5, 0.5);
    this.addEventListener(LSprite.LOAD_COMPLETE, this.loadHalfComplete, this);
  }

  get roleId(): string {
    return this._roleId;
  }

  get talkPos(): string {
    return this._talkPos;
  }

  /** The side before the current line. */
  get lastTalkPos(): string {
    return this._lastTalkPos;
  }

  /** Called whenever a picture has loaded. */
  set readyOk(callback: Done) {
    this._readyCallBack = callback;
  }

  /** Speaks a line, as soon as its picture is there. */
  talk(line: ShowText): void {
    this.isRestore = false;
    this._textEvent = line;
    this._lastTalkPos = this._talkPos;
    this.setStatus();
    if (line.rolePic) this.src = line.rolePic;
    else this.loadHalfComplete();
  }

  loadHalfComplete(): void {
    if (this.isRestore) return;
    this._readyCallBack?.();
    if (this._lastTalkPos === TALK_NONE) {
      this.start();
      this.listen();
    } else if (this._currentTalkStatus === TALK_STATUS_LISTEN) this.ready(true, () => this.readyTalk());
    else this.readyTalk();
    this._turn();
  }

  /** Another figure speaks: this one makes room, listens or leaves. */
  checkStatus(speaker: SupportRole): void {
    this._lastTalkPos = this._talkPos;
    if (speaker.talkPos === TALK_CENTER) this.clearRole();
    else if (speaker.talkPos === this._talkPos) this.moveToStart(false, () => this.clearRole());
    else if (speaker.lastTalkPos === TALK_NONE) {
      if (this._talkPos === TALK_CENTER)
        this._talkPos = speaker.talkPos === TALK_LEFT ? TALK_RIGHT : TALK_LEFT;
      this.moveToListen();
    } else this.listen(true);
  }

  checkLeftFadeOut(speaker: SupportRole): void {
    if (speaker !== this && this._talkPos === TALK_LEFT) this.clearRole();
  }

  checkRightFadeOut(speaker: SupportRole): void {
    if (speaker !== this && this._talkPos === TALK_RIGHT) this.clearRole();
  }

  fadeOutSence(now: boolean): void {
    if (now) this.clearRole();
  }

  /** Asks to be taken away. */
  clearRole(): void {
    this._view.observer.notice(HalfCoreStatic.DELETE_ROLE, this);
  }

  /** Says that the line may be shown, if it has a text. */
  showText(): void {
    if (this._textEvent?.text?.trim()) this._view.observer.notice(HalfCoreStatic.SHOW_TALK_MSG, this);
  }

  // Poses. Each leads on to the next one, up to talking, unless it is asked for alone.

  start(isOut = false, callBack?: Done): void {
    if (isOut) this.setAct(this._poses.start, callBack);
    else this.setStart(this._poses.start);
  }

  listen(isOut = false, callBack?: Done, now = false): void {
    this.setAct(
      this._poses.listen,
      () => {
        this._tempZIndex = LISTENING;
        if (isOut) callBack?.();
        else this.ready(false, callBack, now);
      },
      now,
    );
  }

  ready(isOut = false, callBack?: Done, now = false): void {
    this.setAct(
      this._poses.ready,
      () => {
        if (isOut) callBack?.();
        else this.readyTalk(now, callBack);
      },
      now,
    );
  }

  readyTalk(now = false, callBack?: Done): void {
    this._tempZIndex = TALKING;
    this._currentTalkStatus = TALK_STATUS_TALKING;
    this.setAct(
      this._poses.talk,
      () => {
        this.showText();
        callBack?.();
      },
      now,
    );
  }

  moveToStart(now = false, callBack?: Done): void {
    this.setAct(this._poses.start, callBack, now);
  }

  /** Steps back, unless it listens already. */
  moveToListen(now = false, callBack?: Done): void {
    if (this._currentTalkStatus === TALK_STATUS_LISTEN) return;
    this._turn();
    this._currentTalkStatus = TALK_STATUS_LISTEN;
    this.ready(true, () => {
      this._tempZIndex = LISTENING;
      this.listen(true, callBack, now);
    });
  }

  /** Stands in a pose at once. */
  setStart(pose: Pose): void {
    this._put(pose, pose.scale);
    this.mirror = pose.mirror;
  }

  /** Takes a pose. */
  setAct(pose: Pose, callBack?: Done, now = false): void {
    const scale = pose.scale * PICTURE_SCALE;
    const stand = () => {
      this._put(pose, scale);
      callBack?.();
    };
    const time = now || !this._show_animation ? 0 : this.paced(this._actTime);
    if (time <= 0) {
      stand();
      return;
    }
    const { x, y, opacity } = pose;
    const change = [
      this.getMoveToAct(x, y, time),
      this.getFadeToAct(opacity, time),
      this.getScaleToAct(scale, time),
    ];
    this.runActGroup(this.getGroup(change), stand);
  }

  /** Takes the side that the line names. */
  setStatus(): void {
    this._talkPos = SIDES[this._textEvent?.status ?? -1] ?? this._talkPos;
  }

  /** Once per frame. */
  update(): void {
    if (this._tempZIndex === null) return;
    if (this._tempZIndex !== this.zIndex) this.zIndex = this._tempZIndex;
    this._tempZIndex = null;
  }

  save(): SavedFigure | null {
    if (!this._textEvent) return null;
    return {
      _textEvent: this._textEvent.save(),
      _talkPos: this._talkPos,
      _lastTalkPos: this._lastTalkPos,
      _currentTalkStatus: this._currentTalkStatus,
      _roleId: this._roleId,
      _tempZIndex: this._tempZIndex,
    };
  }

  restore(record: SavedFigure): void {
    this.isRestore = true;
    this._talkPos = record._talkPos;
    this._lastTalkPos = record._lastTalkPos;
    this._currentTalkStatus = record._currentTalkStatus;
    this._roleId = record._roleId;
    this._tempZIndex = record._tempZIndex;
    const line = makeEvent(record._textEvent, this._view.viewCore, '') as ShowText;
    this._textEvent = line;
    if (!line.rolePic) return;
    this.src = line.rolePic;
    this._turn();
    this.listen(false, null, true);
  }

  private get _poses(): Poses {
    return posesOf(Math.max(SIDES.indexOf(this._talkPos), 0));
  }

  private _put({ x, y, opacity }: Pose, scale: number): void {
    this.x = x;
    this.y = y;
    this.alpha = opacity;
    this.scale = scale;
  }

  /** Looks towards the middle of the stage. */
  private _turn(): void {
    this.mirror = this._talkPos === TALK_LEFT || this._talkPos === TALK_NONE ? 1 : 0;
  }
}
