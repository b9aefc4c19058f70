import { expect, it } from 'vitest';
import type { Mode } from '../../works/writer/Chapter';
import { choice, goTo, repeat } from '../../works/writer/flow';
import { LayerPicture } from '../../works/writer/scenery';
import { random } from '../../works/writer/values';
import { Work } from '../../works/writer/Work';
import { openWork } from '../kit/WorkReader';
import { picturesOf } from '../stories/pictures';

/** Until messages and pages have come to rest, in milliseconds. */
const REST = 1500;

/** Pictures that stand where values or chance have put them, in a loop, in a child chapter and after it. */
function sky(mode: Mode): Work {
  const work = new Work('Sky');
  const height = work.number('height');
  const [gull, kite] = ['gull.svg', 'kite.svg'].map(
    (name, at) => new LayerPicture(work.illustration(name), 12 + at),
  );
  const fox = work.role('Fox', { stands: 'left' });
  const main = work.chapter('Main', { mode });
  const sea = work.child('Sea', { mode });
  main.tells(
    height.set(300),
    gull.show(height, height, { scale: 30 }),
    height.add(300),
    kite.show(random(100, 900), height, { scale: 30 }),
    height.add(300),
    fox.says('1'),
    repeat(2, [gull.moveTo(height, height, 0), height.add(100), fox.says('2'), choice({ A: [], B: [] })]),
    goTo(sea, { keepsScreen: true }),
    fox.says('4'),
  );
  sea.tells(kite.moveTo(height, height, 0), height.add(300), fox.says('3'));
  return work;
}

it.each<Mode>(['scene', 'bust', 'chat'])(
  '%s: pictures stay where values and chance have put them',
  async mode => {
    const work = sky(mode);
    const files = picturesOf(work);
    const reader = await openWork(work, { width: 270, height: 480, drawsOnDemand: true, files });
    const screen = async () => {
      await reader.stage.wait(REST);
      return reader.stage.pixels();
    };
    const changed: string[] = [];
    while (!reader.hasEnded) {
      const before = await screen();
      // A second load finds what the first one has kept.
      for (let load = 1; load <= 2; load++) {
        await reader.bookmark(1);
        await reader.openBookmark(1);
        if (!before.equals(await screen())) changed.push(`${reader.line()}${reader.options()}, load ${load}`);
      }
      await reader.next(reader.options().length > 0 ? 0 : undefined);
    }
    reader.close();
    expect(changed).toEqual([]);
  },
);
