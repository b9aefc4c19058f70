import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { base64Encode, baseDecode } from '../../../../codec/base64';
import { type FakeHost, fakeHost } from '../../../../tests/kit/fakeHost';
import { packageSettings } from '../../../packageSettings';
import { BiweeklyData } from './BiweeklyData';
import { ProjectMgr } from './ProjectMgr';

const EDITOR = 'https://editor.example';

let host: FakeHost;
let storage: Map<string, string>;
let receive: (message: { origin: string; data: unknown }) => void;

beforeEach(() => {
  vi.useFakeTimers();
  ProjectMgr.projectId = '7';
  packageSettings.embeddingOrigin = EDITOR;
  storage = new Map();
  host = fakeHost({
    SAL_getStorage: (key, callback) => callback(storage.get(key)),
    SAL_setStorage: (key, text) => Boolean(storage.set(key, text)),
    SAL_setTimeout: (run, delay) => setTimeout(run!, delay) as unknown as number,
  });
  vi.stubGlobal('addEventListener', (_name: string, listener: typeof receive) => {
    receive = listener;
  });
});

afterEach(() => {
  BiweeklyData.instance.dispose();
  ProjectMgr.projectId = '0';
  packageSettings.embeddingOrigin = '';
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const stored = () => JSON.parse(baseDecode(storage.get('save_plus_value_7')!));

/** The next use is that of another run. */
function startAgain(): BiweeklyData {
  BiweeklyData.instance.dispose();
  return BiweeklyData.instance;
}

it('changes within a second are written together, and read by the next run', () => {
  const values = BiweeklyData.instance;
  values.setValue(1, 1);
  vi.advanceTimersByTime(600);
  values.setValue(2, 2);
  vi.advanceTimersByTime(399);
  expect(host.of('SAL_setStorage')).toHaveLength(0);
  vi.advanceTimersByTime(1);
  expect(stored()).toEqual({ uid: '0', projectId: '7', plat: 0, fileStr: '{"1":1,"2":2}' });
  values.setValue(1, 3);
  vi.advanceTimersByTime(1000);
  expect(host.of('SAL_setStorage')).toHaveLength(2);
  const next = startAgain();
  expect([next.getValue(1), next.getValue('2'), next.getValue(3)]).toEqual([3, 2, null]);
});

it.each(['no record', '{"fileStr":"{broken"}', '{"fileStr":"null"}', '{}'])('%s gives no values', text => {
  storage.set('save_plus_value_7', base64Encode(text));
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(startAgain().getValue(1)).toBeNull();
});

it('only the editor page has the values forgotten', () => {
  const clear = { funcName: 'clearPlusInt' };
  const values = BiweeklyData.instance;
  values.setValue(1, 1);
  for (const message of [
    { origin: 'https://other.example', data: JSON.stringify(clear) },
    { origin: EDITOR, data: JSON.stringify({ funcName: 'other' }) },
    { origin: EDITOR, data: 'no JSON' },
    { origin: EDITOR, data: null },
  ]) {
    receive(message);
    expect(values.getValue(1)).toBe(1);
  }
  for (const data of [JSON.stringify(clear), { data: clear }]) {
    values.setValue(1, 1);
    receive({ origin: EDITOR, data });
    expect([values.getValue(1), stored().fileStr]).toEqual([null, 'null']);
  }
});
