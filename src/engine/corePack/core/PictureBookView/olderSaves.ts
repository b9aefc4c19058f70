import { ScriptCode } from '../../../../../codec/ScriptCode';
import { AudioMgr, type SavedMusic } from '../../../root/AudioMgr';
import type { RestoreRecord } from '../rebuild/restoreNode';
import { ShakeTool } from '../Shake/ShakeTool';
import { BookAsideData, type SavedBookAside } from './BookItem/BookAsideData';
import { BookCgData, type SavedBookCg } from './BookItem/BookCgData';
import { BookOptionsData, type SavedBookOptions } from './BookItem/BookOptionsData';
import { BookTalkData, type SavedBookTalk } from './BookItem/BookTalkData';
import type { BookEntry } from './BookList/BookList';
import type { OlderStates } from './PastChoices';
import type { PictureBookView } from './PictureBookView';
import type { BookViewRecord } from './PictureBookViewRestore';
import { showAgain, showNodes } from './showAgain';

type SavedEntry = SavedBookTalk | SavedBookAside | SavedBookCg | SavedBookOptions;

/** Before nodes were kept, the entries themselves were. */
interface ItemListRecord {
  version?: 1 | 2;
  bg?: string;
  fg?: string;
  bgm?: SavedMusic | null;
  optionsDataStore?: OlderStates;
  itemData?: SavedEntry[];
}

/** A save that doesn't know the reader's path: the view kept its screen itself, in two forms. */
export interface OlderSave extends RestoreRecord {
  curSid: string;
  viewMgr?: (BookViewRecord & Pick<ItemListRecord, 'optionsDataStore'>) | ItemListRecord;
}

/** The commands that an entry shows. */
const SHOWN_BY: Record<SavedEntry['type'], number> = {
  talk: ScriptCode.SHOW_TEXT,
  aside: ScriptCode.SHOW_ASIDE,
  cg: ScriptCode.SHOW_CG,
  option: ScriptCode.SHOW_TEXT_DIFF,
};

/** Shows the page that a save keeps and sets the story onto its node. */
export async function restoreOlder(view: PictureBookView, record: OlderSave, isEnd: boolean): Promise<void> {
  const core = view.viewCore;
  const { bookList, backGround, foreGround } = view;
  const { curSid, cmdCode, viewMgr: saved = {} } = record;
  // A change that was under way begins again with its command.
  if (saved.bg && cmdCode !== ScriptCode.CHANGE_BG) backGround.setBg(saved.bg);
  if (saved.fg && cmdCode !== ScriptCode.CHANGE_FG) foreGround.setBg(saved.fg);
  AudioMgr.getInstance().playReadFileAudio(AudioMgr.BGM1, saved.bgm);
  if (saved.version === 3) showNodes(view, saved.sidArr);
  else showEntries(view, record, saved.itemData ?? [], isEnd);
  await new Promise<void>(resolve => bookList.whenReady(resolve));
  core.restoreSid(curSid, record);
  view.pastChoices.restoreOlder(saved.optionsDataStore);
  const shakes = (saved.version === 3 && saved.shake) || [curSid];
  for (const sid of shakes) if (sid) ShakeTool.getInstance().restore(sid, core);
}

/** The last entry is what the node itself shows: that one comes from the story, which goes on there. */
function showEntries(
  view: PictureBookView,
  { curSid }: OlderSave,
  entries: readonly SavedEntry[],
  isEnd: boolean,
): void {
  const main = view.viewCore.getCmd(curSid)?.core?.[0];
  const last = entries.at(-1);
  const isOwn = last !== undefined && main?.code === SHOWN_BY[last.type];
  for (const saved of isOwn ? entries.slice(0, -1) : entries) {
    const entry = entryOf(saved, view, isEnd);
    if (entry) view.bookList.restoreData(entry);
  }
  if (isOwn) showAgain(view, main!);
}

function entryOf(saved: SavedEntry, { viewCore }: PictureBookView, isEnd: boolean): BookEntry | null {
  if (saved.type === 'option') {
    const entry = new BookOptionsData();
    entry.core = viewCore;
    entry.isAddClick = !isEnd;
    entry.restore(saved as SavedBookOptions);
    return entry.optionsData ? entry : null;
  }
  const entry = new { talk: BookTalkData, aside: BookAsideData, cg: BookCgData }[saved.type]();
  entry.restore(saved as SavedBookTalk & SavedBookCg);
  return entry;
}
