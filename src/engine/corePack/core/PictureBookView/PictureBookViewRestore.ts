import { ScriptCode } from '../../../../../codec/ScriptCode';
import type { BookRecord } from '../../../decodeChapterData/exeCmdCore/BookCore/PictureBookViewDecode';
import { PathPlace } from '../../../decodeChapterData/PathPlace';
import { AudioMgr, type SavedMusic } from '../../../root/AudioMgr';
import type { KeptStates } from '../../../utils/PastStates';
import { makeEvent } from '../../createScript/makeEvent';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import type { PastChoice } from '../rebuild/readerPath';
import { type PathSave, rebuildScreen } from '../rebuild/rebuildScreen';
import { type ScreenRecord, sceneCommands } from '../rebuild/rebuiltCommands';
import { recallValues } from '../rebuild/toldValues';
import { ShakeTool } from '../Shake/ShakeTool';
import { type OlderSave, restoreOlder } from './olderSaves';
import type { PictureBookView } from './PictureBookView';
import { showAgain } from './showAgain';

/** What the view says of its screen. */
export interface BookViewRecord {
  version: 3;
  /** Addresses of the pictures on show. */
  bg: string;
  fg: string;
  bgm: SavedMusic | null;
  /** The nodes of the entries, oldest first. */
  sidArr: string[];
  /** The nodes whose endless shakes run. */
  shake: string[] | null;
  /** The node of the last background command. */
  bgSid: string | null;
}

/** What the view reads of a save. */
export interface BookSaveRecord extends PathSave, OlderSave {
  /** 1: the screen is rebuilt from the path; otherwise from `viewMgr`. */
  version?: number;
  pastChoices?: KeptStates<PastChoice>;
}

export function save({ bookList, backGround, foreGround }: PictureBookView): BookViewRecord {
  return {
    version: 3,
    bg: backGround.getBgSrc(),
    fg: foreGround.getBgSrc(),
    bgm: AudioMgr.getInstance().getAudioSrc(AudioMgr.BGM1),
    sidArr: [...bookList.sidArr],
    shake: ShakeTool.getInstance().saveData,
    bgSid: backGround.curEvtSid ?? null,
  };
}

/** Shows the page of a save and sets the story onto its node. The callback comes when everything stands. */
export async function restore(
  view: PictureBookView,
  record: BookSaveRecord,
  isEnd = false,
  done?: () => void,
): Promise<boolean> {
  if (record.version === 1) await restoreFromPath(view, record, isEnd);
  else await restoreOlder(view, record, isEnd);
  done?.();
  return false;
}

/** Shows the page as it was at a node, without the story. */
export function renderRestore(view: PictureBookView, screen: ScreenRecord, done?: () => void): void {
  const core = view.viewCore;
  core.isRestoring = true;
  for (const command of sceneCommands(core, screen, { isRender: true })) core.runEvent(command);
  view.bookList.clear();
  recallValues(core, screen.renderData);
  showSaid(view, screen);
  view.bookList.whenReady(() => {
    core.isRestoring = false;
    done?.();
  });
}

async function restoreFromPath(view: PictureBookView, record: BookSaveRecord, isEnd: boolean): Promise<void> {
  const { bookList } = view;
  const showPage = (screen: ScreenRecord) => {
    showSaid(view, screen, record.clearDiff);
    // Endings only show the page: what is chosen there is up to them.
    if (isEnd) for (const { optionView } of bookList.choices) optionView.isClick = false;
    return new Promise<void>(resolve => bookList.whenReady(resolve));
  };
  await rebuildScreen(view, record, showPage, isEnd);
  view.pastChoices.restore(record.pastChoices);
}

function showSaid(
  view: PictureBookView,
  { sid: standsAt, renderData }: ScreenRecord,
  isChoiceOver = false,
): void {
  const core = view.viewCore;
  const chosen = new Map(choicesIn(PathPlace.top(core.decodeCoreData?.wayKey)));
  const said = (renderData as BookRecord[] | undefined) ?? [];
  for (const record of said) {
    const { sid = '', code, argv } = record;
    const own = core.getCmd(sid)?.core?.find(each => each.code === code);
    const command = own ?? makeEvent(record, core, sid);
    if (!command) continue;
    if (code === ScriptCode.SHOW_TEXT_DIFF) {
      const isOpen = sid === standsAt && record === said.at(-1);
      const selectIndex = isOpen ? undefined : (argv.selectIndex ?? chosen.get(sid));
      // Nothing could be chosen there.
      if (selectIndex === -1 || (isOpen && isChoiceOver)) continue;
      (command as ShowTextDiff).selectIndex = selectIndex ?? -1;
    }
    showAgain(view, command, record.chapterId);
  }
}

/** What the reader has chosen on the way here, by node. */
function choicesIn(place: PathPlace | null): [sid: string, selectIndex: number][] {
  if (!place) return [];
  const own = place.choices.map(({ sid, selectIndex }) => [sid, Number(selectIndex)] as [string, number]);
  return [...own, ...place.children.flatMap(choicesIn)];
}
