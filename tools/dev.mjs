// npm run dev: serves the sources, and reloads the page when they change.
import { join } from 'node:path';
import { ensureInstalled, project } from './install.mjs';
import { fail } from './say.mjs';

try {
  await ensureInstalled();
  const { createServer } = await import('vite');
  const server = await createServer({ configFile: join(project, 'vite.config.ts') });
  await server.listen();
  server.printUrls();
  server.bindCLIShortcuts({ print: true });
} catch (error) {
  fail(error);
}
