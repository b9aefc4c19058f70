/*
 * Plays small works as different readers, to see whose place, counts, endings and playing time
 * hold when people log in, leave, lose the cloud or begin another work. The fake device reads
 * `who` at each question, and `trouble` reads `isCloudLost` at each request, so a test can change
 * both while the player runs. The store is new for each test but outlives a reopening, so
 * reopening stands for coming back to the same device. A playthrough mostly goes from opening
 * through `start` or `resume` to `reads`, which waits for a line without tapping, and `readOn`,
 * which taps.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { PlayerEntries } from '../../game/Main';
import { MemoryStore } from '../../host/node/MemoryStore';
import { settings } from '../../platform/settings';
import { play } from '../../web/game/player';
import { digestOf } from '../../works/writer/game/digest';
import { choose, toTitle } from '../../works/writer/game/flow';
import { Game, type GameSettings } from '../../works/writer/game/Game';
import { open as openScreen } from '../../works/writer/game/screens';
import { unlockPicture } from '../../works/writer/game/stage';
import { type GameOptions, type GameReader, openGame } from '../kit/game/GameReader';
import { rectangle } from '../kit/svg';

/** A store that takes no more once it's told so. */
class SmallStore extends MemoryStore {
  /**
   * Turned on in the middle of a test: what is in the store by then can still be read, but each
   * later `set` throws.
   */
  isFull = false;

  override set(key: string, text: string): void {
    if (this.isFull) throw new Error('full');
    super.set(key, text);
  }
}

const player = globalThis as unknown as PlayerEntries;

const page = globalThis as { localProjectPath?: string; isLocalFileExist?: (path: string) => boolean };

/** Sooner than values are written that outlive a playthrough. */
const AT_ONCE = 2;
const START = 'Graphics/Button/plain-new.svg';
const RESUME = '继续观看';
/** Opens the menu. */
const KEY_C = 67;

let reader: GameReader;
let store: SmallStore;
/** Who is logged in; 0 for a guest. */
let who: number;
/**
 * While true, requests whose address contains `/cloud/` fail.
 */
let isCloudLost: boolean;

beforeEach(() => {
  store = new SmallStore();
  isCloudLost = false;
});

// The settings are shared by the tests, so a limit left in them would also stop the readers of the
// next test.
afterEach(() => {
  reader.close();
  settings.playTime = undefined;
});

/**
 * The token is the base64 form of the number and a name, for example of `7:reader`.
 */
const device = {
  user: () => ({ uid: who, isLogin: who > 0, token: btoa(`${who}:reader`) }),
};

/** A long evening: each visit is counted for good. */
function visits(): Game {
  const game = new Game('Visits', { guid: 'visits' });
  const count = game.keptNumber();
  // Each event counts first and then tells its line. The first number is the place in this
  // playthrough, the second one the count that outlives it: who starts over after two visits reads
  // "Visit 1, 3 in all."
  const lines = Array.from({ length: 6 }, (_, at) => [count.add(1), `Visit ${at + 1}, ${count} in all.`]);
  game.story('Evening').tells(lines);
  return game;
}

/**
 * `undefined` leaves a request to its usual answer.
 */
const trouble = (url: string) => (isCloudLost && url.includes('/cloud/') ? 0 : undefined);

/**
 * The options come last, so a test can bring its own device or trouble in place of the shared
 * ones. With a device of its own, `who` has no effect.
 */
const open = async (uid: number, options: GameOptions = {}) => {
  who = uid;
  reader = await openGame(visits(), { drawsOnDemand: true, store, device, trouble, ...options });
};

/** The same device and platform, another evening. */
const reopen = async (uid: number) => {
  who = uid;
  reader = await reader.reopen();
};

/**
 * The player shows either the title or the offer to go on, depending on whether this reader has a
 * place. The offer is declined, which leads to the same start button.
 */
const start = async () => {
  await reader.until(() => reader.seesPicture(START) || reader.sees(RESUME));
  if (reader.sees(RESUME)) await reader.tapText('从头开始');
  await reader.tapPicture(START);
};

const resume = async () => {
  await reader.until(() => reader.sees(RESUME));
  await reader.tapText(RESUME);
};

const reads = (line: string) => reader.until(() => reader.line() === line);

/**
 * Two frames are enough for the next event to begin, but not for its count to be written. What a
 * test does next therefore meets a change that is still under way.
 */
const readOn = async () => {
  await reader.tap();
  await reader.stage.frames(AT_ONCE);
};

/**
 * `who` changes first, because the player may ask the device as soon as it's told.
 */
const logIn = (uid: number) => {
  who = uid;
  player.WebUserChangeData();
};

// The place stays with the reader who began the playthrough, while the count is that of whoever is
// logged in.
it('somebody who logs in meanwhile neither gets what the last reader has, nor loses his own', async () => {
  await open(2);
  await start();
  await reads('Visit 1, 1 in all.');
  await reopen(1);
  await start();
  await reads('Visit 1, 1 in all.');
  await readOn();
  logIn(2);
  // The event had raised the count of reader 1 to 2 before the login. The line is told with the
  // count of reader 2, which is still 1 from his own first visit.
  await reads('Visit 2, 1 in all.');
  await readOn();
  await reads('Visit 3, 2 in all.');
  await reopen(1);
  await resume();
  // Reader 1 gets the place to which the playthrough went on after the login, and his own 2, which
  // wasn't written yet when he was replaced.
  await reads('Visit 3, 2 in all.');
  await reopen(2);
  await resume();
  // Reader 2 is still at his own first visit. His count has grown to 2 by the third visit of the
  // other one's playthrough.
  await reads('Visit 1, 2 in all.');
});

// Unlike one reader who takes over from another, a guest hands both his place and his count to the
// account: 1 as a guest and 1 after the login make 2.
it('a guest who logs in goes on with all that he has', async () => {
  await open(0);
  await start();
  await reads('Visit 1, 1 in all.');
  logIn(1);
  await readOn();
  await reads('Visit 2, 2 in all.');
  await reopen(1);
  await resume();
  await reads('Visit 2, 2 in all.');
});

it("whoever logs in before a story begins is offered his own place, and takes nobody else's", async () => {
  await open(1);
  await start();
  await reads('Visit 1, 1 in all.');
  await readOn();
  await reads('Visit 2, 2 in all.');
  // At the offer of the last reader, ...
  await reopen(1);
  await reader.until(() => reader.sees(RESUME));
  logIn(2);
  await reader.until(() => reader.seesPicture(START));
  // Reader 2 has no place yet, so the offer made to reader 1 has to go away.
  expect(reader.sees(RESUME)).toBe(false);
  // ... at the title, ...
  logIn(1);
  await reader.until(() => reader.sees(RESUME));
  logIn(2);
  await reader.tapPicture(START);
  await reads('Visit 1, 1 in all.');
  // ... and while his story is on its way.
  await reopen(1);
  await resume();
  logIn(2);
  // The place is that of reader 1, who resumed it, but the count is already that of reader 2, who
  // has begun one visit.
  await reads('Visit 2, 1 in all.');
  await readOn();
  await reopen(2);
  await resume();
  // The last tap was cut off after two frames, before its count was kept. Neither the place of
  // reader 1 nor that visit shows up here.
  await reads('Visit 1, 1 in all.');
});

it('the limit of whoever logs in meanwhile counts from then on, and its notice leads out of the player', async () => {
  const LIMIT = 20;
  settings.playTime = LIMIT;
  let isBusy = true;
  await open(0);
  await start();
  await reads('Visit 1, 1 in all.');
  // Plays on for so many seconds, or until the notice is seen. `isBusy` is shared by the calls, so
  // once the notice has come, a later call returns false at once.
  const plays = async (seconds: number) => {
    for (let second = 0; second < seconds && isBusy; second++) {
      await reader.stage.tap(5, 5);
      await reader.stage.wait(1000);
      isBusy = !reader.sees('防沉迷提醒');
    }
    return isBusy;
  };
  // A guest has no limit: 40 seconds go by without the notice.
  expect(await plays(2 * LIMIT)).toBe(true);
  logIn(7);
  // Counted from the login, 18 seconds are fine and the notice comes by the 22nd. Had the 40
  // seconds of the guest counted, it would have come at once.
  expect([await plays(LIMIT - 2), await plays(4)]).toEqual([true, false]);
  const left = vi.fn();
  player.setExitGameCallback(left);
  await reader.tapText('退出');
  // The page is told just once, and no canvas is left behind.
  expect([left.mock.calls.length, reader.stage.host.canvases]).toEqual([1, []]);
});

it("nobody's time is up because an earlier reader's was", async () => {
  settings.playTime = 20;
  let isSlow = false;
  // The `&` keeps other numbers that begin with 1, such as 12, from matching.
  const ofFirst = (url: string) => url.includes('addiction_prevention_time') && url.includes('uid=1&');
  await open(1, { answerDelay: url => (isSlow && ofFirst(url) ? 2000 : 0) });
  await start();
  await reads('Visit 1, 1 in all.');
  while (!reader.sees('防沉迷提醒')) {
    await reader.stage.tap(5, 5);
    await reader.stage.wait(1000);
  }
  isSlow = true;
  // The question about reader 1 is asked after some 300 ms and answered 2000 ms later, when reader
  // 2 has long been back. That late answer must not be taken for his.
  for (const uid of [2, 1, 2]) {
    logIn(uid);
    await reader.stage.wait(300);
  }
  await reader.stage.wait(3000);
  // The full limit is left to reader 2, although the time of reader 1 was up.
  expect(reader.rt.addictionPreventionSurplusTime).toBe(20);
});

it('a story can lead out of the player, which the page then ends', async () => {
  const game = new Game('Short', { guid: 'short' });
  game.story('Evening').tells(['Good night.', openScreen('exit'), 'Still here?']);
  reader = await openGame(game, { drawsOnDemand: true });
  // The page's part: told that the reader wants to leave, it ends the player itself. "Still here?"
  // must not keep the player open.
  player.setExitGameCallback(() => player.exitGame());
  await start();
  await reads('Good night.');
  await readOn();
  expect(reader.stage.host.canvases).toEqual([]);
});

it('no key holds up the way back to the title', async () => {
  const game = new Game('Short', { guid: 'short' });
  game.story('Evening').tells(['Good night.', toTitle(1)]);
  reader = await openGame(game, { drawsOnDemand: true });
  await start();
  await reads('Good night.');
  await readOn();
  // The key for the menu is let go when the way to the title has begun but isn't over. A menu
  // opened now would get in its way.
  player.OnKeyUp({ keyCode: KEY_C });
  await reader.until(() => reader.seesPicture(START));
});

it('what was changed last is kept when somebody else begins at once', async () => {
  await open(1);
  await start();
  await reads('Visit 1, 1 in all.');
  await readOn();
  player.exitGame();
  who = 2;
  // Begins the work in the same page, without the reopening that other tests use, right after the
  // last player was ended.
  play(settings.games[1]);
  await start();
  await reads('Visit 1, 1 in all.');
  await reopen(1);
  await start();
  // The second visit was counted just before the exit. It makes 2, and this new beginning makes 3.
  await reads('Visit 1, 3 in all.');
});

// Three visits are read and a fourth one is begun, so the cloud holds 4 when the device is
// emptied.
it('on another device the cloud has it all, however late it can be reached', async () => {
  await open(1);
  await start();
  for (let visit = 1; visit < 4; visit++) {
    await reads(`Visit ${visit}, ${visit} in all.`);
    await reader.stage.wait(200);
    await readOn();
  }
  await reader.stage.wait(500);
  store.clear();
  isCloudLost = true;
  await reopen(1);
  await start();
  await reads('Visit 1, 1 in all.');
  await reader.stage.wait(500);
  isCloudLost = false;
  await readOn();
  await reader.stage.wait(500);
  await reopen(1);
  await start();
  // The 4 of the cloud and this visit make 5. The 2 counted out of its reach neither replace the
  // 4, which would give 3, nor are added to it, which would give 7.
  await reads('Visit 1, 5 in all.');
});

describe('endings and their pictures', () => {
  const ENDINGS = ['Up', 'Down'];

  /** Two endings that the work remembers, each with a picture for the album. */
  const twoEndings = () => {
    const game = new Game('Stairs', {
      guid: 'stairs',
      files: Object.fromEntries(
        ENDINGS.map(name => [`Graphics/Background/${name}.svg`, rectangle('#274060', 1280, 720)]),
      ),
    });
    // The numbers and pictures are made in the order of `ENDINGS`, so the index of an ending is
    // also that of its number and of its picture. `known` relies on this.
    const told = ENDINGS.map(name => [
      name,
      [game.keptNumber().set(1), unlockPicture(game.galleryPicture(name, `${name}.svg`)), `${name} it is.`],
    ]);
    game.story('Evening').tells('Which way?', choose(Object.fromEntries(told)));
    return game;
  };

  const begin = async (uid: number, options: GameOptions = {}) => {
    who = uid;
    reader = await openGame(twoEndings(), { drawsOnDemand: true, store, device, trouble, ...options });
  };

  // The wait at the end gives what was reached time to be kept, in the store and in the cloud if
  // that can be reached.
  const reach = async (ending: string) => {
    await start();
    await reads('Which way?');
    await reader.tap();
    await reader.choose(ending);
    await reads(`${ending} it is.`);
    await reader.stage.wait(500);
  };

  /** What the album and the story know of the two. */
  const known = async () => {
    const { varsEx, other } = reader.rt.tv.system;
    // The album's list is looked at only after it has been loaded.
    await new Promise<void>(read => other.loadData(read));
    return ENDINGS.map((_, at) => [varsEx.getVar(at), other.cg_index.includes(at)]);
  };

  const atTitle = () => reader.until(() => reader.seesPicture(START) || reader.sees(RESUME));

  it('that were reached while the cloud was out of reach stand beside those of other devices', async () => {
    await begin(1);
    await reach('Up');
    store.clear();
    isCloudLost = true;
    await reopen(1);
    await reach('Down');
    isCloudLost = false;
    // The first round still has the store of the device that was cut off. The second one empties
    // it, so both endings must have come to the cloud by then.
    for (const clear of [() => {}, () => store.clear()]) {
      clear();
      await reopen(1);
      await atTitle();
      await reader.stage.wait(500);
      expect((await known()).map(([isReached]) => isReached)).toEqual([1, 1]);
    }
  });

  it('of a guest who logs in join those of his account', async () => {
    await begin(1);
    await reach('Up');
    await reopen(0);
    await reach('Down');
    logIn(1);
    await reader.stage.wait(500);
    const all = [
      [1, true],
      [1, true],
    ];
    // Once right after the login, and again below after a reopening, to see that the joined
    // endings were also kept.
    expect(await known()).toEqual(all);
    await reopen(1);
    await atTitle();
    await reader.stage.wait(500);
    expect(await known()).toEqual(all);
  });
});

// The app gives the number 0, as for a guest, but says that somebody is logged in. The 7 is found
// by way of the token.
it('somebody whom the app knows by a token alone keeps what is his, whatever else is asked of the app', async () => {
  let isNameless = false;
  const user = () => ({ uid: 0, isLogin: true, token: btoa('7:reader'), platform: 'android' });
  const trouble = (url: string) => (isNameless && url.includes('user_info') ? 0 : undefined);
  await open(0, { device: { user }, trouble });
  await start();
  await reads('Visit 1, 1 in all.');
  // Makes the player ask about the reader again. The keys below show that he is still 7 afterwards
  // and hasn't become 0.
  player.clientRefreshFlower();
  await readOn();
  await reads('Visit 2, 2 in all.');
  expect(store.keys().filter(key => key.startsWith('savevisits'))).toEqual([
    'savevisits7-100',
    'savevisits7varsEx',
  ]);
  // Whose token it is can't be asked this time.
  isNameless = true;
  await reopen(0);
  await resume();
  await reads('Visit 2, 2 in all.');
});

// Nothing of the second visit fits into the store, so its count has to survive two changes of
// readers without it.
it('a full device costs nobody what he had', async () => {
  await open(1);
  await start();
  await reads('Visit 1, 1 in all.');
  await reader.stage.wait(500);
  store.isFull = true;
  await readOn();
  logIn(2);
  logIn(1);
  await reads('Visit 2, 2 in all.');
  await reopen(1);
  await resume();
  // The place of the second visit couldn't be written, and the older one still stands. The count
  // of 2 isn't from the store either, which has taken nothing since the first visit.
  await reads('Visit 1, 2 in all.');
});

describe('a work that begins in the page of another one', () => {
  // Latin and Chinese letters in one line, so that a wrong font for either shows in the picture.
  const LINE = 'Good evening, 海上升明月。';
  const short = (name: string, settings: GameSettings = {}) => {
    const game = new Game(name, settings);
    game.story('Evening').tells(LINE);
    return game;
  };
  const tells = async () => {
    await start();
    await reads(LINE);
  };

  it.each([
    ['without a font of its own', null, 0],
    ['with a font of the same name', {}, 0],
    ['while the font of the other one is on its way', {}, 1000],
  ])('%s has its own letters', async (_, font, delay) => {
    const second = short('Second', { index: 2, font });
    reader = await openGame(second, { drawsOnDemand: true });
    await tells();
    // The work drawn in a page of its own is the measure for the same work behind another one.
    const expected = Buffer.from(reader.stage.pixels());
    reader.close();
    const first = short('First');
    // Other letters than those of the second work, so the two fonts differ even under the same
    // name.
    first.story('早上好').tells('一二三。');
    const [, letters] = Object.entries(first.files).find(([path]) => path.endsWith('.xfi'))!;
    // Files are asked for by the digest of what is in them, so this finds the font by its content.
    const answerDelay = (url: string) => (url.endsWith(digestOf(letters)) ? delay : 0);
    reader = await openGame(first, { drawsOnDemand: true, others: [second], answerDelay });
    // With a delay of 1000 the second work begins after 500, while the font is still on its way.
    // Without one, the first work is read up to its line, so its font is in use.
    if (delay) await reader.stage.wait(delay / 2);
    else await tells();
    reader = reader.next(second);
    await tells();
    // Gives the late font time to arrive. It must not take the place of the one in use.
    await reader.stage.wait(delay);
    expect(reader.stage.pixels().equals(expected)).toBe(true);
  });

  it('is asked for where it lies, be it on a disk', async () => {
    const split = short('Split', { isSplit: true });
    const whole = short('Whole', { index: 2 });
    const onDisk = Object.entries(whole.files).map(([path, file]) => [
      `file:///lighthouse/${path.toLowerCase()}`,
      file,
    ]);
    const files = Object.fromEntries(onDisk);
    reader = await openGame(split, { drawsOnDemand: true, others: [whole], files });
    await tells();
    try {
      // Set only now, so that the first work came from the network and the second one is looked
      // for on the disk.
      page.localProjectPath = 'file:///lighthouse';
      page.isLocalFileExist = path => path in files;
      reader = reader.next(whole);
      await reader.until(() => reader.rt.tv.scene.kind === 'STitle');
    } finally {
      // These are globals: left in place, they would send the works of later tests to the disk,
      // too.
      delete page.localProjectPath;
      delete page.isLocalFileExist;
    }
  });

  it("isn't kept shut by what kept out the last one", async () => {
    let switchAnswer: string | number = JSON.stringify({ data: { status: 1 } });
    const trouble = (url: string) => (url.includes('engine_online_global_off') ? switchAnswer : undefined);
    const user = () => ({ uid: 7, isLogin: true, token: btoa('7:reader'), platform: 'android' });
    reader = await openGame(short('Shut'), { drawsOnDemand: true, trouble, device: { user } });
    await reader.stage.wait(3000);
    expect(reader.seesPicture(START)).toBe(false);
    // The next player has to ask the switch again instead of keeping the answer that shut out the
    // last one. A playing time of 0 then puts up a second bar, which has to go as well once the
    // setting is gone.
    switchAnswer = 0;
    settings.playTime = 0;
    reader = reader.next();
    await reader.until(() => reader.sees('退出'));
    player.exitGame();
    settings.playTime = undefined;
    reader = reader.next();
    await tells();
  });
});
