import { GloableData } from '../runtime/GloableData';
import { gloableStaticData } from '../runtime/GloableStaticData';
import { rt } from '../runtime/globals';
import type { HostColor } from '../runtime/host';
import { int } from '../runtime/int';
import { OColorVal } from '../runtime/OColorVal';
import { isMark, textMarks } from '../runtime/textMarks';
import { Letters } from './Letters';
import { MarkedText } from './MarkedText';

/** Frames. */
const SHORT_WAIT = 5;
const SHORTER_WAIT = 3;

/** What only the message box can do: wait for a tap, or end the line. */
export type Stop = typeof textMarks.tap | typeof textMarks.end;

/** Writes a line as the codes in it say: a character or a mark a frame, or all at once for a reader in a hurry. */
export class Typist {
  readonly letters = new Letters();
  /** Of what is written next, as the host has it. */
  color!: HostColor;
  private _ink!: OColorVal;
  private readonly _rest = new MarkedText();
  /** Frames after each character, for readers who want it slow. */
  private _pace = 0;
  /** Frames until it goes on. */
  private _wait = 0;

  constructor() {
    this.ink = rt.tv.data.System.talkInk;
  }

  /** The colour of what is written next. */
  get ink(): OColorVal {
    return this._ink;
  }

  set ink(ink: OColorVal) {
    this._ink = ink;
    this.color = ink.getColor();
  }

  get isDone(): boolean {
    return this._rest.isEmpty;
  }

  /** Codes stand in the text as marks. */
  begin(text: string, pace: number): void {
    this.letters.clear();
    this.ink = rt.tv.data.System.talkInk;
    this._rest.set(text);
    this._pace = pace;
    this._wait = 0;
  }

  /** Leaves out what isn't written yet. */
  stop(): void {
    this._rest.clear();
  }

  /** One frame; answers what it has come to if that isn't for it to do. */
  write(isAtOnce: boolean, isHurrying: boolean): Stop | undefined {
    if (isHurrying) {
      this._pace = 0;
      this._wait = 0;
    }
    if (this._wait > 0) {
      this._wait--;
      return undefined;
    }
    do {
      const stop = this._writeNext(isAtOnce);
      if (stop === textMarks.end || (stop && !isAtOnce)) return stop;
    } while (isAtOnce && !this._rest.isEmpty);
    return undefined;
  }

  private _writeNext(isAtOnce: boolean): Stop | undefined {
    const character = this._rest.take();
    if (character === textMarks.end || character === textMarks.tap) return character;
    const act = isMark(character, this._rest.next) ? ACTS[character] : undefined;
    if (act) {
      act(this, this._rest);
      return undefined;
    }
    if (character === ' ') this.letters.space();
    else this.letters.write(isAtOnce ? character + this._rest.takeWord() : character, this.color);
    const { talkSpeedType } = GloableData.getInstance();
    this._wait = talkSpeedType === gloableStaticData.DRAW_SPEED_TYPE_LOW ? this._wait + this._pace : 0;
    return undefined;
  }

  pause(frames: number): void {
    this._wait += frames || 0;
  }

  setPace(frames: number): void {
    this._pace = frames || 0;
  }
}

const numberIn = (text: MarkedText) => int(text.takeArgument());

/** What the marks in a text do. */
const ACTS: Record<string, ((typist: Typist, rest: MarkedText) => void) | undefined> = {
  [textMarks.lineBreak]: typist => typist.letters.breakLine(),
  [textMarks.wait]: (typist, rest) => typist.pause(numberIn(rest)),
  [textMarks.shortWait]: typist => typist.pause(SHORT_WAIT),
  [textMarks.shorterWait]: typist => typist.pause(SHORTER_WAIT),
  [textMarks.speed]: (typist, rest) => typist.setPace(numberIn(rest)),
  [textMarks.colour]: (typist, rest) => {
    typist.ink = new OColorVal(rest.takeArgument());
  },
  [textMarks.value]: (_, rest) => rest.insert(rt.tv.system.vars.getVar(numberIn(rest) - 1)),
  [textMarks.exValue]: (_, rest) => rest.insert(rt.tv.system.varsEx.getVar(numberIn(rest) - 1)),
  [textMarks.string]: (_, rest) =>
    rest.insert(rt.utils.madeString(rt.tv.system.string.getVar(numberIn(rest) - 1))),
  [textMarks.hide]: (_, rest) => rest.hide(numberIn(rest)),
};
