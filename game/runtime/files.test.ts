/*
 * Checks how paths of a work lead to addresses, when traffic is counted, and how a lost file is
 * asked for again. Each test gets a new stage and a bare game with two files. Functions stubbed on
 * the global object reach the code under test because `host` looks them up there at each call.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import type { OByteReader } from '../data/OByteReader';
import { fileListFato, hasFileItem, ORead } from './files';
import { rt } from './globals';
import type { host } from './host';
import { setWindowLine } from './hostCallbacks';

let stage: Stage;
const alerts: string[] = [];
beforeEach(async () => {
  stage = await openStage({ files: { 'story.bin': new Uint8Array([7, 0, 0, 0]) } });
  bareGame(stage, { files: { 'data/game.bin': 'story.bin', 'graphics/ui/box.png': 'box.png' } });
  alerts.length = 0;
  vi.stubGlobal('SAL_alert', (text: string) => alerts.push(text));
});
afterEach(() => {
  vi.unstubAllGlobals();
  stage.close();
});

it('files are found however their path is written', () => {
  for (const path of ['Graphics\\UI\\box.png', 'graphics//ui/BOX.png']) {
    expect(fileListFato(path)).toBe('box.png');
    expect(hasFileItem(path)).toBe(true);
  }
  // One pass turns "///" into "//", not "/", so the first path matches no entry. "constructor"
  // would be found if the list were a plain object instead of a Map.
  for (const path of ['graphics///ui/box.png', 'constructor', '', undefined]) {
    expect(fileListFato(path)).toBe('');
    expect(hasFileItem(path)).toBe(false);
  }
});

it('a work in a folder finds its own files alone', () => {
  rt.localProjectPath = '/works/snow';
  // The stub says yes to every path, so the empty answers below come from the check for ".."
  // alone, which runs after backslashes have become slashes.
  vi.stubGlobal('isLocalFileExist', () => true);
  expect(fileListFato('Data/Game.bin')).toBe('/works/snow/data/game.bin');
  expect(fileListFato('..\\secret.txt')).toBe('');
  expect(hasFileItem('data/../../secret.txt')).toBe(false);
});

it('traffic counts until the host holds a file, and for the story file always', () => {
  const counted = vi.spyOn(rt.countServer, 'submitAllFlow');
  vi.stubGlobal('SAL_checkSRCPreloaded', () => false);
  fileListFato('graphics/ui/box.png');
  vi.stubGlobal('SAL_checkSRCPreloaded', () => true);
  fileListFato('graphics/ui/box.png');
  fileListFato('data/game.bin');
  // The picture counts 1 while it isn't held and 0 once it is; the story file counts 1 although
  // it's held.
  expect(counted).toHaveBeenCalledTimes(2);
});

describe('a file that gets lost', () => {
  /** Seconds at which it was asked for. */
  let asked: number[];
  let isLost: boolean;
  beforeEach(() => {
    [asked, isLost] = [[], true];
    vi.stubGlobal('SAL_request', (...[, , , answer]: Parameters<typeof host.SAL_request>) => {
      asked.push(Math.round(stage.machine.clock.now() / 1000));
      // Some apps answer twice.
      for (let times = 0; times < 2; times++) {
        if (isLost) answer?.(-1);
        else answer?.(200, new Uint8Array([7, 0, 0, 0]).buffer);
      }
    });
  });

  it('is asked for after longer and longer pauses, and at once when the network is back', async () => {
    const read = vi.fn<(reader: OByteReader | null) => void>();
    ORead('story.bin', read);
    await stage.wait(65_000);
    // The pauses are 1, 2, 4, 8, 16 and then 30 seconds, the longest. If the second of two answers
    // counted too, the pause would double twice and the second request would come at 2 seconds.
    expect(asked).toEqual([0, 1, 3, 7, 15, 31, 61]);
    // Six requests were repeated, but only five are told to the reader; the sixth is just logged.
    expect(alerts.map(text => text.match(/\d/)?.[0])).toEqual(['1', '2', '3', '4', '5']);
    setWindowLine(true);
    // The next request was due at 91 seconds. The network's return brings it forward to 65 and
    // sets the pause back to 1 second.
    expect(asked.slice(7)).toEqual([65]);
    // Stops at 65.9 seconds, just before the request at 66, so that this one is the first to
    // succeed.
    await stage.wait(900);
    isLost = false;
    await stage.wait(200);
    expect(asked.slice(8)).toEqual([66]);
    expect(read).toHaveBeenCalledOnce();
    expect(read.mock.lastCall?.[0]?.readInt32()).toBe(7);
    setWindowLine(true);
    await stage.wait(60_000);
    expect(asked).toHaveLength(9);
  });

  it('is forgotten when the player is left', async () => {
    const read = vi.fn();
    ORead('story.bin', read);
    // A copy is enough to make another run: `Wanted` compares `rt.tv` by identity, and finds the
    // difference before it asks again.
    rt.tv = { ...rt.tv } as typeof rt.tv;
    isLost = false;
    setWindowLine(true);
    await stage.wait(60_000);
    expect([asked, read.mock.calls]).toEqual([[0], []]);
  });
});

it('a file that the work lacks is answered at once', () => {
  const read = vi.fn();
  ORead(fileListFato('data/none.bin'), read);
  // An unknown path gives an empty address, for which `ORead` calls back before it returns, so
  // there is nothing to wait for.
  expect(read).toHaveBeenCalledExactlyOnceWith(null);
});
