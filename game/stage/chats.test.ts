/*
 * Plays chats in a whole game scene and checks what the reader gets: the list of messages, the
 * pixels, the log, and what taps, loads and late pictures change. `open` must come first in a
 * test, because it puts the running scene into the shared `scene`, which the helpers for pixels
 * and taps work on, while those for messages read the live `rt.tv`. Tests that need the story to
 * halt midway use `scene.start` and then let time pass by frames or milliseconds; those that want
 * it played to its end await `scene.play`. Pixels are compared only after a wait, when the bubbles
 * have come to rest.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { GameScene } from '../../tests/kit/game/GameScene';
import { chatPictures, messenger } from '../../tests/kit/views/messenger';
import type { GameEvent } from '../../works/writer/game/event';
import { says } from '../../works/writer/game/lines';
import { pictureOf } from '../../works/writer/game/screens';
import { Layer } from '../../works/writer/game/stage';
import { rt } from '../runtime/globals';
import { scenes } from '../runtime/scenes';

const page = new Layer(1).show('Background/page.svg');
let scene: GameScene;
// Closes whatever `scene` holds last, so a test that opens two scenes has to close the first by
// itself.
afterEach(() => scene.close());

type People = ReturnType<typeof messenger>;

/** Opens a work of the messenger at the first event of its story. */
async function open(work: People, options = {}): Promise<void> {
  // A work that already tells a story keeps it as it is; the bare page is only for tests that play
  // their events by hand.
  if (!work.game.stories.length) work.game.story('Evening').tells(page);
  scene = await GameScene.open(work.game, { files: chatPictures, ...options });
}

/**
 * Without a chat at that depth the list is empty, so `said()` gives [] for a chat that is closed
 * as well as for one without messages. The depth is asked for because works of version 104 are
 * tested too, whose chats have layers of their own.
 */
const messages = () => rt.tv.canvas.chatOn(rt.tv.canvas.chatDepth(3))?.chatItemList ?? [];
const said = () => messages().map(({ chatItem }) => chatItem.content);

/** Nobody sees a pixel that's a hair lighter. */
const looksLike = (before: Buffer) => {
  const now = scene.stage.pixels();
  // Compares byte by byte with a tolerance of 2. Should `before` be shorter, the missing bytes
  // give NaN and the answer is false.
  return now.every((value, at) => Math.abs(value - before[at]) <= 2);
};

/** Something of everything, on all sides and with all entrances. */
function conversation({ lin, me, notice, add, chat }: People): GameEvent[] {
  const entries = ['slide', 'unfold', 'rise', 'cross', 'elastic', 'bounce'] as const;
  // Guests 0, 2 and 4 go with `lin`, 1, 3 and 5 with `me`, so neighbouring guests take turns.
  const guests = entries.map((entry, at) => add(`Guest ${at}`, { entry }, at % 2 ? me : lin));
  // Twelve messages in all: four at first, six guests, and two at the end. The save test below
  // counts on this number.
  return [
    chat.says(notice, 'Yesterday 21:40'),
    chat.says(lin, 'The boat does not come today: a storm is on its way, and nobody wants to be out there.'),
    chat.shows(me, 'small.svg', 'large.svg'),
    chat.speaks(lin, 'hello.mp3', 34),
    ...guests.map(guest => chat.says(guest, 'Ahoy')),
    chat.speaks(me, 'hello.mp3', 4),
    chat.says(
      add('Somebody whose name is much too long for a chat, Count of Harbour and Lighthouse', {}),
      'Yes',
    ),
  ];
}

it('a message keeps the values that it told', async () => {
  const work = messenger();
  const oil = work.game.number();
  await open(work);
  const { system } = rt.tv;
  system.quickRun = true;
  // The variable is 2 while the message is sent and 1 when the chat is opened again. The text must
  // still say 2, so the value has to be put in on sending, not on drawing.
  system.vars.setVar(0, 2);
  await scene.play(work.chat.open(area), work.chat.says(work.lin, `${oil} barrels\nare left.`));
  system.vars.setVar(0, 1);
  await scene.play(work.chat.open(area));
  await scene.stage.frames(2);
  expect(scene.stage.texts()).toEqual(['Lin', '2 barrels\nare left.']);
});

describe.each([
  [1280, 720, 106],
  [540, 960, 106],
  [1280, 720, 104],
  [540, 960, 104],
] as const)('a chat of %i by %i in works of version %i', (width, height, format) => {
  // The widths of 640 and 500 stay above 384 even without the margins, so in version 104 both get
  // the largest size class, with faces of 64, and pictures up to 200 wide. The chat ends 40 pixels
  // above the lower edge, which leaves a strip for taps that hit no bubble.
  const place = { x: 20, y: 60, width: width > height ? 640 : 500, height: height - 100 };
  const margins = [10, 10, 16, 16] as const;

  it('looks the same when it is opened again', async () => {
    const work = messenger(width, height, { format });
    const parts = conversation(work);
    await open(work, { realTextWidths: true });
    rt.tv.system.quickRun = true;
    await scene.play(page, work.chat.open(place, { margins }), ...parts);
    await scene.stage.wait(500);
    scene.stage.picture(`game-chat-${width}-${format}.png`);
    const before = scene.stage.pixels();
    await scene.play(work.chat.close());
    await scene.stage.frames();
    // Shows that the chat has really left the screen; otherwise the comparison after opening it
    // again could hold without anything being drawn anew.
    expect(looksLike(before)).toBe(false);
    await scene.play(work.chat.open(place, { margins }));
    await scene.stage.wait(500);
    expect(looksLike(before)).toBe(true);
  });

  it('comes back from a save at any message, and goes on with the next one', async () => {
    const work = messenger(width, height, { format });
    work.game.story('Evening').tells(page, work.chat.open(place, { margins }), ...conversation(work));
    await open(work);
    const { inter, system, canvas } = rt.tv;
    // The log is copied, so that entries added to the same array later can't change a moment
    // already noted.
    const moment = () => ({ said: said(), log: [...system.replay.replay], pos: inter.pos });
    const saves: { frame: string; pixels: Buffer; moment: object }[] = [];
    inter.jumpStory(1);
    // Each round lets a message come to rest, saves, and taps below the chat to read on. The tap
    // after the last message ends the story and with it the loop.
    while (!inter.isFinish()) {
      await scene.stage.wait(400);
      // Kept as text, so that a save shares no objects with the running game and is read back as
      // if from storage.
      const frame = JSON.stringify(rt.operationFrame.DeParseFrameInfo(1, true));
      saves.push({ frame, pixels: scene.stage.pixels(), moment: moment() });
      await scene.stage.tap(5, height - 5);
    }
    expect(saves.length).toBe(12);
    for (const [at, { frame, pixels, moment: before }] of saves.entries()) {
      rt.operationFrame.ParseFrameInfo(JSON.parse(frame), () => {});
      await scene.stage.wait(400);
      expect(moment()).toEqual(before);
      expect(looksLike(pixels)).toBe(true);
      await scene.stage.tap(5, height - 5);
      await scene.stage.wait(100);
      // The next message has to follow just as it did in the first reading. After the last save
      // there is no next moment, and anything that isn't null or undefined will do.
      expect(moment()).toEqual(saves[at + 1]?.moment ?? expect.anything());
    }
    // Twelve loads in a row must not pile up chats.
    expect(canvas.chatData.size).toBe(1);
  });
});

/**
 * Used by a test further up, which works because the bodies of tests run only after the whole
 * module has been evaluated.
 */
const area = { x: 40, y: 40, width: 600, height: 640 };

/** The middle of a message's content or face. */
function middleOf(at: number, part: 'content' | 'head' = 'content'): [x: number, y: number] {
  const { x, y, content } = rt.tv.canvas.chatOn(3)!;
  const { viewport, [part]: box } = messages()[at].info;
  // The box lies in the bubble, the bubble in the scrolled content, and that in the chat, so their
  // heights add up: a chat at 40, scrolled by -30, with a bubble at 100 and a box at 20 that is 48
  // high gives 40 - 30 + 100 + 20 + 24 = 154. Across, `viewport.X` can be left out, as
  // `getContextInfo` sets it to 0.
  const top = y + content.currentOffsetY + viewport.Y;
  return [x + box.X + box.W / 2, top + box.Y + box.H / 2];
}

it('a load shows the last messages also under a screen that lies over the story', async () => {
  const work = messenger();
  const { chat, lin } = work;
  await open(work);
  rt.tv.system.quickRun = true;
  await scene.play(chat.open(area), ...Array.from({ length: 9 }, (_, at) => chat.says(lin, `Day ${at}`)));
  await scene.stage.wait(500);
  const place = () => rt.tv.canvas.chatOn(3)?.content.currentOffsetY;
  const end = place();
  // Makes sure that nine messages are more than the chat can hold; a list that needn't scroll
  // would prove nothing about its place after a load.
  expect(end).toBeLessThan(0);
  const frame = JSON.parse(JSON.stringify(rt.operationFrame.DeParseFrameInfo(1, true)));
  rt.operationFrame.ParseFrameInfo(frame, () => {
    rt.tv.scene = { kind: 'SCUI', update() {}, dispose() {} };
  });
  await scene.stage.wait(500);
  expect(place()).toBeCloseTo(end!);
});

it('the tap that reads a message leaves the line behind it to be written', async () => {
  const work = messenger();
  await open(work);
  const line = 'It is written letter by letter, and nobody has tapped it yet.';
  scene.start(work.chat.open(area), work.chat.says(work.lin, 'Ahoy'), says('Lin', line));
  await scene.stage.wait(500);
  await scene.stage.tap(5, 5);
  // Enough for the line to begin, but too few to write it to its end, so `isTalking` tells whether
  // the one tap also hurried the line.
  await scene.stage.frames(3);
  const box = rt.tv.canvas.message[rt.tv.canvas.msgIndex];
  expect([said(), box.isShowing(), box.isTalking()]).toEqual([['Ahoy'], true, true]);
});

describe('pictures that come late', () => {
  const pictureDelay = 300;

  it('change neither the order of the messages nor their number', async () => {
    const work = messenger();
    const { chat, lin, me } = work;
    await open(work, { pictureDelay });
    scene.start(chat.close(), chat.shows(lin, 'small.svg'), chat.open(area), chat.says(me, 'Fine!'));
    await scene.stage.wait(200);
    // 'Fine!' needs no picture, yet it has to wait too, or it would stand before the message sent
    // earlier.
    expect(said()).toEqual([]);
    await scene.stage.wait(300);
    expect(said()).toEqual(['small.svg', 'Fine!']);
  });

  it('come to nothing when the chat is closed, and hold nobody up', async () => {
    const work = messenger();
    const { chat, lin } = work;
    await open(work, { pictureDelay });
    scene.start(chat.open(area), chat.shows(lin, 'small.svg'));
    await scene.stage.wait(100);
    expect(rt.tv.inter.isFinish()).toBe(false);
    rt.tv.canvas.removeLayer(3);
    await scene.stage.frames(2);
    expect(rt.tv.inter.isFinish()).toBe(true);
    // Goes beyond the delay of 300 ms, so the picture arrives after its chat is gone. It must
    // leave no entry in the log, though the chat shows the message when opened again.
    await scene.stage.wait(400);
    expect(rt.tv.system.replay.replay).toEqual([]);
    await scene.play(chat.open(area));
    await scene.stage.frames(2);
    expect(said()).toEqual(['small.svg']);
  });

  it('have a place and an entry in the log, and get their own room when they come', async () => {
    let isLost = true;
    // Fails for the tall picture as long as `isLost` holds; undefined lets a request be answered
    // as usual.
    const answer = ({ url }: { url: string }) => {
      if (isLost && url.endsWith('tall.svg')) throw new Error('no connection');
      return undefined;
    };
    const read = async (options = {}) => {
      const work = messenger();
      const { chat, lin, me } = work;
      await open(work, options);
      rt.tv.system.quickRun = true;
      await scene.play(page, chat.open(area), chat.shows(lin, 'tall.svg'), chat.says(me, 'Fine!'));
      await scene.stage.wait(500);
    };
    await read({ answer });
    expect([said(), rt.tv.system.replay.replay.slice(0, 2)]).toEqual([
      ['tall.svg', 'Fine!'],
      ['Lin', 'tall.svg'],
    ]);
    const height = messages()[0].info.content.H;
    isLost = false;
    await scene.stage.wait(3000);
    expect(messages()[0].info.content.H).toBeGreaterThan(height);
    const late = scene.stage.pixels();
    // The second reading replaces `scene`, and `afterEach` would close only that one.
    scene.close();
    await read();
    expect(looksLike(late)).toBe(true);
  });

  it('are no part of a save that was taken before', async () => {
    const work = messenger();
    const { chat, lin } = work;
    work.game.story('Evening').tells(chat.open(area), chat.says(lin, 'Look!'), chat.shows(lin, 'small.svg'));
    await open(work, { pictureDelay });
    const { inter, system } = rt.tv;
    inter.jumpStory(1);
    await scene.stage.wait(400);
    await scene.stage.tap(5, 5);
    // The story already stands at the event of the picture, its third, but the picture is still on
    // its way. A save from this moment has to tell that event again, and the log may hold it only
    // once.
    expect([said(), inter.pos]).toEqual([['Look!'], 2]);
    const frame = JSON.parse(JSON.stringify(rt.operationFrame.DeParseFrameInfo(1, true)));
    rt.operationFrame.ParseFrameInfo(frame, () => {});
    await scene.stage.wait(400);
    expect(said()).toEqual(['Look!', 'small.svg']);
    expect(system.replay.replay).toEqual(['Lin', 'Look!', ' ', 'Lin', 'small.svg', ' ']);
  });
});

describe('the reader', () => {
  const playVoice = vi.fn();

  /** Stands at the third message; there is a fourth. */
  async function read(options = {}): Promise<void> {
    const work = messenger();
    const { chat, me, add, lin } = work;
    const card = work.game.screen('Keeper').shows(pictureOf('lamp.svg', { x: 0, y: 0 }));
    const keeper = add('Keeper', { opens: card.index }, lin);
    await open(work, options);
    Object.assign(rt.oaudio, { playVoice });
    scene.start(
      page,
      chat.open({ ...area, height: 300 }),
      chat.says(keeper, 'Look!'),
      chat.shows(keeper, 'small.svg', 'large.svg'),
      chat.speaks(me, 'hello.mp3', 4),
      chat.says(me, 'Fine!'),
    );
    for (const count of [1, 2, 3]) {
      // The first message comes without a tap; each further one needs the message before it to be
      // read.
      if (count > 1) await scene.stage.tap(5, 5);
      await scene.stage.until(() => messages().length === count);
    }
    await scene.stage.wait(400);
  }

  it('sees a picture large, once, until the next tap', async () => {
    await read({ pictureDelay: 300 });
    // The host lets go of what nobody sees.
    scene.stage.host.api.SAL_manualGC(scene.stage.canvas, 0);
    const before = scene.stage.pixels();
    await scene.stage.tap(...middleOf(1));
    // A second tap while the picture is still loading must not bring a second one: the single tap
    // further down has to clear the screen again.
    await scene.stage.tap(...middleOf(1));
    expect(looksLike(before)).toBe(true);
    await scene.stage.wait(400);
    scene.stage.picture('game-chat-large.png');
    expect(looksLike(before)).toBe(false);
    await scene.stage.tap(640, 700);
    expect([looksLike(before), messages().length]).toEqual([true, 3]);
  });

  it('finds no picture over a screen that he has opened meanwhile, nor over a closed chat', async () => {
    await read({ pictureDelay: 300 });
    const { host, canvas } = scene.stage;
    host.api.SAL_manualGC(canvas, 0);
    await scene.stage.tap(...middleOf(1));
    // Another scene takes over while the picture loads, so its arrival must change nothing. The
    // second half does the same with a chat that is removed meanwhile.
    rt.tv.scene = new scenes.SGame();
    const before = scene.stage.pixels();
    await scene.stage.wait(400);
    expect(looksLike(before)).toBe(true);
    host.api.SAL_manualGC(canvas, 0);
    await scene.stage.tap(...middleOf(1));
    rt.tv.canvas.removeLayer(3);
    const empty = scene.stage.pixels();
    await scene.stage.wait(400);
    expect(looksLike(empty)).toBe(true);
  });

  it('hears a voice, and meets who speaks', async () => {
    await read();
    await scene.stage.tap(...middleOf(2));
    expect(playVoice.mock.calls).toEqual([['audio/voice/hello.mp3', 80]]);
    // Stands in for the screen and keeps the first argument it is made with, by which the test
    // sees which screen the face has opened.
    scenes.SCUI = class {
      constructor(readonly kind: unknown) {}
      update() {}
    } as never;
    await scene.stage.tap(...middleOf(1, 'head'));
    expect([rt.tv.scene.kind, messages().length]).toEqual([0, 3]);
  });

  it('drags the list without reading on', async () => {
    await read();
    const { stage } = scene;
    const [x, y] = middleOf(1);
    const { content } = rt.tv.canvas.chatOn(3)!;
    const bottom = content.currentOffsetY;
    await stage.press(x, y);
    for (const dy of [10, 30, 60]) await stage.move(x, y + dy);
    await stage.release(x, y + 60);
    await stage.wait(100);
    stage.picture('game-chat-dragged.png');
    const corner = stage.pixels()[0];
    // The list follows the finger by exactly the 60 pixels it went, and letting go doesn't count
    // as a tap that would bring the fourth message.
    expect([content.currentOffsetY, messages().length, corner]).toEqual([bottom + 60, 3, 0xed]);
    // A finger is never quite still.
    await stage.press(300, 600);
    // Two pixels across and three down still count as a tap, so the story reads on.
    await stage.move(302, 603);
    await stage.release(302, 603);
    await stage.wait(100);
    expect(messages().length).toBe(4);
  });
});

it.each([
  ['goes on by itself', { autoRun: true }, 61],
  ['hurries', { quickRun: true }, 11],
  ['hurries by itself', { autoRun: true, quickRun: true }, 11],
])('a story that %s leaves time to read a message', async (_, how, frames) => {
  const work = messenger();
  const page = vi.fn();
  vi.stubGlobal('showMessageCallback', page);
  await open(work);
  Object.assign(rt.tv.system, how);
  scene.start(work.chat.open(area), work.chat.says(work.lin, 'Look!'), work.chat.says(work.me, 'Yes'));
  await scene.stage.until(() => rt.tv.inter.pos === 1);
  // Stops one frame short of the limit: the story must still be at the first message then, and at
  // the second one frame later. The callback is due only when the message is left, not when it
  // appears.
  await scene.stage.frames(frames - 1);
  expect([rt.tv.inter.pos, page.mock.calls]).toEqual([1, []]);
  await scene.stage.frames();
  expect([rt.tv.inter.pos, page.mock.calls]).toEqual([2, [[{ message: 'Look!' }]]]);
  vi.unstubAllGlobals();
});

it.each([106, 104] as const)(
  'a closed chat of version %i keeps what it is sent, or forgets it',
  async format => {
    const work = messenger(1280, 720, { format });
    const { chat, lin } = work;
    await open(work);
    const texts = Array.from({ length: 25 }, (_, at) => `${at}`);
    await scene.play(chat.close(), ...texts.map(text => chat.says(lin, text)), chat.open(area));
    await scene.stage.frames(2);
    // Of 25 messages the first five are dropped and the last twenty stay, '5' to '24'.
    expect(said()).toEqual(texts.slice(5));
    await scene.play(chat.close(false), chat.open(area));
    await scene.stage.frames(2);
    expect(said()).toEqual([]);
  },
);

describe('a message measures', () => {
  // The table below is built while the tests are collected, before a scene is open, so its events
  // come from messengers of their own and are then played in a freshly made work.
  const [lin, voice] = [messenger().lin, 'hello.mp3'];
  const { chat } = messenger();

  // In version 104 the width of the chat limits a picture: 382 / 2 - 64 - 10 = 117, 300 / 2 - 48 -
  // 8 = 94, and at most 290 wide 280 - 2 * 32 - 2 * 5 = 206. Heights follow in proportion, 117 *
  // 150 / 200 = 87.75. Above 384, and in newer works, the limit is 200, and newer works set none
  // for the height, so the tall picture keeps its 320.
  it.each([
    ['a picture', 106, 600, chat.shows(lin, 'small.svg'), [200, 150]],
    ['a high one', 106, 600, chat.shows(lin, 'tall.svg'), [120, 320]],
    ['an empty voice', 106, 600, chat.speaks(lin, voice, 0), [2 * 24 + 68, 48]],
    ['a voice of 25 seconds', 106, 600, chat.speaks(lin, voice, 25), [3.5 * 24 + 68, 48]],
    ['a long voice', 106, 600, chat.speaks(lin, voice, 90), [7 * 24 + 68, 48]],
    ['a picture in a wide chat', 104, 400, chat.shows(lin, 'small.svg'), [200, 150]],
    ['one in a chat of 382', 104, 382, chat.shows(lin, 'small.svg'), [117, 87.75]],
    ['one in a chat of 300', 104, 300, chat.shows(lin, 'small.svg'), [94, 70.5]],
    ['one in a narrow chat', 104, 280, chat.shows(lin, 'small.svg'), [206, 154.5]],
    ['what the work lacks', 106, 600, chat.shows(lin, 'none.svg'), undefined],
  ] as const)('%s in version %i, %i wide', async (_, format, width, message, size) => {
    await open(messenger(1280, 720, { format }));
    rt.tv.system.quickRun = true;
    await scene.play(chat.open({ ...area, width }), message);
    const { info } = messages()[0];
    // A message without anything to show has no boxes; `info &&` passes the undefined on to be
    // compared.
    expect(info && [info.content.W, info.content.H]).toEqual(size);
  });
});
