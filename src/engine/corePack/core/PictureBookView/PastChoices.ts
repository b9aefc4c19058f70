import { GloablData, type VariableSnapshot } from '../../../decodeChapterData/GloablData';
import { AudioMgr } from '../../../root/AudioMgr';
import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import { type KeptStates, PastStates } from '../../../utils/PastStates';
import { makeEvent } from '../../createScript/makeEvent';
import type { StoreForm } from '../../data/BaseDataStore';
import { DataStore } from '../../data/DataStore';
import { ReplayViewData } from '../../data/ReplayViewData';
import { copyOf } from '../../data/storyValues';
import { barOf } from '../../SaveLoad/barOf';
import type { SavedMusic } from '../../SaveLoad/SaveRecord';
import type { ChangeBg } from '../cmdEvent/ChangeBg';
import type { ChangeForeground } from '../cmdEvent/ChangeForeground';
import type { PastChoice } from '../rebuild/readerPath';
import type { ScreenRecord } from '../rebuild/rebuiltCommands';
import type { BookOptionsItem } from './BookItem/BookOptionsItem';
import type { PictureBookCore } from './PictureBookCore';
import type { PictureBookView } from './PictureBookView';

/** Voices and effects. */
const SOUNDS = [AudioMgr.VOICE1, AudioMgr.VOICE2, AudioMgr.SE1, AudioMgr.SE2];

/** By the nodes of the choices. */
export type OlderStates = Record<string, OlderState | undefined>;

interface OlderState {
  data: VariableSnapshot | null;
  background: string | null;
  /** Empty when there was none. */
  bgm: SavedMusic | '' | null;
}

/** Knows the story as it was at each choice that was made on the page, and puts it back there. */
export class PastChoices {
  /** Of all those on the page, or of the last ones: older saves know nothing of them. */
  private _past = new PastStates<PastChoice>();
  private readonly _made = new WeakSet<BookOptionsItem>();

  constructor(private readonly _view: PictureBookView) {}

  /** For saves. A choice on which the story still stands is made again after a load. */
  get kept(): KeptStates<PastChoice> {
    const { viewCore: core, bookList } = this._view;
    const last = bookList.choices.at(-1);
    const isOpen =
      last &&
      this._made.has(last) &&
      last === bookList.items?.at(-1) &&
      last.cmd.sid === core.currentSid &&
      !core.current_sq?.isBeforeMain;
    return this._past.first(this._past.length - (isOpen ? 1 : 0)).kept;
  }

  /** The page was rebuilt, and the story stands on its node. */
  restore(kept?: KeptStates<PastChoice>): void {
    const { viewCore: core, bookList } = this._view;
    for (const item of bookList.choices) this._made.add(item);
    const last = bookList.items?.at(-1) as BookOptionsItem | undefined;
    if (last?.cmd === core.current_cmd) this._made.delete(last!);
    this._past = new PastStates(kept);
  }

  /** Before the path was known, each choice had its state under its node. */
  restoreOlder(states: OlderStates = {}): void {
    this.restore();
    for (const { cmd, s_id } of this._onPage) {
      const { data, background, bgm } = states[s_id] ?? {};
      const values = data && { ...data, bgm: bgm || null };
      this._past = this._past.with({ sid: cmd.sid, values, background });
    }
  }

  /** The reader chooses at an entry. */
  note(item: BookOptionsItem): void {
    // The reader has gone back further up meanwhile.
    if (item._isDispose || this._made.has(item)) return;
    const { sid, selectIndex, isSwitchChapter } = item.cmd;
    if (selectIndex < 0 || isSwitchChapter) return;
    const { viewCore: core } = this._view;
    const way = core.decodeCoreData?.getWayTo(sid);
    this._past = this._past.with({
      sid,
      path: way ? { way: JSON.parse(way, withoutPastChoices), chapterId: core.chapterId } : undefined,
      values: GloablData.instance.complete(DataStore.instance.save(), sid),
    });
    this._made.add(item);
  }

  /** The reader chooses anew at an entry: the story is again as it was there. */
  goBackTo(item: BookOptionsItem): void {
    const made = this._onPage;
    const at = made.indexOf(item);
    if (at < 0) return;
    const { sid } = item.cmd;
    this._past = this._past.first(this._past.length - (made.length - 1 - at));
    // Those that the author has taken away since aren't on the page.
    while (this._past.last && this._past.last.sid !== sid)
      this._past = this._past.first(this._past.length - 1);
    const past = copyOf(this._past.last ?? { sid, values: GloablData.instance.getDataStoreBySid(sid) });
    const screen = (this._view.viewCore as PictureBookCore).resetChose(sid, past);
    putValuesBack(past);
    this._putSceneBack(past, screen ?? {});
    this._putMusicBack(past, screen ?? {});
  }

  private get _onPage(): BookOptionsItem[] {
    return this._view.bookList.choices.filter(item => this._made.has(item));
  }

  private _putSceneBack({ sid, background }: PastChoice, { bg, fg }: Partial<ScreenRecord>): void {
    const { viewCore: core, backGround, foreGround } = this._view;
    if (bg) {
      const change = makeEvent(bg, core, sid) as ChangeBg;
      change.comeToRest();
      backGround.change_bg(change);
    } else backGround.setBg(background ?? '');
    if (fg) {
      const atOnce = { ...fg, argv: { ...fg.argv, animation: 0 } };
      foreGround.change_bg(makeEvent(atOnce, core, sid) as ChangeForeground);
    } else foreGround.setBg('');
  }

  private _putMusicBack({ sid, values }: PastChoice, { bgm }: Partial<ScreenRecord>): void {
    const { viewCore: core } = this._view;
    const sound = AudioMgr.getInstance();
    for (const channel of SOUNDS) sound.clear(channel);
    if (!values) for (const music of bgm ?? []) core.runEvent(makeEvent(music, core, sid));
    else if (values.bgm?.src) sound.playReadFileAudio(AudioMgr.BGM1, values.bgm);
    else sound.clear(AudioMgr.BGM1);
  }
}

/** The pages around this one keep theirs: they'd be there once more with each choice. */
const withoutPastChoices = (name: string, part: unknown) => (name === 'pastChoices' ? undefined : part);

function putValuesBack({ values }: PastChoice): void {
  if (!values) return;
  DataStore.instance.restore(values as StoreForm);
  const backlog = ReplayViewData.instance;
  backlog.replayList = backlog.linesBefore(values.told);
  NqCommon.isShowSceneButton = Boolean(values.isShowSceneBtn);
  upper.dataProgressMgr?.restore(barOf(values));
  upper.coreMgr?.autoEndings.restore(values.openEndings);
}
