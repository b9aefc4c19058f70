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
  { mistake: 'what is no program', story: 'inn.chapter(;', told: ['inn.ts:4:12: ERROR'] },
  {
    mistake: 'a word that nobody knows',
    story: `import { go } from '${writer}/flow';`,
    told: ['inn.ts, line 4: Module', "no exported member 'go'"],
  },
])('the start ends with $mistake, and without a stack trace', ({ story, told }) => {
  const file = join(folder, 'inn.ts');
  writeFileSync(file, BEGINNING + story);
  const start = ['--import', 'tsx', 'scripts/start.ts', file];
  const { status, stderr } = spawnSync(process.execPath, start, { cwd: repository, encoding: 'utf8' });
  expect(status).toBe(1);
  for (const words of told) expect(stderr).toContain(words);
  expect(stderr).not.toMatch(/^\s+at /m);
});
