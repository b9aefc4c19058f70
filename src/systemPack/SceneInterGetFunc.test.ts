/*
 * Checks that "root" keys reach the scene's own store as "this" and leave the story untouched,
 * while constants keep their name and are read from the story.
 */
import { expect, it } from 'vitest';
import { sceneScript } from '../../tests/kit/scenes/sceneScript';
import { SceneInterGetFunc } from './SceneInterGetFunc';

it('reads and writes a scene’s own variables as "root"', () => {
  const { scene, store, story } = sceneScript();
  const access = new SceneInterGetFunc(scene);
  access.setValue('root.int-1', 4);
  expect([store.getValue('this.int-1'), access.getValue('root.int-1'), story]).toEqual([4, 4, {}]);
  story['root.constant_lib-0'] = 'a constant';
  expect(access.getValue('root.constant_lib-0')).toBe('a constant');
});
