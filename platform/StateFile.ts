import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';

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
  saves: {},
  terms: {},
  marks: {},
  endings: {},
  endingTimes: {},
  picks: {},
  purses: {},
  gameSaves: {},
  gameValues: {},
  gamePictures: {},
  playTimes: {},
});

/** Keeps the state over a restart, in one JSON file that is never half written. */
export class StateFile {
  readonly state: State;

  constructor(private readonly _path: string) {
    this.state = { ...nothingTold(), ...this._read() };
  }

  /** Writes what routes have changed in the state. */
  save(): void {
    const draft = `${this._path}.new`;
    writeFileSync(draft, JSON.stringify(this.state));
    renameSync(draft, this._path);
  }

  /** A file that can't be read is put aside, not overwritten: somebody's saves may still be in it. */
  private _read(): Partial<State> {
    if (!existsSync(this._path)) return {};
    try {
      return JSON.parse(readFileSync(this._path, 'utf8'));
    } catch (error) {
      const aside = `${this._path}.broken`;
      renameSync(this._path, aside);
      console.error(`${this._path} can't be read (${error}); it is now ${aside}`);
      return {};
    }
  }
}
