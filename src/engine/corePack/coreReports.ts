import { ToolMgr } from '../../preview/ToolMgr';
import { HTTPURL } from '../config/HTTPURL';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import { SYSInterface } from '../sal/SYSInterface';
import { Wish } from '../sal/Wish';
import { isOnWorkPage } from '../sal/workPage';
import { upper } from '../upper';
import { NetworkMgr } from '../utils/NetworkMgr';
import { UNREACHED } from '../utils/requestStatus';
import { CoreMgr } from './CoreMgr';
import type { BaseCore } from './core/BaseCore';
import { ProjectMgr } from './data/ProjectMgr';
import { UserMgr } from './data/UserMgr';
import { ParseGameView } from './ParseGameView';
import type { SaveRecord } from './SaveLoad/SaveRecord';

export { checkUrlLegal } from './checkUrlLegal';

/** The place where the host keeps the picture of an interval save. */
const INTERVAL_PICTURE = 98;

/** Milliseconds after which a report counts as lost: nobody waits for its answer. */
const REPORT_PATIENCE = 30_000;
/** Codes from here on speak of a server's troubles, or of a login page on the way to it. */
const SERVER_FAILED = 500;

/** The reader's place for a bookmark: scenes that are open come back as they are. Automatic saves open them anew. */
export function recordWithScenes(core: BaseCore): SaveRecord {
  const record = upper.saveLoad.getCurrentData(core);
  const scenes = SYSInterface.sys_save();
  if (scenes) record.caltivate = scenes;
  return record;
}

/** Saves the reader's place beside his own saves, while he reads on the work's own page or on the mobile site. */
export function intervalSave(): void {
  const { core } = CoreMgr.instance;
  if (!isOnWorkPage() && !NqCommon.isMPlat) return;
  if (ParseGameView.checkParseGame() || !core) return;
  SALInterface.SAL_log('有效操作, 定时存储一次!');
  const { saveLoad } = upper;
  const record = recordWithScenes(core);
  saveLoad.getScreenShot(INTERVAL_PICTURE).then(picture => {
    record.viewData.src = picture;
    saveLoad.saveIntervalData(record);
  });
}

/**
 * Tells the community that the reader has reached an ending. Conditions ask for it there: a report that gets lost is sent
 * again, without a word to him.
 */
export function uploadEnd(chapterId: string, endType?: number | string | null): void {
  if (!isOnWorkPage() && ToolMgr.GetPlat() !== ToolMgr.PEL_PREVIEW) return;
  const { token, userId } = UserMgr;
  if (!token) return;
  const formData = {
    token,
    uid: String(userId),
    opusId: String(ProjectMgr.wIndex),
    node: String(chapterId),
    // A chapter without settings is an ordinary ending.
    end_type: String(endType ?? 0),
  };
  let hasArrived = false;
  const report = new Wish(() =>
    NetworkMgr.instance.send({
      url: HTTPURL.ADD_OPUS_NODE,
      requestType: 'post',
      responseType: 'json',
      callBack: status => {
        // A late answer may come when the report is on its way once more.
        if (hasArrived) return;
        hasArrived = status !== UNREACHED && status < SERVER_FAILED;
        if (hasArrived) report.come();
        else report.lose();
      },
      formData,
      isNoLogin: true,
      patience: REPORT_PATIENCE,
      needSave: true,
      token,
    }),
  );
  report.askAgain();
}
