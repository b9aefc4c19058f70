import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { everything } from '../works/everything';
import { choice, goTo } from '../works/writer/flow';
import { Work } from '../works/writer/Work';
import { tokenOf } from './kit/fakeReader';
import { storyState } from './kit/storyState';
import { openWork, type WorkReader } from './kit/WorkReader';
import { Author } from './stories/Author';

const CHOICES = ['Sail', 'Look', 'Stop', 'Turn back', 'Rest', 'Dig', '1', 'Home'];
/** What the player says when something that the story needs can't be had. */
const ASKS = '重试';

// In milliseconds
const NEVER = 1e9;
/** In which what is told for a while has been told. */
const REST = 9000;
/** In which everything comes that was lost or late. */
const RECOVERY = 20_000;
const LONGEST_DELAY = 12_000;
/** Longer than any reader waits without a word. */
const PATIENCE = 90_000;

/** Of one answer. */
const MOST_TROUBLES = 3;

let reader: WorkReader | undefined;

beforeEach(() => {
  for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

afterEach(async () => {
  await reader?.leave();
  reader = undefined;
  vi.restoreAllMocks();
});

interface Network {
  trouble?: (url: string) => 0 | undefined;
  answerDelay: (url: string) => number;
  /** Whether everything that was late or lost must be there by now. */
  isRestored: boolean;
}

/** A network on which some answers are late, and some are lost, but never the same one for long. */
class BadNetwork implements Network {
  private readonly _troubles = new Map<string, number>();
  private readonly _chance: Author;
  private _lastTrouble = 0;

  constructor(seed: number) {
    this._chance = new Author(seed);
  }

  trouble = (url: string): 0 | undefined => (this._isBad(url) ? 0 : undefined);

  answerDelay = (url: string): number => (this._isBad(url) ? this._chance.below(LONGEST_DELAY) : 0);

  get isRestored(): boolean {
    return this._now > this._lastTrouble + RECOVERY;
  }

  private _isBad(url: string): boolean {
    const [address] = url.split('?');
    const troubles = this._troubles.get(address) ?? 0;
    if (troubles === MOST_TROUBLES || !this._chance.once(3)) return false;
    this._troubles.set(address, troubles + 1);
    this._lastTrouble = this._now;
    return true;
  }

  private get _now(): number {
    return reader?.stage.machine.clock.now() ?? 0;
  }
}

/** Reads the whole work and answers what there was to see and to know; without ever helping the player. */
async function read(isOnWorkPage: boolean, network?: Network) {
  const startData: Record<string, string> = isOnWorkPage ? { token: tokenOf('7') } : {};
  const { trouble, answerDelay } = network ?? {};
  const options = { drawsOnDemand: true, isOnWorkPage, startData, trouble, answerDelay, patience: PATIENCE };
  reader = await openWork(everything, options);
  const { stage } = reader;
  const choices = [...CHOICES];
  const moments: object[] = [];
  while (true) {
    await stage.wait(REST);
    await stage.until(
      () => !stage.sees(ASKS) && reader!.isWaiting && (network?.isRestored ?? true),
      PATIENCE,
    );
    // Snapshots are taken every few seconds, wherever the reader is.
    const { published: _ahead, snapshots: _taken, ...state } = storyState(reader);
    moments.push({ texts: stage.texts(), ...state });
    if (reader.hasEnded) break;
    await reader.next(reader.options().length > 0 ? choices.shift() : undefined);
  }
  await reader.leave();
  reader = undefined;
  return moments;
}

it.each([
  [1, false],
  [2, true],
])('what is late or lost on the way changes nothing, and needs no help: %i', async (seed, isOnWorkPage) => {
  const whole = await read(isOnWorkPage);
  expect(whole.length).toBeGreaterThan(40);
  expect(await read(isOnWorkPage, new BadNetwork(seed))).toEqual(whole);
});

it('a platform that never answers holds nobody up', async () => {
  const isService = (url: string) => /\/(apitool|community|cms)\/|role-card/.test(url);
  const silent = { answerDelay: (url: string) => (isService(url) ? NEVER : 0), isRestored: true };
  expect(await read(true, silent)).toEqual(await read(true));
});

it('a reader hears that the story is slow, and reads on when it comes', async () => {
  const work = new Work('Two');
  const [one, two] = [work.chapter('One'), work.chapter('Two')];
  one.tells('Dusk.', goTo(two));
  two.tells('Night.');
  const answerDelay = (url: string) => (url.includes('chapter_2') ? 2 * LONGEST_DELAY : 0);
  reader = await openWork(work, { drawsOnDemand: true, answerDelay, patience: PATIENCE });
  const { stage } = reader;
  const reading = reader.tap();
  await stage.until(() => stage.sees(ASKS), 2 * LONGEST_DELAY);
  await reading;
  expect([reader.line(), stage.sees(ASKS)]).toEqual(['Night.', false]);
});

it('what is answered late is not asked for over and over', async () => {
  const work = new Work('Two');
  work.chapter('One').tells(choice({ Go: [] }), goTo(work.ending('Home').tells('Home.')));
  /** A little longer than anybody waits for them. */
  const delays = { get_opus_option_percentage: 4000, add_opus_node: 7000 };
  const sent: string[] = [];
  const answerDelay = (url: string) => {
    const [service, delay] = Object.entries(delays).find(([name]) => url.includes(name)) ?? [];
    if (service) sent.push(service);
    return delay ?? 0;
  };
  const startData = { token: tokenOf('7') };
  reader = await openWork(work, { drawsOnDemand: true, isOnWorkPage: true, startData, answerDelay });
  await reader.stage.wait(60_000);
  expect(sent.splice(0).length).toBeLessThan(5);
  await reader.read('Go');
  await reader.stage.wait(60_000);
  expect(sent.filter(service => service === 'add_opus_node')).toHaveLength(1);
});
