import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { prepareTests } from './prepareTests';
import { runTool } from './runTool';

interface Report {
  numPassedTests: number;
  numFailedTests: number;
}

function step(title: string, ...command: Parameters<typeof runTool>): boolean {
  console.log(`\n${title}`);
  return runTool(...command);
}

/** Runs one test project and answers its counts; a run that ends without a report counts as a failure. */
function runTests(title: string, config: string, folder: string): { passed: number; failed: number } {
  const report = join(folder, `${title}.json`);
  const reports = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  const ended = step(title, 'vitest', 'run', '--config', config, ...reports);
  try {
    const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(report, 'utf8')) as Report;
    return { passed: numPassedTests, failed: ended ? numFailedTests : Math.max(numFailedTests, 1) };
  } catch {
    return { passed: 0, failed: 1 };
  }
}

const missing = prepareTests();
for (const line of missing) console.error(line);

const folder = mkdtempSync(join(tmpdir(), 'player-tests-'));
const checks = [step('Format, lint and import cycles', 'biome', 'ci', '.'), step('Types', 'tsc', '-p', '.')];
const runs = [
  runTests('Tests', 'vitest.config.ts', folder),
  runTests('Browser tests', 'vitest.browser.config.ts', folder),
];
rmSync(folder, { recursive: true, force: true });

const passed = runs.reduce((sum, run) => sum + run.passed, 0) + checks.filter(Boolean).length;
const unmet = missing.length + checks.filter(done => !done).length;
const failed = runs.reduce((sum, run) => sum + run.failed, 0) + unmet;
console.log(`\n${passed} passed, ${failed} failed`);
process.exit(failed === 0 ? 0 : 1);
