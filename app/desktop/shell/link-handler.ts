import { execFile } from 'node:child_process';
import { mkdir, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { APP_NAME, APP_SCHEME } from '../settings';

const run = promisify(execFile);

/** A desktop entry unescapes twice: once as a value, once as a command line. */
const quoteForEntry = (word: string) =>
  `"${word
    .replace(/["`$\\]/g, '\\$&')
    .replaceAll('\\', '\\\\')
    .replaceAll('%', '%%')}"`;

async function registerOnLinux(command: readonly string[], icon: string): Promise<void> {
  const folder = join(process.env.XDG_DATA_HOME || join(homedir(), '.local', 'share'), 'applications');
  const entry = [
    '[Desktop Entry]',
    'Type=Application',
    `Name=${APP_NAME}`,
    `Icon=${icon}`,
    `Exec=${command.map(quoteForEntry).join(' ')} %u`,
    `StartupWMClass=${APP_NAME}`,
    `MimeType=x-scheme-handler/${APP_SCHEME};`,
    'NoDisplay=true',
  ];
  await mkdir(folder, { recursive: true });
  await writeFile(join(folder, `${APP_SCHEME}.desktop`), `${entry.join('\n')}\n`);
  await run('xdg-mime', ['default', `${APP_SCHEME}.desktop`, `x-scheme-handler/${APP_SCHEME}`]);
}

async function registerOnWindows(command: readonly string[]): Promise<void> {
  const key = `HKCU\\Software\\Classes\\${APP_SCHEME}`;
  const line = [...command, '%1'].map((word) => `"${word}"`).join(' ');
  await run('reg', ['add', key, '/ve', '/d', `URL:${APP_NAME}`, '/f']);
  await run('reg', ['add', key, '/v', 'URL Protocol', '/d', '', '/f']);
  await run('reg', ['add', `${key}\\shell\\open\\command`, '/ve', '/d', line, '/f']);
}

/** Has the system start `command` for deep links. On macOS only an application bundle can claim a scheme. */
export async function registerLinkHandler(command: readonly string[], icon: string): Promise<void> {
  try {
    if (process.platform === 'win32') await registerOnWindows(command);
    else if (process.platform === 'linux') await registerOnLinux(command, icon);
  } catch {
    // Signing in doesn't depend on it: the loopback server is the usual road.
  }
}
