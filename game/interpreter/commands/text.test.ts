import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { look } from '../../../tests/kit/game/GameReader';
import { GameScene } from '../../../tests/kit/game/GameScene';
import { harbour, playerPictures } from '../../../tests/kit/harbour';
import { event } from '../../../works/writer/game/event';
import {
  type ChoiceSettings,
  choose,
  chooseButton,
  comment,
  inNote,
  onlyIf,
  pause,
  quickPlay,
  shownAs,
  topUp,
} from '../../../works/writer/game/flow';
import { says } from '../../../works/writer/game/lines';
import type { ButtonStyle } from '../../../works/writer/game/records';
import { hideTextBox } from '../../../works/writer/game/screens';
import type { GamePart } from '../../../works/writer/game/script';
import { Layer } from '../../../works/writer/game/stage';
import { NumberValue } from '../../../works/writer/game/values';
import { Dictionary } from '../../runtime/Dictionary';
import { GloableData } from '../../runtime/GloableData';
import { rt } from '../../runtime/globals';
import type { SaveFrame } from '../../saves/FrameInfo';

const svg = (width: number, height: number, colour: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><rect width="100%" height="100%" rx="8" fill="${colour}"/></svg>`;
const files = {
  'Graphics/Other/bar.svg': svg(300, 16, '#333'),
  'Graphics/Other/fill.svg': svg(300, 16, '#e8b04a'),
  'Graphics/Button/door.svg': svg(110, 170, '#8a5a3c'),
  'Graphics/UI/board.svg': svg(520, 300, '#10182acc'),
};

const oil = new NumberValue(0);
const way = new NumberValue(1);
const step = (digit: number): GamePart => [way.times(10), way.add(digit)];
const taken = () => rt.tv.system.vars.getVar(1);

let scene: GameScene;
let door: ButtonStyle;

async function open(size = [960, 540], options = {}, story: GamePart = []) {
  const { game } = harbour(size[0], size[1], { files, look: { textEffect: 'black outline' } });
  door = game.buttonStyle('door', 'door.svg');
  game.story('Evening').tells(story);
  scene = await GameScene.open(game, { files: playerPictures, ...options });
}

afterEach(() => {
  globalThis.showTextChoiceCallback = undefined;
  globalThis.showMessageCallback = undefined;
  scene.close();
});

const frames = (count?: number) => scene.stage.frames(count);
const reports = () => vi.mocked(rt.serverAjax.submitWebLog).mock.calls.map(([report]) => report);

describe('a choice', () => {
  it.each([
    [960, 540, 1],
    [960, 540, 3],
    [960, 540, 7],
    [540, 960, 5],
  ])(
    'shows itself %i by %i with %i options, and goes on in the one that is tapped',
    async (width, height, count) => {
      await open([width, height]);
      await scene.play(new Layer(1).show('Background/bay.svg'));
      const options = Array.from({ length: count }, (_, at) => [`Option ${at + 1}`, step(at + 1)] as const);
      scene.start(choose(Object.fromEntries(options)), step(9), pause(5));
      await frames(5);
      scene.stage.picture(`game-choice-${width}-${count}.png`);
      expect(scene.stage.texts()).toEqual(options.map(([title]) => title));
      await scene.stage.tap(20, height - 5);
      expect(taken()).toBe(0);
      await scene.choose(`Option ${count}`);
      await frames(2);
      expect([taken(), rt.tv.inter.indentStack]).toEqual([count * 10 + 9, []]);
      expect(reports()).toMatchObject([{ op: 51, cindex: count - 1, ctext: `Option ${count}` }]);
    },
  );

  it('stands higher than it was meant to where its last options would leave the screen', async () => {
    await open();
    const options = [...'ABCDEF'].map((title, at) => [title, step(at + 1)] as const);
    scene.start(choose(options, { at: { x: 40, y: 300 } }), pause(5));
    await frames(5);
    await scene.choose('F');
    await frames(2);
    expect(taken()).toBe(6);
  });

  const plain: ChoiceSettings = { at: { x: 40, y: 60 } };
  const onBoard: ChoiceSettings = {
    at: { x: 40, y: 60 },
    background: { picture: 'board.svg', x: 20, y: 40 },
  };

  it.each([
    ['a place', plain],
    ['a picture behind it', onBoard],
  ])('with %s offers what its conditions allow', async (name, settings) => {
    await open();
    const told = (few: number) =>
      choose({ One: step(1), Two: onlyIf(oil.atLeast(few), step(2)), Three: step(3) }, settings);
    scene.start(told(1), pause(5));
    await frames(5);
    scene.stage.picture(`game-choice-with-${name}.png`);
    expect(scene.stage.texts()).toEqual(['One', 'Three']);
    await scene.choose('Three');
    await frames();
    expect(taken()).toBe(3);
    scene.start(choose({ One: onlyIf(oil.atLeast(1), step(1)) }, settings), step(4), pause(5));
    await frames(2);
    expect([taken(), rt.tv.canvas.TextChoice.isFinish()]).toEqual([34, true]);
  });

  it('takes the last option when time runs out, and shows how much is left', async () => {
    await open();
    const bar = { back: 'bar.svg', fill: 'fill.svg', x: 330, y: 40 };
    scene.start(choose({ One: step(1), Two: step(2) }, { seconds: 2, late: step(3), bar }), pause(5));
    await frames(60);
    scene.stage.picture('game-choice-timed.png');
    expect([taken(), scene.stage.texts()]).toEqual([0, ['One', 'Two']]);
    const fill = [...scene.stage.pixels().subarray((48 * 960 + 400) * 4, (48 * 960 + 400) * 4 + 3)];
    const empty = [...scene.stage.pixels().subarray((48 * 960 + 560) * 4, (48 * 960 + 560) * 4 + 3)];
    expect([fill, empty]).toEqual([
      [0xe8, 0xb0, 0x4a],
      [0x33, 0x33, 0x33],
    ]);
    await frames(60);
    expect(taken()).toBe(0);
    await frames();
    expect([taken(), scene.stage.texts()]).toEqual([3, []]);
    expect(reports()).toMatchObject([{ cindex: 2, ctext: '倒计时结束' }]);
  });

  it('gives options buttons, places and texts of their own, and marks those behind an advert', async () => {
    await open();
    const advert = event(107, 'call_ad@@@@@@');
    scene.start(
      choose({
        Door: shownAs(door.at(100, 200), { x: 20, y: 180 }, step(1)),
        Gate: shownAs(door.at(400, 200), undefined, step(2)),
        Boat: shownAs(door.at(700, 200), undefined, advert),
      }),
      pause(5),
    );
    await frames(5);
    scene.stage.picture('game-choice-own.png');
    const [text, onButton] = ['Door', 'Gate'].map(title => scene.stage.find(title)!);
    expect([text.y > 370, Math.round(onButton.x), Math.round(onButton.y)]).toEqual([true, 456, 285]);
    await look(scene.stage);
    await scene.stage.tap(155, 285);
    await frames();
    expect(taken()).toBe(1);
  });

  it.each([
    ['no picture', '', '', 0],
    ['pictures that the work lacks', 'gone.svg', 'gone.svg', 0],
    ['a pressed picture alone', '', 'door.svg', 2],
    ['one picture that the work lacks', 'door.svg', 'gone.svg', 2],
  ])('can be answered where a button has %s', async (name, normal, pressed, answer) => {
    await open([960, 540], { files: { ...playerPictures, 'autojx.png': svg(145, 46, '#3a6ea5') } });
    const { Buttons, MessageBox } = rt.tv.data.System;
    const { image1, image2 } = Buttons[door.index];
    Object.assign(image1, { name: normal });
    Object.assign(image2, { name: pressed });
    Object.assign(MessageBox, { ChoiceButtonIndex: door.index });
    scene.start(choose({ One: step(1), 'The second one is longer': step(2) }), pause(5));
    await frames(5);
    scene.stage.picture(`game-choice-${name}.png`);
    const { x, y } = scene.stage.find('One')!;
    await look(scene.stage);
    await scene.stage.tap(x - 40, y + 15);
    await frames(2);
    expect(taken()).toBe(1);
    // Without any picture there's nothing to choose.
    scene.start(way.set(0), chooseButton([door.at(300, 200), step(2)]), pause(5));
    await frames(5);
    await look(scene.stage);
    await scene.stage.tap(350, 250);
    await frames(2);
    expect([taken(), rt.tv.inter.pos]).toEqual([answer, rt.tv.inter.story.length - 1]);
  });

  it('of buttons leaves the rest of the scene to be touched', async () => {
    await open();
    const lost = { ...door, index: 99, at: door.at };
    scene.start(
      chooseButton([{ style: lost as ButtonStyle, x: 0, y: 0 }, step(1)], [door.at(300, 200), step(2)]),
      pause(5),
    );
    await frames(3);
    scene.stage.picture('game-choice-buttons.png');
    await scene.stage.press(20, 20);
    expect(rt.onTouchDown).toBe(true);
    await scene.stage.release(20, 20);
    await look(scene.stage);
    await scene.stage.tap(350, 250);
    await frames(2);
    expect(taken()).toBe(2);
  });

  it.each([
    ['texts', () => choose({ One: step(1) }, { at: { x: 100, y: 90 } })],
    ['buttons', () => chooseButton([door.at(100, 60), step(1)])],
  ])('of %s takes no taps from a thumb that hurries through the lines before', async (_, question) => {
    await open();
    scene.start('They come closer.', question(), pause(5));
    for (let taps = 0; taps < 12; taps++) {
      await scene.stage.tap(150, 110);
      await scene.stage.wait(150);
    }
    expect([taken(), rt.tv.inter.pos]).toEqual([0, 1]);
    await look(scene.stage);
    await scene.stage.tap(150, 110);
    await frames(2);
    expect(taken()).toBe(1);
  });

  it('stacks its options anew when their pictures come late, and takes no tap that was meant for the place before', async () => {
    await open([960, 540], { pictureDelay: 1000 });
    scene.start(choose({ One: step(1), Two: step(2) }), pause(5));
    const down = (title: string) => Number(scene.stage.find(title)?.y);
    await scene.stage.until(() => down('Two') - down('One') === 73);
    await scene.stage.tapText('Two');
    await frames(2);
    expect(taken()).toBe(0);
    await scene.choose('Two');
    expect(taken()).toBe(2);
  });

  it('stays open while the scene before it still fades out', async () => {
    await open();
    rt.tv.canvas.fadeOut();
    await frames(5);
    scene.start(choose({ One: step(1) }), step(9), pause(5));
    await scene.stage.wait(1000);
    expect([scene.stage.texts(), taken()]).toEqual([['One'], 0]);
    // The stage closes it: nobody has chosen.
    rt.tv.canvas.TextChoice.closeChoice();
    await frames(2);
    expect(taken()).toBe(9);
  });

  it('waits for a page that follows the choices', async () => {
    await open();
    const close: (() => void)[] = [];
    globalThis.showTextChoiceCallback = vi.fn((_, done) => void close.push(done));
    const told = choose({ One: step(1), Two: onlyIf(oil.atLeast(1), step(2)), Three: step(3) });
    scene.start(told, pause(5));
    await frames(2);
    await scene.choose('Three');
    expect(taken()).toBe(0);
    expect(globalThis.showTextChoiceCallback).toHaveBeenCalledWith(
      { textArr: ['One', 'Three'], chosenIndex: 2 },
      expect.anything(),
    );
    close[0]();
    await frames();
    expect(taken()).toBe(3);
    scene.start(told, pause(5));
    await frames(2);
    close[0]();
    expect(rt.tv.canvas.TextChoice.isFinish()).toBe(false);
  });

  it('is offered again by a load, once', async () => {
    const story = [choose({ One: step(1), Two: step(2) }), step(9), pause(5)];
    await open([960, 540], {}, story);
    rt.tv.inter.jumpStory(1);
    await frames(3);
    const saved: SaveFrame = JSON.parse(JSON.stringify(rt.operationFrame.DeParseFrameInfo(1, true)));
    await scene.choose('One');
    await frames(2);
    rt.operationFrame.ParseFrameInfo(saved, () => {});
    await frames(3);
    expect([taken(), rt.tv.inter.indentStack.length]).toEqual([0, 1]);
    await scene.choose('Two');
    await frames(2);
    expect([taken(), rt.tv.inter.indentStack.length]).toEqual([29, 0]);
  });
});

describe('a line', () => {
  it('moves the animations of its speaker while it is written, and tells the page of it at its end', async () => {
    await open();
    const moved: unknown[] = [];
    const figure = {
      kind: 'CAnimation',
      setAnimationType: (name: string, type: number) => moved.push([name, type]),
      runFollowNameAnimation: (name: string) => moved.push(name),
    };
    rt.tv.canvas.GamePictrue[5] = figure as never;
    globalThis.showMessageCallback = vi.fn(() => {
      throw new Error('the page fails');
    });
    scene.start(says('Keeper', 'Ahoy,\nMira'), pause(5));
    await frames(3);
    expect(moved.splice(0)).toEqual([['Keeper', 1], 'Keeper']);
    await scene.stage.tap(480, 500);
    await frames(5);
    expect(moved.splice(0)).toEqual([['Keeper', 0]]);
    await scene.stage.tap(480, 500);
    await frames();
    expect(globalThis.showMessageCallback).toHaveBeenCalledExactlyOnceWith({ message: 'Ahoy,Mira' });
    expect(rt.tv.inter.pos).toBe(1);
    delete rt.tv.canvas.GamePictrue[5];
  });

  it('has the voice that was recorded for it, which ends with the line', async () => {
    await open();
    const data = GloableData.getInstance();
    const file = { name: 'ahoy.mp3', fileSize: 7, isUpDone: 0, getUrl: () => 'voices/ahoy.mp3' };
    data.wmodUseType = 'group';
    data.wmodGroup = new Dictionary();
    data.wmodGroup.set('Keeper', 'mod');
    data.wmodList.set('mod', { id: 'mod', resList: new Map([['ahoy.mp3', file]]) } as never);
    data.wmodStoryGroup.set('0|Keeper', { eventList: new Map([['3', { name: 'Ahoy.mp3' }]]) } as never);
    const [play, stop] = (['playVoice', 'stopVoice'] as const).map(name => vi.spyOn(rt.oaudio, name));
    const count = vi.spyOn(rt.countServer, 'submitAllFlow');
    for (let time = 0; time < 2; time++) {
      await scene.play(
        quickPlay(true),
        says('Keeper', 'Ahoy', { voice: 3 }),
        says('Keeper', 'Lost', { voice: 4 }),
      );
    }
    expect(play.mock.calls).toEqual(Array(2).fill(['voices/ahoy.mp3', 100]));
    expect(stop).toHaveBeenCalledTimes(2);
    expect(count.mock.calls.filter(([size]) => size === 7)).toHaveLength(1);
    data.wmodUseType = '';
  });
});

it('all message boxes are taken away at once', async () => {
  await open();
  scene.start(says('', 'One', { staysIn: 'third' }), 'Two', hideTextBox(), pause(5));
  for (let line = 0; line < 2; line++) {
    await frames(10);
    await scene.stage.tap(480, 500);
  }
  await frames();
  expect([scene.stage.texts(), rt.tv.canvas.msgIndex]).toEqual([[], 0]);
});

describe('a note', () => {
  const adInfo = {
    checkManualAuthority: vi.fn(() => false),
    getCountDownTime: vi.fn(() => -1),
    isCDShowing: () => false,
    showCountDown: vi.fn(),
    leaveNote: vi.fn(),
    showADConfirm: vi.fn(),
    openAD: vi.fn(),
  };
  beforeEach(async () => {
    vi.clearAllMocks();
    await open();
    rt.tv.adInfo = adInfo as never;
  });

  it.each<[what: string, note: GamePart, way: number]>([
    ['is passed over', comment('The lamp is low.'), 1],
    ['may hold an event', inNote(way.add(4)), 41],
    ['holds no other note', comment('@i~107|1|call_ad'), 1],
    ['holds no event whose arguments are missing', comment('@i~207|9|1'), 1],
    ['may hold an event that nobody knows', comment('@i~9999|0'), 1],
  ])('%s', async (_, note, expected) => {
    await scene.play(note, step(1));
    expect(taken()).toBe(expected);
  });

  it('sells flowers on a custom screen, to readers who are logged in', async () => {
    const createRecharge = vi.fn();
    rt.tv.scene = { kind: 'SCUI', createRecharge } as never;
    for (const isLogin of [true, false]) {
      GloableData.getInstance().userData = { isLogin } as never;
      scene.start(topUp(), step(1));
      for (let i = 0; i < 3; i++) rt.tv.inter.update();
    }
    expect([createRecharge.mock.calls.length, taken()]).toEqual([1, 11]);
  });

  it.each([
    ['at once', 'call_ad@@mark@@@@thanks@@-1@@0@@oil', 'openAD', ['2,1,onceoil', 'thanks', 'mark']],
    [
      'when asked',
      'call_ad@@mark@@Really?@@thanks@@5@@0@@oil',
      'showADConfirm',
      ['Really?', '2,1,oil', 'thanks', 'mark'],
    ],
    ['without a key', 'call_ad@@mark@@@@thanks', 'openAD', ['2,1', 'thanks', 'mark']],
  ] as const)('awaits an advert, %s', async (_, text, way, given) => {
    scene.start(step(0), choose({ One: [comment(text), step(1)] }), pause(5));
    const choice = rt.tv.inter.story.findIndex(({ Code }) => Code === 101);
    await frames(2);
    await scene.choose('One');
    await frames(3);
    const expected = given.map(argument => argument.replace('2,1', `2,${choice}`));
    expect(adInfo[way]).toHaveBeenCalledExactlyOnceWith(...expected, rt.tv.inter);
    expect(taken()).toBe(0);
    (rt.tv.inter.event as unknown as { skip(): void }).skip();
    await frames();
    expect(taken()).toBe(1);
  });

  it('asks for no advert that was watched, or is to be watched later', async () => {
    adInfo.checkManualAuthority.mockReturnValueOnce(true);
    await scene.play(comment('call_ad@@@@@@@@-1@@0@@oil'), step(1));
    adInfo.getCountDownTime.mockReturnValueOnce(100);
    scene.start(comment('call_ad@@@@@@@@5@@70@@oil'), step(2));
    await frames(2);
    expect(taken()).toBe(1);
    expect(adInfo.showCountDown).toHaveBeenCalledWith(200, 70);
    expect(adInfo.leaveNote).toHaveBeenCalledWith(rt.tv.inter, -1);
    expect(adInfo.openAD).not.toHaveBeenCalled();
  });
});
