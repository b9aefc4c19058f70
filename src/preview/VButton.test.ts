/*
 * Presses the hand-test buttons on a fake page and checks their labels, their places and what
 * reaches the app's object.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { fakeReader } from '../../tests/kit/fakeReader';
import type { PelBox } from './appObjects';
import { ToolAndriod } from './ToolAndriod';

afterEach(() => vi.unstubAllGlobals());

it('lays out a row of buttons that reach the app', () => {
  fakeReader();
  const buttons: HTMLButtonElement[] = [];
  windowInfo.document = {
    createElement: () => ({ style: {} }),
    body: { append: (button: HTMLButtonElement) => buttons.push(button) },
  };
  const asked: unknown[] = [];
  // Keeps only the first argument, so like, favour and share leave 1, 2 and 3, while the login
  // leaves its page name.
  const ask = (what: unknown): void => {
    asked.push(what);
  };
  windowInfo.pel_box = { openAndroidFun: ask, jumpAndroidController: ask } as unknown as PelBox;

  new ToolAndriod().initTest();
  for (const button of buttons) button.onclick!({} as PointerEvent);
  expect(buttons.map(button => button.textContent)).toEqual(['点赞', '收藏', '分享', '登录']);
  expect(new Set(buttons.map(button => button.style.left)).size).toBe(4);
  expect(asked).toEqual([1, 2, 3, 'androidLogin']);
});
