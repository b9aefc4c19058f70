import type { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { wallTime } from '../../../sal/wallTime';
import { ChangeBg } from '../cmdEvent/ChangeBg';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { SPEED_LINES } from './BgFadeInAnim';
import { coverScale } from './coverScale';
import { type BackgroundOwner, DepositBg } from './DepositBg';
import { ImgScrollView } from './ImgScrollView';
import { LTileMap } from './LTileMap';
import { SceneLayer } from './SceneLayer';

/** The size that backgrounds are drawn in; larger ones give the camera room to move. */
const USUAL_WIDTH = 1200;
const USUAL_HEIGHT = 1800;

/** The picture behind everything else of the scene. */
export class BackGroundView extends SceneLayer implements BackgroundOwner {
  /** The address of the picture, from the moment when it's asked for. */
  $bgSrc = '';
  readonly depositBg: DepositBg;
  protected readonly _part = ShowShakeTargetEnum.BACKGROUND;
  /** The picture, or the frame that holds it. */
  protected _oldBg!: LSprite;
  /** Its address. Another one may be on its way. */
  private _oldSrc = '';
  private _event: ChangeBg | null = null;

  /** Takes the screen's size in pixels. */
  constructor(width: number, height: number) {
    super(width, height);
    this.depositBg = new DepositBg(this);
    this.setBg('');
  }

  /** What of a usual picture lies beyond each edge, as fractions of the screen's width and height. */
  getDiff(): [x: number, y: number] {
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    const scale = this._scaleOf(USUAL_WIDTH, USUAL_HEIGHT);
    return [
      (USUAL_WIDTH * scale - SCREEN_WIDTH) / SCREEN_WIDTH / 2,
      (USUAL_HEIGHT * scale - SCREEN_HEIGHT) / SCREEN_HEIGHT / 2,
    ];
  }

  /** A picture that is larger than usual stays larger than the screen; a smaller one just covers it. */
  getBgScale({ width, height }: LSprite): number {
    const isSmall = width < USUAL_WIDTH || height < USUAL_HEIGHT;
    return isSmall ? this._scaleOf(width, height) : this._scaleOf(USUAL_WIDTH, USUAL_HEIGHT);
  }

  /** Shows a picture at once, in place of whatever is there or still on its way. */
  setBg(src: string): void {
    if (src && src === this.$bgSrc) return;
    this.depositBg.clearCustomAnim();
    this.removeAllChild();
    this.$bgSrc = src;
    this._oldSrc = src;
    const cover = () => {
      picture.setMapScale(this.getBgScale(picture));
      picture.middleLR = 0;
      picture.middleTB = 0;
    };
    const picture = new LTileMap(cover, cover);
    this._oldBg = picture;
    this._turnLikeLast(picture);
    this.addChild(picture);
    picture.init(src);
  }

  /** Whether a command brings another picture than the last one did. */
  checkChange(command: ChangeBg): boolean {
    return this._event?.bgSrc !== command.bgSrc;
  }

  /** Changes the background, and finishes the command when the story may go on. */
  change_bg(command: ChangeBg): void {
    this._event = command;
    if (!this._staysFor(command)) this.depositBg.clearCustomAnim();
    if (command.status === 0) {
      this.$bgSrc = '';
      this._oldSrc = '';
      this.depositBg
        .outAnim(this._oldBg, command.animationFadeOut)
        .call(() => this.depositBg.setFinishTimeout(command));
      return;
    }
    this.$bgSrc = freshInPreview(command.bgSrc);
    this._load(command);
  }

  getBgSrc(): string {
    return this.$bgSrc;
  }

  /** The node of the last command; none before the first one. */
  get curEvtSid(): string | undefined {
    return this._event ? this._event.sid || 'firstId' : undefined;
  }

  /** Undoes what image commands did. */
  resetBg(): void {
    this.resetLayer();
  }

  override dispose(): void {
    if (this._isDispose) return;
    this.depositBg.dispose();
    super.dispose();
  }

  /** The scale at which a picture of this size covers the screen. */
  protected _scaleOf(width: number, height: number): number {
    return coverScale(WindowStatic, width, height);
  }

  /** Whether the picture that is there is the one of the command, and goes on as it stands. */
  protected _staysFor(command: ChangeBg): boolean {
    return command.isAtOnce && command.bgSrc === this._oldSrc;
  }

  protected get _picture(): LSprite {
    return this._oldBg instanceof ImgScrollView ? this._oldBg.target : this._oldBg;
  }

  private _load(command: ChangeBg): void {
    const hasSpeedLines = command.animationFadeIn === SPEED_LINES;
    let loading = hasSpeedLines ? 2 : 1;
    const loaded = () => {
      if (--loading === 0) this._change(command, picture, speedLines);
    };
    const comeLate = () => {
      if (command !== this._event) return;
      // The one that is there has no size, and stands nowhere.
      this._oldSrc = '';
      this._load(command);
    };
    const picture = this._addHidden(loaded, comeLate);
    const speedLines = hasSpeedLines ? this._addHidden(loaded, () => {}) : undefined;
    speedLines?.init(ChangeBg.SPEED_LINES_URL);
    picture.init(this.$bgSrc);
  }

  private _addHidden(loaded: () => void, comeLate: () => void): LTileMap {
    const picture = new LTileMap(loaded, comeLate);
    picture.visible = false;
    this.addChild(picture);
    return picture;
  }

  /** Everything has loaded. */
  private _change(command: ChangeBg, picture: LTileMap, speedLines?: LTileMap): void {
    const { depositBg } = this;
    // Fast-forward may have brought the next background before this one was there.
    const isLate = command !== this._event;
    if (isLate || this._staysFor(command)) {
      picture.dispose();
      speedLines?.dispose();
      if (isLate) depositBg.setFinishTimeout(command);
      else depositBg.likeSrcPlayCustomAnim(this._oldBg, command);
      return;
    }
    if (speedLines) depositBg.setBgScale(speedLines);
    this._turnLikeLast(picture);
    this._oldBg = depositBg.exeAnim(command, this._oldBg, picture, speedLines);
    this._oldSrc = this.$bgSrc;
  }
}

/** The editor's preview fetches every picture anew: its author may just have changed it. */
function freshInPreview(src: string): string {
  return src && NqCommon.isRealPreview ? `${src}?=${wallTime()}` : src;
}
