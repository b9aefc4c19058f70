import { upper } from '../../../upper';
import { ScriptCode } from '../../createScript/ScriptCode';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import { lastingShake, type ScreenRecord, sceneCommands } from '../rebuiltCommands';
import { changePicturesOnceLoaded } from '../rebuiltPictures';
import { ShakeTool } from '../Shake/ShakeTool';
import type { HalfCoreView } from './HalfCoreView';
import { type HalfViewRecord, type OlderSave, restoreOlder } from './olderSaves';
import { addToBacklog, talkAt } from './rebuiltTalk';
import type { TalkViewRecord } from './talkRecords';

/** What the view reads of a save. */
export interface HalfSaveRecord extends OlderSave {
  /** 1: the screen is rebuilt from the path; otherwise from `viewMgr`. */
  version?: number;
  /** The reader's path, as JSON. */
  way?: string;
  /** The choice that was open doesn't come back. */
  clearDiff?: boolean;
  $config?: { isLastCmd: boolean };
}

const MUSIC = 0;

export function save(view: HalfCoreView): HalfViewRecord {
  const music = upper.audioMgr.getAudioSrc(MUSIC);
  return {
    version: 3,
    bg: view.backGround.getBgSrc(),
    fg: view.foreGround.getBgSrc(),
    bgm: music ? { src: music.src, volume: music.volume, loop: music.loop } : null,
    talkView: view.talkViewMgr.save(),
    shake: ShakeTool.getInstance().saveData,
    bgSid: view.backGround.curEvtSid ?? null,
  };
}

/** Shows the screen of a save and sets the story onto its node. The callback comes when everything stands. */
export function restore(
  view: HalfCoreView,
  record: HalfSaveRecord,
  isEnd = false,
  done?: () => void,
): Promise<boolean> | undefined {
  if (record.version === 1) return restoreFromPath(view, record, isEnd, done);
  restoreOlder(view, record, done);
  return record.viewMgr?.version ? Promise.resolve(false) : undefined;
}

/** Shows a key frame without the story, for the page on which readers go back to it. */
export function renderRestore(view: HalfCoreView, frame: ScreenRecord, done?: () => void): void {
  const core = view.viewCore;
  for (const command of sceneCommands(core, frame, { isRender: true })) core.runEvent(command);
  restoreTalk(view, talkAt(frame, core), done);
}

async function restoreFromPath(
  view: HalfCoreView,
  record: HalfSaveRecord,
  isEnd: boolean,
  done?: () => void,
): Promise<boolean> {
  const core = view.viewCore;
  const { curSid, clearDiff, $config } = record;
  const way = JSON.parse(record.way ?? '[]');
  const screen: ScreenRecord = core.decodeCoreData?.restore(curSid, way) ?? { sid: curSid, cmds: [] };
  const purpose = { isEnd, ignoreSetVar: $config?.isLastCmd ?? false };
  await run(core, sceneCommands(core, screen, purpose));
  view.backGround.depositBg.finishCustomAnim();
  const talk = talkAt(screen, core);
  if (clearDiff) talk.diff = null;
  if (!isEnd) addToBacklog(talk, core);
  await new Promise<void>(resolve => restoreTalk(view, talk, resolve));
  standOn(view, curSid);
  await changePicturesOnceLoaded(view, screen.imgCmds ?? []);
  await run(core, lastingShake(core, screen));
  done?.();
  return false;
}

function run(core: BaseCore, commands: BaseEvent[]): Promise<void> {
  return new Promise(resolve => core.runCmdListAsync(commands, resolve));
}

function standOn(view: HalfCoreView, sid: string): void {
  const core = view.viewCore;
  core.refreshCurCmd(sid);
  const main = core.getCmd(sid)?.core?.[0];
  if (!main) return;
  view.talkViewMgr.setCmd(main);
  // The line is there already, and fast-forward passes only lines that are.
  if (main.code === ScriptCode.SHOW_TEXT) main.showComplete = true;
}

function restoreTalk(view: HalfCoreView, talk: TalkViewRecord, done?: () => void): void {
  view.talkViewMgr.restore(talk).then(() => done?.());
}
