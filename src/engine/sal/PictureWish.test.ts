import { afterEach, expect, it, vi } from 'vitest';
import { fakeHost } from '../../../tests/kit/fakeHost';
import { PictureWish } from './PictureWish';

afterEach(() => vi.unstubAllGlobals());

it('pictures that got lost come once each with the first of them, also from a host that answers before it returns', () => {
  let isOnline = false;
  const answers = new Map<object, () => void>();
  const timers: (() => void)[] = [];
  fakeHost({
    SALSprite: (_url, onLoaded, onFailed) => {
      const element = { kind: 'picture' };
      answers.set(element, () => (isOnline ? onLoaded : onFailed)?.());
      return element;
    },
    SAL_resetElement: element => answers.get(element!)?.(),
    SAL_setTimeout: callback => timers.push(callback!),
  });
  const come: string[] = [];
  for (const url of ['a', 'b', 'c']) {
    const picture = PictureWish.make('', () => come.push(url), null, false);
    PictureWish.change(picture, url);
    answers.get(picture)!();
  }
  isOnline = true;
  timers[0]();
  expect(come.sort()).toEqual(['a', 'b', 'c']);
});
