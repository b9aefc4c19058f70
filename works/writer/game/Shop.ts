import { StoryCode } from '../../../codec/StoryCode';
import type { Animation } from './Animation';
import { ByteWriter } from './ByteWriter';
import type { GameEvent } from './event';
import type { GameFiles } from './Game';
import type { PlainDrawings } from './PlainDrawings';
import { type Colour, writeArea, writeButton, writeColour, writeFile, writePlace } from './records';
import { ON_A_PAGE, ShopLook } from './ShopLook';

const STORY_ITEM = 1;
const VALUE_ITEM = 2;
const BAG = 3;
const ON_SALE = 1;
const OFF_SALE = 2;

export interface GoodsSettings {
  /** Flowers. */
  price: number;
  text?: string;
  /** A file of "Graphics/UI/". */
  picture?: string;
  /** What it does with the story's numbers, such as `coins.add(5)`. */
  changes?: readonly GameEvent[];
  /** Can be bought again once it's used up. */
  returns?: boolean;
  /** What a bag brings. */
  brings?: readonly Goods[];
  isOffSale?: boolean;
}

/** Something that readers buy for flowers. */
export class Goods {
  constructor(
    /** Readers have bought it under this number. */
    public id: number,
    readonly name: string,
    readonly settings: GoodsSettings,
  ) {}

  get type(): number {
    const { brings, changes } = this.settings;
    if (brings) return BAG;
    return changes ? VALUE_ITEM : STORY_ITEM;
  }

  /** The goods in a bag, by their ids. */
  get contents(): number[] {
    return (this.settings.brings ?? []).map(({ id }) => id);
  }

  /** Players sell nothing else again, either. */
  get isOnce(): boolean {
    return this.type !== VALUE_ITEM || !this.settings.returns;
  }

  get status(): number {
    return this.settings.isOffSale ? OFF_SALE : ON_SALE;
  }
}

export interface ShopSettings {
  /** The layout of the first shops, where all goods stand on one page. */
  isOld?: boolean;
  /** Files of "Graphics/UI/": what lies behind all, and who sells; in the old shop he's in "Graphics/Half/". */
  picture?: string;
  seller?: string;
  /** The seller as an animation, whose actions all repeat; the old shop has none. */
  animation?: Animation;
}

const LIGHT: Colour = [246, 239, 224];
const REPEATED = 1;
/** All that goods can do is to change one of the story's numbers by a fixed one. */
const FIXED = '0';
const NAMED = '1';
/** Pixels in a game of 720. */
const SELLER_WIDTH = 300;
const TITLE = 26;
const TEXT = 22;
const PICTURE = 88;

type Size = readonly [width: number, height: number];

/** Where the goods of a game are sold. */
export class Shop {
  readonly goods: Goods[] = [];
  private readonly _look: ShopLook;

  constructor(
    private readonly _drawings: PlainDrawings,
    private readonly _settings: ShopSettings = {},
  ) {
    const { seller, animation } = _settings;
    const hasRoom = _drawings.width > _drawings.height;
    this._look = new ShopLook(_drawings, hasRoom && (seller || animation) ? SELLER_WIDTH : 0);
  }

  add(name: string, settings: GoodsSettings): Goods {
    if (this._settings.isOld && this.goods.length === ON_A_PAGE) {
      throw new Error(`the old shop has one page, with no room for "${name}"`);
    }
    const goods = new Goods(this.goods.length + 1, name, settings);
    this.goods.push(goods);
    return goods;
  }

  /** As they lie in the shop: players sort them by their ids. */
  private get _shelf(): Goods[] {
    return [...this.goods].sort((one, other) => one.id - other.id);
  }

  get files(): GameFiles {
    const writer = new ByteWriter();
    if (this._settings.isOld) this._writeOld(writer);
    else this._writeNew(writer);
    return { [this._settings.isOld ? 'data/mall.bin' : 'data/mallnew.bin']: writer.content };
  }

  // The shop with pages

  private _writeNew(writer: ByteWriter): void {
    const { px, width, height } = this._drawings;
    const { buttons, cell, pictures, purse } = this._look;
    const { picture = pictures.page, seller = '', animation } = this._settings;
    writer.int(VERSION);
    writeFile(writer, picture);
    writeFile(writer, seller);
    writePlace(writer, { x: width - px(SELLER_WIDTH), y: cell.y });
    writer.int(animation !== undefined).record(record => this._writeAnimation(record));
    writeButton(writer, buttons.close);
    this._writeFont(writer, 24);
    writeFile(writer, pictures.flower);
    for (const x of [130, 20, 166]) writePlace(writer, { x: purse.x + px(x), y: purse.y + px(13) });
    writer.record(record => this._writeCard(record));
    // The cells have their own background.
    writeFile(writer, '');
    writePlace(writer, cell);
    writer
      .int(0, 0, true, true, true)
      .records([...this._shelf.entries()], (record, entry) => this._writeGoods(record, ...entry));
    for (const button of [buttons.back, buttons.on]) writeButton(writer, button);
    this._writeFont(writer, 24);
    writePlace(writer, { x: width / 2 - px(24), y: height - px(74) });
  }

  /** Goods shown alone, before they're bought. */
  private _writeCard(writer: ByteWriter): void {
    const { px } = this._drawings;
    const { buttons, card, pictures } = this._look;
    const at = (x: number, y: number) => ({ x: card.x + px(x), y: card.y + px(y) });
    const box = (x: number, y: number, size: number) => {
      const place = at(x, y);
      writeBox(writer, place.x, place.y, [px(size), px(size)]);
    };
    writeFile(writer, pictures.goods);
    writeFile(writer, pictures.goodsFrame);
    box(32, 32, 128);
    box(44, 44, 104);
    writePlace(writer, at(188, 34));
    for (const x of [32, 106, 138]) writePlace(writer, at(x, 216));
    writeArea(writer, { ...at(188, 80), width: card.width - px(220), height: px(90) });
    for (const name of ['confirm', 'cancel', 'minus', 'plus'] as const) writeButton(writer, buttons[name]);
    // The quantity that it starts with, and a picture that nobody draws.
    writer.int(false, 1);
    writeFile(writer, '');
    writePlace(writer, { x: buttons.minus.x + px(114), y: card.y + px(216) });
    writer.int(true, true, true, true);
  }

  private _writeAnimation(writer: ByteWriter): void {
    const { animation } = this._settings;
    const actions = animation?.actionNames ?? [];
    writer.text(animation?.file.replace(/^Oafs\/|\.oaf2$/g, '') ?? '');
    writer.records([...actions.entries()], (record, [index, name]) =>
      record.int(index).text(name).int(REPEATED),
    );
    writeFile(writer, '');
  }

  private _writeFont(writer: ByteWriter, size: number): void {
    writer.record(font => {
      font.int(this._drawings.px(size)).text('');
      writeColour(font, LIGHT);
    });
  }

  private _writeGoods(writer: ByteWriter, at: number, goods: Goods): void {
    const { px } = this._drawings;
    const { price, text = '', picture = '', returns = false } = goods.settings;
    const { buttons, cell, frame, name, pictures } = this._look;
    const { width, height } = cell;
    const size = px(PICTURE);
    writer.int(goods.id);
    writePlace(writer, this._look.placeOf(at));
    writer.text(goods.name);
    this._writeFont(writer, TITLE);
    writePlace(writer, name);
    writer.int(goods.type, price);
    this._writeFont(writer, TITLE);
    writePlace(writer, { x: px(50), y: height - px(72) });
    writer.text(text);
    this._writeFont(writer, TEXT);
    writeArea(writer, this._look.text);
    writeFile(writer, pictures.cell);
    writer.int(width, height);
    writeFile(writer, picture);
    writeBox(writer, frame.x + (frame.width - size) / 2, frame.y + (frame.height - size) / 2, [size, size]);
    writeFile(writer, pictures.frame);
    writeBox(writer, frame.x, frame.y, [frame.width, frame.height]);
    writePlace(writer, { x: px(20), y: height - px(69) });
    writeButton(writer, buttons.buy);
    writeFile(writer, pictures.owned);
    writeFile(writer, pictures.gone);
    writer.int(returns, goods.status, 0, false);
    writeChanges(writer, goods);
  }

  // The shop of one page

  private _writeOld(writer: ByteWriter): void {
    const { px } = this._drawings;
    const { buttons, oldCard, pictures, purse } = this._look;
    const { picture = pictures.page, seller = '' } = this._settings;
    const inPurse = (x: number) => ({ x: purse.x + px(x), y: purse.y + px(13) });
    writeFile(writer, picture);
    writeFile(writer, seller);
    writePlace(writer, { x: 0, y: 0 });
    writePlace(writer, inPurse(20));
    writer.text('').int(px(24));
    writeFile(writer, pictures.flower);
    for (const x of [134, 170]) writePlace(writer, inPurse(x));
    // Both lead to where readers buy flowers.
    for (const button of [buttons.topUp, buttons.reward, buttons.close]) writeButton(writer, button);
    writeFile(writer, pictures.oldGoods);
    const below = oldCard.y + oldCard.height + 8;
    for (const button of [buttons.confirm, buttons.cancel]) writeButton(writer, { ...button, y: below });
    writeFile(writer, '');
    writeFile(writer, '');
    writer.records([...this._shelf.entries()], (record, entry) => this._writeOldGoods(record, ...entry));
  }

  private _writeOldGoods(writer: ByteWriter, at: number, goods: Goods): void {
    const { px } = this._drawings;
    const { price, text = '', picture = '', returns = false } = goods.settings;
    const { buttons, cell, frame, name, pictures } = this._look;
    const { width, height } = cell;
    writer.int(goods.id);
    writePlace(writer, this._look.placeOf(at));
    writer.int(width, height).text(goods.name);
    writePlace(writer, name);
    writer.int(px(TITLE)).text('', '').int(goods.type);
    writeFile(writer, picture);
    writer.int(px(PICTURE), px(PICTURE));
    writeFile(writer, pictures.frame);
    writeBox(writer, frame.x, frame.y, [frame.width, frame.height]);
    writer.int(price);
    writePlace(writer, { x: px(20), y: height - px(69) });
    // Players add a little.
    writePlace(writer, { x: px(58) - 10, y: height - px(70) });
    writer.int(px(24)).text(text).int(returns, goods.status, false);
    for (const file of [pictures.cell, pictures.gone]) writeFile(writer, file);
    writeButton(writer, buttons.buy);
    writeFile(writer, pictures.owned);
    writeChanges(writer, goods);
  }
}

const VERSION = 1;

const writeBox = (writer: ByteWriter, x: number, y: number, size: Size) => writer.int(x, y, ...size);

/** What a bag brings, and what goods do with numbers. */
function writeChanges(writer: ByteWriter, { name, contents, settings: { changes = [] } }: Goods): void {
  writer.text(contents.join()).records(changes, (record, { code, argv }) => {
    const [index, operator, source, amount, , isNamed] = argv;
    if (code !== StoryCode.CHANGE_VALUE || source !== FIXED || isNamed === NAMED)
      throw new Error(`"${name}" can only change the story's own numbers, each by a fixed one`);
    record.int(Number(index), Number(operator), Number(amount));
  });
}
