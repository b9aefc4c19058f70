import { HTTPURL } from '../../../../config/HTTPURL';
import { PublicWatch } from '../../../../root/PublicWatch';
import { WindowStatic } from '../../../../root/WindowStatic';
import { GeneralConfig } from '../../../file/GeneralConfig';
import { AnimSprite } from './AnimSprite';
import type { AnimSpriteData } from './AnimSpriteData';

/** Makes the effects that follow the reader's finger, and takes back those that have played. */
export class ClickEffectFactory {
  /** Whether there is anything to show: a style without a sheet has no effect. */
  isInit = false;
  activePool: AnimSprite[] = [];
  /** Ready for the next tap; the latest goes first. */
  diePool: AnimSprite[] = [];

  init(type: number | string): void {
    const style = this.getEffectByType(type);
    this.isInit = style !== null;
    if (style) PublicWatch.instance.observe.notice('loadAssets', [style.src]);
  }

  getEffectByType(type: number | string): AnimSpriteData | null {
    const config = GeneralConfig.instance.getEffectConfig();
    const sheet = config?.style.find(style => style.type === Number(type))?.sprite_sheet;
    if (!sheet) return null;
    return {
      src: withScheme(sheet.src),
      column: sheet.item_column,
      w: sheet.item_w,
      h: sheet.item_h,
      imageNum: sheet.item_num,
      space: sheet.item_space,
      frame_rate: config!.frame_rate,
    };
  }

  /** An effect that is yet to be placed and played. */
  createEffect(type: number | string): AnimSprite {
    const effect = this.diePool.pop() ?? new AnimSprite(this);
    effect.scale = WindowStatic.BASE_RATIO_SCALE;
    const style = this.getEffectByType(type);
    if (style) effect.setData(style);
    return effect;
  }

  addEffect(effect: AnimSprite): void {
    if (this.isInit) this.activePool.push(effect);
  }

  recoveryEffect(effect: AnimSprite): void {
    this.activePool = this.activePool.filter(each => each !== effect);
    this.diePool.push(effect);
  }

  endAllEffect(): void {
    for (const effect of this.activePool) effect.finish();
  }

  destory(): void {
    for (const effect of [...this.activePool, ...this.diePool]) effect.dispose();
    this.activePool = [];
    this.diePool = [];
  }
}

/** The sheets lie on the resource server, and their addresses leave its scheme out. */
function withScheme(address: string): string {
  return HTTPURL.CDN_URL.split('//')[0] + address;
}
