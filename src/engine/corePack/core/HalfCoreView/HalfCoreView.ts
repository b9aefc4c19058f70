import { CoreType } from '../../../config/CoreType';
import type { LSprite } from '../../../root/LSprite';
import { PublicWatch } from '../../../root/PublicWatch';
import { TermIntroductionList } from '../../../root/TermIntroductionList';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { NPromise } from '../../../utils/NPromise';
import type { CommandRecord } from '../../createScript/chapterScript';
import { ScriptCode } from '../../createScript/ScriptCode';
import { DataObserver } from '../../data/DataObserver';
import { RoleList } from '../../file/RoleList';
import { UIData, type UIDescription } from '../../file/UIData';
import { ImageLayer } from '../../layer/ImageLayer';
import type { BaseCore } from '../BaseCore';
import { BaseView } from '../BaseView';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { ChangeBg } from '../cmdEvent/ChangeBg';
import type { ChangeForeground } from '../cmdEvent/ChangeForeground';
import type { ExSpriteEvent } from '../cmdEvent/ExSpriteEvent';
import type { GradualImage } from '../cmdEvent/GradualImage';
import type { ImageChange } from '../cmdEvent/ImageEvent';
import type { MirrorImage } from '../cmdEvent/MirrorImage';
import type { MoveImage } from '../cmdEvent/MoveImage';
import type { RoleFadeOut } from '../cmdEvent/RoleFadeOut';
import type { RotateImage } from '../cmdEvent/RotateImage';
import type { ScaleImage } from '../cmdEvent/ScaleImage';
import type { ShowAside } from '../cmdEvent/ShowAside';
import type { ShowCG } from '../cmdEvent/ShowCG';
import type { ShowShake } from '../cmdEvent/ShowShake';
import type { ShowText } from '../cmdEvent/ShowText';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import { ExButtonViewMgr } from '../ExButton/ExButtonViewMgr';
import { ExSpriteMgr } from '../ExSprite/ExSpriteMgr';
import { EmotionFactory } from '../emotion/EmotionFactory';
import type { ScreenRecord } from '../rebuiltCommands';
import { ShakeTool } from '../Shake/ShakeTool';
import { CommonShowAsideView } from '../ShowCG/CommonShowAsideView';
import { CommonShowCGView } from '../ShowCG/CommonShowCGView';
import { type Arrival, type Comer, takenOff } from '../takenOff';
import type { Later, LivePreviewRecord, ViewManager } from '../ViewManager';
import { BackGroundView } from './BackGroundView';
import { ForeGroundView } from './ForeGroundView';
import * as rebuilding from './HalfCoreViewRestore';
import { restoreRealData } from './livePreview';
import type { HalfViewRecord } from './olderSaves';
import { SupportRole } from './SupportRole';
import { TalkViewMgr } from './TalkViewMgr';

/** Everybody leaves. */
const ALL_SPEAKERS = 3;

/** Draw order of the layers that lie above those added later. */
const CARDS = 999;
const PICTURES_ON_TOP = 99;

// Pixels of the picture that lists of saves show
const CAPTURE_WIDTH = 82;
const CAPTURE_HEIGHT = 148;

/** Where image commands find their picture; 2, 3 and 4 are the roles on the left, in the centre and on the right. */
const ImageTarget = {
  NUMBERED: 0,
  BACKGROUND: 1,
  LEFT_ROLE: 2,
  RIGHT_ROLE: 4,
  FOREGROUND: 5,
  ILLUSTRATION: 6,
};

const isRole = (type: number) => type >= ImageTarget.LEFT_ROLE && type <= ImageTarget.RIGHT_ROLE;

/**
 * The half-body scene: a background, figures that talk before it, and what may lie over them. It owns the layers,
 * hands each command to the layers that show it, and builds itself anew from saves.
 */
export class HalfCoreView extends BaseView implements ViewManager {
  readonly _core: BaseCore;
  readonly termIntroductionList = new TermIntroductionList();
  readonly exSpriteMgr = new ExSpriteMgr();
  readonly current_cg: CommonShowCGView;
  readonly current_aside: CommonShowAsideView;
  /** The image commands of the live preview, until its screen stands. */
  _realImgData: CommandRecord[] | null = null;
  private readonly _backGround = new BackGroundView(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
  private readonly _fg = new ForeGroundView();
  private readonly _talkViewMgr: TalkViewMgr;
  private readonly _exButtonMgr = new ExButtonViewMgr();
  private readonly _bus = new DataObserver();
  private readonly _supportRoleList = new Map<string, SupportRole>();
  /** The last illustration: an equal one takes its place without a change of picture. */
  private lastcmd: ShowCG | null = null;

  constructor(canvas: LSprite, core: BaseCore) {
    super();
    this._core = core;
    canvas.addChild(this);
    this.resizeWidthHeight(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
    const images = this._images;
    this.addChild(this._backGround);
    images.addCommonImage(this._backGround);
    this.addChild(images.bgTopContainer);
    this.addChild(this.termIntroductionList);
    this.termIntroductionList.zIndex = CARDS;
    images.addCommonImage(this._fg);
    this._talkViewMgr = new TalkViewMgr(this, this._fg, this.termIntroductionList);
    this.addChild(this._talkViewMgr);
    this.addChild(this.exSpriteMgr);
    this.current_cg = new CommonShowCGView(this, this.uiData, this.termIntroductionList);
    this.current_aside = new CommonShowAsideView(this, this.uiData, this.termIntroductionList);
    this.addChild(this._exButtonMgr);
    this.addChild(images.uiTopContainer);
    images.uiTopContainer.zIndex = PICTURES_ON_TOP;
  }

  get viewCore(): BaseCore {
    return this._core;
  }

  /** The look of the mode. */
  get uiData(): UIDescription {
    return UIData.coreUiData(CoreType.HALFCORE)!;
  }

  get diffButtonMgr(): ExButtonViewMgr {
    return this._exButtonMgr;
  }

  /** The view's own bus. */
  get observer(): DataObserver {
    return this._bus;
  }

  get backGround(): BackGroundView {
    return this._backGround;
  }

  get foreGround(): ForeGroundView {
    return this._fg;
  }

  get talkViewMgr(): TalkViewMgr {
    return this._talkViewMgr;
  }

  // What is told

  show_text(line: ShowText): void {
    const { instance } = EmotionFactory;
    if (!instance.checkIsLikeCurrentCmd(line)) instance.clearEmoij();
    this._makeRoom('show_text', {}, () => {
      this._talkViewMgr.talk(line);
      this._talkViewMgr.setFadeInData(line);
    });
  }

  show_text_diff(choice: ShowTextDiff): void {
    this._talkViewMgr.talkData(choice);
    this._exButtonMgr.show_text_diff(choice, this.uiData);
  }

  clear_diff(): void {
    this._talkViewMgr.talkingData.clear_diff();
  }

  show_cg(picture: ShowCG): Later<boolean> {
    this._talkViewMgr.talkData(picture);
    const { lastcmd } = this;
    const stays = lastcmd?.cgPic === picture.cgPic && !lastcmd.animation_timeout && !picture.animation_timein;
    this.lastcmd = picture;
    return new NPromise(resolve => {
      const show = () =>
        this._makeRoom('show_cg', { hasText: !picture.isNullText }, () =>
          this._clearStage(picture, () => {
            this.current_cg.showCG(picture);
            resolve(true);
          }),
        );
      if (stays) show();
      else this._clearIllustration(show);
    });
  }

  show_aside(aside: ShowAside): Later<boolean> {
    const talk = this._talkViewMgr;
    talk.talkData(aside);
    talk.setShadow(aside);
    talk.setFadeInData(aside);
    return new NPromise(resolve => {
      const show = () =>
        this._clearStage(aside, () => {
          this.current_aside.showAside(aside);
          resolve(true);
        });
      this._makeRoom('show_aside', { hasText: !aside.isNullText }, show);
    });
  }

  /** The speech boxes stay. */
  fade_message(done?: () => void): Later<void> {
    return new NPromise(resolve => {
      const leave = () => {
        done?.();
        resolve();
      };
      this._clearScene('fade_message', {}, leave);
    });
  }

  // The scene

  change_bg(background: ChangeBg): Later<void> {
    const isOther = this._backGround.checkChange(background);
    const hasIllustration = Boolean(this.current_cg.cgSprit.src);
    const isWaitedFor = !NqCommon.isRealPreview && hasIllustration && !this.isRestoring;
    return new NPromise(resolve => {
      const change = () => {
        this._backGround.change_bg(background);
        this._backGround.resetBg();
        resolve();
      };
      this._clearScene('change_bg', { isOther }, change, isWaitedFor);
    });
  }

  change_fg(foreground: ChangeForeground): Later<void> {
    const isOther = this._fg.checkChange(foreground);
    return new NPromise(resolve => {
      const change = () => {
        this._fg.resetFg();
        this._fg.change_bg(foreground);
        resolve();
      };
      this._clearScene('change_fg', { isOther }, change);
    });
  }

  role_fade_out(exit: RoleFadeOut): Later<boolean> {
    this._talkViewMgr.setFadeOutData(exit);
    return new NPromise(resolve => {
      this._talkViewMgr.fadeOutRole(exit.status, true).then(() => {
        if (this._isDispose) return;
        exit.finish = true;
        resolve(true);
      });
    });
  }

  clear_all_role(): void {
    this._talkViewMgr.fadeOutRole(ALL_SPEAKERS);
  }

  shake_view(shake: ShowShake): void {
    const tool = ShakeTool.getInstance();
    tool.stop();
    const end = () => {
      shake.showComplete = true;
      shake.finish = true;
    };
    if (shake.isStop) {
      end();
      return;
    }
    const { sid, type, targetImgs } = shake;
    const request = { sid, type, targetArr: shake.getShakeTarget(this._core), targetImgs };
    tool.dispatch(ShakeTool.SHAKE_EVENT, [request]);
    // Beside a text the shake goes on while it's read; alone, it's what the reader waits for.
    const main = this._core.getCmd(sid)?.core?.[0] as ShowText | undefined;
    const isAlone = main?.isNullShow ?? !main;
    if (!isAlone) end();
    tool.shakeObj(
      shake,
      () => {
        if (isAlone) end();
        tool.initWait();
      },
      shake.isLoop,
    );
  }

  half_move_to(position: number, distance: number, count: number, style: number): Later {
    return this._talkViewMgr.otherRoleMgr.move_simple_show(position, distance, count, style);
  }

  ex_sprite(performance: ExSpriteEvent): Later {
    return performance.start();
  }

  // Pictures that the story lays over the scene, and what it does to them or to parts of the scene

  add_image(command: BaseEvent): void {
    this._noticeImages(ImageLayer.ADDIMAGE, command);
  }

  delete_image(command: BaseEvent): void {
    this._noticeImages(ImageLayer.DELETEIMAGE, command);
  }

  move_image(command: MoveImage): void {
    this._changeImage(command, ImageLayer.MOVEIMAGE, ImageLayer.move_sprite);
  }

  gradual_image(command: GradualImage): void {
    this._changeImage(command, ImageLayer.GRADUALIMAGE, ImageLayer.gradualImageBySprite);
  }

  scale_image(command: ScaleImage): void {
    this._changeImage(command, ImageLayer.SCALEIMAGE, ImageLayer.scale_image);
  }

  rotate_image(command: RotateImage): void {
    this._changeImage(command, ImageLayer.ROTATEIMAGE, ImageLayer.rotate_image);
  }

  mirror_image(command: MirrorImage): void {
    this._changeImage(command, ImageLayer.MIRRORIMAGE, ImageLayer.mirror_image);
  }

  /** The parts of the scene that image commands of a type change: those of a place where nobody stands are none. */
  partsOf(type: number): LSprite[] {
    if (type === ImageTarget.BACKGROUND) return [this._backGround];
    if (type === ImageTarget.FOREGROUND) return [this._fg];
    if (type === ImageTarget.ILLUSTRATION) return [this.current_cg.cgSprit];
    const figures = this._talkViewMgr.otherRoleMgr.standingOn(type - ImageTarget.LEFT_ROLE);
    return figures.flatMap(({ half }) => half ?? []);
  }

  // Saves and previews

  save(): HalfViewRecord {
    return rebuilding.save(this);
  }

  restore(record: rebuilding.HalfSaveRecord, isEnd?: boolean, done?: () => void): Later<boolean> | undefined {
    return rebuilding.restore(this, record, isEnd, done);
  }

  /** Shows a key frame as a small picture. */
  renderRestore(frame: ScreenRecord, done?: () => void): void {
    rebuilding.renderRestore(this, frame, done);
  }

  restoreRealData(request: LivePreviewRecord): void {
    restoreRealData(this, request);
  }

  getCapture(): string {
    return SALInterface.SAL_getCapture([this.container], CAPTURE_WIDTH, CAPTURE_HEIGHT);
  }

  /** A figure that its owner places and moves; made once for each role. */
  getRole(roleId: string): SupportRole {
    let role = this._supportRoleList.get(roleId);
    if (!role) {
      role = new SupportRole(RoleList.instance.getRole(roleId), roleId, this);
      this._supportRoleList.set(roleId, role);
    }
    return role;
  }

  update(): void {}

  override dispose(): void {
    if (this._isDispose) return;
    for (const role of this._supportRoleList.values()) role.dispose();
    super.dispose();
  }

  private get _images(): ImageLayer {
    return this._core.imageLayer;
  }

  /** Lets the overlays go that a command takes off the scene, from what was said as well, and goes on after that. */
  private _clearScene(comer: Comer, arrival: Arrival, next: () => void, isWaitedFor?: boolean): void {
    this._talkViewMgr.talkingData.takeOff(takenOff(CoreType.HALFCORE, comer, arrival));
    this._makeRoom(comer, arrival, next, isWaitedFor);
  }

  private _makeRoom(
    comer: Comer,
    arrival: Arrival,
    next: () => void,
    isWaitedFor = !NqCommon.isRealPreview,
  ): void {
    const leaving = takenOff(CoreType.HALFCORE, comer, arrival);
    const goOn = () => {
      // A performance, or the next chapter, begins at once.
      if (leaving.has('narration')) this.current_aside.fadeOut(comer === 'fade_message');
      next();
    };
    if (leaving.has('illustration')) this._clearIllustration(goOn, isWaitedFor);
    else goOn();
  }

  /** Fades the illustration out and goes on after that, or at once. */
  private _clearIllustration(next: () => void, isWaitedFor = true): void {
    const faded = this.current_cg.fadeOut();
    if (!isWaitedFor) next();
    else
      faded.then(() => {
        if (!this._isDispose) next();
      });
  }

  /** The speech boxes make room for a text over the scene. */
  private _clearStage(command: ShowCG | ShowAside, next: () => void): void {
    this._talkViewMgr.showCGAside(command).then(() => {
      if (!this._isDispose) next();
    });
  }

  private _noticeImages(notice: string, command: BaseEvent): void {
    PublicWatch.instance.observe.notice(notice, command, this._images.id);
  }

  private _changeImage<C extends ImageChange>(
    command: C,
    notice: string,
    change: (picture: LSprite, command: C) => void,
  ): void {
    if (command.imageType === ImageTarget.NUMBERED) {
      this._noticeImages(notice, command);
      return;
    }
    command.init();
    const { imageType: type } = command;
    if (isRole(type) && this._isBeforeLine(command)) {
      // The line puts the figures back into place: what is over before is never seen.
      const side = type - ImageTarget.LEFT_ROLE;
      const roles = this._talkViewMgr.otherRoleMgr;
      if (command.time > 0) roles.changeWithLine(command.sid, side, picture => change(picture, command));
    } else for (const picture of this.partsOf(type)) change(picture, command);
    command.finish = true;
  }

  /** Whether the node that runs the command goes on with a line. */
  private _isBeforeLine(command: BaseEvent): boolean {
    const { current_cmd, current_sq } = this._core;
    const main = current_sq?.core?.[0];
    return command === current_cmd && main?.code === ScriptCode.SHOW_TEXT && !(main as ShowText).isNullShow;
  }
}
