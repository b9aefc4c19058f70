import { actAnew } from '../../../root/actAnew';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import { LSprite } from '../../../root/LSprite';
import type { TermIntroductionList } from '../../../root/TermIntroductionList';
import { Tween } from '../../../root/Tween';
import { WindowStatic } from '../../../root/WindowStatic';
import { SALInterface } from '../../../sal/SALInterface';
import { NPromise } from '../../../utils/NPromise';
import type { UIDescription } from '../../file/UIData';
import type { ShowCG } from '../cmdEvent/ShowCG';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { coverScale } from '../HalfCoreView/coverScale';
import { type ShakeRequest, ShakeTool } from '../Shake/ShakeTool';
import { BandOverlay } from './BandOverlay';
import type { BandTimes } from './bandLook';

const USUAL_SHAKE = 0;

/** Shows illustrations: a picture that covers the screen, and a text on a band over it. */
export class CommonShowCGView extends BandOverlay<ShowCG> {
  /** The picture: the scene's image commands and shakes move it. */
  readonly cgSprit = new LSprite();
  /** The picture is there, or has failed. */
  isLoadCG = false;
  /** The picture has faded in. */
  cgEnd = false;
  /** A command waits for its picture. */
  isGetCmd = false;
  private readonly _times: BandTimes;
  /** Those who wait until the picture has faded out. */
  private _waiting: (() => void)[] = [];

  constructor(container: LDisplayObject, ui: UIDescription, terms?: TermIntroductionList | null) {
    super(container, ui.cg, ui.animation.cgScaleFrame, terms);
    this._times = ui.animation;
    this.cgSprit.alpha = 0;
    this.addChild(this.cgSprit);
    this.cgSprit.zIndex = -1;
    this.cgSprit.addEventListener(LSprite.LOAD_COMPLETE, this._fadeIn, this);
    this.cgSprit.addEventListener(LSprite.LOAD_ERROR, this._goWithout, this);
  }

  /** Milliseconds; nothing fades without a picture. */
  get cgAnimation_timein(): number {
    return (this.cgSprit.src && this.currentCmd?.animation_timein) || 0;
  }

  get cgAnimation_timeout(): number {
    return (this.cgSprit.src && this.currentCmd?.animation_timeout) || 0;
  }

  /** The text begins when the picture has faded in. */
  showCG(picture: ShowCG): void {
    this._takeText(picture);
    // The end of a fade would take the new picture away.
    SALInterface.SAL_stopElementAction(this.cgSprit.container);
    this._endFadeOut();
    this.isGetCmd = true;
    this.isLoadCG = false;
    this.cgEnd = false;
    this.cgSprit.visible = true;
    this.cgSprit.src = picture.cgPic;
  }

  /** Takes picture and text away; the result, always true, comes when the picture has gone. */
  fadeOut(isNow = false): NPromise<boolean> {
    const picture = this.cgSprit;
    const time = this.paced(this.cgAnimation_timeout, this._times.cgQuickFadeOutTime);
    // What leaves before its picture has come must not come up later.
    this.isGetCmd = false;
    this._fadeBand(0);
    return new NPromise(done => {
      if (!picture.src) {
        done(true);
        return;
      }
      this._waiting.push(() => done(true));
      const clear = () => {
        picture.src = '';
        this._endFadeOut();
      };
      // One that is still on its way, or is asked for again, would end the fade when it comes.
      const isThere = picture.loadComplete && picture.width > 0;
      if (isThere) actAnew(picture, end => picture.fadeTo(0, isNow ? 0 : time, end), clear);
      else clear();
    });
  }

  override cavasClick(): void {
    if (!this.isGetCmd) super.cavasClick();
  }

  override click(): void {
    if (this.cgEnd) super.click();
  }

  override addShake([{ sid, type, targetArr }]: readonly ShakeRequest[]): void {
    const shakes = ShakeTool.getInstance();
    const { TEXT, THIS_TEXT, CG } = ShowShakeTargetEnum;
    if (targetArr.includes(TEXT)) shakes.addTarget(this, sid);
    if (targetArr.includes(THIS_TEXT)) shakes.addTarget([this.text, this.textBg], sid);
    if (type === USUAL_SHAKE || targetArr.includes(CG)) shakes.addTarget(this.cgSprit, sid);
  }

  override dispose(): void {
    if (this._isDispose) return;
    const shakes = ShakeTool.getInstance();
    for (const part of [this.cgSprit, this.textBg, this.text]) shakes.removeShakeByTarget(part);
    super.dispose();
  }

  protected override _show(picture: ShowCG): void {
    this.showCG(picture);
  }

  protected override get _isComing(): boolean {
    return this.isGetCmd;
  }

  protected override get _restoreDelay(): number {
    return 10;
  }

  protected override _type(): void {
    super._type();
    this.termIntroductionList?.add(this.text);
  }

  /** The picture has loaded: whatever was done to the last one is over. */
  private _fadeIn(): void {
    const picture = this.cgSprit;
    if (picture.src) this._cover();
    picture.mirrorType = 0;
    picture.rotate(0);
    picture.stopAllAction();
    Tween.removeTween(picture);
    SALInterface.SAL_stopElementAction(picture.container);
    picture.myScaleX = 1;
    picture.myScaleY = 1;
    picture.alpha = 0;
    this.isLoadCG = true;
    this.cgEnd = false;
    const begin = () => {
      this.cgEnd = true;
      this._begin();
    };
    actAnew(picture, end => picture.fadeTo(1, this.cgAnimation_timein, end), begin);
  }

  /** The picture has failed: the text goes on without it. */
  private _goWithout(): void {
    this.cgSprit.alpha = 0;
    this.isLoadCG = true;
    this.cgEnd = true;
    this._begin();
  }

  private _begin(): void {
    if (!this.isGetCmd || !this.isLoadCG || !this.cgEnd) return;
    this.isGetCmd = false;
    this._isShow = true;
    this._comeUp(this.cgAnimation_timein);
    this._open();
  }

  /** Covers the screen from its top; what is too wide is cut at both sides. */
  private _cover(): void {
    const picture = this.cgSprit;
    const { width, height } = picture;
    const scale = coverScale(WindowStatic, width, height);
    picture.scale = scale;
    picture.x = (1 - (width * scale) / WindowStatic.SCREEN_WIDTH) / 2;
    picture.y = 0;
  }

  /** Tells those who wait that the last picture has gone, or has made room for another. */
  private _endFadeOut(): void {
    const waiting = this._waiting;
    this._waiting = [];
    for (const done of waiting) done();
  }
}
