import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['{host,src,game,platform,works,tests}/**/*.test.ts'],
    exclude: ['tests/browser/**'],
    environment: 'node',
  },
});
