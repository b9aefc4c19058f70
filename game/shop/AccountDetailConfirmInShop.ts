import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { OText } from '../display/OText';
import { refreshUserData } from '../runtime/account';
import { fileListFato } from '../runtime/files';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { get16Color } from '../runtime/helpers';
import { host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';
import type { Goods } from './goods';
import { proceedCreateOrder } from './orders';
import { ShopDialog } from './ShopDialog';

const DARK = '#505050';
const PALE = '#9b9b9b';
const ALARM = '#ff0101';
/** The second line, below the first. */
const LINE = 34;
/** With a third text the first line begins further left. */
const OUTDENT = 40;
const ICON = 21;
const GAP = 4;

/** The shop's flowers don't suffice: shows what the reader's other ones would have to add, and asks for them. */
export class AccountDetailConfirmInShop extends ShopDialog {
  constructor(
    private readonly itemData: Goods,
    private readonly buyNum: number,
  ) {
    super();
  }

  /** Shows itself once the app has counted the reader's flowers. */
  init(): void {
    const shop = rt.tv.scene;
    const { autoSaveMaskPath, autoSaveBgPath, autoSaveJxPath, autoSaveKsPath } = paths;
    const pictures = [autoSaveMaskPath, autoSaveBgPath, autoSaveJxPath, autoSaveKsPath];
    host.SAL_preload(rt.g, [...pictures, fileListFato(this._flower)], progress => {
      if (progress !== 1) return;
      host.SAL_updateUserInfoCoin(() => {
        if (rt.tv?.scene !== shop) return; // the shop has been left
        refreshUserData();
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
    this._addPanel();

    const lines = new OContainer();
    const start = isEnough ? 0 : -OUTDENT;
    const end = this._addLine(
      lines,
      { x: start, y: 0 },
      DARK,
      '购买还需消耗',
      `${needed} 朵${isEnough ? '' : '，'}`,
    );
    if (!isEnough) addText(lines, '鲜花不足', ALARM, end, 0);
    this._addLine(lines, { x: 0, y: LINE }, PALE, '账户当前可用', `${haveFlower} 朵`);
    lines.setPosition((rt.gGameWidth - lines.width - start) / 2, this._panel.y + 84);
    this.addChild(lines);

    this._addCancel('取消', () => this.dispose());
    this._addConfirm(isEnough ? '确认购买' : '鲜花充值', () => {
      this.dispose();
      if (isEnough) proceedCreateOrder(this.itemData.itemId, this.buyNum);
      else host.SAL_recharge();
    });
  }

  /** A label, the flower and a number; answers where the line ends. */
  private _addLine(
    lines: OContainer,
    { x, y }: { x: number; y: number },
    colour: string,
    label: string,
    count: string,
  ): number {
    const iconX = addText(lines, label, colour, x, y) + GAP;
    const icon = new OBitmap(this._flower);
    icon.successCB = () => icon.setSize(ICON, ICON);
    icon.setSize(ICON, ICON);
    icon.setPosition(iconX, y);
    lines.addChild(icon);
    return addText(lines, count, colour, iconX + ICON + GAP, y);
  }
}

/** Answers where the text ends. */
function addText(lines: OContainer, text: string, colour: string, x: number, y: number): number {
  const part = new OText(text);
  part.setColor(get16Color(colour));
  part.setPosition(x, y);
  lines.addChild(part);
  return x + part.textWidth;
}
