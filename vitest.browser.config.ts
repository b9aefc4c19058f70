import { defineConfig } from 'vitest/config';

/** Tests that drive a real browser; `scripts/test.ts` makes sure that there is one. */
export default defineConfig({
  test: {
    include: ['tests/browser/**/*.test.ts'],
    environment: 'node',
    globalSetup: 'tests/browser/buildOnce.ts',
    testTimeout: 60_000,
    hookTimeout: 60_000,
    fileParallelism: false,
  },
});
