/*
 * Shows notices on a stage of 960 by 540 and checks their texts and heights as time passes.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { CHintMessage } from './CHintMessage';

let stage: Stage;
let hint: CHintMessage;

beforeEach(async () => {
  stage = await openStage({ width: 960, height: 540 });
  bareGame(stage);
  hint = new CHintMessage();
  // Nothing else counts the frames here; once the notice is disposed of, message is null and the
  // counting stops.
  host.SAL_globalUpdate(rt.g, () => hint.message && hint.update());
});
afterEach(() => stage.close());

it('comes, stays and goes; whatever is asked for meanwhile is dropped', async () => {
  const y = () => host.SAL_getElementPosY(hint.message);
  hint.setHint('Saved');
  hint.setHint('Too early');
  expect(y()).toBe(324);
  await stage.wait(400);
  // The way in takes 300 ms and ends at half the height, 270.
  expect([stage.texts(), y()]).toEqual([['Saved'], 270]);
  stage.picture('game-hint.png');
  await stage.wait(1350);
  // Five characters stay for the shortest time, 1.5 seconds, so it's now on its way up to 216.
  expect(y()).toBeLessThan(240);
  await stage.wait(100);
  expect([stage.texts(), hint.canOpen]).toEqual([[], true]);
  hint.setHint('Next', '#ffd023');
  await stage.wait(400);
  expect(stage.texts()).toEqual(['Next']);
});

it('stays as long as it takes to read it', async () => {
  hint.setHint('未登录不能使用云存档。');
  await stage.wait(2000);
  // Eleven characters at a fifth of a second each make 2.2 seconds, and the way out adds 0.3.
  expect(stage.sees('未登录不能使用云存档。')).toBe(true);
  await stage.wait(1000);
  expect(stage.texts()).toEqual([]);
});

it('stays until it is taken away when it was asked to', async () => {
  hint.setHint('Offline', undefined, true);
  await stage.wait(3000);
  expect(stage.texts()).toEqual(['Offline']);
  hint.dispose();
  // Would be dropped without the dispose before it.
  hint.setHint('Online');
  await stage.wait(400);
  expect(stage.texts()).toEqual(['Online']);
});
