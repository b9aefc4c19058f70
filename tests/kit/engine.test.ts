/*
 * Provokes an error inside the separately built engine script and looks up the source line behind
 * each stack frame, which works only if positions in the bundle are mapped back to the TypeScript
 * files.
 */
import { readFileSync } from 'node:fs';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { loadEngine } from './engine';
import { openStage, type Stage } from './Stage';

let stage: Stage;

beforeEach(async () => {
  stage = await openStage();
});

afterEach(() => stage.close());

it('an error deep in the engine names the files and lines on its way', async () => {
  const { VarCompare } = await loadEngine();
  const trace = traceOf(() => new VarCompare({ conditions: [null] } as never).init());
  const lines = [...trace.matchAll(/\((.+\.ts):(\d+):\d+\)/g)].map(
    ([, path, line]) => readFileSync(path, 'utf8').split('\n')[Number(line) - 1],
  );
  // Stacks begin with the innermost call, so this skips the throwing frame and takes its two
  // nearest callers.
  expect(lines.slice(1, 3)).toEqual([
    expect.stringContaining('this.conditionArr = '),
    expect.stringContaining('new CompareItem('),
  ]);
});

function traceOf(act: () => unknown): string {
  try {
    act();
    return '';
  } catch (error) {
    return (error as Error).stack!;
  }
}
