import { VarCompare } from '../src/engine/corePack/core/cmdEvent/VarCompare';
import { freshStore } from '../tests/kit/freshStore';
import { type Figure, typical } from './Figure';

/** One evaluation is quicker than the clock can tell. */
const EVALUATIONS = 1000;
const ROUNDS = 40;
const WARM_UP = 20;

const MORE = 5;
const EQUAL = 9;
const number = (c_value: number) => ({ c_type: 1, c_value });
const fixed = (c_value: string) => ({ c_type: 5, c_value });

/** Three comparisons, which all hold. */
const CONDITIONS = [
  { type: MORE, var_operate: number(1), var_operated: fixed('3') },
  { type: EQUAL, var_operate: number(2), var_operated: fixed('0') },
  { type: EQUAL, var_operate: number(1), var_operated: number(1) },
];

/** Microseconds for a list of conditions, from its records to its result. */
function timeList(): number {
  const start = performance.now();
  for (let i = 0; i < EVALUATIONS; i++) {
    const test = new VarCompare({ conditions: CONDITIONS });
    test.init();
    test.update();
    if (test.result !== 'true') throw new Error(`the conditions are ${test.result}`);
  }
  return ((performance.now() - start) * 1000) / EVALUATIONS;
}

/** Measures what branches and options cost. */
export async function measureConditions(): Promise<Figure[]> {
  const { store } = freshStore({}, undefined, { SAL_log: () => {} });
  store.setValue('var', 1, 5);
  const times = Array.from({ length: WARM_UP + ROUNDS }, timeList);
  return [{ name: 'a list of conditions', value: typical(times.slice(WARM_UP)), bound: 10, unit: ' µs' }];
}
