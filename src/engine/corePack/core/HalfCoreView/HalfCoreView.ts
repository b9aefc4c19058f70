import { ScriptCode } from '../../../../../codec/ScriptCode';
import type { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import { NPromise } from '../../../utils/NPromise';
import { DataObserver } from '../../data/DataObserver';
import { RoleList } from '../../file/RoleList';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { ImageChange } from '../cmdEvent/ImageEvent';
import type { RoleFadeOut } from '../cmdEvent/RoleFadeOut';
import type { ShowAside } from '../cmdEvent/ShowAside';
import type { ShowCG } from '../cmdEvent/ShowCG';
import type { ShowText } from '../cmdEvent/ShowText';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import { EmotionFactory } from '../emotion/EmotionFactory';
import { ImageTarget, PicturedView } from '../PicturedView';
import type { ScreenRecord } from '../rebuild/rebuiltCommands';
import type { ScreenPart } from '../takenOff';
import type { Later, ViewManager } from '../ViewManager';
import { BackGroundView } from './BackGroundView';
import * as rebuilding from './HalfCoreViewRestore';
import type { HalfViewRecord } from './olderSaves';
import { SupportRole } from './SupportRole';
import { TalkViewMgr } from './TalkViewMgr';

/** Draw order of the pictures that lie above the layers added later. */
const PICTURES_ON_TOP = 99;

const isRole = (type: number) => type >= ImageTarget.LEFT_ROLE && type <= ImageTarget.RIGHT_ROLE;

/**
 * The half-body scene: a background, figures that talk before it, and what may lie over them. It owns the layers,
 * hands each command to the layers that show it, and builds itself anew from saves.
 */
export class HalfCoreView extends PicturedView implements ViewManager {
  readonly backGround = new BackGroundView(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
  /** The view's own bus. */
  readonly observer = new DataObserver();
  readonly talkViewMgr: TalkViewMgr;
  private readonly _supportRoleList = new Map<string, SupportRole>();

  constructor(canvas: LSprite, core: BaseCore) {
    super(core);
    canvas.addChild(this);
    this.resizeWidthHeight(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
    const images = this._images;
    this.addChild(this.backGround);
    images.addCommonImage(this.backGround);
    this.addChild(images.bgTopContainer);
    this._addCards();
    images.addCommonImage(this.foreGround);
    this.talkViewMgr = new TalkViewMgr(this, this.foreGround, this.termIntroductionList);
    this.addChild(this.talkViewMgr);
    this.addChild(this.exSpriteMgr);
    this._addOverlays();
    this.addChild(this.diffButtonMgr);
    this.addChild(images.uiTopContainer);
    images.uiTopContainer.zIndex = PICTURES_ON_TOP;
  }

  // What is told

  show_text(line: ShowText): void {
    const { instance } = EmotionFactory;
    if (!instance.checkIsLikeCurrentCmd(line)) instance.clearEmoij();
    this._makeRoom('show_text', {}, () => {
      this.talkViewMgr.talk(line);
      this.talkViewMgr.setFadeInData(line);
    });
  }

  show_text_diff(choice: ShowTextDiff): void {
    this.talkViewMgr.talkData(choice);
    this.diffButtonMgr.show_text_diff(choice, this.uiData);
  }

  clear_diff(): void {
    this.talkViewMgr.talkingData.clear_diff();
  }

  // The figures

  role_fade_out(exit: RoleFadeOut): Later<boolean> {
    this.talkViewMgr.setFadeOutData(exit);
    return new NPromise(resolve => {
      this.talkViewMgr.fadeOutRole(exit.status, true).then(() => {
        if (this._isDispose) return;
        exit.finish = true;
        resolve(true);
      });
    });
  }

  half_move_to(position: number, distance: number, count: number, style: number): Later {
    return this.talkViewMgr.otherRoleMgr.move_simple_show(position, distance, count, style);
  }

  override partsOf(type: number): LSprite[] {
    if (!isRole(type)) return super.partsOf(type);
    const figures = this.talkViewMgr.otherRoleMgr.standingOn(type - ImageTarget.LEFT_ROLE);
    return figures.flatMap(({ half }) => half ?? []);
  }

  /** A figure for apps, which place and move it themselves; made once for each role. */
  getRole(roleId: string): SupportRole {
    let role = this._supportRoleList.get(roleId);
    if (!role) {
      role = new SupportRole(RoleList.instance.getRole(roleId), roleId, this);
      this._supportRoleList.set(roleId, role);
    }
    return role;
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

  /** Taps are for this command from now on. */
  standOn(command: BaseEvent): void {
    this.talkViewMgr.setCmd(command);
  }

  override dispose(): void {
    if (this._isDispose) return;
    for (const role of this._supportRoleList.values()) role.dispose();
    super.dispose();
  }

  protected override _tell(command: ShowCG | ShowAside): void {
    this.talkViewMgr.talkData(command);
    if (command.code !== ScriptCode.SHOW_ASIDE) return;
    this.talkViewMgr.setShadow(command as ShowAside);
    this.talkViewMgr.setFadeInData(command);
  }

  protected override _forget(parts: ReadonlySet<ScreenPart>): void {
    this.talkViewMgr.talkingData.takeOff(parts);
  }

  /** The speech boxes make room for a text over the scene. */
  protected override _clearStage(command: ShowCG | ShowAside, next: () => void): void {
    this.talkViewMgr.showCGAside(command).then(() => {
      if (!this._isDispose) next();
    });
  }

  protected override _changeParts<C extends ImageChange>(
    command: C,
    change: (picture: LSprite, command: C) => void,
  ): void {
    const { imageType: type } = command;
    if (!isRole(type) || !this._isBeforeLine(command)) {
      super._changeParts(command, change);
      return;
    }
    // The line puts the figures back into place: what is over before is never seen.
    if (command.time <= 0) return;
    const side = type - ImageTarget.LEFT_ROLE;
    const roles = this.talkViewMgr.otherRoleMgr;
    roles.changeWithLine(command.sid, side, picture => change(picture, command));
  }

  /** Whether the node that runs the command goes on with a line. */
  private _isBeforeLine(command: BaseEvent): boolean {
    const { current_cmd, current_sq } = this._core;
    const main = current_sq?.core?.[0];
    return command === current_cmd && main?.code === ScriptCode.SHOW_TEXT && !(main as ShowText).isNullShow;
  }
}
