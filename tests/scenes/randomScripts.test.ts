import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { quietConsole } from '../kit/scenes/sceneScript';
import { ScriptAuthor } from '../sceneScripts/ScriptAuthor';
import { ScriptCheck } from '../sceneScripts/ScriptCheck';
import { scriptText } from '../sceneScripts/scriptText';

/** `npm run scenes` writes new ones. */
const SEEDS = Array.from({ length: 16 }, (_, at) => at + 1);
const MOMENTS = 10;
const DAMAGES = 5;

// Authors and developers hear of what is wrong.
beforeEach(() => void quietConsole('error'));
afterEach(() => void vi.restoreAllMocks());

it('scripts of scenes lead to the same end from a save of any frame', async () => {
  for (const seed of SEEDS) {
    const author = new ScriptAuthor(seed);
    const data = author.writeScenes();
    const failure = await new ScriptCheck(data, author).tryLoads(MOMENTS);
    expect(failure, `seed ${seed}\n${scriptText(data)}`).toBeUndefined();
  }
});

it('a damaged save of scenes costs no more than those scenes', async () => {
  for (const seed of SEEDS) {
    const author = new ScriptAuthor(seed);
    const failure = await new ScriptCheck(author.writeScenes(), author).tryDamage(DAMAGES);
    expect(failure, `seed ${seed}`).toBeUndefined();
  }
});
