import { upper } from '../upper';
import { CoreMgr } from './CoreMgr';
import * as lifecycle from './coreLifecycle';
import * as reports from './coreReports';
import * as start from './coreStart';
import { ImageLayer } from './layer/ImageLayer';
import * as endings from './reachedEndings';
import { SystemInterface } from './SystemInterface';

/** What the rest of the engine asks of the one stage. Each group of functions has a file of its own. */
export const CoreMgrFun = { ...lifecycle, ...start, ...reports, ...endings };

/** Makes the stage's manager and lets the layers below find it. */
export function bringUpStage(): void {
  windowInfo.refreshRestoreCmd = start.refreshRestoreCmd;
  upper.coreMgr = CoreMgr.instance;
  upper.coreMgrFun = CoreMgrFun;
  upper.imageLayer = ImageLayer;
  upper.systemInterface = SystemInterface.instance;
}
