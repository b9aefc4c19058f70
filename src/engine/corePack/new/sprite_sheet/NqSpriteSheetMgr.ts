import { EventListener } from '../../../../systemPack/middleWidget/EventListener';
import { ResMgr } from '../../../LoadAssets/ResMgr';
import { ResourceType } from '../../../LoadAssets/Resource';
import { Timer } from '../../../root/Timer';
import { atLeisure } from '../../../utils/leisure';
import { UtilFun } from '../../../utils/UtilFun';
import { NqSpriteSheetData, type SheetFrame } from './NqSpriteSheetData';

type SheetCallback = (sheet: NqSpriteSheetData) => void;

const LOADED = 'loaded_sprite_sheet';

/** The sheets of the markup UI by name, for the rest of the run. */
export class NqSpriteSheetMgr {
  /** A sheet stands here as soon as its frame table is there; its picture may still be on the way. */
  static readonly dic = new Map<string, NqSpriteSheetData>();
  /** Raises "loaded_sprite_sheet" with the name of a sheet. */
  static readonly observer = new EventListener();
  /** Who waits for the frame tables that are on their way, by the sheet's name. */
  private static readonly _waiting = new Map<string, SheetCallback[]>();

  /**
   * Sees to it that a sheet is known. One that can't be had holds nobody back, and whoever registers it again asks for
   * it again. Its picture is fetched ahead when there is time; whoever shows a frame before doesn't wait for that.
   */
  static registSheet(name: string, src: string, jsonUrl: string, callback: SheetCallback): void {
    const known = NqSpriteSheetMgr.dic.get(name);
    if (known) {
      Timer.instance.callLater(() => callback(known));
      return;
    }
    const waiting = NqSpriteSheetMgr._waiting.get(name);
    if (waiting) {
      waiting.push(callback);
      return;
    }
    const callbacks = [callback];
    NqSpriteSheetMgr._waiting.set(name, callbacks);
    UtilFun.request(jsonUrl, 'get', 'json', (_status, table) => {
      NqSpriteSheetMgr._waiting.delete(name);
      const sheet = new NqSpriteSheetData(name, src);
      if (table?.frames) {
        sheet.status = 1;
        sheet.init(table);
        NqSpriteSheetMgr.dic.set(name, sheet);
      } else console.warn(`sprite sheet ${name} has no frame table`);
      for (const each of callbacks) each(sheet);
      if (sheet.status === 1) NqSpriteSheetMgr.observer.dispatch(LOADED, name);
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

  /** Calls back once a sheet has come that isn't there yet. */
  static whenLoaded(name: string, callback: () => void): void {
    const listen = (loaded: string) => {
      if (loaded !== name) return;
      NqSpriteSheetMgr.observer.removeEventListener(LOADED, listen);
      callback();
    };
    NqSpriteSheetMgr.observer.addEventListener(LOADED, listen);
  }
}
