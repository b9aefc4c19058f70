import { LINE_CODES, ScriptCode } from '../../../../../codec/ScriptCode';
import { CoreType } from '../../../config/CoreType';
import { PathPlace } from '../../../decodeChapterData/PathPlace';
import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import type { CmdSquecence } from '../../createScript/CmdSquecence';
import type { ChapterDetail, NodeEntry } from '../../createScript/chapterScript';
import { DecodeData, firstIdOf } from '../../createScript/DecodeData';
import { LinkBase } from '../../createScript/LinkBase';
import { ScriptMaker } from '../../createScript/ScriptMaker';
import type { BaseDataStore } from '../../data/BaseDataStore';
import { DataStore } from '../../data/DataStore';
import { ReplayViewData } from '../../data/ReplayViewData';
import { BaseCmdMgr } from '../BaseCmdMgr';
import { BaseCore } from '../BaseCore';
import type { ShowText } from '../cmdEvent/ShowText';
import { ShowTextMiddle } from '../cmdEvent/ShowTextMiddle';
import type { CoreCanvas } from '../coreRegistry';
import type { CorePath } from '../rebuild/readerPath';
import { ChatCoreMgr } from './ChatCoreMgr';
import { ChatHistoryMgr } from './history/ChatHistoryMgr';
import type { Message } from './renders/ChatEntry';

/** Messages that one pull brings, and those above the one that the editor looks at. */
const MESSAGES_A_PULL = 15;
const MESSAGES_IN_PREVIEW = 8;

/** What of earlier chapters can be shown above the chat, and what decides about it. */
const KEPT_CODES: ReadonlySet<number | undefined> = new Set([...LINE_CODES, ScriptCode.COMPARE_IF]);

/** The reader stays there, and the chat gets no message, as it does from a choice. */
const SILENT_CODES: ReadonlySet<number> = new Set([ScriptCode.SHOW_SCENE, ScriptCode.WAIT_OPERATE]);

type StoreForm = ReturnType<BaseDataStore['getSaveData']>;

/** Tells a chapter as a chat, with the messages of the chapters before it above its own. */
export class ChatCore extends BaseCore {
  /** Tells the reader how to see earlier messages. */
  static readonly historyText = '-下拉查看历史消息-';

  readonly viewMgr: ChatCoreMgr;
  historyCmdMgr: ChatHistoryMgr | null = null;
  /** The first node of the chapter with which the chat began, where the hint stands; null for a chat without one. */
  readonly hintSid: string | null;
  /** What the path knows of that chapter, when a save is loaded. */
  private readonly _beginning: PathPlace | null;
  private _hasPulled = false;

  constructor(canvas: CoreCanvas, detail: ChapterDetail, way?: CorePath | null) {
    super(canvas, detail, CoreType.CHATCORE, way);
    this.viewMgr = new ChatCoreMgr(canvas, this);
    this._cmdMgr = new BaseCmdMgr(this.viewMgr);
    this.decodeData(detail);
    const { gloablData } = upper;
    const place = NqCommon.readingFile ? PathPlace.of(way ?? gloablData._wayKey, detail.chapter_id) : null;
    this._beginning = place && beginningOf(place);
    const first = gloablData.getChapterDetialByChapterId(this._beginning?.chapterId) ?? detail;
    const isGoingOn = place ? isChat(this._beginning?.parent) : this.nIndependent;
    this.hintSid = isGoingOn ? null : firstIdOf(first.chapter_id);
    if (first.cmd_sequence_list_history?.length) this.decodeHistory(first.cmd_sequence_list_history);
    else this.viewMgr.setListSpringOff();
    this.initBackgroundVo(detail, way);
    if (!NqCommon.readingFile && this.historyCmdMgr?.asksForValues)
      this.decodeCoreData?.noteValues(this.historyCmdMgr.dataStore.getSaveData());
  }

  /** The values of the story as earlier messages show them. */
  get historyDataStore(): BaseDataStore | null {
    return this.historyCmdMgr?.dataStore ?? null;
  }

  override startRun(sid?: string | null, isRead = false, selectIndex?: number | string | null): void {
    if (NqCommon.isRealView) return;
    const isStart = (sid || this.firstId) === this.hintSid;
    if (isStart && this.checkHasHistory() && (selectIndex == null || selectIndex === -1))
      this.beginWithHint();
    else if (selectIndex != null) this.viewMgr.setListSpringOff();
    super.startRun(sid, isRead, selectIndex);
  }

  override startNode(node: CmdSquecence, isRead?: boolean, selectIndex?: number | string | null): void {
    if (SILENT_CODES.has(node.core?.[0]?.code ?? 0)) this.viewMgr.list.settle();
    super.startNode(node, isRead, selectIndex);
  }

  /** A linked chapter goes on in the same chat, with a title of its own. */
  override refreshDataByChapterId(chapterId: string): void {
    super.refreshDataByChapterId(chapterId);
    this.viewMgr.refreshTitle();
  }

  override update(): void {
    super.update();
    this.historyCmdMgr?.update();
  }

  override dispose(): void {
    if (this.isDispose) return;
    this.historyCmdMgr?.dispose();
    super.dispose();
  }

  // Earlier messages

  checkHasHistory(): boolean {
    return this.historyCmdMgr?.hasHistory ?? false;
  }

  decodeHistory(entries: NodeEntry[]): void {
    DecodeData.decodeChatHistory(entries, this);
  }

  initHistory(): void {
    const values = this._beginning?.knownBefore ?? DataStore.instance.getSaveData();
    this.historyCmdMgr ??= new ChatHistoryMgr(values, this.firstId);
    this.historyCmdMgr.init();
  }

  /** Whether a node of an earlier chapter is kept; a line that only carries side commands says nothing. */
  filterCmd({ core }: CmdSquecence): boolean {
    const main = core?.[0];
    return Boolean(main && KEPT_CODES.has(main.code) && !(main as ShowText).isNullShow);
  }

  /** Links the nodes of earlier chapters from the last one back to the first. */
  makeHistorySqList(entries: NodeEntry[], siblings: LinkBase[], parent?: LinkBase | null): void {
    const history = this.historyCmdMgr!;
    for (const entry of [...entries].reverse()) {
      // What happened beside the messages has happened.
      const node = ScriptMaker.instance.makeSquecence({ ...entry, cmd_list: null }, this);
      if (!this.filterCmd(node)) continue;
      const link = new LinkBase(node.s_id, parent);
      const main = node.core![0];
      if (main.code === ScriptCode.COMPARE_IF) {
        const options: { sequence_list?: NodeEntry[] }[] = main.argv.data ?? [];
        options.forEach((option, at) => {
          link.child[at] = [];
          this.makeHistorySqList(option.sequence_list ?? [], link.child[at], link);
        });
      }
      const after = siblings.at(-1);
      if (after) after.next_s_id = node.s_id;
      siblings.push(link);
      history.addLink(node.s_id, link);
      history.addSeq(node.s_id, node);
    }
  }

  /** Brings the messages before those that are there. */
  async restoreHistory(count = MESSAGES_A_PULL): Promise<void> {
    this.viewMgr.removeHistoryIdentifter();
    if (!this._hasPulled) ReplayViewData.instance.clearHistory();
    this._hasPulled = true;
    const found = await this._bringHistory(count, message =>
      ReplayViewData.instance.addHistory(message.text, message, this.chapterId),
    );
    if (this.isDispose || found === count) return;
    if (found === 0) this.viewMgr.notifyListBack();
    this.viewMgr.setListSpringOff();
  }

  /** Brings the message that the editor looks at, and some before it. */
  async restoreRealViewHistory(): Promise<void> {
    const message = messageOf(this.historyCmdMgr?.lastSeq);
    if (message) this.viewMgr.addHistory(message);
    await this._bringHistory(MESSAGES_IN_PREVIEW);
  }

  setLastHistoryCmd(sid: string): void {
    if (this.historyCmdMgr) this.historyCmdMgr.lastSeq = this.historyCmdMgr.getCmd(sid);
  }

  /** Puts the hint that there are earlier messages above the others. */
  restoreRunOneCmd(): void {
    this.viewMgr.addHistory(this._makeHint());
  }

  /** Older saves don't know what earlier messages go by. */
  restoreDataStore(values?: StoreForm | null): void {
    if (values && !this._beginning?.knownBefore) this.historyDataStore?.restore(values);
  }

  override onRealViewInit(): void {
    if (this.checkHasHistory()) this.restoreRunOneCmd();
  }

  /** Whether the hint is the first thing to be read. */
  get beginsWithHint(): boolean {
    return this.getCmd(this.hintSid ?? '')?.core?.[0].code === ScriptCode.CHAT_HISTORY;
  }

  /** The hint takes the place of the empty line with which a chapter begins. */
  beginWithHint(): void {
    const first = this.getCmd(this.firstId);
    if (!first || !this.viewMgr.isEmpty) return;
    first.core = [this._makeHint()];
    first.clearCmdArr();
  }

  private _makeHint(): ShowTextMiddle {
    const hint = new ShowTextMiddle(
      { code: ScriptCode.CHAT_HISTORY, argv: { text: ChatCore.historyText } },
      this,
    );
    hint.sid = this.firstId;
    return hint;
  }

  /** Answers how many nodes there were. */
  private async _bringHistory(count: number, brought?: (message: Message) => void): Promise<number> {
    for (let found = 0; found < count; found++) {
      const node = await this.historyCmdMgr?.getNextCmd();
      if (this.isDispose || !node) return found;
      this.historyCmdMgr!.lastSeq = node;
      const message = messageOf(node);
      if (!message) continue;
      try {
        this.viewMgr.addHistory(message);
        brought?.(message);
      } catch (error) {
        console.warn(`the earlier message ${node.s_id} can't be shown: ${error}`);
      }
    }
    return count;
  }
}

/** The chapter with which a chat began: it goes on in linked child chapters. */
function beginningOf(place: PathPlace): PathPlace {
  const { parent, plot } = place;
  return parent && plot?.isIndependent && isChat(parent) ? beginningOf(parent) : place;
}

function isChat(place?: PathPlace | null): boolean {
  const info = place && upper.chapterInfoList?.getChapterInfo(place.chapterId);
  return info?.expressionId === CoreType.CHATCORE;
}

function messageOf(node?: CmdSquecence | null): Message | null {
  const main = node?.core?.[0];
  return main && main.code !== ScriptCode.COMPARE_IF ? (main as Message) : null;
}
