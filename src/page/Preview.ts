import { environment } from '../engine/config/environment';
import { ScriptDataMgr } from '../engine/corePack/createScript/ScriptDataMgr';
import { ProjectMgr } from '../engine/corePack/data/ProjectMgr';
import { WindowStatic } from '../engine/root/WindowStatic';
import { UtilFun } from '../engine/utils/UtilFun';
import { Utils } from '../engine/utils/Utils';
import { ToolMgr } from '../preview/ToolMgr';
import { AppPreviewCanvas } from './AppPreviewCanvas';
import { NqWeb } from './NqWeb';
import type { RunMode } from './runModes';
import { startText, takeReaderAndWork } from './startValues';
import { workFolder } from './workFolder';

/** Reads the work that is packaged with the player. */
export class Preview implements RunMode {
  mounted(): void {
    UtilFun.refreshURLConfig(() => {
      takeReaderAndWork();
      this._mount();
      // The first requests are on their way by now.
      const bridge = new ToolMgr();
      ToolMgr.APP_VERSION = bridge.app_ver ?? '';
      bridge.ready();
    });
  }

  private _mount(): void {
    const { work } = environment;
    const { document } = NqWeb;
    if (document && work.work_name) document.title = work.work_name;
    Utils.setIsCompressImage(work.privateMaterialibCompressStatus);
    Utils.isCompressData = work.binCompressStatus;
    ProjectMgr.projectName = work.work_name;
    const version = startText('w_ver');
    ProjectMgr.wVer = version && version !== 'null' ? version : work.w_ver;
    ScriptDataMgr.init(ScriptDataMgr.PLAT_SUPERVIEW, {
      baseURL: workFolder({ ...work, w_ver: ProjectMgr.wVer }),
      project_id: work.project_id,
    });
    // A package of one work has no page on the platform: what belongs to that page is off, as in a preview.
    if (ProjectMgr.isAlone) ScriptDataMgr.CURRENT_PLAT = ScriptDataMgr.PLAT_CLIENTPREVIEW;
    ScriptDataMgr.SYS_PLAT = 1;
    new AppPreviewCanvas(WindowStatic.Canvas!, { chapterId: startText('chapter_id') }).mounted();
  }
}
