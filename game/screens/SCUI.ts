import type { DCustomUIData, DCustomUIItem } from '../data/DCustomUIData';
import { fadeBehind } from '../display/fadeBehind';
import { OContainer } from '../display/OContainer';
import type { ONButton } from '../display/ONButton';
import { IMain } from '../interpreter/IMain';
import { GloableData } from '../runtime/GloableData';
import { FPS, rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { clientRefreshFlower } from '../runtime/hostCallbacks';
import { TOUCH_LEVEL } from '../runtime/input';
import { type Scene, scenes } from '../runtime/scenes';
import {
  barControl,
  buttonControl,
  type Control,
  digitsControl,
  numberControl,
  pictureControl,
  textControl,
} from './cuiControls';

const LEVEL = 6500;
/** The screen takes all touches; what the player hears of the whole canvas must lie above it meanwhile. */
const RAISED_TOUCH_LEVEL = 10_000;

/** Kinds of controls. */
const BUTTON = 0;
const TEXT = 1;
const NUMBER = 2;
const BAR = 4;

/** What the controls show: perhaps older values, with pictures that may be missing; older values; the present ones. */
const CHANGED = 1;
const LOADED = 2;
const SHOWN = 3;

/** Sells flowers. */
const TOP_UP = 3;
const NOT_REVIEWED = '本作品尚未过审，不能赠送鲜花';

interface PlacedControl extends Control {
  record: DCustomUIItem;
}

/**
 * A screen of the work's own. Some of its events run before it's built, some after, and some when a button is tapped;
 * the story stands still meanwhile.
 */
export class SCUI implements Scene {
  readonly kind = 'SCUI';
  waits = false;
  /** Its number in the work. */
  FIndex = 0;
  /** Frames in which it comes. */
  fadeFps = 0;
  /** Holds all controls; there while the screen is open. */
  mask: OContainer | null = null;
  onloadInter: IMain | null = null;
  loadingInter: IMain | null = null;
  buttonInter: IMain | null = null;
  buttons: ONButton[] = [];
  updateState: 1 | 2 | 3 = SHOWN;
  private _controls: PlacedControl[] = [];
  private _isFading = false;

  constructor(index: number, fadeFps = 0) {
    this.Build(index, fadeFps);
  }

  /** Becomes the screen of another number, or the same one afresh; whoever asks has disposed the former one. */
  Build(index: number, fadeFps = 0): void {
    this.FIndex = index;
    this.fadeFps = fadeFps;
    rt.tv.CUIFromIndex = index;
    rt.tv.customScreen = index;
    host.SAL_setElementIndex(rt.g, rt.eventContainer, RAISED_TOUCH_LEVEL);
    this.mask = new OContainer(rt.gGameWidth, rt.gGameHeight);
    this.mask.setSize(rt.gGameWidth, rt.gGameHeight);
    this.mask.setBlockTouch(true);
    if (fadeFps) this.mask.setAlpha(0);
    this.mask.parent = rt.g;
    this.mask.setIndex(LEVEL);
    this._isFading = false;
    this.updateState = SHOWN;
    const record = this._record;
    this.onloadInter = running(record?.loadEvent);
    this.loadingInter = running(record?.afterEvent);
  }

  /** It fades away or leads elsewhere, and takes nothing more. */
  get isLeaving(): boolean {
    const events = [this.onloadInter, this.loadingInter, this.buttonInter];
    return this._isFading || events.some(each => rt.tv.storyList.hasTurn(each));
  }

  private get _record(): DCustomUIData | undefined {
    const record = rt.tv.data.System.Cuis?.[this.FIndex];
    record?.loadEventData();
    return record;
  }

  /** Builds the controls, once their pictures are there; later ones are only waited for. */
  init(): void {
    if (!this.mask || this.isLeaving || this._controls.length) return;
    rt.tv.canvas.menuIsShow(false);
    for (const control of this._record?.controls ?? []) this.loadControls(control);
    if (this.fadeFps) this.mask.fadeTo(1, inMilliseconds(this.fadeFps));
  }

  // Its frames

  update(): void {
    if (this.onloadInter) {
      this._begin(this.onloadInter);
      return;
    }
    if (this.updateState === CHANGED) {
      this.updateState = LOADED;
      if (rt.gLoadAssets?.SCUINeedLoadTask()) {
        rt.gLoadAssets.prepare(this, 'SCUI');
        return;
      }
    }
    if (this.updateState === LOADED) {
      this.updateControl();
      this.updateState = SHOWN;
    }
    this._runEvents();
  }

  private _begin(events: IMain): void {
    if (events.isFinish()) {
      this.onloadInter = null;
      rt.gLoadAssets?.prepare(this, 'SCUI');
    } else {
      events.UpdateSCUI();
    }
  }

  /** Whatever they change is shown in the next frame. */
  private _runEvents(): void {
    const { mask } = this;
    if (this.loadingInter) {
      if (this.loadingInter.isFinish()) this.loadingInter = null;
      else this.loadingInter.UpdateSCUI();
      // They may have closed the screen, or opened another one in its place.
      if (this.mask !== mask) return;
      this.updateState = CHANGED;
    }
    if (this.buttonInter) {
      if (this.buttonInter.isFinish()) {
        this.buttonInter = null;
        this._enableButtons(true);
      } else {
        this.buttonInter.UpdateSCUI(true);
      }
      if (this.mask === mask) this.updateState = CHANGED;
    }
  }

  // Its controls

  /** Hidden until it's first refreshed. */
  loadControls(record: DCustomUIItem): void {
    const control = record.type === BUTTON ? this._button(record) : controlFor(record);
    control.view.setVisible(false);
    this.mask?.addChild(control.view);
    this._controls.push({ ...control, record });
  }

  private _button(record: DCustomUIItem): Control {
    const { index, isUserIndex } = record;
    const { vars } = rt.tv.system;
    const control = buttonControl(() => (isUserIndex ? vars.getVar(index) - 1 : index));
    control.view.settle();
    control.view.addClick(() => this.cmdButton(record));
    this.buttons.push(control.view);
    return control;
  }

  updateControl(): void {
    for (const { view, record, refresh } of this._controls) {
      refresh();
      view.setPosition(...this.getControlPoint(record));
      view.setVisible(true);
    }
  }

  getControlPoint({ isUserVar, x, y }: DCustomUIItem): [x: number, y: number] {
    const { vars } = rt.tv.system;
    return isUserVar ? [vars.getVar(x), vars.getVar(y)] : [x, y];
  }

  /** Until the events of a button are over no other one can be tapped. */
  cmdButton({ event }: Pick<DCustomUIItem, 'event'>): void {
    // Two fingers may have been on two buttons.
    if (this.buttonInter || this.isLeaving) return;
    this._enableButtons(false);
    this.buttonInter = running(event);
  }

  private _enableButtons(enabled: boolean): void {
    for (const button of this.buttons) button.setMouseEnable(enabled);
  }

  /** Lets the reader buy flowers; the screen is built anew when that's done. */
  createRecharge(): void {
    if (GloableData.getInstance().getIsUnaudited()) rt.hintMessage.setHint(NOT_REVIEWED, '#FFFFFF');
    else host.SAL_payMoney(TOP_UP, 0, null, null, clientRefreshFlower);
  }

  // Its end

  fadeScene(frames = 0, isExit = true, breakButtonEvent = true): void {
    const { mask } = this;
    if (!mask) return;
    this._isFading = true;
    // A save made from now on leads behind it.
    if (isExit) rt.tv.customScreen = null;
    if (breakButtonEvent) this._endButtonEvents();
    mask.fadeTo(0, inMilliseconds(frames), () => {
      if (!isExit || this.mask !== mask) return;
      this.dispose();
      // The panel that ends the play may have come over it.
      if (rt.tv.scene === this) rt.tv.scene = new scenes.SGame();
    });
  }

  private _endButtonEvents(): void {
    this.buttonInter?.end();
    this.buttonInter = null;
  }

  /** A screen that comes in its place covers it. */
  dispose(isCovered = false): void {
    const { mask } = this;
    if (!mask) return;
    const { canvas, adInfo } = rt.tv;
    canvas.menuIsShow(true);
    if (isCovered) fadeBehind(mask, () => mask.dispose());
    else mask.dispose();
    this.mask = null;
    this.waits = false;
    this._controls = [];
    this.buttons = [];
    this._endButtonEvents();
    adInfo.hideCountDown();
    // The story's own requests are still waited for.
    if (adInfo.curMain?.isCui) adInfo.dropRequest();
    // The tap that has closed it is no tap on the story.
    rt.onTouchClick = false;
    host.SAL_setElementIndex(rt.g, rt.eventContainer, TOUCH_LEVEL);
  }
}

function running(events: DCustomUIData['loadEvent'] = []): IMain {
  const interpreter = new IMain();
  interpreter.isCui = true;
  interpreter.loadEvent(events);
  return interpreter;
}

function inMilliseconds(frames: number): number {
  return (frames * 1000) / FPS;
}

/** All but buttons. */
function controlFor(record: DCustomUIItem): Control {
  const { vars, string } = rt.tv.system;
  const { type, index, isUserIndex, isUserString, image1, image2, stringIndex, maxIndex, color } = record;
  const value = () => vars.getVar(index);
  const nameIn = (text: string) => rt.utils.madeString(text);
  if (type === TEXT) return textControl(() => string.getVar(index), color);
  if (type === BAR) return barControl(image1, image2, value, () => vars.getVar(maxIndex));
  if (type === NUMBER) {
    const hasDigits = isUserIndex && nameIn(image1) !== '';
    if (hasDigits) return digitsControl(value, () => nameIn(image1));
    return numberControl(value, color, rt.tv.data.System.FontSize);
  }
  return pictureControl(() => nameIn(isUserString ? string.getVar(stringIndex) : image1));
}
