import type { RenderRecord } from '../../../decodeChapterData/exeCmdCore/RenderRecord';
import { LSprite } from '../../../root/LSprite';
import { PublicWatch } from '../../../root/PublicWatch';
import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import type { CmdSquecence } from '../../createScript/CmdSquecence';
import type { CommandRecord } from '../../createScript/chapterScript';
import { makeEvent } from '../../createScript/makeEvent';
import { ScriptCode } from '../../createScript/ScriptCode';
import { ReplayViewData } from '../../data/ReplayViewData';
import { copyOf } from '../../data/storyValues';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import { OperandSource } from '../cmdEvent/operations';
import type { RoleFadeOut } from '../cmdEvent/RoleFadeOut';
import type { ShowShake } from '../cmdEvent/ShowShake';
import type { ShowText } from '../cmdEvent/ShowText';
import { fillName, fillText, speakerName, storyText } from '../dispatch/storyText';
import { ExButtonViewMgr } from '../ExButton/ExButtonViewMgr';
import { commandsToRepeat, type RebuildPurpose } from '../rebuiltCommands';
import type { RestoreRecord } from '../restoreNode';
import { ShakeTool } from '../Shake/ShakeTool';
import type { LivePreviewRecord } from '../ViewManager';
import type { HalfCoreView } from './HalfCoreView';
import type { SpeakerRecord, TalkCommand, TalkViewRecord } from './talkRecords';

/** The screen at a node, as the reader's path knows it. */
export type HalfScreenRecord = Partial<Omit<RenderRecord, 'renderData'>> & {
  sid: string;
  cmds: CommandRecord[];
  renderData?: unknown;
};

/** What the view says of its screen. */
export interface HalfViewRecord {
  version: 3;
  /** Addresses of the pictures on show. */
  bg: string;
  fg: string;
  bgm: { src: string; volume: number; loop: boolean } | null;
  talkView: TalkViewRecord;
  /** The nodes whose endless shakes run. */
  shake: string[] | null;
  /** The node of the last background command. */
  bgSid: string | null;
}

/** A figure of the second form: whether it speaks is all that tells whose line the node shows. */
type FormerFigures = { [place in 'left' | 'center' | 'right']?: SpeakerRecord | null };

/** The screen in saves that don't know the reader's path. Two forms came before the present one. */
type SavedView =
  | HalfViewRecord
  | { version: 2; bg: string; fg: string; talkView: FormerFigures; cg?: string; aside?: string }
  | { version?: undefined; bg: string; fg: string; supportRoles?: { _textEvent: CommandRecord }[] };

/** What the view reads of a save. */
export interface HalfSaveRecord extends RestoreRecord {
  /** 1: the screen is rebuilt from the path; otherwise from `viewMgr`. */
  version?: number;
  /** The reader's path, as JSON. */
  way?: string;
  curSid: string;
  viewMgr?: SavedView;
  /** The choice that was open doesn't come back. */
  clearDiff?: boolean;
  $config?: { isLastCmd: boolean };
}

const MUSIC = 0;

const SPEAKERS = ['left', 'right', 'center', 'box'] as const;
/** The order decides whose text counts as the last one. */
const TEXTS = [...SPEAKERS, 'cg', 'aside'] as const;
/** Before their boxes stood in one record, the figure in the centre counted first. */
const FORMER_PLACES = ['center', 'left', 'right'] as const;

/** They decide, or wait, once more when the story comes back to them. */
const DECIDING: ReadonlySet<number> = new Set([
  ScriptCode.COMPARE_IF,
  ScriptCode.WHILE_EVENT,
  ScriptCode.WAIT_OPERATE,
  ScriptCode.WATCH_AD,
  ScriptCode.Addiction,
]);

/** Shakes and flashes come last. Chapters are offered again together with the figures. */
const RUN_APART: ReadonlySet<number> = new Set([
  ScriptCode.SHAKE_VIEW,
  ScriptCode.LIGHTNING_VIEW,
  ScriptCode.SWITCH_CHAPTER_LIST,
]);

const DELETE_ALL: CommandRecord = { code: ScriptCode.DELETE_IMAGE, argv: { imageArr: [], type: 'all' } };

const IMAGE_HANDLERS = {
  [ScriptCode.ADD_IMAGE]: 'add_image',
  [ScriptCode.DELETE_IMAGE]: 'delete_image',
  [ScriptCode.MOVE_IMAGE]: 'move_image',
  [ScriptCode.GRADUAL_IMAGE]: 'gradual_image',
  [ScriptCode.SCALE_IMAGE]: 'scale_image',
  [ScriptCode.ROTATE_IMAGE]: 'rotate_image',
  [ScriptCode.MIRROR_IMAGE]: 'mirror_image',
} as const;

// Saves

export function save(view: HalfCoreView): HalfViewRecord {
  const music = upper.audioMgr?.getAudioSrc?.(MUSIC);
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
  const saved = record.viewMgr;
  if (!saved?.version) {
    restoreOldest(view, record, saved, done);
    return undefined;
  }
  if (saved.version === 2) restoreSecond(view, record, saved, done);
  else restoreThird(view, record, saved, done);
  return Promise.resolve(false);
}

/** Shows a key frame without the story, for the page on which readers go back to it. */
export function renderRestore(view: HalfCoreView, frame: HalfScreenRecord, done?: () => void): void {
  const core = view.viewCore;
  for (const command of makeRenderEvent(core, frame, { isRender: true })) core.runEvent(command);
  const talk = talkOf(frame);
  fillTexts(talk, core);
  restoreTalk(view, talk, done);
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
  const screen: HalfScreenRecord = core.decodeCoreData?.restore(curSid, way) ?? { sid: curSid, cmds: [] };
  const talk = talkOf(screen);
  if (clearDiff) talk.diff = null;
  const purpose = { isEnd, ignoreSetVar: $config?.isLastCmd ?? false };
  try {
    hurry(true);
    await run(core, makeRenderEvent(core, screen, purpose));
    view.backGround.depositBg.finishCustomAnim();
    fillTexts(talk, core);
    if (!isEnd) addToBacklog(talk, core);
    await new Promise<void>(resolve => restoreTalk(view, talk, resolve));
    standOn(view, curSid);
    await changeImages(view, screen.imgCmds ?? []);
    await run(core, getAfterCmd(core, screen));
  } finally {
    hurry(false);
  }
  done?.();
  return false;
}

function hurry(on: boolean): void {
  NqCommon.isRestoring = on;
  NqCommon.isQuickSkip = on;
}

function run(core: BaseCore, commands: BaseEvent[]): Promise<void> {
  return new Promise(resolve => core.runCmdListAsync(commands, resolve));
}

/** The commands that build the scene: background, foreground, music, and what the nodes before it brought. */
function makeRenderEvent(core: BaseCore, screen: HalfScreenRecord, purpose: RebuildPurpose): BaseEvent[] {
  const { sid, bg, fg, bgm } = screen;
  const records = [bg, fg];
  if (!purpose.isRender && !NqCommon.isStoreBack) records.push(...(bgm ?? []));
  const side = commandsToRepeat(screen, purpose);
  const flash = side.filter(({ code }) => code === ScriptCode.LIGHTNING_VIEW).at(-1);
  records.push(...side.filter(({ code }) => !RUN_APART.has(code)), flash);
  return records.flatMap(record => (record ? makeEvent(record, core, sid) : []));
}

/** The shake that still goes on, if there is one. */
function getAfterCmd(core: BaseCore, { sid, cmds }: HalfScreenRecord): BaseEvent[] {
  const last = cmds.filter(({ code }) => code === ScriptCode.SHAKE_VIEW).at(-1);
  const shake = last && (makeEvent(last, core, sid) as ShowShake);
  return shake?.isLoop ? [shake] : [];
}

/** Each new picture forgets what was done to the one before: the changes wait until all are there. */
async function changeImages(view: HalfCoreView, records: CommandRecord[]): Promise<void> {
  const types = new Set(records.map(({ argv }) => Number(argv.type)));
  const changed = [...types].flatMap(type => view.partsOf(type));
  await Promise.all(changed.map(hasLoaded));
  restoreImgEvent(view, records);
}

function hasLoaded(picture: LSprite): Promise<void> | undefined {
  if (!picture.src || picture.loadComplete) return undefined;
  return new Promise(resolve => {
    for (const end of [LSprite.LOAD_COMPLETE, LSprite.LOAD_ERROR])
      picture.addEventListener(end, () => resolve());
  });
}

/** Does at once what the image commands of a script have done over time. */
function restoreImgEvent(view: HalfCoreView, records: CommandRecord[]): void {
  for (const record of [DELETE_ALL, ...copyOf(records)]) {
    const { time } = record.argv;
    if (time) Object.assign(time, { c_type: OperandSource.WHOLE_NUMBER, c_value: 0 });
    const handler = IMAGE_HANDLERS[record.code as keyof typeof IMAGE_HANDLERS];
    if (handler) view[handler](makeEvent(record, null, '') as never);
  }
}

function standOn(view: HalfCoreView, sid: string): void {
  const core = view.viewCore;
  core.refreshCurCmd(sid);
  const main = core.getCmd(sid)?.core?.[0];
  if (!main) return;
  if (DECIDING.has(main.code)) (main as BaseEvent & { init(): void }).init();
  view.talkViewMgr.setCmd(main);
  // The line is there already, and fast-forward passes only lines that are.
  if (main.code === ScriptCode.SHOW_TEXT) main.showComplete = true;
}

function restoreTalk(view: HalfCoreView, talk?: TalkViewRecord | null, done?: () => void): void {
  view.talkViewMgr.restore(talk ?? undefined).then(() => done?.());
}

/** A copy, which may be written into; empty when nobody has said anything. */
function talkOf({ renderData }: HalfScreenRecord): TalkViewRecord {
  return copyOf((renderData as TalkViewRecord | undefined) ?? {});
}

function fillTexts(talk: TalkViewRecord, core: BaseCore): void {
  for (const place of TEXTS) {
    const shown = talk[place];
    if (shown?.text) shown.text = storyText(shown.text, core);
  }
  for (const place of SPEAKERS) {
    const speaker = talk[place];
    if (speaker?.name) speaker.name = speakerName(speaker.name, core);
  }
}

/** The text that the reader comes back to stands in the backlog, too. */
function addToBacklog(talk: TalkViewRecord, core: BaseCore): void {
  const place = TEXTS.filter(each => talk[each]?.text).at(-1);
  if (!place) return;
  const { text, roleId: role_id, imageBeanId: image_bean_id, status } = talk[place] as SpeakerRecord;
  const codes: Record<string, number> = { cg: ScriptCode.SHOW_CG, aside: ScriptCode.SHOW_ASIDE };
  const code = codes[place] ?? ScriptCode.SHOW_TEXT;
  const line = makeEvent({ code, argv: { text, role_id, image_bean_id, status } }, core, '') as ShowText;
  fillName(line);
  ReplayViewData.instance.addReplayItem(text, line);
}

// Saves of older forms

function restoreThird(
  view: HalfCoreView,
  record: HalfSaveRecord,
  { bg, fg, talkView, shake }: HalfViewRecord,
  done?: () => void,
): void {
  const core = view.viewCore;
  const { curSid, cmdCode } = record;
  const talk = copyOf(talkView);
  // A change that was under way begins again with its command.
  if (bg && cmdCode !== ScriptCode.CHANGE_BG) view.backGround.setBg(bg);
  if (fg && cmdCode !== ScriptCode.CHANGE_FG) view.foreGround.setBg(fg);
  core.restoreSid(curSid, record);
  restoreTalk(view, talk, done);
  for (const sid of shake ?? [curSid]) if (sid) ShakeTool.getInstance().restore(sid, core);
}

function restoreSecond(
  view: HalfCoreView,
  record: HalfSaveRecord,
  saved: Extract<SavedView, { version: 2 }>,
  done?: () => void,
): void {
  const core = view.viewCore;
  const talk = presentForm(saved, core.getCmd(record.curSid));
  core.restoreSid(record.curSid, record);
  setScene(view, saved);
  restoreTalk(view, talk, done);
}

function restoreOldest(
  view: HalfCoreView,
  record: HalfSaveRecord,
  saved?: Extract<SavedView, { version?: undefined }>,
  done?: () => void,
): void {
  const core = view.viewCore;
  const talk = view.talkViewMgr.createVersion2DataByOld(saved?.supportRoles, core);
  core.restoreSid(record.curSid, record);
  if (saved) setScene(view, saved);
  restoreTalk(view, talk, done);
}

function setScene(view: HalfCoreView, { bg, fg }: { bg: string; fg: string }): void {
  view.backGround.setBg(bg);
  view.foreGround.setBg(fg);
}

/** Gives a record of the second form the shape of the present one: whose text is on show follows from the node. */
function presentForm(
  { talkView, cg, aside }: Extract<SavedView, { version: 2 }>,
  node: CmdSquecence | null,
): TalkViewRecord {
  const talk: TalkViewRecord = {
    cg: cg ? { sid: cg, isCurrent: false, hideMsg: false } : null,
    aside: aside ? { sid: aside, isCurrent: false, hideMsg: false } : null,
  };
  for (const place of FORMER_PLACES) {
    const figure = talkView[place];
    if (figure) talk[place] = { ...copyOf(figure), hideMsg: true, isCurrent: false };
  }
  const speaker = FORMER_PLACES.map(place => talk[place]).find(figure => figure?.talkStatus === 'talk');
  for (const { code, sid } of node?.core ?? []) {
    const isChoice = code === ScriptCode.SHOW_TEXT_DIFF;
    if (isChoice) talk.diff = { sid, isCurrent: true };
    if (speaker && (isChoice || code === ScriptCode.SHOW_TEXT)) {
      Object.assign(speaker, { isCurrent: !isChoice, hideMsg: false });
    }
    if (code === ScriptCode.SHOW_CG && talk.cg) talk.cg.isCurrent = true;
    if (code === ScriptCode.SHOW_ASIDE && talk.aside) talk.aside.isCurrent = true;
  }
  return talk;
}

// The live preview

/** Shows some nodes in a row as they end; background, foreground and scene button are set already. */
export function restoreRealData(view: HalfCoreView, { data, imgEventArr }: LivePreviewRecord): void {
  const core = view.viewCore;
  view._realImgData = (imgEventArr as CommandRecord[] | undefined) ?? null;
  view.diffButtonMgr.clearEx();
  view.talkViewMgr.clearAll();
  // The speech boxes may still make way for the buttons.
  PublicWatch.instance.observe.notice(ExButtonViewMgr.EX_BUTTON_FADE_SENCE_ANIMATION, 0, core);
  const nodes = ((data.sidArr as string[] | undefined) ?? []).map(sid => core.getCmd(sid));
  nodes.forEach((node, at) => {
    if (node) replay(view, node, at === nodes.length - 1);
  });
  startRenderView(view);
}

/** Notes what a node shows. Roles that leave at its end are still there at the last one. */
function replay(view: HalfCoreView, node: CmdSquecence, isLast: boolean): void {
  const talk = view.talkViewMgr;
  for (const command of node.core ?? []) {
    const line = command as ShowText;
    if (!isShown(command.code) || line.isNullShow) continue;
    fillText(line);
    fillName(line);
    talk.talkData(command as TalkCommand & BaseEvent);
  }
  if (isLast && !node.getIsAddtionEvent()) return;
  const exit = node.after?.find(({ code }) => code === ScriptCode.ROLE_FADE_OUT) as RoleFadeOut | undefined;
  if (exit) talk.fadeOutRole(exit.status);
}

function isShown(code: number): boolean {
  const { SHOW_TEXT, SHOW_CG, SHOW_ASIDE, SHOW_TEXT_DIFF } = ScriptCode;
  return ([SHOW_TEXT, SHOW_CG, SHOW_ASIDE, SHOW_TEXT_DIFF] as number[]).includes(code);
}

function startRenderView(view: HalfCoreView): void {
  const core = view.viewCore;
  view.current_cg.fadeOut();
  view.current_aside.fadeOut();
  view.talkViewMgr.renderView(undefined, true).then(() => {
    if (core.isDispose) return;
    const { diff, cg, aside } = view.talkViewMgr.save();
    if (diff) view.talkViewMgr.restoreChoice(diff);
    view.current_cg.restore(cg, core);
    view.current_aside.restore(aside, core);
    if (view._realImgData) restoreImgEvent(view, view._realImgData);
  });
}
