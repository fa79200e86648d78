// Finds the Chromium in which the tests play, and the desktop's window opens.
import { accessSync, constants, existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { run, step } from './say.ts';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome', 'msedge'];
/**
 * Searched only when no name above is found on the PATH.
 */
const places = [
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
];

function onPath(name: string): string | undefined {
  const file = process.platform === 'win32' ? `${name}.exe` : name;
  // A folder where the file is missing or may not be run makes accessSync throw and adds nothing,
  // so the first usable hit in PATH order wins.
  return (process.env.PATH ?? '').split(delimiter).flatMap((folder) => {
    try {
      accessSync(join(folder, file), constants.X_OK);
      return [join(folder, file)];
    } catch {
      return [];
    }
  })[0];
}

export function findChromium(): string | undefined {
  const chosen = process.env.QUORRAVEL_CHROMIUM;
  // A set variable is final: it may hold a path or a name on the PATH, and if neither is found the
  // result is undefined, without trying the lists.
  if (chosen) return existsSync(chosen) ? chosen : onPath(chosen);
  // The order of names outranks that of folders: chromium in the last folder beats google-chrome
  // in the first.
  return names.map(onPath).find(Boolean) ?? places.find(existsSync);
}

/** The machine's Chromium, installed first where that can be done. */
export async function ensureChromium(whatNeedsIt: string): Promise<string> {
  const found = findChromium();
  if (found) return found;
  // Windows has no getuid, so the optional call gives undefined there and nothing is installed.
  if (!process.env.QUORRAVEL_CHROMIUM && process.getuid?.() === 0 && onPath('apt-get')) {
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
    await step('Installing Chromium', async (show) => {
      await run('apt-get', ['update'], { show, env });
      await run('apt-get', ['install', '-y', '--no-install-recommends', 'chromium'], { show, env });
    });
    // Searched again, because the install gives no path back.
    const installed = findChromium();
    if (installed) return installed;
  }
  throw new Error(
    `${whatNeedsIt} Chromium, Chrome or Edge: install one, or set QUORRAVEL_CHROMIUM to where it is.`,
  );
}
