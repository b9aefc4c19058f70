import { ScriptCode } from '../../../../../codec/ScriptCode';
import { NqCommon } from '../../../sal/NqCommon';
import { wallTime } from '../../../sal/wallTime';
import { upper } from '../../../upper';
import { NPromise } from '../../../utils/NPromise';
import type { CommandArguments } from '../../createScript/chapterScript';
import { makeEvent } from '../../createScript/makeEvent';
import { NqModel } from '../../NqModel';
import type { BaseCmdMgr } from '../BaseCmdMgr';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { ChangeBg } from '../cmdEvent/ChangeBg';
import type { ChangeForeground } from '../cmdEvent/ChangeForeground';
import type { ExSpriteEvent } from '../cmdEvent/ExSpriteEvent';
import type { RolesCardVI } from '../cmdEvent/RolesCardVI';
import type { SceneSuspensionSwitch } from '../cmdEvent/SceneSuspensionSwitch';
import type { ShowShake } from '../cmdEvent/ShowShake';
import type { SimpleShow } from '../cmdEvent/SimpleShow';
import type { VarSuspensionSwitch } from '../cmdEvent/VarSuspensionSwitch';
import type { Later, LivePreviewRecord } from '../ViewManager';
import { endAtOnce } from './endAtOnce';

// Background and foreground

export function changeBackground(mgr: BaseCmdMgr, background: ChangeBg): void {
  const view = mgr.viewMgr;
  if (!view.change_bg) {
    background.finish = true;
    return;
  }
  // The author may have changed the file since it was shown last.
  if (NqCommon.isRealPreview && background.bgSrc?.includes('file:')) background.bgSrc += `?=${wallTime()}`;
  view.change_bg(background);
}

export function changeForeground(mgr: BaseCmdMgr, foreground: ChangeForeground): void {
  const view = mgr.viewMgr;
  if (!view.change_fg) {
    foreground.finish = true;
    return;
  }
  if (foreground.status === 0 && foreground.sid && losesBackground(view.viewCore, foreground.sid)) {
    foreground.finish = true;
  }
  view.change_fg(foreground);
}

/**
 * Whether the background goes together with the foreground of a node: then nobody waits for the foreground. A node
 * of mere side commands goes on in the next one of its kind.
 */
function losesBackground(core: BaseCore, sid: string): boolean {
  let node = core.getCmd(sid);
  if (node?.getIsAddtionEvent()) {
    node = core.getNextCmd(sid);
    if (!node?.getIsAddtionEvent()) return false;
  }
  const background = node?.getEventByCode(ScriptCode.CHANGE_BG) as ChangeBg | null | undefined;
  return background?.status === 0;
}

// Roles and performances

export function leaveRole(mgr: BaseCmdMgr, exit: BaseEvent): unknown {
  if (mgr.viewMgr.role_fade_out) return mgr.viewMgr.role_fade_out(exit);
  exit.finish = true;
  return undefined;
}

export function shake(mgr: BaseCmdMgr, event: ShowShake): void {
  if (!mgr.viewMgr.shake_view) event.finish = true;
  else if (NqCommon.isSkipRead) endAtOnce(event);
  else mgr.viewMgr.shake_view(event);
}

export function showRoleCard(_mgr: BaseCmdMgr, card: RolesCardVI): void {
  const done = () => endAtOnce(card);
  const request = { rolesCardType: card.argv.show_type, roleInfo: card.roleInfo };
  if (upper.rolesCardView) upper.rolesCardView.showCard(request, done);
  else done();
}

/** A preset is a list of performances that are played side by side. */
export function playPreset(mgr: BaseCmdMgr, preset: SimpleShow): void {
  const finish = () => {
    preset.finish = true;
  };
  if (NqCommon.isRealView) {
    finish();
    return;
  }
  preset.initData().then(() => {
    if (mgr.isDisposed) return;
    const performances: ExSpriteEvent[] = preset.exSpriteEvents ?? [];
    let open = performances.length;
    const ended = () => {
      if (--open === 0) finish();
    };
    if (open === 0) finish();
    for (const performance of performances) {
      const run = playPerformance(mgr, performance);
      if (run) run.then(ended, ended);
      else ended();
    }
  }, finish);
}

/** Plays a performance once narrations and illustrations are out of its way. */
export function playPerformance(mgr: BaseCmdMgr, performance: ExSpriteEvent): Later | undefined {
  const view = mgr.viewMgr;
  if (!view.ex_sprite) {
    performance.finish = true;
    return undefined;
  }
  if (performance.finish) return undefined;
  if (!view.fade_message) return view.ex_sprite(performance);
  return new NPromise((resolve, reject) => {
    view.fade_message!(() => {
      if (!mgr.isDisposed) view.ex_sprite!(performance).then(resolve, reject);
    });
  });
}

// What lies over the story

export function switchValueBar(_mgr: BaseCmdMgr, event: VarSuspensionSwitch): void {
  // In a recording the bar doesn't answer.
  if (NqCommon.model === NqModel.RECORD) endAtOnce(event);
  const bar = upper.dataProgressMgr;
  const done = () => endAtOnce(event);
  if (!bar?.isOpenPlay) done();
  else if (event.status) bar.fadeIn(true, done);
  else bar.fadeOut(done, true);
}

export function switchSceneButton(_mgr: BaseCmdMgr, event: SceneSuspensionSwitch): void {
  NqCommon.isShowSceneButton = event.status;
  event.finish = true;
}

/** Sets the scene button and, where nothing else is known of the screen, background and foreground. The rest is the view's. */
export function showLivePreview(mgr: BaseCmdMgr, record: LivePreviewRecord): Promise<void> | void {
  const { fgId, showSuspendBtn } = record.data;
  const make = <E extends BaseEvent>(code: number, argv: CommandArguments) =>
    makeEvent({ code, argv }, mgr.viewMgr.viewCore, '') as E;
  if (!record.screen) {
    const { chapterId } = mgr.viewMgr.viewCore;
    const bgId = record.data.bgId ?? upper.chapterInfoList?.getChapterInfo(chapterId)?.chapterBgImage;
    changeBackground(mgr, make(ScriptCode.CHANGE_BG, { res_id: bgId, status: 1, animation: 0 }));
    changeForeground(mgr, make(ScriptCode.CHANGE_FG, { res_id: fgId }));
  }
  switchSceneButton(mgr, make(ScriptCode.SCENE_SUSPENSION_SWITCH, { status: showSuspendBtn }));
  return mgr.viewMgr.restoreRealData(record);
}
