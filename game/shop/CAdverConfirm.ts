import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import type { ODisplayObject } from '../display/ODisplayObject';
import { ONButton } from '../display/ONButton';
import { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';

const LEVEL = 8000;
const TEXT_WIDTH = 260;
const TEXT_HEIGHT = 60;
const TEXT_GREY = 136;
const LABEL_SIZE = 20;

/** Asks the reader whether he wants to watch an advert. */
export class CAdverConfirm extends OContainer {
  private readonly _text = new OText('');
  /** Tells the host which of its adverts is asked for. */
  private _mark = '';
  /** It may take a while to come: a second tap would bring a second one. */
  private _isComing = false;

  constructor() {
    super(rt.gGameWidth, rt.gGameHeight);
    this.init();
  }

  init(): void {
    this.parent = rt.g;
    this.setIndex(LEVEL);
    // The story and its menu have to wait for the answer, wherever the reader taps.
    this.setSize(rt.gGameWidth, rt.gGameHeight);
    this.setBlockTouch(true);
    this._addPicture('bg', 0);
    this._addPicture('icon', -96);
    this._addButton('confirm', '看广告', 93, () => this._play());
    this._addButton('cancel', '取消', -93, () => rt.tv.adInfo.adFailCallback());
    this._text.setColor(host.SALColor(TEXT_GREY, TEXT_GREY, TEXT_GREY, 255));
    host.SAL_setElementSize(this._text.element, TEXT_WIDTH, TEXT_HEIGHT);
    this.addChild(this._text);
    this.setVisible(false);
  }

  private _addPicture(name: string, y: number): void {
    const picture: OBitmap = new OBitmap(`graphics/ad/${name}.png`, () => center(picture, 0, y));
    center(picture, 0, y);
    this.addChild(picture);
  }

  private _addButton(name: string, label: string, x: number, onClick: () => void): void {
    const place = () => center(button, x, 100);
    const button: ONButton = new ONButton(`graphics/ad/${name}.png`, '', label, false, place);
    button.setTextSize(LABEL_SIZE);
    button.addClick(onClick);
    place();
    this.addChild(button);
  }

  show(text: string, mark: string): void {
    this._mark = mark;
    this._isComing = false;
    this._text.setText(text);
    center(this._text, 0, 12);
    this.setVisible(true);
  }

  private _play(): void {
    if (this._isComing) return;
    this._isComing = true;
    rt.tv.adInfo.playAD(this._mark);
  }

  hide(): void {
    this.setVisible(false);
  }
}

/** Puts something beside the middle of the game. */
function center(view: ODisplayObject, x: number, y: number): void {
  view.setPosition((rt.gGameWidth - view.width) / 2 + x, (rt.gGameHeight - view.height) / 2 + y);
}
