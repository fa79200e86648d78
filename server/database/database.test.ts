/*
 * Checks against a real PostgreSQL server how the database layer copes with dead connections and
 * with a blocked migration. A small relay between the two sides plays the broken network.
 */
import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import pg from 'pg';
import { pino } from 'pino';
import { afterAll, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { openDatabase } from './database';
import { startPostgres } from './postgres.fixture';

const PATIENCE_MS = 1000;
const log = pino({ level: 'silent' });

let postgres: Awaited<ReturnType<typeof startPostgres>>;
beforeAll(async () => {
  postgres = await startPostgres();
});
afterAll(() => postgres.stop());

/** A way to the database that can lose its connections without telling either side. */
async function startLossyWay() {
  const { port, hostname } = new URL(postgres.url);
  const open: [Socket, Socket][] = [];
  const way = createServer((client) => {
    const server = connect(Number(port), hostname);
    // Without a listener an error on a socket would be thrown and bring down the test run.
    for (const socket of [client, server]) socket.on('error', () => {});
    client.pipe(server).pipe(client);
    open.push([client, server]);
  }).listen(0, '127.0.0.1');
  await once(way, 'listening');
  onTestFinished(() => {
    for (const socket of open.flat()) socket.destroy();
    way.close();
  });
  const { port: ownPort } = way.address() as AddressInfo;
  return {
    url: postgres.url.replace(port, `${ownPort}`),
    // Both sockets stay open but nothing is passed on any more, so neither side is told that the
    // other is gone.
    fallSilent() {
      for (const [client, server] of open) {
        client.unpipe(server).pause();
        server.unpipe(client).pause();
      }
    },
  };
}

it('goes on after its connections have fallen silent, and frees what they held', async () => {
  const { url, fallSilent } = await startLossyWay();
  const { transaction, lock, close } = await openDatabase(url, log, PATIENCE_MS);
  onTestFinished(close);
  const lost = transaction(async (tx) => {
    await lock(tx, 'board');
    // The lock on "board" is held at this point, and the request for the next one never gets an
    // answer. It has to fail by itself.
    fallSilent();
    await lock(tx, 'another');
  });
  await expect(lost).rejects.toThrow();
  // The server frees the lock only when it gives up the lost connection, so this is tried again
  // until it succeeds, for 20 seconds at most.
  await vi.waitFor(() => transaction((tx) => lock(tx, 'board')), 20_000);
});

it('lets a migration wait for as long as it must', async () => {
  // Opening once creates the migration table, which must exist before it can be locked.
  await (await openDatabase(postgres.url, log)).close();
  const other = new pg.Client(postgres.url);
  await other.connect();
  await other.query('begin; lock table kysely_migration in access exclusive mode');
  const opening = openDatabase(postgres.url, log, PATIENCE_MS);
  // Twice the patience must pass with the opening still pending, which shows that this limit
  // doesn't cut a migration short.
  const soon = new Promise((resolve) => setTimeout(resolve, 2 * PATIENCE_MS, 'still waiting'));
  expect(await Promise.race([opening, soon])).toBe('still waiting');
  // Closing the connection ends its open transaction and with it the table lock.
  await other.end();
  await (await opening).close();
});
