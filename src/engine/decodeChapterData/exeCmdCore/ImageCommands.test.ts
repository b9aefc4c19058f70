import { expect, it } from 'vitest';
import { command } from '../../../../tests/kit/decodedChapters';
import { ScriptCode } from '../../corePack/createScript/ScriptCode';
import { ImageKind, lastingCommands } from './ImageCommands';

const add = (layer: number) => command(ScriptCode.ADD_IMAGE, { layer });
const move = (layer: number, type = 0) => command(ScriptCode.MOVE_IMAGE, { type, res_id: { layer } });
const remove = (...layers: number[]) =>
  command(ScriptCode.DELETE_IMAGE, { imageArr: layers.map(layer => ({ layer })) });
const removeAll = command(ScriptCode.DELETE_IMAGE, { imageArr: [], type: 'all' });
const background = move(0, ImageKind.BACKGROUND);

it.each([
  ['a picture with its changes', [add(1), move(1), move(1)], [add(1), move(1), move(1)]],
  ['a picture in place of another', [add(1), move(1), add(2), add(1)], [add(2), add(1)]],
  ['what is left when some go', [add(1), add(2), move(2), add(3), remove(1, 2)], [add(3)]],
  ['the scene when all pictures go', [add(1), background, removeAll, add(2)], [background, add(2)]],
])('keeps %s', (_case, commands, expected) => {
  expect(lastingCommands(commands)).toEqual(expected);
});

it('never grows without end', () => {
  const endless = [add(1), ...Array.from({ length: 5000 }, () => move(1))];
  expect(lastingCommands(endless).length).toBeLessThan(200);
  expect(lastingCommands(endless)[0]).toEqual(add(1));
});
