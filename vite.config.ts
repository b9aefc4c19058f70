import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vite';

const folder = (name: string) => fileURLToPath(new URL(name, import.meta.url));

/** How one page is built; scripts/build.ts names the page. */
export default defineConfig({
  root: folder('web'),
  // Pages find their files wherever the player is put.
  base: './',
  build: {
    outDir: folder('dist'),
    target: 'es2022',
    chunkSizeWarningLimit: 4096,
    rolldownOptions: {
      output: {
        // The engine is brought up between a host's call and its next turn: nothing may still have to load then.
        codeSplitting: false,
        // Object pools and scripts find classes by name.
        keepNames: true,
      },
    },
  },
});
