import type { DAnimation } from '../data/DAnimation';
import type { DMain } from '../data/DMain';
import type { DoafData } from '../data/DoafData';
import { Configuration } from '../runtime/Config';
import { rt } from '../runtime/globals';
import { FOR_SHOP, Patience } from '../runtime/Patience';
import { leaveScene, type Scene } from '../runtime/scenes';
import type { DGameSystem } from '../saves/DGameSystem';
import type { DAdInfo } from '../shop/DAdInfo';
import type { DMall } from '../shop/DMall';
import type { DNewMall } from '../shop/DNewMall';
import type { SavedPurchase } from '../shop/purchaseRecords';
import type { CMain } from '../stage/CMain';
import type { IMain } from './IMain';
import type { IStoryList } from './IStoryList';

/** All that lives as long as a work is played. The loader fills it, one after another. */
export class TempVar {
  data!: DMain;
  /** Version of the story file; 0 until it has been read. */
  DataVer = 0;
  /** What the reader sees and uses; whoever opens a screen puts it here. */
  scene!: Scene;
  /** The main story. */
  inter!: IMain;
  canvas!: CMain;
  system!: DGameSystem;
  storyList!: IStoryList;
  gameNewMall: DNewMall | null = null;
  gameMallBin: DMall | null = null;
  /** Purchases of a loaded save, until the shop's books have taken them up. */
  newMallBuyData: SavedPurchase[] = [];
  /** Flowers that the reader had when they were last counted, and those used since. */
  flowerMallHua = 0;
  userFlower = 0;
  /** Animations by their path; "x" ends those of the old format. */
  readonly oaf2Data = new Map<string, DAnimation | DoafData>();
  adInfo!: DAdInfo;
  /** Where the present system screen leads back to: a custom screen, 10001 for the menu, -1 for the story. */
  CUIFromIndex = -1;
  /** The work's own screen in which the reader is, also while he looks at the player's; none in the story. */
  customScreen: number | null = null;

  dispose(): void {
    if (this.scene) leaveScene(this.scene);
    this.canvas?.dispose();
  }

  /** Counts the reader's flowers anew; nothing can be bought meanwhile. Without an answer those counted last have to do. */
  getFlower(callback?: (balance: number) => void): void {
    if (!Configuration.isH5) return;
    rt.sLoading?.showMask();
    const patience = new Patience(() => {
      rt.sLoading?.hideMask();
      callback?.(this.flowerMallHua);
    }, FOR_SHOP);
    this.countFlowers(() => patience.end());
  }

  /** The same, while the reader goes on. */
  countFlowers(callback: (balance: number) => void): void {
    rt.mallProxy.getMyMoney((balance, used = 0) => {
      if (rt.tv !== this) return; // the player has been left
      this.userFlower = used;
      this.flowerMallHua = balance;
      callback(balance);
    });
  }
}
