/*
 * Shows a notice over the whole screen when PublicWatch reports a division by zero. The first
 * report builds the sprites; hiding only switches visibility, so later reports show the same ones
 * again. A click on the mask or the icon hides it, and in auto-play a timer started from the frame
 * update does.
 */
import { STATIC_RES } from '../resources/STATIC_RES';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import { across, down } from './designPixels';
import { LEventListener } from './LEventListener';
import { LSprite } from './LSprite';
import { LText } from './LText';
import { PublicWatch } from './PublicWatch';
import { WindowStatic } from './WindowStatic';

/** Lengths in design pixels, from the panel's edges. */
const LAYOUT = {
  panelWidth: 945,
  panelHeight: 325.5,
  titleSize: 54,
  titleTop: 45,
  closeRight: 110,
  closeTop: 40,
  closeScale: 0.75,
  textSize: 45,
  textLineHeight: 1.6,
};
/**
 * Has its alpha already: the colour setter of LText appends one to a shorter list in place, and
 * both labels share this list.
 */
const INK = [53, 65, 104, 255];
const BACK_INSETS = [10, 10, 10, 10];
const PANEL_INSETS = [15, 15, 15, 15];
/** Milliseconds that it stays in auto-play. */
const AUTO_TIME = 1000;

/** Tells an author that a value was divided by zero. */
export class NumericWindow extends LEventListener {
  private _modelMask?: LSprite;
  private _timer?: number | null;
  /**
   * Kept in a field because `watch` and `removeWatch` must be given the same function.
   */
  private readonly _onNotice = () => this._show();

  constructor() {
    super();
    this.visible = false;
    PublicWatch.instance.observe.watch(PublicWatch.SHOW_NUMERIC_WINDOW, this._onNotice);
  }

  hideModal(): void {
    SALInterface.SAL_clearTimeout(this._timer);
    this._timer = null;
    this.visible = false;
  }

  override __update(): void {
    super.__update();
    if (!this.visible || !NqCommon.bAutoPlayStory) return;
    // Runs with every frame, but `??=` starts a timer only while none is pending. The time
    // therefore counts from the first visible frame in auto-play, and `hideModal` must reset the
    // field to null or the next notice would get no timer.
    this._timer ??= SALInterface.SAL_setTimeout(() => this.hideModal(), AUTO_TIME);
  }

  override dispose(): void {
    if (this._isDispose) return;
    // Clears a pending timer too, which would otherwise call `hideModal` after disposal.
    this.hideModal();
    PublicWatch.instance.observe.removeWatch(PublicWatch.SHOW_NUMERIC_WINDOW, this._onNotice);
    super.dispose();
  }

  /** Readers never see it, so it's built when it's first needed. */
  private _show(): void {
    this._modelMask ??= this._build();
    this.visible = true;
  }

  private _build(): LSprite {
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE: scale } = WindowStatic;
    const [width, height] = [LAYOUT.panelWidth * scale, LAYOUT.panelHeight * scale];
    const [mask, panel, icon] = ['maskBackground', 'modelBackground', 'closeIcon'].map(name => {
      const part = new LSprite();
      part.mouseEnable = true;
      part.src = STATIC_RES.get(`engine/termUI/${name}.png`);
      return part;
    });
    mask.sizeGrid(BACK_INSETS, SCREEN_WIDTH, SCREEN_HEIGHT);
    panel.sizeGrid(PANEL_INSETS, width, height);
    // Positions are fractions of the screen, so the pixel margin is divided by the screen's width.
    panel.x = (SCREEN_WIDTH - width) / 2 / SCREEN_WIDTH;
    panel.y = (SCREEN_HEIGHT - height) / 2 / SCREEN_HEIGHT;
    icon.scale = LAYOUT.closeScale * scale;
    // The distance counts from the right edge: 945 - 110 puts the icon at 835 design pixels.
    icon.x = across(LAYOUT.panelWidth - LAYOUT.closeRight);
    icon.y = down(LAYOUT.closeTop);
    for (const part of [mask, icon]) part.addEventListener(LSprite.CLICK, this.hideModal, this);
    this.addChild(mask);
    mask.addChild(panel);
    panel.addChild(icon);
    panel.addChild(label('提示', LAYOUT.titleSize, 1, LAYOUT.titleTop * scale));
    panel.addChild(label('除数不能为0。', LAYOUT.textSize, LAYOUT.textLineHeight, height / 2));
    return mask;
  }
}

/** A line in the middle of the panel; its top is in screen pixels. */
function label(text: string, size: number, lineHeight: number, top: number): LText {
  const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE: scale } = WindowStatic;
  const line = new LText();
  line.textColor = INK;
  line.setTextInfo(Math.floor(size * scale), lineHeight);
  line.text = text;
  line.x = (LAYOUT.panelWidth * scale - line.width) / 2 / SCREEN_WIDTH;
  line.y = top / SCREEN_HEIGHT;
  return line;
}
