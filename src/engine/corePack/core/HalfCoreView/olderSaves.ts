import { ScriptCode } from '../../../../../codec/ScriptCode';
import type { CmdSquecence } from '../../createScript/CmdSquecence';
import type { CommandRecord } from '../../createScript/chapterScript';
import { copyOf } from '../../data/storyValues';
import type { RestoreRecord } from '../rebuild/restoreNode';
import { ShakeTool } from '../Shake/ShakeTool';
import type { HalfCoreView } from './HalfCoreView';
import type { SpeakerRecord, TalkViewRecord } from './talkRecords';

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

type SecondForm = {
  version: 2;
  bg: string;
  fg: string;
  talkView: FormerFigures;
  cg?: string;
  aside?: string;
};

type OldestForm = {
  version?: undefined;
  bg: string;
  fg: string;
  supportRoles?: { _textEvent: CommandRecord }[];
};

/** A save that doesn't know the reader's path: the view kept its screen itself, in three forms. */
export interface OlderSave extends RestoreRecord {
  curSid: string;
  viewMgr?: HalfViewRecord | SecondForm | OldestForm;
}

/** Before their boxes stood in one record, the figure in the centre counted first. */
const FORMER_PLACES = ['center', 'left', 'right'] as const;

/** Shows the screen that a save keeps and sets the story onto its node. The callback comes when everything stands. */
export function restoreOlder(view: HalfCoreView, record: OlderSave, done?: () => void): void {
  const saved = record.viewMgr;
  if (!saved?.version) restoreOldest(view, record, saved, done);
  else if (saved.version === 2) restoreSecond(view, record, saved, done);
  else restoreThird(view, record, saved, done);
}

function restoreThird(
  view: HalfCoreView,
  record: OlderSave,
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

function restoreSecond(view: HalfCoreView, record: OlderSave, saved: SecondForm, done?: () => void): void {
  const core = view.viewCore;
  const talk = presentForm(saved, core.getCmd(record.curSid));
  core.restoreSid(record.curSid, record);
  setScene(view, saved);
  restoreTalk(view, talk, done);
}

/** Only the figures were saved then: what the node itself shows is told once more. */
function restoreOldest(view: HalfCoreView, record: OlderSave, saved?: OldestForm, done?: () => void): void {
  const core = view.viewCore;
  const talk = view.talkViewMgr.createVersion2DataByOld(saved?.supportRoles, core);
  core.restoreSid(record.curSid, record);
  if (saved) setScene(view, saved);
  restoreTalk(view, talk, () => {
    const command = core.current_cmd;
    if (command && command === core.current_sq?.core?.[0] && !command.finish) core.runEvent(command);
    done?.();
  });
}

function restoreTalk(view: HalfCoreView, talk: TalkViewRecord | null, done?: () => void): void {
  view.talkViewMgr.restore(talk).then(() => done?.());
}

function setScene(view: HalfCoreView, { bg, fg }: { bg: string; fg: string }): void {
  view.backGround.setBg(bg);
  view.foreGround.setBg(fg);
}

/** Gives a record of the second form the shape of the present one: whose text is on show follows from the node. */
function presentForm({ talkView, cg, aside }: SecondForm, node: CmdSquecence | null): TalkViewRecord {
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
