/*
 * Plays whole chapters on a stage and compares the texts that a reader sees with what an author
 * wrote. The first test makes one spoken line of each row in a table and taps through them in a
 * single reading, so the rows stand in story order. The second puts numbered texts into many
 * places of a work and crosses each off once the stage has shown it, ending with the opened menu.
 * Each test opens its own reader and closes it at the end.
 */
import { expect, it } from 'vitest';
import { choice, offerChapters } from '../works/writer/flow';
import { preset, title } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { withHiddenLines } from './kit/hiddenLines';
import { openWork } from './kit/WorkReader';

/**
 * These come before LINES because its templates take in the number and the name while the table is
 * being built.
 */
const work = new Work('Codes');
const letters = work.number('letters');
const name = work.text();
work.term('霜之王冠', '雪夜里丢的。');

const HIDDEN = '这一句没有人看见';

/** For each code of story texts a line that uses it, and what a reader sees of it before each tap. */
const LINES: [line: string, ...seen: string[]][] = [
  ['雪是#c[200,60,60]红色#c[]的。', '雪是红色的。'],
  ['#s[xxl]大#s[]和#s[xxs]小#s[]。', '大和小。'],
  ['#p[c]在中间。', '在中间。'],
  ['#u[on]一条线#u[off]在下面。', '一条线在下面。'],
  ['#b[on]粗#b[off]和细。', '粗和细。'],
  ['#i[on]斜#i[off]也是直的。', '斜也是直的。'],
  ['先说一半，#=再说一半。', '先说一半，', '先说一半，再说一半。'],
  ['等#w[0.5]一等。', '等一等。'],
  [`你有${letters}封信。`, '你有3封信。'],
  [`她叫${name}。`, '她叫小满。'],
  ['#t[{"text":"霜之王冠","index":0}]不见了。', '霜之王冠不见了。'],
  // It goes on by itself, and the next one is never shown.
  ['这一句自己走。#>'],
  [`#h${HIDDEN}。#>`],
  ['最后一句。', '最后一句。'],
];

it('every code of story texts does its work in a chapter', async () => {
  const fox = work.role('狐狸', { stands: 'left' });
  const says = LINES.map(([line]) => fox.says(line));
  // Both values are set ahead of the lines, so the rows with placeholders show 3 and 小满.
  work.chapter('One').tells(letters.set(3), name.set('小满'), ...says);
  const reader = await openWork(work, { files: withHiddenLines(work), realTextWidths: true });
  // A row without moments gets no look and no tap: the wait for the row after it bridges the time.
  // The row with `#=` has two moments, so it is tapped twice.
  for (const [at, [, ...moments]] of LINES.entries()) {
    for (const seen of moments) {
      await reader.until(() => {
        // Asked at every look instead of once at the end, as the hidden text might flash up only
        // briefly.
        expect(reader.stage.sees(HIDDEN)).toBe(false);
        return reader.stage.sees(seen);
      });
      // A tap just after the last character would only end the writing.
      await reader.stage.wait(300);
      expect(reader.stage.texts().join()).not.toContain('#');
      reader.picture(`codes/${at}.png`);
      await reader.stage.tap(windowInfo.width / 2, windowInfo.height / 3);
    }
  }
  reader.close();
});

it('what an author writes is read: a hashtag hides no text, and a backslash breaks none', async () => {
  let count = 0;
  // Each call gives a text of its own. The first is `#h1`, a real backslash, the letter n and 1;
  // the count goes up before it is used, so both numbers agree.
  const written = () => `#h${++count}\\n${count}`;
  const work = new Work(written());
  const [memo, rope, buoy] = [
    work.text(),
    work.systemList(written()).part(0),
    work.term(written(), 'It floats.'),
  ];
  const ann = work.role(written());
  ann.hasStory(written(), 'She sails.');
  const shore = work.chapter('One');
  const home = work.chapter(written());
  shore.tells(
    ann.says(written()),
    ann.card(),
    memo.set(written()),
    `${memo} ${rope} ${buoy}`,
    choice({ [written()]: [] }),
    title(written(), written()),
    preset(5, {
      type: 2,
      top_text: written(),
      top_text_size: 50,
      bottom_text: written(),
      bottom_text_size: 40,
    }),
    'Now where?',
    offerChapters([home]),
  );
  home.tells('The end.');
  // Built after the last call of `written`, when the count is final.
  const unread = new Set(Array.from({ length: count }, (_, at) => `#h${at + 1}\\n${at + 1}`));
  const reader = await openWork(work, { drawsOnDemand: true });
  const readAll = () => {
    // Joined without a gap, so a text that is drawn in several pieces still matches. The invisible
    // joiner U+034F would break the match, hence it goes first.
    const seen = reader.stage.texts().join('').replaceAll('\u034f', '');
    for (const text of unread) if (seen.includes(text)) unread.delete(text);
  };
  while (!reader.hasEnded) {
    // Six looks, 300 ms apart, catch texts that come or go within one step.
    for (let looks = 0; looks < 6; looks++) {
      await reader.stage.wait(300);
      readAll();
    }
    const [option] = reader.options();
    // `choose` would tap the performances away.
    if (option) await reader.stage.tapText(option);
    else await reader.stage.tap(windowInfo.width / 2, windowInfo.height / 3);
  }
  // The menu has the name of the work.
  await reader.stage.tap(1000, 1850);
  await reader.until(() => reader.stage.sees('存档'));
  readAll();
  // Compared as a list, so that a failure names the texts nobody saw.
  expect([...unread]).toEqual([]);
  reader.close();
});
