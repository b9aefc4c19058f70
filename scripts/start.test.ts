import { spawnSync } from 'node:child_process';
import { rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { afterAll, expect, it } from 'vitest';
import { authorsFolder, WORKS } from '../tests/kit/authorsFolder';
import { shownFile } from '../works/writer/authorsLine';
import { rightWords } from './rightWords';

const repository = fileURLToPath(new URL('..', import.meta.url));
const folder = authorsFolder();
afterAll(() => rmSync(folder, { recursive: true }));

const writer = `${WORKS}/writer`;
const BEGINNING = `import { background } from '${writer}/scenery';
import { Work } from '${writer}/Work';
export const inn = new Work('Inn');
`;

it.each([
  {
    mistake: 'what the types refuse, beside what is missing',
    story: `inn.role('Host', { stands: 'middle' });`,
    told: ['It has no chapter to begin with', 'inn.ts, line 4: Type \'"middle"\' is not assignable'],
  },
  {
    mistake: 'a word with nothing in it',
    story: 'background();',
    told: ["inn.ts, line 4: background(...) can't use what stands there: Expected 1-2 arguments"],
  },
  {
    mistake: 'a value for a text, and all else that the types refuse',
    story: `const coins = inn.number('coins');
inn.role('Host').says(coins);
inn.role('Cook', { stands: 'middle' });`,
    told: ['inn.ts, line 5: says(...) needs a text in quotes, and gets a value', 'inn.ts, line 6: Type'],
  },
  {
    mistake: 'a work without a name',
    story: 'new Work();',
    told: ['inn.ts, line 4: new Work(...) needs a text in quotes, and gets nothing'],
  },
  {
    mistake: 'a list for a file',
    story: `inn.background(['pier.svg']);`,
    told: ['inn.ts, line 4: background(...) needs a text in quotes, and gets a list'],
  },
  {
    mistake: 'what only breaks when the work is written out',
    story: `inn.chapter('Hall', { earlier: 'Hello.' });`,
    told: ["inn.ts, line 4: Type 'string' is not assignable"],
  },
  {
    mistake: 'mistakes between the lines of a chapter',
    story: `const hall = inn.chapter('Hall');
hall.tells(
  'Good evening.',
  background('pier.svg'),
  'Good night.',
  hall.tells,
);`,
    told: [
      'inn.ts, line 7: In "Hall", behind "Good evening.", background(...) gets no picture',
      'inn.ts, line 9: In "Hall", behind "Good night.", tells stands without its brackets',
    ],
  },
  {
    mistake: 'words of the other player',
    story: `import {
  leaveLoop,
  goTo as leadTo,
} from '${writer}/game/flow';
inn.chapter('Hall').tells(
  leadTo(inn.ending('Home')),
  background('pier.svg'),
);`,
    told: [
      "inn.ts, line 6: In a story goTo comes from '",
      "/writer/flow', not from '",
      // No other mistake hides behind it.
      'background(...) gets no picture',
    ],
  },
  {
    mistake: 'a name that nobody has',
    story: 'hall.tells();',
    told: ["inn.ts, line 4: Cannot find name 'hall'"],
  },
  {
    mistake: 'a bar that falls',
    story: `inn.barNumber('oil', { sections: [5, 3].map(to => ({ name: 'up to ' + to, to, colour: '#445566' })) });`,
    told: ['inn.ts, line 4: the section "up to 3" of the bar has to end above the one before it'],
  },
  {
    mistake: 'a colour that no bar has',
    story: `inn.barNumber('oil', { sections: [{ name: 'low', to: 3, colour: 'red' }] });`,
    told: ['inn.ts, line 4: "red" is no colour'],
  },
  {
    mistake: 'a colour that no text has',
    story: `import { label } from '${writer}/widgets'; inn.scene('Map').shows(label('North', { ink: '#fff' }));`,
    told: ['inn.ts, line 4: "#fff" is no colour'],
  },
  { mistake: 'what is no program', story: 'inn.chapter(;', told: ['inn.ts:4:12: ERROR'] },
  {
    mistake: 'a word that nobody knows',
    story: `import { go } from '${writer}/flow';`,
    told: ['inn.ts, line 4: Module', "no exported member 'go'"],
  },
])('the start ends with $mistake, and without a stack trace', ({ story, told }) => {
  writeFileSync(join(folder, 'inn.ts'), BEGINNING + story);
  const words = toldAtStartOf('inn.ts');
  for (const part of told) expect(words).toContain(part);
  // Each mistake is told once.
  const lines = words.match(/inn\.ts, line \d+/g) ?? [];
  expect(lines).toEqual([...new Set(lines)]);
});

it.each([
  ['in.ts', 'There is no '],
  ['package.txt', 'This is no story.'],
  ['', 'This is no story.'],
])('the same for a path that leads to no story: "%s"', (path, told) => {
  writeFileSync(join(folder, 'package.txt'), 'Two hundred steps lead up to it.');
  expect(toldAtStartOf(path)).toContain(told);
});

it('words of the other player that do no harm are left alone', () => {
  const names = `import { says } from '${writer}/game/lines';
export const HOST = 'Host';
export const greets = () => says(HOST, 'Good evening.');`;
  writeFileSync(join(folder, 'names.ts'), names);
  const story = `import { pause } from '${writer}/game/flow';
import { HOST } from './names';
inn.chapter('Hall').tells(
  inn.role(HOST).says('The gulls pause.'), background(),
);`;
  writeFileSync(join(folder, 'inn.ts'), BEGINNING + story);
  expect(toldAtStartOf('inn.ts')).toMatch(/^\S+inn\.ts, line 7: background\(\.\.\.\) can't use .+\n$/);
});

it('works in one file have words of their own, too', () => {
  const file = join(folder, 'stall.ts');
  writeFileSync(
    file,
    `import { goTo, choice, waitFor } from '${writer}/flow';
import { Game } from '${writer}/game/Game';
const stall = new Game('Stall').story('Evening');
stall.tells(choice({ Open: [] }), waitFor({ type: 'tap' }));`,
  );
  expect(rightWords(file, `- ${shownFile(file)}, line 4: ...`)).toEqual([
    expect.stringMatching(/stall\.ts, line 1: .* choice is called choose, and comes from '.*\/game\/flow'/),
    expect.stringMatching(/stall\.ts, line 1: .* there is nothing like waitFor/),
  ]);
});

function toldAtStartOf(path: string): string {
  const start = ['--import', 'tsx', 'scripts/start.ts', join(folder, path)];
  const { status, stderr } = spawnSync(process.execPath, start, {
    cwd: repository,
    encoding: 'utf8',
    timeout: 60_000,
  });
  expect(status).toBe(1);
  expect(stderr).not.toMatch(/^\s+at /m);
  return stderr;
}
