import { afterEach, expect, it, vi } from 'vitest';
import { fakeHost } from '../../../tests/kit/fakeHost';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import { LoadState, LoadStepGroupInfo } from './LoadStepGroupInfo';

type Report = (progress: number, item?: { success: boolean; url: string }) => void;

afterEach(() => {
  fakeUpper({ audioMgr: undefined });
  vi.unstubAllGlobals();
});

function step(img: string[], sound: string[] = []): LoadStepGroupInfo {
  const taken = LoadStepGroupInfo.take();
  taken.setResInfo({ img, sound, scene: [], chapterData: [] });
  return taken;
}

it('is complete when every kind is, and tells of the last report', async () => {
  const reports: Report[] = [];
  fakeHost({ SAL_preload: (_canvas, _urls, callback) => void reports.push(callback as Report) });
  fakeUpper({ audioMgr: { loadVoice: async () => 'success' } });
  const [done, failed] = [vi.fn(), vi.fn()];
  const loaded = step(['a.png'], ['b.mp3']);
  loaded.load(done, failed);
  await new Promise(setImmediate);
  reports[0](0.5, { success: false, url: 'a.png' });
  expect([loaded.state, done.mock.calls.length]).toEqual([LoadState.LoadingError, 0]);
  reports[0](1);
  expect([loaded.state, done.mock.calls.length]).toEqual([LoadState.LoadingComplete, 1]);
  expect(failed).toHaveBeenCalledOnce();
  loaded.clear();
});

it('hears nothing of an earlier load when it is used again', () => {
  const reports: Report[] = [];
  fakeHost({ SAL_preload: (_canvas, _urls, callback) => void reports.push(callback as Report) });
  const first = step(['early.png']);
  first.load();
  first.clear();
  const second = step(['late.png']);
  const done = vi.fn();
  second.load(done);
  reports[0](1);
  expect([second === first, done.mock.calls.length]).toEqual([true, 0]);
  reports[1](1);
  expect(done).toHaveBeenCalledOnce();
  second.clear();
});
