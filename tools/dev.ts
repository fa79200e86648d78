// npm run dev: starts the service, serves the sources, and reloads the page when they change.
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import { createServer, type Plugin } from 'vite';
import { ensureAsset } from './assets.ts';
import { onPort, readLocalSettings, startLocalService } from './local-service.ts';
import { project } from './project.ts';

const settings = readLocalSettings();
const service = await startLocalService(settings);
// Unlike a build, the development server hands every QUORRAVEL_ variable to the page.
delete process.env.QUORRAVEL_STEAM_API_KEY;

/** Answers for the sign-in page and uploads, and draws a missing picture before Vite looks for it. */
async function answerFirst(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  if (await service.answerWeb(request, response)) return true;
  const path = decodeURIComponent(new URL(request.url ?? '/', 'http://localhost').pathname);
  if (path.startsWith('/assets/')) await ensureAsset(path.slice('/assets/'.length));
  return false;
}

const beyondTheSources: Plugin = {
  name: 'quorravel:beyond-the-sources',
  configureServer({ middlewares }) {
    middlewares.use((request, response, next) => {
      answerFirst(request, response).then((isAnswered) => isAnswered || next(), next);
    });
  },
};

const server = await createServer({
  configFile: join(project, 'vite.config.ts'),
  plugins: [beyondTheSources],
  server: { port: settings.webPort },
});
await onPort(settings.webPort, 'QUORRAVEL_WEB_PORT', server.listen());
console.log(`\nQuorravel is at ${settings.webOrigin}/`);
server.bindCLIShortcuts({ print: true });
