import type { DWmodData, DWmodStory } from '../data/wmod';
import type { Goods } from '../shop/goods';
import { Dictionary } from './Dictionary';
import { rt } from './globals';
import { type HostGameInfo, type HostUser, host } from './host';
import { int } from './int';
import { type Purchase, Reader } from './Reader';

/** The reader, the work as the platform knows it, voice mods and purchases; one for the life of the page. */
export class GloableData {
  private static _instance: GloableData | undefined;

  static getInstance(): GloableData {
    GloableData._instance ??= new GloableData();
    return GloableData._instance;
  }

  // Only the account writes these five.

  reader = new Reader();
  /** All who have been here since the start. */
  readers = [this.reader];
  /** As the host told them last. */
  userData = {} as HostUser;
  gameInfo = {} as HostGameInfo;
  /** Begins the key of all that this reader saves of this work. */
  savekey = '';
  /** Whether the save screen shows the cloud. */
  isCloud = false;
  /** The reader's text speed: -1 slow, 0 as the lines have it, 1 fast. */
  talkSpeedType = 0;
  /** Goes out with every order. */
  rebate = 0;

  wmodUseType: '' | 'group' = '';
  /** Voice mods by id. */
  readonly wmodList = new Dictionary<DWmodData>();
  /** Mod ids by role; there once a group has been loaded. */
  wmodGroup: Dictionary<string> | undefined;
  groupID: string | undefined;
  /** The voices of a role in a story, by "story|role". */
  readonly wmodStoryGroup = new Dictionary<DWmodStory>();
  /** What the last line with a voice of its own played. */
  wmodPlayUrl: string | undefined;

  /** What the present reader has bought, by id of the goods, from 1. */
  get mallBuyItem(): Dictionary<Purchase> {
    return this.reader.purchases;
  }

  /** Nobody reads any more. */
  forgetReader(): void {
    this.reader = new Reader();
    this.readers = [this.reader];
  }

  isMobile(): boolean {
    return /android|ios/i.test(this.userData.platform ?? '');
  }

  /** Shown by a watermark wherever readers may see the work before its review. */
  getIsUnaudited(): boolean {
    return !this.gameInfo.isPc && this.gameInfo.check_level <= 0;
  }

  isScreenHorizontal(): boolean {
    return rt.gGameWidth > rt.gGameHeight;
  }

  /** Asks a guest to log in, and answers false meanwhile. */
  isLoginStatus(): boolean {
    if (this.userData.isLogin) return true;
    host.SAL_Login(() => rt.account.refreshUserData());
    return false;
  }

  isNewMall(): boolean {
    return Boolean(rt.tv.gameNewMall);
  }

  /** How many kinds of goods the work's shop has. */
  getItemCount(): number {
    return rt.tv.gameMallBin?.items.length ?? rt.tv.gameNewMall?.goodList.goodCount ?? 0;
  }

  getItemDataById(id: number | string): Goods | undefined {
    return (rt.tv.gameNewMall ?? rt.tv.gameMallBin)?.getItemDataById(id);
  }

  getItemPurchaseInfoById(id: number | string): Purchase | null {
    return this.mallBuyItem.get(int(id)) ?? null;
  }

  /** A new playthrough has used nothing yet, whoever goes on with it. */
  clearMallBuyCount(): void {
    for (const { purchases } of this.readers) for (const purchase of purchases.values) purchase.count = 0;
  }

  /** After a logout nothing is owned. */
  clearUserMax(): void {
    this.reader.isCounted = false;
    for (const purchase of this.mallBuyItem.values) purchase.max = 0;
  }

  /** Flowers left for the shop. */
  getFlower(): number {
    return rt.tv.flowerMallHua - rt.tv.userFlower;
  }
}
