import { NqCommon } from '../../../sal/NqCommon';
import { SYSInterface } from '../../../sal/SYSInterface';
import type { SceneArguments } from '../../../sal/sceneParameters';
import { isOnReadingPage } from '../../../sal/workPage';
import { upper } from '../../../upper';
import { CoreObserver } from '../../CoreObserver';
import { refreshOwnButton, SceneKind, SceneVisit } from '../../SceneVisit';
import type { BaseCmdMgr } from '../BaseCmdMgr';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { SceneVI } from '../cmdEvent/SceneVI';
import { leaveInRecording } from '../recordedLook';

const READING_PLATFORM = 0;
const WORK_PAGE = 1;

/** How long a recording looks at a scene, in milliseconds. */
const RECORDED_LOOK = 30_000;

/** Opens a scene of the system package; the story goes on when the scene has closed. */
export function showScene(_mgr: BaseCmdMgr, scene: SceneVI): void {
  const { isSys } = scene.argv as SceneArguments;
  if (NqCommon.isRealView || !upper.systemPack) {
    scene.finish = true;
    return;
  }
  const { PLAT, SYS_PLAT } = upper.scriptDataMgr;
  const isReaderTold = isSys && PLAT === READING_PLATFORM && SYS_PLAT === WORK_PAGE;
  if (isReaderTold) CoreObserver.instance.toast('请在Pelora平台使用鲜花', 800, 'center');
  if (isReaderTold || (isSys && isOnReadingPage())) {
    scene.finish = true;
    return;
  }
  const visit = new SceneVisit();
  visit.whenLoaded(() => {
    if (scene.core?.isDispose) return;
    if (scene.core) upper.saveLoad.autoSave(scene.core);
    openScene(visit, scene);
  });
}

/** Opens the scenes again that were open when a save was made; without saved ones the story's call runs anew. */
export function restoreScene(core: BaseCore, scene: BaseEvent, saved?: unknown[] | null): void {
  SYSInterface.sys_reset();
  if (!saved) {
    core.cmdMgr.show_scene(scene as SceneVI);
    return;
  }
  const visit = new SceneVisit();
  visit.whenLoaded(() => {
    if (core.isDispose) return;
    visit.restore(saved, isFinished => {
      if (isFinished) scene.finish = true;
    });
    refreshOwnButton();
  });
}

function openScene(visit: SceneVisit, scene: SceneVI): void {
  const args = scene.argv as SceneArguments;
  refreshOwnButton();
  let isOpening = true;
  const told = (isFinished: boolean) => {
    if (isFinished) scene.finish = true;
    // A call that is answered at once is still part of its node's step, which goes on by itself.
    if (!isOpening) stepOn(scene);
  };
  visit.open(args.isSys ?? SceneKind.STORY, args, told);
  isOpening = false;
  const isOver = () => scene.finish || scene.core?.isDispose === true;
  leaveInRecording(RECORDED_LOOK, isOver, () => {
    SYSInterface.sys_reset();
    told(true);
  });
}

/** Goes on in this frame, so that no frame shows the story without the scene and without what follows it. */
function stepOn({ finish, core }: SceneVI): void {
  if (!finish || !core || core.isDispose) return;
  core.updateCmd();
  core.update();
}
