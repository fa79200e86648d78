/*
 * Plays one long road through the game in a single test: title, menu, map, a level, the next
 * level, leaving and resuming, losing, rankings and a new start. Each station waits for its screen
 * and most leave a numbered picture. The order matters, because each part goes on from the state
 * that the one before it left. Errors from the whole browser context are gathered on the way and
 * checked at the end.
 */
import { mkdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import type { BrowserContext, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { project } from '../tools/project.ts';
import { useBrowser } from './browser.fixture';
import { holdBack } from './page.fixture';
import { chooseMode, enterMenu, PATIENCE, seedChance } from './played-game.fixture';
import { playBadly, playUntil, playWell, send } from './played-level.fixture';

const SCREENSHOTS = join(project, 'e2e', 'screenshots');
const WINDOW = { width: 960, height: 540 };
/** Until its pictures are there, the map only takes back keys. */
const READY_MAP = '#campaign-worlds-screen:not(.is-loading-art)';

const openGame = useBrowser();

const isOpen = (page: Page, selector: string) => page.waitForSelector(selector, PATIENCE);
/** Waits until the element has faded in with all around it, its pictures have come and nothing in it still enters. */
const untilSeen = (page: Page, selector: string) =>
  page.waitForFunction(
    (wanted) => {
      const element = document.querySelector(wanted);
      if (!element?.checkVisibility({ visibilityProperty: true })) return false;
      // Computed opacity doesn't include that of the ancestors, so each of them is asked. The
      // limit is a little below 1, so a fade that is all but done passes.
      for (let around: Element | null = element; around; around = around.parentElement) {
        if (Number(getComputedStyle(around).opacity) < 0.99) return false;
      }
      // An animation that repeats forever has an infinite end time. It is left out, or the wait
      // could never end.
      const enters = (animation: Animation) =>
        animation.playState === 'running' && Number.isFinite(animation.effect?.getComputedTiming().endTime);
      // A lazy picture out of view may never load, so it isn't waited for.
      const isPending = (picture: HTMLImageElement) => !picture.complete && picture.loading !== 'lazy';
      return (
        !element.getAnimations({ subtree: true }).some(enters) &&
        ![...element.querySelectorAll('img')].some(isPending)
      );
    },
    selector,
    PATIENCE,
  );

const level = (page: Page) => page.evaluate(() => window.QuorravelTest.game._runProgress.level);
const cards = (page: Page) =>
  page.evaluate(() => window.QuorravelTest.game._cardState.activeCards.map(({ id }) => id));
/**
 * Adds up progress over all current missions, so it is above 0 as soon as one of them has moved.
 */
const missionsDone = (page: Page) =>
  page.evaluate(() =>
    window.QuorravelTest.game._missionState.currentMissions.reduce(
      (sum, { completed }) => sum + completed,
      0,
    ),
  );

test('the road from the title through a level to the next, away and back, and to a new start', async () => {
  // Pictures of an earlier run go first, so none of them can pass for one of this run.
  rmSync(SCREENSHOTS, { recursive: true, force: true });
  mkdirSync(SCREENSHOTS, { recursive: true });
  let stations = 0;
  async function keep(page: Page, name: string, shows?: string): Promise<unknown> {
    if (shows) await untilSeen(page, shows);
    // Numbers have two digits so that names sort in order: the first is "01-loading.jpg".
    const path = join(SCREENSHOTS, `${String(++stations).padStart(2, '0')}-${name}.jpg`);
    return page.screenshot({ path, quality: 88, ...PATIENCE });
  }

  const faults: string[] = [];
  // Kept so that a second page can open later in the same context, with the same stored data.
  let player!: BrowserContext;
  let { page } = await openGame({ viewport: WINDOW }, '', async (context) => {
    player = context;
    // Runs in each page of the context before its own scripts, so the page opened later is seeded
    // too.
    await context.addInitScript(seedChance, 3);
    context.on('weberror', (error) => faults.push(String(error.error().stack)));
    context.on('console', (line) => {
      // A start or a level that had to be mended by itself is a fault too.
      if (line.type() === 'error' || /recover/i.test(line.text())) faults.push(line.text());
    });
    // The loading screen would be gone before its picture is taken.
    const letLoad = await holdBack(context, '**/assets/blocks/block-base.png');
    // Only for the first page. The held picture is released after the screenshot, so loading can't
    // get past it before.
    context.once('page', async (opening) => {
      await untilSeen(opening, '#loading-spinner.determinate');
      await keep(opening, 'loading');
      letLoad();
    });
  });

  await page.waitForFunction(
    () => window.QuorravelTest && !window.QuorravelTest.game._bootPreloadIsActive(),
    null,
    PATIENCE,
  );
  await keep(page, 'title');
  await enterMenu(page);
  await keep(page, 'menu', '#start-menu');

  await chooseMode(page, '2');
  await isOpen(page, READY_MAP);
  await keep(page, 'map', '#campaign-worlds-screen');
  await page.keyboard.press('Enter');
  await isOpen(page, '.campaign-map-level-title');
  await keep(page, 'departure');
  await isOpen(page, '#creator-level-hint-overlay.active');
  await keep(page, 'hint');
  await page.keyboard.press('Enter');
  await isOpen(page, '#level-intro-overlay');
  await keep(page, 'ready');

  await playUntil(page, 'piece');
  await keep(page, 'first-piece');
  expect(await missionsDone(page)).toBe(0);
  // One piece need not complete a match, so good moves go on until a mission counts something.
  while ((await missionsDone(page)) === 0) {
    await playUntil(page, 'piece');
    await send(page, playWell);
  }

  // The rest of the level is more of the same: a few matches are left, and the next one wins a card.
  await page.evaluate(() => {
    const { _xpState: experience, _missionState: state } = window.QuorravelTest.game;
    // One point short, so the next gain reaches the threshold.
    experience.value = experience.threshold - 1;
    // Leaves at most 3 to do in each mission and never takes progress back: with a count of 10, 1
    // becomes 7 but 8 stays 8.
    for (const mission of state.currentMissions)
      mission.completed = Math.max(mission.completed, mission.count - 3);
  });
  await playUntil(page, 'card');
  await keep(page, 'card-choice', '#xp-modal');
  await page.keyboard.press('Enter');
  await playUntil(page, 'complete');
  await keep(page, 'level-complete');

  await page.keyboard.press('Enter');
  await isOpen(page, '.campaign-worlds-open');
  await keep(page, 'pawn-moves-on');
  await playUntil(page, 'piece');
  expect(await level(page)).toBe(2);
  await send(page, playWell);
  await playUntil(page, 'piece');
  await page.keyboard.press('Escape');
  await isOpen(page, '#pause-overlay.active');
  await keep(page, 'pause');
  // Noted before the page closes, to compare with the cards after the return.
  const wonCards = await cards(page);

  const address = page.url();
  // Lets the page's handlers for leaving run, as when a player closes the tab.
  await page.close({ runBeforeUnload: true });
  page = await player.newPage();
  await page.goto(address);
  await enterMenu(page);
  await chooseMode(page, '2');
  await isOpen(page, '#solo-resume-dialog');
  await keep(page, 'back-again');
  await page.keyboard.press('Enter');
  await playUntil(page, 'piece');
  // The run must resume in the second level with its cards, not begin again.
  expect(await level(page)).toBe(2);
  expect(await cards(page)).toEqual(wonCards);

  await playUntil(page, 'lost', playBadly);
  await keep(page, 'lost');
  expect(await page.locator('#gameover-img-cause').textContent()).not.toBe('');
  await page.keyboard.press('Enter');
  await isOpen(page, '#hs-modal.active :focus');
  await keep(page, 'new-record');
  await page.keyboard.press('Enter');
  await isOpen(page, '.rankings-open');
  await keep(page, 'rankings', '#rankings-body');
  await page.keyboard.press('Backspace');
  await isOpen(page, '#start-screen:not(.rankings-open)');
  await chooseMode(page, '2');
  await isOpen(page, READY_MAP);
  await page.keyboard.press('Enter');
  await playUntil(page, 'piece');
  // After a loss the same way through the menu must start anew at level 1.
  expect(await level(page)).toBe(1);

  // Refused connections are left out of the count. Any other fault fails the test, even if every
  // station was reached.
  expect(faults.filter((fault) => !fault.includes('ERR_CONNECTION_REFUSED'))).toEqual([]);
}, 600_000);
