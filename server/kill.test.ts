/*
 * Kills or freezes service processes at work and checks what is left: confirmed progress, messages
 * between players on two processes, and a match whose other player's process hangs. Each process
 * is forked from a fixture, waits for a start message and answers with its origin and
 * authorization. In the first test they follow one another on one SQLite file; in the others a
 * child shares a PostgreSQL database with the service that runs inside the test.
 */
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { act, inboxOf, launchMatch, openSocket } from './online-play.fixture';
import { createTestClient, startTestService } from './service.fixture';

const WRITERS = 8;

/** Answers how to start the service in it. Loading the program takes longest, and several may do that together. */
function loadProcess(database: Record<string, string>) {
  const child = fork(new URL('./service-process.fixture.ts', import.meta.url), {
    execArgv: ['--import', 'tsx'],
    env: { PATH: process.env.PATH, QUORRAVEL_API_PORT: '0', ...database },
  });
  onTestFinished(() => void child.kill('SIGKILL'));
  // Listens from the beginning, as once sees only what happens after it is called.
  const exited = once(child, 'exit');
  return async () => {
    // Rejects whenever the child exits, even long after a good start. Being raced at once, it has
    // a handler by then and raises no unhandled rejection.
    const failed = exited.then(() => Promise.reject(new Error('The service did not start')));
    child.send('start');
    const [{ origin, authorization }] = await Promise.race([once(child, 'message'), failed]);
    return { child, exited, client: createTestClient(origin, authorization) };
  };
}

it('has lost no confirmed write and torn no transaction when it is killed', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'quorravel-kill-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const database = { QUORRAVEL_DATABASE_FILE: join(folder, 'service.sqlite') };
  const play = (index: number) => ({
    event: 'gameStats',
    operationId: `${index}`,
    category: 'coop',
    playTimeSeconds: 1,
  });
  const unconfirmed = new Set<number>();
  let sent = 0;

  const killed = [1, 17, 40].map((killAfter) => ({ killAfter, start: loadProcess(database) }));
  const startLast = loadProcess(database);
  for (const { killAfter, start } of killed) {
    const { child, exited, client } = await start();
    let confirmed = 0;
    async function write(): Promise<void> {
      while (!child.killed) {
        // The count runs on across all processes, so no two writes share an operationId.
        const index = sent++;
        const answer = await client.post('/user/progress', play(index)).catch(() => undefined);
        // No answer leaves open whether the write was stored, so its index is kept for the end and
        // this writer stops.
        if (answer?.status !== 200) return void unconfirmed.add(index);
        // Up to seven other writes are under way at this moment. A 200 that still arrives for one
        // of them counts as confirmed.
        if (++confirmed === killAfter) child.kill('SIGKILL');
      }
    }
    await Promise.all(Array.from({ length: WRITERS }, write));
    // Fails if the writers stopped because the service broke down before enough writes were
    // confirmed.
    expect(child.killed).toBe(true);
    await exited;
  }

  // Only what got no answer is sent again, as a client would: a lost or a half-made write shows in the sum.
  const { client } = await startLast();
  // The same operationId goes out again, so a write that was stored but not confirmed adds no
  // second to the sum.
  for (const index of unconfirmed) await client.post('/user/progress', play(index));
  expect((await client.get('/user/profile')).body.state.gameStats.hoursPlayed.totalSeconds).toBe(sent);
});

it('passes on what was said to a player whose process was killed', async () => {
  const service = await startTestService({ database: 'postgres', clock: Date.now });
  onTestFinished(service.close);
  const ben = service.as('ben');
  const killed = await loadProcess({ DATABASE_URL: service.services.settings.database })();
  // Ana's line hangs on the process to be killed and Ben's on the other, so his words must cross
  // between them.
  const [anaLine, benLine] = [await openSocket(killed.client), await openSocket(ben)];
  const { id } = await launchMatch(ben, killed.client, 'ana');
  const say = (payload: number) =>
    benLine.send({
      action: 'match.event',
      challengeId: id,
      round: 1,
      targetId: 'ana',
      kind: 'attack',
      payload,
    });
  say(0);
  await anaLine.next('match.event');

  killed.child.kill('SIGKILL');
  await killed.exited;
  say(1);
  say(2);
  benLine.send({ action: 'ping' });
  // A socket keeps its order, so the pong shows that 1 and 2 have arrived while Ana has no line.
  await benLine.next('pong');
  const newLine = await openSocket(service.as('ana'));
  say(3);
  const heard: unknown[] = [];
  while (heard.at(-1) !== 3) heard.push((await newLine.next('match.event')).payload);
  // The first word comes again if its process died before it could confirm it.
  expect(heard.filter((payload) => payload !== 0)).toEqual([1, 2, 3]);
});

it('has nobody lose for a process that stands still', async () => {
  const timings = { absenceMs: 2000, beatLeaseMs: 4000, firstBeatMs: 0 };
  const service = await startTestService({ database: 'postgres', clock: Date.now, timings });
  onTestFinished(service.close);
  const ben = service.as('ben');
  const other = await loadProcess({ DATABASE_URL: service.services.settings.database })();
  const { id } = await launchMatch(ben, other.client, 'ana');
  // Unlike a kill, this leaves the connections of the process open while it does nothing.
  other.child.kill('SIGSTOP');
  await vi.waitFor(
    async () => {
      await act(ben, id, 'heartbeat');
      // Waits only until the match is no longer running; how it ended is judged once, below.
      expect((await inboxOf(ben)).hosted?.state).not.toBe('started');
    },
    { timeout: 60_000, interval: 500 },
  );
  expect((await inboxOf(ben)).hosted?.state).toBe('cancelled');
});
