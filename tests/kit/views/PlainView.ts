import { ScriptCode } from '../../../codec/ScriptCode';
import type { BaseCore } from '../../../src/engine/corePack/core/BaseCore';
import type { BaseEvent } from '../../../src/engine/corePack/core/cmdEvent/BaseEvent';
import type { ViewManager } from '../../../src/engine/corePack/core/ViewManager';
import type { BranchCommand } from '../../../src/engine/corePack/createScript/CmdSquecence';
import type { NodeListener } from '../../../src/engine/root/LEventListener';

const DECIDING: ReadonlySet<number> = new Set([
  ScriptCode.COMPARE_IF,
  ScriptCode.WHILE_EVENT,
  ScriptCode.BREAK_EVENT,
]);

type Line = BaseEvent & { text?: string };

/**
 * A view that draws nothing and takes down what it's told to show. Lines pass at once, unless `isPatient` is set:
 * then each one waits for a tap. Choices always wait.
 */
export class PlainView implements ViewManager {
  /** Every line that was shown, in order. */
  readonly lines: string[] = [];
  isPatient = false;
  /** What waits for the reader: a line or a choice. */
  waiting: BaseEvent | null = null;
  visible = true;
  /** Those who want to be called once a frame. */
  private readonly _listeners = new Set<NodeListener>();

  constructor(readonly viewCore: BaseCore) {}

  show_text(line: Line): void {
    this._show(line);
  }

  show_aside(line: Line): void {
    this._show(line);
  }

  show_cg(line: Line): void {
    this._show(line);
  }

  show_text_middle(line: Line): void {
    this._show(line);
  }

  show_text_diff(choice: BaseEvent): void {
    this.waiting = choice;
  }

  tap(): void {
    const line = this.waiting;
    this.waiting = null;
    if (line) line.finish = true;
  }

  choose(option: number): void {
    (this.waiting as BranchCommand).selectIndex = option;
    this.tap();
  }

  update(): void {
    for (const listener of this._listeners) listener();
  }

  addEventListener(_type: string, listener: NodeListener): void {
    this._listeners.add(listener);
  }

  removeEventListener(_type: string, listener: NodeListener): void {
    this._listeners.delete(listener);
  }

  dispose(): void {
    this._listeners.clear();
  }

  save(): undefined {}

  /** What the saved node shows waits for the reader again; conditions and loops decide once more. */
  restore(record: { curSid: string }, _isEnd?: boolean, done?: () => void): undefined {
    this.viewCore.refreshCurCmd(record.curSid);
    const command = this.viewCore.current_cmd;
    if (command && !DECIDING.has(command.code)) this.waiting = command;
    done?.();
  }

  restoreRealData(): void {}

  private _show(line: Line): void {
    this.lines.push(line.text ?? '');
    line.showComplete = true;
    if (this.isPatient) this.waiting = line;
    else line.finish = true;
  }
}
