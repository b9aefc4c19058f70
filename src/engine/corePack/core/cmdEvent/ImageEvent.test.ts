import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { base64Encode } from '../../../../../codec/base64';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { freshStore } from '../../../../../tests/kit/freshStore';
import type { CommandRecord } from '../../createScript/chapterScript';
import { DataStore } from '../../data/DataStore';
import { AddImage } from './AddImage';
import { DeleteImage } from './DeleteImage';
import { GradualImage } from './GradualImage';
import type { ImageEvent } from './ImageEvent';
import { MirrorImage } from './MirrorImage';
import { MoveImage } from './MoveImage';
import { RotateImage } from './RotateImage';
import { ScaleImage } from './ScaleImage';

beforeEach(() => {
  freshStore({}, undefined, { SAL_request: () => {} });
  fakeUpper({ fileMap: { getSrc: (key, mood, size) => `${key}/${mood}/${size}` } });
});
afterEach(() => {
  fakeUpper({ fileMap: undefined });
  vi.unstubAllGlobals();
});

const fixed = (c_value: number | string, more = {}) => ({ c_type: 4, c_value, ...more });
const seconds = (c_value: string) => ({ c_type: 5, c_value });
const variable = { c_type: 1, c_value: 1 };
const remote = { c_type: 11, c_value: 0 };

/** A command whose arguments are read, and its record left alone. */
function applied<E extends ImageEvent>(Image: new (record: CommandRecord) => E, argv: object): E {
  const command = new Image({ code: 2001, argv });
  const before = JSON.stringify(argv);
  command.init();
  expect(JSON.stringify(argv)).toBe(before);
  return command;
}

it('a picture is placed by the values of the moment', () => {
  const command = applied(AddImage, {
    res_id: fixed('door', { layer: '12' }),
    x: variable,
    y: fixed(20),
    scaleX: fixed(50),
    scaleY: fixed('200'),
    alpha: fixed(300),
    clipArr: [fixed(1), fixed(2), fixed(3), fixed(4)],
    mirror: 1,
  });
  const placed = { src: 'door/0/undefined', layer: 12, x: 0, y: 20, scaleX: 0.5, scaleY: 2, alpha: 1 };
  expect(command).toMatchObject({ ...placed, clipArr: [1, 2, 3, 4], mirror: 1 });
  DataStore.instance.setValue('var', 1, 7);
  command.init();
  expect(command).toMatchObject({ x: 7, clipArr: [1, 2, 3, 4] });
});

it('what the script leaves out, and what a server has yet to answer, keeps its value', () => {
  const command = applied(AddImage, {
    alpha: fixed(-5),
    x: remote,
    y: null,
    clipArr: [fixed(1), fixed(2), remote],
  });
  expect(command).toMatchObject({ x: 0, y: 0, scaleX: 1, alpha: 0, clipArr: [], layer: undefined });
  expect(applied(MoveImage, { targetX: fixed(1) }).startX).toBeUndefined();
});

it.each([
  [0, 1],
  [99, 30],
  ['7', 7],
  ['sky', Number.NaN],
])('layer %s is layer %s', (layer, expected) => {
  expect(applied(AddImage, { res_id: fixed('a', { layer }) }).layer).toBe(expected);
  expect(applied(AddImage, { res_id: fixed('a'), layer }).layer).toBe(expected);
});

it.each([
  ['a key', fixed('door'), 'door/0/undefined'],
  ['an address of the library', { c_type: 14, c_value: 1 }, 'http://a'],
  ['a reference', fixed(`material://${base64Encode('roleImg_fox!{Fox|a|l|3}')}`), 'roleImg_fox/3/l'],
])('finds a picture by %s', (_, operand, src) => {
  DataStore.instance.setValue(DataStore.QUERYSTR, 1, 'http://a');
  expect(applied(AddImage, { res_id: operand })).toMatchObject({ src });
});

it('pictures go by their layers, or all of them', () => {
  const command = applied(DeleteImage, { type: 'all', imageArr: [fixed('a', { layer: 3 })] });
  expect(command).toMatchObject({ type: 'all', imageArr: [{ src: 'a/0/undefined', layer: 3 }] });
  expect(applied(DeleteImage, {})).toMatchObject({ imageArr: [] });
});

it.each([
  [
    'moves',
    MoveImage,
    { targetPos: 1, targetX: fixed(100), targetY: fixed(0) },
    { type: 1, targetX: 100, targetY: 0 },
  ],
  [
    'fades',
    GradualImage,
    { startAlpha: fixed(255), targetAlpha: fixed(51) },
    { startAlpha: 1, targetAlpha: 0.2 },
  ],
  [
    'scales',
    ScaleImage,
    { scaleCenter: [0.5, 0.5], startScaleX: fixed(50), targetScaleX: fixed(150) },
    { scaleCenter: [0.5, 0.5], startScaleX: 0.5, targetScaleX: 1.5 },
  ],
  ['turns', RotateImage, { targetAngle: fixed(90) }, { rotateCenter: [0, 0], targetAngle: 90 }],
  ['is mirrored', MirrorImage, { mirror: 1 }, { mirror: 1 }],
])('a part of the scene %s', (_, Image, argv, fields) => {
  const command = applied<ImageEvent>(Image, { type: '3', res_id: fixed('a', { layer: 2 }), ...argv });
  expect(command).toMatchObject({ imageType: 3, layer: 2, ...fields });
});

it('a time is a fraction of a second too, and none without one', () => {
  DataStore.instance.setValue('var', 1, 1.5);
  const times = [seconds('0.5'), variable, seconds('x'), undefined].map(
    time => applied(MoveImage, { time }).time,
  );
  expect(times).toEqual([500, 1500, 0, 0]);
});
