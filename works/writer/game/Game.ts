import { needText } from '../needText';
import {
  type Animation,
  type AnimationSettings,
  PartAnimation,
  PictureAnimation,
  type Still,
} from './Animation';
import { Contact, type ContactSettings } from './chat';
import { digestOf } from './digest';
import { type FontSettings, fontFiles, isSingle, lettersBrought } from './font';
import type { GameLook, LookSettings } from './look';
import { readMaterial } from './material';
import { type PlainColours, PlainDrawings } from './PlainDrawings';
import { plainLook } from './plainLook';
import { ButtonStyle, type Place } from './records';
import { type Goods, type GoodsSettings, Shop, type ShopSettings } from './Shop';
import { Story } from './Story';
import { type Control, FloatingControl, Screen } from './screens';
import type { GamePart } from './script';
import { captioned, shrink } from './shrink';
import { storyFiles } from './storyFile';
import { Typesetter } from './Typesetter';
import { NumberValue, TextValue } from './values';
import type { VoiceGroup } from './voices';

/** The versions of story files that players read. */
export type Format = 100 | 101 | 102 | 103 | 104 | 105 | 106;

/** A work's files by their paths. */
export type GameFiles = Record<string, string | Uint8Array>;

export interface GameSettings {
  /** The work's number and name on the platform, and the version that is published. */
  index?: number;
  guid?: string;
  version?: number;
  width?: number;
  height?: number;
  format?: Format;
  /** Each story in a file of its own. */
  isSplit?: boolean;
  /**
   * A folder with the work's pictures and sounds, laid out as players name them: "graphics/ui/box.png". Each word says in
   * which folder it looks, and wants the file alone; only `Layer.show`, `film` and `preload` want the folder, too.
   */
  material?: URL;
  /** Files that are made elsewhere. */
  files?: GameFiles;
  look?: LookSettings;
  /** Of all that the work has no pictures for, such as its shop. */
  colours?: PlainColours;
  shop?: ShopSettings;
  /** The font of all texts; without one the player has its own. */
  font?: FontSettings | null;
}

export interface PictureEntry {
  name: string;
  file: string;
  text: string;
}

export type MusicEntry = PictureEntry;

/** Pixels of the height of a gallery's small pictures, where the game's shorter side has 720. */
const THUMBNAIL = 108;

/** What the menu button opens when it isn't a screen of the work's own. */
const STANDARD_MENU = 10001;

/**
 * A work of the older player, with all that belongs to it. Declare what it remembers and its stories, then tell them:
 *
 *   const game = new Game('Lighthouse');
 *   const oil = game.number();
 *   const night = game.story('Night');
 *   const dawn = game.story('Dawn');
 *
 *   night.tells(
 *     music('sea.mp3'),
 *     new Layer(1).show('background/lamp.png'),
 *     'The lamp is low.',
 *     choose({ 'Fill it': [oil.add(1), says('Keeper', 'Done.')], Sleep: [] }),
 *     goTo(dawn),
 *   );
 */
export class Game {
  index: number;
  guid: string;
  readonly version: number;
  readonly width: number;
  readonly height: number;
  readonly format: Format;
  readonly isSplit: boolean;
  readonly look: GameLook;
  readonly styles: ButtonStyle[] = [];
  readonly stories: Story[] = [];
  readonly screens: Screen[] = [];
  readonly floating: FloatingControl[] = [];
  readonly contacts: Contact[] = [];
  readonly pictures: PictureEntry[] = [];
  readonly music: MusicEntry[] = [];
  readonly animations: Animation[] = [];
  /** The folder of its pictures and sounds. */
  readonly material?: URL;
  /** Who speaks its lines, published apart from it. */
  voices?: VoiceGroup;
  /** The number of the screen that the menu button opens. */
  menuScreen = STANDARD_MENU;
  readonly drawings: PlainDrawings;
  private readonly _material: GameFiles;
  private readonly _font: FontSettings | null;
  readonly shopSettings: ShopSettings;
  private _shop?: Shop;
  private _numbers = 0;
  private _keptNumbers = 0;
  private _texts = 0;

  constructor(
    readonly name: string,
    settings: GameSettings = {},
  ) {
    needText(name);
    const { index = 1, version = 1, width = 1280, height = 720, format = 106, isSplit = false } = settings;
    this.index = index;
    this.guid = settings.guid ?? digestOf(name);
    this.version = version;
    this.width = width;
    this.height = height;
    this.format = format;
    this.isSplit = isSplit;
    this.shopSettings = { ...settings.shop };
    this._font = settings.font === undefined ? {} : settings.font;
    this.drawings = new PlainDrawings(this, this.buttonStyle, settings.colours);
    this.look = plainLook(this.drawings, name);
    this.drawings.drawAdverts();
    for (const [part, changes] of Object.entries(settings.look ?? {})) this.changeLook({ [part]: changes });
    this.material = settings.material;
    this._material = { ...readMaterial(settings.material), ...settings.files };
  }

  /** Says how a part of the player's screens looks. */
  changeLook(changes: LookSettings): void {
    const look = this.look as unknown as Record<string, unknown>;
    for (const [part, change] of Object.entries(changes)) {
      const isRecord = change?.constructor === Object;
      look[part] = isRecord ? { ...(look[part] as object), ...(change as object) } : change;
    }
  }

  // The story

  /** The first story is the one that the work begins with. */
  story(name: string): Story {
    return added(this.stories, new Story(this.stories.length + 1, name));
  }

  // What it remembers

  /**
   * A whole number, 0 at first: of 2.5 it keeps 2. In a text it stands for itself: `${coins} coins`. New ones stand below
   * the others, as all values do: readers' saves know them by their order, and nobody warns when that changes.
   */
  number = () => new NumberValue(this._numbers++);
  /** A whole number that outlives a new start. New ones stand below the others. */
  keptNumber = () => new NumberValue(this._keptNumbers++, 'kept');
  /** A text. New ones stand below the others. */
  text = () => new TextValue(this._texts++);

  // What it shows

  /** What is tapped, with files of "Graphics/Button/". */
  buttonStyle = (name: string, normal: string, pressed = normal): ButtonStyle =>
    added(this.styles, new ButtonStyle(this.styles.length, name, normal, pressed));

  screen(name: string): Screen {
    return added(this.screens, new Screen(this.screens.length, name));
  }

  /** Controls over the story, and what happens when one is tapped. */
  floats(name: string, place: Place, controls: readonly Control[], ...events: GamePart[]): FloatingControl {
    return added(this.floating, new FloatingControl(this.floating.length, name, place, controls, events));
  }

  /** Somebody who sends messages. */
  contact(name: string, settings: ContactSettings = {}): Contact {
    const { px } = this.drawings;
    const { bubble = this.drawings.bubble, size = px(26), nameSize = px(22) } = settings;
    const look = { ...settings, bubble, size, nameSize };
    return added(this.contacts, new Contact(this.contacts.length + 1, name, look));
  }

  animation(name: string, settings: AnimationSettings): Animation {
    return this._animated(new PartAnimation(name, settings));
  }

  /** One of the first kind, made of whole pictures. */
  pictureAnimation(
    name: string,
    actions: Readonly<Record<string, readonly Still[]>>,
    background?: string,
  ): Animation {
    const digest = (picture: string) => digestOf(this.fileAt(`Graphics/Oafs/${picture}`));
    return this._animated(new PictureAnimation(name, actions, digest, background));
  }

  // Its shop

  /** Says how its shop looks, before anything is sold there. */
  changeShop(changes: ShopSettings): void {
    Object.assign(this.shopSettings, changes);
  }

  /**
   * What readers can buy in the shop, which `open('shop')` opens. It's theirs as long as it has its name; new ones stand
   * behind the others there.
   */
  sells(name: string, settings: GoodsSettings): Goods {
    this._shop ??= new Shop(this.drawings, this.shopSettings);
    return this._shop.add(name, settings);
  }

  get goods(): readonly Goods[] {
    return this._shop?.goods ?? [];
  }

  // Its galleries

  /**
   * A file of "Graphics/Background/". Answers its place in the gallery, with which `unlockPicture` shows it there. New ones
   * stand below the others: readers have met them by their order.
   */
  galleryPicture = (name: string, file: string, text = '') => this.pictures.push({ name, file, text }) - 1;
  /** A file of "Audio/BGM/"; `unlockMusic` opens it. New ones stand below the others. */
  galleryMusic = (name: string, file: string, text = '') => this.music.push({ name, file, text }) - 1;

  // Its files

  addFile(path: string, content: string | Uint8Array): void {
    this._material[path] = content;
  }

  /** A picture or sound, if there is one. */
  find = (path: string) => fileIn(this.shown, path);

  fileAt = (path: string): string | Uint8Array => {
    const content = this.find(path);
    if (content === undefined) throw new Error(`${this.name} has no file "${path}"`);
    return content;
  };

  /** The pictures and sounds that it can show and play, by their paths. */
  get shown(): GameFiles {
    return { ...this.drawings.files, ...this._material };
  }

  /** Fits texts into their boxes. */
  get typesetter(): Typesetter {
    return new Typesetter(this, this._font ?? {});
  }

  /** Whether its font is drawn when it's written out. */
  get drawsFont(): boolean {
    return this._font !== null;
  }

  /** Says of a letter whether readers see it. */
  get writes(): (letter: string) => boolean {
    if (this.drawsFont) return isSingle;
    const letters = lettersBrought(this.find);
    return letter => letters?.has(letter) ?? true;
  }

  /** All files that players read, by their paths in the work. */
  get files(): GameFiles {
    // Long names have plates drawn for them.
    const stories = storyFiles(this);
    return {
      ...this.drawings.files,
      ...this._thumbnails,
      ...this._material,
      ...stories,
      ...this._shop?.files,
      ...(this._font && fontFiles(this, this._font)),
    };
  }

  /** Small pictures for the gallery, which players look for by the names of the large ones. */
  private get _thumbnails(): GameFiles {
    const { thumbnailHeight: height = this.drawings.px(THUMBNAIL), nameWidth } = this.look.pictures;
    const size = { width: (height * this.width) / this.height, height };
    const named = this.pictures.map(({ name, file }) => {
      const path = file.replace(/^.*\//, '').replace(/(\.\w+)?$/, '_s$1');
      const picture = this.fileAt(`Graphics/Background/${file}`);
      const small = nameWidth
        ? captioned(picture, size, this.typesetter.caption(name, nameWidth))
        : shrink(picture, size.width, height);
      return [`Graphics/System/${path}`, small];
    });
    return Object.fromEntries(named);
  }

  private _animated(animation: Animation): Animation {
    this.addFile(animation.path, animation.content);
    return added(this.animations, animation);
  }
}

/** Players take small letters for large ones in paths. */
export function fileIn(files: GameFiles, path: string): string | Uint8Array | undefined {
  const known = Object.keys(files).find(name => name.toLowerCase() === path.toLowerCase());
  return known === undefined ? undefined : files[known];
}

function added<T>(list: T[], item: T): T {
  list.push(item);
  return item;
}
