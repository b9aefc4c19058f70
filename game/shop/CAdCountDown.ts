import { dialogPixels as px } from '../display/dialogPixels';
import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';

const LEVEL = 7900;
const SIZE = { width: 320, height: 30, text: 18 };
const A_SECOND = 1000;
const MINUTE = 60;
const NO_TIMER = -1;

/** Counts the seconds until the reader may watch an advert again. */
export class CAdCountDown extends OContainer {
  /** Seconds left. */
  curCD = 0;
  timerID = NO_TIMER;
  private readonly _text = new OText('', false, px(SIZE.text));

  constructor() {
    super(px(SIZE.width), px(SIZE.height));
    this.init();
  }

  init(): void {
    this.parent = rt.g;
    this.setIndex(LEVEL);
    this.setBlockTouch(true);
    const ground = new OBitmap(paths.adCountDownBG);
    ground.setSize(px(SIZE.width), px(SIZE.height));
    this.addChild(ground);
    this._text.setColor(host.SALColor(255, 255, 255, 255));
    this.addChild(this._text);
    this.setVisible(false);
  }

  show(total: number, posY: number): void {
    this._stop();
    this.curCD = total;
    this._write();
    this.timerID = host.SAL_setInterval(() => this.updateCD(), A_SECOND);
    this.setPosition((rt.gGameWidth - px(SIZE.width)) / 2, posY);
    this.setVisible(true);
  }

  updateCD(): void {
    this.curCD--;
    if (this.curCD > 0) this._write();
    else this.hide();
  }

  private _write(): void {
    this._text.setText(this.getCDString());
    const { textWidth, textHeight } = this._text;
    this._text.setPosition((px(SIZE.width) - textWidth) / 2, (px(SIZE.height) - textHeight) / 2);
  }

  getCDString(): string {
    const minutes = Math.floor(this.curCD / MINUTE);
    const seconds = Math.floor(this.curCD - MINUTE * minutes);
    return `广告冷却中，${minutes > 0 ? `${minutes}分` : ''}${seconds}秒后可再次观看`;
  }

  hide(): void {
    this.setVisible(false);
    this._stop();
  }

  private _stop(): void {
    if (this.timerID !== NO_TIMER) host.SAL_clearInterval(this.timerID);
    this.timerID = NO_TIMER;
  }

  override dispose(): void {
    this._stop();
    super.dispose();
  }
}
