/*
 * Writes small chats, plays them through a WorkReader and compares the message list, the current
 * line, the backlog and whole pictures of the screen. openChat makes a work of one chapter, opens
 * it and hands back its ChatCore; tests with linked chapters build their work themselves. The
 * opened reader stands in one shared variable that afterEach closes, so a test that reopens the
 * work has to store the new reader there. Fingers move by drag and flick, and waits of REST let
 * movements end before anything is measured.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { openWork, type WorkOptions, type WorkReader } from '../../../../../tests/kit/WorkReader';
import { choice, goTo, notice, repeat, when } from '../../../../../works/writer/flow';
import { background, illustration, ScenePart, shake } from '../../../../../works/writer/scenery';
import type { Part } from '../../../../../works/writer/script';
import { Work } from '../../../../../works/writer/Work';
import type { LSprite } from '../../../root/LSprite';
import type { RestoreRecord } from '../rebuild/restoreNode';
import type { ChatCore } from './ChatCore';

/** Until messages and options have come to rest, in milliseconds. */
const REST = 700;
/**
 * Half of the 1080 by 1920 design pixels, so lengths from an interface description are halved
 * before they are compared with pixels of this screen.
 */
const WIDTH = 540;
const HEIGHT = 960;

const work = new Work('Chat', { material: new URL('../../../../../works/snowyNight/', import.meta.url) });
const coins = work.number('coins');
const lighthouse = work.term('lighthouse', 'A tower.');
// Gives the term a first showing, so that the test of earlier messages means something when it
// expects not to see the card's text.
work.terms[0].term_first_show = 1;
const fox = work.role('Fox', { stands: 'left', picture: work.figure('fox.svg') });
const ann = work.role('Ann', { stands: 'main' });
const letter = work.illustration('letter.svg');

let reader: WorkReader;

afterEach(() => reader.close());

interface ChatSettings {
  look?: Record<string, unknown>;
  earlier?: Part[];
  options?: WorkOptions;
}

async function openChat(
  parts: Part[],
  { look, earlier = [], options }: ChatSettings = {},
): Promise<ChatCore> {
  // The object inherits number, term, roles and picture from the shared work but has a chapter
  // list of its own, so chapters of one test don't pile up in the next.
  const told = Object.assign(Object.create(work) as Work, { chapters: [] });
  told.chapter('Chat', { mode: 'chat', look, earlier }).tells(...parts);
  // The test's own options come last and can therefore replace the size or drawsOnDemand.
  reader = await openWork(told, { width: WIDTH, height: HEIGHT, drawsOnDemand: true, ...options });
  await reader.stage.wait(REST);
  return reader.core as unknown as ChatCore;
}

/** Drags with a finger that rests before it lifts. */
const drag = (...ways: number[]) => flick(ways, 60);

/** A way for each frame. */
async function flick(ways: number[], rest = 0): Promise<void> {
  const { stage } = reader;
  // The ways add up from the middle of the screen, and positive ones lead downwards: 60 and 60 end
  // 120 pixels lower, 60 and -60 where the finger began.
  let y = HEIGHT / 2;
  await stage.press(WIDTH / 2, y);
  for (const way of ways) {
    y += way;
    await stage.move(WIDTH / 2, y);
  }
  await stage.wait(rest);
  await stage.release(WIDTH / 2, y);
  await stage.wait(REST);
}

/**
 * Speakers take turns, beginning with the fox: message 1 is his, message 2 is Ann's. The one who
 * stands as main thus has all the even numbers.
 */
const messages = (count: number) =>
  Array.from({ length: count }, (_, at) => (at % 2 ? ann : fox).says(`Message ${at + 1}.`));

/** The texts of the messages, those out of view too. */
const texts = ({ viewMgr }: ChatCore) => viewMgr.list.itemRenderers.map(({ data }) => data.text);

describe('the reader', () => {
  it('reads on with a tap, and scrolls back without leaving the message', async () => {
    const core = await openChat(messages(12));
    // Message 1 is there as soon as the chat is open, so nine taps lead to message 10.
    for (let i = 0; i < 9; i++) await reader.tap();
    await reader.stage.wait(REST);
    const end = core.viewMgr.list.scrollY;
    expect(reader.line()).toBe('Message 10.');
    await drag(60, 60);
    expect(core.viewMgr.list.scrollY).toBe(end + 120);
    // There and back again is no tap either.
    await drag(60, -60);
    expect(reader.line()).toBe('Message 10.');
    await reader.tap();
    expect(reader.line()).toBe('Message 11.');
    await reader.stage.wait(REST);
    expect(reader.stage.sees('Message 11.')).toBe(true);
  });

  it('scrolls back although the chat is still on its way to a new message', async () => {
    const core = await openChat(messages(12));
    for (let i = 0; i < 8; i++) await reader.tap();
    await reader.stage.wait(REST);
    const { stage } = reader;
    const { list } = core.viewMgr;
    await stage.tap(WIDTH / 2, HEIGHT / 2);
    // Ten entries mean that message 10 is in the list while the chat still moves up for it. The
    // finger has to go down in just this moment, so there is no wait for REST.
    await stage.until(() => list.itemRenderers.length === 10);
    await stage.press(WIDTH / 2, 300);
    for (const y of [350, 400]) await stage.move(WIDTH / 2, y);
    const held = list.scrollY;
    await stage.wait(REST);
    expect(list.scrollY).toBe(held);
    // Nor does one take it away from under his finger that comes by itself.
    core.current_cmd!.finish = true;
    // With its command marked as finished, message 10 gives way to message 11 without a tap, while
    // the finger is still down.
    await stage.until(() => reader.line() === 'Message 11.');
    expect(list.scrollY).toBe(held);
    // Lifting a finger that has moved is no tap, so message 11 is still the current one here; the
    // tap after it brings message 12 and takes the list to its lower end again.
    await stage.release(WIDTH / 2, 400);
    await reader.tap();
    await stage.wait(REST);
    expect([list.scrollY, reader.line()]).toEqual([list.bottomY, 'Message 12.']);
  });

  it('taps through a pause in a message, and ends none that he has not seen', async () => {
    // The mark #= divides the second message: the tap that brings it shows what stands before the
    // mark, and the next tap the rest.
    await openChat([fox.says('Hm.'), fox.says('Wait#= and see.'), fox.says('Well?'), ann.says('Well.')]);
    const { stage } = reader;
    const tap = () => stage.tap(WIDTH / 2, HEIGHT / 2);
    await tap();
    await stage.wait(REST);
    expect([stage.sees('Wait'), stage.sees('see')]).toEqual([true, false]);
    await tap();
    expect(stage.sees('see')).toBe(true);
    // These taps follow each other without a rest. They bring the third message, but don't get
    // past it before it has been shown, so Ann's answer must not be there.
    for (let taps = 0; taps < 4; taps++) await tap();
    await stage.wait(REST);
    expect([stage.sees('Well?'), stage.sees('Well.')]).toEqual([true, false]);
  });

  it.each([
    ['bAutoPlayStory', 5],
    ['isQuickSkip', 0],
  ] as const)('is told the whole chat with %s, and hears %d messages', async (flag, heard) => {
    const parts = [...messages(6), notice('Later'), illustration(letter, 'A letter.'), notice('Today')];
    // The choice stops both ways of reading by themselves, which gives the test a fixed end to
    // wait for.
    const core = await openChat([...parts, choice({ Yes: [] })]);
    // Message 1 came while the chat was opened, before the recording began. Of six messages five
    // are therefore left to be heard with auto play.
    const recording = reader.stage.record();
    reader.engine.NqCommon[flag] = true;
    await reader.until(() => reader.options().length > 0, 60_000);
    reader.engine.NqCommon[flag] = false;
    const sounds = recording.of('SAL_playAudio').filter(call => String(call[2]).includes('message-'));
    expect(sounds).toHaveLength(heard);
    await reader.stage.wait(REST);
    const { itemRenderers } = core.viewMgr.list;
    // The illustration stands between the two notices in the script but is no entry of the list,
    // so the notices follow each other directly.
    expect(texts(core).slice(-3)).toEqual(['Message 6.', 'Later', 'Today']);
    // An unfinished entry yields false and a finished one its opacity, so only a list of ones
    // proves that each message is complete and fully faded in.
    expect(itemRenderers.map(({ finish, alpha }) => finish && alpha)).toEqual(itemRenderers.map(() => 1));
  });

  it('sees the last message above the options', async () => {
    const options = Object.fromEntries(['A', 'B', 'C', 'D', 'E'].map(name => [name, []]));
    const core = await openChat([...messages(8), choice(options), ann.says('Done.')]);
    await reader.read();
    await reader.stage.wait(REST);
    const { list, diffButtonMgr } = core.viewMgr;
    // The node's place is a fraction of the screen's height, while scrollY and contentHeight are
    // pixels; the sum is the lower edge of the last message in pixels.
    const end = list.node.y * HEIGHT + list.scrollY + list.contentHeight;
    // Parts at 0 are left out, since a single one would make the minimum 0 and put the top of the
    // options at the upper edge of the screen.
    const top = Math.min(...diffButtonMgr.childList.map(part => part.getScreenY() * HEIGHT).filter(Boolean));
    expect(end).toBeLessThanOrEqual(top);
    await reader.choose('C');
    await reader.stage.wait(REST);
    expect(reader.stage.sees('Done.')).toBe(true);
  });
});

it.each([
  ['a narration', 'Who was it?', 'current_aside'],
  ['the text of an illustration', illustration(letter, 'Who was it?'), 'current_cg'],
] as const)('%s can still be read beside the options, also after a load', async (_what, part, name) => {
  const options = choice({ 'The fox': ['It was.'], Ann: [] });
  // Illustration and band come after the options of the load.
  const answerDelay = (url: string) => (/letter|black/.test(url) ? 3 * REST : 0);
  await openChat([...messages(8), part, options], { options: { answerDelay } });
  // Asked anew each time, because the reader and its core are replaced when the work is reopened;
  // a view kept from before would be measured in vain.
  const view = () => (reader.core as unknown as ChatCore).viewMgr;
  // The lower edge as a fraction of the screen: the background is ten pixels high for each unit of
  // scaleY, so a scale of 9.6 makes 96 pixels, which is 0.1 of 960.
  const endOf = ({ y, scaleY }: LSprite) => y + (scaleY * 10) / HEIGHT;
  const check = () => {
    const { [name]: band, diffButtonMgr, list } = view();
    const { textBg, text } = band;
    const { optionsTop: top } = diffButtonMgr;
    const end = endOf(textBg);
    // The band has to end above the options, but by less than 0.02 of the height, which is 19.2
    // pixels, and its text must begin below its upper edge.
    expect([end < top, end > top - 0.02, text.y > textBg.y]).toEqual([true, true, true]);
    // So can the last message.
    expect(list.node.y * HEIGHT + list.scrollY + list.contentHeight).toBeLessThanOrEqual(textBg.y * HEIGHT);
  };
  await reader.read();
  await reader.stage.wait(REST);
  check();
  const { scrollY } = view().list;
  await reader.bookmark(0);
  // The new reader takes the place of the old one, so that afterEach closes the one in use.
  reader = await reader.reopen();
  reader.engine.CoreMgrFun.closeAutoReadTips();
  await reader.openBookmark(0);
  // The delayed pictures take 3 * 700 = 2100 milliseconds; 2800 are enough for them to arrive and
  // for the band to find its place.
  await reader.stage.wait(4 * REST);
  check();
  expect(view().list.scrollY).toBeCloseTo(scrollY);
  // The next text has the usual place again.
  await reader.choose('The fox');
  await reader.stage.wait(REST);
  // The answer is a narration in both cases, so current_aside is the band to measure even where an
  // illustration stood beside the options. The comparison allows 0.005, which is 4.8 pixels.
  expect(endOf(view().current_aside.textBg)).toBeCloseTo(0.925);
});

it('a message doesn’t wait for ever for the face of its speaker, which follows', async () => {
  const answerDelay = (url: string) => (url.includes('fox') ? 10_000 : 0);
  await openChat([ann.says('Who is it?'), fox.says('Me.')], { options: { answerDelay } });
  await reader.tap();
  expect(reader.line()).toBe('Me.');
  const withoutFace = reader.stage.pixels();
  // As long as the answer for the face is held back, so it has arrived by the end, whenever during
  // the steps before it was asked for.
  await reader.stage.wait(10_000);
  const withFace = reader.stage.pixels();
  expect(withFace.equals(withoutFace)).toBe(false);
  await reader.bookmark(1);
  // The same moment is loaded once the face is known, and has to look exactly as it did after the
  // face had followed.
  await reader.openBookmark(1);
  await reader.stage.wait(2 * REST);
  expect(reader.stage.pixels().equals(withFace)).toBe(true);
});

it('a long name of a chat ends with its bar', async () => {
  await openChat([fox.says('Hello.')], { look: { nav_title: '群'.repeat(30) } });
  // Of the thirty characters twenty are kept, and three dots follow.
  expect(reader.stage.texts()).toContain(`${'群'.repeat(20)}...`);
});

describe('earlier messages', () => {
  // Two steps of 150 pixels take the finger from 480 to 780, still within the screen, and it rests
  // there before it lifts.
  const pull = () => drag(150, 150);
  const backlog = () => reader.engine.ReplayViewData.instance.getAllData().map(({ text }) => text);

  it('come fifteen at a time, above what is on show, until there are no more', async () => {
    const earlier = messages(20).map((_, at) => fox.says(`Old ${at + 1}.`));
    const core = await openChat([fox.says('New.')], { earlier });
    expect([texts(core), reader.line()]).toEqual([['-下拉查看历史消息-'], '-下拉查看历史消息-']);
    await reader.tap();
    await pull();
    // A pull brings fifteen of the twenty, the latest first, so Old 6 to Old 20 stand above the
    // new message. The hint has left the list.
    expect(texts(core)).toEqual([...earlier.slice(5).map((_, at) => `Old ${at + 6}.`), 'New.']);
    expect(reader.stage.sees('New.')).toBe(true);
    // The list goes back to its upper end, since the next pull has to go beyond it to ask for
    // more.
    core.viewMgr.list.scrollY = 0;
    await pull();
    // Only five were left: 5 + 15 + 1 make 21 entries. One more pull finds nothing and must leave
    // the list where it is.
    expect([texts(core)[0], texts(core).length]).toEqual(['Old 1.', 21]);
    expect([backlog()[0], backlog().at(-1)]).toEqual(['Old 1.', 'New.']);
    core.viewMgr.list.scrollY = 0;
    await pull();
    expect([texts(core).length, core.viewMgr.list.scrollY]).toEqual([21, 0]);
  });

  it('follow the branches of their time, and show its values and the names of terms, but no cards', async () => {
    const earlier = [
      fox.says(`${coins} coins in the ${lighthouse}.`),
      when(
        coins.above(0),
        [fox.says('Rich.')],
        [fox.says('Poor.'), when(coins.above(5), [], [choice({ A: [] })])],
      ),
      coins.set(3),
    ];
    // The chapter sets coins to 7 and the earlier part ends with 3, yet the first old message has
    // to show 0, the value at its own time. By the same value the branches lead to the poor one,
    // and the choice within it adds no message.
    const core = await openChat([coins.set(7), fox.says('New.')], { earlier });
    await reader.tap();
    await pull();
    const [first, ...others] = texts(core);
    expect(first).toContain('0 coins');
    expect(first).toContain('lighthouse');
    expect(others).toEqual(['Poor.', 'New.']);
    await reader.stage.wait(REST);
    expect(reader.stage.sees('A tower.')).toBe(false);
  });

  it('can be pulled while the hint waits to be read', async () => {
    const core = await openChat([fox.says('New.')], { earlier: [fox.says('Old.')] });
    await pull();
    // The pull removes the hint although it was the current line, and doesn't count as a tap: the
    // new message comes only with the next one.
    expect(texts(core)).toEqual(['Old.']);
    await reader.stage.tap(WIDTH / 2, HEIGHT / 2);
    await reader.stage.wait(REST);
    expect(texts(core)).toEqual(['Old.', 'New.']);
  });

  it.each([
    ['an illustration', illustration(letter, 'A letter.')],
    ['a narration', 'A letter.'],
  ])('wait while %s is there or on its way', async (_what, part) => {
    const core = await openChat([fox.says('New.'), part, ann.says('Well?')], { earlier: [fox.says('Old.')] });
    await reader.tap();
    // No wait follows this tap, so the first pull meets the illustration or narration on its way,
    // and the second one finds it there.
    await reader.stage.tap(0, HEIGHT / 2);
    for (let pulls = 0; pulls < 2; pulls++) {
      await pull();
      expect(texts(core)).toEqual(['-下拉查看历史消息-', 'New.']);
    }
    expect(reader.line()).toBe('A letter.');
    await reader.tap();
    await reader.stage.wait(REST);
    await pull();
    expect(texts(core)).toEqual(['Old.', 'New.', 'Well?']);
  });

  it('stay with a chat that goes on in linked child chapters, as they were when it began', async () => {
    const told = Object.assign(Object.create(work) as Work, { chapters: [] });
    const earlier = [when(coins.above(3), [fox.says('Rich.')], [fox.says(`${coins} coins.`)])];
    const main = told.chapter('Chat', { mode: 'chat', earlier });
    const child = told.child('Night', { mode: 'chat', earlier: [fox.says('Others.')] });
    const inner = told.child('Morning', { mode: 'chat' });
    // The main chapter is left after A. and taken up again with E.; the child does the same around
    // C., so the chat is two links deep in the middle.
    main.tells(ann.says('A.'), goTo(child, { keepsScreen: true }), ann.says('E.'));
    child.tells(coins.set(7), ann.says('B.'), goTo(inner, { keepsScreen: true }), ann.says('D.'));
    inner.tells(ann.says('C.'));
    reader = await openWork(told, { width: WIDTH, height: HEIGHT, drawsOnDemand: true });
    const lines = ['-下拉查看历史消息-', 'A.', 'B.', 'C.', 'D.', 'E.'];
    for (const [slot, line] of lines.entries()) {
      expect(reader.line()).toBe(line);
      await reader.bookmark(slot);
      // Nothing follows the last line, so the reader stays on it once its bookmark is made.
      if (line !== 'E.') await reader.tap();
    }
    for (const slot of lines.keys()) {
      await reader.openBookmark(slot);
      const { viewMgr } = reader.core as unknown as ChatCore;
      expect(texts(reader.core as unknown as ChatCore)).toEqual(lines.slice(0, slot + 1));
      viewMgr.list.scrollY = 0;
      await pull();
      // From slot 2 on, coins is 7, since the child sets it before B. The earlier messages must
      // still go by the 0 with which the chat began, and come from the main chapter, not from the
      // child that has its own.
      expect(texts(reader.core as unknown as ChatCore)).toEqual(['0 coins.', ...lines.slice(1, slot + 1)]);
    }
  });

  it('of a chapter that was just read stand once in the backlog, and not before they are pulled', async () => {
    const told = Object.assign(Object.create(work) as Work, { chapters: [] });
    const before = told.chapter('Before', { mode: 'chat' });
    const chat = told.chapter('Chat', { mode: 'chat', earlier: [fox.says('Old.'), before] });
    before.tells(fox.says('One.'), coins.set(1), ann.says('Two.'), goTo(chat));
    chat.tells(fox.says('New.'));
    reader = await openWork(told, { width: WIDTH, height: HEIGHT, drawsOnDemand: true });
    // The taps lead from One. to Two., then to the hint with which the second chapter begins, and
    // at last to New.
    for (let line = 0; line < 3; line++) await reader.tap();
    await reader.bookmark(0);
    await pull();
    expect(texts(reader.core as unknown as ChatCore)).toEqual(['Old.', 'One.', 'Two.', 'New.']);
    // One. and Two. were read and then pulled as earlier messages as well, but each stands here a
    // single time.
    expect(backlog()).toEqual(['Old.', 'One.', 'Two.', 'New.']);
    await reader.openBookmark(0);
    // The bookmark was made before the pull, so loading it takes Old. out of the backlog again and
    // keeps what was really read.
    expect(backlog()).toEqual(['One.', 'Two.', 'New.']);
  });
});

describe('the screen', () => {
  it.each([
    [0, false],
    [1, true],
  ])('with page style %d hides its title while messages move up: %s', async (style, hides) => {
    const core = await openChat(messages(12), { look: { nav_title: 'Friends', chat_page_style: style } });
    expect(reader.stage.sees('Friends')).toBe(true);
    for (let i = 0; i < 9; i++) await reader.tap();
    await reader.stage.wait(REST);
    expect(reader.stage.sees('Friends')).toBe(!hides);
    await drag(40, 40);
    expect(reader.stage.sees('Friends')).toBe(true);
    // A flick takes the first message out from under the bar, too.
    const { list } = core.viewMgr;
    // area_y is given in design pixels, two for each pixel of this screen; hence the half below.
    const room = core.viewMgr.uiData.area_y as number;
    list.scrollY = -300;
    // The finger covers 120 of the 300 pixels and lifts without a rest. The list has to run the
    // other 180 by itself and stop at 0.
    await flick([40, 40, 40]);
    expect([list.scrollY, list.node.y * HEIGHT]).toEqual([0, room / 2]);
  });

  it('keeps the size and turn of a changed background with the next picture, but not its place, after a load too', async () => {
    const scene = new ScenePart('background');
    const core = await openChat([
      background(work.background('hut.svg'), { entry: 'direct' }),
      fox.says('Here.'),
      scene.scaleTo(150, 0),
      scene.moveTo(200, 300, 5),
      scene.turnTo(45, 0),
      scene.mirror(),
      fox.says('Closer.'),
      background(work.background('office.svg'), { entry: 'direct' }),
      shake(0.1),
      fox.says('There.'),
    ]);
    await reader.tap();
    await reader.tap();
    await reader.stage.wait(REST);
    const { backGround } = core.viewMgr;
    // The last child is the newest picture. It carries turn and mirroring itself, while scale and
    // place are read from the background around it.
    const { rotation, mirrorType } = backGround.childList.at(-1) as LSprite;
    expect([backGround.allScaleX, backGround.x, backGround.y, rotation, mirrorType]).toEqual([
      1.5, 0, 0, 45, 1,
    ]);
    const read = reader.stage.pixels();
    await reader.bookmark(1);
    await reader.openBookmark(1);
    await reader.stage.wait(2 * REST);
    expect(reader.stage.pixels().equals(read)).toBe(true);
  });
});

it('goes on from saves of all older forms', async () => {
  const core = await openChat([
    fox.says('One.'),
    notice('Two.'),
    illustration(letter, 'Three.'),
    fox.says('Four.'),
  ]);
  // The first node is the empty line with which a chapter begins, so the three that follow are
  // One., Two. and Three.
  const [one, two, three] = core.sqList.keys.slice(1);
  const place = (sid: string) => ({ sid, x: 0, y: 0.5, h: 0.1 });
  const talkingData = {
    curSid: two,
    talkList: [{ sid: one }, { sid: two }],
    cg: null,
    aside: null,
    diff: null,
  };
  // The forms differ in version, in the order of dataSids and in whether lastCmd is there. Both
  // places have the same height, so the right order can't be told from them.
  const forms = [
    { curSid: two, viewMgr: { version: 3, bg: '', fg: '', shake: null, talkingData } },
    { curSid: two, viewMgr: { version: 2, bg: '', fg: '', dataSids: [place(one)], lastCmd: two } },
    { curSid: two, viewMgr: { bg: '', fg: '', dataSids: [place(two), place(one)] } },
    { curSid: three, viewMgr: { version: 2, bg: '', fg: '', dataSids: [place(two), place(one)] } },
  ];
  for (const form of forms) {
    let isThere = false;
    core.restore(form as RestoreRecord)!.then(() => {
      isThere = true;
    });
    // The promise alone isn't enough: the reader must also wait for a tap again before the list
    // and the line are compared.
    await reader.until(() => isThere && reader.isWaiting);
    // Each form restores the same two messages. The last one stands at the illustration, which is
    // the current line but no entry of the list.
    expect([texts(core), reader.line()]).toEqual([['One.', 'Two.'], form.curSid === two ? 'Two.' : 'Three.']);
  }
  await reader.tap();
  expect(reader.line()).toBe('Four.');
});

it('shows any moment again as a small picture would, and nothing of what came later', async () => {
  const [sky, hut] = ['sky.svg', 'hut.svg'].map(work.background);
  // Coins change along the way: 1 at first, 2 and 3 in the two rounds, 9 before the end. A moment
  // drawn with a later value would show another number in its text.
  const core = await openChat([
    coins.set(1),
    background(sky),
    fox.says(`You have ${coins}.`),
    repeat(2, [background(hut), coins.add(1), ann.says(`Now ${coins}.`)]),
    background(sky),
    illustration(letter, `A letter for ${coins}.`),
    notice('Later'),
    fox.says('Well?'),
    choice({ [`Take ${coins}`]: [], 'Leave them': [] }),
    coins.set(9),
    ann.says('Done.'),
  ]);
  // Of a node in a loop, the last round counts.
  const moments = new Map<string, Buffer>();
  for (;;) {
    // A picture is taken only when nothing moves any more, since it is compared pixel by pixel
    // later.
    await reader.stage.wait(2 * REST);
    moments.set(core.currentSid, reader.stage.pixels());
    if (reader.line() === 'Done.') break;
    await reader.next(reader.options().length > 0 ? 0 : undefined);
  }
  const changed: string[] = [];
  for (const [sid, picture] of moments) {
    let isDone = false;
    // The core itself stays at the last line; just the view is drawn from what the path knows of
    // that node.
    core.viewMgr.renderRestore(core.decodeCoreData!.restore(sid)!, () => {
      isDone = true;
    });
    await reader.until(() => isDone);
    await reader.stage.wait(2 * REST);
    // Differences are collected instead of ending the test at once, so one run names all the
    // moments that look different and keeps a picture of each.
    if (!reader.stage.pixels().equals(picture)) changed.push(reader.picture(`chat/small-${sid}.png`));
  }
  expect(changed).toEqual([]);
  expect(core.isRestoring).toBe(false);
});
