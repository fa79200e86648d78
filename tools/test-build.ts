// The page as tests and benchmarks play it: it lets them look into the game, and knows no service.
import { cp, readdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { buildPage } from './build.ts';
import { makeTemporaryFolder, type TemporaryFolder } from './temporary-folder.ts';

/** Ports that nothing listens on and that browsers still try, so that a test never meets a developer's service. */
const NO_API = 'http://localhost:4';
const NO_WEB = 'http://localhost:6';

const TEST_SETTINGS = {
  QUORRAVEL_TEST_BUILD: '1',
  QUORRAVEL_API_ORIGIN: NO_API,
  QUORRAVEL_WEB_ORIGIN: NO_WEB,
  QUORRAVEL_COUNTRY_LOOKUP_URL: `${NO_API}/country`,
  QUORRAVEL_CAMPAIGN_EDITOR_EMAIL: 'admin@quorravel.local',
  QUORRAVEL_GOOGLE_CLIENT_ID: '',
};

/** Each build has a folder of its own: runs at the same time don't meet. */
export async function buildTestPage(): Promise<TemporaryFolder> {
  const built = await makeTemporaryFolder();
  Object.assign(process.env, TEST_SETTINGS);
  try {
    await buildPage(built.folder);
    return built;
  } catch (error) {
    await built.remove();
    throw error;
  }
}

/** Copies a test build for a service at these origins. They are part of its scripts, and building again is slow. */
export async function copyTestPage(
  built: string,
  copy: string,
  origins: { api: string; web: string },
): Promise<void> {
  await cp(built, copy, { recursive: true });
  const placeholders = new RegExp(`(${NO_API}|${NO_WEB})(?!\\d)`, 'g');
  for (const name of await readdir(copy, { recursive: true })) {
    if (!/\.(js|html)$/.test(name)) continue;
    const code = await readFile(join(copy, name), 'utf8');
    await writeFile(
      join(copy, name),
      code.replace(placeholders, (found) => (found === NO_API ? origins.api : origins.web)),
    );
  }
}
