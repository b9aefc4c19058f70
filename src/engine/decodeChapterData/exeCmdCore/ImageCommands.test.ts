import { expect, it } from 'vitest';
import { ScriptCode } from '../../../../codec/ScriptCode';
import { command } from '../../../../tests/kit/decodedChapters';
import type { CommandArguments, CommandRecord } from '../../corePack/createScript/chapterScript';
import { ImageKind, lastingCommands } from './ImageCommands';

const change =
  (code: number) =>
  (layer: number, argv: CommandArguments = {}, type = 0) =>
    command(code, { type, res_id: { layer }, ...argv });
const add = change(ScriptCode.ADD_IMAGE);
const moveTo = (layer: number, targetX: unknown, targetY: unknown = 0, type = 0) =>
  change(ScriptCode.MOVE_IMAGE)(layer, { targetPos: 0, targetX, targetY }, type);
const moveBy = (layer: number, targetX: unknown, targetY: unknown = 0) =>
  change(ScriptCode.MOVE_IMAGE)(layer, { targetPos: 1, targetX, targetY });
const scaleTo = (layer: number, percent: number, center = 0.5, start?: number) => {
  const scaleCenter = [center, center];
  const argv = {
    scaleCenter,
    startScaleX: start,
    startScaleY: start,
    targetScaleX: percent,
    targetScaleY: percent,
  };
  return change(ScriptCode.SCALE_IMAGE)(layer, argv);
};
const fadeTo = (layer: number, targetAlpha: number) =>
  change(ScriptCode.GRADUAL_IMAGE)(layer, { targetAlpha });
const remove = (...layers: number[]) =>
  command(ScriptCode.DELETE_IMAGE, { imageArr: layers.map(layer => ({ layer })) });
const removeAll = command(ScriptCode.DELETE_IMAGE, { imageArr: [], type: 'all' });
const background = moveTo(0, 5, 5, ImageKind.BACKGROUND);
/** A value of the story. */
const value = { c_type: 1, c_value: 3 };
const written = (c_value: number) => ({ c_type: 5, c_value });

type Case = [string, CommandRecord[], CommandRecord[]];

it.each<Case>([
  ['a picture with its changes', [add(1), moveTo(1, 5), fadeTo(1, 9)], [add(1), moveTo(1, 5), fadeTo(1, 9)]],
  ['a picture in place of another', [add(1), moveTo(1, 5), add(2), add(1)], [add(2), add(1)]],
  ['what is left when some go', [add(1), add(2), moveTo(2, 5), add(3), remove(1, 2)], [add(3)]],
  ['the scene when all pictures go', [add(1), background, removeAll, add(2)], [background, add(2)]],
  [
    'the last word of each kind',
    [fadeTo(1, 1), moveTo(1, 1, 1), fadeTo(1, 2), moveTo(1, 2, 2)],
    [fadeTo(1, 2), moveTo(1, 2, 2)],
  ],
  ['where either way has led', [moveTo(1, 1, 1), moveTo(1, 2, null)], [moveTo(1, 1, 1), moveTo(1, 2, null)]],
  [
    'distances as one',
    [moveBy(1, 9), moveTo(1, 1), moveBy(1, written(2), 4), fadeTo(1, 2), moveBy(1, written(3))],
    [moveTo(1, 1), fadeTo(1, 2), moveBy(1, 5, 4)],
  ],
  ['distances that nobody knows', [moveBy(1, value), moveBy(1, 1)], [moveBy(1, value), moveBy(1, 1)]],
  ['the last scale about a point', [scaleTo(1, 50), scaleTo(1, 70), scaleTo(1, 90)], [scaleTo(1, 90)]],
  ['the last beat of a heart', [scaleTo(1, 90, 0.5, 50), scaleTo(1, 90, 0.5, 50)], [scaleTo(1, 90, 0.5, 50)]],
  [
    'scales about other points, which move the picture',
    [scaleTo(1, 50), scaleTo(1, 70, 1)],
    [scaleTo(1, 50), scaleTo(1, 70, 1)],
  ],
  [
    'the size from which a picture grew after its last move',
    [scaleTo(1, 10), scaleTo(1, 50), moveTo(1, 5), scaleTo(1, 90)],
    [scaleTo(1, 50), moveTo(1, 5), scaleTo(1, 90)],
  ],
])('keeps %s', (_case, commands, expected) => {
  expect(lastingCommands(commands)).toEqual(expected);
});

it("never grows without end, and keeps a picture that the loop doesn't touch where it is", () => {
  const round = (at: number) => [
    moveTo(1, at),
    scaleTo(1, at),
    moveBy(1, 1),
    scaleTo(1, 100, 1),
    fadeTo(1, at),
  ];
  const rounds = Array.from({ length: 1000 }, (_, at) => round(at)).flat();
  const lasting = lastingCommands([add(1), add(2), moveTo(2, 7), ...rounds]);
  expect(lasting.slice(0, 3)).toEqual([add(1), add(2), moveTo(2, 7)]);
  expect(lasting.length).toBeLessThan(10);
});
