import { afterEach, beforeAll, expect, it } from 'vitest';
import { MemoryStore } from '../host/node/MemoryStore';
import { everything } from '../works/everything';
import { openWork, type WorkReader } from './kit/WorkReader';

/** One way through all chapters, by the options that are taken. */
const WAY = ['Sail', 'Stop', 'Go deeper', 'Dig', 'Rest', '0', 'Home'];

let reader: WorkReader;
/** What the reader met on that way, with what he did then and what the device had kept by then. */
const moments: { state: ReturnType<typeof state>; option?: string; kept: Record<string, string> }[] = [];

/** The music that plays, or comes as soon as the last one has faded. */
function music() {
  const { audioSrcList, currentAudio } = reader.engine.AudioMgr.getInstance().audioList[0];
  return audioSrcList.at(-1) ?? currentAudio;
}

/** Where the reader is, and all that the story remembers. */
function state() {
  const { engine, core } = reader;
  return {
    shown: reader.line() || reader.options().join(' | '),
    chapter: core.chapterId,
    node: core.currentSid,
    values: engine.DataStore.instance.save(),
    way: JSON.parse(core.decodeCoreData?.getWay() ?? 'null'),
    loops: core.saveWhileStack(),
    music: music()?.src,
    backlog: engine.ReplayViewData.instance.replayList.map(({ text }) => text),
  };
}

const contentOf = (store: MemoryStore) =>
  Object.fromEntries(store.keys().map(key => [key, store.get(key) ?? '']));

const open = (kept: Record<string, string> = {}) =>
  openWork(everything, { store: new MemoryStore(kept), withoutViews: true });

beforeAll(async () => {
  const store = new MemoryStore();
  const options = [...WAY];
  reader = await openWork(everything, { store, withoutViews: true });
  while (!reader.hasEnded) {
    await reader.bookmark(moments.length);
    const option = reader.options().length > 0 ? options.shift() : undefined;
    moments.push({ state: state(), option, kept: contentOf(store) });
    await reader.next(option);
  }
  reader.close();
}, 60_000);

afterEach(() => reader.close());

it('a bookmark leads back to every moment of a story', { timeout: 60_000 }, async () => {
  const last = moments.at(-1)!;
  for (const [slot, { state: saved }] of moments.entries()) {
    reader = await open(last.kept);
    await reader.openBookmark(slot);
    // The offer of chapters belongs to a line, which is read once more.
    const at = moments[slot - 1]?.state.node === saved.node ? slot - 1 : slot;
    expect.soft(state(), `the bookmark at "${saved.shown}"`).toEqual(moments[at].state);
    await reader.next(moments[at].option);
    const next = moments[at + 1]?.state;
    if (next) expect.soft(state(), `the moment after "${saved.shown}"`).toEqual(next);
    else expect(reader.hasEnded).toBe(true);
    reader.close();
  }
});

it('the automatic save leads back to the last line that was read', { timeout: 60_000 }, async () => {
  for (const [at, { state: left, kept }] of moments.entries()) {
    reader = await open(kept);
    const near = [moments[at], moments[Math.max(at - 1, 0)]].map(moment => moment.state);
    expect.soft(near, `left at "${left.shown}"`).toContainEqual(state());
    reader.close();
  }
});
