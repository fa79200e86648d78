import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { basename, dirname, join } from 'node:path';
import type { Plugin } from 'vite';

const FOLDER = 'scripts/classic/vendor';
/** Of all that the package holds, the classic game needs the plain DOSBox and the unpacker. */
const FILES = ['emulators.js', 'wdosbox.js', 'wdosbox.wasm', 'wlibzip.js', 'wlibzip.wasm', '../LICENSE'];

/** Puts the DOS emulator beside the page, file for file as its package has it, and with its licence. */
export function dosEmulator(): Plugin {
  const source = dirname(createRequire(import.meta.url).resolve('emulators'));
  const paths = new Map(FILES.map((file) => [`${FOLDER}/${basename(file)}`, join(source, file)]));

  return {
    name: 'quorravel:dos-emulator',
    configureServer({ middlewares }) {
      middlewares.use((request, response, next) => {
        const path = paths.get((request.url ?? '').slice(1).split('?')[0]);
        if (!path) return next();
        response.setHeader('Content-Type', path.endsWith('.wasm') ? 'application/wasm' : 'text/javascript');
        response.end(readFileSync(path));
      });
    },
    generateBundle() {
      for (const [fileName, path] of paths)
        this.emitFile({ type: 'asset', fileName, source: readFileSync(path) });
    },
  };
}
