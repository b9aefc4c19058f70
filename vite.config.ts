import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vite';

const folder = (name: string) => fileURLToPath(new URL(name, import.meta.url));

/** What PixiJS adds to itself in a page: events, accessibility, sprite sheets. The host starts it without them. */
const UNUSED = /pixi\.js\/lib\/environment-\w+\/\w+All\.mjs$/;

/** How one page is built; scripts/build.ts names the page. */
export default defineConfig({
  root: folder('web'),
  // Pages find their files wherever the player is put.
  base: './',
  plugins: [{ name: 'leave-out-unused', load: id => (UNUSED.test(id) ? '' : undefined) }],
  build: {
    outDir: folder('dist'),
    // iPhones before iOS 16.4 can't read the static blocks of ES2022.
    target: ['es2022', 'safari15'],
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
