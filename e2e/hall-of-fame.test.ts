/*
 * Checks the Hall of Fame, the record prompt and the world scores in a real browser, on a clock
 * that moves only when a test lets it. Bundle and styles are prepared once and one page is shared,
 * but each test gets a fresh document with a new bench in it. The tests act through keys, mouse or
 * the bench, let time pass, and then look at the document or at the list of calls. Waits for
 * selectors and polled checks run in real time and don't move the page's clock.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { project } from '../tools/project.ts';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type { HallOfFameBench } from './hall-of-fame.fixture';

declare global {
  interface Window {
    createHallOfFameBench(): HallOfFameBench;
    fame: HallOfFameBench;
  }
}

const openGame = useBrowser();
let script = '';
let styles = '';
let page: Page;

beforeAll(async () => {
  script = await bundleFixture('hall-of-fame.fixture.ts');
  // Pictures are cut out of the styles, as a blank page has nowhere to load them from.
  styles = ['screens/rankings.css', 'screens/record-prompt.css']
    .map((file) =>
      readFileSync(join(project, 'app', 'styles', file), 'utf8').replace(/url\([^)]*\)/g, 'none'),
    )
    .join('\n');
  ({ page } = await openGame());
  // A page with a game in it may need longer than the clock is let run here.
  await page.goto('about:blank');
  await page.clock.install({ time: 1000 });
  // Time stands still from here, one hour after the epoch, and goes on only through the helper
  // that runs the clock.
  await page.clock.pauseAt(3_600_000);
});

beforeEach(async () => {
  // A new document drops the bench, the markup and the listeners of the test before.
  await page.goto('about:blank');
  // The height of 1080 px is the one that the check of the wall's resting place calculates with.
  await page.setContent(
    '<style>body { margin: 0; height: 1080px }</style><div id="start-screen" class="splash"></div>',
  );
  await page.addStyleTag({ content: styles });
  await page.addScriptTag({ content: script });
  await page.evaluate(() => {
    // Kept on the window because a bench full of functions can't be passed out of the page.
    window.fame = window.createHallOfFameBench();
  });
});

/**
 * Also empties the list, so a call whose result is dropped serves to forget what came before.
 */
const take = () => page.evaluate(() => window.fame.take());
const open = (options = {}) => page.evaluate((given) => window.fame.hall.screen.openRankings(given), options);
const mode = () => page.evaluate(() => window.fame.hall.screen.mode);
/**
 * Looks for the class of an open screen, not for the element, whose removal is checked apart and
 * later.
 */
const isOpen = () => page.locator('.rankings-open').count().then(Boolean);
const scrollTop = () => page.evaluate(() => document.getElementById('rankings-body')!.scrollTop);
/** Time passes frame by frame, and answers arrive. */
const pass = (ms: number) => page.clock.runFor(ms);

describe('a board', () => {
  test('has the first three on the podium, seven on the wall and all others below', async () => {
    await open();
    const ranks = (selector: string) =>
      page.$$eval(`${selector} [data-rank]`, (cards) =>
        cards.map((card) => (card as HTMLElement).dataset.rank),
      );
    // In document order: the first place stands in the middle, between second and third.
    expect(await ranks('.rankings-podium')).toEqual(['2', '1', '3']);
    expect(await ranks('.rankings-elite-wall')).toEqual(['4', '5', '6', '7', '8', '9', '10']);
    // 40 records less 3 on the podium and 7 on the wall.
    expect(await ranks('.rankings-aspirants')).toHaveLength(30);
    expect(await page.locator('.last-record').getAttribute('data-rank')).toBe('20');
  });

  test.each([
    ['survival', 'rankings.empty'],
    ['coop', 'rankings.error'],
  ])('of %s says %s', async (initialMode, text) => {
    // Survival has 0 records and coop has null, which makes its fetch fail; the two must not read
    // alike.
    await open({ initialMode });
    expect(await page.locator('#rankings-body').textContent()).toBe(text);
  });
});

test('a board takes up the language that comes with the settings of the player', async () => {
  await open();
  // Only the attribute changes and nothing is called, so the open screen has to notice it by
  // itself.
  await page.evaluate(() => {
    document.documentElement.lang = '-es';
  });
  await page.waitForSelector('.rankings-elite-title:text-is("rankings.elite-es")');
  // The player's latest record must still be marked after the texts have changed.
  expect(await page.locator('.last-record').getAttribute('data-rank')).toBe('20');
});

describe('left alone, it', () => {
  test('glides down, rests at the wall of honour, and goes on to the next board', async () => {
    // With 12 records only two are left below the wall, so the board is short enough to be passed
    // within the 20 s of this test.
    await page.evaluate(() => {
      window.fame.boards.campaign = 12;
    });
    await open();
    await pass(3000);
    // Still at the top after 3 s, but more than 200 px down after 5 s.
    expect(await scrollTop()).toBe(0);
    await pass(2000);
    expect(await scrollTop()).toBeGreaterThan(200);
    await pass(8000);
    const resting = await scrollTop();
    const centre = await page.$eval('.rankings-elite-wall', (wall) => {
      const { top, height } = wall.getBoundingClientRect();
      return top + height / 2;
    });
    // The middle of the wall has to rest at 56.5 % of the height, 610.2 px, give or take 2.
    expect(Math.abs(centre - 0.565 * 1080)).toBeLessThan(2);
    await pass(1000);
    // It may still rest or have gone on, but it must not go back.
    expect(await scrollTop()).toBeGreaterThanOrEqual(resting);
    await pass(6000);
    expect(await mode()).toBe('survival');
  });

  test('stops for the player, and goes on from there 5 s later', async () => {
    await open();
    // The wheel acts on what lies under the mouse, so the mouse has to be over the board first.
    await page.mouse.move(900, 600);
    await page.mouse.wheel(0, 100);
    await pass(1000);
    const reached = await scrollTop();
    // More than the 100 px that the wheel was turned by.
    expect(reached).toBeGreaterThan(150);
    await pass(3500);
    // 4.5 s after the wheel nothing has moved; the next second passes the 5 s.
    expect(await scrollTop()).toBe(reached);
    await pass(1000);
    expect(await scrollTop()).toBeGreaterThan(reached);
  });

  test('lights what is under the mouse only while the mouse is seen', async () => {
    await open();
    const other = page.locator('.rankings-mode-option:not(.is-selected)').first();
    const colour = () => other.evaluate((option) => getComputedStyle(option).backgroundColor);
    const unlit = await colour();
    await other.hover();
    // Polled in real time, because the paused clock doesn't drive the browser's styling.
    await expect.poll(colour).not.toBe(unlit);
    // The mouse itself stays where it is; only the class says that it is hidden.
    await page.evaluate(() => document.documentElement.classList.add('cursor-hidden'));
    await expect.poll(colour).toBe(unlit);
  });

  test('shows a world’s board for as long as anyone looks', async () => {
    // The tags in the name must come out as plain text. Taken as markup, they would be missing
    // from the title below.
    await open({ initialMode: 'community', communityWorld: { worldId: 'w1', name: '<b>Isle</b>' } });
    expect(await page.locator('.rankings-board-title').textContent()).toBe('rankings.topScores <b>Isle</b>');
    await pass(6000);
    const reached = await scrollTop();
    expect(reached).toBeGreaterThan(200);
    await pass(15_000);
    expect(await mode()).toBe('community');
    // After 21 s it has gone back up instead of on to another board.
    expect(await scrollTop()).toBeLessThan(reached);
    await page.keyboard.press('ArrowLeft');
    await page.evaluate(() => window.fame.hall.screen.closeRankings());
    // In spite of the arrow key, closing leads back to the world it was opened with.
    expect((await take()).at(-1)).toBe('returnToCommunity w1');
  });
});

describe('the keys', () => {
  test('walk around the boards, and ask for none twice', async () => {
    await open();
    await take();
    await page.keyboard.press('ArrowLeft');
    await page.keyboard.press('ArrowLeft');
    await pass(600);
    expect(await mode()).toBe('classic');
    // Two presses but one confirmation: the second comes while the boards are still changing and
    // adds nothing.
    expect(await take()).toEqual(['confirm']);
    await page.keyboard.press('ArrowRight');
    await pass(600);
    expect(await mode()).toBe('scores');
    expect(await page.locator('[aria-pressed="true"]').getAttribute('data-mode')).toBe('scores');
  });

  test('reach every world of the community, and lead back', async () => {
    await open({ initialMode: 'community' });
    const focused = () => page.evaluate(() => (document.activeElement as HTMLElement).dataset.worldId);
    const isUnderHint = () =>
      page.evaluate(() => {
        const hint = document.querySelector('.rankings-esc-hint')!.getBoundingClientRect();
        return document.activeElement!.getBoundingClientRect().bottom > hint.top;
      });
    // The 12 worlds stand in rows of four, so down leads from w2 to w6 and w10. Up from the first
    // row leaves the worlds, hence undefined, and the next step down starts at w1 and not at w2.
    for (const [key, world] of [
      ['ArrowDown', 'w1'],
      ['ArrowRight', 'w2'],
      ['ArrowDown', 'w6'],
      ['ArrowDown', 'w10'],
      ['ArrowUp', 'w6'],
      ['ArrowUp', 'w2'],
      ['ArrowUp', undefined],
      ['ArrowDown', 'w1'],
    ] as const) {
      await page.keyboard.press(key);
      // The key is compared along with the world, so a failure tells which step went wrong.
      expect([key, await focused()]).toEqual([key, world]);
      expect([world, await isUnderHint()]).toEqual([world, false]);
    }
    // The walk ends on w1, the one world that the bench has records for.
    await page.keyboard.press('Enter');
    await page.waitForSelector('.rankings-podium');
    // The first closing leads from the world's board back to the list, the second out of the hall.
    await page.evaluate(() => window.fame.hall.screen.closeRankings());
    await page.waitForSelector('.rankings-worlds');
    await page.evaluate(() => window.fame.hall.screen.closeRankings());
    expect(await isOpen()).toBe(false);
  });
});

test('a controller steers it, and nothing behind it', async () => {
  const poll = (tilt: number, pressed: number | null = null) =>
    page.evaluate(
      ([axis, button]) => {
        // The button is set before the poll, since the bench compares each index with it during
        // the call.
        window.fame.pad.pressed = button;
        return window.fame.hall.screen.handleGamepad({ axes: [0, axis] } as unknown as Gamepad);
      },
      [tilt, pressed] as const,
    );
  // While the hall is closed the input isn't taken, so it is left to others.
  expect(await poll(1)).toBe(false);
  await open();
  await take();
  expect(await poll(0, 15)).toBe(true);
  // Button 15 is right on the direction pad of a standard controller. It is passed on as a key,
  // which the bench only writes down, so the board stays.
  expect(await take()).toEqual(['key ArrowRight']);
  // A full tilt lies beyond the dead zone of 0.42, and this one poll has to set off the scrolling.
  expect(await poll(1)).toBe(true);
  await pass(400);
  expect(await scrollTop()).toBeGreaterThan(100);
});

test('after a record it returns to the menu, unless somebody is at it', async () => {
  const openAfter = (record: string) =>
    page.evaluate((name) => window.fame.hall.screen.openRankingsAfterRecord(name), record);
  // A record on something that isn't a board of the hall is turned down with false.
  expect(await openAfter('a world')).toBe(false);
  expect(await openAfter('campaign')).toBe(true);
  await pass(9000);
  // The key at 9 s starts the 10 s anew: the hall is still open 9 s later and closed after 10.5 s.
  await page.keyboard.press('ArrowDown');
  await pass(9000);
  expect(await isOpen()).toBe(true);
  await pass(1500);
  expect(await isOpen()).toBe(false);
  // 5000 is the idle time for the main menu that the bench hands in.
  expect((await take()).at(-1)).toBe('attractor.schedule 5000');
  await pass(700);
  expect(await page.locator('#rankings-screen').count()).toBe(0);
});

test('a visit that ends in the middle of a change leaves nothing behind', async () => {
  await open();
  await page.keyboard.press('ArrowRight');
  // 100 ms is too short for the change to end; elsewhere the tests give it 600.
  await pass(100);
  await page.evaluate(() => window.fame.hall.screen.closeRankings());
  await pass(200);
  await open({ initialMode: 'classic' });
  await pass(1000);
  // What the first visit had still pending must not move the second one to another board.
  expect(await mode()).toBe('classic');
  expect(await page.locator('#rankings-screen').count()).toBe(1);
  // Options locked during the broken-off change must be free again.
  expect(await page.locator('.rankings-mode-option:disabled').count()).toBe(0);
});

test('the prompt hands in what is signed, with a name in any case, but nothing before it is seen', async () => {
  const game = { world: 1, level: 2, cause: 'skull', durationSeconds: 60 };
  await page.evaluate((data) => window.fame.prompt.show(900, data, 2), game);
  await pass(300);
  // 300 ms after showing, clicks on both buttons still come to nothing. By 400 ms the prompt
  // listens and the name has the focus.
  await page.click('#hs-submit-btn');
  await page.click('.hs-skip');
  expect(await take()).toEqual([]);
  await pass(100);
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('hs-name-input');
  // The 2 handed to the prompt is the rank, and it is shown as a medal.
  expect(await page.locator('.hs-rank').textContent()).toBe('🥈');
  // A drop that comes too late is no name.
  await page.keyboard.press('Space');
  expect(await page.inputValue('#hs-name-input')).toBe('Ann');
  // Typing replaces the suggested name, as "submit Bea" below shows.
  await page.keyboard.type('Bea');
  await page.click('#hs-submit-btn');
  // A name of blanks only is handed in as Anonymous.
  await page.fill('#hs-name-input', '  ');
  await page.click('#hs-submit-btn');
  await page.click('.hs-skip');
  expect(await take()).toEqual(['submit Bea', 'submit Anonymous', 'skip']);
  // Shown again 100 ms after closing: the end of the first prompt must not take the second one
  // with it.
  await page.evaluate(() => window.fame.prompt.close());
  await pass(100);
  await page.evaluate((data) => window.fame.prompt.show(900, { ...data, adminPreview: true }), game);
  await pass(400);
  expect(await page.locator('#hs-modal.active .hs-rank-value').textContent()).toBe('900');
  await page.evaluate(() => window.fame.prompt.release());
  // No time passes after the release, so the element has to be gone at once.
  expect(await page.locator('#hs-modal').count()).toBe(0);
});

test('a world’s scores stand in a table; without any the failure is told', async () => {
  await page.evaluate(() => window.fame.worldScores.open('campaign', 'Isle', { accent: '#fff' }));
  await page.waitForSelector('.ws-table');
  expect(await page.locator('.ws-table tbody tr').count()).toBe(40);
  // Opened over the first window. The bench has no such board, so fetching fails and the message
  // must appear.
  await page.evaluate(() => window.fame.worldScores.open('nowhere', 'Isle'));
  await page.waitForSelector('.rankings-message.is-error');
  // A click in the corner, beside the window's content, closes it.
  await page.mouse.click(5, 5);
  await pass(400);
  expect(await page.locator('#world-scores-modal').count()).toBe(0);
});
