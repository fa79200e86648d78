/*
 * Plays whole matches between two browser pages, Ana's and Ben's, against a running service. The
 * first test goes over the data channel, from an offline record through friendship and a race to
 * the new ratings. The second has no channel: its match lives through a restart of the service,
 * ends when one page closes, and hands the interrupted solo game back. The helpers read the state
 * inside the pages and mostly poll, because the pages and the service each move at their own pace.
 * Whatever wraps the browser's functions goes in through the option prepare, before the page
 * loads.
 */
import type { BrowserContext, Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import { VERSUS_CONNECTION_LOSS_GRACE_MS } from '../app/scripts/versus/match/connection-guard';
import { installFirstContent } from '../server/worlds/first-content';
import { type PlayerPage, useOnlineGame } from './online.fixture';
import {
  challengeOf,
  chooseRules,
  invite,
  type OnlineWindow,
  openLobby,
  press,
  RULES,
  resultOf,
  rowOf,
  startMatch,
  winLevel,
} from './online-match.fixture';
import { chooseMode, PATIENCE, SLOW_TEST_MS, startFromMap, untilPieceFalls } from './played-game.fixture';
import { playBadly, playUntil, send } from './played-level.fixture';

const SERVICE = { prepare: installFirstContent, timings: { launchMs: 1500 } };

declare global {
  interface Window {
    /** How many board frames the page has sent on each way. */
    sentFrames: { channel: number; socket: number };
  }
}

const countFrames = (context: BrowserContext) =>
  context.addInitScript(() => {
    // Runs again in each new document, so the counts start at zero with each load.
    window.sentFrames = { channel: 0, socket: 0 };
    for (const [way, { prototype }] of [
      ['channel', RTCDataChannel],
      ['socket', WebSocket],
    ] as const) {
      // The wrapper sits on the prototype, so it also meets channels and sockets that are opened
      // later.
      prototype.send = new Proxy(prototype.send, {
        apply(original, line, [data]) {
          // A board frame is known by its text: {"s":12,"t":... counts, while other messages and
          // binary data don't match. They are all passed on unchanged below.
          if (/"s":\d+,"t":/.test(data)) window.sentFrames[way] += 1;
          return Reflect.apply(original, line, [data]);
        },
      });
    }
  });

/** How long a service takes to restart is up to the machine, so the pages wait for it as the test does. */
async function countFramesAndWait(context: BrowserContext): Promise<void> {
  await countFrames(context);
  // The script is sent to the page as text, so both numbers have to come as arguments.
  await context.addInitScript(
    ([graceMs, patienceMs]) => {
      // Just a timer whose delay equals the grace time is lengthened, to the test's own patience;
      // others keep theirs. Without it, a slow restart could outlast the grace time and end the
      // match.
      window.setTimeout = new Proxy(window.setTimeout, {
        apply: (start, page, [run, ms, ...values]) =>
          Reflect.apply(start, page, [run, ms === graceMs ? patienceMs : ms, ...values]),
      });
    },
    [VERSUS_CONNECTION_LOSS_GRACE_MS, PATIENCE.timeout],
  );
}

const sentFrames = (page: Page) => page.evaluate(() => window.sentFrames);
const isConnected = (page: Page) =>
  page.evaluate(() => (window as unknown as OnlineWindow).QuorravelVersusLobby.connected());

/** Waits until the rival's board shows something, and has moved on since. */
async function seesRival({ page }: PlayerPage): Promise<void> {
  const sequence = () =>
    page.evaluate(() => {
      // A missing board and one without entities both count as 0, so that an empty picture isn't
      // taken for the rival's play.
      const board = (window as unknown as OnlineWindow).QuorravelVersusLobby.stream.state();
      return board?.entities.size ? board.sequence : 0;
    });
  await expect.poll(sequence, PATIENCE).toBeGreaterThan(0);
  const first = await sequence();
  // With 12 as the first number, 0 and 12 keep it waiting and 13 ends it. The 0 is excluded
  // because a board that has gone empty also differs from 12 without having moved on.
  await expect.poll(async () => ![0, first].includes(await sequence()), PATIENCE).toBe(true);
}

/** Far more than the links of an unsteered board take. */
const BLOW = 6000;

/** The target feels the blow, and the attacker is told what life is left. */
async function strikes(attacker: PlayerPage, target: PlayerPage): Promise<void> {
  const health = () => target.page.evaluate(() => window.QuorravelTest.game._deathmatchRunState.health);
  // Until the attacker's page has an entry for the target this is undefined, which fails the
  // check, and the poll asks again.
  const toldHealth = () =>
    attacker.page.evaluate(
      (id) => window.QuorravelTest.game._versusLiveRankByPlayer.get(id)?.health,
      target.sub,
    );
  // Read before the blow: from 20,000 the target must come down to 14,000 or less. It may be less,
  // as the board's own links can take some meanwhile.
  const left = (await health()) - BLOW;
  await attacker.page.evaluate((blow) => window.QuorravelTest.game._sendDeathmatchDamage(blow), BLOW);
  await expect.poll(health, PATIENCE).toBeLessThanOrEqual(left);
  await expect.poll(toldHealth, PATIENCE).toBeLessThanOrEqual(left);
}

/** Notes the pieces of the match as they come. */
async function watchPieces({ page }: PlayerPage): Promise<(count: number) => Promise<unknown[]>> {
  // Gives a handle to a map that stays in the page and goes on filling after this call has
  // returned.
  const seen = await page.evaluateHandle(() => {
    const { _gameBoard: board, _runMode: mode } = window.QuorravelTest.game;
    // The piece itself is the key, so two pieces of one type make two entries, and the map keeps
    // the order in which they came.
    const pieces = new Map<object, unknown>();
    const look = () => {
      // Pieces of a solo game are left out, so the watch can begin before the match does.
      if (mode.versus && mode.running && board.current && !pieces.has(board.current)) {
        pieces.set(board.current, board.current.type);
      }
      requestAnimationFrame(look);
    };
    look();
    return pieces;
  });
  return async (count) => {
    // For a count of 4 it waits for the first piece, then drops three times, each time waiting
    // until the next has been noted.
    for (let known = 0; known < count; known++) {
      // A piece that is dropped before it was seen would be missing.
      if (known > 0) await page.keyboard.press('Space');
      await page.waitForFunction(([pieces, known]) => pieces.size > known, [seen, known] as const, PATIENCE);
    }
    // More pieces may have come meanwhile, and both players' lists must have the same length to be
    // compared.
    return seen.evaluate((pieces, count) => [...pieces.values()].slice(0, count), count);
  };
}

/**
 * Gathers plain values that can be compared before and after a match. Pieces on the grid are
 * reduced to their types, and the canvas's place shows whether the layout has come back too.
 */
const soloGame = (page: Page) =>
  page.evaluate(() => {
    const { game } = window.QuorravelTest;
    const { grid, current } = game._gameBoard;
    return {
      mode: { versus: game._runMode.versus, paused: game._runMode.paused },
      grid: grid.map((row) => row.map((cell) => cell?.type)),
      piece: [current?.type, current?.col, current?.vy],
      next: game._nextPieceChoices.type,
      score: game._runProgress.score,
      boardX: document.getElementById('game-canvas')?.getBoundingClientRect().x,
    };
  });

/** The lobby opens with its search field selected. */
async function walkToButtonAndBack(page: Page): Promise<void> {
  for (const key of ['ArrowRight', 'ArrowLeft']) await page.keyboard.press(key);
}

/** The lobby is drawn anew at any moment, and a locator would find its elements before it reads their styles. */
const ringedControls = (page: Page): Promise<string[]> =>
  page.evaluate(() =>
    [...document.querySelectorAll('.vs-lobby *')]
      .filter((node) => getComputedStyle(node).outlineStyle !== 'none')
      .map(({ className }) => className),
  );

describe('over the data channel', () => {
  const online = useOnlineGame(SERVICE);

  test(
    'two players become friends, race through a world with the same pieces, and are rated',
    async () => {
      const record = { score: 700, name: 'Ana', world: 1, level: 2, cause: 'overflow', durationSeconds: 90 };
      const waiting = JSON.stringify([{ id: 'offline', queuedAt: Date.now(), payload: record }]);
      const [ana, ben] = await Promise.all([
        online().open('Ana', { prepare: countFrames, stored: { qv_pending_highscores_v1: waiting } }),
        online().open('Ben', { prepare: countFrames }),
      ]);
      // A record that was made offline goes out when the page starts.
      const board = async () =>
        (await online().as('Ana').get('/highscores/top?worldId=campaign')).body.scores;
      // Polled because the page sends the record in its own time. The id shows that it was entered
      // under Ana's account.
      await expect.poll(board, PATIENCE).toMatchObject([{ userSub: ana.sub, score: 700 }]);

      await Promise.all([openLobby(ana.page), openLobby(ben.page)]);
      await press(ana.page, `${rowOf(ben)} [data-action="request"]`);
      await press(ben.page, `${rowOf(ana)} [data-action="accept"]`);
      await ana.page.waitForSelector(`${rowOf(ben)} .vs-friend-indicator`, PATIENCE);

      // The rules are chosen before the invitation. The synchronized sequence is what lets the
      // pieces be compared below.
      await chooseRules(ana.page, [...RULES.world, '[data-sequence-mode="synchronized"]']);
      await invite(ana, ben);
      // The watch starts before the match, so that the first piece can't slip by.
      const watched = await Promise.all([watchPieces(ana), watchPieces(ben)]);
      await startMatch(ana, ben);
      expect((await challengeOf(ben.page))?.rules).toMatchObject({ campaignRaceMode: 'world' });
      const [anas, bens] = await Promise.all(watched.map((pieces) => pieces(4)));
      // Two lists that are equally short, or both empty, would pass the comparison that follows.
      expect(anas).toHaveLength(4);
      expect(bens).toEqual(anas);

      // Once each has seen the other's board move, frames must have been sent, so the counts below
      // mean something.
      await Promise.all([seesRival(ana), seesRival(ben)]);
      for (const { page } of [ana, ben]) {
        expect(await sentFrames(page)).toEqual({ channel: expect.toSatisfy((sent) => sent > 0), socket: 0 });
      }

      await winLevel(ana.page);
      await ben.page.evaluate(() => window.QuorravelTest.game.triggerGameOver());
      // What one wins the other loses: both begin at 300, and 16 points change hands.
      for (const [{ page }, outcome, rating] of [
        [ana, 'won', '300 → 316'],
        [ben, 'lost', '300 → 284'],
      ] as const) {
        const result = { outcome, text: expect.stringContaining(rating) };
        // The panel is read again until it fits, as the rating may appear after the outcome.
        await expect.poll(() => resultOf(page), PATIENCE).toEqual(result);
      }

      await ana.page.keyboard.press('Enter');
      // Ana's lobby must show Ben's new rating, not the one from before the match.
      await ana.page.waitForSelector(`.versus-lobby-open ${rowOf(ben)}:has-text("284")`, PATIENCE);
      expect([...ana.errors, ...ben.errors]).toEqual([]);
    },
    SLOW_TEST_MS,
  );
});

describe('over the socket alone', () => {
  // Who goes soon after the service came back would otherwise call off the match instead of losing it.
  const timings = { ...SERVICE.timings, forgivenMs: 0 };
  // The shorter launch time is spread into the new timings, since this object replaces the shared
  // one as a whole.
  const online = useOnlineGame({ ...SERVICE, timings, transport: 'socket' });

  test(
    'a deathmatch outlives the service, is lost by closing the page, and gives the solo game back',
    async () => {
      const [ana, ben] = await Promise.all([
        online().open('Ana', { prepare: countFramesAndWait }),
        online().open('Ben', { prepare: countFramesAndWait }),
      ]);
      await openLobby(ana.page);
      await walkToButtonAndBack(ana.page);
      // Exactly one control in the lobby may have an outline: the search field, to which the keys
      // have returned.
      expect(await ringedControls(ana.page)).toEqual(['vs-search']);
      await chooseRules(ana.page, RULES.deathmatch);
      await chooseMode(ben.page, '2');
      await startFromMap(ben.page);
      await untilPieceFalls(ben.page);
      // Ben's solo game gets some play of its own before the invitation interrupts it.
      await send(ben.page, playBadly);
      await playUntil(ben.page, 'piece');

      await invite(ana, ben);
      // Taken between the invitation and the start: accepting has paused the solo game, and the
      // match hasn't replaced it yet.
      const interrupted = await soloGame(ben.page);
      expect(interrupted.mode).toEqual({ versus: false, paused: true });
      await startMatch(ana, ben);
      await ana.page.waitForSelector('.versus-opponent-stats-name:text("Ben")', PATIENCE);
      await strikes(ana, ben);

      // The socket goes, and with it the requests of that time.
      await online().stopService();
      // The listener is set before the poll, so that a request which fails during the poll isn't
      // missed. It is awaited afterwards.
      const lost = ben.page.waitForEvent('requestfailed', PATIENCE);
      await expect.poll(() => isConnected(ben.page), PATIENCE).toBe(false);
      await lost;
      await online().restartService();
      // Both pages have to be back before the next blow, which needs the attacker's and the
      // target's connection alike.
      for (const { page } of [ana, ben]) await expect.poll(() => isConnected(page), PATIENCE).toBe(true);
      // This time Ben strikes, so after the restart damage and health are shown to travel the
      // other way too.
      await strikes(ben, ana);
      expect((await challengeOf(ben.page))?.state).toBe('started');
      // Without a channel there is no live picture: boards never go through the service.
      expect(await sentFrames(ana.page)).toEqual({ channel: 0, socket: 0 });

      // Lets the page's handlers for leaving run, as when a player closes the tab. The call
      // doesn't wait until the page is gone, but resultOf waits for the outcome on Ben's side.
      await ana.page.close({ runBeforeUnload: true });
      expect((await resultOf(ben.page)).outcome).toBe('won');
      await ben.page.keyboard.press('Enter');
      // Grid, piece, next piece, score and place must be as in the snapshot, and the game still
      // paused. It is polled because the change back takes the page some time.
      await expect.poll(() => soloGame(ben.page), PATIENCE).toEqual(interrupted);
      expect([...ana.errors, ...ben.errors]).toEqual([]);
    },
    SLOW_TEST_MS,
  );
});
