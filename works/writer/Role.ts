import { ScriptCode } from '../../codec/ScriptCode';
import type { CommandArguments } from '../../src/engine/corePack/createScript/chapterScript';
import type { RoleEntry, RoleStory } from '../../src/engine/corePack/file/RoleList';
import type { Chapter } from './Chapter';
import { command } from './commands';
import type { Conditions } from './flow';
import type { Picture } from './Material';
import { needText } from './needText';
import { type Moment, plainSigns } from './script';

/** Where a speaker stands; the main character has a box of his own. */
const PLACES = { left: 0, centre: 1, right: 2, main: 3 } as const;

/** How high the speech box of a line stands. */
const HEIGHTS = { usual: 0, high: 1, low: 2 } as const;

/** What leaves with the main character; 3 would empty the whole stage. */
const MAIN_BOX = 4;

export type StagePlace = keyof typeof PLACES;

export interface RoleSettings {
  stands?: StagePlace;
  picture?: Picture;
  description?: string;
}

export interface StorySettings {
  /** Where the reader can go from the role's page; at its end he comes back. */
  chapter?: Chapter;
  /** Until then readers see no more than the role's outline. */
  opensWhen?: Conditions;
}

export interface LineSettings {
  stands?: StagePlace;
  /** The number of the picture among the role's moods. */
  mood?: number;
  /** A picture that belongs to the line, such as an emotion bubble. */
  bubble?: Picture;
  /** The style of the speech box; 1 is for thoughts. */
  box?: number;
  /** Where the speech box of a scene or a bust stands; `low` is just above the row of buttons. */
  height?: keyof typeof HEIGHTS;
  /** Scenes and busts: the speaker is a black outline, as long as nobody knows him. */
  isSilhouette?: boolean;
  /** A picture that is sent with a message. */
  picture?: Picture;
}

/** Somebody who speaks. */
export class Role {
  /** Players look for stories only where the first role has a record, be it an empty one. */
  private _story: RoleStory = {};
  private _storyChapter?: Chapter;

  constructor(
    readonly id: string,
    readonly name: string,
    readonly settings: RoleSettings = {},
  ) {
    for (const text of [name, settings.description ?? '']) needText(text);
  }

  /**
   * A line of his. In all texts marks say how they're shown: `#b[on]bold#b[off]`, `#i[on]slanted#i[off]`,
   * `#c[200,60,60]coloured#c[]` and `#s[xl]large#s[]`. `#=` waits for a tap in the middle of a line, and one that ends
   * with `#>` goes on by itself.
   */
  says(text: string, settings: LineSettings = {}): Moment {
    const { stands = this._stands, mood = 0, bubble, box = 0, picture } = settings;
    const { height = 'usual', isSilhouette } = settings;
    const argv: CommandArguments = {
      role_id: this.id,
      text: needText(text),
      status: PLACES[stands],
      image_id: this.settings.picture?.key,
      mood_id: mood,
      talk_pos: HEIGHTS[height],
      talk_back_index: box,
      bubble_exp_res_id: bubble?.key,
      bubble_exp_index: 0,
      pic_express_id: picture?.key,
      pc_desktop_data: isSilhouette ? { use_sketch: 1 } : undefined,
    };
    return { cmd_event: command(ScriptCode.SHOW_TEXT, 'show_text', argv) };
  }

  /** A line that nobody else hears. */
  thinks = (text: string, settings?: LineSettings) => this.says(text, { ...settings, box: 1 });

  /** A message that is nothing but a picture. */
  sends = (picture: Picture) => this.says('', { picture });

  /** The role goes; what the others do follows the chapter's settings. */
  leaves() {
    const status = this._stands === 'main' ? MAIN_BOX : PLACES[this._stands];
    return command(ScriptCode.ROLE_FADE_OUT, 'role_fade_out', { status });
  }

  /** Gives the role a page in the menu. */
  hasStory(title: string, content: string, { chapter, opensWhen = [] }: StorySettings = {}): void {
    this._story = {
      title: plainSigns(title),
      content: plainSigns(content),
      conditions: [opensWhen].flat(),
    };
    this._storyChapter = chapter;
  }

  /** Introduces the role with a card; a large one tells his story. Without one (`hasStory`) no card comes. */
  card(isLarge = false) {
    return command(ScriptCode.ROLES_CARD_VIEW, 'roles_card_view', {
      role_id: this.id,
      show_type: isLarge ? 1 : 0,
    });
  }

  get entry(): RoleEntry {
    const { picture, description = '' } = this.settings;
    return {
      role_id: this.id,
      role_name: plainSigns(this.name),
      role_type: this._stands === 'main' ? 0 : 2,
      role_desc: plainSigns(description),
      role_story: { ...this._story, chapter_id: this._storyChapter?.id },
      image_style_list: picture ? [{ role_image_id: picture.key, role_image_type: 0 }] : [],
    };
  }

  private get _stands(): StagePlace {
    return this.settings.stands ?? 'left';
  }
}
