/*
 * Measures in a headless Chromium what single frames of the game cost and how much of the page's
 * thread three expert bots take. One page serves all the figures in turn: the menu, a game in the
 * page, the bots beside it, and last a headless game. For frames, the counts come from the bench
 * that is injected into the page, and the time comes from the browser's devtools. The order
 * matters, since the bench stops the game's own frame loop whenever it plays, and the headless
 * game takes the place of the page's game in the global that the helpers reach it through.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type CDPSession, chromium, type Page } from 'playwright-core';
import type { CampaignData } from '../app/scripts/campaign/campaign-data-types';
import { normalizeVersusRules } from '../app/scripts/rules/versus/versus-rules';
import type { Challenge } from '../app/scripts/rules/wire/challenge';
import type { BotPacket } from '../app/scripts/versus/bots/runner-packets';
import { project } from '../tools/project.ts';
import { bundleFixture } from './bundle.fixture';
import type { FrameBench, FrameCounts, Situation } from './frame.fixture';
import { enterMenu, PATIENCE, SMALL_WINDOW, untilPieceFalls } from './played-game.fixture';
import type { RuntimeBench } from './runtime.fixture';

declare global {
  interface Window {
    frameBench: FrameBench;
  }
}

export interface FrameCost extends FrameCounts {
  /** Of the page's thread on its core, for one frame. Time in which the machine did other things isn't in it. */
  milliseconds: number;
}

export interface FrameCosts {
  menu: FrameCost;
  page: Record<'idle' | 'busy', FrameCost>;
  /** A game that nobody sees: an opponent of the computer's. */
  headless: Record<'idle' | 'busy', FrameCost>;
  /** Of the page's thread, from 0 to 1, that three expert bots take in a deathmatch. */
  expertsShare: number;
}

/**
 * Steps of the game's own clock, not waiting time. The bench makes at most 600 frames in one go,
 * which is 10 s of play at this step and 20 s at the headless one.
 */
const PAGE_FRAME_MS = 1000 / 60;
const HEADLESS_FRAME_MS = 1000 / 30;
const EXPERT = 'bot:expert';
/**
 * Real seconds, unlike the frame steps: the length of the wait and also the divisor of the share.
 */
const EXPERTS_SECONDS = 15;
/** Rows that stay free for the piece. */
const FREE_ROWS = 3;

/** The campaign with the largest board for its first level, full of blocks of which no two alike touch. */
async function fullBoardCampaign(): Promise<CampaignData> {
  // Changed only in memory. The page gets it through a route, and the data on disk stay as they
  // are.
  const campaign: CampaignData = JSON.parse(
    await readFile(join(project, 'app', 'data', 'campaign.json'), 'utf8'),
  );
  const world = campaign.worlds[0]!;
  const level = world.levels![0]!;
  // The 12 columns and 4 types have to agree with the loop and the symbols below.
  Object.assign(level, { cols: 12, maxTypes: 4, missions: [{ kind: 'simple', count: 9999 }] });
  const symbols = ['diamond', 'cross', 'circle', 'emerald'];
  const cells: Record<string, string> = {};
  // Fills rows 3 to 13, which makes 132 blocks under the three free rows.
  for (let row = FREE_ROWS; row < 14; row++) {
    // A step to the right moves the index by 1, a step down by 2, a diagonal one by 1 or 3, so no
    // neighbour gets the same symbol. Row 3 starts at 6 % 4 = 2, a circle, with an emerald beside
    // it and a diamond below.
    for (let col = 0; col < 12; col++) cells[`${row},${col}`] = symbols[(row * 2 + col) % symbols.length]!;
  }
  // The cells of other levels are kept; only the entry of this world and level is replaced.
  campaign.cells = { ...campaign.cells, [`${world.id}:${level.id}`]: cells };
  return campaign;
}

/**
 * A match already under way, with all players alive in round 1, so a runner can play at once. The
 * first of the roster is the host, and the seed is the same for every runner.
 */
const deathmatchOf = (roster: string[]): Challenge => ({
  id: 'bench',
  revision: 1,
  state: 'started',
  gameMode: 'versus',
  createdAt: 0,
  host: { id: roster[0], name: '', avatar: '', elo: 0, piece: 'pawn' },
  participants: [],
  roster,
  rules: normalizeVersusRules({ missionsMode: 'deathmatch' }),
  content: null,
  preflight: false,
  match: {
    pieceSeed: 1,
    controlsGuide: { required: false, closed: true },
    players: roster.map((id) => ({
      id,
      name: id,
      status: 'alive',
      score: 0,
      finishedLevels: 0,
      completedLevels: 0,
      eloAtStart: 0,
    })),
    world: { round: 1, phase: 'playing', id: 'deathmatch', mode: 'deathmatch', readyIds: [], completed: [] },
  },
});

/**
 * Resolves before the level runs, because the launch isn't awaited. Callers have to wait for the
 * falling piece themselves.
 */
const startLevel = (page: Page) =>
  page.evaluate(() => {
    const { game } = window.QuorravelTest;
    game._languagePreferences.tipsEnabled = false;
    void game._launchPreparedGameplay({ startLevel: 1, options: { skipIntro: true } });
  });

/**
 * A running total in seconds, of use only as the difference of two readings. The session must have
 * enabled the Performance domain before.
 */
const threadSeconds = async (devtools: CDPSession) => {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'ThreadTime')!.value;
};

/**
 * The frames are played back to back without waiting for a screen, so the thread time between the
 * two readings is work and not idling.
 */
async function measure(page: Page, situation: Situation, frameMs: number): Promise<FrameCost> {
  const play = () =>
    page.evaluate(([of, ms]) => window.frameBench.play(window.QuorravelTest.game, of, ms), [
      situation,
      frameMs,
    ] as const);
  // The engine first has to see what is worth its while. A busy game ends one day, and follows an idle one.
  if (situation !== 'busy') await play();
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  const before = await threadSeconds(devtools);
  const counts = await play();
  const seconds = (await threadSeconds(devtools)) - before;
  await devtools.detach();
  // Divides by the frames really played, which are fewer than 600 if the game ends early: 0.9 s
  // over 600 frames gives 1.5 ms.
  return { ...counts, milliseconds: (seconds * 1000) / counts.frames };
}

/** Plays in a test build of the page and counts what its frames cost. */
export async function measureFrames(
  address: string,
  executablePath: string,
  show: (state: string) => void,
): Promise<FrameCosts> {
  // Without precise memory figures Chromium reports the heap size in coarse steps, too rough for
  // the bytes of a few frames.
  const browser = await chromium.launch({
    executablePath,
    args: [
      '--no-sandbox',
      '--use-angle=swiftshader',
      '--enable-unsafe-swiftshader',
      '--mute-audio',
      '--enable-precise-memory-info',
    ],
  });
  try {
    const context = await browser.newContext(SMALL_WINDOW);
    const campaign = await fullBoardCampaign();
    // Has to stand before the page is opened, or the game would load its ordinary campaign.
    await context.route('**/data/campaign.json', (route) => route.fulfill({ json: campaign }));
    // An init script runs before the page's own, so the clock and the WebGL calls are already
    // replaced when the game first uses them.
    await context.addInitScript({ content: await bundleFixture('frame.fixture.ts') });
    const page = await context.newPage();
    await page.goto(address);
    show('the menu');
    await enterMenu(page);
    const menu = await measure(page, 'menu', PAGE_FRAME_MS);
    // Measuring the menu has stopped the scheduler. Without this restart no frame would bring the
    // level to its first falling piece.
    await page.evaluate(() => {
      const { game } = window.QuorravelTest;
      game._appFrameScheduler.start(game.loop);
    });

    show('a game in the page');
    await startLevel(page);
    await untilPieceFalls(page);
    const idle = await measure(page, 'idle', PAGE_FRAME_MS);
    const busy = await measure(page, 'busy', PAGE_FRAME_MS);

    show('three experts');
    const expertsShare = await measureExperts(page);

    show('a headless game');
    const headless = await measureHeadless(page);
    return { menu, page: { idle, busy }, headless, expertsShare };
  } finally {
    await browser.close();
  }
}

/** In real time, beside a game that stands still: each in a deathmatch of its own, and watched by its rival. */
async function measureExperts(page: Page): Promise<number> {
  // A handle leaves the runners in the page, where the wait and the closing below still need them.
  const experts = await page.evaluateHandle(
    ([challenge, botId]) =>
      [0, 1, 2].map(() => {
        const seen = { blocks: 0 };
        // The callback uses the runner that this call returns, so the ready packet must not arrive
        // before the call is over.
        const runner = window.QuorravelTest.game._botRuntimeHost.createRunner(botId, (packet) => {
          const message = packet as BotPacket;
          const envelope = { source: message.source, challengeId: challenge.id, botId };
          // Keeps the highest number seen, so blocks that break don't undo the progress waited for
          // below.
          if (message.type === 'status') seen.blocks = Math.max(seen.blocks, message.summary?.occupied ?? 0);
          if (message.type !== 'ready') return;
          runner?.postMessage({ ...envelope, type: 'state', challenge, serverNow: Date.now() });
          runner?.postMessage({ ...envelope, type: 'observe', observed: true });
        });
        return { runner, seen };
      }),
    [deathmatchOf(['ana', EXPERT]), EXPERT] as const,
  );
  // Starting up isn't measured: the clock runs only once each bot has had at least two blocks on
  // its board.
  await page.waitForFunction((all) => all.every(({ seen }) => seen.blocks > 1), experts, {
    ...PATIENCE,
    polling: 250,
  });

  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  const before = await threadSeconds(devtools);
  await page.waitForTimeout(EXPERTS_SECONDS * 1000);
  const seconds = (await threadSeconds(devtools)) - before;
  await devtools.detach();
  // Runners left open would go on using the thread during the headless measurement.
  await experts.evaluate((all) => {
    for (const { runner } of all) runner?.close();
  });
  // 1.5 s of thread time in 15 s gives a share of 0.1.
  return seconds / EXPERTS_SECONDS;
}

async function measureHeadless(page: Page): Promise<FrameCosts['headless']> {
  // Only now: it keeps account of every timer, which the other figures would show.
  await page.evaluate(await bundleFixture('runtime.fixture.ts'));
  await page.evaluate(async () => {
    const { runtimeBench } = window as unknown as { runtimeBench: RuntimeBench };
    const environment = await runtimeBench.createBotEnvironment();
    await window.QuorravelTest.createRuntime(environment.overrides);
    // From here on the helpers, which look the game up by this name, play the headless one.
    window.QuorravelTest = environment.window.QuorravelTest;
  });
  await startLevel(page);
  await page.waitForFunction(() => {
    const { _runMode: mode, _gameBoard: board } = window.QuorravelTest.game;
    return mode.running && !mode.paused && board.current;
  });
  const idle = await measure(page, 'idle', HEADLESS_FRAME_MS);
  return { idle, busy: await measure(page, 'busy', HEADLESS_FRAME_MS) };
}
