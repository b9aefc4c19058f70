import { SYSInterface } from '../../sal/SYSInterface';
import { upper } from '../../upper';
import { material, refreshScale } from '../../utils/misc';
import type { BaseCore } from '../core/BaseCore';
import { FileMap, type FileMapFile } from '../file/FileMap';

/** Switches the resolution of the work's pictures while it is played. */
export class RatioMgr {
  // The resolutions that works have, by the width of a full picture
  static readonly HEIGHT = 1080;
  static readonly MID = 720;
  static readonly LOW = 540;

  /** What is already on the screen stays as it is; all that follows is drawn at the new resolution. */
  setRatio(pixels: number): void {
    material.resolution = pixels;
    refreshScale();
    // From now on addresses are those of the new pictures.
    SYSInterface.sys_setUsePixScale(material.scale);
    upper.scriptDataMgr.getFileMap().then(file => this._refresh(file));
  }

  getRatio(): number {
    return material.resolution;
  }

  private _refresh(file?: FileMapFile | null): void {
    // Without an answer the old map serves as well: it builds its addresses for the new resolution.
    if (file?.file_list) FileMap.instance.init(file);
    const core = upper.coreMgrFun.getCurrentCore();
    if (!core) return;
    rebuildAddresses(core);
    upper.preloadAssets.start(core.currentSid);
  }
}

function rebuildAddresses(core: BaseCore): void {
  core.sqList.forEach((_sid, { before, core: main, after }) => {
    for (const list of [before, main, after]) for (const command of list ?? []) command.resetEvent();
  });
}
