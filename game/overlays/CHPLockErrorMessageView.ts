import { dialogPixels as px } from '../display/dialogPixels';
import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { ONButton } from '../display/ONButton';
import { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import { get16Color } from '../runtime/helpers';
import { paths } from '../runtime/ResPaths';

const LEVEL = 8000;
const CARD = { width: 480, height: 320 };
const ICON = { size: 80, y: 44 };

type Size = readonly [width: number, height: number];
const RETRY: Size = [145, 46];
/** It reaches up to the card's right edge. */
const CLOSE: Size = [42, 42];
const CLOSE_Y = 24;

const TEXT_SIZE = 18;
/** Below the icon, the title and the message. */
const GAPS = [22, 14, 34];

/** Tells the reader that the network is gone. Nothing waits for it: both buttons close it. */
export class CHPLockErrorMessageView extends OContainer {
  constructor() {
    const { gGameWidth: width, gGameHeight: height } = rt;
    super(width, height);
    this.parent = rt.g;
    this.setIndex(LEVEL);
    this.setSize(width, height);
    this.setBlockTouch(true);
    const [cardWidth, cardHeight, icon] = [CARD.width, CARD.height, ICON.size].map(px);
    const x = (width - cardWidth) >> 1;
    const y = (height - cardHeight) >> 1;
    const iconY = y + px(ICON.y);
    this._addPicture(paths.autoSaveMaskPath, 0, 0, width, height);
    this._addPicture(paths.SHOP_LOCK_BG, x, y, cardWidth, cardHeight);
    this._addPicture(paths.hpErrorIcon, (width - icon) >> 1, iconY, icon, icon);
    const title = this._addText('网络异常', iconY + icon + px(GAPS[0]));
    const message = this._addText('请检查或打开网络后重试', title.y + title.textHeight + px(GAPS[1]));
    const retry = this._addButton(paths.autoSaveJxPath, '重试', RETRY, () => this.continueView());
    retry.setPosition((width - px(RETRY[0])) >> 1, message.y + message.textHeight + px(GAPS[2]));
    const close = this._addButton(paths.SHOP_LOCK_CLOSE, '', CLOSE, () => this.closeView());
    close.setPosition(x + cardWidth - px(CLOSE[0]), y + px(CLOSE_Y));
  }

  private _addPicture(address: string, x: number, y: number, width: number, height: number): void {
    const picture = new OBitmap(address);
    this.addChild(picture);
    picture.setSize(width, height);
    picture.setPosition(x, y);
  }

  private _addText(content: string, y: number): OText {
    const text = new OText(content, false, px(TEXT_SIZE));
    text.setColor(get16Color('#2e2f31'));
    this.addChild(text);
    text.setPosition((rt.gGameWidth - text.textWidth) >> 1, y);
    return text;
  }

  private _addButton(picture: string, label: string, size: Size, onClick: () => void): ONButton {
    const button = new ONButton(picture, picture, label);
    this.addChild(button);
    button.setSize(px(size[0]), px(size[1]));
    button.setTextColor(get16Color('#ffffff'));
    button.setFont('黑体');
    button.setTextSize(px(TEXT_SIZE));
    button.addClick(onClick);
    return button;
  }

  continueView(): void {
    this.dispose();
  }

  closeView(): void {
    this.dispose();
  }
}
