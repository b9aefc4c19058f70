import { HTTPURL } from '../engine/config/HTTPURL';
import { ScriptDataMgr } from '../engine/corePack/createScript/ScriptDataMgr';
import { WindowStatic } from '../engine/root/WindowStatic';
import { UtilFun } from '../engine/utils/UtilFun';
import { PlatMgr } from '../preview/PlatMgr';
import { AppPreviewCanvas } from './AppPreviewCanvas';
import type { RunMode } from './runModes';
import { startText } from './startValues';

/** Previews a work that is still being written, from the chapter and node that the host names. */
export class ClientPreview implements RunMode {
  mounted(): void {
    UtilFun.refreshURLConfig(() => {
      this._mount().catch(error => console.error(`the preview can't start: ${error}`));
    });
  }

  private async _mount(): Promise<void> {
    const start = await new PlatMgr(platform()).ready;
    ScriptDataMgr.init(ScriptDataMgr.PLAT_CLIENTPREVIEW, { ...start, baseURL: HTTPURL.GET_PROJECT_INFO });
    ScriptDataMgr.SYS_PLAT = 2;
    const { chapter_id, s_id, select_index } = start;
    const data = { chapterId: chapter_id, option: { s_id, select_index } };
    new AppPreviewCanvas(WindowStatic.Canvas!, data).mounted();
  }
}

/** Where the start record comes from. */
function platform(): number {
  if (startText('plat').toLowerCase() === 'pel_preview') return PlatMgr.H5;
  if (windowInfo.plat === 'ios') return PlatMgr.IOS;
  return windowInfo.plat === 'android' ? PlatMgr.ANDROID : PlatMgr.H5;
}
