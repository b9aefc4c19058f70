import { expect, it } from 'vitest';
import { Work } from '../works/writer/Work';
import { openWork } from './kit/WorkReader';

const work = new Work('Codes');
const letters = work.number('letters');
const name = work.text();
work.term('霜之王冠', '雪夜里丢的。');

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
  ['#h这一句没有人看见。#>'],
  ['最后一句。', '最后一句。'],
];

it('every code of story texts does its work in a chapter', async () => {
  const fox = work.role('狐狸', { stands: 'left' });
  const says = LINES.map(([line]) => fox.says(line));
  work.chapter('One').tells(letters.set(3), name.set('小满'), ...says);
  const reader = await openWork(work, { realTextWidths: true });
  for (const [at, [, ...moments]] of LINES.entries()) {
    for (const seen of moments) {
      await reader.until(() => reader.stage.sees(seen));
      // A tap just after the last character would only end the writing.
      await reader.stage.wait(300);
      expect(reader.stage.texts().join()).not.toContain('#');
      reader.picture(`codes/${at}.png`);
      await reader.stage.tap(windowInfo.width / 2, windowInfo.height / 3);
    }
  }
  reader.close();
});
