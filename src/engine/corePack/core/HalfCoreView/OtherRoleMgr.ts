import { CoreType } from '../../../config/CoreType';
import { LSprite } from '../../../root/LSprite';
import type { TermIntroductionList } from '../../../root/TermIntroductionList';
import { NqCommon } from '../../../sal/NqCommon';
import { findLast } from '../../../utils/lists';
import { get_scale } from '../../../utils/misc';
import { NPromise } from '../../../utils/NPromise';
import type { ImageLayer } from '../../layer/ImageLayer';
import type { BaseCore } from '../BaseCore';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { EmotionFactory } from '../emotion/EmotionFactory';
import { type ShakeRequest, ShakeTool } from '../Shake/ShakeTool';
import { takenOff } from '../takenOff';
import { HalfCoreStatic } from './HalfCoreStatic';
import type { HalfCoreTalkingData } from './HalfCoreTalkingData';
import { OtherRole } from './OtherRole';
import { SpSupportMsg } from './SpSupportMsg';
import { SupportMsg } from './SupportMsg';
import type { TalkViewMgr } from './TalkViewMgr';
import type { FigureFlags, FiguresRecord, SpeakerRecord, TalkViewRecord } from './talkRecords';

const { CENTER } = HalfCoreStatic.TALK_STATUS;

/** The order of the layers, from the listeners on; the speaker stands in front of them. */
const EMOTION = 2;
const PICTURES_ABOVE_ROLES = 2;
const FOREGROUND = 3;
const PICTURES_ABOVE_FOREGROUND = 4;
const SPEECH_BOX = 5;

/** The numbers that shakes have for the figures at the left, in the centre and at the right. */
const SHAKEN_SIDES = [
  ShowShakeTargetEnum.LEFT_ROLE,
  ShowShakeTargetEnum.MID_ROLE,
  ShowShakeTargetEnum.RIGHT_ROLE,
];

/** Exits of the whole stage; exits of one side have the side's number. */
const ALL_SIDES = 3;
/** A walk stays at the speaker's size, or goes on at a listener's. */
const FAR = 1;

/** How figures come, go and are lit; `status` is the side that the current line or exit is about. */
export interface StageFlags extends FigureFlags {
  status?: number | string | null;
}

/** Something that the story does to the picture of a figure on its side. */
interface FigureChange {
  half: OtherRole;
  side: number;
  change: (picture: LSprite) => void;
}

/** The roles beside the main character: who stands where, who comes and goes, and the box that they speak in. */
export class OtherRoleMgr extends LSprite {
  /** By role. */
  readonly halfs = new Map<string, OtherRole>();
  readonly halfMsg: SupportMsg;
  /** False while the main character speaks: the others only take their places. */
  isWaitTalk = true;
  /** The line that the box has shown last. */
  lastTalkData: SpeakerRecord | null = null;
  talkingData!: HalfCoreTalkingData;
  talkView!: TalkViewMgr;

  /** The last shake of each side, which takes along who comes to stand there. */
  private readonly _shakes: (string | undefined)[] = [];
  private _cmd: StageFlags | null = null;
  /** The line whose speaker is on the way. */
  private _talkData: SpeakerRecord | null = null;
  private _isShowAll = false;
  /** What the story does to figures together with a line, and the node of that line. */
  private _changes: FigureChange[] = [];
  private _changesSid = '';
  private _resolve: (() => void) | null = null;

  constructor(
    private readonly _core: BaseCore,
    foreground?: LSprite | null,
    terms?: TermIntroductionList | null,
  ) {
    super();
    this.halfMsg = new (NqCommon.isSpecialShowShowUI ? SpSupportMsg : SupportMsg)(_core, terms);
    this.halfMsg.visible = false;
    this._lay(this._images?.roleTopContainer, PICTURES_ABOVE_ROLES);
    this._lay(foreground, FOREGROUND);
    this._lay(this._images?.fgTopContainer, PICTURES_ABOVE_FOREGROUND);
    this._lay(this.halfMsg, SPEECH_BOX);
    ShakeTool.getInstance().addEventListener(ShakeTool.SHAKE_EVENT, this.addShakeTarget, this);
  }

  // Lines

  /**
   * Brings the figures to their places and lets the speaker's line begin; the result comes when the line is shown
   * whole. A new line takes over from one that is still under way, whose result never comes.
   * `isDeleteBox`: the main character speaks, although the record doesn't say so.
   */
  talk(record: TalkViewRecord, isShowAll = false, isDeleteBox = false): NPromise<void> {
    this._isShowAll = isShowAll;
    return new NPromise(resolve => {
      this._resolve = resolve;
      this._render(record, isDeleteBox);
      this._beginChanges();
    });
  }

  /** Puts the figures of a saved screen in the place of those on the stage; the line is there whole. */
  restore(record: TalkViewRecord): NPromise<void> {
    this.clear();
    this.hideMsgBox();
    this.refreshCmd(record);
    const figures = figuresOf(record);
    for (const figure of figures) this.getOtherRole(figure).restore(figure);
    const speaker = findLast(figures, figure => isSpeaking(figure) && !figure.hideMsg);
    this.showRoleBlack(figures);
    this.handleListenRoleBlack(record);
    return new NPromise(resolve => {
      if (!speaker) {
        resolve();
        return;
      }
      this.changeZOrder(speaker);
      this._showEmotion(speaker, true);
      this._speak(speaker, true).then(() => resolve());
    });
  }

  /** Takes over how the current speaker, or a narration, treats the figures. */
  refreshCmd(record: TalkViewRecord): void {
    const current: StageFlags | null | undefined =
      record.aside ?? record.box ?? figuresOf(record).find(isSpeaking);
    if (!current) return;
    const { show_black, isUseBlackDefault, show_ani, isChapterAni, status } = current;
    this._cmd = { show_black, isUseBlackDefault, show_ani, isChapterAni, status };
  }

  setFadeInData({ isChapterAni, show_ani }: StageFlags): void {
    this._cmd = { ...this._cmd, isChapterAni, show_ani };
  }

  setFadeOutData({ isChapterAni, show_ani, status }: StageFlags): void {
    this._cmd = { ...this._cmd, isChapterAni, show_ani, status };
  }

  /** Takes the box away, and with it a line that is still on its way there. */
  hideMsgBox(): void {
    this._talkData = null;
    // The same line may come again, as in a loop: its text is gone.
    if (!this.lastTalkData?.hideMsg) this.lastTalkData = null;
    this.halfMsg.dropLine();
    this.halfMsg.visible = false;
  }

  showAllText(): void {
    this.halfMsg.showAllText();
  }

  setAutoSkipCallBack(callback: (() => void) | null): void {
    this.halfMsg.setAutoSkipCallBack(callback);
  }

  // The performance in which a role paces up and down

  /**
   * Lets who stands at a side walk to and fro, alone on the stage. `distance` 1 is far, 0 near; `style` 0 walks,
   * 1 floats. The result comes when the figure is back.
   */
  move_simple_show(side: number, distance: number, rounds: number, style: number): NPromise<void> {
    const figures = [...this.halfs.values()];
    const walker = figures.find(half => Number(half.pos) === side);
    for (const half of figures) {
      half.refreshPos();
      half.simleShow = true;
    }
    this.talkingData.takeOff(takenOff(CoreType.HALFCORE, 'half_move_to'));
    this.talkingData.leaveAlone(side);
    this.talkView.renderView();
    return new NPromise(resolve => {
      const end = () => {
        for (const half of this.halfs.values()) half.simleShow = false;
        resolve();
      };
      if (walker) walk(walker, distance === FAR, rounds, style, end);
      else end();
    });
  }

  // Figures

  /** Who stands on a side. */
  standingOn(side: number): OtherRole[] {
    return [...this.halfs.values()].filter(({ pos }) => Number(pos) === side);
  }

  /** The story changes the picture of whoever stays on a side, as soon as the line of this node has its figures in place. */
  changeWithLine(sid: string, side: number, change: (picture: LSprite) => void): void {
    if (sid !== this._changesSid) this._changes = [];
    this._changesSid = sid;
    this._changes.push(...this.standingOn(side).map(half => ({ half, side, change })));
  }

  getHalfByRoleId(roleId?: string | null): OtherRole | undefined {
    return this.halfs.get(roleId ?? '');
  }

  /** The figure of a record's role, made when it isn't there. */
  getOtherRole({ roleId }: SpeakerRecord): OtherRole {
    let half = this.getHalfByRoleId(roleId);
    if (!half) {
      half = new OtherRole(this._core.chapterId);
      this.halfs.set(roleId ?? '', half);
      this.addChild(half);
      this._images?.addCommonImage(half);
    }
    this.setHalfFadeIn(half);
    return half;
  }

  /** Puts the speaker in front. */
  changeZOrder({ roleId }: SpeakerRecord): void {
    const speaker = this.getHalfByRoleId(roleId);
    for (const half of this.halfs.values()) half.zIndex = half === speaker ? 1 : 0;
  }

  /** All figures leave but those of the records. */
  fadeoutHalfs(kept: readonly SpeakerRecord[] = []): void {
    for (const [roleId, half] of this.halfs) {
      this.setHalfFadeOut(half);
      if (kept.every(figure => (figure.roleId ?? '') !== roleId)) this._leave(roleId, half);
    }
  }

  /** Whoever isn't on a record has left the stage. */
  keepOnly(record: FiguresRecord): void {
    this.fadeoutHalfs(figuresOf(record));
  }

  /** Somebody speaks in the centre: whoever stands beside it goes at once. */
  fadeOutLeftRight(): void {
    for (const [roleId, half] of this.halfs) {
      if (Number(half.pos) !== CENTER) this._leave(roleId, half, 0);
    }
  }

  clear(): void {
    for (const [roleId, half] of this.halfs) {
      this._forget(roleId, half);
      half.dispose();
    }
  }

  override dispose(): void {
    if (this._isDispose) return;
    ShakeTool.getInstance().removeTarget(this.addShakeTarget, this);
    this.clear();
    super.dispose();
  }

  setHalfFadeIn(half: OtherRole): void {
    if (!this._cmd) return;
    const { isChapterAni, show_ani } = this._cmd;
    half.needFadeInAni = isChapterAni ? half.show_animation : Boolean(show_ani);
  }

  /** Where the chapter decides, only who leaves the side that the line or exit is about may take its time. */
  setHalfFadeOut(half: OtherRole): void {
    if (!this._cmd) return;
    const { isChapterAni, show_ani, status } = this._cmd;
    if (!isChapterAni) {
      half.needFadeOutAni = Boolean(show_ani);
      return;
    }
    const side = Number(half.pos);
    const isMeant = status != null && [side, ALL_SIDES].includes(Number(status));
    half.needFadeOutAni =
      isMeant && (side === CENTER ? half.centerFadeOutAnimation : half.sideFadeOutAnimation);
  }

  // Light

  /** Shows as black silhouettes those whose lines ask for it. */
  showRoleBlack(figures: readonly SpeakerRecord[]): void {
    for (const { roleId, isBlack } of figures) {
      const half = this.getHalfByRoleId(roleId);
      if (isBlack) half?.showBlack();
      else half?.clearBlack();
    }
  }

  /** Shades those who listen, as the current line wants it. */
  handleListenRoleBlack(record: TalkViewRecord, isDeleteBox = false): void {
    const isOtherSpeaking = Boolean(record.box || record.aside) || isDeleteBox;
    for (const figure of figuresOf(record)) {
      const half = this.getHalfByRoleId(figure.roleId);
      if (isSpeaking(figure) && !isOtherSpeaking) half?.hideShadow();
      else if (half) this._shade(half);
    }
  }

  useBlackDefault(): void {
    for (const half of this.halfs.values()) half.useBlackDefault();
  }

  showShadow(): void {
    for (const half of this.halfs.values()) half.showShadow();
  }

  hideShadow(): void {
    for (const half of this.halfs.values()) half.hideShadow();
  }

  // Shakes

  /** A shake begins: the figures of the sides that it names take part. */
  addShakeTarget([{ sid, targetArr }]: ShakeRequest[]): void {
    SHAKEN_SIDES.forEach((target, side) => {
      if (targetArr.includes(target)) this._shakes[side] = sid;
    });
    const shaken = [...this.halfs.values()].filter(half => this._shakeOf(half.pos) === sid);
    if (shaken.length > 0) ShakeTool.getInstance().addTarget(shaken, sid);
  }

  private _shakeOf(side?: number | null): string | undefined {
    return this._shakes[Number(side)];
  }

  private _joinShake(half: OtherRole, side?: number | null): void {
    const shake = this._shakeOf(side);
    if (shake) ShakeTool.getInstance().addTarget(half, shake);
  }

  /** A figure that changes its side leaves the shake of the old one. */
  private _changeShake(half: OtherRole, side?: number | null): void {
    const former = this._shakeOf(half.pos);
    if (former === this._shakeOf(side)) return;
    if (former) ShakeTool.getInstance().removeShakeByNameAndTarget(half, former);
    this._joinShake(half, side);
  }

  // A line, step by step

  private _render(record: TalkViewRecord, isDeleteBox: boolean): void {
    const figures = figuresOf(record);
    for (const figure of figures) {
      const half = this.getHalfByRoleId(figure.roleId);
      half?.refreshPos();
      if (half) this._changeShake(half, figure.posStatus);
      if (!isSpeaking(figure)) this._listen(figure, half);
    }
    const speaker = findLast(figures, isSpeaking);
    if (!speaker) this.lastTalkData = null;
    if (!speaker || (isSame(speaker, this.lastTalkData) && !NqCommon.isRealView)) {
      this._talkData = null;
      this.fadeoutHalfs(figures);
      if (speaker && !speaker.hideMsg) this.halfMsg.showAgain();
      else this.hideMsgBox();
      this.showRoleBlack(figures);
      this._complete();
      return;
    }
    this._talkData = speaker;
    if (speaker.roleId !== this.halfMsg.lastRoleId) this.halfMsg.setMsgVisible(false);
    this.halfMsg.hideText();
    this._bringForward(speaker, figures);
    this.showRoleBlack(figures);
    this.handleListenRoleBlack(record, isDeleteBox);
    for (const half of this.halfs.values()) this.setHalfFadeOut(half);
  }

  private _beginChanges(): void {
    const changes = this._changes;
    this._changes = [];
    // Fast-forward may have passed their line.
    if (this._changesSid !== this._core.currentSid) return;
    for (const { half, side, change } of changes) {
      half.whenStanding(() => {
        if (this.standingOn(side).includes(half)) change(half.half!);
      });
    }
  }

  private _listen(figure: SpeakerRecord, half?: OtherRole): void {
    if (half) {
      half.moveToListen(figure.posStatus);
      return;
    }
    const newcomer = this.getOtherRole(figure);
    newcomer.setTalkData(figure, 'needToListen');
    this._joinShake(newcomer, figure.posStatus);
  }

  private _bringForward(speaker: SpeakerRecord, figures: readonly SpeakerRecord[]): void {
    if (speaker.posStatus === CENTER) this.fadeOutLeftRight();
    this.fadeoutHalfs(figures);
    const half = this.getHalfByRoleId(speaker.roleId);
    const stands = () => this._speakerStands(speaker);
    if (half) {
      half.checkImageBeanId(speaker);
      half.moveToTalk(speaker.posStatus).then(stands);
    } else {
      const newcomer = this.getOtherRole(speaker);
      newcomer.talk(speaker).then(stands);
      this._joinShake(newcomer, speaker.posStatus);
    }
    this.changeZOrder(speaker);
  }

  private _speakerStands(speaker: SpeakerRecord): void {
    // Another line, or a text over the scene, may have taken its place meanwhile.
    if (speaker !== this._talkData) return;
    this.lastTalkData = speaker;
    if (!this.isWaitTalk) {
      this._complete();
      return;
    }
    // A line of earlier, whose bubble is gone, or one without a text, which may have one.
    if (!speaker.hideMsg || speaker.isCurrent) this._showEmotion(speaker);
    if (speaker.hideMsg) {
      this.hideMsgBox();
      this._complete();
      return;
    }
    this._speak(speaker, this._isShowAll).then(() => {
      if (speaker === this._talkData) this._complete();
    });
  }

  private _speak(speaker: SpeakerRecord, isShowAll: boolean): Promise<void> {
    this.halfMsg.talkBackType = speaker.talkBackType;
    return this.halfMsg.talk(speaker, isShowAll);
  }

  private _showEmotion(speaker: SpeakerRecord, isRestore = false): void {
    const { instance } = EmotionFactory;
    instance.setEmotionScale(get_scale());
    instance.init(this, speaker, 'half', isRestore);
    instance.zIndex = EMOTION;
  }

  private _complete(): void {
    const resolve = this._resolve;
    this._resolve = null;
    resolve?.();
  }

  // Small things

  private get _images(): ImageLayer | undefined {
    return this._core.imageLayer;
  }

  private _lay(layer: Parameters<LSprite['addChild']>[0] | null | undefined, zIndex: number): void {
    if (!layer) return;
    this.addChild(layer);
    layer.zIndex = zIndex;
  }

  /** From now on others may take the place; the figure itself is gone at the end of its exit. */
  private _leave(roleId: string, half: OtherRole, time?: number): void {
    this._forget(roleId, half);
    half.fadeOut(null, time).then(() => half.dispose());
  }

  private _forget(roleId: string, half: OtherRole): void {
    this.halfs.delete(roleId);
    this._images?.deleteCommonImage(half);
  }

  private _shade(half: OtherRole): void {
    if (!this._cmd) return;
    const { isUseBlackDefault, show_black } = this._cmd;
    if (isUseBlackDefault) half.useBlackDefault();
    else if (show_black) half.showShadow();
    else half.hideShadow();
  }
}

function isSpeaking({ talkStatus }: SpeakerRecord): boolean {
  return talkStatus === 'talk';
}

/** Those who stand on the stage. */
function figuresOf({ left, right, center }: FiguresRecord): SpeakerRecord[] {
  return [left, right, center].filter(figure => figure != null);
}

function isSame(one: SpeakerRecord, other: SpeakerRecord | null): boolean {
  if (!other) return false;
  const fields = Object.keys({ ...one, ...other }) as (keyof SpeakerRecord)[];
  return fields.every(field => one[field] === other[field]);
}

/** The figure takes the size of its walk while it starts, and its own again on the last step back to its place. */
function walk(half: OtherRole, isFar: boolean, rounds: number, style: number, done: () => void): void {
  const { status } = half;
  const isResized = isFar ? half.moveToFar() : half.moveToNear();
  half.status = isFar ? 'listen' : 'talk';
  const goBack = () => {
    half.status = status;
    if (isFar && isResized) {
      half.moveToNear(true);
      half.moveToTalkingStep(style).then(done);
    } else if (isFar) done();
    else if (isResized) {
      half.moveToFar(true);
      half.moveToListenStep(style).then(done);
    } else half.moveToTalkingStep(style).then(done);
  };
  const round = (left: number) => {
    if (left > 0) half.moveStepRound(style, left - 1).then(() => round(left - 1));
    else goBack();
  };
  round(rounds);
}
