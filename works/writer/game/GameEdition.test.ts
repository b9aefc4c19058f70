import { expect, it, vi } from 'vitest';
import { Game } from './Game';
import { followGameEdition } from './GameEdition';

it('goods keep their ids by their names from one start to the next, also when they were left out for some', () => {
  const told = vi.spyOn(console, 'warn').mockReturnValue();
  let edition: object | undefined;
  const start = (...names: string[]) => {
    const game = new Game('Inn', { font: null });
    for (const name of names) game.sells(name, { price: 1 });
    edition = JSON.parse(JSON.stringify(followGameEdition(game, edition)));
    return game.goods.map(({ id }) => id);
  };
  expect(start('Oil', 'Map', 'Ring')).toEqual([1, 2, 3]);
  expect(start('Tea', 'Map', 'Oil')).toEqual([4, 2, 1]);
  expect(start('Tea', 'Map', 'Cup', 'Oil')).toEqual([4, 2, 5, 1]);
  expect(start('Ring', 'Cup')).toEqual([3, 5]);
  expect(told.mock.calls.map(([line]) => line.match(/sell "(\w+)"/)?.[1])).toEqual([
    'Ring',
    'Tea',
    'Map',
    'Oil',
  ]);
  told.mockRestore();
});

it.each([
  ['picture', (game: Game, name: string) => game.galleryPicture(name, 'bay.svg')],
  ['piece', (game: Game, name: string) => game.galleryMusic(name, 'sea.mp3')],
])('the author is told when a new %s in a gallery has moved others, and only then', (what, declare) => {
  const told = vi.spyOn(console, 'warn').mockReturnValue();
  let edition: object | undefined;
  const start = (...names: string[]) => {
    const game = new Game('Inn', { font: null });
    for (const name of names) declare(game, name);
    edition = followGameEdition(game, edition);
  };
  start('Bay', 'Lamp');
  start('Bay', 'Lamp', 'Storm');
  expect(told).not.toHaveBeenCalled();
  start('Bay', 'Fog', 'Lamp', 'Storm');
  start('Bay', 'Fog', 'Lamp', 'Storm');
  expect(told.mock.calls).toEqual([[expect.stringContaining(`the ${what} "Lamp" has moved`)]]);
  told.mockRestore();
});
