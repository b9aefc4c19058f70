import { Dictionary } from '../../lib/Dictionary';
import type { CorePath, HeldJump, PastChoice, SavedLoop } from '../corePack/core/rebuild/readerPath';
import type { ChapterDetail } from '../corePack/createScript/chapterScript';
import type { BacklogItem } from '../corePack/data/ReplayViewData';
import { copyOf } from '../corePack/data/storyValues';
import type { SavedMusic } from '../corePack/SaveLoad/SaveRecord';
import { NqCommon } from '../sal/NqCommon';
import { upper } from '../upper';
import { findLast } from '../utils/lists';
import type { KeptStates } from '../utils/PastStates';
import { AnalysisChapterLink } from './AnalysisChapterLink';
import { isChildChapter } from './childChapters';
import { decoderRegistry } from './decoderRegistry';
import type { ADecodeViewBase } from './exeCmdCore/ADecodeViewBase';
import { PathPlace } from './PathPlace';

const MUSIC = 0;
/** How many lines are kept for choices that can be made anew further up on a page. */
const MOST_LET_GO = 200;

/** The story's variables as they are saved, with what else a story needs that goes on from there. */
export type VariableSnapshot = object & {
  /** The state of the button that opens a system scene. */
  isShowSceneBtn?: boolean;
  /** The endings that are about to come by themselves, if their conditions hold. */
  openEndings?: string[];
  /** The story holds the value bar on show. */
  isBarHeld?: boolean;
  /** The loops around the node; those of the current core unless they are given. */
  whileStack?: SavedLoop[];
  /** The last line of the backlog, by its number. */
  told?: number;
  /** The lines up to a choice that the backlog doesn't hold any more. */
  letGo?: BacklogItem[];
  /** The music; null in silence. */
  bgm?: SavedMusic | null;
  /** The article in which the reader chose, or behind which chapters were offered. */
  page?: ReadPage;
  /** The choices further up on the page of a picture book, at a choice itself. Elsewhere it's enough how many there were. */
  pastChoices?: KeptStates<PastChoice>;
  choicesMade?: number;
};

/** An article as far as it has been told: its last node, and the jumps that are still to be tried. */
export interface ReadPage {
  stoodAt: string;
  jumps: HeldJump[];
}

export interface SnapshotEntry {
  sid: string;
  value: VariableSnapshot;
  /** Taken at a choice; absent on the others. */
  isDiff?: boolean;
}

/** One group of snapshots for each chapter of the path; a child chapter's stand with its parent's. */
export type SnapshotList = SnapshotEntry[][];

type DetailCallback = (detail?: ChapterDetail | null) => void;

/**
 * Remembers how the reader got to the current node: the path through the chapters, the latest snapshots of the
 * story's variables, and the chapter scripts that are at hand. Saves take their copies here.
 */
export class GloablData {
  private static _instance?: GloablData;

  /** The reader's path; null until the first decoder or save brings one. */
  _wayKey: CorePath | null = null;
  _allDataStore: SnapshotList = [];
  /** The node from which the current chapter's decoding was last restarted. */
  oldStartId: string | null = null;
  readonly chapterDetailDic = new Dictionary<ChapterDetail>();
  readonly analysisChapterLink = new AnalysisChapterLink();

  static get instance(): GloablData {
    GloablData._instance ??= new GloablData();
    return GloablData._instance;
  }

  /** The next work has scripts of its own under the same ids. */
  dispose(): void {
    if (GloablData._instance === this) GloablData._instance = undefined;
  }

  // Chapters and their decoders

  /** A decoder with links of its own; none for an unknown mode. */
  createAnalySisActuator(detail: ChapterDetail): ADecodeViewBase | null {
    const decoder = this.createDecodeViewBase(detail);
    decoder?.initChapterDetil(this.analysisChapterLink.analysis(detail));
    return decoder;
  }

  getAnalySisActuatorById(chapterId: string): ADecodeViewBase | null {
    const detail = this.getChapterDetialByChapterId(chapterId);
    return detail ? this.createAnalySisActuator(detail) : null;
  }

  createDecodeViewBase(detail: ChapterDetail): ADecodeViewBase | null {
    const Decoder = decoderRegistry.get(Number(detail.chapter_expression?.s_id));
    return Decoder ? new Decoder(detail.chapter_id) : null;
  }

  // Snapshots of the variables

  /** The list itself is kept, not a copy. */
  restoreAllDataStore(list: SnapshotList | string): void {
    this._allDataStore = typeof list === 'string' ? JSON.parse(list) : list;
  }

  /** A copy of the list that also holds this node's snapshot. */
  cloneCurAllDataStore(sid: string, value: VariableSnapshot): SnapshotList {
    const copy = copyOf(this._allDataStore);
    this.pushDataStoreById(sid, value, copy);
    return copy;
  }

  pushDataStoreById(sid: string, value: VariableSnapshot, list?: SnapshotList | null, isDiff = false): void {
    const target = list ?? this._allDataStore;
    if (target.length === 0) target.push([]);
    target[target.length - 1] ??= [];
    const group = target[target.length - 1];
    this.complete(value, sid);
    if (isDiff) {
      value.pastChoices = upper.coreMgr?.core?.pastChoices;
      if (this._hasOlderChoices) value.letGo = upper.replayViewData.letGo.slice(-MOST_LET_GO);
    }
    // A choice may be on offer once more: how it was made the last time stays known until it's made.
    const isSameTime = ({ isDiff: isMade, value: { told } }: SnapshotEntry) =>
      isDiff || !isMade || told === undefined || told === value.told;
    let entry = findLast(group, each => each.sid === sid && isSameTime(each));
    if (entry) {
      // Unless a choice is made anew, what it led back to stays.
      const { page, pastChoices, letGo } = entry.value;
      entry.value = isDiff ? value : { ...value, page, pastChoices, letGo };
    } else {
      entry = { sid, value };
      group.push(entry);
    }
    if (isDiff) entry.isDiff = true;
    this.easyDataStore();
  }

  /** Adds what else a story needs that goes on from a node. */
  complete(value: VariableSnapshot, sid: string): VariableSnapshot {
    value.isShowSceneBtn = NqCommon.isShowSceneButton;
    value.isBarHeld = upper.dataProgressMgr?.isHeld;
    value.openEndings = upper.coreMgr?.autoEndings.open;
    // A loop that has just been entered is entered again.
    value.whileStack ??= upper.coreMgr?.core?.saveWhileStack().filter(loop => loop.sid !== sid);
    value.told = upper.replayViewData.told;
    value.choicesMade = upper.coreMgr?.core?.pastChoices?.length;
    value.bgm = copyOf(upper.audioMgr.getAudioSrc(MUSIC) ?? null);
    return value;
  }

  /** Keeps the newest snapshot of a choice and the newest other one; the groups after the first kept one stay. */
  easyDataStore(): void {
    const seen = new Set<boolean>();
    const isNewest = ({ isDiff = false }: SnapshotEntry) => !seen.has(isDiff) && seen.add(isDiff);
    const groups = this._allDataStore;
    for (let at = groups.length - 1; at >= 0; at--) {
      groups[at] = (groups[at] ?? []).reverse().filter(isNewest).reverse();
    }
    const first = groups.findIndex(group => group.length > 0);
    if (first > 0) groups.splice(0, first);
  }

  /** A copy of the node's snapshot, when the chapter being read has one. */
  getDataStoreBySid(sid: string): VariableSnapshot | null {
    const entry = findLast(this._allDataStore.at(-1) ?? [], each => each.sid === sid);
    return entry ? copyOf(entry.value) : null;
  }

  /** The snapshot of the last choice that the reader has made. */
  get lastChoice(): VariableSnapshot | undefined {
    return findLast(this._allDataStore.flat(), ({ isDiff }) => isDiff)?.value;
  }

  /** Whether the reader may go back to a choice in a chapter of the path, counted from its end: -1 is the last one. */
  hasChoiceAt(place: number): boolean {
    return this._allDataStore.at(place)?.some(({ isDiff }) => isDiff) ?? false;
  }

  /** Whether choices before the last one can be made anew: on this page, or on one to which the reader comes back. */
  private get _hasOlderChoices(): boolean {
    const core = upper.coreMgr?.core;
    const place = core && PathPlace.of(this._wayKey, core.chapterId);
    const pages = [core, place?.plot, ...(place?.ancestors ?? []).map(({ plot }) => plot)];
    return pages.some(page => page?.pastChoices?.length);
  }

  // Chapter scripts at hand

  /** Hands on one script, loaded first when it isn't at hand; nothing when it can't be had. */
  addChapterDetialByChapterId(chapterId: string | null | undefined, callback: DetailCallback): void {
    const known = this.getChapterDetialByChapterId(chapterId);
    if (known || !chapterId) {
      callback(known);
      return;
    }
    const arrive = (detail?: ChapterDetail | null) => {
      if (detail) this._keep(chapterId, detail);
      callback(detail);
    };
    upper.scriptDataMgr.getChapterDataById(chapterId).then(arrive, () => arrive());
  }

  /** Loads one chapter, or several; for several the callback comes once, without a script. */
  addChapterDetial(chapterIds: string | string[], callback: DetailCallback): void {
    if (!Array.isArray(chapterIds)) {
      this.addChapterDetialByChapterId(chapterIds, callback);
      return;
    }
    let missing = chapterIds.length;
    if (missing === 0) callback();
    for (const chapterId of chapterIds) {
      this.addChapterDetialByChapterId(chapterId, () => {
        if (--missing === 0) callback();
      });
    }
  }

  addDetailForDic(detail?: ChapterDetail | null): void {
    if (!detail?.chapter_id || this.getChapterDetialByChapterId(detail.chapter_id)) return;
    this._keep(detail.chapter_id, detail);
  }

  /** What a script doesn't say of its chapter, the chapter list does. */
  private _keep(chapterId: string, detail: ChapterDetail): void {
    const listed = upper.chapterInfoList?.getChapterInfo(chapterId);
    if (listed) {
      detail.chapter_type ??= listed.chapterType;
      detail.chapter_expression ??= listed.expression;
    }
    this.chapterDetailDic.insert(chapterId, detail);
  }

  getChapterDetialByChapterId(chapterId?: string | null): ChapterDetail | null {
    return this.chapterDetailDic.getValue(chapterId) ?? null;
  }

  /** Child chapters stay: decoders enter them in the middle of a walk. */
  clearOtherDetail(): void {
    for (const chapterId of [...this.chapterDetailDic.keys]) {
      if (!isChildChapter(chapterId)) this.chapterDetailDic.remove(chapterId);
    }
  }

  rebackTitle(): void {
    this._allDataStore = [];
    this._wayKey = [];
    this.oldStartId = null;
    this.clearOtherDetail();
  }
}
