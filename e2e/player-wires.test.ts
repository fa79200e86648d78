/*
 * Two browser tests follow what a page sends to the online service and what it keeps for itself.
 * In the first, helper functions pass Ana's page along: a game starts, keys and a made-up
 * controller steer it, the settings change, and she signs out. Their order matters, since each
 * helper begins on the screen where the one before it ended. Results are read from three places:
 * the service, the running game behind `window.QuorravelTest`, and the browser's storage. The
 * second test opens a page of its own for the administrator and stays in the editor.
 */
import type { Page, Request, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { POTION_TYPE } from '../app/scripts/rules/block-table';
import { EDITOR_TERMS_EDITION } from '../app/scripts/rules/worlds/editor-terms-edition';
import { PAD_BUTTON } from '../app/scripts/runtime/gamepad-layout';
import { PRESENCE_LEASE_MS } from '../app/scripts/versus/lobby/lobby-session';
import { installFirstContent } from '../server/worlds/first-content';
import { cell, tile } from './editor-level.fixture';
import { accountOf, useOnlineGame } from './online.fixture';
import { PATIENCE, SLOW_TEST_MS, seedChance, untilPieceFalls } from './played-game.fixture';
import { nextMoment } from './played-level.fixture';

const online = useOnlineGame({ prepare: installFirstContent });

/** What another player has left in the same browser. */
const BENS = {
  [`qv_user_state_${accountOf('Ben').sub}`]: '{}',
  qv_auth_write_queue_v1: JSON.stringify([
    { id: '1', userSub: accountOf('Ben').sub, createdAt: 1, tries: 0, url: '/', method: 'POST', body: {} },
  ]),
};

/** An init script: the lobby's own renewal would tell the service of a game, too, half a minute later. */
function renewInMenusOnly(lease: number): void {
  // Taken before the replacement below. If `start` looked up the global name instead, it would
  // find itself and call itself without end.
  const { setInterval } = window;
  // Asked at each tick, not when the interval is set, because an interval may be set before the
  // game exists. Until then the answer is undefined, which is not 'playing', and the renewal runs.
  const isPlaying = () => window.QuorravelTest?.game._socialPresenceActivity() === 'playing';
  // The renewal is recognised by its period alone: an interval of exactly `lease` milliseconds
  // skips its run during a game, and one of another length is passed on unchanged.
  const start = (run: () => void, ms?: number) =>
    setInterval(ms === lease ? () => void (isPlaying() || run()) : run, ms);
  Object.assign(window, { setInterval: start });
}

/**
 * Ben asks for Ana's status, so the answer is what another player would see. She has to be
 * 'available' first; the report of 'playing' that follows is then a real change.
 */
async function startGame(page: Page): Promise<void> {
  const status = async () => {
    const ids = [accountOf('Ana').sub];
    return (await online().as('Ben').post('/social/status', { ids })).body.users[0].status;
  };
  await expect.poll(status, PATIENCE).toBe('available');
  // The optional chaining lets a presence request without a body count as no match instead of
  // throwing.
  const tellsOfGame = (request: Request) =>
    request.url().endsWith('/social/presence') && request.postDataJSON()?.activity === 'playing';
  // The wait for the request is set up before the launch. Awaited one after the other, a quick
  // report could have gone out before anybody listened.
  await Promise.all([
    page.waitForRequest(tellsOfGame, PATIENCE),
    page.evaluate(() => {
      const { game } = window.QuorravelTest;
      game._languagePreferences.tipsEnabled = false;
      // Not awaited in the page, so the evaluation returns at once and the request decides when
      // this step is over.
      void game._launchPreparedGameplay({ startLevel: 1, options: {} });
    }),
  ]);
}

/**
 * Left stays down from the first wait to the last line. Right, pressed on top of it, has to win
 * while it is down, and its release has to hand the piece back to the left key without a new
 * press.
 */
async function holdOneKeyAndTapTheOther(page: Page): Promise<void> {
  const column = () => page.evaluate(() => window.QuorravelTest.game._gameBoard.current?.col);
  // Behind the loading cover, a key belongs to nobody. After it, the first one goes down before there is a piece.
  await page.waitForFunction(
    () => {
      // A pending start is enough here, so that the first key can go down before there is a piece.
      const { _levelActivation: start, _gameBoard: board } = window.QuorravelTest.game;
      const isCovered = document.querySelector('#gameplay-transition-loader.active');
      return !isCovered && (start.pending || board.current);
    },
    null,
    PATIENCE,
  );
  await page.keyboard.down('ArrowLeft');
  // Without a piece the column is undefined, which fails the comparison, and the poll simply asks
  // again.
  await expect.poll(column, PATIENCE).toBe(0);
  await page.keyboard.down('ArrowRight');
  await expect.poll(column, PATIENCE).toBeGreaterThan(0);
  await page.keyboard.up('ArrowRight');
  await expect.poll(column, PATIENCE).toBe(0);
  await page.keyboard.up('ArrowLeft');
}

/**
 * A piece that drops fast because of a held button must not pass that speed on once the controller
 * is gone. The controller is made up in the page, taken away in the middle of a drop, and the next
 * piece is then checked.
 */
async function loseControllerThatDrops(page: Page): Promise<void> {
  const pad = await page.evaluateHandle((held) => {
    const buttons = Array.from({ length: 17 }, (_, index) => ({ pressed: index === held }));
    const gamepad = {
      id: 'Pad',
      index: 0,
      connected: true,
      mapping: 'standard',
      buttons,
      axes: [0, 0, 0, 0],
    };
    // The handle to this object is kept, so that the event below can name the very same
    // controller.
    navigator.getGamepads = () => [gamepad as unknown as Gamepad];
    return gamepad;
  }, PAD_BUTTON.down);
  await page.waitForFunction(() => window.QuorravelTest.game._gameBoard.current?.fastDrop);
  // The list is emptied before the event goes out, so code that asks for controllers while
  // handling it finds none. A plain `Event` carries the object because the `GamepadEvent`
  // constructor accepts nothing but a real `Gamepad`.
  await pad.evaluate((gamepad) => {
    navigator.getGamepads = () => [];
    dispatchEvent(Object.assign(new Event('gamepaddisconnected'), { gamepad }));
  });
  await page.waitForFunction(() => window.QuorravelTest.game._pauseSessionController.gamepadDisconnectOpen);
  expect(await page.getAttribute('body', 'class')).not.toContain('gamepad-active');
  // The notice, then the menu behind it.
  await page.keyboard.press('Enter');
  await page.keyboard.press('Escape');
  await page.waitForFunction(() => window.QuorravelTest.game._runMode.running);

  // Marks the present piece as sent; `nextMoment` then answers 'piece' for a later one only.
  // Without it, the loop below would stop at the piece that was dropping when the controller went.
  await page.evaluate(() => {
    window.sentPiece = window.QuorravelTest.game._gameBoard.current;
  });
  await page.keyboard.press('Space');
  while ((await nextMoment(page)) !== 'piece') await page.keyboard.press('Enter');
  // The speed is read from a piece that is seen to fall, not from one that has just been placed.
  await untilPieceFalls(page);
  expect(await page.evaluate(() => window.QuorravelTest.game._gameBoard.current?.fastDrop)).toBe(false);
}

/**
 * Ends where the language buttons, the effects volume and the sign-out button can be reached,
 * which the next three steps use without opening anything themselves.
 */
async function leaveGame(page: Page): Promise<void> {
  await page.keyboard.press('Escape');
  await page.click('#pause-overlay.active [data-pause-action="menu-principal"]');
  await page.waitForFunction(() => window.QuorravelTest.game._isMainMenuScreenActive());
  await page.click('[data-action="ajustes"]');
}

async function chooseLanguage(page: Page): Promise<void> {
  await page.click('#lang-btn-es');
  // Read from the stored profile, not from the page: the choice has to arrive at the service.
  const language = async () => (await online().as('Ana').get('/user/profile')).body.state.settings.language;
  await expect.poll(language, PATIENCE).toBe('es');
}

async function silenceEffects(page: Page): Promise<void> {
  const gain = () => page.evaluate(() => window.QuorravelTest.game._appAudio.effectsGain()?.gain.value);
  // A loud start makes the later fall meaningful. The check also fails if there is no effects gain
  // at all, since the value is then undefined.
  expect(await gain()).toBeGreaterThan(1);
  await page.fill('#vol-fx', '0');
  await expect.poll(gain, PATIENCE).toBeLessThan(0.1);
}

/** While something of the player's is still on its way to the service. */
async function signOut(page: Page): Promise<void> {
  const { sub } = accountOf('Ana');
  // The promise's own resolver serves as the route handler. The request is thus neither answered
  // nor refused until `abort` is called below, and `times: 1` lets later ones through.
  const held = new Promise<Route>((hold) => void page.route('**/user/collectibles', hold, { times: 1 }));
  const unfinished = await page.evaluateHandle(() => {
    const { game } = window.QuorravelTest;
    const write = { body: { cardId: 'legendary_yeti' }, queueType: 'userCollectible' };
    // The promise is wrapped in an object because `evaluateHandle` awaits a bare one. That wait
    // could not end, as the request is held until further down.
    return { answer: game._authenticatedJsonWrite(`${game.EDITOR_API}/user/collectibles`, write) };
  });
  const write = await held;
  // As an administrator's tools and the last level leave it.
  const opened = { unlockAllPreview: true, infernoUnlockPending: true };
  // Both flags are raised by hand so that the sign-out has something to take back.
  await page.evaluate((map) => void Object.assign(window.QuorravelTest.game._campaignSession, map), opened);
  await page.locator('#settings-signout-btn').dispatchEvent('click');
  await page.click('#btn-settings-signout-confirm');
  await page.waitForFunction(() => !window.QuorravelTest.game._identity.googleUser);
  // The write fails only after the player is gone, so its failure is handled with nobody signed
  // in. The next line waits until that handling is over and drops the answer's value.
  await write.abort('connectionrefused');
  await unfinished.evaluate(({ answer }) => answer.then(() => {}));

  const { profile, map, stored } = await page.evaluate(() => ({
    profile: window.QuorravelTest.game._profileStateSession.state,
    map: window.QuorravelTest.game._campaignSession,
    stored: { ...localStorage } as Record<string, string>,
  }));
  expect(profile).toBeNull();
  expect(map).toMatchObject({ unlockAllPreview: false, infernoUnlockPending: false });
  // The queue is set apart because it may rightly name Ana, while the search at the end treats her
  // id in a shared entry as a leftover.
  const { qv_auth_write_queue_v1: waiting = '', ...rest } = stored;
  const { qv_auth_write_queue_v1: bens, ...bensRest } = BENS;
  expect(rest).toMatchObject(bensRest);
  // The card, and what is kept under the player's own name, wait for a return.
  const card = { userSub: sub, queueType: 'userCollectible', body: { cardId: 'legendary_yeti' } };
  // The lengths of the arrays have to agree too: Ben's write stays first, Ana's card follows, and
  // nothing else is queued.
  expect(JSON.parse(waiting)).toMatchObject([...JSON.parse(bens), card]);
  const others = Object.entries(rest).filter(([key]) => !key.endsWith(`:${sub}`));
  // Joining an entry gives "key,value", so her id is found in either half. The list of keys tells
  // which entry is at fault when the check fails.
  expect(others.filter((entry) => entry.join().includes(sub)).map(([key]) => key)).toEqual([]);
}

test('what a player does reaches whom it concerns, and a sign-out leaves nothing of the player', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const { page, errors } = await online().open('Ana', {
    stored: BENS,
    async prepare(context) {
      await context.addInitScript(seedChance, 1);
      await context.addInitScript(renewInMenusOnly, PRESENCE_LEASE_MS);
    },
  });
  await startGame(page);
  await holdOneKeyAndTapTheOther(page);
  await loseControllerThatDrops(page);
  await leaveGame(page);
  await chooseLanguage(page);
  await silenceEffects(page);
  await signOut(page);
  expect(errors).toEqual([]);
});

test('the administrator gives each design its potion, and is asked before another world takes the place', {
  timeout: SLOW_TEST_MS,
}, async () => {
  // Done through the service before the page opens, so the editor finds the terms already
  // accepted.
  await online().as('Admin').post('/user/editor-terms/accept', { version: EDITOR_TERMS_EDITION.version });
  const { page, errors } = await online().open('Admin', {
    window: {
      viewport: { width: 960, height: 540 },
      deviceScaleFactor: 0.25,
      reducedMotion: 'reduce',
      isUnseen: true,
    },
  });
  await page.keyboard.press('Control+m');
  await page.click('#admin-shortcuts-ok');
  await page.evaluate(() => {
    window.QuorravelTest.game._languagePreferences.tipsEnabled = false;
  });
  await page.click('#btn-campaign-editor');
  await page.click('#worlds-campaign-grid .world-card[data-world-id]');
  await page.waitForSelector('#start-screen.level-open:not(.editor-loading)');
  await page.click(tile(POTION_TYPE));
  await page.click(cell(8, 0));
  // The design has to count as changed before the walk goes on, since the dialog at the end is
  // expected with this change still open.
  await page.waitForFunction(() => window.QuorravelTest.game._editorDocument.dirty);
  // The co-op design may have a potion of its own.
  await page.waitForSelector(`${tile(POTION_TYPE)}.limit-reached`);
  // One potion fills the limit of the first design. Changing to the other has to free the tile
  // again, which shows that the two are counted apart.
  await page.click('#btn-editor-edit-scope');
  await page.waitForSelector(`${tile(POTION_TYPE)}:not(.limit-reached)`);
  // The test ends with the question on screen and leaves it unanswered.
  await page.keyboard.press('2');
  await page.waitForSelector('#editor-exit-dialog.open');
  expect(errors).toEqual([]);
});
