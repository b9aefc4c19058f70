/*
 * Drives a background layer on a simulated stage and checks where its picture stands, how long
 * commands take and what remains afterwards. Each test calls `open` first, which fills the shared
 * stage, root and layer; the cleanup after it takes them down again. Commands go in through
 * `change`, `timeOf` waits for them on the stage's clock, and `boxOfPicture` turns the nested
 * nodes into screen pixels. Expected positions follow from the picture sizes in the table and the
 * screen size.
 */
import { afterEach, expect, it } from 'vitest';
import type { Element } from '../../../../../host/scene/Element';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { openStage, type Stage } from '../../../../../tests/kit/Stage';
import { LCanvas } from '../../../root/LCanvas';
import type { LSprite } from '../../../root/LSprite';
import { NqCommon } from '../../../sal/NqCommon';
import { ImageLayer } from '../../layer/ImageLayer';
import { ChangeBg } from '../cmdEvent/ChangeBg';
import { MoveImage } from '../cmdEvent/MoveImage';
import { OperandSource } from '../cmdEvent/operations';
import { ScaleImage } from '../cmdEvent/ScaleImage';
import { ShakeTool } from '../Shake/ShakeTool';
import { BackGroundView } from './BackGroundView';

/**
 * The sizes decide the expected boxes below, so changing one means recalculating them. The key
 * "none" is left out on purpose of the tests that use it: its address then has no file behind it.
 */
const SIZES: Record<string, [width: number, height: number]> = {
  usual: [1200, 1800],
  other: [1200, 1800],
  wide: [2400, 1800],
  tall: [1200, 3000],
  phone: [1080, 1920],
  low: [1300, 1700],
  tiny: [1000, 1500],
};

const files = Object.fromEntries(
  Object.entries(SIZES).map(([key, size]) => [`${key}.png`, coloredPicture('#258', ...size)]),
);

const addressOf = (key: string) => `https://pictures.example/${key}.png`;

let stage: Stage;
let root: LCanvas;
let layer: BackGroundView;

/**
 * Commands name a picture by key only, so the fake file map has to be in place before the first of
 * them is given.
 */
async function open(width = 1080, height = 1920): Promise<void> {
  stage = await openStage({ width, height, files });
  fakeUpper({ fileMap: { getSrc: addressOf } });
  root = new LCanvas('stage', width, height);
  layer = new BackGroundView(width, height);
  root.addChild(layer);
}

// The preview and skip flags and the shake tool are shared by the whole program. Without the
// reset, one test's skipped animations or running shake would reach into the next.
afterEach(() => {
  NqCommon.isRealPreview = false;
  NqCommon.isQuickSkip = false;
  ShakeTool.getInstance().stop();
  layer.dispose();
  root.dispose();
  fakeUpper({ fileMap: undefined });
  stage.close();
});

/** Gives the layer a command; "fade" is the number of its entry. */
function change(key: string, fade: number, more: object = {}): ChangeBg {
  // With an empty key this is an empty string, and spreading that adds no `res_id`. `more` is
  // spread last, so it can also replace the entry.
  const picture = key && { res_id: key };
  const command = new ChangeBg({ code: 201, argv: { ...picture, animation_fadein: fade, ...more } });
  layer.change_bg(command);
  return command;
}

/** A camera move of one leg, in seconds. */
const pan = (direction: number, time: number, wait = 0) => ({
  animation_tween: {
    move_style: 2,
    move_single: { move_direction: direction, move_time: time, move_speed_type: 1, wait_timeout: wait },
  },
});

/**
 * The command has already been given when this is called, since it's the argument. Only the time
 * from here until its `finish` counts, which may be less than the whole command if frames have
 * passed in between.
 */
async function timeOf(command: ChangeBg): Promise<number> {
  const start = stage.machine.clock.now();
  await stage.until(() => command.finish);
  return Math.round(stage.machine.clock.now() - start);
}

/** The box of the one picture that is left, in whole screen pixels: left, top, width, height. */
function boxOfPicture(): number[] {
  // A second child would mean that a former picture was never removed, so each use of this
  // function checks that as well.
  expect(layer.childList).toHaveLength(1);
  let node = layer.childList[0] as LSprite;
  let [left, top] = [node.x, node.y];
  // Positions are fractions of the screen relative to the parent, so they are added up along the
  // first children down to the innermost node, whose scaled size is the picture's.
  while (node.childList.length > 0) {
    node = node.childList[0] as LSprite;
    left += node.x;
    top += node.y;
  }
  const { width, height } = windowInfo;
  const box = [left * width, top * height, node.width * node.scaleX, node.height * node.scaleY];
  // Rounding can give -0, which `toEqual` tells apart from 0; adding 0 makes it a plain 0.
  return box.map(Math.round).map(value => value + 0);
}

// In these rows the larger of the two ratios of screen to picture sets the scale, and the rest
// hangs over evenly. "usual" on 1080 x 1920: 1920 / 1800 makes it 1280 wide, so its left edge is
// at (1080 - 1280) / 2 = -100. On 1536 x 2048 the width decides: 1536 / 1200 makes it 2304 high,
// with the top at -128.
it.each([
  ['usual', 1080, 1920, [-100, 0, 1280, 1920]],
  ['usual', 1080, 2340, [-240, 0, 1560, 2340]],
  ['usual', 1536, 2048, [0, -128, 1536, 2304]],
  ['wide', 1080, 1920, [-740, 0, 2560, 1920]],
  ['low', 1080, 1920, [-194, 0, 1468, 1920]],
  ['tiny', 1080, 1920, [-100, 0, 1280, 1920]],
  ['none', 1080, 1920, [540, 960, 0, 0]],
])('shows a picture "%s" in the middle of a screen of %i x %i', async (key, width, height, box) => {
  await open(width, height);
  layer.setBg(addressOf(key));
  await stage.frames(2);
  expect(boxOfPicture()).toEqual(box);
  expect([layer.getBgSrc(), layer.curEvtSid]).toEqual([addressOf(key), undefined]);
});

// The second number is the entry's expected duration. A command may finish up to 70 ms after it,
// because the end is only noticed at a frame, but not before it.
it.each([
  [-1, 0],
  [1, 2000],
  [2, 1000],
  [3, 1000],
  [4, 0],
  ...[5, 6, 7, 8].map(fade => [fade, 1000]),
  ...[9, 10, 11, 12].map(fade => [fade, 770]),
])('brings the next picture in way %i in %i ms, and lets the last one go', async (fade, time) => {
  await open(1536, 2048);
  layer.setBg(addressOf('other'));
  await stage.frames(2);
  const taken = await timeOf(change('usual', fade));
  expect(taken - time).toBeGreaterThanOrEqual(0);
  expect(taken - time).toBeLessThan(70);
  expect(boxOfPicture()).toEqual([0, -128, 1536, 2304]);
  expect([layer.childList[0].alpha, layer.childList[0].visible]).toEqual([1, true]);
  expect(layer.depositBg.isExeAnim).toBe(false);
});

// This picture is exactly as large as the screen, so the camera has no room to move. The wait of 1
// keeps the command open until the move is over.
it.each([5, 6, 9, 10])('leaves no gap beside a narrow picture that comes in way %i', async fade => {
  await open();
  await timeOf(change('phone', fade, pan(4, 0.1, 1)));
  expect(boxOfPicture()).toEqual([0, 0, 1080, 1920]);
});

// "tall" is shown 3200 high, so its top moves between 1920 - 3200 = -1280 and 0. "wide" is shown
// 2560 wide but moves between -100 and -1380: it keeps the overhang of 100 that a usual picture of
// 1280 has on either side.
it.each([
  // Which side is in view: first and last
  ['tall', 1, [-100, -1280], [-100, 0]],
  ['tall', 2, [-100, 0], [-100, -1280]],
  ['wide', 3, [-1380, 0], [-100, 0]],
  ['wide', 4, [-100, 0], [-1380, 0]],
])('moves the camera over a picture "%s" in direction %i after any entry', async (key, way, first, last) => {
  await open();
  for (const fade of [1, 2, 3, 5, 6, 7, 8, 9, 10, 11, 12]) {
    // Without a wait the command ends with the entry, so the box read next shows the camera at its
    // start. At 1280 pixels in half a second it covers about 43 in a sixtieth of a second, which
    // the tolerance of 100 allows for.
    await timeOf(change(key, fade, pan(way, 0.5)));
    const start = boxOfPicture().slice(0, 2);
    // The move has begun in the frame that ended the entry.
    const isAtStart = start.every((value, at) => Math.abs(value - first[at]) < 100);
    const isMoving = layer.depositBg.isExeAnim;
    await stage.wait(600);
    const end = boxOfPicture().slice(0, 2);
    expect([fade, isAtStart, isMoving, end]).toEqual([fade, true, true, last]);
    expect(layer.depositBg.isExeAnim).toBe(false);
  }
});

it('brings a large picture in as a usual one is, when the camera goes on the same way', async () => {
  await open();
  change('wide', 5, pan(3, 1));
  await stage.wait(500);
  // The first child is still the former picture while the new one comes in, so the new one is the
  // second.
  const frame = layer.childList[1];
  expect([frame.width, frame.height].map(Math.round)).toEqual([1280, 1920]);
  expect(frame.x).toBeGreaterThan(0.3);
  // The rest of the picture isn't seen beside it.
  const pen = stage.machine.surfaces[0].canvas.getContext('2d');
  // Move 3 starts at the right end, so the picture's other 1280 pixels would lie left of the
  // frame. Black at x = 20 shows that they are cut off.
  expect([...pen.getImageData(20, 960, 1, 1).data].slice(0, 3)).toEqual([0, 0, 0]);
});

const thereAndBack = (style: number, wait: number) => ({
  animation_tween: {
    move_style: style,
    move_n_value: 3,
    move_double: {
      move_direction: 3,
      to_time: 0.4,
      back_time: 0.2,
      to_speed_type: 2,
      back_speed_type: 3,
      wait_timeout: wait,
    },
  },
});

it('waits for the camera only when the story does', async () => {
  await open();
  // The entry takes 1000 ms and three rounds of 0.4 s and 0.2 s take 1800 ms, together 2800.
  // Without the wait only the entry counts; the camera then still moves after 1600 ms and has
  // stopped after 1900, back at its start.
  expect(await timeOf(change('wide', 2, thereAndBack(3, 1)))).toBeGreaterThanOrEqual(2800);
  expect([boxOfPicture()[0], layer.depositBg.isExeAnim]).toEqual([-1380, false]);
  expect(await timeOf(change('wide', 2, thereAndBack(3, 0)))).toBeLessThan(1100);
  await stage.wait(1600);
  expect(layer.depositBg.isExeAnim).toBe(true);
  await stage.wait(300);
  expect([boxOfPicture()[0], layer.depositBg.isExeAnim]).toEqual([-1380, false]);
});

it('moves an endless camera until the next command', async () => {
  await open();
  // This returns although the move asks for a wait: an endless one doesn't hold up the story.
  // Three rounds would be over after 1.8 s, so moving on after 5 s shows that style 4 doesn't stop
  // at the count.
  await timeOf(change('wide', 4, thereAndBack(4, 1)));
  await stage.wait(5000);
  expect(layer.depositBg.isExeAnim).toBe(true);
  // The same picture at once: only the camera stops.
  const [picture] = layer.childList;
  await timeOf(change('wide', 4));
  const { x } = picture;
  await stage.wait(100);
  expect([layer.childList, picture.x]).toEqual([[picture], x]);
});

it('moves the camera on from where it stands when the picture stays', async () => {
  await open();
  await timeOf(change('wide', 4, pan(4, 0.2, 1)));
  const [picture] = layer.childList;
  const command = change('wide', 4, pan(3, 1, 1));
  await stage.frames(3);
  expect(boxOfPicture()[0]).toBeLessThan(-1200);
  // The three frames above have already used some of the move's 1000 ms, hence the lower bound of
  // 900.
  expect(await timeOf(command)).toBeGreaterThan(900);
  expect([layer.childList, boxOfPicture()[0]]).toEqual([[picture], -100]);
});

it.each([
  [1, 1000],
  [2, 2000],
  [3, 4000],
  [4, 0],
])('takes the background away in way %i in %i ms, and shows it again', async (way, time) => {
  await open();
  await timeOf(change('usual', 4));
  // Scripts may name the picture that goes.
  const taken = await timeOf(change('usual', 0, { status: 0, animation_fadeout: way }));
  expect(Math.abs(taken - time)).toBeLessThan(70);
  // The node stays in the layer at alpha 0 while the address is already empty. Showing the same
  // picture again therefore has to bring the alpha back, too.
  expect([layer.getBgSrc(), layer.childList[0].alpha]).toEqual(['', 0]);
  await timeOf(change('usual', 4));
  expect([layer.getBgSrc(), layer.childList[0].alpha]).toEqual([addressOf('usual'), 1]);
});

it('goes on without a picture that fails to load', async () => {
  await open();
  await timeOf(change('usual', 4));
  // Nothing loads here, yet both the entry and the awaited move have to end, or the story would
  // hang.
  await timeOf(change('none', 5, pan(3, 0.1, 1)));
  expect(boxOfPicture().slice(2)).toEqual([0, 0]);
});

it('shows what was asked for last, whatever was still on its way', async () => {
  await open();
  const late = change('other', 2);
  const last = change('wide', 4);
  await stage.until(() => late.finish && last.finish);
  // Longer than the 1000 ms of the overtaken entry, so that it would show if it still came
  // through. A width of 2560 can only be that of "wide"; "other" would give 1280.
  await stage.wait(1100);
  expect(boxOfPicture()[2]).toBe(2560);

  change('other', 5);
  await stage.wait(300);
  layer.setBg(addressOf('tall'));
  await stage.wait(1000);
  expect(boxOfPicture()[3]).toBe(3200);
});

it('ends entries and camera moves within frames while animations are off', async () => {
  await open();
  await timeOf(change('usual', 4));
  NqCommon.isQuickSkip = true;
  // Normally this takes 2000 ms for the entry and 1800 for the rounds. Skipping still has to leave
  // the camera where the full move ends.
  expect(await timeOf(change('wide', 1, thereAndBack(3, 1)))).toBeLessThan(100);
  expect(boxOfPicture()[0]).toBe(-1380);
});

it('fetches pictures anew in the preview', async () => {
  await open();
  NqCommon.isRealPreview = true;
  await timeOf(change('usual', 4));
  const first = layer.getBgSrc();
  // Even the same key gets a new number at the end of its address, so the two addresses differ.
  await timeOf(change('usual', 4));
  expect(first).toMatch(/usual\.png\?=\d+$/);
  expect(layer.getBgSrc()).not.toBe(first);
});

it('tells whether a command changes the picture, and whose node was last', async () => {
  await open();
  layer.setBg(addressOf('usual'));
  const command = change('usual', 4);
  expect([layer.checkChange(command), layer.curEvtSid]).toEqual([false, 'firstId']);
  // The layer reads the number from the command it holds, so a later change to the command shows
  // at once.
  command.sid = 'n7';
  expect(layer.curEvtSid).toBe('n7');
  expect(layer.checkChange(new ChangeBg({ code: 201, argv: { res_id: 'wide' } }))).toBe(true);
});

it('grows about its own middle, whatever its picture has beyond the screen', async () => {
  await open();
  await timeOf(change('wide', 4));
  const argv = { scaleCenter: [0.5, 0.5], targetScaleX: 200, targetScaleY: 200 };
  const command = new ScaleImage({ code: 2005, argv });
  command.init();
  ImageLayer.scale_image(layer, command);
  await stage.frames(2);
  // Doubled about the middle, 1080 becomes 2160 and the left edge (1080 - 2160) / 2 = -540. The
  // picture's own width of 2560 doesn't enter into it.
  expect(layer.getRange()).toEqual({ x: -540, y: -960, w: 2160, h: 3840 });
});

it('is back in its place for good, though it was moving and shaking', async () => {
  await open();
  await timeOf(change('usual', 4));
  const tool = ShakeTool.getInstance();
  tool.dispatch(ShakeTool.SHAKE_EVENT, [{ sid: 's', type: 0, targetArr: [0] }]);
  tool.shakeObj({ sid: 's', time: 1, rate: 1, maxDis: 5 }, () => {}, true);
  const time = { c_type: OperandSource.WHOLE_NUMBER, c_value: 2 };
  const move = new MoveImage({ code: 2003, argv: { targetX: 500, targetY: 300, time } });
  move.init();
  ImageLayer.move_sprite(layer, move);
  layer.fadeTo(0, 2000);
  layer.rotate(40);
  layer.mirror = 1;
  await stage.wait(150);
  layer.resetBg();
  // The fade would run for 2000 ms, so whatever the reset failed to stop would have changed the
  // values by now.
  await stage.wait(3000);
  tool.stop();
  expect([layer.x, layer.y].map(value => Math.abs(value) < 1e-9)).toEqual([true, true]);
  // Rotation and mirroring are read from the picture, and the opacity from the host's element, so
  // the reset is checked where it shows.
  const picture = layer.childList[0] as LSprite;
  const { opacity } = layer.container as Element;
  expect([opacity, picture.mirrorType, picture.rotation]).toEqual([1, 0, 0]);
});
