import type { ChapterDetail, ChapterExpression } from '../../src/engine/corePack/createScript/chapterScript';
import type { ChapterRecord, EndSetting } from '../../src/engine/corePack/file/ChapterInfoDetail';
import { noteLine } from './authorsLine';
import type { KnownChapter } from './Edition';
import type { Conditions } from './flow';
import { keepIds, lastPlaceIn } from './lineIds';
import type { Picture, Sound } from './Material';
import { needText } from './needText';
import { type Part, plainSigns, toNodes } from './script';

export const MODES = { chat: 1, scene: 2, bust: 3, pictureBook: 4, phone: 5, article: 6 } as const;
/** Sides by their numbers in the mode's lines: of who stands left, in the centre, right, and of the main character. */
const SIDES: Partial<Record<Mode, readonly number[]>> = {
  chat: [0, 0, 0, 1],
  bust: [0, 0, 1, 1],
  phone: [1, 1, 1, 0],
};
const TYPES = { start: 0, normal: 1, ending: 2, child: 3 } as const;
/** What the pages after an ending call it. */
const ENDING_KINDS = { normal: 0, good: 1, bad: 2, role: 3, death: 4 } as const;

export type Mode = keyof typeof MODES;
export type ChapterType = keyof typeof TYPES;
export type EndingKind = keyof typeof ENDING_KINDS;

export interface ChapterSettings {
  /**
   * How the chapter is shown; as a half-body scene unless told otherwise. An `article` is there as a whole, and readers
   * leave it by the arrow above it, also where the story goes on: somebody has to tell them.
   */
  mode?: Mode;
  background?: Picture;
  music?: Sound;
  /** Busts: the background doesn't slide along when somebody on the other side speaks. */
  hasStillBackground?: boolean;
  /** Scenes and busts: speakers are there at once, and gone at once. */
  hasStillSpeakers?: boolean;
  /** What else the mode offers, in the words of `looks.ts`: `chat('Neighbours')` is what stands above the messages. */
  look?: Omit<ChapterExpression, 's_id'>;
  /**
   * Chats: what can be pulled down from above the first message; of whole chapters, what was said in them. What stands under
   * an option isn't kept: tell it behind the choice, with `when(...)`.
   */
  earlier?: readonly (Part | Chapter)[];
}

export interface EndingSettings extends ChapterSettings {
  /** What the pages after it call it; a normal one unless told otherwise. */
  kind?: EndingKind;
  /** Only then do jumps lead here. */
  needs?: Conditions;
  /** Entered as soon as this holds, wherever the reader is. */
  comesWhen?: Conditions;
  /** Stands on the card with which apps share the ending, and nowhere else. */
  synopsis?: string;
}

/** Node ids are 16 hexadecimal digits: four for the chapter, the rest for the place in it. */
const CHAPTER_DIGITS = 4;
const PLACE_DIGITS = 12;

const hex = (value: number, digits: number) => value.toString(16).padStart(digits, '0');

/** A chapter, in the order in which it's told. */
export class Chapter {
  /** Readers' saves know it by this. */
  id: string;
  /** What it tells. */
  readonly parts: Part[] = [];
  /** The same chapter in the last edition. */
  private _former?: KnownChapter;

  constructor(
    number: number,
    readonly name: string,
    readonly type: ChapterType,
    readonly settings: EndingSettings,
  ) {
    this.id = String(number);
    needText(name);
    noteLine(this);
  }

  get isEnding(): boolean {
    return this.type === 'ending';
  }

  /**
   * Chapters can name each other in jumps, so they are made first and told afterwards. A text is narration; a change, a
   * picture or a sound belongs to the line that follows it. A second `tells` goes on where the first one ends.
   */
  tells(...parts: Part[]): this {
    if (this.parts.length === 0) noteLine(this.parts);
    this.parts.push(...parts);
    return this;
  }

  /** Goes on from its last edition: who has read that finds his place again. */
  follow(former: KnownChapter): void {
    this.id = former.id;
    this._former = former;
  }

  /** The chapter's own file. */
  get script(): ChapterDetail {
    const chapter = hex(Number(this.id), CHAPTER_DIGITS);
    let place = lastPlaceIn(this._former?.nodes ?? []);
    const nextId = () => chapter + hex(++place, PLACE_DIGITS);
    const spelling = { nextId, sides: SIDES[this.settings.mode ?? 'scene'] };
    const earlier = this.settings.earlier?.flatMap(part =>
      part instanceof Chapter ? part.script.cmd_sequence_list : toNodes([part], spelling),
    );
    const nodes = toNodes(this.parts, spelling);
    if (this._former) keepIds(nodes, this._former.nodes);
    return {
      chapter_id: this.id,
      data_ver: 1,
      chapter_type: TYPES[this.type],
      chapter_expression: this._expression,
      chapter_bg_image: this.settings.background?.key,
      cmd_sequence_list: nodes,
      cmd_sequence_list_history: earlier,
    };
  }

  /** What the work's chapter list says of it. */
  get record(): ChapterRecord {
    const { background, music, hasStillBackground, hasStillSpeakers } = this.settings;
    return {
      chapter_id: this.id,
      chapter_name: plainSigns(this.name),
      chapter_type: TYPES[this.type],
      chapter_expression: this._expression,
      chapter_bg_image: background?.key,
      chapter_bg_music: music?.key,
      show_bg_move: hasStillBackground ? 0 : undefined,
      show_animation: hasStillSpeakers ? 0 : undefined,
      end_setting: this.isEnding ? this._ending : undefined,
      pc_desktop_data: { story_id: Number(this.id) },
    };
  }

  private get _expression(): ChapterExpression {
    return { s_id: MODES[this.settings.mode ?? 'scene'], ...this.settings.look };
  }

  private get _ending(): EndSetting {
    const { kind = 'normal', needs, comesWhen, synopsis = '' } = this.settings;
    const offered = needs && { end_is_use_condition: 1, end_condition_list: [needs].flat() };
    const automatic = comesWhen && { end_auto: 1, end_cmd_list: [comesWhen].flat() };
    return { end_type: ENDING_KINDS[kind], end_proiles: synopsis, ...offered, ...automatic };
  }
}
