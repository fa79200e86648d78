/*
 * Drives the campaign map in a browser with keys, mouse and direct calls, and reads from the page
 * where the pawn stands and what is open. Every test begins with open, which loads an empty
 * document, adds the styles and the bundled bench and shows the map for a given progress. The
 * page's clock stands still except when pass moves it, so steps of an animation can be checked at
 * exact moments. Page and script are shared by all tests, while document and bench are made anew
 * by open.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { beforeAll, describe, expect, test } from 'vitest';
import type { CampaignMapOpenOptions } from '../app/scripts/campaign/map/types';
import { project } from '../tools/project.ts';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type { CampaignMapBench } from './campaign-map.fixture';

declare global {
  interface Window {
    createCampaignMapBench(completed?: number): CampaignMapBench;
    bench: CampaignMapBench;
  }
}

const openGame = useBrowser();
let script = '';
let page: Page;

beforeAll(async () => {
  script = await bundleFixture('campaign-map.fixture.ts');
  ({ page } = await openGame());
  await page.goto('about:blank');
  // The clock has to be installed before the bench runs, so that its timers are made on the
  // controlled clock. It is then halted at one hour.
  await page.clock.install({ time: 0 });
  await page.clock.pauseAt(3_600_000);
});

/** Time passes only here, so that a busy machine changes nothing. */
const pass = (milliseconds: number) => page.clock.runFor(milliseconds);

async function open(completed: number, options: CampaignMapOpenOptions = {}): Promise<void> {
  // A fresh document drops the bench, the listeners and the elements of the test before.
  await page.goto('about:blank');
  await page.setContent('<body style="margin: 0"><div id="start-screen"></div></body>');
  // The real styles are needed, because some tests measure positions and opacity.
  for (const sheet of ['campaign/campaign-map', 'campaign/practice-popover']) {
    await page.addStyleTag({ content: readFileSync(join(project, `app/styles/${sheet}.css`), 'utf8') });
  }
  // A fixed size makes the measurements repeatable. Without transitions, a style has its final
  // value at once.
  await page.addStyleTag({
    content: `#start-screen { position: absolute; width: 1920px; height: 1080px }
    .campaign-map-scenery { display: none } *, ::before, ::after { transition: none !important }
    /* Its end is the one that the page's clock doesn't hold back. */
    .is-denied { animation-duration: 600s !important }`,
  });
  await page.addScriptTag({ content: script });
  await page.evaluate(
    ([count, given]) => {
      window.bench = window.createCampaignMapBench(count);
      // Not awaited: what the map does while opening may depend on the clock, which moves only
      // with the pass below.
      void window.bench.map.openCampaignWorldsScreen(given);
    },
    [completed, options] as const,
  );
  await pass(300);
  // Pictures load in the browser's own time.
  await page.waitForFunction(() => !document.querySelector('.is-loading-art'));
  await pass(100);
}

/**
 * Reads everything in a single evaluate, so the values belong to the same moment.
 */
const facts = () =>
  page.evaluate(() => {
    const levelOf = (selector: string) => {
      // Finds the level dot around an element. Null means that the element is missing or stands on
      // no dot, as the pawn does at the boss.
      const step = document.querySelector(selector)?.closest<HTMLElement>('.campaign-level-dot');
      return step ? Number(step.dataset.globalLevel) : null;
    };
    const { selecting, selectedWorldId, practiceSelectionKind } = window.bench.session;
    return {
      pawn: levelOf('.campaign-player-pawn'),
      open: levelOf('.campaign-level-dot.is-keyboard-open'),
      world: selectedWorldId,
      kind: practiceSelectionKind,
      selecting,
    };
  });

async function press(...keys: string[]): Promise<void> {
  for (const key of keys) {
    await page.keyboard.press(key);
    // Each key gets its own bit of time, so the map has dealt with one before the next arrives.
    await pass(40);
  }
}

describe('in practice', () => {
  test('the keys walk the route, and what opens at a step goes along', async () => {
    // Twelve completed levels make 13 the next one. With eight to a world it is the fifth step of
    // world 2.
    await open(12, { mode: 'practice' });
    expect(await facts()).toMatchObject({ pawn: 13, open: 13, world: 2, kind: 'level' });
    await press('ArrowDown');
    await page.evaluate(() => {
      const button = document.querySelector<HTMLElement>('.is-keyboard-open .practice-level-btn.is-selected');
      // The mark sits on the element itself. If it is still found after the step, the popover was
      // moved and not built anew.
      button!.id = 'kept';
    });
    await press('ArrowLeft');
    expect(await facts()).toMatchObject({ pawn: 12, open: 12 });
    expect(await page.locator('.is-keyboard-open #kept').textContent()).toBe('Practice with upgrades');
    // Level 12 is the fourth of world 2: eight belong to world 1, and 12 - 8 = 4.
    expect(await page.locator('.is-keyboard-open .practice-level-name').textContent()).toBe('Level 2.4');

    // The first key leads from 12 back to 13. The second meets the locked 14, so the pawn stays
    // and that step is marked as denied.
    await press('ArrowRight', 'ArrowRight');
    expect(await facts()).toMatchObject({ pawn: 13, open: 13 });
    expect(await page.locator('.is-denied').getAttribute('data-global-level')).toBe('14');
  });

  test('a world opens above its island, in the top layer', async () => {
    await open(12, { mode: 'practice' });
    await press('Shift+Tab');
    expect(await facts()).toMatchObject({ pawn: 1, open: null, world: 1, kind: 'world' });
    // Long enough for the move to the other world to settle before anything is measured.
    await pass(3000);
    const gap = await page.evaluate(() => {
      const popover = document.querySelector<HTMLElement>('.practice-world-popover:popover-open')!;
      const card = popover.closest('.campaign-world-card')!.getBoundingClientRect();
      // A running animation could shift or scale the box, so it is switched off before the
      // measurement.
      popover.style.animation = 'none';
      const { left, width, bottom } = popover.getBoundingClientRect();
      // The distance between the two centres, then how far the popover's lower edge lies below the
      // top of the card. Expected are 0 and 40, each to within half a pixel.
      return [left + width / 2 - card.left - card.width / 2, bottom - card.top];
    });
    expect(gap).toEqual([expect.closeTo(0, 0), expect.closeTo(40, 0)]);
    // Two steps to the left against one to the right end at the same card, so the map doesn't lead
    // past its first world.
    await press('ArrowRight', 'ArrowLeft', 'ArrowLeft');
    expect(await facts()).toMatchObject({ pawn: 1, open: null, kind: 'world' });

    // The selector asks for an open popover and throws if there is none. An opacity of 0 therefore
    // means hidden but still open.
    const isSeen = () =>
      page.$eval('.practice-world-popover:popover-open', (popover) => getComputedStyle(popover).opacity);
    await page.hover('[data-global-level="2"]');
    expect(await isSeen()).toBe('0');
    // The pointer has to leave the level first, or the redrawn map could be hovered again at once.
    await page.mouse.move(0, 0);
    await page.evaluate(() => window.bench.map.renderCampaignWorldMap());
    expect(await isSeen()).toBe('1');
  });

  test('the pawn comes back from the boss, also onto a map that was opened at his card', async () => {
    // 64 is eight worlds of eight levels, so all of them are completed. World 9 is the boss, at
    // whose card no pawn is shown.
    await open(64, { mode: 'practice', selectedWorldId: 9, selectionKind: 'world' });
    const isSeen = () => page.locator('.campaign-player-pawn').isVisible();
    expect([(await facts()).world, await isSeen()]).toEqual([9, false]);
    await press('ArrowLeft');
    expect([(await facts()).pawn, await isSeen()]).toEqual([64, true]);
  });

  test('a locked step takes the pawn but opens nothing', async () => {
    await open(3, { mode: 'practice' });
    // The event is dispatched directly, without Playwright's checks of whether the element can be
    // clicked.
    await page.locator('[data-global-level="6"] .campaign-level-step').dispatchEvent('click');
    await pass(40);
    expect(await facts()).toMatchObject({ pawn: 6, open: null });
    // With 3 levels completed, 4 is open and 5 is the first locked step. That one is marked, not
    // the 6 that was clicked.
    expect(await page.locator('.is-denied').getAttribute('data-global-level')).toBe('5');
  });
});

test('names from others stay text', async () => {
  await open(0);
  // Were this parsed as markup, it would create an image with a handler. As text it must come back
  // character for character.
  const name = '<img src=x onerror="window.hacked = 1">';
  await page.evaluate((text) => {
    const { content, map } = window.bench;
    // The same text serves as the name of the journey, of its world and of its level, so one value
    // covers all the places checked below.
    content.beginRun({
      isCommunityJourney: true,
      name: text,
      data: { worlds: [{ name: text, levels: [{ id: text }] }] },
    });
    void map.openCampaignWorldsScreen({ mode: 'practice' });
  }, name);
  await pass(100);
  const texts = ['#campaign-worlds-banner', '.campaign-world-name', '.practice-world-popover strong'];
  for (const selector of texts) expect(await page.locator(selector).textContent()).toBe(name);
  // Looks for the attribute itself, so an injected element is found even if its handler hasn't
  // run.
  expect(await page.locator('[onerror]').count()).toBe(0);
});

describe('after a level', () => {
  // Opens the map as it is after a level: the finished one is selected, and the transition leads
  // to the one after it, which the progress already unlocks.
  const advance = (from: number, worldId: number) =>
    open(from, { selectedGlobalLevel: from, selectedWorldId: worldId, transitionToGlobalLevel: from + 1 });

  test('the pawn hops to the next one', async () => {
    await advance(3, 1);
    expect(await facts()).toMatchObject({ pawn: 3, selecting: true });
    await pass(400);
    expect(await facts()).toMatchObject({ pawn: 4, selecting: true });
    await pass(1000);
    expect(await facts()).toMatchObject({ pawn: 4, selecting: false });
  });

  test('a new world is revealed step by step before the pawn enters it', async () => {
    await advance(8, 1);
    // 1670 ms in, all eight steps of the new world are still veiled and the pawn hasn't left level
    // 8.
    await pass(350 + 1220 + 100);
    const veiled = () => page.locator('[data-world-id="2"].is-veiled').count();
    expect([await veiled(), (await facts()).pawn]).toEqual([8, 8]);
    // Another 1215 ms, 2885 in all. Fewer than six veiled steps prove that the reveal is under
    // way; the exact number is left open.
    await pass(780 + 3 * 145);
    expect(await veiled()).toBeLessThan(6);
    // After 870 ms more, 3755 in all, no veil is left and the pawn stands on 9, the first level of
    // world 2.
    await pass(6 * 145);
    expect([await veiled(), (await facts()).pawn]).toEqual([0, 9]);
    await pass(1000);
    expect(await facts()).toMatchObject({ pawn: 9, world: 2, selecting: false });
  });

  test('the last world shows what waits behind it, then the boss shows itself', async () => {
    // 56 is the last level of world 7, so the transition leads to 57, the first of world 8.
    await advance(56, 7);
    await pass(350 + 1220 + 780 + 8 * 145 + 920 + 300);
    // After 4730 ms the pawn has arrived, but selecting still holds, so the sequence isn't over
    // yet.
    expect(await facts()).toMatchObject({ pawn: 57, world: 8, selecting: true });
    await pass(3000);
    expect(await facts()).toMatchObject({ pawn: 57, selecting: false });

    // From the last level the transition leads to the boss, who has no level dot. The pawn's level
    // is therefore null at the end.
    await advance(64, 8);
    await pass(350 + 1220 + 200);
    expect(await page.locator('.campaign-inferno-reveal-image.is-visible').count()).toBe(1);
    await pass(2500);
    expect(await page.locator('.campaign-inferno-reveal-image').count()).toBe(0);
    expect(await facts()).toMatchObject({ pawn: null, world: 9, selecting: false });
  });

  test('the pawn is there at once when the map is drawn anew on its way, and nowhere after a reset', async () => {
    // One hop inside a world and one into a new world, since the second also has a reveal that the
    // redraw cuts short.
    for (const [level, world] of [
      [3, 1],
      [8, 1],
    ] as const) {
      await advance(level, world);
      await pass(500);
      // Redraws 500 ms into the transition. The new elements must show the pawn at its goal
      // instead of waiting for steps meant for the old ones.
      await page.evaluate(() => window.bench.map.renderCampaignWorldMap());
      await pass(2000);
      expect(await facts()).toMatchObject({ pawn: level + 1, selecting: false });
    }
    await advance(8, 1);
    await pass(500);
    await page.evaluate(() => window.bench.map.resetCampaignWorldsScreenState());
    // Longer than the reveal takes in the tests above, so a timer that survived the reset would
    // have shown its effect by now.
    await pass(5000);
    expect(await page.locator('#campaign-worlds-screen').count()).toBe(0);
    // Had the transition gone on, world 2 would have been selected here.
    expect(await page.evaluate(() => window.bench.session.selectedWorldId)).toBe(1);
  });
});

test('the players of a race stand on their levels, and stay the same through every redraw', async () => {
  await open(0);
  const sync = (players: object[], mode = 'campaign_race') =>
    page.evaluate(
      ([list, kind]) => {
        // One name looks like markup and must stay text. The other player has no name, so the pawn
        // falls back to the id.
        const participants = [{ id: 'b', name: '<b>Bo</b>' }, { id: 'c' }];
        const match = { world: { mode: kind, id: 1 }, players: list as never };
        const challenge = { id: 'x', host: { id: 'me', name: 'Me' }, participants, match };
        Object.assign(window, { QuorravelActiveChallenge: challenge });
        window.bench.syncPawns(document, challenge, 'me');
      },
      [players, mode] as const,
    );
  const me = { id: 'me', status: 'alive' };
  // Lists the pawns in document order, which is that of the levels. The element's id is included
  // to tell a kept element from a new one.
  const rivals = () =>
    page.locator('.campaign-peer-pawn').evaluateAll((pawns) =>
      pawns.map((pawn) => {
        const { globalLevel } = pawn.closest<HTMLElement>('.campaign-level-dot')!.dataset;
        return [globalLevel, pawn.textContent, pawn.getAttribute('aria-label'), pawn.id];
      }),
    );

  // A player stands on the level after the completed ones: 1 completed means level 2. Without a
  // count, as for c, it is level 1.
  await sync([me, { id: 'b', status: 'alive', completedLevels: 1 }, { id: 'c', status: 'eliminated' }]);
  expect(await rivals()).toEqual([
    ['1', 'c', 'c died on level 1', ''],
    ['2', '<b>Bo</b>', null, ''],
  ]);
  await page.evaluate(() => {
    // Marks the pawn before the redraw. The mark still being there afterwards proves that the same
    // element was put back.
    document.querySelector('[data-player-id="b"]')!.id = 'kept';
    window.bench.map.renderCampaignWorldMap();
  });
  // A rival who was eliminated by a disconnect gets no pawn, unlike the one above who died on a
  // level.
  const gone = { id: 'c', status: 'eliminated', reason: 'disconnect' };
  await sync([me, { id: 'b', status: 'alive', completedLevels: 2 }, gone]);
  expect(await rivals()).toEqual([['3', '<b>Bo</b>', null, 'kept']]);
  // In a mode that isn't a race the rivals' pawns must go, and no inline style may stay on the
  // player's own.
  await sync([me], 'duel');
  expect(await rivals()).toEqual([]);
  expect(await page.locator('.campaign-player-pawn').getAttribute('style')).toBe('');
});
