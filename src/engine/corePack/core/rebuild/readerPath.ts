import type { RenderRecord } from '../../../decodeChapterData/exeCmdCore/RenderRecord';
import type { Scenery } from '../../../decodeChapterData/exeCmdCore/Scenery';
import type { VariableSnapshot } from '../../../decodeChapterData/GloablData';
import type { KeptStates } from '../../../utils/PastStates';
import type { CommandArguments, CommandRecord } from '../../createScript/chapterScript';
import type { StoreForm } from '../../data/BaseDataStore';
import type { SavedMusic } from '../../SaveLoad/SaveRecord';

/** A choice that the reader made. */
export interface WayChoice {
  sid: string;
  selectIndex: number | string;
  diffType?: string;
  /** At a loop that is in a later round: the screen with which this round began. */
  round?: RoundScreen;
}

/** One time that a node was told, for nodes whose texts show values of the story. */
export interface Telling {
  sid: string;
  /** What the texts showed, by the names under which they ask for it. */
  values: Record<string, string | number>;
  /** How many of the chapter's choices came before it. */
  choicesBefore: number;
}

/** How a picture command was carried out that leaves something to story values or to chance. */
export interface Drawing {
  sid: string;
  /** Its place among the side commands of the node. */
  at: number;
  argv: CommandArguments;
  /** How many of the chapter's choices came before it. */
  choicesBefore: number;
}

/** What a round of a loop leaves on the screen for the next one. */
export interface RoundScreen extends Scenery, Pick<RenderRecord, 'imgCmds' | 'renderData'> {
  /** The roles that leave with the next node. */
  roleExits: CommandRecord[];
  /** Linked child chapters of earlier rounds: what they told may still be on the screen. */
  linked?: string[];
  /** The tellings of earlier rounds that are still on the screen. */
  told?: Telling[];
}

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
  /** The last node of an article that was left: the page is there as a whole when the reader comes back. */
  stoodAt?: string;
  /** The jumps of that article that are still to be tried. */
  jumps?: HeldJump[];
  /** How far it was scrolled, as a fraction of the screen's height. */
  scrolled?: number;
  /** The parent is a picture book: its choices, which can be made anew when the reader comes back. */
  pastChoices?: KeptStates<PastChoice>;
  /** The music with which the reader left the parent; null in silence. */
  music?: SavedMusic | null;
  /** How many of the parent's choices came before it. */
  choicesBefore?: number;
  /** The reader has come back to the parent. Absent in older saves. */
  isOver?: boolean;
  /** The child chapters that were entered from this one. */
  childPlot?: ChildPlot[];
  told?: Telling[];
  drawn?: Drawing[];
  knownBefore?: StoreForm;
}

/** One chapter of the reader's path. */
export interface WayChapter {
  chapterId: string;
  value: WayChoice[];
  childPlot?: ChildPlot[];
  told?: Telling[];
  drawn?: Drawing[];
  /** What the story knew when this chat began, where the earlier messages above it go by that. */
  knownBefore?: StoreForm;
}

/** The reader's path; an empty slot stands for a chapter that isn't recorded yet. */
export type CorePath = (WayChapter | null | undefined)[];

/** A jump that waits until the reader leaves the article, as a save keeps it. */
export interface HeldJump {
  sid: string;
  code: number;
  /** The story as it was at this place; absent where nothing has changed since the jump before. */
  values?: StoreForm;
}

/** The story as it was when the reader chose on a page. What older saves don't know of it is missing. */
export interface PastChoice {
  sid: string;
  /** The way that had led there, and the chapter at its end. */
  path?: { way: CorePath; chapterId: string };
  values?: VariableSnapshot | null;
  /** The picture's address, where no path leads to it. */
  background?: string | null;
}

/** An open loop as a save keeps it. */
export interface SavedLoop {
  sid: string;
  /** Rounds that a counted loop may still start after the current one. */
  loopTime: number;
}
