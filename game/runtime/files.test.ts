import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { bareGame } from '../../tests/kit/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import type { OByteReader } from '../data/OByteReader';
import { fileListFato, hasFileItem, ORead } from './files';
import { rt } from './globals';

let stage: Stage;
let answers: number[];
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
  for (const path of ['graphics///ui/box.png', 'constructor', '', undefined]) {
    expect(fileListFato(path)).toBe('');
    expect(hasFileItem(path)).toBe(false);
  }
});

it('a work in a folder finds its own files alone', () => {
  rt.localProjectPath = '/works/snow';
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
  expect(counted).toHaveBeenCalledTimes(2);
});

it('failed reads are tried again, five in a run', async () => {
  answers = [500, 500, 200, 500, 500, 500, 404];
  vi.stubGlobal(
    'SAL_request',
    (...[, , , callback]: [string, string, string, (...given: unknown[]) => void]) => {
      const status = answers.shift();
      callback(status, status === 200 ? new Uint8Array([7, 0, 0, 0]).buffer : undefined);
    },
  );
  const first = vi.fn<(reader: OByteReader | null) => void>();
  ORead('story.bin', first);
  await stage.wait(5100);
  expect(first.mock.lastCall?.[0]?.readInt32()).toBe(7);
  const second = vi.fn();
  ORead('lost.bin', second);
  await stage.wait(7600);
  expect(second).toHaveBeenCalledExactlyOnceWith(null);
  expect(rt.read).toBeNull();
  expect(alerts.map(text => text.match(/\d/)?.[0])).toEqual(['1', '2', '3', '4', '5']);
});

it('a file that the work lacks is answered at once', () => {
  const read = vi.fn();
  ORead(fileListFato('data/none.bin'), read);
  expect(read).toHaveBeenCalledExactlyOnceWith(null);
});
