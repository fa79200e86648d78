// npm run service: the API and the web origin for those who host them. It opens no browser.
import { runServiceCommand, type ServeWeb } from '../server/main.ts';
import { buildPage } from './build.ts';
import { onPort, pageSettingsFor, withPagePort } from './local-service.ts';
import { step } from './say.ts';
import { servePage } from './serve.ts';
import { drawFirstPictures, drawTheRest } from './start-pictures.ts';
import { makeTemporaryFolder } from './temporary-folder.ts';

/** Each process builds a page of its own, since several may start from one folder at once. */
const serveWeb: ServeWeb = async ({ services: { settings }, answerWeb }) => {
  const { host, webPort: port } = settings;
  const page = await makeTemporaryFolder();
  Object.assign(process.env, pageSettingsFor(settings));
  try {
    await step('Building the page', () => buildPage(page.folder));
    await drawFirstPictures();
    const web = await onPort(port, 'QUORRAVEL_WEB_PORT', servePage(page.folder, { host, port, answerWeb }));
    drawTheRest();
    return { close: () => web.close().then(page.remove) };
  } catch (error) {
    await page.remove();
    throw error;
  }
};

await runServiceCommand(process.argv.slice(2), withPagePort(process.env), serveWeb);
