/*
 * Sends image commands to a real `ImageLayer` by the same notices that the story uses, and looks
 * at the pictures that result. A command goes through `PublicWatch` to the layer, which notes it
 * for the save and then changes the picture, at once or after loading. Expected boxes all derive
 * from one picture of 100 by 200 pixels on a screen of 1080 by 1920. Whether a picture has loaded
 * matters, so tests let frames pass before a change or leave them out on purpose.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { coloredPicture } from '../../../../tests/kit/coloredPicture';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { openStage, type Stage } from '../../../../tests/kit/Stage';
import { LCanvas } from '../../root/LCanvas';
import type { LDisplayObject } from '../../root/LDisplayObject';
import type { LSprite } from '../../root/LSprite';
import { PublicWatch } from '../../root/PublicWatch';
import { AddImage } from '../core/cmdEvent/AddImage';
import { DeleteImage } from '../core/cmdEvent/DeleteImage';
import type { ImageEvent } from '../core/cmdEvent/ImageEvent';
import { MoveImage } from '../core/cmdEvent/MoveImage';
import { ScaleImage } from '../core/cmdEvent/ScaleImage';
import { ShakeTool } from '../core/Shake/ShakeTool';
import { ImageLayer } from './ImageLayer';

let stage: Stage;
let root: LCanvas;
let layer: ImageLayer;

beforeEach(async () => {
  stage = await openStage({ files: { 'door.png': coloredPicture('#a52', 100, 200) } });
  fakeUpper({ fileMap: { getSrc: key => `https://pictures.example/${key}.png` } });
  root = new LCanvas('stage', 1080, 1920);
  layer = new ImageLayer();
  // The layer never puts its groups on a stage by itself; here the root takes the part of the
  // mode's view.
  for (const container of groups()) root.addChild(container);
});

afterEach(() => {
  layer.dispose();
  root.dispose();
  fakeUpper({ fileMap: undefined });
  stage.close();
});

const groups = () => [
  layer.bgTopContainer,
  layer.roleTopContainer,
  layer.fgTopContainer,
  layer.uiTopContainer,
];
const pictures = () => groups().map(({ childList }) => childList.map(({ zIndex }) => zIndex));
const pictureOn = (group: LDisplayObject) => group.childList[0] as LSprite;

type Values = Record<string, unknown>;

/**
 * Answers the command so that a test can read its `finish`. The default id is looked up at each
 * call, because every new layer takes the next number.
 */
function send(
  Command: new (record: { code: number; argv: Values }) => ImageEvent,
  name: string,
  argv: Values,
  id = layer.id,
) {
  const command = new Command({ code: 0, argv });
  PublicWatch.instance.observe.notice(name, command, id);
  return command;
}

const seconds = (c_value: number) => ({ c_type: 4, c_value });
const on = (number: unknown) => ({ c_type: 4, c_value: 'door', layer: number });
const add = (number: unknown, more: Values = {}) =>
  send(AddImage, ImageLayer.ADDIMAGE, { res_id: on(number), x: 100, y: 200, ...more });

/** The box of a picture in whole screen pixels: left, top, width, height. */
const boxOf = (picture: LSprite) => Object.values(picture.getRange()).map(Math.round);

describe('the thirty layers', () => {
  it('stand in four groups, each in the order of its numbers', () => {
    // Places count from 0 within a group: 20 becomes 20 - 1 - 10 = 9, and 25 becomes 25 - 1 - 20 =
    // 4. Numbers given as text count as well.
    for (const number of [10, 1, 11, '20', 21, 25, 26, 30]) add(number);
    expect(pictures()).toEqual([
      [9, 0],
      [0, 9],
      [0, 4],
      [0, 4],
    ]);
    expect([0, 31, 3.5, 'x'].map(number => layer.convertLayer(number))).toEqual([-1, -1, -1, -1]);
  });

  it('hold one picture each, and keep every command for the save', () => {
    add(12);
    const first = pictureOn(layer.roleTopContainer);
    expect(add(12).finish).toBe(true);
    // Lies within the range of the first group but is no whole number, so no picture appears. The
    // command is noted before its layer is checked, which makes it the third record.
    add(3.5);
    expect([pictures(), first._isDispose, layer.eventCmd.length]).toEqual([[[], [1], [], []], true, 3]);
    // Layer 4 is empty and is skipped without harm; the whole command adds one record.
    send(DeleteImage, ImageLayer.DELETEIMAGE, { imageArr: [on(12), on(4)] });
    expect([pictures(), layer.eventCmd.length]).toEqual([[[], [], [], []], 4]);
    add(2);
    add(30);
    // Drops the records too, its own among them, since nothing is left that a save would have to
    // rebuild.
    send(DeleteImage, ImageLayer.DELETEIMAGE, { type: 'all' });
    expect([pictures(), layer.eventCmd]).toEqual([[[], [], [], []], []]);
  });

  it('pass over what is meant for the layers of another core', () => {
    // An id that isn't the layer's own is turned away before anything is noted.
    send(AddImage, ImageLayer.ADDIMAGE, { res_id: on(1) }, layer.id + 1);
    expect([pictures(), layer.eventCmd]).toEqual([[[], [], [], []], []]);
  });
});

describe('a picture', () => {
  it('stands where the design has it, with its own scale', async () => {
    add(1, { scaleX: 50, scaleY: 200 });
    await stage.frames();
    expect(boxOf(pictureOn(layer.bgTopContainer))).toEqual([100, 200, 50, 400]);
  });

  it('moves to a place or by a distance', async () => {
    add(1);
    const picture = pictureOn(layer.bgTopContainer);
    send(MoveImage, ImageLayer.MOVEIMAGE, {
      res_id: on(1),
      targetPos: 1,
      targetX: 100,
      targetY: 0,
      time: seconds(0.5),
    });
    await stage.wait(250);
    // `x` is a fraction of the screen's width, hence the factor. Halfway through the time, the
    // picture must be well on its way from 100 to 200.
    expect(picture.x * 1080).toBeGreaterThan(120);
    await stage.wait(300);
    expect(boxOf(picture).slice(0, 2)).toEqual([200, 200]);
    send(MoveImage, ImageLayer.MOVEIMAGE, {
      res_id: on(1),
      targetPos: 0,
      startX: 0,
      targetX: 100,
      targetY: 0,
    });
    await stage.frames(2);
    expect(boxOf(picture).slice(0, 2)).toEqual([100, 0]);
    // A rebuilt screen does them all in a row.
    const step = { res_id: on(1), targetPos: 1, targetX: 30, targetY: 5 };
    // No frame passes between these moves. Each starts from the end of the picture's course, not
    // from where it is drawn, so they add up: 100 + 3 × 30 = 190 and 0 + 3 × 5 = 15.
    for (let i = 0; i < 3; i++) send(MoveImage, ImageLayer.MOVEIMAGE, step);
    expect(boxOf(picture).slice(0, 2)).toEqual([190, 15]);
  });

  it('is scaled and then moved, also when it loads after that', async () => {
    const changed = () => {
      const { SCALEIMAGE, MOVEIMAGE } = ImageLayer;
      const half = { scaleCenter: [0.5, 0.5], targetScaleX: 50, targetScaleY: 50 };
      send(ScaleImage, SCALEIMAGE, { res_id: on(1), ...half });
      send(MoveImage, MOVEIMAGE, { res_id: on(1), targetX: 300, targetY: 300 });
      return pictureOn(layer.bgTopContainer);
    };
    add(1);
    // Sent before the picture has a size. The scaling is held back, and the move has to queue
    // behind it: scaling about the middle shifts the corner by 25 and 50, so a move done first
    // would end at 325, 350.
    const late = changed();
    await stage.frames(2);
    expect(boxOf(late)).toEqual([300, 300, 50, 100]);
    add(1);
    await stage.frames(2);
    // This time the picture has loaded, so both changes work at once and no frame is needed before
    // measuring.
    expect(boxOf(changed())).toEqual([300, 300, 50, 100]);
  });

  it('ends where changes lead one after another, also when they overlap or shake it', async () => {
    const { SCALEIMAGE, MOVEIMAGE } = ImageLayer;
    const half = { scaleCenter: [0.5, 0.5], targetScaleX: 50, targetScaleY: 50 };
    const steps = (time: number) => {
      send(ScaleImage, SCALEIMAGE, { res_id: on(1), ...half, time: seconds(time) });
      send(MoveImage, MOVEIMAGE, { res_id: on(1), targetX: 300, targetY: 300 });
      const aside = { res_id: on(1), targetPos: 1, targetX: 100, targetY: 0 };
      send(MoveImage, MOVEIMAGE, { ...aside, time: seconds(time * 2) });
      send(ScaleImage, SCALEIMAGE, { res_id: on(1), ...half, targetScaleX: 200, time: seconds(time) });
    };
    add(1);
    await stage.frames(2);
    const picture = pictureOn(layer.bgTopContainer);
    // Without time, the steps run one after another and give the end that the timed run must
    // reach, too.
    steps(0);
    const end = boxOf(picture);
    add(1);
    await stage.frames(2);
    const moved = pictureOn(layer.bgTopContainer);
    ShakeTool.getInstance().addTarget(moved, 'a');
    // The shake lasts 0.3 seconds and is over before the last measurement; it must not leave the
    // picture displaced.
    ShakeTool.getInstance().shakeObj({ sid: 'a', time: 0.3, rate: 3, maxDis: 5 }, () => {});
    // All four are sent in a row, so the scalings of 0.2 seconds overlap with the move of 0.4
    // seconds.
    steps(0.2);
    expect(boxOf(moved)).not.toEqual(end);
    await stage.wait(1000);
    expect(boxOf(moved)).toEqual(end);
  });

  // Doubling 100 by 200 at 100, 200 about the middle keeps the point 150, 300 in place, which puts
  // the corner at 50, 100. About 0, 0 the corner stays. A start at 0 % must end like one at 100 %,
  // though the picture has no extent at first.
  it.each([
    { center: [0.5, 0.5], start: 100, box: [50, 100, 200, 400] },
    { center: [0, 0], start: 100, box: [100, 200, 200, 400] },
    { center: [0.5, 0.5], start: 0, box: [50, 100, 200, 400] },
  ])('grows from $start % about $center', async ({ center, start, box }) => {
    add(1);
    // It's still loading: it must not be scaled before it has a size.
    send(ScaleImage, ImageLayer.SCALEIMAGE, {
      res_id: on(1),
      scaleCenter: center,
      startScaleX: start,
      startScaleY: start,
      targetScaleX: 200,
      targetScaleY: 200,
      time: seconds(0.1),
    });
    await stage.wait(300);
    expect(boxOf(pictureOn(layer.bgTopContainer))).toEqual(box);
  });
});

it('gives shakes the pictures that they name, or everything', () => {
  add(3);
  add(27);
  const shakes = ShakeTool.getInstance();
  const addTarget = vi.spyOn(shakes, 'addTarget').mockImplementation(() => {});
  // Layer 5 has no picture and is left out. Type 0 below takes nothing along, even with a list,
  // and type 1 hands over the four groups as one target.
  shakes.dispatch('shake_event', [{ sid: 'a', type: -1, targetImgs: [3, 5, 27] }]);
  shakes.dispatch('shake_event', [{ sid: 'b', type: 0, targetImgs: [3] }]);
  shakes.dispatch('shake_event', [{ sid: 'c', type: 1 }]);
  expect(addTarget.mock.calls).toEqual([
    [pictureOn(layer.bgTopContainer), 'a'],
    [pictureOn(layer.uiTopContainer), 'a'],
    [groups(), 'c'],
  ]);
  // The shake tool is shared by all tests, and the next one would otherwise get the empty
  // `addTarget`.
  addTarget.mockRestore();
});
