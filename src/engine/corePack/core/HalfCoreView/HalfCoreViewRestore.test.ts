import { afterEach, describe, expect, it } from 'vitest';
import { add, choice, command } from '../../../../../tests/kit/chapters';
import { type HalfStage, playScene, says, shows, tells } from '../../../../../tests/kit/views/halfStage';
import { NqCommon } from '../../../sal/NqCommon';
import { DataStore } from '../../data/DataStore';
import { ShakeTool } from '../Shake/ShakeTool';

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
    tells('she goes', command(701, { text: 'for good' }), by(40, 3)),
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

it('finds the camera where its moves have ended', async () => {
  const pan = (move_direction: number, more = {}) => {
    const move_single = { move_direction, move_time: 1, move_speed_type: 1 };
    const animation_tween = { move_style: 2, move_single };
    return command(201, { res_id: 'bgimg_hills', animation_tween, ...more });
  };
  const AT_ONCE = { animation_fadein: 4 };
  scene = await playScene([
    tells('up', pan(1)),
    tells('and stay', command(201, { res_id: 'bgimg_hills', ...AT_ONCE })),
    tells('to the right', pan(4, AT_ONCE)),
    tells('and down', pan(2, AT_ONCE)),
    tells('once more', command(201, { res_id: 'bgimg_hills' })),
  ]);
  await scene.stage.wait(5000);
  for (let node = 1; node <= 5; node++) {
    await scene.readTo(`c-${node}`);
    await scene.stage.wait(3000);
    const isSame = await scene.staysTheSame(`camera${node}`, () => scene.load(scene.save()));
    expect.soft(isSame, `node ${node}`).toBe(true);
  }
});

it('shows what performances have left of the scene', async () => {
  const photo = command(203, { animation_detail: { index: 0 } });
  const walk = (move_pos: number) => {
    const values = { move_pos, move_local: 0, move_count: 1, move_style: 0 };
    return command(203, { animation_detail: { index: 2, values } });
  };
  scene = await playScene([
    says('anna', 0, 'hello', command(202, { res_id: 'fgimg_rain', status: 1 })),
    says('ben', 2, 'hey'),
    tells('anna walks', walk(0)),
    says('ben', 2, 'and I?'),
    tells('nobody walks', walk(1)),
    shows('cg_sea', 'the sea'),
    choice({ stay: [], go: [] }, photo),
  ]);
  for (let node = 1; node <= 7; node++) {
    await scene.readTo(`c-${node}`);
    const isSame = await scene.staysTheSame(`left${node}`, () => scene.load(scene.save()));
    expect.soft(isSame, `node ${node}`).toBe(true);
  }
});

it('sets the values of a node that was left while its background still changed', async () => {
  const dusk = command(201, { res_id: 'bgimg_hills', animation_fadein: 1 });
  scene = await playScene([tells('one', add(1, 1)), tells('two #V[1]', dusk, add(1, 10))]);
  await scene.readTo('c-1');
  await scene.stage.tap(windowInfo.width / 2, 100);
  await scene.stage.wait(200);
  const number = () => DataStore.instance.getValue('var', 1);
  expect([scene.core.currentSid, number()]).toEqual(['c-2', 1]);
  const left = scene.save();
  await scene.load(left);
  expect([scene.stage.texts(), number()]).toEqual([['two 11'], 11]);
  // They aren't set twice.
  await scene.load(scene.save());
  expect(number()).toBe(11);
});

const shake = (time: number) => command(501, { time, rate: 1, max_dis: 1, wait_timeout: 0 });

it('goes on from the first node, where nothing has been said', async () => {
  scene = await playScene([tells('begin'), tells('end')]);
  await scene.load({ ...scene.save(), curSid: 'c_firstId' });
  expect([scene.core.currentSid, scene.stage.texts()]).toEqual(['c-1', ['begin']]);
  // Nothing hurries the reader any more.
  expect([NqCommon.isQuickSkip, scene.core.isRestoring]).toEqual([false, false]);
  await scene.readTo('c-2');
});

it('lets fast-forward pass the line that a save stands on', async () => {
  scene = await playScene([says('anna', 0, 'hello'), says('ben', 2, 'hey')]);
  await scene.load(scene.save());
  NqCommon.isQuickSkip = true;
  await scene.stage.until(() => scene.core.currentSid === 'c-2', 500);
});

it.each([
  { shakes: [shake(-1)], goesOn: true },
  { shakes: [shake(10)], goesOn: false },
  { shakes: [shake(-1), shake(0)], goesOn: false },
])('shakes again only while it would still shake: $goesOn', async ({ shakes, goesOn }) => {
  scene = await playScene([...shakes.map(each => tells('!', each)), tells('?')]);
  await scene.readTo(`c-${shakes.length + 1}`);
  await scene.load(scene.save());
  expect(ShakeTool.getInstance().itemArr.length > 0).toBe(goesOn);
});

it('offers an open choice again, unless the reader has left it', async () => {
  scene = await playScene([says('anna', 0, 'well?'), choice({ stay: [], go: [] })]);
  await scene.readTo('c-2');
  const record = scene.save();
  await scene.load(record);
  expect(scene.stage.texts()).toEqual(['well?', 'stay', 'go']);
  await scene.load({ ...record, clearDiff: true } as typeof record);
  expect(scene.stage.texts()).toEqual(['well?']);
});

/** The screen of a save from before the reader's path was kept. */
async function former(viewMgr: object) {
  const { view, core, stage } = scene;
  const record = { curSid: 'c-2', viewMgr } as never;
  let texts: string[] | undefined;
  view.restore(record, false, () => {
    texts = stage.texts();
  });
  await stage.until(() => texts);
  return { texts, sid: core.currentSid, bg: view.backGround.getBgSrc().split('/').at(-1) };
}

describe('a save of an older form', () => {
  const bg = 'http://localhost:8080/bgimg_night.png';
  const anna = {
    roleId: 'anna',
    name: 'Anna',
    posStatus: 0,
    status: 0,
    rolePic: '',
    text: 'hello',
    isCurrent: true,
    hideMsg: false,
  };
  const listens = { ...anna, talkStatus: 'listen' };
  const talks = { ...anna, roleId: 'ben', name: 'Ben', posStatus: 2, text: 'hey', talkStatus: 'talk' };

  it.each([
    { form: 'third', viewMgr: { version: 3, bg, talkView: { left: listens, right: talks } } },
    { form: 'second', viewMgr: { version: 2, bg, fg: '', talkView: { left: listens, right: talks } } },
  ])('shows its screen: $form', async ({ viewMgr }) => {
    scene = await playScene([says('anna', 0, 'hello'), says('ben', 2, 'hey')]);
    expect(await former(viewMgr)).toEqual({ texts: ['Ben', 'hey'], sid: 'c-2', bg: 'bgimg_night.png' });
  });

  it.each([
    { shown: 'a line', main: says('ben', 2, 'hey'), texts: ['hey'] },
    { shown: 'a line in the box', main: says('ben', 3, 'me'), texts: ['me'] },
    { shown: 'an illustration', main: shows('cg_sea', 'the sea'), texts: ['the sea'] },
    { shown: 'a narration', main: tells('night falls'), texts: ['night falls'] },
    { shown: 'a choice', main: choice({ stay: [], go: [] }), texts: ['hello', 'stay', 'go'] },
  ])('lets the reader go on where the oldest form stands: $shown', async ({ main, texts }) => {
    scene = await playScene([says('anna', 0, 'hello'), main, tells('and on')]);
    const { stage } = scene;
    const role_id = 'anna';
    const supportRoles = [
      { _textEvent: command(100, { role_id, image_id: 'roleimg_anna', status: 0, text: 'hello' }) },
    ];
    expect(await former({ bg, fg: '', supportRoles })).toMatchObject({ sid: 'c-2', bg: 'bgimg_night.png' });
    await stage.wait(1500);
    expect(stage.texts()).toEqual(texts);
    if (texts.includes('go')) await stage.tapText('go');
    await scene.readTo('c-3');
  });
});
