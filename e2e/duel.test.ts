/*
 * Plays the server's part in a duel between two games that run in one browser page. The room
 * record lives in the test: its challenge goes into the page as a snapshot, the steps that the
 * games report come back, and the server's own rules turn them into the next record. Time comes
 * from the page, so both sides share one clock. A round on a random level comes first, then two
 * levels of a world.
 */
import { expect, test } from 'vitest';
import { openRoom } from '../server/matches/rules/room';
import { MATCH_TIMINGS } from '../server/matches/rules/timings';
import { applyAction, type Step } from '../server/matches/rules/transition';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type { DuelBench } from './duel.fixture';
import { enterMenu, SLOW_TEST_MS, SMALL_WINDOW } from './played-game.fixture';

declare global {
  interface Window {
    duelBench: DuelBench;
  }
}

const openGame = useBrowser();

const IDS = ['ana', 'ben'];
const RANDOM_LEVEL = 0;
const FOREST = { id: 1, levelCount: 10 };
/**
 * Equal bounds pin the score mission to 500, which the test can then expect; the combo goal may be
 * 2 to 4, so its count is left open.
 */
const RULES = {
  missionsMode: 'duel',
  xpPerUpgrade: 1500,
  duelPointsMin: 500,
  duelPointsMax: 500,
  duelCombosMin: 2,
  duelCombosMax: 4,
};

test('a duel goes from a random level to a world, and through that together', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const content = await bundleFixture('duel.fixture.ts');
  const { page, errors } = await openGame(SMALL_WINDOW, '', (context) => context.addInitScript({ content }));
  await enterMenu(page);
  await page.evaluate(() => window.duelBench.seat());

  const [host, ...guests] = IDS.map((id) => ({ id, name: id, avatar: '', elo: 300, piece: 'pawn' as const }));
  const moment = { now: 0, timings: MATCH_TIMINGS, random: () => 0.15 };
  let record = openRoom(
    { id: 'duel', gameMode: 'versus', host, guests, rules: RULES, content: null, campaign: [FOREST] },
    0,
  );
  // Read anew on each call, since every step replaces the record.
  const match = () => record.challenge.match!;
  const act = (id: string, step: Step) => {
    record = applyAction(record, id, step, moment);
  };

  type Sheet = Awaited<ReturnType<DuelBench['follow']>>['sheets'][number];
  /** Those in `seats` play on meanwhile. */
  async function until(holds: (sheets: Sheet[]) => boolean, seats: number[] = []): Promise<Sheet[]> {
    // Each turn is one second in the page, so a condition gets 90 of them before the error shows
    // where both sides stand.
    let sheets: Sheet[] = [];
    for (let second = 0; second < 90; second++) {
      const passed = await page.evaluate((snapshot) => window.duelBench.follow(snapshot), record.challenge);
      ({ now: moment.now, sheets } = passed);
      // Applied before the condition is asked, which thus sees the new match but sheets from
      // before these steps; the page hears of them next turn.
      for (const [id, step] of passed.reports) act(id, step);
      if (holds(sheets)) return sheets;
      // A seat without a falling piece is left out, as the combo is built around that piece's
      // type.
      for (const seat of seats.filter((index) => sheets[index].playing))
        await page.evaluate((index) => window.duelBench.playCombo(index), seat);
    }
    throw new Error(`The duel is stuck: ${JSON.stringify([sheets, match()])}`);
  }

  async function untilLevel(level: number): Promise<Sheet[]> {
    const [ana, ben] = await until((sheets) =>
      sheets.every((sheet) => sheet.playing && sheet.level === level),
    );
    // Scores may differ between the two, but level, time, piece and missions must be the same.
    expect({ ...ana, score: 0 }).toEqual({ ...ben, score: 0 });
    expect(ana).toMatchObject({
      minutes: 2,
      missions: [
        { kind: 'score', completed: 0, count: 500 },
        { kind: 'duel_combo', completed: 0 },
      ],
    });
    return [ana, ben];
  }

  function choose(worldId: number): void {
    // Taken before the choice replaces the record: a choice made in round n is followed by
    // readiness for n + 1.
    const { chooserId, round } = match().world;
    act(chooserId!, { action: 'choose_world', round, worldId });
    for (const id of IDS) act(id, { action: 'ready_world', round: round + 1 });
  }

  act('ben', { action: 'accept' });
  act('ana', { action: 'start', chooserId: 'ana' });
  choose(RANDOM_LEVEL);
  await untilLevel(2);

  // Who is first waits for the other.
  await until(() => match().players[0].finishedLevels === 1, [0]);
  // One more turn, so that the sheet shows the game after it has heard of its own finish.
  const [waiting] = await until(() => true);
  expect([waiting.playing, match().world.phase]).toEqual([false, 'playing']);
  await until(() => match().world.phase === 'selecting', [1]);

  const scores = match().players.map(({ score }) => score);
  expect(Math.min(...scores)).toBeGreaterThanOrEqual(500);
  choose(FOREST.id);
  expect((await untilLevel(1)).map(({ score }) => score)).toEqual(scores);

  await until(() => match().world.readyLevel === 1, [0, 1]);
  await untilLevel(2);
  expect(errors).toEqual([]);
});
