import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { createTestClient } from './service.fixture';

const WRITERS = 8;

async function startProcess(file: string) {
  const child = fork(new URL('./service-process.fixture.ts', import.meta.url), {
    execArgv: ['--import', 'tsx'],
    env: { PATH: process.env.PATH, QUORRAVEL_API_PORT: '0', QUORRAVEL_DATABASE_FILE: file },
  });
  onTestFinished(() => void child.kill('SIGKILL'));
  const exited = once(child, 'exit');
  const failed = exited.then(() => Promise.reject(new Error('The service did not start')));
  const [{ origin, authorization }] = await Promise.race([once(child, 'message'), failed]);
  return { child, exited, client: createTestClient(origin, authorization) };
}

it('has lost no confirmed write and torn no transaction when it is killed', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'quorravel-kill-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const file = join(folder, 'service.sqlite');
  const play = (index: number) => ({
    event: 'gameStats',
    operationId: `${index}`,
    category: 'coop',
    playTimeSeconds: 1,
  });
  const unconfirmed = new Set<number>();
  let sent = 0;

  for (const killAfter of [1, 17, 40]) {
    const { child, exited, client } = await startProcess(file);
    let confirmed = 0;
    async function write(): Promise<void> {
      while (!child.killed) {
        const index = sent++;
        const answer = await client.post('/user/progress', play(index)).catch(() => undefined);
        if (answer?.status !== 200) return void unconfirmed.add(index);
        if (++confirmed === killAfter) child.kill('SIGKILL');
      }
    }
    await Promise.all(Array.from({ length: WRITERS }, write));
    expect(child.killed).toBe(true);
    await exited;
  }

  // Only what got no answer is sent again, as a client would: a lost or a half-made write shows in the sum.
  const { client } = await startProcess(file);
  for (const index of unconfirmed) await client.post('/user/progress', play(index));
  expect((await client.get('/user/profile')).body.state.gameStats.hoursPlayed.totalSeconds).toBe(sent);
});
