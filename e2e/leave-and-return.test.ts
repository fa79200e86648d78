import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import { enterMenu, PATIENCE, SMALL_WINDOW } from './played-game.fixture';
import type { RuntimeBench } from './runtime.fixture';

declare global {
  interface Window {
    /** What the page keeps on the GPU, in contexts that are alive. */
    gpuObjects(): Record<string, number>;
    runtimeBench: RuntimeBench;
    /** The last piece that was sent down. */
    sentPiece: unknown;
  }
}

const openGame = useBrowser();

/** Runs in the page before its own scripts. */
function countGpuObjects(): void {
  const contexts = new Map<WebGL2RenderingContext, Record<string, number>>();
  const calls = WebGL2RenderingContext.prototype as unknown as Record<string, (object?: unknown) => unknown>;
  for (const kind of ['Texture', 'Buffer', 'Program', 'VertexArray', 'Framebuffer', 'Renderbuffer']) {
    const create = calls[`create${kind}`]!;
    const remove = calls[`delete${kind}`]!;
    const alive = new WeakSet<object>();
    const add = (context: unknown, change: number) => {
      const counts = contexts.get(context as WebGL2RenderingContext) ?? {};
      counts[kind] = (counts[kind] ?? 0) + change;
      contexts.set(context as WebGL2RenderingContext, counts);
    };
    calls[`create${kind}`] = function () {
      const object = create.call(this) as object;
      alive.add(object);
      add(this, 1);
      return object;
    };
    calls[`delete${kind}`] = function (object) {
      if (object && alive.delete(object as object)) add(this, -1);
      return remove.call(this, object);
    };
  }
  window.gpuObjects = () => {
    const sum: Record<string, number> = { contexts: 0 };
    for (const [context, counts] of contexts) {
      if (context.isContextLost()) {
        contexts.delete(context);
        continue;
      }
      sum.contexts!++;
      for (const [kind, count] of Object.entries(counts)) sum[kind] = (sum[kind] ?? 0) + count;
    }
    return sum;
  };
}

/** Plays the first level for a moment, and leaves it with a piece in the air. */
async function visitGame(page: Page): Promise<void> {
  await page.evaluate(() => {
    const { game } = window.QuorravelTest;
    game._languagePreferences.tipsEnabled = false;
    void game._launchPreparedGameplay({ startLevel: 1, options: { skipIntro: true } });
  });
  const untilPiece = () =>
    page.waitForFunction(
      () => {
        const { _runMode: mode, _gameBoard: board } = window.QuorravelTest.game;
        return mode.running && !mode.paused && board.current && board.current !== window.sentPiece;
      },
      null,
      PATIENCE,
    );
  await untilPiece();
  await page.evaluate(() => {
    const { game } = window.QuorravelTest;
    window.sentPiece = game._gameBoard.current;
    game.startFastDrop();
  });
  await untilPiece();
  await page.evaluate(() => window.QuorravelTest.game.showStartScreen());
  await page.waitForSelector('#start-screen', PATIENCE);
}

/** What is left once the garbage has gone. */
async function takeStock(page: Page) {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  await page.waitForFunction(() => window.gpuObjects().contexts === 1, null, PATIENCE);
  // The menu's cubes bring their textures along as they fall into view: all are to have come.
  await page.evaluate(() => {
    const { game } = window.QuorravelTest;
    const now = performance.now();
    for (let frame = 0; frame < 100; frame++) game.updateStartCubes(now + 100 * frame);
  });
  await devtools.send('HeapProfiler.collectGarbage');
  const { metrics } = await devtools.send('Performance.getMetrics');
  const metric = (name: string) => metrics.find((entry) => entry.name === name)!.value;
  const gpu = await page.evaluate(() => ({
    ...window.gpuObjects(),
    sceneObjects: window.QuorravelTest.game.scene.children.length,
  }));
  // Not the page's own count of them, which has every note of the music in it.
  const listeners = await page.evaluate(() =>
    window.runtimeBench.ledger
      .left()
      .filter((entry) => entry.includes(' on '))
      .sort(),
  );
  await devtools.detach();
  return {
    gpu,
    nodes: metric('Nodes'),
    listeners,
    megabytes: metric('JSHeapUsedSize') / 2 ** 20,
  };
}

test('who plays and leaves ten times leaves nothing behind', async () => {
  const ledger = await bundleFixture('runtime.fixture.ts');
  const { page, errors } = await openGame(SMALL_WINDOW, '', async (context) => {
    await context.addInitScript(countGpuObjects);
    await context.addInitScript({ content: ledger });
  });
  await enterMenu(page);
  // What is made once and kept is there after the first games.
  await visitGame(page);
  await visitGame(page);
  const before = await takeStock(page);
  for (let visit = 0; visit < 8; visit++) await visitGame(page);
  const after = await takeStock(page);

  expect(after.gpu).toEqual(before.gpu);
  expect(after.nodes).toBeLessThan(before.nodes + 20);
  expect(after.listeners).toEqual(before.listeners);
  // The engine's own notes on the code grow for a while; one forgotten board weighs more.
  expect(after.megabytes).toBeLessThan(before.megabytes + 2.5);
  expect(errors.filter((error) => !error.includes('ERR_CONNECTION_REFUSED'))).toEqual([]);
}, 240_000);
