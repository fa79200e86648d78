import { dirname, join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import envPaths from 'env-paths';
import type { AppFolders } from './app-files';
import { isPackaged } from './distribution/build-info';
import { APP_NAME, type Environment } from './settings';

/** Where, in the project, `npm run desktop` builds the page. Not dist, which `npm start` may be serving. */
export const DESKTOP_PAGE_FOLDER = '.cache/desktop-page';

/** Where this copy of the game stands, and what kind of run this is. */
export interface Installation extends AppFolders {
  profileFolder: string;
  /** Run from the sources. */
  development: boolean;
  automated: boolean;
  /** What starts this copy again, from any folder. */
  command: string[];
}

export async function findInstallation(environment: Environment, entryUrl: string): Promise<Installation> {
  const entry = fileURLToPath(entryUrl);
  const appFolder = resolve(dirname(entry), '..');
  const development = !isPackaged(appFolder);
  const automated = environment.QUORRAVEL_TEST_MODE === '1';
  // A game run from the sources shares neither profile nor lock with an installed one.
  const usualProfile = envPaths(development ? 'quorravel-dev' : APP_NAME, { suffix: '' }).config;
  const profileFolder = resolve((automated && environment.QUORRAVEL_TEST_USER_DATA) || usualProfile);
  const run = { appFolder, profileFolder, development, automated };
  if (!development) return { ...run, pageFolder: appFolder, command: [process.execPath, entry] };

  const { ensureAsset } = await import('../../tools/assets.ts');
  return {
    ...run,
    pageFolder: resolve(environment.QUORRAVEL_PAGE_FOLDER || join(appFolder, '..', DESKTOP_PAGE_FOLDER)),
    prepareAsset: ensureAsset,
    command: [process.execPath, '--import', import.meta.resolve('tsx'), entry],
  };
}
