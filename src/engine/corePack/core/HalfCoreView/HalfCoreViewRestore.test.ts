import { afterEach, expect, it } from 'vitest';
import { type HalfStage, playScene, says, shows, tells } from '../../../../../tests/halfStage';
import { choice, command } from '../../../../../tests/kit/chapters';

let scene: HalfStage;
afterEach(() => scene.close());

const number = (c_value: number | string, layer?: number) => ({ c_type: 5, c_value, layer });
const star = { c_type: 4, c_value: 'cg_star', layer: 12 };
const by = (targetX: number, type = 0) =>
  command(2003, {
    type,
    targetPos: 1,
    res_id: star,
    targetX: number(targetX),
    targetY: number(0),
    time: number(1),
  });
const fade = (type: number) => command(2004, { type, targetAlpha: number(120), time: number(1) });

const grow = (type: number) => command(2005, { type, targetScaleX: number(50), targetScaleY: number(150) });
/** A node of side commands alone. */
const silently = (...side: ReturnType<typeof command>[]) => ({
  cmd_event: { ...command(100, {}), cmd_type_ver: 'addtionEvent' },
  cmd_list: side,
});

it('shows every node as it was read', async () => {
  scene = await playScene([
    tells('begin', command(201, { res_id: 'bgimg_day' })),
    says('anna', 0, 'hello', command(202, { res_id: 'fgimg_rain', status: 1 })),
    says('ben', 2, 'hey', command(2001, { res_id: star, x: number(100), y: number(200) }), by(100)),
    says('ben', 3, 'me', by(100), by(150, 2), fade(1), by(50, 5)),
    shows('cg_sea', 'the sea', by(30)),
    says('anna', 1, 'once more', by(40, 3)),
    says('anna', 1, 'and more', by(40, 3)),
    says('ben', 3, 'yes', fade(3)),
    tells('she goes', by(40, 3)),
    tells('and grows', grow(3)),
    shows('cg_hill', '', by(200, 6)),
    silently(by(200, 6), fade(6)),
    tells(''),
    choice({ stay: [], go: [tells('gone')] }),
  ]);
  const nodes = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 13, 14];
  for (const at of nodes) {
    await scene.readTo(`c-${at}`);
    expect
      .soft(await scene.staysTheSame(`node${100 + at}`, () => scene.load(scene.save())), `node ${at}`)
      .toBe(true);
  }
});
