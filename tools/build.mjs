import { join } from 'node:path';
import { project } from './install.mjs';

/**
 * Builds the page. @param {string} [outDir] default: dist
 * @returns {Promise<string>} the folder it stands in
 */
export async function buildPage(outDir = join(project, 'dist')) {
  const { build } = await import('vite');
  await build({ configFile: join(project, 'vite.config.ts'), logLevel: 'warn', build: { outDir } });
  return outDir;
}
