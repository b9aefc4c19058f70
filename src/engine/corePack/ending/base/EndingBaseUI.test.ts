/*
 * Builds a page from a small description on a tablet-like screen and compares its elements with
 * boxes worked out by hand. The description has one element for each way of sizing an image,
 * besides a text, a button and a group. A page reads the atlas address while it is constructed, so
 * `open` sets the static data first, and `afterEach` clears it.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import { openStage, type Stage } from '../../../../../tests/kit/Stage';
import { LCanvas } from '../../../root/LCanvas';
import type { LSprite } from '../../../root/LSprite';
import { UIData } from '../../file/UIData';
import type { EndingBtn } from '../component/EndingBtn';
import { EndingBaseUI } from './EndingBaseUI';
import type { PageLayout } from './endingLayout';

const SCREEN = { width: 1536, height: 2048 };
/**
 * The screen is wider in proportion than the design of 1080 by 1920, so its height sets the scale:
 * 2048 / 1920 is about 1.067. The design area is then 1152 pixels wide, with 192 left over on
 * either side.
 */
const SCALE = 2048 / 1920;
/** Left of the design area, in pixels. */
const MARGIN = (1536 - 1080 * SCALE) / 2;

/**
 * The atlas is 120 by 30 and holds two such pictures side by side; the button's second one starts
 * at x 60.
 */
const src = { x: 0, y: 0, w: 60, h: 30 };
const layout: PageLayout = {
  veil: { common_type: 1, src, sizeGrid: [4, 4, 4, 4], percentWidth: 100, percentHeight: 50 },
  body: {
    common_type: 3,
    plain: { common_type: 1, src, x: 100, y: 200 },
    card: { common_type: 1, src, x: 100, y: 200, sizeGrid: [4, 4, 4, 4], width: 300, height: 400 },
    head: { common_type: 1, x: 100, y: 200, width: 50, height: 50 },
  },
  title: { common_type: 2, text: 'Home', textColor: '#ffffff', textSize: 40, center: 0, y: 500 },
  ok: {
    common_type: 0,
    x: 100,
    y: 200,
    choose_src: src,
    no_choose_src: { ...src, x: 60 },
    text: { text: 'OK', fontSize: 10, fontColor: '#ffffff' },
  },
};

class Page extends EndingBaseUI {
  declare isReady: boolean;

  constructor() {
    super();
    this.init(layout);
  }

  override childrenCreated(): void {
    this.isReady = true;
  }

  /**
   * Elements become members only at run time, so the compiler doesn't know their names.
   */
  part<Part = LSprite>(name: string): Part {
    return (this as unknown as Record<string, Part>)[name];
  }
}

let stage: Stage;
let root: LCanvas;

beforeEach(async () => {
  stage = await openStage({ ...SCREEN, files: { 'atlas.png': coloredPicture('#fff', 120, 30) } });
  root = new LCanvas('stage', SCREEN.width, SCREEN.height);
});
afterEach(() => {
  UIData.endingUiData = null;
  root.dispose();
  stage.close();
});

function open(picUrl: string): Page {
  UIData.endingUiData = { picUrl, QRCode: {} };
  const page = new Page();
  root.addChild(page);
  return page;
}

/** Left, top, width and height in pixels. */
const boxOf = (part: LSprite) =>
  [part.x * SCREEN.width, part.y * SCREEN.height, part.spWidth, part.spHeight].map(Math.round);

it('puts each element where the description has it, on any screen', async () => {
  const page = open('atlas.png');
  // Even with nothing to load, readiness comes through a promise, thus after the constructor.
  expect(page.isReady).toBeUndefined();
  await stage.frames(3);
  expect(page.isReady).toBe(true);
  // For x that is 192 + 106.67, rounded to 299, and for y 213. The group adds nothing of its own,
  // so elements inside it use the same coordinates.
  const [x, y] = [Math.round(MARGIN + 100 * SCALE), Math.round(200 * SCALE)];
  expect(boxOf(page.part('veil'))).toEqual([0, 0, 1536, 1024]);
  expect(boxOf(page.part('plain'))).toEqual([x, y, 64, 32]);
  expect(boxOf(page.part('card'))).toEqual([x, y, 320, 427]);
  expect(boxOf(page.part('head')).slice(0, 2)).toEqual([x, y]);
  // The middle has to be at 1536 / 2 = 768; the precision of -1 allows less than 5 pixels of
  // difference.
  const [left, , width] = boxOf(page.part('title'));
  expect(left + width / 2).toBeCloseTo(768, -1);
});

it('keeps the caption of a button in its middle', async () => {
  const button = open('atlas.png').part<EndingBtn>('ok');
  await stage.frames(3);
  const { text } = button;
  const middle = () => [text!.x * SCREEN.width + text!.width / 2, text!.y * SCREEN.height + text!.height / 2];
  const [x, y] = middle();
  // Half of the 60 by 30 picture, in design pixels.
  expect([x / SCALE, y / SCALE]).toEqual([30, 15].map(half => expect.closeTo(half)));
  button.diffX = 10;
  button.diffY = -5;
  expect(middle()).toEqual([x + 10 * SCALE, y - 5 * SCALE].map(moved => expect.closeTo(moved)));
  // The offset is set in design pixels but read back as a fraction of the screen's width.
  expect(button.diffX).toBe((10 * SCALE) / 1536);
});

it('is ready without pictures that can’t be had, unless it has gone', async () => {
  const page = open('gone.png');
  const left = open('atlas.png');
  // Disposed of before its picture has come, so `childrenCreated` must not run on it.
  left.dispose();
  await stage.frames(3);
  expect([page.isReady, left.isReady]).toEqual([true, undefined]);
});
