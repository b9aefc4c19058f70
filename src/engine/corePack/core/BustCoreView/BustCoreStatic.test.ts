/*
 * Checks that measures taken at 750 by 1334 outlast a later change of WindowStatic to 300 by 300.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { WindowStatic } from '../../../root/WindowStatic';
import { BustCoreStatic } from './BustCoreStatic';

afterEach(() => {
  // Goes before the reset, which would otherwise read the stubbed size again.
  vi.unstubAllGlobals();
  WindowStatic.reset();
});

it('keeps the size of the start when the screen changes', () => {
  vi.stubGlobal('windowInfo', { width: 750, height: 1334 });
  WindowStatic.reset();
  BustCoreStatic.reset();
  WindowStatic.resetWH(300, 300);
  expect([BustCoreStatic.SCREEN_WIDTH, BustCoreStatic.SCREEN_HEIGHT]).toEqual([750, 1334]);
});
