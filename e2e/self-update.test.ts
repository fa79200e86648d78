/*
 * Runs a copy of the desktop program in a temporary folder against a local update feed, and checks
 * that it replaces itself and starts what it installed. The feed names a newer version and the
 * checksum of a small archive, whose program leaves a copy of its `index.html` under the name
 * `started`. The content of that copy tells which release was started.
 */
import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { chmodSync, cpSync, existsSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { strToU8, zipSync } from 'fflate';
import { expect, onTestFinished, test, vi } from 'vitest';
import { folderWith, serve } from '../app/desktop/desktop.fixture';
import { findChromium } from '../tools/chromium.ts';
import { programArguments, project } from '../tools/project.ts';
import { PATIENCE, SLOW_TEST_MS } from './played-game.fixture';

const ENTRY = 'desktop/main.ts';

/** Whatever the game starts in its own place tells only which release it belongs to. */
const NEXT_START = `import { copyFileSync, renameSync } from 'node:fs';
const path = (name) => new URL('../../' + name, import.meta.url);
copyFileSync(path('app/index.html'), path('copy'));
renameSync(path('copy'), path('started'));
`;

/** An installed game of the direct distribution, which shows its window to nobody. */
function install(feed: string) {
  const folder = folderWith({
    'app/index.html': '<script>QuorravelDesktop.updates.start()</script>',
    'package.json': '{ "type": "module" }',
    chromium: `#!/bin/sh\nexec '${findChromium()}' --headless "$@"\n`,
  });
  const at = (name: string) => join(folder, name);
  // The program is copied because the update overwrites it; the dependencies are only linked.
  for (const part of ['app/desktop', 'tools']) cpSync(join(project, part), at(part), { recursive: true });
  symlinkSync(join(project, 'node_modules'), at('node_modules'));
  // Compared as text, 1.10.0 would come before 1.9.0, so the update is found only if the parts are
  // compared as numbers.
  writeFileSync(at('app/desktop/build-info.json'), '{ "distribution": "direct", "version": "1.9.0" }');
  chmodSync(at('chromium'), 0o755);
  const [, loader] = programArguments('');
  // Home and configuration lie inside the folder, so the run doesn't touch those of whoever starts
  // the test.
  const env = {
    PATH: process.env.PATH,
    HOME: folder,
    XDG_CONFIG_HOME: at('config'),
    NODE_OPTIONS: `--import=${loader}`,
    QUORRAVEL_CHROMIUM: at('chromium'),
    QUORRAVEL_UPDATE_FEED: feed,
  };
  return { at, env };
}

test('an installed game puts a newer release in its own place, and starts that', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const archive = zipSync({ 'index.html': strToU8('new'), [ENTRY]: strToU8(NEXT_START) });
  const sha512 = createHash('sha512').update(archive).digest('base64');
  const origin = await serve(({ url }, response) => {
    if (url === '/game.zip') return void response.end(archive);
    // The running process has already loaded its own program by now. If the old place were started
    // again without the update, it would leave the old page in `started`, and the last check would
    // fail.
    writeFileSync(game.at(`app/${ENTRY}`), NEXT_START);
    response.end(JSON.stringify({ version: '1.10.0', url: 'game.zip', sha512 }));
  });
  // `install` needs the server's address, so the handler above refers to `game` before it is set.
  // That works because requests come only once the process below has started.
  const game = install(`${origin}/latest.json`);

  const running = spawn(process.execPath, [game.at(`app/${ENTRY}`)], { env: game.env, stdio: 'inherit' });
  const ended = once(running, 'exit');
  onTestFinished(async () => {
    running.kill();
    await ended;
  });
  // Exit code 0 and no signal: the old program ended by itself.
  expect(await ended).toEqual([0, null]);
  // The new release may still be starting after the old one has ended. The file gets its name by a
  // rename after the copy, so it is whole once it exists.
  await vi.waitUntil(() => existsSync(game.at('started')), PATIENCE);
  expect(readFileSync(game.at('started'), 'utf8')).toBe('new');
});
