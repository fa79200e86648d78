import { join } from 'node:path';
import { build, type Plugin, type Rolldown } from 'vite';

const TAG = /<script data-page-script="([^"]+)"><\/script>/g;

/**
 * Puts the scripts marked `data-page-script` into the page itself, each with what it imports. A module would
 * run after the page is parsed; these have to run where they stand, before the first paint.
 */
export function pageScripts(): Plugin {
  let root = '';
  let dev = false;
  const sources = new Set<string>();

  async function bundle(script: string) {
    const result = (await build({
      configFile: false,
      envDir: false,
      envPrefix: 'QUORRAVEL_',
      root,
      logLevel: 'warn',
      publicDir: false,
      build: {
        write: false,
        minify: !dev,
        target: 'es2022',
        modulePreload: false,
        rolldownOptions: { input: join(root, script), output: { format: 'iife' } },
      },
    })) as Rolldown.RolldownOutput;
    const [chunk] = result.output;
    for (const id of chunk.moduleIds) sources.add(id);
    // The code stands inside a script element, which the first end tag would close.
    return chunk.code.replaceAll('</script', '<\\/script').trim();
  }

  return {
    name: 'quorravel:page-scripts',
    configResolved(config) {
      root = config.root;
      dev = config.command === 'serve';
    },
    transformIndexHtml: {
      order: 'pre',
      async handler(html) {
        const scripts = [...html.matchAll(TAG)].map((match) => match[1]!);
        const codes = await Promise.all(scripts.map(bundle));
        return html.replace(TAG, () => `<script>${codes.shift()}</script>`);
      },
    },
    hotUpdate({ file }) {
      if (!sources.has(file) || this.environment.name !== 'client') return;
      this.environment.hot.send({ type: 'full-reload' });
      return [];
    },
  };
}
