/*
 * Bundles the app folder in memory, writing nothing to disk, with a trial page in place of the
 * game's entry module and with stylesheets emptied.
 */
import { join } from 'node:path';
import { defineConfig, type Plugin } from 'vite';
import { pageScripts } from '../vite-page-scripts.ts';

const here = import.meta.dirname;

/** Puts the trial in place of the game's entry module, and leaves out what is only seen. */
const levelTrial: Plugin = {
  name: 'quorravel:level-trial',
  enforce: 'pre',
  resolveId(id, importer) {
    if (id.endsWith('scripts/main.ts')) return join(here, 'trial-page.ts');
    // The importer is checked too, so the same path imported from elsewhere still gives the game's
    // own bindings. Null leaves an id to the other resolvers.
    const isGames = id.endsWith('/game-bindings') && importer?.endsWith('composition-root.ts');
    return isGames ? join(here, 'open-bindings.ts') : null;
  },
  transform: { filter: { id: /\.css$/ }, handler: () => ({ code: '', map: null }) },
};

export default defineConfig({
  root: join(here, '..', '..', 'app'),
  base: './',
  envDir: false,
  publicDir: false,
  logLevel: 'error',
  plugins: [pageScripts(), levelTrial],
  build: { write: false, minify: false, target: 'es2022', chunkSizeWarningLimit: 10_000 },
});
