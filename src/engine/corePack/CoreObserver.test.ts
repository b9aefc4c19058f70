import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fakeHost } from '../../../tests/kit/fakeHost';
import { NqCommon } from '../sal/NqCommon';
import { upper } from '../upper';
import { CoreObserver } from './CoreObserver';

const shown = vi.fn();

beforeEach(() => {
  fakeHost();
  shown.mockClear();
  CoreObserver.instance.watchToast(vi.fn());
  CoreObserver.instance.watchToast(shown);
});

afterEach(() => {
  NqCommon.isQuickSkip = false;
  CoreObserver.instance.dispose();
  vi.unstubAllGlobals();
});

it('shows centred toasts one after another and the others at once', () => {
  const observer = CoreObserver.instance;
  observer.toast('one', 500, 'center');
  observer.toast('two', 600, 'center');
  observer.toast('aside', 700);
  expect(shown.mock.calls).toEqual([
    ['one', 500, 'center'],
    ['aside', 700, ''],
  ]);
  observer.clearTop();
  observer.clearTop();
  observer.toast('three', 800, 'center');
  expect(shown.mock.calls.slice(2)).toEqual([
    ['two', 600, 'center'],
    ['three', 800, 'center'],
  ]);
});

it('drops centred toasts in fast-forward unless they are forced', () => {
  NqCommon.isQuickSkip = true;
  CoreObserver.instance.toast('lost', 500, 'center');
  CoreObserver.instance.toast('kept', 500, 'center', true);
  expect(shown.mock.calls.map(([msg]) => msg)).toEqual(['kept']);
});

it('hands the same question to its view and its sender', () => {
  const view = vi.fn();
  CoreObserver.instance.watchConfrim(view);
  const confirm = CoreObserver.instance.confirm('title', 'really?', 'no', 'yes');
  expect(view.mock.calls[0][0]).toBe(confirm);
  expect(confirm).toMatchObject({ title: 'title', msg: 'really?', leftBtnTitle: 'no', rightBtnTitle: 'yes' });
});

it('fades for 800 ms unless told otherwise, and reaches nobody from before its end', () => {
  const change = vi.fn();
  CoreObserver.instance.watchChapterChange(change);
  CoreObserver.instance.dispachChangerChange('7');
  expect(change).toHaveBeenCalledWith('7', undefined, undefined, { fadeInTime: 800, fadeOutTime: 800 });
  CoreObserver.instance.dispose();
  expect(upper.coreObserver).toBeUndefined();
  CoreObserver.instance.dispachChangerChange('8');
  expect(change).toHaveBeenCalledTimes(1);
});
