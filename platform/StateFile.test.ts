import { execFile } from 'node:child_process';
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { StateFile } from './StateFile';

let folder: string;
let path: string;
const complaint = vi.spyOn(console, 'error');

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'state-'));
  path = join(folder, 'state.json');
  complaint.mockReset().mockImplementation(() => {});
});
afterEach(() => rmSync(folder, { recursive: true }));

const save = (file: StateFile, name: string, text: string) =>
  file.step(() => {
    file.state.saves[name] = text;
    file.save();
  });
const savesIn = (file: StateFile) => file.step(() => ({ ...file.state.saves }));

it('two platforms know what the other was told, also after a restart', () => {
  const [first, second] = [new StateFile(path), new StateFile(path)];
  expect([savesIn(first), savesIn(second)]).toEqual([{}, {}]);
  save(second, 'sea', 'a');
  save(first, 'snow', 'b');
  save(second, 'sea', 'c');
  for (const file of [first, second, new StateFile(path)]) {
    expect(savesIn(file)).toEqual({ sea: 'c', snow: 'b' });
  }
});

it('nothing is lost when several processes save at once', async () => {
  const script = `
    import { StateFile } from '${new URL('./StateFile.ts', import.meta.url)}';
    const file = new StateFile(${JSON.stringify(path)});
    for (let i = 0; i < 200; i++) file.step(() => {
      file.state.playTimes.all = (file.state.playTimes.all ?? 0) + 1;
      file.save();
    });`;
  const run = () =>
    promisify(execFile)(process.execPath, ['--import', 'tsx', '--input-type=module', '-e', script]);
  await Promise.all([run(), run(), run()]);
  expect(JSON.parse(readFileSync(path, 'utf8')).playTimes).toEqual({ all: 600 });
  expect(readdirSync(folder)).toEqual(['state.json']);
});

it('takes over from platforms that ended in the middle of a step, and waits for all of them at once', () => {
  const locks = ['.lock', '.lock.old', '.lock.old.old', '.lock.old.old.old'];
  for (const name of locks) writeFileSync(path + name, '');
  writeFileSync(`${path}.new`, '{"saves":');
  const file = new StateFile(path);
  const start = performance.now();
  save(file, 'sea', 'a');
  expect(performance.now() - start).toBeLessThan(3500);
  expect(savesIn(file)).toEqual({ sea: 'a' });
  expect(readdirSync(folder).filter(name => name.includes('lock'))).toEqual([]);
});

it('where nothing can be written, only what saves fails', () => {
  // No name has room for more than 255 letters, so there is none left for a lock.
  const full = join(folder, 'x'.repeat(252));
  writeFileSync(full, '{"saves":{"sea":"a"}}');
  const file = new StateFile(full);
  expect(savesIn(file)).toEqual({ sea: 'a' });
  expect(() => save(file, 'sea', 'b')).toThrow(/ENAMETOOLONG|ENOENT/);
  expect(savesIn(file)).toEqual({ sea: 'a' });
  writeFileSync(full, '{"saves":{"sea":"a"},"terms":null}');
  expect(savesIn(file)).toEqual({ sea: 'a' });
  expect(readdirSync(folder)).toHaveLength(1);
});

it('refuses what could not be read again, and keeps what others have', () => {
  const file = new StateFile(path);
  const nested = (levels: number) => JSON.parse(`${'{"story":'.repeat(levels)}0${'}'.repeat(levels)}`);
  const saveNested = (levels: number) =>
    file.step(() => {
      file.state.gameSaves['7/inn'] = nested(levels);
      file.save();
    });
  save(file, 'sea', 'a');
  // Hundreds of stories that have called each other. A thousand are too many for Windows.
  saveNested(500);
  for (const levels of [3000, 100_000]) expect(() => saveNested(levels)).toThrow('nested too deeply');
  save(file, 'snow', 'b');
  const next = new StateFile(path);
  expect(savesIn(next)).toEqual({ sea: 'a', snow: 'b' });
  expect(next.step(() => JSON.stringify(next.state.gameSaves['7/inn']))).toBe(JSON.stringify(nested(500)));
  expect(complaint).not.toHaveBeenCalled();
});

it('what a step changed before it failed counts for nothing', () => {
  const file = new StateFile(path);
  save(file, 'sea', 'a');
  const failing = () =>
    file.step(() => {
      file.state.saves = {};
      throw new Error('no such goods');
    });
  expect(failing).toThrow('no such goods');
  expect(savesIn(file)).toEqual({ sea: 'a' });
});

it('keeps each file that it can’t read, and goes on with what it can', () => {
  const broken = ['{"saves":', '{"saves":null,"terms":{"7/1":["3"]}}', 'null', '{"purses":[]}'];
  const file = new StateFile(path);
  const terms = broken.map(text => {
    writeFileSync(path, text);
    save(file, 'sea', 'a');
    expect(savesIn(new StateFile(path))).toEqual({ sea: 'a' });
    return file.state.terms;
  });
  expect(terms).toEqual([{}, { '7/1': ['3'] }, {}, {}]);
  const kept = ['', 2, 3, 4].map(count => readFileSync(`${path}.broken${count}`, 'utf8'));
  expect(kept).toEqual(broken);
  expect(complaint).toHaveBeenCalledTimes(broken.length);
  expect(existsSync(`${path}.broken5`)).toBe(false);
});
