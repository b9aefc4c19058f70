import { VarCompare } from '../src/engine/corePack/core/cmdEvent/VarCompare';
import { freshStore } from '../tests/kit/freshStore';
import { type Figure, typical } from './Figure';

/** One evaluation is quicker than the clock can tell; in many, the machine would do something else in between. */
const EVALUATIONS = 100;
const ROUNDS = 400;
const WARM_UP = 200;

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

function timeOf(step: () => void): number {
  const start = performance.now();
  for (let i = 0; i < EVALUATIONS; i++) step();
  return performance.now() - start;
}

/** A list of conditions, from its records to its result. */
function evaluate(): void {
  const test = new VarCompare({ conditions: CONDITIONS });
  test.init();
  test.update();
  if (test.result !== 'true') throw new Error(`the conditions are ${test.result}`);
}

const TEXT = JSON.stringify(CONDITIONS);
const parse = () => JSON.parse(TEXT);

/** Measures what branches and options cost. */
export async function measureConditions(): Promise<Figure[]> {
  const { store } = freshStore({}, undefined, { SAL_log: () => {} });
  store.setValue('var', 1, 5);
  const rounds = Array.from({ length: WARM_UP + ROUNDS }, () => [timeOf(evaluate), timeOf(parse)]);
  const usual = (part: number) => typical(rounds.slice(WARM_UP).map(times => times[part]));
  return [{ name: 'a list of conditions, against JSON.parse', value: usual(0) / usual(1), bound: 6 }];
}
