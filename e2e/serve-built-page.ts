import { join } from 'node:path';
import type { TestProject } from 'vitest/node';
import { buildPage } from '../tools/build.mjs';
import { project } from '../tools/install.mjs';
import { servePage } from '../tools/serve.mjs';

declare module 'vitest' {
  interface ProvidedContext {
    address: string;
  }
}

/** Builds the page in a folder of its own, so that a game served from dist keeps running. */
export default async function setup(tests: TestProject) {
  // Lets the tests look into the running game.
  process.env.QUORRAVEL_TEST_BUILD = '1';
  const page = await buildPage(join(project, '.cache', 'tested-page'));
  const { address, close } = await servePage(page);
  tests.provide('address', address);
  return close;
}
