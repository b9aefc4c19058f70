import { LINE_CODES, ScriptCode } from '../../../../../codec/ScriptCode';
import type { ChatTalkRecord } from '../../../decodeChapterData/exeCmdCore/chatCore/ChatCoreTalkingData';
import { upper } from '../../../upper';
import type { BaseDataStore } from '../../data/BaseDataStore';
import { DataStore } from '../../data/DataStore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { ShowText } from '../cmdEvent/ShowText';
import { fillText } from '../dispatch/storyText';
import { type PathSave, rebuildScreen } from '../rebuild/rebuildScreen';
import { type ScreenRecord, sceneCommands } from '../rebuild/rebuiltCommands';
import { recallValues } from '../rebuild/toldValues';
import { ShakeTool } from '../Shake/ShakeTool';
import type { ChatCoreMgr } from './ChatCoreMgr';
import type { ChatTalkingRecord, ShownNode } from './ChatCoreTalking';
import type { Message } from './renders/ChatEntry';

type StoreForm = ReturnType<BaseDataStore['getSaveData']>;

/** What the view says of its screen. */
export interface ChatViewRecord {
  version: 3;
  /** Addresses of the pictures on show. */
  bg: string;
  fg: string;
  bgm: { src: string; volume: number; loop: boolean } | null;
  talkingData: ChatTalkingRecord;
  historyDataStore: StoreForm | null;
  /** The nodes whose endless shakes run. */
  shake: string[] | null;
  /** The node of the last background command. */
  bgSid: string | null;
}

/** Saves of older versions tell where each message stood, the newest first. */
interface FormerRecord {
  version?: 1 | 2;
  bg?: string;
  fg?: string;
  dataSids?: ShownNode[];
  historyDataStore?: StoreForm | null;
}

export interface ChatSaveRecord extends PathSave {
  /** 1: the screen is rebuilt from the path; otherwise from `viewMgr`. */
  version?: number;
  viewMgr?: Partial<ChatViewRecord> | FormerRecord;
}

const MUSIC = 0;

export function save(view: ChatCoreMgr): ChatViewRecord {
  const music = upper.audioMgr.getAudioSrc(MUSIC);
  return {
    version: 3,
    bg: view.backGround.getBgSrc(),
    fg: view.foreGround.getBgSrc(),
    bgm: music ? { src: music.src, volume: music.volume, loop: music.loop } : null,
    talkingData: view.chatCoreTalking.getData(),
    historyDataStore: view._core.historyDataStore?.getSaveData() ?? null,
    shake: ShakeTool.getInstance().saveData,
    bgSid: view.backGround.curEvtSid ?? null,
  };
}

/** Shows the chat of a save and sets the story onto its node. The callback comes when everything stands. */
export async function restore(
  view: ChatCoreMgr,
  record: ChatSaveRecord,
  isEnd = false,
  done?: () => void,
): Promise<boolean> {
  const core = view._core;
  if (record.version === 1) {
    // The hint is what the reader has before him there.
    if (record.curSid === core.hintSid && core.checkHasHistory()) core.beginWithHint();
    const showSaid = ({ renderData }: ScreenRecord) => {
      const said = (renderData as ChatTalkRecord | undefined) ?? {};
      const diff = record.clearDiff || said.diff?.sid !== record.curSid ? null : said.diff;
      return showTalk(view, { ...said, diff });
    };
    await rebuildScreen(view, record, showSaid, isEnd);
    // The core was made before the save's values were read.
    core.restoreDataStore((core.buttonDataStore ?? DataStore.instance).getSaveData());
  } else await restoreOlder(view, record);
  done?.();
  return false;
}

/** Shows a key frame without the story, for the page on which readers go back to it. */
export function renderRestore(view: ChatCoreMgr, screen: ScreenRecord, done?: () => void): void {
  const core = view._core;
  core.isRestoring = true;
  recallValues(core, screen.renderData);
  for (const command of sceneCommands(core, screen, { isRender: true })) core.runEvent(command);
  showTalk(view, (screen.renderData as ChatTalkRecord | undefined) ?? {}).then(() => {
    core.isRestoring = false;
    done?.();
  });
}

/** Shows a message of an earlier chapter, with some before it. */
export async function showHistory(view: ChatCoreMgr, sid: string): Promise<void> {
  const core = view._core;
  if (!core.checkHasHistory()) return;
  core.setLastHistoryCmd(sid);
  view.list.loadHistoryData = true;
  await core.restoreRealViewHistory();
  view.list.loadHistoryData = false;
}

/** Shows all messages up to a node, and what lies over them there. */
async function showTalk(view: ChatCoreMgr, { talkList, cg, aside, diff }: ChatTalkRecord): Promise<void> {
  const core = view._core;
  clearTalk(view);
  if (!core.checkHasHistory()) view.setListSpringOff();
  else if (core.hintSid && !core.beginsWithHint) core.restoreRunOneCmd();
  const lines = (talkList ?? []).flatMap(({ sid }) => (sid && core.getCmd(sid)?.core) || []).filter(isLine);
  await showMessages(view, lines);
  // The reader may have gone on to another moment.
  if (core.isDispose) return;
  view.current_aside.restore(aside, core);
  view.current_cg.restore(cg, core);
  view.diffButtonMgr.restore(diff, core, view.uiData);
}

function clearTalk(view: ChatCoreMgr): void {
  view.list.clear();
  view.diffButtonMgr.clearEx();
  view.current_cg.fadeOut(true);
  view.current_aside.fadeOut(true);
}

/** Nothing is to be seen until all of them stand. */
function showMessages(view: ChatCoreMgr, lines: readonly Message[]): Promise<void> {
  const { list } = view;
  list.node.alpha = 0;
  for (const line of lines) {
    fillText(line);
    view.addAgain(line);
  }
  return new Promise(resolve => {
    list.whenComplete(() => {
      list.setContent();
      list.node.alpha = 1;
      resolve();
    });
  });
}

async function restoreOlder(view: ChatCoreMgr, record: ChatSaveRecord): Promise<void> {
  const core = view._core;
  const { curSid, cmdCode, viewMgr: saved = {} } = record;
  const talk = 'talkingData' in saved && saved.talkingData ? saved.talkingData : talkOfFormer(view, record);
  // A change that was under way begins again with its command.
  if (saved.bg && cmdCode !== ScriptCode.CHANGE_BG) view.backGround.setBg(saved.bg);
  if (saved.fg && cmdCode !== ScriptCode.CHANGE_FG) view.foreGround.setBg(saved.fg);
  const shown = (node: ShownNode | null) => node && { ...node, isCurrent: true };
  await showTalk(view, {
    talkList: talk.talkList.map(line => shown(line)!),
    cg: shown(talk.cg),
    aside: shown(talk.aside),
    diff: shown(talk.diff),
  });
  view.chatCoreTalking.setData(talk);
  core.restoreSid(curSid, record);
  const main = core.current_cmd;
  if (main && isLine(main)) main.showComplete = true;
  for (const sid of ('shake' in saved && saved.shake) || [curSid])
    if (sid) ShakeTool.getInstance().restore(sid, core);
  core.restoreDataStore(saved.historyDataStore);
}

/** The node of the save tells what lay over the messages; its own message may be missing among them. */
function talkOfFormer(view: ChatCoreMgr, { curSid, viewMgr }: ChatSaveRecord): ChatTalkingRecord {
  const { dataSids = [] } = (viewMgr ?? {}) as FormerRecord;
  const talkList = dataSids.map(({ sid }) => ({ sid })).reverse();
  const main = view._core.getCmd(curSid)?.core?.[0];
  const own = { sid: curSid };
  if (main && isLine(main) && talkList.at(-1)?.sid !== curSid) talkList.push(own);
  const slot = (code: number) => (main?.code === code ? own : null);
  return {
    curSid,
    talkList,
    cg: slot(ScriptCode.SHOW_CG),
    aside: slot(ScriptCode.SHOW_ASIDE),
    diff: slot(ScriptCode.SHOW_TEXT_DIFF),
  };
}

function isLine(command: BaseEvent): command is Message {
  return LINE_CODES.has(command.code) && !(command as ShowText).isNullShow;
}
