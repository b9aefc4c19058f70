import { spawnSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';

const TOOLS = {
  biome: '@biomejs/biome/bin/biome',
  'playwright-core': 'playwright-core/cli.js',
  tsc: 'typescript/bin/tsc',
  vitest: 'vitest/vitest.mjs',
};

/** Runs a tool of this repository, and answers whether all went well. No shell lies between: Windows has another one. */
export function runTool(tool: keyof typeof TOOLS, ...args: string[]): boolean {
  const script = fileURLToPath(new URL(`../node_modules/${TOOLS[tool]}`, import.meta.url));
  return spawnSync(process.execPath, [script, ...args], { stdio: 'inherit' }).status === 0;
}
