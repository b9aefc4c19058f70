import { LSprite } from '../../../root/LSprite';
import { Tween } from '../../../root/Tween';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { NPromise } from '../../../utils/NPromise';
import { ChapterInfoList } from '../../file/ChapterInfoList';
import { UIData } from '../../file/UIData';
import { ShowText } from '../cmdEvent/ShowText';
import { EmotionFactory } from '../emotion/EmotionFactory';
import { ShakeTool } from '../Shake/ShakeTool';
import { HalfCoreStatic, type Pose } from './HalfCoreStatic';
import type { FiguresLook } from './halfLook';
import { PICTURE_SCALE, type Poses, posesOf } from './poses';
import type { SpeakerRecord } from './talkRecords';

/** What a figure does, or waits for: `needfadeIn` and `needToListen` enter as soon as their picture is there. */
export type FigureStatus = 'needfadeIn' | 'needToListen' | 'loadComplete' | 'talk' | 'listen';

const WIDE_PICTURE_SCALE = 1.7;
/** Where figures stand on the wide screen. */
const WIDE_Y = 0.6;

// Fractions of the screen's width that a walking figure covers with a step
const SPEAKER_STEP = 300 / 1080;
const LISTENER_STEP = 250 / 1080;

/** How deep a walking figure dips, twice a step, as a fraction of the screen's height. */
const DIP = 0.04;
const DIPS = 2;

/** Milliseconds of half a dip. */
const STEP_TIME = 300;
const WHOLE_STEP = 2 * DIPS * STEP_TIME;

/** Glides in place of walking. */
const FLOATING = 1;

const BLACK = [0, 0, 0];

/** A role's half-body figure: one picture that enters, listens, talks, walks to and fro, and leaves. */
export class OtherRole extends LSprite {
  roleId = '';
  status: FigureStatus = 'needfadeIn';
  /** Whether it enters and steps forward step by step. */
  needFadeInAni = false;
  needFadeOutAni = false;
  /** It walks: lines don't move it meanwhile. */
  simleShow = false;

  readonly show_animation: boolean;
  readonly sideFadeOutAnimation: boolean;
  readonly centerFadeOutAnimation: boolean;
  private readonly _sideBlack: boolean;
  private readonly _diffScale = NqCommon.isSpecialShowShowUI ? WIDE_PICTURE_SCALE : PICTURE_SCALE;
  /** Milliseconds of each change of pose. */
  private readonly _actTime: number;

  private _half: LSprite | null = null;
  private _talkData: SpeakerRecord | null = null;
  private _posData: Poses | null = null;
  private _lastActData: Pose | null = null;
  private _resolve: (() => void) | null = null;
  /** Counts the moves: one that begins ends the one under way. */
  private _moves = 0;
  private _isMoving = true;
  /** What begins as soon as the move under way is over. */
  private _afterMove: (() => void)[] = [];

  // A walk moves the picture across, up and down, and nearer or farther, side by side
  private halfLRTween?: Tween;
  private halfBTTween?: Tween;
  private hallFNTween?: Tween;

  constructor(chapterId: string) {
    super();
    const chapter = ChapterInfoList.instance.getChapterInfo(chapterId);
    this.show_animation = chapter?.show_animation ?? true;
    this.sideFadeOutAnimation = chapter?.sideFadeOutAnimation ?? false;
    this.centerFadeOutAnimation = chapter?.centerFadeOutAnimation ?? false;
    this._sideBlack = chapter?.sideBlack ?? false;
    const look = UIData.coreUiData(chapter?.expressionId ?? 0) as FiguresLook | undefined;
    this._actTime = look?.animation?.supportRoleActTime ?? 0;
  }

  /** The picture; image commands of the story change it. */
  get half(): LSprite | null {
    return this._half;
  }

  get talkData(): SpeakerRecord | null {
    return this._talkData;
  }

  /** Where it stands: 0 left, 1 centre, 2 right. */
  get pos(): number | null | undefined {
    return this._talkData?.posStatus;
  }

  // Lines

  /** Enters as the speaker; the result comes when it stands. */
  talk(record: SpeakerRecord): NPromise<void> {
    return new NPromise(resolve => {
      this._resolve = resolve;
      this.setTalkData(record);
    });
  }

  /** Stands at once as a saved screen has it. */
  restore(record: SpeakerRecord): void {
    const { talkStatus } = record;
    this.setTalkData(record, talkStatus);
    this.status = talkStatus;
    this.zIndex = talkStatus === 'talk' ? 1 : 0;
    this._lastActData = this._posData![talkStatus];
    this._isMoving = false;
    this.startInitData(this._lastActData);
  }

  /** Takes a line. Another role gets another picture, which enters by `status` once it's there. */
  setTalkData(record: SpeakerRecord, status: FigureStatus = 'needfadeIn'): void {
    this._talkData = { ...record };
    this._posData = this.getTalkingData();
    const roleId = record.roleId ?? '';
    if (!this._half || roleId !== this.roleId) {
      if (this._half) this.fadeOut(this._half);
      this.status = status;
      this._half = this._initHalf();
    }
    this.roleId = roleId;
    this._half.src = record.rolePic;
  }

  /** Shows the mood of a line. */
  checkImageBeanId(record: SpeakerRecord): void {
    const { imageBeanId, rolePic } = this._talkData ?? {};
    if (record.imageBeanId !== imageBeanId || record.rolePic !== rolePic) this.setTalkData(record);
  }

  // Moves

  moveToTalk(posStatus?: number | null): NPromise<void> {
    if (posStatus != null) this.resetPosStatus(posStatus);
    return new NPromise(resolve => {
      const { _posData, _half } = this;
      if (this.simleShow || !_posData || !_half) {
        resolve();
        return;
      }
      this.zIndex = 1;
      _half.mirror = _posData.talk.mirror;
      const poses = this.status === 'talk' ? [_posData.talk] : [_posData.ready, _posData.talk];
      this._pass(poses, this._entryTime, () => {
        this.status = 'talk';
        resolve();
      });
    });
  }

  moveToListen(posStatus?: number | null): NPromise<void> {
    if (this.status !== 'listen') EmotionFactory.instance.clearEmoij();
    if (posStatus != null) this.resetPosStatus(posStatus);
    return new NPromise(resolve => {
      const { _posData, _half } = this;
      if (this.simleShow || !_posData || !_half) {
        resolve();
        return;
      }
      this.zIndex = 0;
      _half.mirror = _posData.listen.mirror;
      this._pass([_posData.listen], this._actTime, () => {
        this.status = 'listen';
        resolve();
      });
    });
  }

  /** Comes in from its side and steps forward. */
  fadeIn(): NPromise<void> {
    return new NPromise(resolve => {
      const { start, listen } = this._posData!;
      this.startInitData(start);
      this._pass([listen], this._entryTime, () => this.moveToTalk().then(resolve));
    });
  }

  /** Goes back to its side and takes the picture away. One that hasn't been seen yet goes at once. */
  fadeOut(picture?: LSprite | null, time = this._actTime): NPromise<void> {
    EmotionFactory.instance.clearEmoij();
    ShakeTool.getInstance().removeShakeByTarget(this);
    const leaving = picture ?? this._half;
    const isSeen = picture || this._half?.loadComplete;
    this._beginMove();
    return new NPromise(resolve => {
      if (!leaving || !this._posData) {
        resolve();
        return;
      }
      const gone = () => {
        leaving.dispose();
        resolve();
      };
      this.setAct(this._posData.start, gone, isSeen && this.needFadeOutAni ? time : 0, leaving);
    });
  }

  /** Takes a pose within so many milliseconds; nothing moves when it's the last one taken. */
  setAct(pose: Pose, callback?: (() => void) | null, time = this._actTime, picture = this._half): void {
    if (pose === this._lastActData || !picture) {
      callback?.();
      return;
    }
    this._lastActData = pose;
    const stand = () => {
      // A later change may have been faster.
      this._put(picture, this._lastActData ?? pose);
      callback?.();
    };
    if (this.isAtOnce || time <= 0) {
      stand();
      return;
    }
    const change = [
      picture.getMoveToAct(pose.x, pose.y, time),
      picture.getFadeToAct(pose.opacity, time),
      picture.getScaleToAct(this._scaleOf(pose), time),
    ];
    picture.runActGroup(picture.getGroup(change), stand);
  }

  /** Puts the picture into a pose at once. */
  startInitData(pose: Pose, picture = this._half): void {
    if (!picture) return;
    this._put(picture, pose);
    picture.mirror = pose.mirror;
  }

  /** The poses of the side that it stands on. */
  getTalkingData(): Poses {
    const poses = posesOf(this.pos);
    if (NqCommon.isSpecialShowShowUI) for (const pose of Object.values(poses)) pose.y = WIDE_Y;
    return poses;
  }

  resetPosStatus(posStatus: number): void {
    if (!this._talkData) return;
    this._talkData.posStatus = posStatus;
    this._posData = this.getTalkingData();
  }

  /** Stands as its last line left it: what image commands have done to the picture since, or still do, is over. */
  refreshPos(): void {
    const { status, _half, _posData } = this;
    if (!_half || !_posData || this.simleShow || (status !== 'talk' && status !== 'listen')) return;
    const { x, y, mirror } = _posData[status];
    Tween.removeTween(_half);
    _half.stopAllAction();
    // A move under way isn't stopped: whoever waits for its end would wait for good.
    if (!this._isMoving) SALInterface.SAL_stopElementAction(_half.container);
    _half.x = x;
    _half.y = y;
    _half.mirror = mirror;
    _half.fadeTo(1, 0);
    _half.rotation = 0;
    _half.myScaleX = 1;
    _half.myScaleY = 1;
  }

  /** Calls back once it stands, unless it's sent elsewhere before. */
  whenStanding(callback: () => void): void {
    if (this._isMoving) this._afterMove.push(callback);
    else callback();
  }

  // The walk

  /** Goes to the other side of the stage and back. From the centre the last round (`moveCount` 0) ends at a side. */
  moveStepRound(moveStyle: number, moveCount: number): NPromise<void> {
    const isTalking = this.status === 'talk';
    const step = isTalking ? SPEAKER_STEP : LISTENER_STEP;
    let { x } = this._posData![isTalking ? 'talk' : 'listen'];
    for (const leg of this._legs(step, isTalking, moveCount <= 0)) {
      this._turn(leg > 0);
      for (let steps = Math.abs(leg); steps > 0; steps--) {
        x += Math.sign(leg) * step;
        this.moveOneStep(x, moveStyle);
      }
    }
    return new NPromise(resolve => {
      this._across.call(() => {
        this._half!.mirror = this._posData!.talk.mirror;
        resolve();
      });
    });
  }

  moveOneStep(x: number, moveStyle: number): NPromise<void> {
    return new NPromise(resolve => {
      this._across.to({ x }, WHOLE_STEP).call(resolve);
      this.bottomTopStyle(moveStyle);
    });
  }

  moveToTalkingStep(moveStyle: number): NPromise<void> {
    return this.moveOneStep(this._posData!.talk.x, moveStyle);
  }

  moveToListenStep(moveStyle: number): NPromise<void> {
    return this.moveOneStep(this._posData!.listen.x, moveStyle);
  }

  /** Shrinks to a listener's size meanwhile; false when it has it already, unless `needBack` says otherwise. */
  moveToFar(needBack = false): boolean {
    return this._resize('listen', needBack);
  }

  moveToNear(needBack = false): boolean {
    return this._resize('talk', needBack);
  }

  /** The ups and downs of a step. */
  bottomTopStyle(moveStyle: number): void {
    if (moveStyle === FLOATING) return;
    for (let dip = 0; dip < DIPS; dip++) {
      this.moveBottomStep();
      this.moveTopStep();
    }
  }

  moveBottomStep(step = DIP): void {
    this._upAndDown.to({ y: this._posData!.talk.y + step }, STEP_TIME);
  }

  moveTopStep(): void {
    this.moveBottomStep(0);
  }

  // Light

  showBlack(): void {
    this._half?.setTextureColor(BLACK);
  }

  clearBlack(): void {
    this._half?.clearTextureColor();
  }

  showShadow(): void {
    if (this._half) this._half.shadowMode = true;
  }

  hideShadow(): void {
    if (this._half) this._half.shadowMode = false;
  }

  /** As the chapter has its listeners. */
  useBlackDefault(): void {
    if (this._half) this._half.shadowMode = this._sideBlack;
  }

  override dispose(): void {
    if (this._isDispose) return;
    ShakeTool.getInstance().removeShakeByTarget(this);
    super.dispose();
  }

  // The picture

  private _initHalf(): LSprite {
    const picture = new LSprite();
    picture.setAnchor(0.5, 0.5);
    picture.addEventListener(LSprite.LOAD_COMPLETE, () => this._enter(picture));
    picture.addEventListener(LSprite.LOAD_ERROR, () => this._showDefault(picture));
    this.addChild(picture);
    return picture;
  }

  /** A picture that can't be had, not even without its mood, must not hold the line. */
  private _showDefault(picture: LSprite): void {
    const { src } = picture;
    const usual = ShowText.getDefaultHeadUrl(src ?? '');
    if (picture.isLate || usual === (src ?? '')) this._enter(picture);
    else picture.src = usual;
  }

  private _enter(picture: LSprite): void {
    if (picture !== this._half) return;
    const { status } = this;
    if (status !== 'needfadeIn' && status !== 'needToListen') return;
    this.status = 'loadComplete';
    if (status === 'needToListen') this.startInitData(this._posData!.start);
    const entry = status === 'needToListen' ? this.moveToListen() : this.fadeIn();
    entry.then(() => {
      this._resolve?.();
      this._resolve = null;
    });
  }

  // Poses

  private get _entryTime(): number {
    return this.needFadeInAni ? this._actTime : 0;
  }

  private _scaleOf(pose: Pose): number {
    return pose.scale * this._diffScale;
  }

  private _put(picture: LSprite, pose: Pose): void {
    picture.x = pose.x;
    picture.y = pose.y;
    picture.alpha = pose.opacity;
    picture.scale = this._scaleOf(pose);
  }

  /** Takes poses one after the other, as long as no other move begins. */
  private _pass(poses: readonly Pose[], time: number, done: () => void): void {
    const move = this._beginMove();
    const take = (at: number) => {
      if (move !== this._moves) return;
      if (at < poses.length) {
        this.setAct(poses[at], () => take(at + 1), time);
        return;
      }
      const next = this._afterMove;
      this._isMoving = false;
      done();
      for (const begin of next) begin();
    };
    take(0);
  }

  private _beginMove(): number {
    this._isMoving = true;
    this._afterMove = [];
    return ++this._moves;
  }

  // The walk

  /** The steps of a round, each way by itself; those to the left are negative. */
  private _legs(step: number, isTalking: boolean, isLast: boolean): number[] {
    const { DATA_TALK_LEFT_LISTEN, DATA_TALK_RIGHT_LISTEN, TALK_STATUS } = HalfCoreStatic;
    const width = (DATA_TALK_RIGHT_LISTEN.x - DATA_TALK_LEFT_LISTEN.x) / step;
    if (this.pos === TALK_STATUS.CENTER) {
      const half = Math.floor(Math.ceil(width) / 2);
      return isLast ? [-half, 2 * half] : [-half, 2 * half, -half];
    }
    const out = isTalking ? Math.floor(width) : Math.ceil(width);
    const back = isTalking ? out + 1 : out;
    return this.pos === TALK_STATUS.LEFT ? [out, -back] : [-out, back];
  }

  /** Turns once the steps so far are done. */
  private _turn(toRight: boolean): void {
    const { DATA_TALK_LEFT_TALKING, DATA_TALK_RIGHT_TALKING } = HalfCoreStatic;
    const { mirror } = toRight ? DATA_TALK_LEFT_TALKING : DATA_TALK_RIGHT_TALKING;
    this._across.call(() => {
      this._half!.mirror = mirror;
    });
  }

  private _resize(status: 'talk' | 'listen', needBack: boolean): boolean {
    if (this.status === status && !needBack) return false;
    const scale = this._scaleOf(this._posData![status]);
    this.hallFNTween = this._running(this.hallFNTween).to({ scaleX: scale, scaleY: scale }, WHOLE_STEP);
    return true;
  }

  private get _across(): Tween {
    this.halfLRTween = this._running(this.halfLRTween);
    return this.halfLRTween;
  }

  private get _upAndDown(): Tween {
    this.halfBTTween = this._running(this.halfBTTween);
    return this.halfBTTween;
  }

  /** A queue that has run out takes no more steps. */
  private _running(queue?: Tween): Tween {
    return queue?.isActive ? queue : Tween.get(this._half!);
  }
}
