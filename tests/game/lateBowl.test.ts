import { afterEach, expect, it } from 'vitest';
import { base64Encode } from '../../codec/base64';
import { OByteReader } from '../../game/data/OByteReader';
import { lateBowl } from '../../works/lateBowl';
import { lettersOf } from '../../works/writer/game/font';
import { type GameReader, openGame } from '../kit/game/GameReader';

let reader: GameReader;

afterEach(() => reader?.close());

const button = (name: string) => `Graphics/Button/${name}.webp`;
const plain = (name: string) => `Graphics/Button/plain-${name}.svg`;
const card = (number: number) => `Graphics/Other/card-${number}.webp`;

/** Reads on until something is there: a text, or a picture by its path. Answers all lines that were told meanwhile. */
async function readTo(wanted: string): Promise<string[]> {
  const told = new Set<string>();
  const isThere = () => (wanted.startsWith('Graphics/') ? reader.seesPicture(wanted) : reader.sees(wanted));
  for (let taps = 0; !isThere(); taps++) {
    if (taps > 2000) throw new Error(`"${wanted}" never comes; last was "${[...told].at(-1)}"`);
    const line = reader.line();
    if (line) told.add(line);
    await reader.tap();
    await reader.stage.wait(150);
  }
  return [...told];
}

/** Takes one after the other, as soon as it's there. */
async function take(...choices: string[]): Promise<void> {
  for (const choice of choices) {
    await readTo(choice);
    // Screens come and go slowly: what's half there can't be tapped.
    await reader.stage.wait(500);
    await (choice.startsWith('Graphics/') ? reader.tapPicture(choice) : reader.tapText(choice));
    await reader.stage.wait(100);
  }
}

it('brings a font with all letters of its story', () => {
  const [, table] = Object.entries(lateBowl.files).find(([path]) => path.endsWith('.xfi'))!;
  const reader = new OByteReader(table as Uint8Array);
  // Rows and columns of its pages, and the size of a cell
  for (let at = 0; at < 4; at++) reader.readInt32();
  const drawn = reader.readList(letter => {
    for (let at = 0; at < 3; at++) letter.readInt32();
    return letter.readUString();
  });
  expect([...lettersOf(lateBowl)].filter(letter => letter >= ' ' && !drawn.includes(letter))).toEqual([]);
});

const serve = button('serve');
const onTheBoard = (name: string) => button(`dish-${name}`);

it.each([
  [
    'somebody eats the bowl, for those who have learnt what to say',
    [
      serve,
      '“再来一碗？”',
      serve,
      '“琴没淋湿吧？”',
      serve,
      '“请您吃。”',
      serve,
      button('to-girl'),
      '“这碗是给别人留的……”',
    ],
    1,
    '那个人，口味跟你一样。',
  ],
  [
    'nobody comes, and the soup is paid for',
    [serve, '“灯泡，老K那儿有。”', serve, '（给她加汤）', serve, '“八块。”', serve, button('to-nobody')],
    2,
    '底下压着张纸条：“汤钱。”',
  ],
  [
    "those who are given too much don't come back",
    [
      onTheBoard('egg'),
      serve,
      '“灯泡，老K那儿有。”',
      onTheBoard('egg'),
      serve,
      '“琴没淋湿吧？”',
      serve,
      '“请您吃。”',
      serve,
      button('to-girl'),
      '“送你的。”',
    ],
    2,
    '底下压着张纸条：“加的钱付过了。这是汤钱。”',
  ],
  [
    'Ahe eats it herself',
    [
      serve,
      '“灯泡，老K那儿有。”',
      serve,
      '“会拉《送别》吗？”',
      serve,
      '“这碗下坏了，没人要。”',
      serve,
      button('to-me'),
    ],
    3,
    '四条腿底下，钉着四块木头。钉子都锈了。',
  ],
])('ends when %s', { timeout: 60_000 }, async (_how, choices, ending, line) => {
  reader = await openGame(lateBowl, { drawsOnDemand: true });
  await take(button('new'), ...choices);
  expect(await readTo(card(ending))).toContain(line);
});

it('has another evening, and a story in the notebook, for those who come back', {
  timeout: 60_000,
}, async () => {
  const token = base64Encode('7:reader');
  const user = () => ({ uid: 7, isLogin: true, token, platform: 'h5', haveFlower: 20 });
  reader = await openGame(lateBowl, { drawsOnDemand: true, device: { user } });
  await take(
    button('new'),
    serve,
    '“再来一碗？”',
    serve,
    '（给她加汤）',
    serve,
    '“八块。”',
    serve,
    button('to-me'),
  );
  await take('回到街口', button('new'), '雨停的那晚', '“给您下一碗？”', '“这碗是给别人留的……”');
  expect(await readTo(card(4))).toContain('句号。');
  await take('翻翻阿婆的本子');
  await reader.until(() => reader.sees('番外：垫凳子'));
  await take(plain('buy'), plain('confirm'), '确定', plain('close'), '读《垫凳子》');
  await readTo('十五年前。');
  expect(reader.seesPicture(card(4))).toBe(false);
  expect(await readTo(card(5))).toContain('今天才矮的。');
});

it('a half-made bowl waits while its cook looks into the menu, and stands in saves', async () => {
  reader = await openGame(lateBowl, { drawsOnDemand: true });
  const egg = 'Graphics/Other/on-egg.webp';
  await take(button('new'), onTheBoard('egg'), button('menu'), button('save'));
  await reader.until(() => reader.seesPicture(button('slot')));
  // The player explains the page first, in two steps.
  for (let step = 0; step < 2; step++) {
    await reader.stage.wait(500);
    await reader.tap();
  }
  const tapFirstSlot = async () => {
    await reader.stage.wait(500);
    await reader.stage.tap(320, 190);
  };
  await tapFirstSlot();
  await take(button('close'), button('back'), onTheBoard('egg-used'));
  expect(reader.seesPicture(egg)).toBe(false);
  await take(button('menu'), button('read'));
  await tapFirstSlot();
  await reader.until(() => reader.seesPicture(egg));
  await take(serve);
  await readTo('“再来一碗？”');
  expect(reader.seesPicture('Graphics/Other/bowl-empty-egg.webp')).toBe(true);
});
