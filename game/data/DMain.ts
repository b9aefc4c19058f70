import { fileListFato, hasFileItem, ORead } from '../runtime/files';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { DAnimation } from './DAnimation';
import { DCharacter } from './DCharacter';
import { DFloatButtonData } from './DFloatButtonData';
import { DHeader } from './DHeader';
import { DoafData } from './DoafData';
import { DStory } from './DStory';
import { DSystem } from './DSystem';
import type { OByteReader } from './OByteReader';

/** Commands that show an animation; the format of its file goes with the command. */
const OLD_ANIMATION = 406;
const ANIMATION = 4062;
/** Ends the paths of animations in the old format. */
const OLD_FORMAT = 'x';
/** Between two tries to fetch a story, milliseconds. */
const RETRY_DELAY = 2500;

/** Calls back once it's done, with what answers whoever asked. */
type Task = (finish: (answer: () => void) => void) => void;

/** The story file: the work's look at once, its stories one by one when they're asked for. */
export class DMain {
  readonly Headr: DHeader;
  readonly System: DSystem;
  readonly chatCharacter: DCharacter;
  /** Files in one piece have it. */
  readonly projectName: string | undefined;
  /** Those decoded so far. */
  readonly stories: DStory[] = [];
  readonly DFloatButton: DFloatButtonData[] = [];
  /** Where each story begins in a file that is in one piece. */
  private readonly _places = new Map<number, number>();
  private readonly _reader: OByteReader;
  /** Animations whose files are broken or can't be had. */
  private readonly _unusable = new Set<string>();
  private readonly _tasks: Task[] = [];
  private _isBusy = false;

  /** Expects the reader behind the six letters that a story file begins with. */
  constructor(reader: OByteReader) {
    this._reader = reader;
    this.Headr = new DHeader(reader);
    const { ver } = this.Headr;
    this._takeOverHeader();
    this.System = new DSystem(reader, ver);
    this.chatCharacter = new DCharacter(reader, ver);
    if (!rt.isNew) this.projectName = this._findStories(reader);
    if (ver >= 104) this.DFloatButton = reader.readList(each => new DFloatButtonData(each));
  }

  private _takeOverHeader(): void {
    const { ver, GWidth, GHeight, guid, pver } = this.Headr;
    rt.tv.DataVer = ver;
    rt.gGameWidth = GWidth;
    rt.gGameHeight = GHeight;
    if (!rt.localProjectPath) return;
    rt.guid = guid;
    rt.ver = String(pver);
    rt.account.refreshGameInfo();
  }

  /** Notes where the stories are, and answers the work's name, which stands before them. */
  private _findStories(reader: OByteReader): string {
    reader.readInt32(); // length of the tree of stories
    const name = reader.readString();
    reader.readList(each => {
      const length = each.readInt32();
      const start = each.cursor;
      each.readString();
      const id = each.readInt32();
      if (!this._places.has(id)) this._places.set(id, start);
      each.cursor = start + Math.max(0, length);
    });
    return name;
  }

  hasStory(id: number | string): boolean {
    return (
      this.getLocalStoryData(id) !== undefined ||
      this._places.has(Number(id)) ||
      (rt.isNew && hasFileItem(pieceOf(id)))
    );
  }

  getLocalStoryData(id: number | string): DStory | undefined {
    return this.stories.find(story => story.ID === Number(id));
  }

  /** Decodes a story of a file that is in one piece. */
  readStoryFromData(id: number | string): DStory | undefined {
    const place = this._places.get(Number(id));
    if (place === undefined) return undefined;
    this._reader.cursor = place;
    return this._decode(id, this._reader);
  }

  /**
   * Answers once the story and its animations are there, at once when nothing is to be fetched. One that the work lacks
   * has no events.
   */
  getStory(id: number | string, done: (story: DStory) => void): void {
    if (!this.hasStory(id)) {
      done(nothingOf(id));
      return;
    }
    const story = this.getLocalStoryData(id) ?? this.readStoryFromData(id);
    if (story && !this._missing(animationsOf(story)).length) {
      done(story);
      return;
    }
    this._enqueue(finish => {
      const complete = (found: DStory) =>
        this._fetchAnimations(this._missing(animationsOf(found)), () => finish(() => done(found)));
      if (story) complete(story);
      else this._fetch(id, complete);
    });
  }

  /** Stories that the work lacks are passed over. */
  getStoryList(ids: readonly (number | string)[], done: () => void): void {
    const left = ids.filter(id => this.hasStory(id));
    const next = (): void => {
      const id = left.shift();
      if (id === undefined) done();
      else this.getStory(id, next);
    };
    next();
  }

  /** Fetches animations by the keys under which they're kept; those that can't be had are passed over. */
  loadAnimations(keys: readonly string[], done: () => void): void {
    const missing = this._missing(keys);
    if (missing.length) this._enqueue(finish => this._fetchAnimations(missing, () => finish(done)));
    else done();
  }

  /** One task at a time, each answered before the next begins. */
  private _enqueue(task: Task): void {
    this._tasks.push(task);
    this._next();
  }

  private _next(): void {
    if (this._isBusy) return;
    const task = this._tasks.shift();
    if (!task) return;
    this._isBusy = true;
    task(answer => {
      this._isBusy = false;
      answer();
      this._next();
    });
  }

  /** Fetches the story of a split file, until it comes. */
  private _fetch(id: number | string, done: (story: DStory) => void): void {
    const address = fileListFato(pieceOf(id));
    host.SAL_log(`story id : ${id}, url : ${address}`);
    ORead(address, reader => {
      if (!this._isPlayed()) return;
      if (reader) {
        reader.readInt32(); // length
        done(this._decode(id, reader));
      } else {
        host.SAL_setTimeout(() => this._isPlayed() && this._fetch(id, done), RETRY_DELAY);
      }
    });
  }

  /** The player may have been left while a file was on its way. */
  private _isPlayed(): boolean {
    return rt.tv?.data === this;
  }

  /** A broken story is told of, and ends where it begins. */
  private _decode(id: number | string, reader: OByteReader): DStory {
    try {
      const story = new DStory(reader);
      if (reader.isCutOff) throw new Error('the file ends too early');
      this.stories.push(story);
      return story;
    } catch (error) {
      host.SAL_log(`story id : ${id}`, String(error));
      host.SAL_alert('资源加载失败!');
      return nothingOf(id);
    }
  }

  private _missing(keys: readonly string[]): string[] {
    return [...new Set(keys)].filter(
      key => !rt.tv.oaf2Data.has(key) && !this._unusable.has(key) && hasFileItem(key),
    );
  }

  private _fetchAnimations(keys: string[], done: () => void): void {
    const key = keys.shift();
    if (key === undefined) {
      done();
      return;
    }
    ORead(fileListFato(key), reader => {
      if (!this._isPlayed()) return;
      const animation = reader && animationIn(reader, key.endsWith(OLD_FORMAT));
      if (animation) rt.tv.oaf2Data.set(key, animation);
      else this._unusable.add(key);
      this._fetchAnimations(keys, done);
    });
  }
}

const nothingOf = (id: number | string): DStory => ({ Name: '', ID: Number(id), events: [] });

/** Where the story of a split file lies. */
function pieceOf(id: number | string): string {
  return `game${id}.bin`;
}

function animationsOf(story: DStory): string[] {
  return story.events.flatMap(({ Code, Argv }) => {
    if (Code !== OLD_ANIMATION && Code !== ANIMATION) return [];
    const key = `graphics/${Argv[1] ?? ''}`.toLowerCase();
    return [Code === OLD_ANIMATION ? key + OLD_FORMAT : key];
  });
}

/** Nothing when the file is broken. */
function animationIn(reader: OByteReader, isOld: boolean): DAnimation | DoafData | undefined {
  try {
    const animation = isOld ? new DoafData(reader) : new DAnimation(reader);
    return animation.load && !reader.isCutOff ? animation : undefined;
  } catch (error) {
    host.SAL_log(String(error));
    return undefined;
  }
}
