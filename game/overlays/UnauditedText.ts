import { OContainer } from '../display/OContainer';
import { OText } from '../display/OText';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { get16Color } from '../runtime/helpers';
import { host } from '../runtime/host';

const LEVEL = 100_100;
const TEXT_SIZE = 14;
/** Room for one character: the text goes down. */
const COLUMN = 15;
const SECOND_COLUMN = 38;
/** Between a word and its number below it. */
const GAP = 20;
const OPACITY = 0.5;
const RIGHT = 65;
const TOP = 210;

/** The page around the player knows who wrote the work. */
declare global {
  var commonPlayer: { gameMenu?: { author_uid?: number | string } } | undefined;
}

/** Says at the right edge that the work hasn't been reviewed yet, and whose it is. */
export class UnauditedText extends OContainer {
  constructor() {
    super();
    this.parent = rt.g;
    this.setIndex(LEVEL);
    const author = GloableData.getInstance().gameInfo.author_uname ?? '';
    const authorId = globalThis.commonPlayer?.gameMenu?.author_uid ?? '';
    this._addColumn('尚未经过审核，请勿传播', 0, 0);
    this._addColumn(`本作品由${author}制作`, COLUMN, 0);
    const below = this._addNumber('用户', `ID: ${authorId}`, 0);
    this._addNumber('作品', `ID: ${rt.gIndex}`, below);
    this.setAlpha(OPACITY);
    this.setPosition(rt.gGameWidth - RIGHT, TOP);
  }

  private _addColumn(content: string, x: number, y: number): OText {
    const text = this.createText(content);
    host.SAL_setElementSize(text.element, COLUMN, rt.gGameHeight);
    text.setPosition(x, y);
    return text;
  }

  /** A word, and a number that is turned; answers where it ends. */
  private _addNumber(word: string, number: string, y: number): number {
    const column = this._addColumn(word, SECOND_COLUMN, y);
    const text = this.createText(number);
    text.setRotation(90, 0, 0);
    const start = y + column.textHeight + GAP;
    text.setPosition(SECOND_COLUMN + COLUMN + 2, start);
    return start + text.textWidth;
  }

  createText(content: string): OText {
    const text = new OText(content, false, TEXT_SIZE);
    text.setColor(get16Color('#ffffff'));
    this.addChild(text);
    return text;
  }
}
