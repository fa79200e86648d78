import { join } from 'node:path';
import { build } from 'vite';
import { project } from './project.ts';

/** Builds the page, with the QUORRAVEL_ settings of the environment. Answers the folder that it stands in. */
export async function buildPage(outDir = join(project, 'dist')): Promise<string> {
  await build({
    configFile: join(project, 'vite.config.ts'),
    root: join(project, 'app'),
    logLevel: 'warn',
    build: { outDir },
  });
  return outDir;
}
