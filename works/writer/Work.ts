import type { SceneButtonSettings } from '../../src/engine/corePack/customUI/SceneButton';
import type { StoryValue, SystemValue, Term } from '../../src/engine/corePack/data/storyValues';
import type { SystemPackageData } from '../../src/engine/corePack/file/systemDocument';
import type { ValueBarRecord } from '../../src/engine/corePack/file/valueBarRecord';
import { type BarSettings, barRecord } from './bar';
import { Chapter, type ChapterSettings, type ChapterType, type EndingSettings } from './Chapter';
import { Goods, type GoodsSettings } from './goods';
import { Material, type MaterialKind, type Picture } from './Material';
import { needText } from './needText';
import { Role, type RoleSettings } from './Role';
import { Routine, Scene, type SceneSettings, Showcase } from './Scene';
import { plainSigns, plainValue } from './script';
import { ListValue, MoneyValue, NumberValue, RecordValue, TextValue } from './values';

/** Where the engine finds how much money a reader can have; what he has follows, then all he has earned and spent. */
const MONEY_LIMIT = 3;

export interface WorkSettings {
  /** The work's number on the platform, and the version that is published. */
  id?: string;
  version?: number;
  /** The folder of its pictures and sounds. */
  material?: URL;
}

/**
 * A story with all that belongs to it. Declare who and what it's about, then its chapters, then tell them:
 *
 *   const work = new Work('Snowy night');
 *   const fox = work.role('Fox');
 *   const trust = work.number('Trust');
 *   const door = work.chapter('At the door');
 *   const spring = work.ending('Spring');
 *
 *   door.tells(
 *     'It has been snowing for three days.',
 *     fox.says('Good evening.'),
 *     choice({ 'Open the door': [trust.add(1), fox.says('Thank you.')], 'Go to bed': [] }),
 *     goTo(spring),
 *   );
 */
export class Work {
  id: string;
  version: number;
  readonly material?: URL;
  readonly chapters: Chapter[] = [];
  readonly roles: Role[] = [];
  readonly materials: Material[] = [];
  readonly numbers: NumberValue[] = [];
  readonly keptNumbers: NumberValue[] = [];
  readonly systemValues: SystemValue[] = [];
  readonly sharedNumbers: NumberValue[] = [];
  valueBar?: ValueBarRecord;
  /** What opens a scene while the story is read. */
  ownButton?: SceneButtonSettings;
  readonly systemLists: StoryValue[][] = [];
  readonly terms: Term[] = [];
  readonly scenes: Scene[] = [];
  readonly showcases: Showcase[] = [];
  readonly routines: Routine[] = [];
  readonly goods: Goods[] = [];
  private _texts = 0;
  private _lists = 0;
  private _records = 0;

  constructor(
    readonly name: string,
    { id = '1', version = 11, material }: WorkSettings = {},
  ) {
    needText(name);
    this.id = id;
    this.version = version;
    // Without the stroke at its end the last part of an address isn't a folder.
    this.material = material && new URL(material.href.replace(/\/?$/, '/'));
  }

  // The story

  role(name: string, settings?: RoleSettings): Role {
    return added(this.roles, new Role(String(this.roles.length + 1), name, settings));
  }

  /** The first chapter is the one that the work begins with. */
  chapter(name: string, settings?: ChapterSettings): Chapter {
    return this._addChapter(
      name,
      this.chapters.some(({ type }) => type === 'start') ? 'normal' : 'start',
      settings,
    );
  }

  ending(name: string, settings?: EndingSettings): Chapter {
    return this._addChapter(name, 'ending', settings);
  }

  /** A detour: at its end the story goes on where the reader left it. */
  child(name: string, settings?: ChapterSettings): Chapter {
    return this._addChapter(name, 'child', settings);
  }

  // What it remembers. Readers' saves know it by its order: what is new stands below the others of its kind.

  /** A whole number, 0 at first: of 2.5 it keeps 2. In a text it stands for itself: `${coins} coins`. */
  number(name: string): NumberValue {
    return added(this.numbers, new NumberValue(this.numbers.length, name));
  }

  /** A whole number that outlives a new start of the story. */
  keptNumber(name: string): NumberValue {
    return added(this.keptNumbers, new NumberValue(this.keptNumbers.length, name, 'kept'));
  }

  /**
   * The number that readers see on a bar over the story, and in a ring among the buttons. The bar comes with each change
   * and goes with the next tap; `valueBar` makes it stay. Every system number begins where this one does.
   */
  barNumber(name: string, settings: BarSettings): NumberValue {
    if (this.systemValues.length > 0) throw new Error(`"${name}" must be the first system number`);
    this.valueBar = barRecord(settings);
    return this.systemNumber(name, settings.start);
  }

  /** A number of the work's own screens. */
  systemNumber(name: string, start = 0): NumberValue {
    const index = this.systemValues.length;
    this.systemValues.push({ index, key_name: name, var_type: 'int', var_val: String(start) });
    return new NumberValue(index, name, 'system');
  }

  /** The reader's money, which never grows beyond a limit. */
  money(limit: number): MoneyValue {
    if (this.systemValues.length > MONEY_LIMIT)
      throw new Error('money must come before other system numbers');
    while (this.systemValues.length < MONEY_LIMIT) this.systemNumber('');
    this.systemNumber('limit', limit);
    const { index, name } = this.systemNumber('money');
    for (const total of ['earned', 'spent']) this.systemNumber(total);
    return new MoneyValue(index, name, 'system');
  }

  /** A text. New ones stand below the others, or readers find another one's in them; nobody warns of that. */
  text(): TextValue {
    return new TextValue(this._texts++);
  }

  /** As with texts, new ones stand below the others; the same goes for records. */
  list(): ListValue {
    return new ListValue(`root.list-${this._lists++}`);
  }

  record(): RecordValue {
    return new RecordValue(`root.obj-${this._records++}`);
  }

  /** A list that the work brings along. */
  systemList(...values: StoryValue[]): ListValue {
    this.systemLists.push(values.map(plainValue));
    return new ListValue(`sys_root.list-${this.systemLists.length - 1}`);
  }

  /**
   * An entry of the glossary. In a text it stands for its name, which readers can tap. Where there is little room, the
   * short explanation stands for the whole.
   */
  term(term_name: string, term_content: string, term_simple_content = ''): string {
    const index = this.terms.length;
    this.terms.push({
      index,
      term_name: plainSigns(term_name),
      term_content: plainSigns(term_content),
      term_simple_content: plainSigns(term_simple_content),
      term_first_show: 0,
    });
    return `#t[${index}]`;
  }

  // Screens of its own

  /** A screen of 1100 × 2200 pixels, behind which the story is seen: `Scene` says how to cover it. */
  scene(name: string, settings?: SceneSettings): Scene {
    return added(this.scenes, new Scene(this.scenes.length + 1, name, settings));
  }

  /** Puts a button of the work's own beside the menu's, 112 pixels a side: `sceneButton` shows it in the story. */
  button(picture: Picture, { code }: Scene): void {
    this.ownButton = { icon_src: picture.key, icon_type: 1, sceneCode: code };
  }

  /** A piece of scenes, in pixels of theirs. */
  showcase(name: string, size: { w: number; h: number }): Showcase {
    return added(this.showcases, new Showcase(name, size));
  }

  routine(name: string): Routine {
    return added(this.routines, new Routine(this.routines.length + 1, name));
  }

  /** What readers can buy in scenes. */
  sells(id: string, settings: GoodsSettings): Goods {
    return added(this.goods, new Goods(this.goods.length, id, settings));
  }

  /** A number that all scenes share. It outlives them, and is saved with the story. */
  sharedNumber(name: string): NumberValue {
    return added(this.sharedNumbers, new NumberValue(this.sharedNumbers.length, name, 'shared'));
  }

  /** The scenes and what they need, as players read them. */
  get systemPackage(): Partial<SystemPackageData> {
    if (this.scenes.length + this.goods.length === 0) return {};
    return {
      constant_lib: [{ data: this.goods.map(({ record }) => record) }],
      scene_lib: this.scenes.map(({ entry }) => entry),
      function_lib: this.routines.map(({ entry }) => entry),
      xml_lib: { include_layout: this.showcases.map(({ entry }) => entry) },
      sys_constant_lib: [],
      sys_scene_lib: [],
      sys_function_lib: [],
      sys_xml_lib: {},
    };
  }

  // Pictures and sounds, by their file names

  background = (file: string) => this._addMaterial('bgImg', file);
  foreground = (file: string) => this._addMaterial('fgImg', file);
  illustration = (file: string) => this._addMaterial('cg', file);
  /**
   * A role; one file for each mood, the usual one first. Of a figure of 810 × 1800 pixels with its eyes at about 720,
   * chats, busts and calls show the head, and chats that of a portrait of 456 × 660; for others `seenCloser` says what
   * they show.
   */
  figure = (...moods: string[]) => this._addMaterial('roleImg', ...moods);
  music = (file: string) => this._addMaterial('bgMusic', file);
  sound = (file: string) => this._addMaterial('bgEffect', file);
  voice = (file: string) => this._addMaterial('bgVoice', file);
  bubble = (file: string) => this._addMaterial('bubbleExp', file);

  private _addChapter(name: string, type: ChapterType, settings: EndingSettings = {}): Chapter {
    return added(this.chapters, new Chapter(this.chapters.length + 1, name, type, settings));
  }

  private _addMaterial<Kind extends MaterialKind>(kind: Kind, ...files: string[]): Material<Kind> {
    return added(this.materials, new Material(`${kind}_${this.materials.length}`, kind, files));
  }
}

function added<T, Item extends T>(list: T[], item: Item): Item {
  list.push(item);
  return item;
}
