import { STATIC_RES } from '../../engine/resources/STATIC_RES';
import { Container } from '../middleWidget/Container';
import { ImgView } from '../middleWidget/picture/ImgView';
import { TextView } from '../middleWidget/text/TextView';

const TEXT_SIZE = 42;
const ROW_HEIGHT = 60;
const GREY = '#808080';

/** What a purchase still costs, and below it what the reader has. */
export class FlowerAmounts extends Container {
  private readonly _cost: TextView;
  private readonly _balance: TextView;

  /** The second row may begin further right; the cost may have something behind it. */
  constructor(
    indentation: number,
    private readonly _remark = '',
  ) {
    super();
    this._cost = this._addRow('购买还需消耗', 0, 0);
    this._balance = this._addRow('账户当前可用', indentation, ROW_HEIGHT, GREY);
  }

  setAmounts(cost: number, balance: number): void {
    this._cost.text = `${cost}朵${this._remark}`;
    this._balance.text = `${balance}朵`;
  }

  /** A caption, a flower, and the text for the amount. */
  private _addRow(caption: string, x: number, y: number, color?: string): TextView {
    const captionText = this._addText(x, y, color);
    captionText.text = caption;
    const iconX = x + captionText.width;
    const icon = new ImgView();
    this.addChild(icon);
    icon.x = iconX;
    icon.y = y;
    icon.sizeGrid([1, 1, 1, 1], TEXT_SIZE, TEXT_SIZE);
    icon.src = STATIC_RES.get('BuyTip/shopFlower.png');
    return this._addText(iconX + TEXT_SIZE, y, color);
  }

  private _addText(x: number, y: number, color?: string): TextView {
    const text = new TextView();
    this.addChild(text);
    text.x = x;
    text.y = y;
    text.fontSize = TEXT_SIZE;
    text.fontColor = color;
    return text;
  }
}
