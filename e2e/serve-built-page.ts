import type { TestProject } from 'vitest/node';
import { servePage } from '../tools/serve.ts';
import { buildTestPage } from '../tools/test-build.ts';

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the page is served without a service. */
    address: string;
    /** The folder of this run's build. */
    builtPage: string;
  }
}

export default async function setup(tests: TestProject) {
  const built = await buildTestPage();
  const { address, close } = await servePage(built.folder);
  tests.provide('address', address);
  tests.provide('builtPage', built.folder);
  return async () => {
    await close();
    await built.remove();
  };
}
