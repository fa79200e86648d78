// npm run desktop: starts the service unless it runs, builds the game and opens it in a window of its own.
import { once } from 'node:events';
import { connect } from 'node:net';
import { join } from 'node:path';
import { DESKTOP_PAGE_FOLDER } from '../app/desktop/installation.ts';
import { loadSystemEncryption } from '../app/desktop/shell/string-encryption.ts';
import { buildPage } from './build.ts';
import { ensureChromium } from './chromium.ts';
import { onPort, pageSettingsFor, readLocalSettings, startLocalService } from './local-service.ts';
import { programArguments, project, startProgram } from './project.ts';
import { step } from './say.ts';
import { servePage } from './serve.ts';
import { drawFirstPictures, drawTheRest } from './start-pictures.ts';

const isListening = (port: number) =>
  new Promise<boolean>((resolve) => {
    const socket = connect(port, 'localhost', () => {
      socket.destroy();
      resolve(true);
    });
    socket.on('error', () => resolve(false));
  });

const { platform, env } = process;
if (platform === 'linux' && !env.DISPLAY && !env.WAYLAND_DISPLAY && env.QUORRAVEL_TEST_MODE !== '1') {
  throw new Error('There is no display for a window. `npm start` serves the game to a browser.');
}
await ensureChromium("The game's window needs");

const settings = readLocalSettings();
const page = join(project, DESKTOP_PAGE_FOLDER);
const service = (await isListening(settings.port))
  ? null
  : await step('Starting the service', () => startLocalService(settings));
if (service) {
  // The sign-in page stands on the web origin.
  const port = settings.webPort;
  await onPort(port, 'QUORRAVEL_WEB_PORT', servePage(page, { port, answerWeb: service.answerWeb }));
}
Object.assign(env, pageSettingsFor(settings));
await step('Building the page', () => buildPage(page));
await drawFirstPictures();

// The direct distribution keeps its player signed in through the keyring. Without one, the other's page does it.
env.QUORRAVEL_DISTRIBUTION ||= (await loadSystemEncryption()) ? 'direct' : 'steam';
const program = programArguments('app/desktop/main.ts', ...process.argv.slice(2));
const game = startProgram(process.execPath, program, { stdio: 'inherit' });
// A service of our own ends the process itself, once it has closed.
if (!service) process.once('SIGTERM', () => process.exit(0));
console.log('\nQuorravel opens in its own window. Closing it ends the game.\n');
drawTheRest();

const [exitCode] = await once(game, 'exit');
await service?.close();
process.exit(exitCode ?? 1);
