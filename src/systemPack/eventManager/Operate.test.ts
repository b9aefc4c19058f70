import { afterEach, expect, it, vi } from 'vitest';
import { quietConsole, sceneScript } from '../../../tests/kit/scenes/sceneScript';
import { NPromise } from '../../engine/utils/NPromise';
import { BaseEvent } from './event/BaseEvent';
import { SystemDataOperate, whenKnown } from './Operate';

afterEach(() => vi.restoreAllMocks());

const scene = () => {
  const { store, story, scene } = sceneScript(({ key, index, value }) => `${key} ${index} ${value}`);
  const read = (operand: object) =>
    SystemDataOperate.getDataVar(operand as never, store, scene.sceneInterfaceFunc);
  return { store, story, read };
};

it.each([
  [{ c_type: -1 }, ''],
  [{ c_type: 0, c_value: 2 }, 12],
  [{ c_type: 1, c_value: 2 }, 12],
  [{ c_type: 3, c_value: 2 }, 'a text'],
  [{ c_type: 4, c_value: 2 }, null],
  [{ c_type: 5, c_value: '5' }, '5'],
  [{ c_type: 6, c_value: 5 }, 5],
  [{ c_type: 6, c_value: 'this.int-0|0x3|3.9' }, 3],
  [{ c_type: 16, key: 'this.int-0' }, 3],
  [{ c_type: 19, c_value: 5 }, '5'],
  [{ c_type: 20, key: 'this.str-0' }, 3],
  [{ c_type: 20, key: 'this.int-0' }, 0],
  [{ c_type: 20, key: 'this.obj-0' }, 2],
  [{ c_type: 25 }, 0],
  [{ c_type: 13, c_value: 7 }, 'internet 13 7'],
  [{ c_type: 99 }, null],
])('reads the operand %j', (operand, value) => {
  const { store, story, read } = scene();
  Object.assign(story, { 'root.int-2': 12, 'root.str-2': 'a text' });
  store.setValue('this.int-0', 3);
  store.setValue('this.str-0', 'abc');
  store.setValue('this.list-0', [1, 2]);
  store.setValue('this.obj-0', { sourceKey: 'this.list-0' });
  expect(read(operand)).toBe(value);
});

it('draws random numbers from the smallest to the largest', () => {
  const { read } = scene();
  const random = vi.spyOn(Math, 'random');
  const drawn = [0, 0.5, 0.999].map(chance => {
    random.mockReturnValue(chance);
    return read({ c_type: 6, c_value: '3|1' });
  });
  expect(drawn).toEqual([1, 2, 3]);
});

it.each([
  [7, 3, 2, 3],
  [-7, 3, 2, -4],
  [-7, 10, 3, -1],
  [7, 10, -3, 1],
  [5, 3, 0, Number.POSITIVE_INFINITY],
  [5, 4, 2, 2],
  [5, 9, 2, 5],
])('%d changed by operator %d and %d is %d', (target, operator, number, result) => {
  const warning = quietConsole('warn');
  expect(SystemDataOperate.calculator(target, number, operator)).toBe(result);
  expect(warning).toHaveBeenCalledTimes(operator === 9 ? 1 : 0);
});

const MORE = 5;
const EQUAL = 9;
const BOTH = 11;
const EITHER = 12;
const UNEQUAL = 13;

it.each([
  ['10', MORE, '9', false],
  [10, MORE, '9', true],
  ['x', MORE, 1, false],
  [[], EQUAL, '', true],
  [null, EQUAL, 'null', true],
  [Number.NaN, EQUAL, {}, true],
  [0, EQUAL, '', false],
  [0, EQUAL, ' 0 ', true],
  [16, EQUAL, '0x10', true],
  [false, EQUAL, 'false', true],
  [false, EQUAL, 0, false],
  [{ a: 1 }, UNEQUAL, '{"a":1}', false],
  ['', BOTH, 1, true],
  [0, BOTH, 1, false],
  [0, EITHER, 0, false],
  [0, EITHER, '0', true],
  [1, 4, 1, false],
])('%j %d %j is %s', (one, operator, other, holds) => {
  const [first, second] = [one, other].map(SystemDataOperate.getData);
  expect(Boolean(SystemDataOperate.judgeCompareIf(first, second, operator))).toBe(holds);
});

/** Waits for the values that it's given, and notes what it hears. */
class Ask extends BaseEvent<{ values: unknown[]; heard: unknown[] }> {
  override exe(): void {
    const { values, heard } = this.attribuate;
    whenKnown(this, values, known => {
      heard.push(...known);
      this.exeFinish();
    });
  }
}

it('a script waits for late values, and goes on when one of them fails', async () => {
  const { run, interpreter, scene } = sceneScript();
  const heard: unknown[] = [];
  let resolve!: (value: number) => void;
  const late = () => new NPromise<number>(settle => (resolve = settle as typeof resolve));
  const known = new NPromise<string>(settle => settle('now'));

  expect(run([Ask, { values: [1, known], heard }])).toBe(true);
  expect(run([Ask, { values: [late(), Promise.resolve('soon')], heard }])).toBe(false);
  await Promise.resolve();
  expect(heard).toEqual([1, 'now']);
  resolve(5);
  interpreter.onUpdate();
  expect([heard.splice(0), interpreter.finish]).toEqual([[1, 'now', 5, 'soon'], true]);

  const failing = new NPromise((_, reject) => reject());
  expect(run([Ask, { values: [late(), failing], heard }])).toBe(true);
  resolve(6);
  run([Ask, { values: [late()], heard }]);
  scene.isDispose = true;
  resolve(7);
  expect(heard).toEqual([]);
});
