import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { onTestFinished, vi } from 'vitest';
import { APP_URL } from '../app/desktop/settings';
import { programArguments } from '../tools/project.ts';
import { PATIENCE } from './played-game.fixture';

export interface DesktopGame {
  page: Page;
  /** What the game has asked the system's browser to open. */
  opened: string[];
  /** The main process's exit code. */
  ended: Promise<number>;
  /** Calls a member of the bridge, given by its path. */
  call(member: string, ...args: unknown[]): Promise<unknown>;
}

/** The real main process in an automated run. It is ended with the test. */
export function spawnMainProcess(profile: string, settings: Record<string, string>, ...args: string[]) {
  const child: ChildProcess = spawn(process.execPath, programArguments('app/desktop/main.ts', ...args), {
    env: { ...process.env, QUORRAVEL_TEST_MODE: '1', QUORRAVEL_TEST_USER_DATA: profile, ...settings },
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
  });
  const ended = once(child, 'exit').then(([code]) => code as number);
  onTestFinished(async () => {
    child.kill();
    await ended;
  });
  return { child, ended };
}

export async function startDesktopGame(
  profile: string,
  settings: Record<string, string>,
): Promise<DesktopGame> {
  const portFile = join(profile, 'browser', 'DevToolsActivePort');
  await rm(portFile, { force: true });
  const { child, ended } = spawnMainProcess(profile, settings);
  const opened: string[] = [];
  child.on('message', ({ open }: { open: string }) => opened.push(open));

  // Joins after the migration, whose hidden window a debugger would hold up.
  const address = await vi.waitFor(async () => {
    const address = `http://127.0.0.1:${Number.parseInt(await readFile(portFile, 'utf8'), 10)}`;
    await readFile(join(profile, 'storage-migration-dev-v1.json'));
    return address;
  }, PATIENCE);
  const browser = await chromium.connectOverCDP(address);
  const isGame = (page: Page) => page.url() === APP_URL;
  const page = await vi.waitUntil(() => browser.contexts()[0].pages().find(isGame), PATIENCE);
  await page.waitForFunction(() => 'QuorravelDesktop' in window, null, PATIENCE);

  const call: DesktopGame['call'] = (member, ...args) =>
    page.evaluate(
      ({ path, args }) => path.reduce((owner, name) => Reflect.get(owner, name), Object(window))(...args),
      { path: ['QuorravelDesktop', ...member.split('.')], args },
    );
  return { page, opened, ended, call };
}
