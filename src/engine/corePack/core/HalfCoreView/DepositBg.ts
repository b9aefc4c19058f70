import type { LSprite } from '../../../root/LSprite';
import { SuperTween } from '../../../root/SuperTween';
import { Tween } from '../../../root/Tween';
import { WindowStatic } from '../../../root/WindowStatic';
import type { ChangeBg } from '../cmdEvent/ChangeBg';
import { BgFadeInAnim } from './BgFadeInAnim';
import { CustomAnim, ENDLESS } from './CustomAnim';
import { coverScale } from './coverScale';
import { ImgScrollView } from './ImgScrollView';
import { isAcross, OPPOSITE, type Overhang, overhangOf, type Side } from './sides';

/** The layer whose backgrounds change. */
export interface BackgroundOwner extends LSprite {
  /** What of a usual background lies beyond the left and right, and the upper and lower edge: fractions of the screen. */
  getDiff(): [x: number, y: number];
  /** The scale at which a loaded picture covers the screen. */
  getBgScale(picture: LSprite): number;
  /** A background has come, and the camera has ended its move. */
  onRest?(): void;
}

interface CameraMove {
  tween: SuperTween;
  isEndless: boolean;
}

/** Entries that stand still, and so can begin where the camera does. */
const FADES = [1, 2, 3];

/**
 * Changes a layer's background: brings the new picture in, takes the old one away, moves the camera, and finishes the
 * command when the story may go on.
 */
export class DepositBg implements Overhang {
  readonly diffX: number;
  readonly diffY: number;
  readonly bgFadeInAnim: BgFadeInAnim;
  readonly customAnim: CustomAnim;
  /** A background comes in, or the camera moves over it. One that moves without end keeps it so. */
  isExeAnim = false;
  /** The camera's last moves to the side, and up or down: they don't disturb each other. */
  private readonly _moves: Record<'across' | 'down', CameraMove | null> = { across: null, down: null };

  constructor(readonly bgMgr: BackgroundOwner) {
    [this.diffX, this.diffY] = bgMgr.getDiff();
    this.bgFadeInAnim = new BgFadeInAnim(this.diffX, this.diffY);
    this.customAnim = new CustomAnim(this.diffX, this.diffY);
  }

  /** The waits of this layer's commands end with the rest of the screen. */
  get isAtOnce(): boolean {
    return this.bgMgr.isAtOnce;
  }

  /**
   * Starts the change to a picture that has loaded. Answers what is the layer's background from now on: the picture,
   * or the frame that holds it.
   */
  exeAnim(command: ChangeBg, outgoing: LSprite | null, incoming: LSprite, speedLines?: LSprite): LSprite {
    const { animationFadeIn = 0, animationTween } = command;
    const background = this.getFadeInEndPosition(command, incoming);
    this.isExeAnim = true;
    const [firstLeg] = animationTween;
    if (firstLeg && FADES.includes(animationFadeIn)) this.customAnim.initTarget(firstLeg, background);
    this.bgFadeInAnim.exe(animationFadeIn, outgoing, background, speedLines).call(() => {
      if (background instanceof ImgScrollView) {
        background.resetWidthHeight();
        this.customAnim.initTarget(firstLeg, background);
      }
      outgoing?.dispose();
      speedLines?.dispose();
      this._moveCamera(background, command);
    });
    return background;
  }

  /** Fades a background away; the caller adds what follows. */
  outAnim(picture: LSprite, type?: number): SuperTween {
    return this.bgFadeInAnim.outAnim(picture, type);
  }

  /** Puts a new picture where its entry begins, and shows it. Answers what the entry moves. */
  getFadeInEndPosition(command: ChangeBg, incoming: LSprite): LSprite {
    const [firstLeg] = command.animationTween;
    const entry = this.bgFadeInAnim.getMoveType(command.animationFadeIn);
    const camera = this.customAnim.getMoveType(firstLeg);
    incoming.scale = this.bgMgr.getBgScale(incoming);
    incoming.visible = true;
    if (entry && entry === camera) return this._addFrame(incoming, entry);
    incoming.middleLR = 0;
    incoming.middleTB = 0;
    if (!entry) return incoming;
    // A camera that goes across the entry's way begins its own way at once.
    if (camera && camera !== OPPOSITE[entry]) this.customAnim.initTarget(firstLeg, incoming);
    incoming[entry] = 1;
    return incoming;
  }

  /** Makes a picture of any size cover the screen. */
  setBgScale(picture: LSprite): void {
    picture.scale = coverScale(WindowStatic, picture.width, picture.height);
  }

  /** Finishes a command, after the time that it asks for. */
  setFinishTimeout(command: ChangeBg): void {
    if (command.finish) return;
    const finish = () => {
      command.finish = true;
    };
    if (command.delayed) SuperTween.get(this).wait(command.delayed).call(finish);
    else finish();
  }

  /** Moves the camera over the background that is there already. Without a move, only one without end stops. */
  likeSrcPlayCustomAnim(picture: LSprite, command: ChangeBg): void {
    if (command.animationTween.length > 0) {
      this._moveCamera(picture, command);
      return;
    }
    if (this._cameraMoves.some(({ isEndless }) => isEndless)) this.clearCustomAnim();
    this.setFinishTimeout(command);
  }

  /** Stops the camera where it is. */
  clearCustomAnim(): void {
    for (const { tween } of this._cameraMoves) tween.remove();
    this._moves.across = null;
    this._moves.down = null;
  }

  /** Puts the camera where its moves end; one without end goes on. */
  finishCustomAnim(): void {
    for (const { tween, isEndless } of this._cameraMoves) if (!isEndless) tween.end();
  }

  dispose(): void {
    this.clearCustomAnim();
    Tween.removeTween(this);
  }

  /** The story goes on at once when the command doesn't wait for the camera. */
  private _moveCamera(picture: LSprite, command: ChangeBg): void {
    const end = () => {
      this.isExeAnim = this._cameraMoves.some(({ tween }) => tween.isActive);
      if (!this.isExeAnim) this.bgMgr.onRest?.();
      this.setFinishTimeout(command);
    };
    if (command.animationTween.length === 0) {
      end();
      return;
    }
    if (!command.waitTimeOut) this.setFinishTimeout(command);
    this.isExeAnim = true;
    const axis = command.movesSideways ? 'across' : 'down';
    this._moves[axis]?.tween.remove();
    const tween = this.customAnim.exe(picture, command, end);
    this._moves[axis] = { tween, isEndless: command.twExeTime === ENDLESS };
  }

  private get _cameraMoves(): CameraMove[] {
    return Object.values(this._moves).filter(move => move !== null);
  }

  /**
   * The camera goes on the way that the entry went: a frame comes in like a usual background, and shows the part of the
   * picture that the camera begins with.
   */
  private _addFrame(picture: LSprite, entry: Side): ImgScrollView {
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    const length = 1 + 2 * overhangOf(picture, entry, this);
    const frame = new ImgScrollView();
    frame.target = picture;
    frame.resetWidthHeight();
    if (isAcross(entry)) frame.resizeWidthHeight(length * SCREEN_WIDTH, frame.containerHeight);
    else frame.resizeWidthHeight(frame.containerWidth, length * SCREEN_HEIGHT);
    this.bgMgr.addChild(frame);
    frame.middleLR = 0;
    frame.middleTB = 0;
    picture[OPPOSITE[entry]] = 0;
    frame[entry] = 1;
    return frame;
  }
}
