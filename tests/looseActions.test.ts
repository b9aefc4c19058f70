import { expect, it } from 'vitest';
import type { Mode } from '../works/writer/Chapter';
import { aside } from '../works/writer/flow';
import { call, chat } from '../works/writer/looks';
import { foreground, illustration, LayerPicture, noForeground, ScenePart } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { openWork } from './kit/WorkReader';
import { picturesOf } from './stories/pictures';

/** Until everything has faded and moved, in milliseconds. */
const REST = 4000;
/** Lines at which the reader stays for a while. */
const LOOKS = /!$/;

/** Much that comes and goes takes the place of what still comes or goes. */
function harbour(mode: Mode): Work {
  const work = new Work('Harbour', { id: '7' });
  const fox = work.role('Fox', { stands: 'left', picture: work.figure('fox.svg') });
  const ann = work.role('Ann', { stands: 'main', picture: work.figure('ann.svg') });
  const looks = { chat: chat('Fox'), phone: call(fox, '#') };
  const look = looks[mode as keyof typeof looks];
  const gull = new LayerPicture(work.illustration('gull.svg'), 12);
  const [map, mist, rain] = [
    work.illustration('map.svg'),
    work.foreground('mist.svg'),
    work.foreground('rain.svg'),
  ];
  work
    .chapter('One', { mode, look, background: work.background('meadow.svg') })
    .tells(
      aside('Dusk!'),
      ann.says('One.'),
      fox.says('Two.'),
      ann.says('Three!'),
      gull.show(200, 300),
      gull.fadeTo(0, 3),
      gull.turnTo(90, 3),
      'Four.',
      gull.fadeTo(80, 0.2),
      gull.turnTo(30, 0.2),
      'Five!',
      foreground(mist, 100),
      'Six.',
      noForeground(3000),
      'Seven.',
      foreground(rain, 100),
      'Eight!',
      illustration(map, 'Nine.'),
      fox.says('Ten!'),
      illustration(map, 'Eleven.'),
      aside('Night.', 'top'),
      aside('Late night!', 'bottom'),
      'Twelve.',
      aside('Morning!'),
      fox.says('Thirteen.'),
      new ScenePart('left').fadeTo(0, 3),
      fox.says('Fourteen.'),
      fox.says('Fifteen!'),
    );
  return work;
}

async function views(mode: Mode, hasLooseActions: boolean): Promise<Map<string, Buffer>> {
  const work = harbour(mode);
  const screen = { width: 270, height: 480, drawsOnDemand: true };
  const reader = await openWork(work, { ...screen, files: picturesOf(work), hasLooseActions });
  const seen = new Map<string, Buffer>();
  while (!reader.hasEnded) {
    const line = reader.line();
    if (LOOKS.test(line)) {
      await reader.stage.wait(REST);
      seen.set(line, reader.stage.pixels());
    }
    await reader.tap();
  }
  reader.close();
  return seen;
}

it.each(['scene', 'bust', 'phone', 'chat', 'pictureBook'] as const)(
  'a %s ends up the same on hosts that let a new fade, move or turn run beside the last one',
  async mode => {
    const expected = await views(mode, false);
    const found = await views(mode, true);
    expect(expected.size).toBe(8);
    const changed = [...expected].filter(([line, view]) => !found.get(line)?.equals(view));
    expect(changed.map(([line]) => line)).toEqual([]);
  },
);
