import { STATIC_RES } from '../../../engine/resources/STATIC_RES';
import type { Attributes } from '../../interface/CultivateInterface';
import { SceneData } from '../../SceneData';
import type { Numeric } from '../CultivateDisplayObject';
import { UIBaseView } from '../UIBaseView';
import { CIconText } from './CIconText';

const GAME_PLATFORM = 1;
/** The game platform counts in hundredths of a flower. */
const FLOWER = 100;

/** Where the text stands: `typesetting` of the widget. */
const Typesetting = { RIGHT: 0, LEFT: 1, BELOW: 2, ABOVE: 3 };

/** An amount of money with the platform's sign for it. */
export class CMoneyText extends CIconText {
  private _typesetting = 0;

  constructor() {
    super();
    this.space = 10;
    this.fontSize = 18;
    this.fontColor = '#000000';
    this.imgView.visible = false;
    this.textView.visible = false;
    const isGame = SceneData.inter_plat === GAME_PLATFORM;
    this.imgView.src = STATIC_RES.get(isGame ? 'money/flower.png' : 'money/diamond.png');
  }

  override setAttributes(attributes: Attributes): void {
    UIBaseView.prototype.setAttributes.call(this, attributes);
    for (const key of ['text', 'fontSize', 'fontColor', 'typesetting', 'iconTextSpacing']) {
      this.setAttr(key, attributes[key]);
    }
  }

  override get text(): string {
    return super.text;
  }

  /** An amount in the platform's unit; what is no number is shown as it is. */
  override set text(text: unknown) {
    const amount = Number(text ?? '') / (SceneData.inter_plat === GAME_PLATFORM ? FLOWER : 1);
    super.text = Number.isNaN(amount) ? text : Math.round(amount) || 0;
  }

  get typesetting(): number {
    return this._typesetting;
  }

  set typesetting(typesetting: Numeric) {
    this._typesetting = Number(typesetting);
  }

  get iconTextSpacing(): number {
    return this.space;
  }

  set iconTextSpacing(space: Numeric) {
    this.space = space;
  }

  /** The narrower part stands in the middle of the wider one. */
  override customLayout(): void {
    const { imgView: icon, textView: text, space } = this;
    if (!icon.width || !icon.height) return;
    icon.visible = true;
    text.visible = true;
    const [wide, narrow] = text.width > icon.width ? [text, icon] : [icon, text];
    const { RIGHT, LEFT, BELOW, ABOVE } = Typesetting;
    const [first, second] =
      this._typesetting === LEFT || this._typesetting === ABOVE ? [text, icon] : [icon, text];
    if (this._typesetting === RIGHT || this._typesetting === LEFT) {
      first.x = 0;
      second.x = first.width + space;
      wide.y = 0;
      narrow.y = (wide.height - narrow.height) / 2;
    } else if (this._typesetting === BELOW || this._typesetting === ABOVE) {
      first.y = 0;
      second.y = first.height + space;
      wide.x = 0;
      narrow.x = (wide.width - narrow.width) / 2;
    }
  }
}
