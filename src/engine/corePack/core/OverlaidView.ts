import type { Point } from '../../root/LDisplayObject';
import { TermIntroductionList } from '../../root/TermIntroductionList';
import { NqCommon } from '../../sal/NqCommon';
import { NPromise } from '../../utils/NPromise';
import { UIData, type UIDescription } from '../file/UIData';
import type { BaseCore } from './BaseCore';
import type { ChangeBg } from './cmdEvent/ChangeBg';
import type { ChangeForeground } from './cmdEvent/ChangeForeground';
import type { ShowAside } from './cmdEvent/ShowAside';
import type { ShowCG } from './cmdEvent/ShowCG';
import { ExButtonViewMgr } from './ExButton/ExButtonViewMgr';
import { OptionsWatch } from './ExButton/OptionsWatch';
import type { BackGroundView } from './HalfCoreView/BackGroundView';
import { ForeGroundView } from './HalfCoreView/ForeGroundView';
import type { SceneLayer } from './HalfCoreView/SceneLayer';
import { ModeView } from './ModeView';
import { CommonShowAsideView } from './ShowCG/CommonShowAsideView';
import { CommonShowCGView } from './ShowCG/CommonShowCGView';
import { type Arrival, type Comer, type ScreenPart, takenOff } from './takenOff';
import type { Later } from './ViewManager';

/** Draw order of the glossary's cards, above those layers that are added later. */
const CARDS = 999;

/**
 * A scene that illustrations and narrations may lie over, before a background and behind a foreground. What a command
 * takes off the screen stands in `takenOff`; here it leaves, and the command comes once there is room.
 */
export abstract class OverlaidView extends ModeView {
  readonly termIntroductionList = new TermIntroductionList();
  readonly foreGround = new ForeGroundView();
  readonly diffButtonMgr = new ExButtonViewMgr();
  abstract readonly backGround: BackGroundView;
  current_cg!: CommonShowCGView;
  current_aside!: CommonShowAsideView;
  /** The last illustration: an equal one takes its place without a change of picture. */
  private _lastPicture: ShowCG | null = null;
  private readonly _options: OptionsWatch;

  constructor(core: BaseCore) {
    super(core);
    this._options = new OptionsWatch(core, {
      begin: height => this._makeRoomForOptions(height),
      move: ([first]) => first && this._seeOption(first),
      leave: time => this._takeRoomBack(time),
    });
  }

  /** The look of the mode. */
  get uiData(): UIDescription {
    return UIData.coreUiData(this._core.coreType)!;
  }

  show_cg(picture: ShowCG): Later<boolean> {
    this._tell(picture);
    const last = this._lastPicture;
    const stays = last?.cgPic === picture.cgPic && !last.animation_timeout && !picture.animation_timein;
    this._lastPicture = picture;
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
    this._tell(aside);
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

  change_bg(background: ChangeBg): Later<void> {
    const isOther = this.backGround.checkChange(background);
    const hasIllustration = Boolean(this.current_cg.cgSprit.src);
    const isWaitedFor = !NqCommon.isRealPreview && hasIllustration && !this.isRestoring;
    return new NPromise(resolve => {
      const change = () => {
        this.backGround.change_bg(background);
        this._renew(this.backGround);
        resolve();
      };
      this._clearScene('change_bg', { isOther }, change, isWaitedFor);
    });
  }

  change_fg(foreground: ChangeForeground): Later<void> {
    const isOther = this.foreGround.checkChange(foreground);
    return new NPromise(resolve => {
      const change = () => {
        this._renew(this.foreGround);
        this.foreGround.change_bg(foreground);
        resolve();
      };
      this._clearScene('change_fg', { isOther }, change);
    });
  }

  override dispose(): void {
    if (this._isDispose) return;
    this._options.end();
    super.dispose();
  }

  /** Options come in. Their height and what texts take above them, which is answered, are screen pixels. */
  protected _makeRoomForOptions(_height: number): number {
    const { optionsTop, moveTime } = this.diffButtonMgr;
    return Math.max(
      ...[this.current_cg, this.current_aside].map(text => text.standAbove(optionsTop, moveTime)),
    );
  }

  /** The first one moves, to this place on the screen. */
  protected _seeOption(_place: Point): void {}

  /** They leave, in milliseconds. */
  protected _takeRoomBack(time: number): void {
    this.current_cg.comeDown(time);
    this.current_aside.comeDown(time);
  }

  /** Adds the glossary's cards, which stay above what comes later. */
  protected _addCards(): void {
    this.addChild(this.termIntroductionList);
    this.termIntroductionList.zIndex = CARDS;
  }

  /** Adds illustration and narration over the layers that are there so far. */
  protected _addOverlays(): void {
    this.current_cg = new CommonShowCGView(this, this.uiData, this.termIntroductionList);
    this.current_aside = new CommonShowAsideView(this, this.uiData, this.termIntroductionList);
  }

  /** A layer gets another picture: what image commands did to the last one is undone. */
  protected _renew(layer: SceneLayer): void {
    layer.resetLayer();
  }

  /** Notes what is told, for modes whose saves need it. */
  protected _tell(_command: ShowCG | ShowAside): void {}

  /** Whoever speaks makes room for a text over the scene. */
  protected _clearStage(_command: ShowCG | ShowAside, next: () => void): void {
    next();
  }

  /** What was said is forgotten with the parts that leave the screen. */
  protected _forget(_parts: ReadonlySet<ScreenPart>): void {}

  /** Lets those parts go that a command takes off the screen, and goes on after that. */
  protected _makeRoom(
    comer: Comer,
    arrival: Arrival,
    next: () => void,
    isWaitedFor = !NqCommon.isRealPreview,
  ): void {
    const leaving = takenOff(this._core.coreType, comer, arrival);
    const goOn = () => {
      // A performance, or the next chapter, begins at once.
      if (leaving.has('narration')) this.current_aside.fadeOut(comer === 'fade_message');
      next();
    };
    if (leaving.has('illustration')) this._clearIllustration(goOn, isWaitedFor);
    else goOn();
  }

  private _clearScene(comer: Comer, arrival: Arrival, next: () => void, isWaitedFor?: boolean): void {
    this._forget(takenOff(this._core.coreType, comer, arrival));
    this._makeRoom(comer, arrival, next, isWaitedFor);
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
}
