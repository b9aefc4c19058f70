import { upper } from '../../../upper';
import { type PathSave, rebuildScreen } from '../rebuild/rebuildScreen';
import { type ScreenRecord, sceneCommands } from '../rebuild/rebuiltCommands';
import { recallValues } from '../rebuild/toldValues';
import { ShakeTool } from '../Shake/ShakeTool';
import type { HalfCoreView } from './HalfCoreView';
import { type HalfViewRecord, type OlderSave, restoreOlder } from './olderSaves';
import { addToBacklog, talkAt } from './rebuiltTalk';
import type { TalkScene } from './TalkScene';
import type { TalkViewRecord } from './talkRecords';

/** What the view reads of a save. */
export interface HalfSaveRecord extends OlderSave, PathSave {
  /** 1: the screen is rebuilt from the path; otherwise from `viewMgr`. */
  version?: number;
}

const MUSIC = 0;

export function musicOnAir(): HalfViewRecord['bgm'] {
  const music = upper.audioMgr.getAudioSrc(MUSIC);
  return music ? { src: music.src, volume: music.volume, loop: music.loop } : null;
}

export function save(view: HalfCoreView): HalfViewRecord {
  return {
    version: 3,
    bg: view.backGround.getBgSrc(),
    fg: view.foreGround.getBgSrc(),
    bgm: musicOnAir(),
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
export function renderRestore(view: TalkScene, frame: ScreenRecord, done?: () => void): void {
  const core = view.viewCore;
  for (const command of sceneCommands(core, frame, { isRender: true })) core.runEvent(command);
  recallValues(core, frame.renderData);
  restoreTalk(view, talkAt(frame, core), done);
}

/** Shows the screen of a save that knows the reader's path. */
export async function restoreFromPath(
  view: TalkScene,
  record: PathSave,
  isEnd: boolean,
  done?: () => void,
): Promise<boolean> {
  const showSaid = (screen: ScreenRecord) => {
    const talk = talkAt(screen, view.viewCore);
    if (record.clearDiff) talk.diff = null;
    if (!isEnd) addToBacklog(talk, view.viewCore);
    return new Promise<void>(resolve => restoreTalk(view, talk, resolve));
  };
  await rebuildScreen(view, record, showSaid, isEnd);
  done?.();
  return false;
}

function restoreTalk(view: TalkScene, talk: TalkViewRecord, done?: () => void): void {
  view.talkViewMgr.restore(talk).then(() => done?.());
}
