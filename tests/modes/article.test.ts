import { describe, expect, it } from 'vitest';
import type { ArticleView } from '../../src/engine/corePack/core/ArticleCore/ArticleView';
import { choice, goTo, onlyIf, repeat } from '../../works/writer/flow';
import { music } from '../../works/writer/scenery';
import { Work } from '../../works/writer/Work';
import { openWork, type WorkReader } from '../kit/WorkReader';

const viewOf = (reader: WorkReader) => reader.core.cmdMgr.viewMgr as ArticleView;

/** What stands on the page, also below the edge. */
const nodesOn = (reader: WorkReader) => viewOf(reader).body.items!.length;

const musicOf = (reader: WorkReader) => reader.engine.AudioMgr.getInstance().getAudioSrc(0)?.src;

describe('a post with a detour in its middle', () => {
  it.each(['article', 'scene'] as const)(
    'is there as before when the reader comes back from another chapter: %s',
    async mode => {
      const work = new Work('Post', { id: '7' });
      const coins = work.number('coins');
      const [song, hum] = [work.music('song.mp3'), work.music('hum.mp3')];
      const post = work.chapter('post', { mode: 'article', look: { title: 'Found: a fox' } });
      const comments = work.child('comments', { mode });
      const next = work.chapter('next', { mode: 'article', look: { title: 'The end' } });
      post.tells(
        music(song),
        'It wants to see its mother.',
        choice({ Help: [coins.add(1), 'I will.'], Sleep: [] }),
        goTo(comments, { keepsScreen: true }),
        coins.add(1),
        'Does anybody know the way?',
        goTo(onlyIf(coins.below(2), comments)),
        'Please share.',
        goTo(next),
      );
      comments.tells(music(hum), 'I do.');

      const reader = await openWork(work);
      await reader.choose('Help');
      const count = nodesOn(reader);
      await reader.tap();
      expect(reader.core.chapterId).toBe(comments.id);
      await reader.tap();
      expect([reader.core.chapterId, nodesOn(reader), reader.value(coins)]).toEqual([post.id, count, 2]);
      expect(musicOf(reader)).toContain(song.publishedName('song.mp3'));
      expect([viewOf(reader).body.srcollViewY, reader.options()]).toEqual([0, []]);
      await reader.bookmark(0);
      await reader.openBookmark(0);
      expect([reader.core.chapterId, nodesOn(reader), reader.value(coins)]).toEqual([post.id, count, 2]);
      await reader.tap();
      expect(reader.core.chapterId).toBe(next.id);
      reader.close();
    },
  );
});

it('a post stays where the reader has scrolled it: after answers, detours and loads', async () => {
  const work = new Work('Post', { id: '7' });
  const post = work.chapter('post', { mode: 'article' });
  const comments = work.child('comments');
  const lines = Array.from({ length: 40 }, (_, at) => `Line ${at}.`);
  post.tells(...lines, choice({ More: lines, Less: [] }), goTo(comments), ...lines);
  comments.tells('Oh!');
  const reader = await openWork(work);
  /** Where it stands before and after something. */
  const after = async (act: () => Promise<void>) => {
    await reader.stage.wait(1000);
    const { srcollViewY } = viewOf(reader).body;
    await act();
    await reader.stage.wait(1000);
    return [viewOf(reader).body.srcollViewY, srcollViewY];
  };
  const load = async () => {
    await reader.bookmark(0);
    await reader.openBookmark(0);
  };
  for (const place of [-1, -0.5, 0]) {
    viewOf(reader).body.srcollViewY = place;
    expect(await after(load)).toEqual([place, place]);
  }
  viewOf(reader).body.srcollViewY = -1;
  expect(await after(() => reader.choose('Less'))).toEqual([-1, -1]);
  const detour = async () => {
    await reader.tap();
    await reader.tap();
  };
  expect(await after(detour)).toEqual([-1, -1]);
  expect(await after(load)).toEqual([-1, -1]);
  reader.close();
});

it('an old save tells the page anew, and counts only what came after it', async () => {
  const work = new Work('Post', { id: '7' });
  const coins = work.number('coins');
  const post = work.chapter('post', { mode: 'article' });
  post.tells(coins.add(1), 'One.', choice({ On: [coins.add(1), 'Two.'], Off: [] }), coins.add(1), 'Three.');
  const reader = await openWork(work);
  const { SaveLoad, CoreMgrFun } = reader.engine;
  const { version: _version, ...record } = SaveLoad.instance.getCurrentData(reader.core);
  let isBack = false;
  SaveLoad.instance.restoreToData(record, CoreMgrFun.getGameView()).then(core => {
    CoreMgrFun.setCurrentCore(core);
    isBack = true;
  });
  await reader.until(() => isBack && reader.isWaiting);
  expect([reader.options(), reader.value(coins)]).toEqual([['On', 'Off'], 1]);
  await reader.choose('On');
  expect([nodesOn(reader), reader.value(coins)]).toEqual([4, 3]);
  reader.close();
});

it('leads on from each of its places as the story was there, after a load and a detour too', async () => {
  const work = new Work('Post', { id: '7' });
  const coins = work.number('coins');
  const post = work.chapter('post', { mode: 'article' });
  const [early, detour] = ['early', 'detour'].map(name => work.child(name, { mode: 'scene' }));
  const next = work.chapter('next', { mode: 'article' });
  post.tells(
    'One.',
    goTo(onlyIf(coins.above(0), early)),
    coins.add(1),
    'Two.',
    goTo(detour),
    'Three.',
    goTo(next),
  );
  early.tells('Too early.');
  detour.tells(music(work.music('hum.mp3')), 'Around.');

  const reader = await openWork(work);
  const chapterAfterLoad = async () => {
    await reader.bookmark(0);
    await reader.openBookmark(0);
    await reader.tap();
    return reader.core.chapterId;
  };
  expect(await chapterAfterLoad()).toBe(detour.id);
  await reader.tap();
  expect([reader.core.chapterId, musicOf(reader)]).toEqual([post.id, undefined]);
  expect(await chapterAfterLoad()).toBe(next.id);
  reader.close();
});

it('a detour in each round of a loop at the end of a post is made as often, also where nothing follows', async () => {
  const work = new Work('Post', { id: '7' });
  const post = work.chapter('post', { mode: 'article' });
  const comments = work.child('comments');
  post.tells(repeat(3, ['Anybody?', goTo(comments)]));
  comments.tells('I am.');
  const reader = await openWork(work);
  const read: string[] = [];
  while (!reader.hasEnded) {
    read.push(reader.isOnPage ? 'post' : reader.line());
    await reader.tap();
  }
  reader.close();
  expect(read).toEqual(['post', 'I am.', 'post', 'I am.', 'post', 'I am.']);
});

it('the answer at the end of a post stays in the backlog over a load', async () => {
  const work = new Work('Post', { id: '7' });
  work.chapter('post', { mode: 'article' }).tells('Anybody?', choice({ Me: [], Nobody: [] }));
  const reader = await openWork(work);
  await reader.choose('Me');
  await reader.bookmark(0);
  await reader.openBookmark(0);
  const backlog = reader.engine.ReplayViewData.instance.replayList.map(({ text }) => text);
  reader.close();
  expect(backlog).toEqual(['Anybody?', 'Me']);
});

it("a role's story told as a post leads back to where it was opened, after its detours", async () => {
  const work = new Work('Post', { id: '7' });
  const [main, post] = [work.chapter('main'), work.chapter('post', { mode: 'article' })];
  const comments = work.child('comments');
  main.tells('Who is that?', 'On we go.');
  post.tells('One.', goTo(comments), 'Two.', choice({ More: [], Less: [] }), goTo(comments), 'Three.');
  comments.tells('Oh!');
  const reader = await openWork(work);
  const { RoleStoreRestoreData, CoreObserver } = reader.engine;
  RoleStoreRestoreData.instance.start();
  RoleStoreRestoreData.instance.addMainStory('2');
  CoreObserver.instance.dispachChangerChange(post.id);
  await reader.until(() => reader.options().length > 0);
  await reader.choose('Less');
  const read: string[] = [];
  while (reader.core.chapterId !== main.id) {
    read.push(reader.isOnPage ? 'post' : reader.line());
    await reader.tap();
  }
  expect([read, reader.line()]).toEqual([['post', 'Oh!', 'post', 'Oh!', 'post'], 'Who is that?']);
  reader.close();
});
