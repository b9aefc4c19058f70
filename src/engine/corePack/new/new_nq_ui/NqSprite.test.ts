/*
 * Draws sprites on a small stage and reads its pixels back, to check how frames of a sheet are cut
 * and placed, and that a lost sheet holds nothing up. Each test opens its own stage with its files
 * given in memory. `load` has to come before a sprite names a sheet, as it registers the scene's
 * sheets and lets the stage run on until they are settled.
 */
import { createCanvas } from '@napi-rs/canvas';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import { type MarkupStage, openMarkupStage, registerMarkup } from '../../../../../tests/kit/views/markup';
import { host } from '../../../sal/host';
import { beginLeisure } from '../../../utils/leisure';
import { Render } from '../components/Render';
import { NqSpriteSheetMgr } from '../sprite_sheet/NqSpriteSheetMgr';
import { NqSprite } from './NqSprite';

const SIDE = 100;
let opened: MarkupStage;

/** Red on the left, green on the right. */
function sheetPicture(): Uint8Array {
  const canvas = createCanvas(40, 20);
  const context = canvas.getContext('2d');
  context.fillStyle = '#f00';
  context.fillRect(0, 0, 20, 20);
  context.fillStyle = '#0f0';
  context.fillRect(20, 0, 20, 20);
  return canvas.toBuffer('image/png');
}

/**
 * The 20 by 20 cut stands at 5, 10 in a box of 30 by 40, so it covers 5 to 25 across and 10 to 30
 * down.
 */
const frame = { y: 0, w: 20, h: 20, offX: 5, offY: 10, sourceW: 30, sourceH: 40 };
const table = { file: 's.png', frames: { red: { ...frame, x: 0 }, green: { ...frame, x: 20 } } };

beforeEach(async () => {
  // The sheets are held statically and would otherwise pass from one test to the next.
  NqSpriteSheetMgr.dic.clear();
  const files = {
    'http://a/s.png': sheetPicture(),
    'http://a/s.json': JSON.stringify(table),
    'http://a/blue.png': coloredPicture('#00f', 20, 20),
  };
  opened = await openMarkupStage({ width: SIDE, height: SIDE, files });
});
afterEach(() => opened.stage.close());

/**
 * Gives how often the callback ran, so 1 also rules out a second call.
 */
const load = async (sheets: string) => {
  const done = vi.fn();
  Render.loadSource(registerMarkup('test', { sheets }), done);
  await opened.stage.frames(5);
  return done.mock.calls.length;
};

/**
 * Names the first channel at full strength: [0, 255, 0] has it at index 1, hence "green". Without
 * one the index is -1 and the answer "nothing".
 */
function colorAt(x: number, y: number): string {
  const at = (y * SIDE + x) * 4;
  const channels = [...opened.stage.pixels().subarray(at, at + 3)];
  return ['red', 'green', 'blue'][channels.indexOf(255)] ?? 'nothing';
}

it('shows frames of a sheet in their boxes, and whole pictures after them', async () => {
  expect(await load('<dataSource name="s" imgUrl="http://a/s.png" jsonUrl="http://a/s.json"/>')).toBe(1);
  beginLeisure();
  await opened.stage.frames(3);
  const sprite = opened.show(new NqSprite());
  const loaded = vi.fn();
  sprite.addEventListener('loadcomplete', loaded);
  // Only the first two parts between the "@" count. The node is 25 wide at once: offset 5 plus the
  // cut's 20.
  sprite.src = 'url:s@green@ignored';
  // Nobody ever measures the whole sheet.
  expect(host.SAL_getElementWidth(sprite.node)).toBe(25);
  await opened.stage.frames(3);
  // Points just outside and just inside the cut's edges; green instead of red proves that the cut
  // starts at 20 in the sheet.
  expect([colorAt(4, 11), colorAt(6, 11), colorAt(24, 29), colorAt(26, 11)]).toEqual([
    'nothing',
    'green',
    'green',
    'nothing',
  ]);
  expect([sprite.width, sprite.height, loaded.mock.calls]).toEqual([30, 40, [[true]]]);
  // A plain address must lose the frame's offset and cut: 1, 1 was empty before and is blue now.
  // The load notice isn't repeated.
  sprite.src = 'http://a/blue.png';
  await opened.stage.frames(3);
  expect([colorAt(1, 1), colorAt(19, 19), loaded.mock.calls.length]).toEqual(['blue', 'blue', 1]);
});

it('goes on without a frame or a sheet that can not be had', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(await load('<dataSource name="lost" imgUrl="http://a/no.png" jsonUrl="http://a/no.json"/>')).toBe(1);
  const sprite = opened.show(new NqSprite());
  const loaded = vi.fn();
  sprite.addEventListener('loadcomplete', loaded);
  sprite.src = 'url:lost@red';
  await opened.stage.frames(2);
  // Whoever waits for the notice goes on even though no picture came.
  expect(loaded).toHaveBeenCalledTimes(1);
  warn.mockRestore();
});
