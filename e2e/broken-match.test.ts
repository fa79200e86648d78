/*
 * Covers two ways in which an online match goes wrong for a player who has a solo game running.
 * First a match is launched whose world the page can't load, and the solo game must come back as
 * it was. Then a co-op match does start, the page loses its connection, and the service must end
 * the match. The hosts act through direct calls to the service, so only the invited player has a
 * page.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { act, inboxOf } from '../server/online-play.fixture';
import { installShortContent } from './community.fixture';
import { type PlayerPage, useOnlineGame } from './online.fixture';
import { NOTICE, press } from './online-match.fixture';
import { PATIENCE, SLOW_TEST_MS, untilPieceFalls } from './played-game.fixture';

// The hosts are only lines to the service, which send no heartbeats.
const timings = { launchMs: 300, firstBeatMs: 600_000, beatLeaseMs: 600_000 };
const online = useOnlineGame({ prepare: installShortContent, timings });

/** The host's co-op game with the player, who accepts on the page. Answers its id. */
async function playWith(host: string, { page, sub }: PlayerPage, fields = {}): Promise<string> {
  const client = online().as(host);
  // Made once, outside the poll, so that repeated tries all ask for the same match.
  const id = randomUUID();
  // The extra fields are spread last and may therefore replace the defaults.
  const room = { participants: [sub], gameMode: 'coop', ...fields };
  // Once the service has heard that the player is there and free.
  await expect.poll(async () => (await act(client, id, 'create', room)).status, PATIENCE).toBe(200);
  await press(page, `${NOTICE} [data-action="accept"]`);
  // The host starts only after the page shows the room, which means that the acceptance went
  // through.
  await page.waitForSelector(`${NOTICE}[data-view="room"]`, PATIENCE);
  await act(client, id, 'start');
  // Reports the host's side alone as ready. The player's side has to be reported separately.
  await act(client, id, 'ready_world', { round: 1 });
  return id;
}

declare global {
  interface Window {
    cutConnection(): void;
  }
}

/** An init script. Requests still arrive, but no socket opens again. */
function letConnectionBeCut(): void {
  const sockets: WebSocket[] = [];
  let isCut = false;
  // The page goes on using WebSocket as before, since the Proxy only steps in when a socket is
  // constructed. It must be installed before the page's scripts open their first one.
  window.WebSocket = new Proxy(WebSocket, {
    construct(Socket, [address, ...protocols]) {
      // After the cut a new socket gets a local address at which no connection is expected, so
      // attempts to reconnect fail as well.
      const socket = new Socket(isCut ? 'ws://localhost:4' : address, ...protocols);
      sockets.push(socket);
      return socket;
    },
  });
  window.cutConnection = () => {
    // Set before the sockets are closed, so that a reconnect set off by the closing already finds
    // the connection cut.
    isCut = true;
    for (const socket of sockets) socket.close();
  };
}

/**
 * Three facts that tell one game from another. A copy taken before the match can be compared with
 * one taken after it.
 */
const soloGame = (page: Page) =>
  page.evaluate(() => {
    const { _runMode: mode, _gameBoard: board, _runProgress: progress } = window.QuorravelTest.game;
    return { coop: mode.coop, level: progress.level, piece: board.current?.type };
  });

test(
  'a match that cannot start gives the solo game back, and who loses the connection in co-op forfeits',
  async () => {
    const ana = await online().open('Ana', {
      stored: { qv_tips_enabled: '0' },
      prepare: (context) => context.addInitScript(letConnectionBeCut),
    });
    const { page } = ana;
    // Level 5 sets this game apart from one that was merely started anew. The launch isn't awaited
    // inside the page; the fall of the first piece shows that it is done.
    await page.evaluate(() => {
      void window.QuorravelTest.game._launchPreparedGameplay({ startLevel: 5, options: { skipIntro: true } });
    });
    await untilPieceFalls(page);
    const alone = await soloGame(page);

    // The world that they agreed on can't be loaded.
    await page.route(/public\?worldId=/, (route) => route.abort());
    // The wait is set up before the match is made, as the message could otherwise come before
    // anyone listens.
    const failure = page.waitForEvent('console', {
      ...PATIENCE,
      predicate: (message) => message.text().includes('launch failed'),
    });
    const id = await playWith('Cleo', ana, { content: { type: 'world', id: 'origami-realm' } });
    // The test reports Ana as ready in her name, so the round has both players even though her
    // page lacks the world.
    await act(online().as('Ana'), id, 'ready_world', { round: 1 });
    await failure;
    // Polled, since the solo game may need a moment to come back after the failed launch.
    await expect.poll(() => soloGame(page), PATIENCE).toEqual(alone);

    await playWith('Ben', ana);
    await page.waitForFunction(() => window.QuorravelTest.game._runMode.coop, null, PATIENCE);
    // Read through the host's inbox, because a page without a connection can't tell what the
    // service has decided.
    const state = async () => (await inboxOf(online().as('Ben'))).hosted?.state;
    // Makes sure that the match was running. Without this, a state that was never reached would
    // satisfy the last check too.
    expect(await state()).toBe('started');
    await page.evaluate(() => window.cutConnection());
    await expect.poll(state, PATIENCE).not.toBe('started');
  },
  SLOW_TEST_MS,
);
