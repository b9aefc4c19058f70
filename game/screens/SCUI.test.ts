import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { GameScene } from '../../tests/kit/game/GameScene';
import { eventsOf } from '../../tests/kit/game/gameStory';
import { harbour, playerPictures } from '../../tests/kit/harbour';
import { seenElements } from '../../tests/kit/seenElements';
import { choose, cutTo, leaveFor, pause, toTitle } from '../../works/writer/game/flow';
import type { Screen } from '../../works/writer/game/screens';
import {
  backToStory,
  barOf,
  button,
  loadFrom,
  numberOf,
  open,
  pictureOf,
  saveTo,
  textOf,
} from '../../works/writer/game/screens';
import type { GamePart } from '../../works/writer/game/script';
import { Layer } from '../../works/writer/game/stage';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { higher } from '../runtime/higher';
import { clientRefreshFlower } from '../runtime/hostCallbacks';
import { scenes } from '../runtime/scenes';
import { backToMainMenu, SCUIExternalGoBack } from '../runtime/start';
import type { SCUI } from './SCUI';

const svg = (width: number, height: number, drawing: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${drawing}</svg>`;
const box = (width: number, height: number, colour: string, text = '') =>
  svg(
    width,
    height,
    `<rect width="${width}" height="${height}" rx="12" fill="${colour}"/>
     <text x="${width / 2}" y="${height * 0.64}" font-size="${height * 0.4}" text-anchor="middle">${text}</text>`,
  );
const digits = Array.from(
  '0123456789',
  (digit, at) =>
    `<text x="${at * 30 + 15}" y="32" font-size="36" text-anchor="middle" fill="#ffd27a">${digit}</text>`,
);

/** A harbour office, whose screen each test fills with buttons. */
function office(width = 960, height = 540) {
  const { game } = harbour(width, height);
  const files = {
    page: box(width - 80, 420, '#1d2b4f'),
    digits: svg(300, 40, digits.join('')),
    back: box(300, 24, '#4a5680'),
    fill: box(300, 24, '#d9a35b'),
    moon300: svg(60, 60, '<circle cx="30" cy="30" r="28" fill="#ffe2a8"/>'),
    moon400: svg(60, 60, '<path d="M30 2a28 28 0 1 0 28 28A22 22 0 0 1 30 2z" fill="#ffe2a8"/>'),
  };
  for (const [name, content] of Object.entries(files)) game.addFile(`Graphics/Other/${name}.svg`, content);
  const styles = ['buy', 'sold', 'leave'].map((name, at) => {
    game.addFile(`Graphics/Button/${name}.svg`, box(180, 72, ['#d9a35b', '#8c93a8', '#7fb3a0'][at], name));
    return game.buttonStyle(name, `${name}.svg`);
  });
  const [oil, most, style, name] = [game.number(), game.number(), game.number(), game.text()];
  game.story('Evening').tells('海港灯塔今晚有油的');
  return { game, oil, most, style, name, styles, office: game.screen('Office') };
}

/** Milliseconds after which a screen takes taps. */
const LOOK = 500;

let work: ReturnType<typeof office>;
let scene: GameScene;

async function start(screen: Screen = work.office, options = {}): Promise<void> {
  scene = await GameScene.open(work.game, { files: playerPictures, realTextWidths: true, ...options });
  scene.start(new Layer(1).show('Background/bay.svg'), open(screen), work.oil.add(100));
}

/** A button for each text, in a row; their events. */
const row = (...events: GamePart[]) =>
  events.map((each, at) => button(work.styles[2].at(40 + at * 200, 440), each));
const tapButton = (at: number) => scene.stage.tap(100 + at * 200, 476);

const pictures = () =>
  seenElements(scene.stage.host.canvases[0]).flatMap(element =>
    'url' in element
      ? (String(element.url)
          .match(/(?:other|button)\/(\w+)/)
          ?.slice(1) ?? [])
      : [],
  );
const oil = () => rt.tv.system.vars.getVar(work.oil.index);
const screen = () => rt.tv.scene as SCUI;

beforeEach(() => {
  work = office();
});
afterEach(() => {
  vi.unstubAllGlobals();
  scene.close();
});

it.each([
  [1280, 720],
  [540, 960],
])('shows what its values say, %i by %i', async (width, height) => {
  work = office(width, height);
  const { most, style, name, styles } = work;
  work.office
    .startsWith(
      work.oil.set(7),
      most.set(300),
      style.set(styles[0].index + 1),
      name.set('海港灯塔\n今晚有油'),
    )
    .shows(
      pictureOf('page.svg', { x: 40, y: 80 }),
      textOf(name, { x: 80, y: 110 }),
      numberOf(work.oil, { x: 80, y: 210 }),
      numberOf(work.oil, { x: 200, y: 210 }, undefined, 'digits.svg'),
      barOf(work.oil, most, { x: 80, y: 270, picture: 'back.svg', fill: 'fill.svg' }),
      { ...pictureOf(`moon${most}.svg`, { x: 0, y: 0 }), x: most, y: most },
      {
        ...button(styles[0].at(80, 330), work.oil.set(-120), most.set(400), style.set(styles[1].index + 1)),
        namedStyle: style,
      },
      button(work.game.look.saves.close, backToStory(0.5)),
    );
  await start();
  await scene.stage.wait(LOOK);
  scene.stage.picture(`game-screen-${width}.png`);
  expect(scene.stage.texts()).toEqual(['海港灯塔\n今晚有油', '7']);
  expect(pictures()).toEqual(['page', 'digits', 'back', 'fill', 'moon300', 'buy', 'plain']);
  await scene.stage.tap(150, 360);
  await scene.stage.wait(100);
  scene.stage.picture(`game-screen-changed-${width}.png`);
  expect(scene.stage.texts()).toEqual(['海港灯塔\n今晚有油', '-120']);
  expect(pictures()).toEqual([
    'page',
    'digits',
    'digits',
    'digits',
    'back',
    'fill',
    'moon400',
    'sold',
    'plain',
  ]);
});

describe('a button', () => {
  it('runs its events once, and no other one is heard until they are over', async () => {
    work.office.shows(...row([work.oil.add(1), pause(0.2), work.oil.add(1)], work.oil.add(10)));
    await start();
    await scene.stage.wait(LOOK);
    await tapButton(0);
    await tapButton(0);
    await tapButton(1);
    expect(oil()).toBe(1);
    await scene.stage.wait(300);
    expect(oil()).toBe(2);
    await tapButton(1);
    await scene.stage.frames(3);
    expect(oil()).toBe(12);
  });

  it('hears no thumb that still taps the story, unless it goes on and on', async () => {
    work.office.shows(...row(work.oil.add(1)));
    await start();
    const tapOnAndOn = async (taps: number) => {
      for (let tap = 0; tap < taps; tap++) {
        await tapButton(0);
        await scene.stage.wait(150);
      }
    };
    await tapOnAndOn(8);
    expect(oil()).toBe(0);
    await tapOnAndOn(8);
    expect(oil()).toBeGreaterThan(0);
  });

  it.each<[what: string, told: () => GamePart, oil: number]>([
    ['a line', () => 'Who is there?', 11],
    ['a choice', () => choose({ Me: work.oil.add(1000), Nobody: [] }), 11],
    ['a story', () => cutTo(work.game.stories[1]), 10],
  ])('that has %s is over all the same, and the others can be tapped', async (_, told, left) => {
    work.office.shows(...row([], work.oil.add(10)));
    work.game.story('Far').tells('It is far.');
    await start();
    await scene.stage.wait(LOOK);
    const [button] = rt.tv.data.System.Cuis![0].controls;
    // No writer of ours puts them there.
    Object.assign(button, { event: eventsOf(told(), work.oil.add(1)) });
    await tapButton(0);
    await scene.stage.wait(LOOK);
    await tapButton(1);
    await scene.stage.frames(3);
    expect(oil()).toBe(left);
    work.office.shows(...row(told()));
    expect(() => work.game.files).toThrow('Office');
  });

  it('hears nothing more while its screen fades away', async () => {
    work.office.shows(...row(backToStory(0.5), [work.oil.add(1), open(work.game.screen('Cellar'))]));
    await start();
    await scene.stage.wait(LOOK);
    await tapButton(0);
    await scene.stage.wait(100);
    await tapButton(1);
    SCUIExternalGoBack();
    clientRefreshFlower();
    expect([rt.tv.scene.kind, oil()]).toEqual(['SCUI', 0]);
    await scene.stage.wait(500);
    expect([rt.tv.scene.kind, oil(), rt.tv.canvas.menuShow]).toEqual(['SGame', 100, true]);
  });
});

describe('events lead', () => {
  const other = (kind: string) =>
    class {
      readonly kind = kind;
      update() {}
    };
  const ways: [where: string, way: () => GamePart, kind: string, oil: number][] = [
    ['back to the story', () => backToStory(), 'SGame', 100],
    ['slowly back to the story', () => backToStory(0.1), 'SGame', 100],
    ['to another screen', () => open(cellar()), 'SCUI', 5],
    ["to one of the player's", () => open('settings'), 'SSystem', 0],
    ['to a story', () => leaveFor(work.game.stories[1]), 'SGame', 50],
    ['to the title', () => toTitle(0.1), 'SStart', 0],
  ];
  const cellar = () =>
    work.game
      .screen('Cellar')
      .startsWith(work.oil.add(5))
      .shows(numberOf(work.oil, { x: 100, y: 100 }));
  const places: [when: string, add: (...parts: GamePart[]) => void][] = [
    ['before the screen is built', (...parts) => work.office.startsWith(parts)],
    ['once it is there', (...parts) => work.office.goesOnWith(pause(0.1), parts)],
    ['when a button is tapped', (...parts) => work.office.shows(...row(parts))],
  ];

  it.each(
    ways.flatMap(([where, ...way]) => places.map(([when, add]) => [where, when, add, ...way] as const)),
  )('%s %s', async (_where, when, add, way, kind, left) => {
    work.game.story('Far').tells(work.oil.add(50), pause(9));
    add(way());
    await start();
    Object.assign(scenes, { SSystem: other('SSystem'), SStart: other('SStart') });
    higher.backToMainMenu = backToMainMenu;
    await scene.stage.wait(LOOK);
    if (when.includes('tapped')) await tapButton(0);
    await scene.stage.wait(400);
    expect([rt.tv.scene.kind, oil()]).toEqual([kind, left]);
    const { children } = scene.stage.host.canvases[0];
    expect(children.filter(({ index }) => index === 6500).length).toBe(kind === 'SCUI' ? 1 : 0);
    if (kind === 'SCUI') expect(scene.stage.texts()).toEqual(['5']);
  });
});

describe('a load leads back', () => {
  /** A screen that keeps and brings back the moment, and the way to it. */
  async function openFrom(...way: GamePart[]): Promise<void> {
    work.office.shows(...row([saveTo(1), work.oil.set(7)], [loadFrom(1), work.oil.add(1)], backToStory()));
    const night = work.game.story('Night').tells(way, work.oil.add(100), pause(9));
    await start();
    rt.tv.inter.jumpStory(night.id);
    await scene.stage.wait(LOOK);
  }

  async function saveAndLoad(): Promise<void> {
    await tapButton(0);
    await scene.stage.wait(LOOK);
    expect(oil()).toBe(7);
    await tapButton(1);
    await scene.stage.wait(LOOK);
  }

  it.each<[where: string, way: () => GamePart]>([
    ['into the screen that the story has opened', () => open(work.office)],
    [
      'into the one to which that has led',
      () => open(work.game.screen('Hall').goesOnWith(work.oil.set(3), open(work.office), work.oil.set(4))),
    ],
  ])('%s, and what led there does not go on over it', async (_, way) => {
    await openFrom(way());
    const before = oil();
    await saveAndLoad();
    expect([rt.tv.scene.kind, screen().FIndex, oil()]).toEqual(['SCUI', work.office.index, before]);
    await tapButton(2);
    await scene.stage.wait(100);
    expect([rt.tv.scene.kind, oil()]).toEqual(['SGame', before + 100]);
  });

  it('behind a screen that the reader has opened, or has just left', async () => {
    await openFrom(pause(9));
    rt.tv.scene = new scenes.SCUI(work.office.index);
    await scene.stage.wait(LOOK);
    await saveAndLoad();
    expect(rt.tv.scene.kind).toBe('SGame');
    rt.tv.inter.loadEvent(eventsOf(open(work.office), work.oil.add(100), pause(9)));
    await scene.stage.wait(LOOK);
    screen().fadeScene(30);
    const save = rt.operationFrame.DeParseFrameInfo(1, true);
    expect([save?.Logic.Pos, save?.Logic.Screen]).toEqual([1, undefined]);
  });
});

it('waits for pictures that its values have changed, and comes to its end meanwhile', async () => {
  const { name } = work;
  work.office
    .startsWith(name.set('moon300.svg'))
    .shows(pictureOf(name, { x: 100, y: 100 }), ...row(name.set('moon400.svg'), backToStory(1)));
  await start(work.office, { pictureDelay: 300 });
  await scene.stage.until(() => pictures().includes('moon300'));
  await scene.stage.wait(LOOK);
  await tapButton(0);
  await scene.stage.wait(100);
  expect([rt.gLoadAssets?.bloadAssets, pictures()[0]]).toEqual([true, 'moon300']);
  await scene.stage.wait(300);
  expect(pictures()[0]).toBe('moon400');
  await tapButton(1);
  // Another picture is asked for while the screen fades.
  rt.tv.system.string.setVar(name.index, 'page.svg');
  await scene.stage.wait(1100);
  expect(rt.tv.scene.kind).toBe('SGame');
});

it('waits only once for a picture that never comes', async () => {
  const events = [work.oil.add(1), work.oil.add(1), backToStory()];
  work.office.shows(pictureOf('page.svg', { x: 9, y: 9 }), ...row(events));
  await start(work.office, { answerDelay: (url: string) => (url.includes('page') ? 1e9 : 0) });
  await scene.stage.until(() => pictures().includes('leave'));
  await scene.stage.wait(LOOK);
  await tapButton(0);
  await scene.stage.wait(LOOK);
  expect([rt.tv.scene.kind, oil()]).toEqual(['SGame', 102]);
});

it('sells flowers in works that were reviewed, and is built anew when the reader has more', async () => {
  work.office.startsWith(work.oil.add(1)).shows(...row(pause(9)));
  await start();
  const payMoney = vi.fn();
  vi.stubGlobal('SAL_payMoney', payMoney);
  const game = GloableData.getInstance();
  game.gameInfo = { ...game.gameInfo, isPc: false, check_level: 0 };
  await scene.stage.wait(LOOK);
  screen().createRecharge();
  await scene.stage.wait(100);
  expect([scene.stage.texts(), payMoney.mock.calls]).toEqual([['本作品尚未过审，不能赠送鲜花'], []]);
  game.gameInfo = { ...game.gameInfo, check_level: 1 };
  screen().createRecharge();
  const [kind, , , , done] = payMoney.mock.lastCall!;
  await tapButton(0);
  done();
  await scene.stage.wait(LOOK);
  expect([kind, oil(), pictures()]).toEqual([3, 2, ['leave']]);
});
