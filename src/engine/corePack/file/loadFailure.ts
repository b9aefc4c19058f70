import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import { WHILE_SEEN, Wish } from '../../sal/Wish';
import { upper } from '../../upper';
import { type Confirm, CoreObserver } from '../CoreObserver';
import { StoryChange } from '../StoryChange';

/** What the reader and the log are told of a file that can't be used. The address may have a query. */
export function brokenFile(name: string): Error {
  return new Error(`${name.split('?')[0].split('/').at(-1)} 无法读取`);
}

/** A way on that the reader is offered. */
export interface WayOn {
  title: string;
  go: () => void;
}

/**
 * Tells the reader that something didn't load, and why; the loading screen gives way to the question. Should `missing` come
 * meanwhile, nobody has to answer. Another change of the story takes the question back.
 */
export function askAfterFailure(
  message: string,
  error: unknown,
  again: () => void,
  other?: WayOn,
  missing?: () => Promise<unknown>,
): Confirm {
  const reason = describeFailure(error);
  console.error(`${message}${reason}`);
  PublicWatch.instance.observe.notice(PublicWatch.FILE_LOAD_FINISH);
  const text = `${message}请检查网络后重试。\n${reason}`;
  let isOver = false;
  const end = () => {
    isOver = true;
    question.show = false;
  };
  const answer = (act?: () => void) => () => {
    if (isOver) return;
    end();
    act?.();
  };
  const [left, right] = [answer(again), other && answer(other.go)];
  const question = CoreObserver.instance.confirm('提示', text, '重试', other?.title ?? '', left, right);
  StoryChange.untilNext(end);
  if (missing) awaitMissing(missing, () => isOver, left);
  if (NqCommon.recordMode) upper.videoMgr?.answer(question, left);
  return question;
}

function awaitMissing(ask: () => Promise<unknown>, isOver: () => boolean, come: () => void): void {
  const wish = new Wish(() => {
    if (isOver()) return;
    ask().then(
      () => {
        wish.come();
        come();
      },
      () => wish.lose(),
    );
  }, WHILE_SEEN);
  wish.lose();
}

/** Failures are errors, or records of the engine's own codes, some of them without a word. */
export function describeFailure(error: unknown): string {
  const { message, msg, code } = (error ?? {}) as { message?: string; msg?: string; code?: number };
  return String(message ?? msg ?? code ?? error);
}
