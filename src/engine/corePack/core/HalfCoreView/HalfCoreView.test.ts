/*
 * Plays short chapters on a test stage and checks what the reader sees while tapping, waiting,
 * saving and loading. Each test opens its own scene with playScene, brings the story to a node by
 * its sid, and then looks at the core, the view or the texts on the stage. Nodes are numbered from
 * c-1 in the order they are given. Time matters throughout: fades, shakes and taps overlap, so the
 * waits between steps are part of what is tested. The scene is shared through one variable and
 * closed after each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { add, choice, command, loop, type Node, node } from '../../../../../tests/kit/chapters';
import { type HalfStage, playScene, says, shows, tells } from '../../../../../tests/kit/views/halfStage';
import type { LSprite } from '../../../root/LSprite';
import { EventCenter } from '../BustCoreView/EventCenter';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { RoleFadeOut } from '../cmdEvent/RoleFadeOut';
import { ShakeTool } from '../Shake/ShakeTool';

let scene: HalfStage;
afterEach(() => scene.close());

const number = (c_value: number) => ({ c_type: 5, c_value });
/** A command made for the scene that is open. */
const make = <E extends BaseEvent>(code: number, argv: object) =>
  scene.core.scriptMaker.makeEvent(command(code, argv), scene.core, 'c-1') as E;

describe('a tap', () => {
  const taken = vi.fn();
  // The event centre outlives a scene, so the listener is taken off again after each test and its
  // count cleared.
  beforeEach(() => EventCenter.addEventListener(EventCenter.CANVAS_CLICK, taken));
  afterEach(() => {
    EventCenter.removeEventListener(EventCenter.CANVAS_CLICK, taken);
    taken.mockClear();
  });
  const tap = () => scene.stage.tap(540, 300);

  // The click event is expected for a line alone; narrations and illustrations go on without
  // sending it.
  it.each([
    { what: 'a line', first: says('anna', 0, 'hello'), calls: 1 },
    { what: 'a narration', first: tells('hello'), calls: 0 },
    { what: 'an illustration', first: shows('cg_sea', 'hello'), calls: 0 },
  ])('goes on from $what, once', async ({ first, calls }) => {
    scene = await playScene([first, says('ben', 2, 'next')]);
    await scene.readTo('c-1');
    // Only the tap below is to count, not calls made on the way to c-1.
    taken.mockClear();
    await tap();
    await scene.stage.frames(3);
    expect([scene.core.currentSid, taken.mock.calls.length]).toEqual(['c-2', calls]);
  });

  it('leaves a choice to its options', async () => {
    // Both options are empty and lead on to the same narration, so what matters is that both are
    // still there half a second after a tap beside them.
    scene = await playScene([choice({ stay: [], go: [] }), tells('next')]);
    await scene.readTo('c-1');
    await tap();
    await scene.stage.wait(500);
    expect(scene.stage.texts()).toEqual(['stay', 'go']);
    await scene.stage.tapText('go');
    await scene.stage.until(() => scene.stage.sees('next'));
  });

  it.each([
    ['in the speech box', 0],
    ["in the main character's box", 3],
  ])('on a text that is longer than its box goes on as well, %s', async (_where, side) => {
    // The text has 250 characters, enough to need scrolling. The third line is there to tell a tap
    // that counts twice: it would end at c-3.
    scene = await playScene([
      says('anna', side, 'Long ago. '.repeat(25)),
      says('ben', 2, 'next'),
      says('ben', 2, 'last'),
    ]);
    await scene.readTo('c-1');
    const [x, y] = [540, side === 3 ? 1550 : 1130];
    // The finger scrolls the text, and then taps it.
    await scene.stage.press(x, y);
    // A finger that has moved 200 pixels before it lifts must not count as a tap, so the story
    // stays at c-1.
    await scene.stage.move(x, y + 200);
    await scene.stage.release(x, y + 200);
    expect(scene.core.currentSid).toBe('c-1');
    await scene.stage.tap(x, y);
    await scene.stage.frames(3);
    expect(scene.core.currentSid).toBe('c-2');
  });

  it.each([
    ['a line', says('anna', 0, 'round #v[1]', add(1, 1))],
    ["the main character's line", says('me', 3, 'round #v[1]', add(1, 1))],
    ['a narration', tells('round #v[1]', add(1, 1))],
  ])('never ends %s that nobody has seen yet, however fast taps come', async (_what, text) => {
    const picture = { cg_id: 'cg_sea', text: '', text_pos: 2, animation_timeout: 300 };
    // Each round puts up the picture, adds one to the variable and shows its value, so a round
    // that was skipped leaves a gap in the numbers.
    scene = await playScene([loop(3, [node(command(110, picture)), text]), tells('over')]);
    const { stage } = scene;
    const rounds = new Set<string>();
    // Taps follow each other without a pause, also while the picture is still coming or going.
    while (!stage.sees('over')) {
      await tap();
      // A text that has got no further than the word is passed over, as a digit must follow. The
      // set keeps the first sighting of each round, in order.
      for (const each of stage.texts()) if (/^round \d/.test(each)) rounds.add(each);
    }
    expect([...rounds]).toEqual(['round 1', 'round 2', 'round 3']);
  });

  it('waits for a shake that the story waits for', async () => {
    const shake = command(501, { time: 1, rate: 1, max_dis: 1, wait_timeout: 1 });
    scene = await playScene([says('anna', 0, 'hello', shake), says('ben', 2, 'next')]);
    // The line has to be the current command first, so that the taps meet it and not the start of
    // the scene.
    await scene.stage.until(() => scene.core.current_cmd?.code === 100);
    // Neither the story nor the click event may react until the shake is over.
    for (let i = 0; i < 5; i++) await tap();
    expect([scene.core.currentSid, taken.mock.calls.length]).toEqual(['c-1', 0]);
    await scene.stage.wait(1500);
    await scene.readTo('c-2');
  });
});

describe('an illustration', () => {
  // A function, because the view exists only once a scene is open. It is called at c-2, so fades
  // on the way there don't count.
  const fades = () => vi.spyOn(scene.view.current_cg, 'fadeOut');
  const timed = (cg_id: string, times: object) =>
    node(command(110, { cg_id, text: '', text_pos: 2, ...times }));

  // The same picture with another caption stays, but another picture or another animation time
  // makes it leave. A narration needs the place only if it has a text. A background command takes
  // the illustration away only when it changes the background: day comes after day in one case,
  // night in the other.
  it.each([
    { next: shows('cg_sea', 'still'), leaves: false },
    { next: shows('cg_hill', 'else'), leaves: true },
    { next: timed('cg_sea', { animation_timein: 200 }), leaves: true },
    { next: tells(''), leaves: false },
    { next: tells('a word'), leaves: true },
    { next: says('anna', 0, 'hello'), leaves: true },
    { next: tells('', command(201, { res_id: 'bgimg_day' })), leaves: false },
    { next: tells('', command(201, { res_id: 'bgimg_night' })), leaves: true },
  ])('leaves for what needs its place: $leaves ($next.cmd_event.argv)', async ({ next, leaves }) => {
    scene = await playScene([
      tells('day', command(201, { res_id: 'bgimg_day' })),
      shows('cg_sea', 'the sea'),
      next,
    ]);
    await scene.readTo('c-2');
    const fadeOut = fades();
    await scene.readTo('c-3');
    expect(fadeOut.mock.calls.length > 0).toBe(leaves);
    const { src } = scene.view.current_cg.cgSprit;
    // The picture may leave and still be there at the end, when the next command brings the same
    // one again with new times.
    expect(src?.includes('cg_sea') ?? false).toBe(!leaves || next.cmd_event!.argv.cg_id === 'cg_sea');
  });
});

it('puts a background back in its place, also when it stays the same', async () => {
  const move = command(2003, { type: 1, targetPos: 1, targetX: number(200), targetY: number(0) });
  const day = command(201, { res_id: 'bgimg_day' });
  scene = await playScene([tells('one', day), tells('two', move), tells('three', day)]);
  await scene.readTo('c-2');
  // The position is a fraction of the screen's width, so a move by 200 pixels is read back by
  // multiplying with 1080.
  expect(Math.round(scene.view.backGround.x * 1080)).toBe(200);
  // The command names the background that is already there, and its x must return to 0 all the
  // same.
  await scene.readTo('c-3');
  expect(scene.view.backGround.x).toBe(0);
});

describe('image commands', () => {
  // In the order in which the roles came: anna first, then ben.
  const figures = () => [...scene.view.talkViewMgr.otherRoleMgr.halfs.values()].map(({ half }) => half!);

  // With anna at the left and ben at the right, type 2 finds her and type 4 finds him; 3 and 9
  // move nothing here. The parts are looked up by functions, since the table is built before a
  // scene exists.
  it.each([
    { type: 1, changed: () => [scene.view.backGround] },
    { type: 2, changed: () => figures().slice(0, 1) },
    { type: 3, changed: () => [] },
    { type: 4, changed: () => figures().slice(1) },
    { type: 5, changed: () => [scene.view.foreGround] },
    { type: 6, changed: () => [scene.view.current_cg.cgSprit] },
    { type: 9, changed: () => [] },
  ])('of type $type reach their part of the scene, and never hold the story', async ({ type, changed }) => {
    scene = await playScene([says('anna', 0, 'hello'), says('ben', 2, 'hey')]);
    await scene.readTo('c-2');
    const { backGround, foreGround, current_cg } = scene.view;
    const parts: LSprite[] = [backGround, foreGround, current_cg.cgSprit, ...figures()];
    const before = parts.map(({ x }) => x);
    const shift = make(2003, { type, targetPos: 1, targetX: number(108), targetY: number(0) });
    scene.core.runEvent(shift);
    // Read right after the run, without a frame between: the command is finished even where it
    // found nothing to move.
    expect(shift.finish).toBe(true);
    // A target of 108 pixels is 0.1 of the width of 1080. The small tolerance allows for rounding,
    // and comparing sets shows that no other part has moved.
    const moved = parts.filter(({ x }, at) => Math.abs(x - before[at] - 0.1) < 1e-6);
    expect(new Set(moved)).toEqual(new Set(changed()));
  });
});

describe('roles', () => {
  const people: Node[] = [says('anna', 0, 'hello'), says('ben', 2, 'hey')];
  const onStage = () => [...scene.view.talkViewMgr.otherRoleMgr.halfs.keys()];

  it('leave with an exit, which ends when the rest stands', async () => {
    scene = await playScene(people);
    await scene.readTo('c-2');
    const exit = make<RoleFadeOut>(204, { status: 0 });
    scene.core.runEvent(exit);
    // Exit 0 takes anna from the left. The command finishes some time later, and by then ben must
    // stand there with his text unchanged.
    await scene.stage.until(() => exit.finish);
    expect([onStage(), scene.stage.texts()]).toEqual([['ben'], ['hey']]);
  });
});

describe('what the story does to a role together with a line', () => {
  const seconds = (c_value: number) => ({ time: number(c_value) });
  // The ends are x, scale and opacity of anna, who listens at 0.17 once ben speaks. An alpha of 51
  // out of 255 is 0.2, and a move by 108 pixels ends at 0.17 + 0.1 = 0.27. The growth has no
  // numbers here and is checked by saving and loading alone.
  const changes = [
    { what: 'fade', argv: { targetAlpha: number(51) }, code: 2004, ends: [0.17, 1.07, 0.2] },
    { what: 'move', argv: { targetPos: 1, targetX: number(108) }, code: 2003, ends: [0.27, 1.07, 1] },
    { what: 'growth', argv: { targetScaleX: number(200), targetScaleY: number(200) }, code: 2005 },
  ];

  // The line sends anna from her talking place at 0.37 to 0.17 while the change runs. Counted from
  // the old place, the move would end at 0.47.
  it.each(changes)('a $what: holds for the place that the line brings', async ({ argv, code, ends }) => {
    const change = command(code, { type: 2, ...argv, ...seconds(0.05) });
    scene = await playScene([says('anna', 0, 'hello'), says('ben', 2, 'hey', change), says('ben', 2, 'so')]);
    await scene.readTo('c-2');
    const { half } = scene.view.talkViewMgr.otherRoleMgr.getHalfByRoleId('anna')!;
    const { x, scaleX, opacity } = half!.container as unknown as Record<string, number>;
    const seen = [x / 1080, scaleX, opacity].map(value => Number(value.toFixed(2)));
    if (ends) expect(seen).toEqual(ends);
    // A scene loaded from its own save has to look as it did before, so the change must be in the
    // save too.
    expect(await scene.staysTheSame(`role${code}`, () => scene.load(scene.save()))).toBe(true);
  });

  it('ends with the next line, also when the reader hurries on', async () => {
    // Three changes of two seconds each are still under way when the reader goes on to c-3.
    const slowly = changes.map(({ argv, code }) => command(code, { type: 2, ...argv, ...seconds(2) }));
    const lines = [says('ben', 2, 'hey', ...slowly), says('ben', 2, 'so')];
    scene = await playScene([says('anna', 0, 'hello'), ...lines]);
    await scene.readTo('c-2');
    await scene.readTo('c-3');
    // Long enough for a leftover animation to reach its end and spoil the picture, if the next
    // line hadn't stopped it.
    await scene.stage.wait(2000);
    expect(await scene.staysTheSame('role-back', () => scene.load(scene.save()))).toBe(true);
  });

  it('ends when another role leaves', async () => {
    const fade = command(2004, { type: 2, targetAlpha: number(51), ...seconds(0.05) });
    scene = await playScene([
      says('anna', 0, 'hello'),
      tells('noon', fade, command(204, { status: 2 })),
      tells('so'),
    ]);
    await scene.readTo('c-3');
    expect(await scene.staysTheSame('role-exit', () => scene.load(scene.save()))).toBe(true);
  });
});

describe('a shake', () => {
  const shake = (time: number) => command(501, { time, rate: 1, max_dis: 1, wait_timeout: 1 });
  // A node with nothing to read: its main event has empty arguments, and the side command is all
  // that happens.
  const silently = (side: ReturnType<typeof shake>) => ({
    cmd_event: { ...command(100, {}), cmd_type_ver: 'addtionEvent' },
    cmd_list: [side],
  });

  it('goes on while its text is read; alone, the story waits for it', async () => {
    scene = await playScene([tells('boom', shake(1)), silently(shake(1)), tells('quiet')]);
    // The narration is already the current command while the first shake is still in the list, so
    // the text didn't wait for it.
    await scene.stage.until(() => scene.core.current_cmd?.code === 112);
    expect(ShakeTool.getInstance().itemArr).toHaveLength(1);
    // The first shake has run out by then, so what holds the story at c-2 after the tap is the
    // second one.
    await scene.stage.wait(2500);
    await scene.stage.tap(540, 300);
    await scene.stage.wait(500);
    expect(scene.core.currentSid).toBe('c-2');
    // Nobody taps here: the story goes on by itself when the shake ends.
    await scene.stage.until(() => scene.core.currentSid === 'c-3', 3000);
  });

  it('ends with a command that says so', async () => {
    // A time of -1 keeps the shake going past its own text, and a later command with time 0
    // removes it.
    scene = await playScene([tells('boom', shake(-1)), tells('quiet', shake(0))]);
    await scene.readTo('c-1');
    expect(ShakeTool.getInstance().itemArr).toHaveLength(1);
    await scene.readTo('c-2');
    expect(ShakeTool.getInstance().itemArr).toEqual([]);
  });
});

it('goes while something is still fading, and nothing comes after it', async () => {
  scene = await playScene([
    node(command(110, { cg_id: 'cg_sea', text: '', animation_timeout: 1000 })),
    says('anna', 0, 'hello'),
  ]);
  await scene.readTo('c-1');
  const { talkViewMgr } = scene.view;
  // Watched from here on, so the line after the illustration would be noticed if it still came.
  const talk = vi.spyOn(talkViewMgr, 'talk');
  await scene.stage.tap(540, 300);
  await scene.stage.frames(3);
  scene.core.dispose();
  // Longer than the picture's animation time of 1000, so a callback left over from the fade would
  // have run by now.
  await scene.stage.wait(1500);
  expect(talk).not.toHaveBeenCalled();
});
