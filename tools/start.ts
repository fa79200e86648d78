// npm start: starts the service, builds the game, serves it and opens it.
import { join } from 'node:path';
import open from 'open';
import { buildPage } from './build.ts';
import { onPort, readLocalSettings, startLocalService } from './local-service.ts';
import { project } from './project.ts';
import { step } from './say.ts';
import { servePage } from './serve.ts';
import { drawFirstPictures, drawTheRest } from './start-pictures.ts';

function openBrowser(address: string): void {
  const { platform, env, argv } = process;
  if (env.CI || argv.includes('--no-open')) return;
  if (platform === 'linux' && !env.DISPLAY && !env.WAYLAND_DISPLAY) return;
  // The address stands on the terminal, too.
  open(address).catch(() => {});
}

// Both ports come first: a second start must not build over the page of one that runs.
const settings = readLocalSettings();
const page = join(project, 'dist');
const { answerWeb } = await step('Starting the service', () => startLocalService(settings));
const port = settings.webPort;
const { address } = await onPort(port, 'QUORRAVEL_WEB_PORT', servePage(page, { port, answerWeb }));

await step('Building the page', () => buildPage(page));
await drawFirstPictures();

console.log(`\nQuorravel is at ${address}\nCtrl+C ends it.\n`);
openBrowser(address);
drawTheRest();
