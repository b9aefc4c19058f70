import { spawnSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { afterAll, expect, it } from 'vitest';

const repository = fileURLToPath(new URL('..', import.meta.url));
const folder = mkdtempSync(join(tmpdir(), 'author-'));
writeFileSync(join(folder, 'package.json'), '{ "type": "module" }');
afterAll(() => rmSync(folder, { recursive: true }));

const writer = join(repository, 'works/writer');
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
    told: ["inn.ts, line 4: background(...) can't use"],
  },
  {
    mistake: 'a name that nobody has',
    story: 'hall.tells();',
    told: ['inn.ts, line 4: hall is not defined'],
  },
  {
    mistake: 'a bar that falls',
    story: `inn.barNumber('oil', { sections: [5, 3].map(to => ({ name: 'up to ' + to, to, colour: '#445566' })) });`,
    told: ['inn.ts, line 4: the section "up to 3" of the bar has to end above the one before it'],
  },
  {
    mistake: 'a colour that no bar has',
    story: `inn.barNumber('oil', { sections: [{ name: 'low', to: 3, colour: 'red' }] });`,
    told: ['inn.ts, line 4: "red" is no colour of a bar'],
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
});

it.each([
  ['in.ts', 'There is no '],
  ['package.txt', 'This is no story.'],
  ['', 'This is no story.'],
])('the same for a path that leads to no story: "%s"', (path, told) => {
  writeFileSync(join(folder, 'package.txt'), 'Two hundred steps lead up to it.');
  expect(toldAtStartOf(path)).toContain(told);
});

function toldAtStartOf(path: string): string {
  const start = ['--import', 'tsx', 'scripts/start.ts', join(folder, path)];
  const { status, stderr } = spawnSync(process.execPath, start, { cwd: repository, encoding: 'utf8' });
  expect(status).toBe(1);
  expect(stderr).not.toMatch(/^\s+at /m);
  return stderr;
}
