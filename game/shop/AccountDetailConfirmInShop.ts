import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { OText } from '../display/OText';
import { Panel } from '../display/Panel';
import { awaitPictures } from '../runtime/awaitPictures';
import { fileListFato } from '../runtime/files';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { get16Color } from '../runtime/helpers';
import { host } from '../runtime/host';
import type { Goods } from './goods';
import { proceedCreateOrder } from './orders';
import { ShopLayer } from './ShopLayer';

const DARK = '#505050';
const PALE = '#9b9b9b';
const ALARM = '#ff0101';
const TEXT_SIZE = 20;
/** The second line, below the first. */
const LINE = 34;
/** With a third text the first line begins further left. */
const OUTDENT = 40;
const FLOWER = 21;
const GAP = 4;

/** The shop's flowers don't suffice: shows what the reader's other ones would have to add, and asks for them. */
export class AccountDetailConfirmInShop extends ShopLayer {
  constructor(
    private readonly itemData: Goods,
    private readonly buyNum: number,
    private readonly _usedBefore: number,
  ) {
    super();
  }

  /** Shows itself once the app has counted the reader's flowers. */
  init(): void {
    const shop = rt.tv.scene;
    awaitPictures([fileListFato(this._flower)].filter(Boolean), progress => {
      if (progress !== 1) return;
      host.SAL_updateUserInfoCoin(() => {
        if (rt.tv?.scene !== shop || !this.parent) return; // the reader has gone back
        rt.account.refreshUserData();
        this._build();
      });
    });
  }

  private get _flower(): string {
    const { gameNewMall, gameMallBin } = rt.tv;
    return `Graphics/UI/${(gameNewMall ?? gameMallBin)?.flowerPic ?? ''}`;
  }

  private _build(): void {
    const data = GloableData.getInstance();
    const { haveFlower } = data.userData;
    const needed = this.itemData.itemPrice * this.buyNum - data.getFlower();
    const isEnough = needed <= haveFlower;
    const panel = new Panel(360, 220);
    this.addChild(panel);

    const price = new FlowerLine(panel.px);
    price.write('购买还需消耗', DARK);
    price.addFlower(this._flower);
    price.write(`${needed} 朵${isEnough ? '' : '，'}`, DARK);
    if (!isEnough) price.write('鲜花不足', ALARM);
    const owned = new FlowerLine(panel.px);
    owned.write('账户当前可用', PALE);
    owned.addFlower(this._flower);
    owned.write(`${haveFlower} 朵`, PALE);
    const lines = new OContainer();
    const outdent = isEnough ? 0 : panel.px(OUTDENT);
    price.setPosition(-outdent, 0);
    owned.setPosition(0, panel.px(LINE));
    for (const line of [price, owned]) lines.addChild(line);
    panel.addInMiddle(lines, -26);
    lines.setPosition(lines.x + outdent / 2, lines.y);

    panel.addButton('dark', '取消', [-160, 40, 145, 46], () => this.dispose());
    panel.addButton('lit', isEnough ? '确认购买' : '鲜花充值', [15, 40, 145, 46], () => {
      this.dispose();
      if (isEnough) proceedCreateOrder(this.itemData.itemId, this.buyNum, this._usedBefore);
      else host.SAL_recharge();
    });
  }
}

/** Texts and flowers, one behind the other. */
class FlowerLine extends OContainer {
  private _reach = 0;

  constructor(private readonly _px: Panel['px']) {
    super();
  }

  write(content: string, colour: string): void {
    const text = new OText(content, false, this._px(TEXT_SIZE));
    text.setColor(get16Color(colour));
    text.setPosition(this._reach, 0);
    this.addChild(text);
    this._reach += text.textWidth;
  }

  addFlower(picture: string): void {
    const flower = new OBitmap(picture);
    flower.setSize(this._px(FLOWER), this._px(FLOWER));
    flower.setPosition(this._reach + this._px(GAP), 0);
    this.addChild(flower);
    this._reach += this._px(FLOWER + 2 * GAP);
  }
}
