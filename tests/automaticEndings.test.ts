/*
 * Reads small works with an ending that is due once the reader has more than 3 coins, and checks
 * that it comes. One test starts again from every automatic save, one skips through a loop that
 * was read before, and one goes back to a bookmark twice. All of them read on with the same helper
 * until the chapter of the ending is reached.
 */
import { expect, it } from 'vitest';
import { MemoryStore } from '../host/node/MemoryStore';
import type { Mode } from '../works/writer/Chapter';
import { choice, goTo, repeat } from '../works/writer/flow';
import { background } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { openWork, type WorkReader } from './kit/WorkReader';
import { picturesOf } from './stories/pictures';

const SCREEN = { width: 270, height: 480, drawsOnDemand: true };
/** Until the curtain has fallen and risen. */
const CHANGE = 2500;

/** A post, a talk or a page in whose course the reader gets rich, by a choice or by reading. */
function story(mode: Mode, byChoice: boolean) {
  const work = new Work('Coins', { id: '7' });
  const coins = work.number('coins');
  const [main, next] = ['Main', 'Next'].map(name => work.chapter(name, { mode }));
  const end = work.ending('Rich', { comesWhen: coins.above(3) });
  // 5 coins are enough for the ending at one stroke. Leave gives none, so with a choice the ending
  // depends on Take, the first option.
  main.tells(
    'One.',
    ...(byChoice ? [choice({ Take: [coins.add(5)], Leave: [] })] : [coins.add(5)]),
    'Two.',
    'Three.',
    goTo(next),
  );
  next.tells('Next.');
  end.tells('Rich.');
  return { work, end };
}

async function readTo(reader: WorkReader, chapterId: string): Promise<void> {
  reader.engine.CoreMgrFun.closeAutoReadTips();
  await reader.stage.wait(CHANGE);
  // Stops at the end of the work as well, so that an ending that never comes can't keep it reading
  // for ever. Where there are options, the first is taken.
  while (reader.core.chapterId !== chapterId && !reader.hasEnded) {
    await reader.next(reader.options()[0]);
    await reader.stage.wait(CHANGE);
  }
  await reader.until(() => reader.isWaiting);
}

const MODES = ['scene', 'chat', 'bust', 'pictureBook', 'phone', 'article'] as const;

it.each(MODES.flatMap(mode => [[mode, true] as const, [mode, false] as const]))(
  'comes whenever the reader closes the player once it is due: %s, by a choice: %s',
  async (mode, byChoice) => {
    const { work, end } = story(mode, byChoice);
    /** What the device had kept after each automatic save. */
    const kept: Record<string, string>[] = [];
    const store = new (class extends MemoryStore {
      override set(key: string, text: string): void {
        // Stores first, so that the copy below has this save in it, too. Each copy holds all keys
        // and stays as it is when later saves overwrite them.
        super.set(key, text);
        if (key.startsWith('auto_save'))
          kept.push(Object.fromEntries(this.keys().map(k => [k, this.get(k)!])));
      }
    })();
    const reader = await openWork(work, { ...SCREEN, store });
    await readTo(reader, end.id);
    expect([reader.core.chapterId, reader.line()]).toEqual([end.id, 'Rich.']);
    reader.close();
    // With an empty list the loop below would check nothing and still pass.
    expect(kept.length).toBeGreaterThan(3);
    for (const saved of kept) {
      // A plain store with its own copy: the class above would add to the list while the loop
      // walks through it.
      const later = await openWork(work, { ...SCREEN, store: new MemoryStore(saved) });
      await readTo(later, end.id);
      expect(later.core.chapterId).toBe(end.id);
      later.close();
    }
  },
);

it('comes as soon for who skips a loop that he has read', async () => {
  const work = new Work('Coins', { id: '7' });
  const coins = work.number('coins');
  const [main, end] = [work.chapter('Main'), work.ending('Rich', { comesWhen: coins.above(3) })];
  main.tells('One.', repeat(5, [coins.add(2), 'Two.', 'Three.']));
  end.tells('Rich.');
  const reader = await openWork(work, SCREEN);
  const found = () => [reader.core.chapterId, reader.value(coins)];
  await readTo(reader, end.id);
  // 2 coins in the first round, 4 in the second: the ending comes then, not after five rounds with
  // 10.
  expect(found()).toEqual([end.id, 4]);
  reader.engine.CoreMgrFun.rebackTitle();
  await reader.until(() => reader.line() === 'One.');
  reader.engine.NqCommon.isSkipRead = true;
  await reader.until(() => reader.line() === 'Rich.');
  // Coins kept from the first reading would make 6 in the first round, and a loop skipped as a
  // whole would make 10.
  expect(found()).toEqual([end.id, 4]);
  reader.close();
});

it('comes again for who goes back from it to the line with which it was earned', async () => {
  const work = new Work('Coins', { id: '7' });
  const coins = work.number('coins');
  const [main, end] = [work.chapter('Main'), work.ending('Rich', { comesWhen: coins.above(3) })];
  main.tells('One.', coins.add(5), background(work.background('sea.svg'), { entry: 'fade' }), 'Two.');
  end.tells('Rich.');
  const reader = await openWork(work, { ...SCREEN, files: picturesOf(work) });
  reader.core.current_cmd!.finish = true;
  await reader.until(() => reader.core.current_sq?.isBeforeMain);
  await reader.bookmark(0);
  // The bookmark is from before the 5 coins are added, so each return has to earn them, and the
  // ending, anew.
  expect(reader.value(coins)).toBe(0);
  for (let times = 0; times < 2; times++) {
    await readTo(reader, end.id);
    expect(reader.line()).toBe('Rich.');
    await reader.openBookmark(0);
  }
  reader.close();
});
