/*
 * Checks what `host` passes on to the functions an app puts on the global object, and what it does
 * where they are lacking. A fake app records its calls as a name followed by arguments, which the
 * tests compare with what was asked of `host`.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { fakeHost } from '../../tests/kit/fakeHost';
import { host } from './host';

afterEach(() => vi.unstubAllGlobals());

const listener = () => {};
const element = { kind: 'picture' };

it.each<[what: string, call: () => void, reaches: unknown[]]>([
  [
    'insets as works have them: left, right, top, bottom',
    () => host.SAL_ninePartDivide(element, [1, 2, 3, 4], 50, 60),
    ['SAL_ninePartDivide', element, [3, 4, 1, 2], 50, 60],
  ],
  ['the end of a stretching', () => host.SAL_ninePartDivide(element), ['SAL_ninePartDivide', element]],
  ['an address alone', () => host.SAL_openWebView('http://a'), ['SAL_openWebView', 'http://a', 'http://a']],
  ['a stored text', () => host.SALlocalStorage.setItem('a', 'b'), ['SAL_setStorage', 'a', 'b']],
  ['the wheel', () => host.SAL_addWheel(element, listener), ['SAL_addWheel', element, listener]],
  ['all else as it is', () => host.SAL_setPosition(element, 1, 2), ['SAL_setPosition', element, 1, 2]],
])('hands on %s', (_what, call, reaches) => {
  // The expected record starts with the function's name, so each row also says which function to
  // fake.
  const name = reaches[0] as string;
  const app = fakeHost({ [name]: () => {} });
  call();
  expect(app.calls).toEqual([reaches]);
});

it('does without what an app lacks, and uses its own storage', () => {
  const getItem = vi.fn();
  vi.stubGlobal('SALlocalStorage', { getItem });
  // These four are optional in an app: the calls pass by not throwing.
  host.SAL_addWheel(element, listener);
  host.SAL_removeWheel(element, listener);
  host.SAL_addTouchHover(element, listener);
  host.SAL_removeTouchHover(element, listener);
  host.SALlocalStorage.getItem('a', listener);
  expect(getItem).toHaveBeenCalledWith('a', listener);
  // Without the app's clock the answer is `Date.now()`. The bound tells milliseconds since 1970
  // from a count that starts with the page.
  expect(host.SAL_wallTime()).toBeGreaterThan(Date.UTC(2020));
});

it('tells only the present listener whether the app is hidden', () => {
  const app = fakeHost({ SAL_setVisibleChangeListener: () => {} });
  const [first, second] = [vi.fn(), vi.fn()];
  host.SAL_setVisibleChangeListener(first);
  host.SAL_setVisibleChangeListener(second);
  const tell = app.callback('SAL_setVisibleChangeListener');
  tell(true);
  host.SAL_setVisibleChangeListener(null);
  tell(false);
  // The app is called once for three settings, since the listener it holds looks up the present
  // one. `true` therefore reaches the second alone, and `false` nobody after the null.
  expect([app.calls.length, first.mock.calls, second.mock.calls]).toEqual([1, [], [[true]]]);
});
