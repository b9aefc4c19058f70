import type { SnapshotList } from '../../decodeChapterData/GloablData';
import type { KeptStates } from '../../utils/PastStates';
import type { ChildChapterSaveLoad } from '../core/childChapter/ChildChapterSaveLoad';
import type { HeldJump, PastChoice, SavedLoop } from '../core/rebuild/readerPath';
import type { CommandRecord } from '../createScript/chapterScript';
import type { StoreForm } from '../data/BaseDataStore';
import type { BacklogItem } from '../data/ReplayViewData';

type ChildRecord = NonNullable<Parameters<ChildChapterSaveLoad['restore']>[0]>;

/** The music as a save keeps it: by its resource key when it has one, else by its address. */
export interface SavedMusic {
  resId?: string;
  src: string;
  /** 0 to 1. */
  volume: number;
  loop: boolean;
}

/** What the lists of saves show. */
export interface SaveLabel {
  currentSrc: string;
  /** The chapter's name. */
  title: string;
  /** Speaker and text of the last line. */
  name: string;
  word: string;
  /** Milliseconds since 1970, as a text. */
  time: string;
  /** A picture of the screen; automatic saves have none. */
  src: string | null;
}

/** The value bar in a save. */
export interface SavedBar {
  status?: unknown;
  isEventIn?: unknown;
  _currentValue?: number | string | null;
}

/**
 * Where the reader is and what he has changed: the one form of all saves. A record shares nothing with the running
 * story, and is written as JSON.
 */
export interface SaveRecord {
  chapterId: string;
  /** The variables at this node, and at the last ones that readers can go back to. */
  allDataStore: SnapshotList;
  /** The node. */
  curSid: string;
  /** 0 start, 1 normal, 2 ending, 3 child. */
  chapterType: number;
  /** The option that is chosen at the node; -1 for none. */
  selectIndex: number;
  bgm: SavedMusic | null;
  /** The reader's path, as JSON. */
  way: string;
  /** Where the decoding of the chapter began, when not at its start. */
  oldStartId?: string | null;
  viewData: SaveLabel;
  playBackArr: BacklogItem[];
  /** Where the side stories return to, the first one in the main story; null outside of them. */
  childData?: SaveRecord[] | null;
  /** The terms that the reader has met. */
  lockedTerm: number[];
  /** 1: the screen is rebuilt from the path. Older saves have no version. */
  version: number;
  isForceSave: boolean;
  /** 1 while the button is shown that opens a system scene. */
  showSceneBtn: number;
  /** The system package's own; handed back as it is. */
  cultivateStaticData?: unknown;
  /** Milliseconds since 1970. */
  time: number;
  whileStack: SavedLoop[];
  imgEventArr: CommandRecord[];
  /** At a call of a system scene: 1 when it has ended, 0 when it's still to be opened. */
  sceneAfter?: number;
  /** The line has been read: the chapters that it offers to choose from are next. */
  isLineRead?: boolean;
  /** An article that stands there as a whole: it only has to be left. */
  isWhole?: boolean;
  /** The jumps that an article has met, with the values of their places. */
  jumps?: HeldJump[];
  /** How far an article was scrolled, as a fraction of the screen's height. */
  scrolled?: number;
  /** The choices on the page of a picture book, which can be made anew. */
  pastChoices?: KeptStates<PastChoice>;
  /**
   * Made while the node's side commands still ran, such as a change of the background: so many of them, counted from the
   * last one, had not begun, nor had the main command.
   */
  waitingSide?: number;
  /** In a child chapter that an older save led into: the save of its parent. */
  parentChapter?: ChildRecord['parentChapter'];
  /** The open system scenes. */
  caltivate?: unknown[];
  /** What the reader has ordered and the values here don't have. The system package's own. */
  orders?: unknown[];
  /** The value bar, in works that have one. */
  progressView?: SavedBar | null;
  /** The role whose side story was opened here. */
  selectRoleId?: string | number;
}

/** A save as it comes back: of any form, and from other builders too. */
export interface StoredRecord extends Partial<Omit<SaveRecord, 'allDataStore' | 'showSceneBtn'>> {
  chapterId: string;
  curSid: string;
  /** A list or its JSON. */
  allDataStore?: SnapshotList | string;
  showSceneBtn?: number | boolean;
  /** Older saves: the code of the command that ran. */
  cmdCode?: number;
  /** Older saves: the variables. */
  dataStore?: StoreForm;
  /** On the way back from a child chapter: the music that the parent's screen may change. */
  musicBefore?: SavedMusic | null;
  /** The choices that the reader can go back to. */
  endingRestoreData?: SaveRecord[];
  /** Made by the restore. With `isLastCmd` the variables are those of the node itself: nothing sets them again. */
  $config?: { isLastCmd: boolean };
}
