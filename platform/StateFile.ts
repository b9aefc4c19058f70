import { existsSync, readFileSync, rmSync } from 'node:fs';
import { FileLock } from './FileLock';
import { tableOf } from './tables';
import { keepAside, writeWhole } from './wholeFile';

/** What a reader can spend, and has bought. */
export interface Purse {
  flowers: number;
  works: Record<
    string,
    {
      /** Set apart for this work, in hundredths of a flower. */
      coins: number;
      /** What went to the work from the reader's other flowers. */
      flowersGiven: number;
      /** Numbers by the goods' ids. */
      goods: Record<string, number>;
    }
  >;
}

/** What readers have told the platform. */
export interface State {
  /** Slot files as they were sent, by reader and project. */
  saves: Record<string, string>;
  /** Ids of unlocked terms, by reader and work. */
  terms: Record<string, string[]>;
  /** Read marks of each chapter as they were sent, by reader and work. */
  marks: Record<string, Record<string, string>>;
  /** Ids of the chapters with which a reader has ended a work, by reader and work. */
  endings: Record<string, string[]>;
  /** When an ending was first reached, in milliseconds, by reader, work and chapter. */
  endingTimes: Record<string, number>;
  /** The readers who took an option, by work and choice, and then by option; each as often as he took it. */
  picks: Record<string, Record<string, string[]>>;
  /** By reader. */
  purses: Record<string, Purse>;
  /** Saves of the older player by reader and work, and then by slot. */
  gameSaves: Record<string, Record<string, unknown>>;
  /** What outlives a new start there, by reader, work and kind. */
  gameValues: Record<string, string>;
  /** The pictures of those saves in Base64, by their paths. */
  gamePictures: Record<string, string>;
  /** Seconds in which readers have played it, by reader and day. */
  playTimes: Record<string, number>;
}

const nothingTold = (): State => ({
  saves: tableOf(),
  terms: tableOf(),
  marks: tableOf(),
  endings: tableOf(),
  endingTimes: tableOf(),
  picks: tableOf(),
  purses: tableOf(),
  gameSaves: tableOf(),
  gameValues: tableOf(),
  gamePictures: tableOf(),
  playTimes: tableOf(),
});

/** What a file holds that isn't there yet. */
const NOTHING = Buffer.from('{}');

/**
 * Levels of records within each other. A thousand stories that have called each other lie so in a save; what has some
 * thousands can't be read again.
 */
const DEEPEST = 1500;

/** Keeps the state over a restart, in one JSON file that is never half written. Several platforms may share it. */
export class StateFile {
  /** Good within a step alone: others may change the file between two of them. */
  state = nothingTold();
  /** The file as it was last read or written; absent when the state may differ from it. */
  private _content?: Buffer;
  /** Why nothing can be written in this step. */
  private _obstacle: unknown;
  private readonly _lock: FileLock;

  constructor(private readonly _path: string) {
    this._lock = new FileLock(`${_path}.lock`);
  }

  /**
   * Lets a service work on all that has been told so far, here or elsewhere. What it didn't save before it failed is gone.
   * On a full disk, and where the folder can't be written, services work as long as they save nothing.
   */
  step<T>(work: () => T): T {
    return this._lock.hold(obstacle => {
      this._obstacle = obstacle;
      try {
        this._refresh();
        return work();
      } catch (error) {
        this._content = undefined;
        throw error;
      }
    });
  }

  /** Writes what a step has changed in the state. */
  save(): void {
    if (this._obstacle) throw this._obstacle;
    if (isNested(this.state, DEEPEST)) throw new Error('what is to be saved is nested too deeply');
    const content = Buffer.from(JSON.stringify(this.state));
    writeWhole(this._path, content);
    this._content = content;
  }

  private _refresh(): void {
    const content = existsSync(this._path) ? readFileSync(this._path) : NOTHING;
    if (this._content?.equals(content)) return;
    const [state, fault] = read(content.toString());
    this.state = state;
    this._content = content;
    if (!fault) return;
    // Somebody's saves may still be in what can't be read.
    let aside = '';
    try {
      if (!this._obstacle) aside = keepAside(this._path, fault);
      this.save();
    } catch (error) {
      // It stays where it is until there is room for both.
      if (aside) rmSync(aside);
      this._content = undefined;
      this._obstacle = error;
    }
  }
}

/** What can be read of a state file, and why the rest can't. */
function read(text: string): [state: State, fault?: string] {
  try {
    const members = Object.entries(
      JSON.parse(text, (_name, value) => (isRecord(value) ? tableOf(value) : value)),
    );
    const tables = members.filter(([, member]) => isRecord(member));
    const state = { ...nothingTold(), ...Object.fromEntries(tables) };
    return tables.length < members.length ? [state, 'not all of it are tables'] : [state];
  } catch (error) {
    return [nothingTold(), String(error)];
  }
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Whether there are more levels of records and lists within each other. */
function isNested(value: unknown, levels: number): boolean {
  if (typeof value !== 'object' || !value) return false;
  return levels === 0 || Object.values(value).some(each => isNested(each, levels - 1));
}
