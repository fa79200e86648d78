import { join } from 'node:path';
import { build, type Rollup } from 'vite';
import { project } from '../tools/project.ts';

/** A bench of this folder with all that it imports, as one script for an empty page. */
export async function bundleFixture(file: string): Promise<string> {
  const [bundle] = (await build({
    configFile: false,
    logLevel: 'error',
    build: {
      write: false,
      minify: false,
      lib: { entry: join(project, 'e2e', file), name: 'bench', formats: ['iife'] },
    },
  })) as Rollup.RollupOutput[];
  return bundle.output[0].code;
}
