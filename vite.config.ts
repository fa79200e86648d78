import { availableParallelism } from 'node:os';
import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';
import { dosEmulator } from './tools/vite-emulator.ts';
import { pageScripts } from './tools/vite-page-scripts.ts';
import { pictures } from './tools/vite-pictures.ts';

/** The game, and the page in the classic cabinet's frame. */
const PAGES = ['app/index.html', 'app/classic.html'].map((page) =>
  fileURLToPath(new URL(page, import.meta.url)),
);

export default defineConfig({
  root: 'app',
  // What isn't there is answered with 404, not with the page.
  appType: 'mpa',
  // The page also runs from the desktop game's own scheme, so its addresses are relative.
  base: './',
  publicDir: false,
  envPrefix: 'QUORRAVEL_',
  plugins: [pageScripts(), pictures(), dosEmulator()],
  server: {
    host: '127.0.0.1',
    strictPort: true,
    fs: { allow: ['..'] },
    watch: { ignored: ['**/app/assets/**'] },
  },
  build: {
    outDir: '../dist',
    emptyOutDir: true,
    assetsDir: 'build',
    target: 'es2022',
    // In kB, for the game that loads behind the title. What loads before it has its budget in e2e/boot.test.ts.
    chunkSizeWarningLimit: 2000,
    rolldownOptions: { input: PAGES },
  },
  test: {
    root: '.',
    include: [
      'app/**/*.test.ts',
      'art/**/*.test.ts',
      'dos/**/*.test.ts',
      'server/**/*.test.ts',
      'tools/**/*.test.ts',
    ],
    // The service's benches are scripts.
    benchmark: { include: ['app/**/*.bench.ts'] },
    environment: 'node',
    // A small machine gets more time instead of fewer workers.
    maxWorkers: Math.max(4, Math.min(8, availableParallelism())),
    testTimeout: 120_000,
    hookTimeout: 120_000,
  },
});
