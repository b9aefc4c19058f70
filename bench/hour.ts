/*
 * Lets two figures talk in auto-play for an hour of frames and reports how much heap stays behind.
 * The talk counts its rounds in a story variable, and that count is checked afterwards: a player
 * that got stuck would leave little behind and seem thrifty. Memory is read after a forced
 * collection, so Node has to run with gc exposed.
 */
import { openWork } from '../tests/kit/WorkReader';
import { snowyNight } from '../works/snowyNight';
import { repeatForever } from '../works/writer/flow';
import { background } from '../works/writer/scenery';
import type { NumberValue } from '../works/writer/values';
import { Work } from '../works/writer/Work';
import { growthInAnHour, LEAST_ROUNDS } from './anHour';
import type { Figure } from './Figure';

/** Two people who never stop talking, and how often they began anew. */
function endlessTalk(): { work: Work; rounds: NumberValue } {
  const work = new Work('Talk', { material: snowyNight.material });
  const rounds = work.number('rounds');
  // The index gives name and side: the fox is '0' and stands left, as 0 is falsy; the owl is '1'
  // and stands right.
  const [left, right] = ['fox.svg', 'owl.svg'].map((picture, at) =>
    work.role(`${at}`, { stands: at ? 'right' : 'left', picture: work.figure(picture) }),
  );
  const places = ['hut.svg', 'office.svg'].map(name => work.background(name));
  work
    .chapter('Talk')
    .tells(
      repeatForever([
        rounds.add(1),
        background(places[0]),
        left.says('雪下了一整夜，谁也没有听见敲门声。'),
        right.says('我听见了。'),
        background(places[1]),
        'They were silent for a while.',
        left.says('那你为什么不开门？'),
      ]),
    );
  return { work, rounds };
}

/** What an hour of auto-play leaves behind; on a small screen, since the pictures' size has no part in it. */
export async function measureHour(): Promise<Figure[]> {
  const { work, rounds } = endlessTalk();
  const reader = await openWork(work, { width: 180, height: 320 });
  // Has to be on before the frames run, as nobody taps.
  reader.engine.NqCommon.setAutoPlayStory(true);
  const growth = await growthInAnHour(reader.stage);
  if (Number(reader.value(rounds)) < LEAST_ROUNDS) throw new Error('the talk has stopped');
  reader.close();
  return [{ name: 'an hour of auto-play leaves behind', value: growth, bound: 1, unit: ' MB' }];
}
