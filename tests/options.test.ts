/*
 * Compares the pixels of the stage before and after a bookmark is opened, to see that options and
 * the texts around them come to rest in the same places. The first test does so at each choice of
 * a work in three modes, with a reader opened anew; the second does it in a chat within one
 * reader.
 */
import { expect, it } from 'vitest';
import type { Mode } from '../works/writer/Chapter';
import { choice, waitFor } from '../works/writer/flow';
import { illustration } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { openWork } from './kit/WorkReader';
import { picturesOf } from './stories/pictures';

/** Until boxes and options have come to rest, in milliseconds. */
const REST = 2000;
/**
 * As many as `question` asks: after Fox, after Ann and after the illustration.
 */
const CHOICES = 3;

function question(mode: Mode): Work {
  const work = new Work('Question');
  const fox = work.role('Fox', { stands: 'left', picture: work.figure('fox.svg') });
  const ann = work.role('Ann', { stands: 'main', picture: work.figure('ann.svg') });
  const map = work.illustration('map.svg');
  const options = () => choice({ A: [], B: [], C: [], D: [] });
  const main = work.chapter('Main', { mode });
  // Ann's line is 81 characters long, so her box is much fuller than Fox's.
  main.tells(fox.says('Which way?'), options(), ann.says('No idea. '.repeat(9)), options());
  main.tells(illustration(map, 'A map.'), options());
  return work;
}

it.each<Mode>(['scene', 'bust', 'phone'])(
  '%s: options leave room for a text that comes after them',
  async mode => {
    const work = question(mode);
    const files = picturesOf(work);
    const screen = async () => {
      await reader.stage.wait(REST);
      return reader.stage.pixels().toString('base64');
    };
    // Collects the places that differ instead of stopping at the first, so a failure such as [0,
    // 2] names them all.
    const covered: number[] = [];

    let reader = await openWork(work, {
      width: 270,
      height: 480,
      drawsOnDemand: true,
      pictureDelay: 300,
      files,
    });
    for (let at = 0; at < CHOICES; at++) {
      while (reader.options().length === 0) await reader.tap();
      const before = await screen();
      await reader.bookmark(0);
      reader = await reader.reopen();
      // A tip that shows after reopening would itself change the pixels.
      reader.engine.CoreMgrFun.closeAutoReadTips();
      await reader.openBookmark(0);
      if ((await screen()) !== before) covered.push(at);
      await reader.choose('A');
    }
    reader.close();

    expect(covered).toEqual([]);
  },
);

it('a chat comes down again behind its options where no message follows', async () => {
  const work = new Work('Chat');
  const fox = work.role('Fox', { stands: 'left' });
  const lines = Array.from({ length: 12 }, (_, at) => fox.says(`${at}.`));
  // Waits for a gesture, so that no message comes after the options to move the chat.
  const gesture = waitFor({ type: 'tap', leadsTo: [] }, { type: 'hold', leadsTo: [] });
  work.chapter('Main', { mode: 'chat' }).tells(...lines, choice({ A: [], B: [] }), gesture);
  const reader = await openWork(work, { width: 270, height: 480, drawsOnDemand: true });
  while (reader.options().length === 0) await reader.tap();
  await reader.choose('A');
  const screen = async () => {
    await reader.stage.wait(REST);
    return reader.stage.pixels().toString('base64');
  };
  const before = await screen();
  await reader.bookmark(0);
  await reader.openBookmark(0);
  const isSame = (await screen()) === before;
  // Before the check, so that a failure leaves no reader open.
  reader.close();
  expect(isSame).toBe(true);
});
