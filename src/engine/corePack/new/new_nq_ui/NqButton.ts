import type { Numeric } from '../../../../systemPack/middleWidget/CultivateDisplayObject';
import { LayoutScript } from '../layout/LayoutScript';
import { NqLabel } from './NqLabel';
import { DOWN, TwoPictures, UP } from './TwoPictures';

/** Above whatever else lies on the button. */
const ABOVE = 99;

/** A picture that looks different while it's held down, with a caption in its middle. */
export class NqButton extends TwoPictures {
  private readonly _txtLabel = new NqLabel();

  constructor() {
    super();
    this.$createLabel();
    this.touchDown(() => this.$changeBtnStatus(DOWN));
    this.touchUp(() => this.$changeBtnStatus(UP));
    this.touchCancel(() => this.$changeBtnStatus(UP));
  }

  $createLabel(): void {
    this.addChild(this._txtLabel);
    this._txtLabel.zIndex = ABOVE;
    this._txtLabel.horizontal = 0;
    this._txtLabel.vertical = 0;
    this._txtLabel.addComponent(new LayoutScript());
  }

  /** How far below the middle the caption stands; it takes effect with the next change of a size. */
  get textDiffY(): number {
    return this._txtLabel.vertical ?? 0;
  }

  set textDiffY(distance: Numeric) {
    this._txtLabel.vertical = distance;
  }

  get text(): string {
    return this._txtLabel.text;
  }

  set text(text: string) {
    this._txtLabel.text = text;
  }

  get fontSize(): number {
    return this._txtLabel.fontSize;
  }

  set fontSize(size: Numeric) {
    this._txtLabel.fontSize = size;
  }

  get fontColor(): string {
    return this._txtLabel.fontColor;
  }

  set fontColor(color: string) {
    this._txtLabel.fontColor = color;
  }
}
