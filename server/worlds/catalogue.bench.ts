// node --import tsx server/worlds/catalogue.bench.ts: how fast a large service answers its lists.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Db } from '../database/database';
import { BOARD_SIZE, FIXED_BOARDS } from '../scores/boards';
import { createDice } from '../seed/dice';
import { generateWorld } from '../seed/worlds';
import { startTestService, type TestClient } from '../service.fixture';
import { newWorldRow } from './world-rows';

const WORLDS = 10_000;
const SCORES = 100_000;
const BATCH = 500;
const REQUESTS = 200;

async function fill(tx: Db): Promise<void> {
  const dice = createDice(1);
  const batch = <Row>(from: number, make: (number: number) => Row) =>
    Array.from({ length: BATCH }, (_, index) => make(from + index));
  const boards = [...FIXED_BOARDS];
  for (let from = 0; from < WORLDS; from += BATCH) {
    const worlds = batch(from, (number) =>
      newWorldRow(
        generateWorld(dice, number, { sub: `p${number}`, name: `Player ${number}`, country: 'ES' }),
      ),
    );
    await tx.insertInto('world').values(worlds).execute();
    boards.push(...worlds.map(({ worldId }) => worldId));
  }
  for (let from = 0; from < SCORES; from += BATCH) {
    const scores = batch(from, (number) => ({
      scoreId: dice.uuid(),
      worldId: boards[Math.floor(number / BOARD_SIZE)],
      userSub: `p${number % WORLDS}`,
      score: dice.between(1, 900_000),
      durationSeconds: 600,
      createdAt: dice.time(),
      details: JSON.stringify({ name: `Player ${number}`, world: 3, level: 21, cause: 'overflow' }),
    }));
    await tx.insertInto('score').values(scores).execute();
  }
}

/** As the client sees it: over loopback, until the answer is parsed. */
async function measure(client: TestClient, name: string, path: string): Promise<string> {
  const times: number[] = [];
  while (times.length < REQUESTS) {
    const start = performance.now();
    const { status } = await client.get(path);
    if (status !== 200) throw new Error(`${path} answered ${status}`);
    times.push(performance.now() - start);
  }
  times.sort((a, b) => a - b);
  return `  ${name}: ${times[REQUESTS / 2].toFixed(1)} ms, ${times[REQUESTS * 0.95].toFixed(1)} ms at the 95th percentile`;
}

async function report(): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'quorravel-bench-'));
  const { guest, close } = await startTestService({
    settings: { database: join(folder, 'bench.sqlite') },
    prepare: ({ database }) => database.transaction(fill),
  });
  try {
    const page = '/worlds/public?limit=25';
    const { nextCursor } = (await guest.get(page)).body;
    const lines = [
      `${SCORES} scores and ${WORLDS} worlds (goal: under 10 ms)`,
      await measure(guest, 'the best 100 scores', '/highscores/top?limit=100'),
      await measure(guest, 'the best 1000 scores', '/highscores/top?limit=1000'),
      await measure(guest, 'the first page of the catalogue', page),
      await measure(guest, 'the next page', `${page}&cursor=${nextCursor}`),
      await measure(guest, 'a search that finds nothing', `${page}&q=nowhere`),
      await measure(guest, 'the whole catalogue (goal: under 100 ms)', '/worlds/public'),
    ];
    console.log(lines.join('\n'));
  } finally {
    await close();
    await rm(folder, { recursive: true });
  }
}

await report();
