import type { HostTouch } from '../../../../../host/HostApi';
import { LAdaptText } from '../../../root/LAdaptText';
import { LListItem } from '../../../root/LListItem';
import { LSprite } from '../../../root/LSprite';
import { LText } from '../../../root/LText';
import { TapWatch } from '../../../root/TapWatch';
import { TextGround } from '../../../root/TextGround';
import { WindowStatic } from '../../../root/WindowStatic';
import { SALInterface } from '../../../sal/SALInterface';
import { NPromise } from '../../../utils/NPromise';
import type { ChoiceOption } from '../cmdEvent/ShowTextDiff';
import { atlases } from './atlases';
import type { ChoiceLook, OptionPictureLook, ShareBarLook } from './choiceLook';

type Done = () => void;

/** How small long titles become before they break into lines, as a part of their usual size. */
const SMALLEST_TITLE = 0.8;

/** One option of a choice: its title, the mark of an earlier choice, and the share of readers who took it. */
export class ExButton extends LListItem {
  readonly exData: ChoiceOption;
  readonly title: string | undefined;
  readonly uiData: ChoiceLook;
  /** The option's place in the choice. */
  exIndex = -1;
  /** False when the reader doesn't meet the option's conditions. */
  isConditional = true;
  /** Whether the reader scrolls what the option stands in. */
  isScrolled = true;
  /** The share of readers in percent. */
  progress = 0;
  /** Frames that the share takes to grow. */
  tweenFream = 15;

  readonly upSp = new TextGround(() => this.uiData.font_color);
  readonly downSp = new TextGround(() => this.uiData.font_color);
  readonly normalProgressSp = new LSprite();
  readonly selectProgressSp = new LSprite();
  readonly titleText = new LAdaptText();
  readonly progressBack = new LSprite();
  readonly progressText = new LText();
  readonly fingerSp = new LSprite();

  private readonly _picture = atlases.options;
  /** How much higher the option is than its look, to hold its title; in design pixels. */
  private _surplus = 0;
  private _isSelected = false;
  private _isCurrentSelect = false;
  private _framesLeft = 0;
  private _onClick: ((button: ExButton) => void) | null = null;
  private _onPress: ((touch: HostTouch) => void) | null = null;
  private _onLoad: Done | null = null;
  private readonly _tap = new TapWatch();

  constructor(option: ChoiceOption, look: ChoiceLook) {
    super();
    this.exData = option;
    this.title = option.title;
    this.uiData = look;
    this._addParts();
    this.setTitleText();
    this.setUpSp();
    this.setDownSp();
    this.setNormalProgressSp();
    this.setSelectProgressSp();
    this.setFingerSp();
    for (const back of [this.upSp, this.downSp]) this._listen(back);
    for (const picture of [this.upSp, this.downSp, this.progressBack]) {
      picture.addEventListener(LSprite.LOAD_COMPLETE, this._checkLoad, this);
      picture.addEventListener(LSprite.LOAD_ERROR, this._checkLoad, this);
    }
  }

  /** Whether the reader has chosen the option, now or earlier. */
  get isSelected(): boolean {
    return this._isSelected;
  }

  set isSelected(isSelected: boolean) {
    this._isSelected = isSelected;
    this.fingerSp.visible = isSelected;
  }

  /** Whether it's the option that was chosen this time. */
  get isCurrentSelect(): boolean {
    return this._isCurrentSelect;
  }

  set isCurrentSelect(isCurrent: boolean) {
    this._isCurrentSelect = isCurrent;
    this.upSp.visible = !isCurrent;
    this.downSp.visible = isCurrent;
  }

  /** Makes ready for another choice: what the share stands on, and its number, stay. */
  resetVisible(): void {
    this.isCurrentSelect = false;
    this.normalProgressSp.visible = false;
    this.selectProgressSp.visible = false;
  }

  /** Without a callback the option takes no taps. */
  setClickCallBack(callBack: ((button: ExButton) => void) | null): void {
    this._onClick = callBack;
    this.upSp.mouseEnable = callBack !== null;
  }

  setDownCallBack(callBack: ((touch: HostTouch) => void) | null): void {
    this._onPress = callBack;
  }

  /** Completes when the pictures are there or have failed, never within this call. */
  load(): NPromise<void> {
    return new NPromise(done => {
      this._onLoad = done;
      this.setDownSp();
      this.setSelectProgressBack();
      this.setUpSp();
    });
  }

  /** Leaves, and is disposed then. */
  fadeOutScene(time: number): NPromise<void> {
    return new NPromise(done => {
      this.fadeTo(0, time, () => {
        this.dispose();
        done();
      });
    });
  }

  // The share of readers

  /** Lets the share grow; completes when the bar has its length. */
  showProgress(): NPromise<void> {
    return new NPromise(done => {
      this.showProgressText();
      if (this._isCurrentSelect) this.showCurrentProgressAnimation(done);
      else this.showProgressAnimation(done);
    });
  }

  showProgressText(): void {
    const { x, y, font_size, font_color } = this.uiData.proportion;
    this.showProgressBack();
    this._framesLeft = this.tweenFream;
    this.progressText.textColor = [...font_color];
    this.progressText.textSize = font_size * WindowStatic.BASE_RATIO_SCALE;
    place(this.progressText, x, y + this._surplus / 2);
    this.removeEventListener(ExButton.ENTER_FREAM, this.updateProgerssText, this);
    this.addEventListener(ExButton.ENTER_FREAM, this.updateProgerssText, this);
  }

  showProgressBack(): void {
    this.progressBack.alpha = 1;
    if (this._isCurrentSelect) this.setSelectProgressBack();
    else this.setUnSelectProgressBack();
  }

  showProgressAnimation(done?: Done): void {
    const { progress0, viewport } = this.uiData;
    this._growBar(this.normalProgressSp, progress0, (viewport.w * this.progress) / 100, done);
  }

  showCurrentProgressAnimation(done?: Done): void {
    const { progress1, viewport } = this.uiData;
    this._growBar(this.selectProgressSp, progress1, Math.floor((viewport.w * this.progress) / 100), done);
  }

  /** One frame of the growing number. */
  updateProgerssText(): void {
    this._framesLeft--;
    if (this._framesLeft <= 0) this.updateEndProgerssText();
    else this._showShare(Math.floor((1 - this._framesLeft / this.tweenFream) * this.progress));
  }

  updateEndProgerssText(): void {
    this._showShare(this.progress);
    this.removeEventListener(ExButton.ENTER_FREAM, this.updateProgerssText, this);
  }

  // Each part's place in the look

  setTitleText(): void {
    const { diff_text_area, font_color, font_size } = this.uiData;
    const [x, y, w, h] = diff_text_area;
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const { titleText } = this;
    titleText.setConfig(font_color, Math.floor(font_size * scale));
    titleText.text = this.title;
    this._fitTitle(w * scale);
    const { width, height } = titleText;
    this._surplus = Math.max(height / scale - h, 0);
    place(titleText, x + (w - width / scale) / 2, y + (h + this._surplus - height / scale) / 2);
    titleText.showAllText();
  }

  setUpSp(): void {
    this._setGround(this.upSp, this.uiData.bg_src0);
    this.itemHeight = (this.uiData.bg_src0.src.h + this._surplus) * WindowStatic.BASE_RATIO_SCALE;
  }

  setDownSp(): void {
    this._setGround(this.downSp, this.uiData.bg_src1);
  }

  setNormalProgressSp(): void {
    this._setPicture(this.normalProgressSp, this.uiData.progress0);
  }

  setSelectProgressSp(): void {
    this._setPicture(this.selectProgressSp, this.uiData.progress1);
  }

  setFingerSp(): void {
    this._setSign(this.fingerSp, this.uiData.fingerprint);
  }

  setUnSelectProgressBack(): void {
    this._setSign(this.progressBack, this.uiData.proportion_src0);
  }

  setSelectProgressBack(): void {
    this._setSign(this.progressBack, this.uiData.proportion_src1);
  }

  /** The parts from the bottom up. Pictures are drawn in design pixels, texts in the screen's. */
  private _addParts(): void {
    const bars = [this.normalProgressSp, this.selectProgressSp];
    const parts = [
      ...[this.upSp, this.downSp, ...bars],
      ...[this.titleText, this.progressBack, this.progressText, this.fingerSp],
    ];
    for (const part of parts) this.addChild(part);
    for (const picture of [this.upSp, this.downSp, ...bars, this.progressBack, this.fingerSp]) {
      picture.scale = WindowStatic.BASE_RATIO_SCALE;
    }
    for (const hidden of [this.downSp, ...bars, this.fingerSp]) hidden.visible = false;
    this.progressBack.alpha = 0;
    this.titleText.isCalculateFontNum = true;
  }

  /** Draws a long title smaller, and one that is still too long on several lines. */
  private _fitTitle(width: number): void {
    const { titleText } = this;
    const smallest = titleText.fontSize * SMALLEST_TITLE;
    while (titleText.width > width && titleText.fontSize > smallest) titleText.fontSize--;
    if (titleText.width <= width) return;
    // It has been counted already.
    titleText.isCalculateFontNum = false;
    titleText.text = `#p[c]${this.title}`;
    titleText.maxWidth = width;
  }

  private _setGround(picture: LSprite, look: OptionPictureLook): void {
    this._setPicture(picture, look);
    if (this._surplus === 0) return;
    const { w, h } = look.src;
    const edge = Math.floor(h / 2) - 1;
    picture.sizeGrid([edge, edge, edge, edge], w, h + this._surplus);
  }

  /** It stands in the middle of the option's height. */
  private _setSign(picture: LSprite, look: OptionPictureLook): void {
    this._setPicture(picture, { ...look, y: look.y + this._surplus / 2 });
  }

  private _setPicture(picture: LSprite, { x, y, src }: OptionPictureLook): void {
    picture.setAtlas(this._picture, [src.x, src.y, src.w, src.h]);
    place(picture, x, y);
  }

  private _growBar(bar: LSprite, look: ShareBarLook, width: number, done?: Done): void {
    const { size_grid_group: insets, src } = look;
    const height = src.h + this._surplus;
    bar.visible = true;
    bar.sizeGrid(insets, insets[0] + insets[1], height);
    bar.sizeGridTo(insets, width, height, this.tweenFream, done);
  }

  private _showShare(percent: number): void {
    this.progressText.text = `${percent}%`;
  }

  /** A finger on the option may also scroll what the option stands in. */
  private _listen(back: LSprite): void {
    back.mouseEnable = true;
    back.mouseThrough = true;
    back.addEventListener(LSprite.CLICK, this._click, this);
    SALInterface.SAL_addTouchDown(back.container, this._press, undefined, this);
  }

  private _press(touch: HostTouch): void {
    this._tap.press(touch);
    this._onPress?.(touch);
    this.bubblingTDown(touch);
  }

  private _click(touch: HostTouch): void {
    this._tap.follow(touch);
    // A drag has scrolled the options, and chosen none.
    if (!this.isScrolled || this._tap.isTap) this._onClick?.(this);
  }

  private _checkLoad(): void {
    const { upSp, downSp, progressBack } = this;
    if (!this._onLoad || !upSp.loadComplete || !downSp.loadComplete || !progressBack.loadComplete) return;
    const done = this._onLoad;
    this._onLoad = null;
    SALInterface.SAL_setTimeout(() => {
      if (!this._isDispose) done();
    }, 0);
  }
}

/** Puts a part at a place in design pixels, counted from the option's corner. */
function place(part: LSprite | LAdaptText, x: number, y: number): void {
  part.isUseInnerDiff = false;
  part.innerX = x;
  part.innerY = y;
}
