import type { Dictionary } from '../../../lib/Dictionary';
import type { RenderRecord } from '../../decodeChapterData/exeCmdCore/RenderRecord';
import type { LDisplayObject } from '../../root/LDisplayObject';
import type { LSprite } from '../../root/LSprite';
import type { ChapterDetail, ChapterExpression, CommandRecord } from '../createScript/chapterScript';
import type { BaseCore } from './BaseCore';
import type { BaseEvent } from './cmdEvent/BaseEvent';
import type { Operation } from './cmdEvent/operations';
import type { SwitchChapter } from './cmdEvent/SwitchChapter';

/** What a core draws into. */
export type CoreCanvas = LSprite;

/** A choice that the reader made. */
export interface WayChoice {
  sid: string;
  selectIndex: number | string;
  diffType?: string;
  /** At a loop that is in a later round: the screen with which this round began. */
  round?: RoundScreen;
}

/** What a round of a loop leaves on the screen for the next one. */
export type RoundScreen = Pick<RenderRecord, 'bg' | 'fg' | 'bgm' | 'imgCmds' | 'renderData'> & {
  /** The roles that leave with the next node. */
  roleExits: CommandRecord[];
};

/** A child chapter that was entered from a node of its parent chapter. */
export interface ChildPlot {
  way: WayChoice[] | null;
  /** The parent's node that held the jump. */
  parentCurSid: string;
  /** 1: the child goes on from the parent's screen. */
  isIndependent?: number;
  chapterId: string;
  /** The parent's open loops when the reader left it. */
  whileStack?: SavedLoop[];
}

/** One chapter of the reader's path. */
export interface WayChapter {
  chapterId: string;
  value: WayChoice[];
  childPlot?: ChildPlot[];
}

/** The reader's path; an empty slot stands for a chapter that isn't recorded yet. */
export type CorePath = (WayChapter | null | undefined)[];

/** An open loop as a save keeps it. */
export interface SavedLoop {
  sid: string;
  /** Rounds that a counted loop may still start after the current one. */
  loopTime: number;
}

/** Follows the reader through a chapter without a view, and knows the screen at every node. */
export interface PathTracker {
  /** The tracker of the chapter from which this child chapter was entered. */
  parentPlotDecodeViewBase?: PathTracker | null;
  start(sid?: string | null): void;
  reStart(sid: string): void;
  restoreWay(way: CorePath): void;
  restoreByWay(): void;
  getWay(): string;
  /** Whether the next `next` writes the choice into the path: 1 or 0. */
  changeStatus(status: number): void;
  next(sid: string, selectIndex: number, diffType?: string): void;
  /** Another round of a loop begins after the node `lastSid`. */
  beginRound(loopSid: string, lastSid: string): void;
  /** A loop ends after a round. Breaks aren't told: the path knows them. */
  leaveLoop(loopSid: string): void;
  /** Writes a choice into the path; "jumpChapter" with the jump's node ends the chapter there. */
  setWay(sid: string, selectIndex: number | string, diffType?: string): void;
  /** Writes the child chapter that a jump leads to into the path. */
  saveChildChapterData(jump: SwitchChapter): void;
  getChildDecodeViewBase(jumpSid: string): PathTracker | null | undefined;
  getParentDecodeViewBase(): PathTracker | null | undefined;
  restore(sid: string, way?: CorePath | null): RenderRecord | null | undefined;
}

export interface ChapterInfo {
  chapterType: number;
  expression: ChapterExpression;
  /** The presentation mode. */
  expressionId: number;
  chapter_name?: string;
  endSetting?: { end_type?: number | string; end_is_use_condition?: number } | null;
  /** Under which the chapter is offered. */
  conditions?: Operation[];
}

/** What the interpreter needs of the layers above it; see `upper`. */
export interface CoreServices {
  coreMgr?: {
    nextCoreId: number;
    coreDir: Dictionary<BaseCore>;
    startCmdSid?: string | null;
    /** The automatic ending that is entered at the node's end. */
    waitJumpChpaterId?: string | false | null;
    /** True when no automatic ending is being checked. */
    checkAutoFinish(): boolean;
  };
  coreMgrFun?: {
    /** Builds the story's state anew after a login. */
    refreshRestoreCmd(): void;
    getStatus(): string;
    getCurrentCore(): BaseCore | null | undefined;
    getGameView(): CoreCanvas;
    setCurrentCore(core: BaseCore, delayedDispose?: boolean): void;
    getCoreWay(coreId: number): string | undefined;
    /** Holds the story until the object that it answers is given back. */
    parseGameView(): unknown;
    resumeGameView(pause: unknown): void;
    closeAutoReadTips(): void;
    errorRestoreCmd(): void;
    errorRestoreChapter(): void;
    loadCultivateData(done: () => void): void;
    setSceneButtonVisible(shown: boolean): void;
    addCustomViewChild(view: LDisplayObject): void;
    /** Takes away what waits for a gesture. */
    restoreClearView(): void;
    /** Saves beside the reader's own saves. */
    intervalSave(): void;
    /** Reports an ending that the reader has reached. */
    uploadEnd(chapterId: string, endType?: number | string): void;
  };
  chapterInfoList?: {
    /** The chapter that is shown. */
    readonly curChapterId: string;
    /** The chapter that authors know by this number. */
    getChapterIdByNumId(storyId: number | string): string | null | undefined;
    getChapterInfo(chapterId?: string | null): ChapterInfo | null | undefined;
    /** The commands that show a chapter's picture and start its music. */
    getChapterEventById(chapterId: string, core: BaseCore): BaseEvent[];
  };
  loadWorkFile?: {
    readStartSwitches(): void;
    getClientModuleStartSid?(): string | null | undefined;
    getClientModuleFirstChapterId?(): string | null | undefined;
  };
  preloadAssets?: { start(sid?: string, core?: BaseCore): unknown; next(sid: string): void };
  skipReadData?: {
    uploadData(): void;
    getBackSid(): void;
    clearAllRole(): void;
    cheakSid(sid: string): void;
    initData(sids: string[], chapterId: string, core: BaseCore): void;
  };
  gloablData?: {
    _wayKey: CorePath | null;
    _allDataStore: unknown[];
    pushDataStoreById(sid: string, dataStore: unknown, list?: unknown[] | null, isDiff?: boolean): void;
    /** Forgets the scripts of all chapters but the child chapters. */
    clearOtherDetail(): void;
    addChapterDetial(chapterId: string | string[], done: () => void): void;
    getChapterDetialByChapterId(chapterId: string): ChapterDetail | null | undefined;
    createAnalySisActuator(detail: ChapterDetail, coreId: number): PathTracker | null;
    getAnalySisActuatorById(chapterId: string, coreId: number): PathTracker | null;
  };
  saveLoad?: {
    autoSave(core: BaseCore): void;
    // biome-ignore lint/suspicious/noExplicitAny: the record's type stands beside the save service
    restoreToData(record: any, canvas: CoreCanvas): Promise<BaseCore>;
    getScreenShot(id: number, width: number, height: number): Promise<string>;
  };
  roleStoreRestoreData?: {
    endStory(chapterId: string): boolean;
    /** Notes a chapter jump while a side story runs. */
    addSubStory(): void;
  };
  dataStore?: { save(): unknown };
  replayViewData?: {
    readonly replayList: unknown[];
    /** Speaker and text of the last line. */
    readonly lastNameWord: { name: string; word: string };
  };
  dataProgressMgr?: {
    save(): unknown;
    /** Whether the work uses the bar. */
    readonly isOpenPlay: boolean;
    fadeIn(isEvent: boolean, shown: () => void): void;
    fadeOut(hidden: () => void, isEvent: boolean): void;
  };
  termModel?: { readonly lockedTermArr: number[] };
  audioMgr?: {
    stop(channel: number): void;
    play(
      channel: number,
      src: string,
      volume: number,
      loop?: boolean,
      restart?: boolean,
      fadeIn?: number,
      started?: (() => void) | null,
      ended?: (() => void) | null,
    ): void;
    /** Fades one channel to silence and stops it; times in milliseconds. */
    fadeStop(channel: number, time: number): void;
    /** Fades the music away. */
    fadeout(time: number): void;
  };
  shakeTool?: { readonly isWait: boolean; init(): void; stop(): void };
  emotionFactory?: { readonly instance: { dispose(): void } };
  imageLayer?: new () => { dispose(): void };
  rolesCardView?: {
    initJSON(): PromiseLike<unknown>;
    showCard(card: { rolesCardType: number; roleInfo: unknown }, done: () => void): void;
  };
  /** Rebuilds the screen of any node. */
  renderDataMgr?: {
    /** Beside the screen itself, the nodes that make it up. */
    getBackData(chapterId: string, sid: string): PromiseLike<{ sidArr?: string[] } | null | undefined>;
  };
  videoMgr?: {
    readonly isActive: boolean;
    getCurNodeSid(): string | number | null | undefined;
    getStartSid(): string;
    getEndSid(): string;
    getSeleceIndex(branch: { sid: string | number; canChoose: number[] }): number;
    recordStart(done: () => void): void;
    recordEnd(done: () => void, isFinish?: boolean): void;
    restoreData(): void;
  };
  topLeftLayerTip?: { setRebackView(hidden: boolean): void };
  endView?: new (chapterId: string, screenShot: string) => LDisplayObject;
}
