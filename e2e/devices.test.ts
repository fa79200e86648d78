/*
 * Plays a level from start to end with four kinds of input, each sent as the browser would get it.
 * One loop serves all: `nextMoment` says what the game waits for, `look` reads the board,
 * `playWell` picks a column and a `Hands` function carries the choice out. The controller differs,
 * since it acts by itself on later frames and learns its goal from `window.aimedCol` and
 * `window.sentPiece`. The second test uses no game at all, just markup and two style sheets, and
 * asks what a finger would hit.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { CDPSession, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { project } from '../tools/project.ts';
import { useBrowser } from './browser.fixture';
import { enterMenu, SLOW_TEST_MS, SMALL_WINDOW, seedChance } from './played-game.fixture';
import { look, nextMoment, playWell } from './played-level.fixture';

declare global {
  interface Window {
    /** Where the thumbs on the controller want the piece. */
    aimedCol: number;
  }
}

/** Brings the falling piece over a column and sends it down. */
type Hands = (page: Page, col: number) => Promise<unknown>;

const openGame = useBrowser();

/** Where this column is in the window, halfway down the board. */
const columnPoint = (page: Page, col: number) =>
  page.evaluate((at) => {
    const { game } = window.QuorravelTest;
    const stage = document.getElementById('stage')!;
    const { left, top, width } = stage.getBoundingClientRect();
    // The rectangle includes CSS transforms and `offsetWidth` doesn't, so their ratio is the
    // stage's scale. A stage laid out 800 wide and drawn 400 wide gives 0.5.
    const scale = width / stage.offsetWidth;
    // The board's middle is the world's zero, and the half step leads to the centre of a column.
    // With 10 columns, column 0 lies at -4.5 and column 9 at 4.5.
    const { x, y } = game.stagePointFromWorld(at - game._boardDimensions.cols / 2 + 0.5, 0);
    return { x: left + x * scale, y: top + y * scale };
  }, col);

const keyboard: Hands = async (page, col) => {
  const from = await page.evaluate(() => window.QuorravelTest.game._gameBoard.current?.col ?? 0);
  // The column is read once and the distance walked blindly: from 4 to 1 means three presses to
  // the left. No presses are sent when the piece is already there.
  for (let step = Math.abs(col - from); step > 0; step--) {
    await page.keyboard.press(col < from ? 'ArrowLeft' : 'ArrowRight');
  }
  await page.keyboard.press('Space');
};

const mouse: Hands = async (page, col) => {
  const { x, y } = await columnPoint(page, col);
  await page.mouse.move(x, y);
  await page.mouse.down();
  // A card may be offered while the piece still falls.
  await nextMoment(page);
  await page.mouse.up();
};

/**
 * One DevTools session per page, reused for each swipe. The weak keys let a page go when its test
 * is over.
 */
const fingers = new WeakMap<Page, CDPSession>();
const touch: Hands = async (page, col) => {
  const finger = fingers.get(page) ?? (await page.context().newCDPSession(page));
  fingers.set(page, finger);
  const { x, y } = await columnPoint(page, col);
  // Sent at once: a swipe that takes long is none.
  await Promise.all([
    finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y: y - 60 }] }),
    finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x, y }] }),
    finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x, y: y + 60 }] }),
    finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
  ]);
};

/** From left to right, where the browser would go back in its history. */
async function swipeSideways(page: Page): Promise<void> {
  const finger = await page.context().newCDPSession(page);
  // Thirteen points from 100 to 700, the first of them the touch itself. Unlike the swipe that
  // drops a piece, this one waits a frame after each point, so the browser sees a slow drag.
  for (let x = 100; x <= 700; x += 50) {
    await finger.send('Input.dispatchTouchEvent', {
      type: x === 100 ? 'touchStart' : 'touchMove',
      touchPoints: [{ x, y: 200 }],
    });
    await page.evaluate(() => new Promise(requestAnimationFrame));
  }
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

const controller: Hands = (page, col) =>
  page.evaluate((aimed) => {
    // Sets the goal and returns at once. The buttons follow when the game next asks for its
    // controllers.
    window.aimedCol = aimed;
  }, col);

/** A controller whose buttons are looked at once per frame, as the browser's are. */
function plugInController(): void {
  // Indices of the standard layout: the lowest face button, then left and right on the directional
  // pad.
  const [DROP, LEFT, RIGHT] = [0, 14, 15];
  navigator.getGamepads = () => {
    const piece = window.QuorravelTest?.game._gameBoard.current;
    let held = -1;
    // Buttons are held only for the piece the test has chosen a column for. When the next one
    // appears, everything is released until it has been looked at.
    if (piece && piece === window.sentPiece) {
      // Decided anew at each call: a piece in column 4 with its goal in 2 gets LEFT until it is
      // there, and then DROP.
      held = piece.col === window.aimedCol ? DROP : piece.col > window.aimedCol ? LEFT : RIGHT;
    }
    const buttons = Array.from({ length: 17 }, (_, index) => ({ pressed: index === held }));
    const pad = { id: 'Pad', index: 0, connected: true, mapping: 'standard', buttons, axes: [0, 0, 0, 0] };
    return [pad as unknown as Gamepad];
  };
}

test.each<[string, Hands]>([
  ['the keyboard', keyboard],
  ['the mouse', mouse],
  ['a finger', touch],
  ['a controller', controller],
])('%s plays a whole level', { timeout: SLOW_TEST_MS }, async (_, send) => {
  const { page, errors } = await openGame(
    { ...SMALL_WINDOW, hasTouch: send === touch },
    '',
    async (context) => {
      await context.addInitScript(seedChance, 1);
      // An init script runs before the page's own scripts, so the game meets the replaced
      // `getGamepads` from its first call on.
      if (send === controller) await context.addInitScript(plugInController);
    },
  );
  await enterMenu(page);
  if (send === touch) await swipeSideways(page);
  await page.evaluate(() => {
    const { game } = window.QuorravelTest;
    game._languagePreferences.tipsEnabled = false;
    void game._launchPreparedGameplay({ startLevel: 1, options: { skipIntro: true } });
  });

  for (;;) {
    const moment = await nextMoment(page);
    expect(moment).not.toBe('lost');
    if (moment === 'complete') break;
    // If there is nothing to see yet, the loop goes round again without pressing a key. Moments
    // other than a piece are answered with Enter.
    const seen = moment === 'piece' && (await look(page));
    if (seen) {
      // The hands can move and drop but not turn, so the choice has to be limited to columns.
      const { col } = playWell({ ...seen, mayTurn: false });
      await page.evaluate(() => {
        window.sentPiece = window.QuorravelTest.game._gameBoard.current;
      });
      await send(page, col);
    } else if (moment !== 'piece') await page.keyboard.press('Enter');
  }
  expect(errors).toEqual([]);
});

test("a finger reaches the selected level's buttons after a controller has been used", async () => {
  const { page } = await openGame({ hasTouch: true });
  // Leaves the game's page, so that nothing but the two sheets added below decides what lies on
  // top.
  await page.goto('about:blank');
  await page.setContent(`<div id="editor-screen" class="controller-editor-active">
    <div class="editor-level-item active"><span class="editor-level-actions">
      <button class="ed-tree-btn rename">R</button><button class="ed-tree-btn hint">H</button>
    </span><span class="editor-level-success">--</span></div></div>`);
  for (const sheet of ['tree', 'focus']) {
    await page.addStyleTag({
      content: readFileSync(join(project, `app/styles/editor/${sheet}.css`), 'utf8'),
    });
  }
  const reached = () =>
    page.evaluate(() =>
      [...document.querySelectorAll('button')].map((button) => {
        const { x, y, width, height } = button.getBoundingClientRect();
        // Gives the text of whatever receives a touch at the button's centre. If the label beside
        // the buttons covered them, its '--' would stand here in place of 'R' or 'H'.
        return document.elementFromPoint(x + width / 2, y + height / 2)?.textContent;
      }),
    );
  expect(await reached()).toEqual(['R', 'H']);
  // While another finger moves a level, they stand still.
  await page.evaluate(() => document.documentElement.classList.add('editor-tree-reordering'));
  expect(await reached()).not.toContain('R');
});
