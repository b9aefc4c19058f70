import { int } from '../runtime/int';
/** A block that is open at the story's position. */
export interface IndentRecord {
  /** Its form in saves: the kind and its numbers, "|" behind each. */
  saveText(): string;
}

/** A condition. */
export class IFInfo implements IndentRecord {
  /** Where the story goes on behind it. */
  constructor(readonly finishJumpIndex: number) {}

  saveText(): string {
    return fields(0, this.finishJumpIndex);
  }
}

/** A loop. */
export class LoopInfo implements IndentRecord {
  /** Behind its head, and behind its end. */
  constructor(
    readonly loopindex: number,
    readonly breakindex: number,
  ) {}

  saveText(): string {
    return fields(1, this.loopindex, this.breakindex);
  }
}

/** A choice. */
export class BranchInfo implements IndentRecord {
  /** Where each option begins, and where the story goes on behind them all. */
  constructor(
    readonly choiceIndex: readonly number[],
    readonly finishIndex: number,
  ) {}

  saveText(): string {
    return fields(2, this.choiceIndex.length, ...this.choiceIndex, this.finishIndex);
  }
}

const fields = (...numbers: number[]) => numbers.map(number => `${number}|`).join('');

/** Nothing for a kind that this player doesn't know. */
export function recordOf(text: string): IndentRecord | undefined {
  const [kind, ...rest] = text.split('|').map(int);
  if (kind === 0) return new IFInfo(rest[0]);
  if (kind === 1) return new LoopInfo(rest[0], rest[1]);
  return kind === 2 ? new BranchInfo(rest.slice(1, rest[0] + 1), rest[rest[0] + 1]) : undefined;
}
