import { EventListener } from '../../../../systemPack/middleWidget/EventListener';
import { ResMgr } from '../../../LoadAssets/ResMgr';
import { ResourceType } from '../../../LoadAssets/Resource';
import { Timer } from '../../../root/Timer';
import type { Callback } from '../../../utils/Handler';
import { atLeisure } from '../../../utils/leisure';
import { UtilFun } from '../../../utils/UtilFun';
import { NqSpriteSheetData, type SheetFrame } from './NqSpriteSheetData';

type SheetCallback = (sheet: NqSpriteSheetData) => void;

/** The sheets of the markup UI by name, for the rest of the run. */
export class NqSpriteSheetMgr {
  /** A sheet stands here as soon as its frame table is there; its picture may still be on the way. */
  static readonly dic = new Map<string, NqSpriteSheetData>();
  /** Raises "loaded_sprite_sheet" with the name of a sheet. */
  static readonly observer = new EventListener();

  /**
   * Sees to it that a sheet is known. One that can't be had has no frames, and holds nobody back. Its picture is
   * fetched ahead when there is time; whoever shows a frame before doesn't wait for that.
   */
  static registSheet(name: string, src: string, jsonUrl: string, callback: SheetCallback): void {
    const known = NqSpriteSheetMgr.dic.get(name);
    if (known) {
      Timer.instance.callLater(() => callback(known));
      return;
    }
    const sheet = new NqSpriteSheetData(name, src);
    UtilFun.request(jsonUrl, 'get', 'json', (_status, table) => {
      sheet.status = 1;
      if (table?.frames) sheet.init(table);
      else console.warn(`sprite sheet ${name} has no frame table`);
      NqSpriteSheetMgr.dic.set(name, sheet);
      callback(sheet);
      NqSpriteSheetMgr.observer.dispatch('loaded_sprite_sheet', name);
    });
    atLeisure(() => ResMgr.instance.loadResArr([src], ResourceType.TEXTURE, () => {}));
  }

  static sheetLoadOver(name: string): boolean {
    return NqSpriteSheetMgr.dic.get(name)?.status === 1;
  }

  /** Nothing for a sheet that isn't there; the frame is null when the sheet lacks it. */
  static getSprite(name: string, frameName: string): { imgUrl: string; source: SheetFrame | null } | null {
    const sheet = NqSpriteSheetMgr.dic.get(name);
    return sheet ? { imgUrl: sheet.src, source: sheet.getSheetInfo(frameName) } : null;
  }

  static once(type: string, callback: Callback, caller?: unknown): void {
    NqSpriteSheetMgr.observer.once(type, callback, caller);
  }
}
