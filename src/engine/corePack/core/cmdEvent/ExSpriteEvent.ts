import { LEventListener } from '../../../root/LEventListener';
import { Timer } from '../../../root/Timer';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { NPromise } from '../../../utils/NPromise';
import { replaceVTX } from '../../../utils/textCodes';
import type { CommandArguments, CommandRecord } from '../../createScript/chapterScript';
import { makeEvent } from '../../createScript/makeEvent';
import type { BaseCmdMgr } from '../BaseCmdMgr';
import type { BaseCore } from '../BaseCore';
import type { ExSpriteMgr } from '../ExSprite/ExSpriteMgr';
import { BaseEvent } from './BaseEvent';
import { fillVariables, readLine, type ScriptLine, type ScriptValue } from './exScript';
import { performanceCalls, WAITS } from './performanceCalls';

/** In auto-play a performance goes on by itself after this many milliseconds of host time. */
const AUTO_TAP = 2000;
/** A loop that never waits must not hold the frame for good. */
const LINES_PER_FRAME = 10_000;

/** A little show in a chapter: lines that draw, move and wait, one after the other, until one ends it. */
export class ExSpriteEvent extends BaseEvent {
  readonly scripts: readonly string[];
  /** The line that ran last. */
  runIndex = -1;
  /** What the lines have waited for has come: they go on with the next frame. */
  isContinue = false;
  /** The keys of the conditions that held. */
  readonly if_result_ok = new Set<string>();
  readonly ex_sprite_var = new Map<string, ScriptValue>();
  exSpMgr!: ExSpriteMgr;
  /** Those that can't be read are null. */
  private _lines: (ScriptLine | null)[] = [];
  private _isTapAwaited = false;
  private _ended: (() => void) | null = null;

  readonly resume = (): void => {
    this.isContinue = true;
  };

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this.scripts = this.argv?.scripts ?? [];
  }

  get cmdMgr(): BaseCmdMgr {
    return this.core.cmdMgr;
  }

  /** Plays from the first line; the result comes when the performance has ended. */
  start(): NPromise<void> {
    return new NPromise(resolve => {
      const stage = this.cmdMgr.viewMgr.exSpriteMgr;
      if (!stage) {
        this.finish = true;
        resolve();
        return;
      }
      this._ended = resolve;
      this.exSpMgr = stage;
      this._lines = this.scripts.map(readLine);
      this.runIndex = -1;
      this._forget();
      stage.removeEventListener(LEventListener.ENTER_FREAM, this._frame, this);
      stage.addEventListener(LEventListener.ENTER_FREAM, this._frame, this);
      this._run();
    });
  }

  // What the lines call

  /** A text with the values of the story, and then those of the performance, in the place of their codes. */
  fill(text: string): string {
    return fillVariables(replaceVTX(text), this.ex_sprite_var);
  }

  /** Goes on behind the first line with this call and key, if there is one. */
  jumpTo(call: string, key: ScriptValue): boolean {
    const at = this._lines.findIndex(line => line?.call === call && String(line.values[0]) === String(key));
    if (at >= 0) this.runIndex = at;
    return at >= 0;
  }

  wait(time: number): unknown {
    if (NqCommon.isQuickSkip || time <= 0) return undefined;
    Timer.instance.wait(this.resume, time);
    return WAITS;
  }

  waitForTap(): unknown {
    const stage = this.exSpMgr;
    stage.mouseEnable = false;
    if (NqCommon.isQuickSkip) return undefined;
    if (NqCommon.bAutoPlayStory) {
      SALInterface.SAL_setTimeout(this.resume, AUTO_TAP);
      return WAITS;
    }
    this._isTapAwaited = true;
    stage.mouseEnable = true;
    stage.addEventListener(LEventListener.CLICK, this._tapped, this);
    console.warn('未跳过点击');
    return WAITS;
  }

  /** Ends the performance, for all that play on this stage, and lets the story go on. */
  event_finish(): unknown {
    const stage = this.exSpMgr;
    const ended = this._ended;
    this._ended = null;
    stage.removeEventListener(LEventListener.ENTER_FREAM, this._frame, this);
    // Cleared before the story goes on: what follows may draw on it.
    stage.disposeAll();
    this.finish = true;
    this._forget();
    ended?.();
    return WAITS;
  }

  /** A command for the scene around the performance. Nobody waits for its end: by then the story may be elsewhere. */
  make<E extends BaseEvent>(code: number, argv: CommandArguments): E {
    const event = makeEvent({ code, argv }, this.core, '') as E;
    event.setIsRead(true);
    return event;
  }

  private _run(): void {
    this.isContinue = false;
    for (let left = LINES_PER_FRAME; left > 0; left--) {
      this.runIndex++;
      // Lines that never end the performance would leave the story standing.
      if (this.runIndex >= this._lines.length) this.event_finish();
      else if (this._runLine() !== WAITS) continue;
      return;
    }
    this.isContinue = true;
  }

  /** A line that can't be read, or names what isn't there, is left out. */
  private _runLine(): unknown {
    const line = this._lines[this.runIndex];
    const call = line && performanceCalls.get(line.call);
    try {
      if (!call) throw new SyntaxError('unreadable');
      return call(this, ...line.values);
    } catch (error) {
      if (!(error instanceof SyntaxError)) throw error;
      console.warn(
        `line ${this.runIndex + 1} of a performance is left out: ${this.scripts[this.runIndex]} (${error})`,
      );
      return undefined;
    }
  }

  private _frame(): void {
    if (this.isContinue) this._run();
    else if (this._isTapAwaited && (NqCommon.isQuickSkip || NqCommon.bAutoPlayStory)) this._tapped();
  }

  private _tapped(): void {
    this._isTapAwaited = false;
    this.exSpMgr.mouseEnable = false;
    this.exSpMgr.removeEventListener(LEventListener.CLICK, this._tapped, this);
    this.resume();
  }

  private _forget(): void {
    this.if_result_ok.clear();
    this.ex_sprite_var.clear();
  }
}
