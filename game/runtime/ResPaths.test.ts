import { existsSync } from 'node:fs';
import { afterEach, expect, it } from 'vitest';
import { settings } from '../../platform/settings';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { rt } from './globals';
import { initGameFitURL, paths } from './ResPaths';

let stage: Stage;
afterEach(() => stage.close());

it.each([
  [800, 600],
  [960, 540],
  [1280, 720],
  [1920, 1080],
  [540, 960],
  [720, 1280],
  [1080, 1920],
])('names pictures that the platform has, for works of %i by %i', async (width, height) => {
  stage = await openStage();
  bareGame(stage);
  Object.assign(rt, { gGameWidth: width, gGameHeight: height });
  initGameFitURL();
  const splash = ['pbg', 'pf', 'ph', 'logo'].map(name => `${paths.splashLoading}${name}.png`);
  const named = Object.values(paths).flatMap(path => (typeof path === 'object' ? Object.values(path) : path));
  const pictures = [...named, ...splash].filter(path => /\.(png|jpg)$/.test(path ?? ''));
  expect(pictures.length).toBeGreaterThan(50);
  const fileOf = (address = '') =>
    address.replace(paths.M_IMG_SERVER_URL_V2, `${settings.folders['/engine/']}/`);
  expect(pictures.filter(path => !existsSync(fileOf(path)))).toEqual([]);
});
