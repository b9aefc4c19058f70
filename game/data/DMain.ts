import { StoryCode } from '../../codec/StoryCode';
import { hasFileItem } from '../runtime/files';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { whenAll } from '../runtime/whenAll';
import { AnimationFiles, animationKeys } from './AnimationFiles';
import { ComingFiles } from './ComingFiles';
import { DCharacter } from './DCharacter';
import { DFloatButtonData } from './DFloatButtonData';
import { DHeader } from './DHeader';
import { DStory } from './DStory';
import { DSystem } from './DSystem';
import type { OByteReader } from './OByteReader';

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
  readonly animations = new AnimationFiles();
  /** Where each story begins in a file that is in one piece. */
  private readonly _places = new Map<number, number>();
  private readonly _reader: OByteReader;
  private readonly _coming = new ComingFiles();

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

  /** Answers once the story is there, at once when it's held. One that the work lacks has no events. */
  getStory(id: number | string, done: (story: DStory) => void): void {
    if (!this.hasStory(id)) {
      done(nothingOf(id));
      return;
    }
    const complete = (story: DStory) => this.animations.load(animationsOf(story), () => done(story));
    const held = () => this.getLocalStoryData(id) ?? this.readStoryFromData(id);
    const story = held();
    if (story) complete(story);
    else this._fetch(id, () => complete(held() ?? nothingOf(id)));
  }

  /** Stories that the work lacks are passed over. */
  getStoryList(ids: readonly (number | string)[], done: () => void): void {
    const known = ids.filter(id => this.hasStory(id)).map(Number);
    whenAll(known, (id, come) => this.getStory(id, come), done);
  }

  /** The story of a split file. */
  private _fetch(id: number | string, done: () => void): void {
    const take = (reader: OByteReader) => {
      reader.readInt32(); // length
      this._decode(id, reader);
    };
    this._coming.fetch(pieceOf(id), take, done);
  }

  /** A broken story is told of, and ends where it begins. */
  private _decode(id: number | string, reader: OByteReader): DStory {
    try {
      const story = new DStory(reader);
      if (reader.isCutOff) throw new Error('the file ends too early');
      this.stories.push(story);
      return story;
    } catch (error) {
      host.SAL_log(`story id : ${id}: ${error}`);
      host.SAL_alert('资源加载失败!');
      return nothingOf(id);
    }
  }
}

const nothingOf = (id: number | string): DStory => ({ Name: '', ID: Number(id), events: [] });

/** Where the story of a split file lies. */
function pieceOf(id: number | string): string {
  return `game${id}.bin`;
}

/** The keys of the animations that a story shows; the format of a file goes with the event that names it. */
function animationsOf(story: DStory): string[] {
  return story.events.flatMap(({ Code, Argv }) => {
    if (Code !== StoryCode.OLD_ANIMATION && Code !== StoryCode.ANIMATION) return [];
    const [old, present] = animationKeys(`graphics/${Argv[1] ?? ''}`);
    return [Code === StoryCode.OLD_ANIMATION ? old : present];
  });
}
