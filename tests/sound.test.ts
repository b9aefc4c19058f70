/*
 * Listens to what the stage plays while a short work is read: music, effects and voices that are
 * late, lost, switched off or on a hidden page. Before each test a reader is opened on the same
 * work with fresh sounds, and the tests change those tables, move by lines with readTo, and
 * compare the list of names and volumes that is heard. Time counts throughout, since an effect
 * ends by itself after its length. The last test does the same with a game in the older player,
 * which it opens and closes itself.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { digestOf } from '../works/writer/game/digest';
import { Game } from '../works/writer/game/Game';
import { says } from '../works/writer/game/lines';
import * as stage from '../works/writer/game/stage';
import { music, noSound, sound, voice } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { openGame } from './kit/game/GameReader';
import { openWork, type WorkReader } from './kit/WorkReader';

const work = new Work('Station');
const [waltz, rain] = [work.music('waltz.mp3'), work.music('rain.mp3')];
const [ann, bell, hello] = [work.role('Ann'), work.sound('bell.mp3'), work.voice('hello.mp3')];
work.chapter('Platform', { music: waltz }).tells(
  // Sounds belong to the line behind them.
  'Night.',
  sound(bell),
  'A bell.',
  voice(hello),
  ann.says('Hello?'),
  music(rain, { volume: 50 }),
  'Rain.',
  sound(bell),
  'Another bell.',
  noSound(),
  'Quiet.',
);

/** Canvas pixels: the button of the menu, that of the settings on its page, and the middle of their switches. */
const MENU = { x: 997, y: 1847 };
const SETTINGS = { x: 96, y: 130 };
/**
 * Only the height of a switch is looked up, by its caption; all of them share this x.
 */
const SWITCH_X = 920;

/** How long sounds last, in milliseconds; null while they can't be had. */
let sounds: Record<string, number | null>;
/** Milliseconds that some sounds take to come, and which ones. */
const SLOW = 5000;
let slow: RegExp | undefined;
let reader: WorkReader;

// Tests change both tables, so they are filled anew each time, and before open, which passes the
// sounds on.
beforeEach(async () => {
  slow = undefined;
  sounds = { 'waltz.mp3': 60_000, 'rain.mp3': 60_000, 'hello.mp3': 10_000, 'bell.mp3': 3000 };
  await open();
});
afterEach(() => reader.close());

async function open(): Promise<void> {
  // Looks at slow for each request, so a later change of it counts for the reader that is already
  // open.
  const soundDelay = (url: string) => (slow?.test(url) ? SLOW : 0);
  reader = await openWork(work, { sounds, soundDelay, drawsOnDemand: true });
}

/** What is heard at this moment, by file names and volumes. */
const heard = () => reader.stage.machine.sound.heard;
/**
 * The volume is part of the text. Rain is told at 50 and heard at 0.32; in the same proportion
 * 0.512 would be a volume of 80.
 */
const WALTZ = 'waltz.mp3 0.512';
const RAIN = 'rain.mp3 0.32';

async function readTo(line: string): Promise<void> {
  while (reader.line() !== line) await reader.tap();
}

it('music that got lost on the way is heard as soon as it can be had', async () => {
  sounds['rain.mp3'] = null;
  await readTo('Rain.');
  await reader.stage.wait(10_000);
  // The waltz has ended although its successor never came: the old piece doesn't play on in its
  // place.
  expect(heard()).toEqual([]);
  // Changed in the object that the open reader was given; assigning a new object to sounds would
  // not reach it.
  sounds['rain.mp3'] = 60_000;
  reader.stage.machine.goOnline();
  await reader.stage.frames(2);
  expect(heard()).toEqual([RAIN]);
});

it.each([
  ['stands', 'Hello?', [WALTZ, 'hello.mp3 0.512']],
  ['was left', 'Rain.', [RAIN]],
])(
  'an effect that comes late stays silent, a voice is spoken if its line is still there: it %s',
  async (_name, line, expected) => {
    // The first reader was opened without delays, so a new one is needed once slow is set. It has
    // to be closed here, as open overwrites the variable and afterEach closes only the last one.
    reader.close();
    slow = /bell|hello/;
    await open();
    await readTo('A bell.');
    await reader.stage.wait(400);
    await readTo('Hello?');
    await reader.stage.wait(600);
    expect(heard()).toEqual([WALTZ]);
    await readTo(line);
    // Counted from its line, the bell has had at least 400 + 600 + 5000 = 6000 ms by now. It comes
    // after 5000 and lasts 3000, so it would still be heard if it were played late. The voice has
    // had 5600 and lasts 10000.
    await reader.stage.wait(SLOW);
    expect(heard()).toEqual(expected);
  },
);

it('an effect that plays on ends where the story says so', async () => {
  await readTo('Another bell.');
  await reader.stage.wait(200);
  const ringing = 'bell.mp3 0.512';
  expect(heard()).toContain(ringing);
  // Only 200 of the bell's 3000 ms were waited for, so it is noSound that ends it, not its length.
  await readTo('Quiet.');
  expect(heard()).not.toContain(ringing);
});

it('auto-play goes on without a voice that cannot be had', async () => {
  sounds['hello.mp3'] = null;
  reader.engine.NqCommon.setAutoPlayStory(true);
  await reader.until(() => reader.line() === 'Hello?');
  // The line must keep its time on the screen even without a voice: auto-play may go on, but not
  // rush past it.
  await reader.stage.wait(3000);
  expect(reader.line()).toBe('Hello?');
  await reader.until(() => reader.line() === 'Rain.');
});

/** Taps one of the switches on the page of settings, and goes back to the story. */
async function tapSwitch(caption: string): Promise<void> {
  await reader.stage.tap(MENU.x, MENU.y);
  await reader.stage.frames();
  await reader.stage.tap(SETTINGS.x, SETTINGS.y);
  await reader.stage.frames();
  await reader.stage.tap(SWITCH_X, reader.stage.find(caption)!.y);
  reader.engine.CustomFunc.instance.openType('close_all');
  // The button has a sound of its own.
  await reader.stage.wait(1500);
}

// After the caption come the sounds expected at the bell's line, then those at the voice's line.
it.each([
  ['音乐', ['bell.mp3 0.512'], ['hello.mp3 0.512']],
  ['音效', [WALTZ], [WALTZ, 'hello.mp3 0.512']],
  ['语音', [WALTZ, 'bell.mp3 0.512'], [WALTZ]],
])('the switch "%s" silences its own kind of sounds alone', async (caption, withBell, withVoice) => {
  await tapSwitch(caption);
  await readTo('A bell.');
  await reader.stage.wait(200);
  expect(heard()).toEqual(withBell);
  // Lets the bell run out, as it lasts 3000 ms; otherwise it could still be heard beside the
  // voice.
  await reader.stage.wait(3000);
  await readTo('Hello?');
  await reader.stage.wait(200);
  expect(heard()).toEqual(withVoice);
});

it('what the reader has switched off stays silent after a reload, until he switches it on', async () => {
  await tapSwitch('音乐');
  expect(heard()).toEqual([]);
  // The new reader takes the place of the old one in the variable, so that afterEach closes the
  // one in use.
  reader = await reader.reopen();
  await readTo('A bell.');
  await reader.stage.wait(200);
  expect(heard()).toEqual(['bell.mp3 0.512']);
  await tapSwitch('音乐');
  expect(heard()).toContain(WALTZ);
  reader = await reader.reopen();
  await reader.stage.wait(200);
  expect(heard()).toEqual([WALTZ]);
});

it('a hidden page is silent, whatever comes to the stage meanwhile', async () => {
  const { machine } = reader.stage;
  // Made while the waltz plays. Loading it on the hidden page changes the music from rain to
  // waltz, and the waltz alone may be heard once the page is shown.
  await reader.bookmark(0);
  await readTo('Rain.');
  machine.hide(true);
  await reader.openBookmark(0);
  await reader.stage.wait(1000);
  expect(heard()).toEqual([]);
  machine.hide(false);
  await reader.stage.wait(1000);
  expect(heard()).toEqual([WALTZ]);
});

it('the older player goes on with the title’s piece, has its effects at hand, and resumes as loud as it was', async () => {
  const files = { 'Audio/BGM/sea.mp3': 'sea', 'Audio/BGS/rain.mp3': 'rain', 'Audio/SE/bell.mp3': 'bell' };
  const game = new Game('Lighthouse', { index: 1, files, look: { title: { music: 'sea.mp3' } } });
  game
    .story('Night')
    .tells(
      stage.music('sea.mp3', { fade: 1 }),
      stage.ambience('rain.mp3', { volume: 50 }),
      says('Keeper', 'Wind.'),
      stage.sound('bell.mp3'),
      says('Keeper', 'A bell.'),
    );
  // Sounds are heard under a digest of 32 characters made from the file's content, so this puts
  // the content, such as 'sea', back in its place.
  const nameOf = (line: string) =>
    line.replace(/\w{32}/, digest => Object.values(files).find(name => digestOf(name) === digest)!);
  const soundDelay = (url: string) => (url.endsWith(digestOf('bell')) ? SLOW : 0);
  let player = await openGame(game, { soundDelay, drawsOnDemand: true });
  const heard = () => player.stage.machine.sound.heard.map(nameOf);
  await player.until(() => player.seesPicture('Graphics/Button/plain-new.svg'));
  await player.stage.wait(3000);
  const [piece] = player.stage.machine.sound.playing;
  await player.tapPicture('Graphics/Button/plain-new.svg');
  await player.until(() => player.line() === 'Wind.');
  // The entry noted at the title must itself still be playing; the story's music command for the
  // same file may not start it anew.
  expect(player.stage.machine.sound.playing).toContain(piece);

  // Time enough for the bell to be fetched before its line comes. Five frames after the tap it is
  // already heard, which a fetch of 5000 ms begun only then could not achieve.
  await player.stage.wait(SLOW);
  const loud = ['sea 0.64', 'rain 0.4'];
  expect(heard()).toEqual(loud);
  await player.tap();
  await player.stage.frames(5);
  expect(heard()).toEqual([...loud, 'bell 0.64']);
  player = await player.reopen();
  await player.choose('继续观看');
  await player.stage.wait(2000);
  // Music and ambience return at their former volumes; the bell, which sounds once, does not.
  expect(heard()).toEqual(loud);
  player.close();
});
