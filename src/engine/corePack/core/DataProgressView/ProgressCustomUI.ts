import { across, down } from '../../../root/designPixels';
import { LSprite } from '../../../root/LSprite';
import { LText } from '../../../root/LText';
import { WindowStatic } from '../../../root/WindowStatic';
import type { ValueBarRecord } from '../../file/valueBarRecord';
import type { BarLook } from './barLook';

const SHOWN = 1;
const SHOWN_WITH_CHANGES = 2;
/** How much further in the texts stand without icons, in design pixels. */
const INDENT = 60;

/** What stands at both ends of the value bar: a text and an icon each. */
export class ProgressCustomUI extends LSprite {
  private readonly _leftText = new LText();
  private readonly _leftIcon = new LSprite();
  private readonly _rightText = new LText();
  private readonly _rightIcon = new LSprite();
  private _sides!: ValueBarRecord['base_area'];
  private _look!: BarLook;
  /** How much higher the bar is than its description says, in screen pixels. */
  private _extraHeight = 0;

  constructor() {
    super();
    for (const part of [this._leftText, this._leftIcon, this._rightText, this._rightIcon]) {
      part.visible = false;
      this.addChild(part);
    }
    for (const icon of [this._leftIcon, this._rightIcon]) {
      icon.addEventListener(LSprite.LOAD_COMPLETE, () => this._fitIcon(icon));
    }
  }

  init(bar: ValueBarRecord, look: BarLook): void {
    this._look = look;
    this.refresh(bar);
  }

  /** Takes texts and icons again. Nothing that is on show is hidden by it. */
  refresh({ base_area }: ValueBarRecord): void {
    this._sides = base_area;
    const { left_text, right_text, left_icon, right_icon } = base_area;
    const { textSize, textColor } = this._look.progressCustomUI.textInfo;
    for (const [label, { text, status }] of [
      [this._leftText, left_text],
      [this._rightText, right_text],
    ] as const) {
      label.textSize = textSize * WindowStatic.BASE_RATIO_SCALE;
      label.textColor = textColor;
      label.text = text;
      if (status === SHOWN) label.visible = true;
    }
    for (const [sprite, { icon, status }] of [
      [this._leftIcon, left_icon],
      [this._rightIcon, right_icon],
    ] as const) {
      if (sprite.src !== icon) sprite.src = icon;
      if (status === SHOWN && icon) sprite.visible = true;
    }
    this._layOut();
  }

  /** Shows what belongs to changes. */
  showAutoText(): void {
    this._showWithChanges(true);
  }

  hiddenAutoText(): void {
    this._showWithChanges(false);
  }

  /** Icons stay in the middle of a bar that is higher than described. */
  reSetProgressHeight(extraHeight: number): void {
    this._extraHeight = extraHeight;
    this._placeIcons();
  }

  private _showWithChanges(isShown: boolean): void {
    const { left_text, right_text, left_icon, right_icon } = this._sides;
    for (const [part, { status }] of [
      [this._leftText, left_text],
      [this._leftIcon, left_icon],
      [this._rightText, right_text],
      [this._rightIcon, right_icon],
    ] as const) {
      if (status === SHOWN_WITH_CHANGES) part.visible = isShown;
    }
  }

  private _layOut(): void {
    const { _leftText, _rightText } = this;
    const { x, y } = this._look.progressCustomUI.textInfo;
    const hasIcons = this._leftIcon.visible && this._rightIcon.visible;
    _leftText.x = across(hasIcons ? x : x + INDENT);
    _leftText.y = down(y);
    _rightText.x = this._mirrored(_leftText.x, _rightText.width);
    _rightText.y = _leftText.y;
    this._placeIcons();
  }

  private _placeIcons(): void {
    const { x, y } = this._look.progressCustomUI.IconInfo;
    const isLoaded = (icon: LSprite) => icon.loadComplete && icon.width > 0;
    for (const icon of [this._leftIcon, this._rightIcon]) {
      const lowered = isLoaded(icon) ? this._extraHeight / 2 / WindowStatic.SCREEN_HEIGHT : 0;
      icon.y = down(y) + lowered;
    }
    this._leftIcon.x = across(x);
    if (isLoaded(this._rightIcon)) {
      this._rightIcon.x = this._mirrored(this._leftIcon.x, this._rightIcon.spWidth);
    }
  }

  /** The place of something so many pixels wide that stands as far from the right end as `x` is from the left one. */
  private _mirrored(x: number, width: number): number {
    return 1 - x - width / WindowStatic.SCREEN_WIDTH - 2 * WindowStatic.BASE_RATIO_X;
  }

  private _fitIcon(icon: LSprite): void {
    if (!icon.width) return;
    const { progressBg, progressCustomUI } = this._look;
    const edge = (WindowStatic.BASE_UI_WIDTH - progressBg.width) / 2;
    const width = progressCustomUI.IconInfo.x - edge;
    icon.scale = (width / icon.width) * WindowStatic.BASE_RATIO_SCALE;
    this._placeIcons();
  }
}
