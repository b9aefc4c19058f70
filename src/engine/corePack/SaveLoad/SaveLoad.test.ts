import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import {
  add,
  aside,
  chapter,
  choice,
  equals,
  jumpTo,
  line,
  loop,
  when,
} from '../../../../tests/kit/chapters';
import { StoryReader } from '../../../../tests/StoryReader';
import { CoreMgrFun } from '../CoreMgrFun';
import { DataStore } from '../data/DataStore';
import { SaveLoad } from './SaveLoad';

let reader: StoryReader;

const first = chapter('first', [
  line('one', add(1, 10)),
  line('two', add(1, 5)),
  choice({ Stay: [line('stayed', add(1, 1))], Go: [line('gone'), line('far', add(1, 2))] }),
  loop(2, [line('round', add(1, 100)), aside('and round')]),
  when([equals(1, 217)], [line('217')], [line('another number')]),
  line('over', jumpTo(['second'])),
]);
const second = chapter('second', [line('new', add(1, 1000)), line('last')], { type: 1 });

beforeEach(async () => {
  reader = await StoryReader.open(first, second);
});

afterEach(() => reader.close());

const number = () => DataStore.instance.getValue('var', 1);

describe('a save', () => {
  it('leads back to every place of a story', async () => {
    await reader.start();
    const saves: [string, string, number][] = [];
    while (reader.sees) {
      saves.push([reader.sees, JSON.stringify(SaveLoad.instance.getCurrentData(reader.core)), number()]);
      await reader.next(1);
    }
    const story = saves.map(([seen]) => seen);
    expect(story).toEqual([
      'one',
      'two',
      'Stay | Go',
      'gone',
      'far',
      'round',
      'and round',
      'round',
      'and round',
      '217',
      'over',
      'new',
      'last',
    ]);
    const end = number();
    for (const [at, [, save, value]] of saves.entries()) {
      reader.forget();
      const core = await SaveLoad.instance.restoreToData(JSON.parse(save), CoreMgrFun.getGameView());
      CoreMgrFun.setCurrentCore(core);
      await reader.settle();
      expect(number()).toBe(value);
      expect(await reader.readOn([1])).toEqual(story.slice(at));
      expect(number()).toBe(end);
    }
  });
});
