import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['{codec,host,src,game,platform,works,web,scripts,tests}/**/*.test.ts'],
    exclude: ['tests/browser/**'],
    environment: 'node',
    setupFiles: 'tests/kit/setUp.ts',
    // Tests that read whole works take their time on a busy machine.
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
});
