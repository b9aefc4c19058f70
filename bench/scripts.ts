/*
 * Runs the same counting loop in the scenes' script interpreter and in inkjs and answers the
 * median ratio of their times, below 1 when the scene is quicker. The ink source is compiled once,
 * when the module loads, so compiling is never timed.
 */
import { Story } from 'inkjs';
import { Compiler } from 'inkjs/compiler/Compiler';
import { add, interpreter, loop, N, scriptOwner } from '../tests/kit/scenes/scriptOwner';
import { type Figure, median } from './Figure';

const ROUNDS = 100_000;
const PASSES = 5;
const WARM_UP = 1;

/** Counts up to the rounds: a condition and a change of value each. */
const INK = new Compiler(`
VAR count = 0
-> again
=== again
{ count < ${ROUNDS}:
  ~ count = count + 1
  -> again
}
-> END
`)
  .Compile()
  .ToJson();

/**
 * Callers set up outside the callback to keep that off the clock. The count has to come back as
 * exactly 100,000, or a loop that ended early would pass for a quick one.
 */
function timeOf(count: () => unknown): number {
  const start = performance.now();
  const counted = count();
  const time = performance.now() - start;
  if (counted !== ROUNDS) throw new Error(`the loop ended at ${counted}`);
  return time;
}

function timeOfScene(): number {
  const owner = scriptOwner();
  const manager = interpreter(owner);
  const time = timeOf(() => {
    manager.onInitData([loop(N, ROUNDS, add(N))], 0, 'init');
    while (!manager.finish) manager.onUpdate();
    return owner._dataManager.getValue(N);
  });
  manager.dispose();
  return time;
}

function timeOfInk(): number {
  // A new story for each pass, since the count stays in its variables.
  const story = new Story(INK!);
  return timeOf(() => {
    while (story.canContinue) story.Continue();
    return story.variablesState.$('count');
  });
}

/** Measures what the scripts of scenes cost. */
export async function measureScripts(): Promise<Figure[]> {
  const ratios = Array.from({ length: WARM_UP + PASSES }, () => timeOfScene() / timeOfInk());
  const value = median(ratios.slice(WARM_UP));
  return [{ name: `a scene's script, ${ROUNDS} rounds of a loop, against inkjs`, value, bound: 1 }];
}
