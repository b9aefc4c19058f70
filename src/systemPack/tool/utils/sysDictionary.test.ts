/*
 * Covers three helpers of system scenes: the ordered dictionary, the object pool and the observer.
 * Each test fixes an order that callers can see: of keys, of reuse, or of listeners that change
 * during a notice.
 */
import { expect, it } from 'vitest';
import { CultivatePool } from '../CultivatePool';
import { SystemObserver } from '../SystemObserver';
import { sysDictionary } from './sysDictionary';

it('a dictionary keeps whole numbers ascending before all other keys', () => {
  const dictionary = new sysDictionary<string>();
  for (const key of [3, '10', 'x', 1, '07', '__proto__']) dictionary.insert(key, `at ${key}`);
  dictionary.insert('x', 'again');
  // `07` isn't the usual decimal form of a number, so it stays among the texts, in order of
  // arrival. Inserting `x` again changes its value but not its place.
  expect(dictionary.keys).toEqual(['1', '3', '10', 'x', '07', '__proto__']);
  expect(dictionary.getValue(10)).toBe('at 10');
  expect(dictionary.getValue('constructor')).toBeUndefined();
  // Keys are compared as texts: `10` sorts before `3`, so `x` is the first that fits.
  expect(dictionary.find((_, key) => key > '3')).toBe('again');
  dictionary.remove(3);
  expect(dictionary.length).toBe(5);
});

it('the pool hands out the latest object of a class, made fresh, and keeps thirty', () => {
  class Cell {
    constructor(public content: string) {}
    reset(content: string): void {
      this.content = content;
    }
  }
  const pool = new CultivatePool();
  const cells = Array.from({ length: 31 }, (_, at) => new Cell(`${at}`));
  for (const cell of cells) pool.add(cell);
  // The pool was full at thirty, so the last cell, at index 30, wasn't kept and index 29 is the
  // latest.
  expect(pool.get(Cell, 'new')).toBe(cells[29]);
  expect(cells[29].content).toBe('new');
  pool.reset();
  expect(cells).not.toContain(pool.get(Cell, 'other'));
});

it('a notice reaches who comes meanwhile, and nobody who has gone', () => {
  const observer = new SystemObserver();
  const heard: string[] = [];
  const last = () => heard.push('last');
  const late = () => heard.push('late');
  observer.watch('change', () => {
    heard.push('first');
    observer.removeWatch('change', last);
    observer.watch('change', late);
  });
  observer.watch('change', last);
  observer.notice('change');
  expect(heard).toEqual(['first', 'late']);
  // The extra object wasn't given when `late` was registered, so this removes nothing.
  observer.removeWatch('change', late, {});
  expect(observer.hasEventListener('change')).toBe(true);
});
