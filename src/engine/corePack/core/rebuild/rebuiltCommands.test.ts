/*
 * Feeds bare command codes to `commandsToRepeat` and compares the codes that survive, so no core
 * or view is needed. The answer depends on the command's sid, on the purpose and on two static
 * flags of `NqCommon`, which are put down after each test.
 */
import { afterEach, expect, it } from 'vitest';
import { NqCommon } from '../../../sal/NqCommon';
import type { CommandRecord } from '../../createScript/chapterScript';
import { commandsToRepeat, type RebuildPurpose } from './rebuiltCommands';

const NODE = 'node';

afterEach(() => {
  NqCommon.isStoreBack = false;
  NqCommon.recordMode = false;
});

/** The codes that run again of one command each, passed earlier on the way or standing at the node itself. */
function repeated(codes: number[], purpose?: RebuildPurpose, sid = 'earlier'): number[] {
  // Record mode drops 118 only where `is_free_select` is set, so the last test needs it here.
  const cmds: CommandRecord[] = codes.map(code => ({ code, argv: { is_free_select: 1 }, sid }));
  return commandsToRepeat({ sid: NODE, cmds }, purpose).map(({ code }) => code);
}

const VALUES = [120, 121, 1001, 6043, 6044, 6045, 6046, 6047, 6048, 6049, 6050];

it('does nothing again that was played, drawn or left behind', () => {
  expect(repeated([701, 203, 666, 117, 2001, 2004, 2007, 6020, 501, 503])).toEqual([501, 503]);
  // The reader left the story while this scene was open.
  expect(repeated([6020], {}, NODE)).toEqual([6020]);
  expect(repeated([203, 666, 117], { isEnd: true }, NODE)).toEqual([]);
});

// The node's own 120 is left out unless `isEnd` asks for it; the other codes don't care where they
// stand. `ignoreSetVar` outweighs `isEnd`: both together leave nothing.
it.each([
  { purpose: {}, earlier: VALUES, own: VALUES.slice(1) },
  { purpose: { ignoreSetVar: true }, earlier: [], own: [] },
  { purpose: { isRender: true }, earlier: [], own: [] },
  { purpose: { isEnd: true }, earlier: VALUES, own: VALUES },
  { purpose: { ignoreSetVar: true, isEnd: true }, earlier: [], own: [] },
])('counts values once with $purpose', ({ purpose, earlier, own }) => {
  expect(repeated(VALUES, purpose)).toEqual(earlier);
  expect(repeated(VALUES, purpose, NODE)).toEqual(own);
});

it('offers chapters only where the reader can choose one', () => {
  expect(repeated([118])).toEqual([118]);
  NqCommon.recordMode = true;
  expect(repeated([118, 120, 121])).toEqual([121]);
  NqCommon.recordMode = false;
  NqCommon.isStoreBack = true;
  // `isEnd` doesn't bring 120 back, because the flags are asked before it.
  expect(repeated([118, 120, 121], { isEnd: true })).toEqual([121]);
});
