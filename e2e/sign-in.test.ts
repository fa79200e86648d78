/*
 * Drives sign-in in a real browser against a running service: through the popup, with the popup
 * lost or refused, with a run-out token, and after time offline. The helpers read the player, the
 * profile and the two queues of unsent work straight from the page, while `online().as(...)` asks
 * the service what arrived. Most steps poll, because the queues empty in the background. The
 * queues live in localStorage, so they survive the restarts within a test.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { PAD_BUTTON } from '../app/scripts/runtime/gamepad-layout';
import { accountOf, useOnlineGame } from './online.fixture';
import { chooseMode, enterMenu, PATIENCE, SLOW_TEST_MS, startFromMap } from './played-game.fixture';
import { playBadly, playUntil } from './played-level.fixture';

const online = useOnlineGame();

const playerOf = (page: Page) => page.evaluate(() => window.QuorravelTest.game._identity.googleUser?.sub);
const profileOf = (page: Page) => page.evaluate(() => window.QuorravelTest.game._profileStateSession.state);
/**
 * A key that isn't there counts as an empty queue, so 0 means that nothing waits, whether or not
 * anything ever did.
 */
const queueLength = (key: string) => (page: Page) =>
  page.evaluate((key): number => JSON.parse(localStorage.getItem(key) ?? '[]').length, key);
const waitingWrites = queueLength('qv_auth_write_queue_v1');
const waitingRecords = queueLength('qv_pending_highscores_v1');

async function popupOf(page: Page, open: () => Promise<unknown>): Promise<Page> {
  // The wait begins together with the action, as a popup that opens during the click would be
  // missed by a later wait.
  const [popup] = await Promise.all([page.waitForEvent('popup', PATIENCE), open()]);
  return popup;
}

/** The game closes the popup as soon as it has the answer, which may be before the click has ended. */
async function answer(popup: Page, button: string): Promise<void> {
  await Promise.all([popup.waitForEvent('close', PATIENCE), popup.click(button).catch(() => {})]);
}

/** Holds a controller's button until the page matches. */
const holdButton = (page: Page, button: number, until: string) =>
  page.evaluate(
    async ([held, selector]) => {
      // Shared with the pad below: changing `pressed` at the end is what the game sees as letting
      // go.
      const buttons = Array.from({ length: 17 }, (_, index) => ({ pressed: index === held }));
      const pad = { id: 'Pad', index: 0, connected: true, mapping: 'standard', buttons, axes: [0, 0, 0, 0] };
      navigator.getGamepads = () => [pad as unknown as Gamepad];
      // Checks once a frame, so the button stays down for as long as the game needs to react.
      while (!document.querySelector(selector)) await new Promise(requestAnimationFrame);
      buttons[held]!.pressed = false;
    },
    [button, until] as const,
  );

async function statusOf(name: string): Promise<string> {
  // Asked as another player, so the answer is what others see. A player who isn't listed gives
  // undefined.
  const { body } = await online().as('Ben').get('/social/users');
  return body.users.find(({ id }: { id: string }) => id === accountOf(name).sub)?.status;
}

async function restart(page: Page): Promise<void> {
  await page.reload();
  await enterMenu(page);
}

test(
  'a player signs in through the popup, is remembered, and signs out',
  async () => {
    const { page, errors } = await online().open(null);
    // Cancelled first, to show that giving up leaves the player signed out and that the same click
    // opens a popup again.
    await answer(await popupOf(page, () => page.click('#start-footer')), '#cancel');
    expect(await playerOf(page)).toBeUndefined();

    const popup = await popupOf(page, () => page.click('#start-footer'));
    await popup.fill('#name', 'Ana');
    await answer(popup, '.enter');
    expect(await page.textContent('#user-chip.visible #user-chip-name')).toBe('Ana');
    await expect.poll(() => profileOf(page), PATIENCE).toMatchObject({ profile: { name: 'Ana', elo: 300 } });

    await restart(page);
    expect(await playerOf(page)).toBe(accountOf('Ana').sub);
    await expect.poll(() => statusOf('Ana'), PATIENCE).toBe('available');

    await page.click('[data-action="ajustes"]');
    // Sends the event directly, without the checks for visibility and position that an ordinary
    // click makes.
    await page.locator('#settings-signout-btn').dispatchEvent('click');
    // The first button must bring the selection to the confirm button before the second one
    // presses it. The second is held until the dialog is no longer open.
    await holdButton(page, PAD_BUTTON.left, '#btn-settings-signout-confirm.editor-exit-kb-selected');
    await holdButton(page, PAD_BUTTON.a, 'body:not(:has(#settings-signout-dialog.open))');
    expect(await playerOf(page)).toBeUndefined();
    // Long before the service would notice by itself.
    await expect.poll(() => statusOf('Ana'), { timeout: 20_000 }).toBe('offline');
    // Shows that signing out lasts beyond this page: neither the player nor the token comes back.
    await restart(page);
    expect(await playerOf(page)).toBeUndefined();
    expect(await page.evaluate(() => localStorage.getItem('qv_token'))).toBeNull();
    expect(errors).toEqual([]);
  },
  SLOW_TEST_MS,
);

test(
  'a sign-in window that is lost behind the game, or closed by hand, holds nobody up',
  async () => {
    const { page, errors } = await online().open(null);
    // The first popup is left open. Choosing the mode again must still open another, or the second
    // call runs into its time limit.
    await popupOf(page, () => chooseMode(page, '6'));
    await popupOf(page, () => chooseMode(page, '6'));

    // Kept as a promise and not awaited inside the callback: it settles only when the popup is
    // done, so waiting there would hold up `popupOf` itself.
    let isSignedIn: Promise<boolean> | undefined;
    const popup = await popupOf(page, async () => {
      isSignedIn = page.evaluate(() => window.QuorravelTest.game.openAuthModal());
    });
    await popup.waitForSelector('#cancel', PATIENCE);
    // Closes as a user would, with the page's unload handlers run. The game must notice that
    // without an answer from the popup.
    await popup.close({ runBeforeUnload: true });
    expect(await isSignedIn).toBe(false);
    expect(errors).toEqual([]);
  },
  SLOW_TEST_MS,
);

test(
  'where the browser refuses the popup, the dialog offers it',
  async () => {
    const { page, errors } = await online().open(null);
    // A null from `window.open` is how a browser reports a blocked popup. The handle keeps the
    // function that restores the original, which lives in the page and can't be passed out as a
    // value.
    const allow = await page.evaluateHandle(() => {
      const { open } = window;
      window.open = () => null;
      return () => void Object.assign(window, { open });
    });
    await page.click('#start-footer');
    await page.waitForSelector('#auth-modal.active');
    // The dialog must close from the keyboard and open again at the next click.
    await page.keyboard.press('Backspace');
    await page.waitForSelector('#auth-modal', { state: 'detached' });

    await page.click('#start-footer');
    // Popups work again from here, so the dialog's own button can open one, while the dialog came
    // from the refused attempt before.
    await allow.evaluate((allowPopups) => allowPopups());
    const popup = await popupOf(page, () => page.click('.auth-desktop-google-btn'));
    expect(await page.locator('#auth-modal').count()).toBe(0);
    await popup.fill('#name', 'Ben');
    await answer(popup, '.enter');
    expect(await playerOf(page)).toBe(accountOf('Ben').sub);
    expect(errors).toEqual([]);
  },
  SLOW_TEST_MS,
);

test(
  'a player whose token has run out signs in again and loses nothing',
  async () => {
    const cleo = accountOf('Cleo');
    // A negative lifetime makes a token that has already run out when it is issued.
    const expired = await online().service.services.outside.localIdentity!.issueToken(cleo, -3600);
    const { page } = await online().open('Cleo', { stored: { qv_token: expired } });
    const queued = await page.evaluate(async () => {
      const { game } = window.QuorravelTest;
      const write = { body: { cardId: 'legendary_yeti' }, queueType: 'userCollectible' };
      return (await game._authenticatedJsonWrite(`${game.EDITOR_API}/user/collectibles`, write)).status;
    });
    // 202 says that the write was accepted for later. The player still counts as Cleo, although
    // the token no longer works.
    expect([queued, await playerOf(page)]).toEqual([202, cleo.sub]);
    await page.evaluate(() => {
      const record = {
        sequence: 1,
        player: 1,
        score: 70,
        world: 1,
        level: 2,
        initials: 'CLE',
        cause: 'overflow',
      };
      window.QuorravelTest.game.submitClassicRecord({ ...record, durationSeconds: 60 });
    });

    // Choosing an online mode is what asks for the new sign-in. The account is picked by its id,
    // and the lobby then opens without a second choice.
    await answer(await popupOf(page, () => chooseMode(page, '6')), `[data-sub="${cleo.sub}"]`);
    await page.waitForSelector('#start-screen.versus-lobby-open', PATIENCE);
    await expect.poll(() => waitingWrites(page), PATIENCE).toBe(0);
    // The exact list shows that the queued card arrived, and only once.
    expect((await online().as('Cleo').get('/user/profile')).body.state.ownedCards).toEqual([
      'legendary_yeti',
    ]);
    await expect.poll(() => waitingRecords(page), PATIENCE).toBe(0);
    const board = await online().as('Cleo').get('/highscores/top?worldId=classic');
    expect(board.body.scores).toMatchObject([{ score: 70, userSub: cleo.sub }]);
  },
  SLOW_TEST_MS,
);

test(
  'progress and a record made offline arrive once, and are there in a second browser',
  async () => {
    // The route handler reads this at every request, so flipping it cuts the pictures off and
    // brings them back without a new route.
    let isAway = false;
    const { page, errors } = await online().open('Dora', {
      prepare: (context) =>
        context.route('**/assets/mainmenu/**', (route) =>
          isAway ? route.abort('connectionrefused') : route.continue(),
        ),
    });
    await online().stopService();
    isAway = true;

    await chooseMode(page, '2');
    await startFromMap(page);
    await playUntil(page, 'piece');
    await page.evaluate(() => {
      // Leaves each mission one step short, so a count of 12 stands at 11 and the level can be
      // completed quickly.
      for (const mission of window.QuorravelTest.game._missionState.currentMissions)
        mission.completed = mission.count - 1;
    });
    await playUntil(page, 'complete');
    await playUntil(page, 'lost', playBadly);
    await page.keyboard.press('Enter');
    await page.waitForSelector('#hs-modal.active :focus', PATIENCE);
    await page.keyboard.press('Enter');
    await expect.poll(() => waitingRecords(page), PATIENCE).toBe(1);
    // The profile's writes wait in a queue of their own, apart from the record.
    expect(await waitingWrites(page)).toBeGreaterThan(0);
    const missingPictures = () => page.locator('.sim-icon.is-missing').count();
    // Pictures that failed to load must show as missing now, so that their return further down
    // means something.
    await expect.poll(missingPictures, PATIENCE).toBeGreaterThan(0);

    // Records go as soon as the service answers again, the profile's writes with the next start.
    await online().restartService();
    isAway = false;
    // The browser itself never lost its network, so the event that tells the game to try again is
    // sent by hand.
    await page.evaluate(() => dispatchEvent(new Event('online')));
    await expect.poll(() => waitingRecords(page), PATIENCE).toBe(0);
    await expect.poll(missingPictures, PATIENCE).toBe(0);
    await restart(page);
    await expect.poll(() => waitingWrites(page), PATIENCE).toBe(0);
    // One more start after the queue is empty: anything sent twice would show in the counts of 1
    // below.
    await restart(page);
    // Closes the whole first browser, so the second can only know what the service holds.
    await page.context().close();

    const second = await online().open('Dora');
    await expect
      .poll(() => profileOf(second.page), PATIENCE)
      .toMatchObject({
        progress: { levels: { 'campaign:g1': { timesPlayed: 1, timesCompleted: 1 } } },
        gameStats: { gamesPlayed: { total: 1 } },
      });
    await second.page.click('[data-action="clasificaciones"]');
    await expect.poll(() => second.page.textContent('#rankings-body'), PATIENCE).toContain('Dora');
    const board = await online().as('Dora').get('/highscores/top?worldId=campaign');
    // An array has to match in length too, so a record that arrived twice would fail here.
    expect(board.body.scores).toMatchObject([{ userSub: second.sub }]);
    expect([...errors, ...second.errors]).toEqual([]);
  },
  SLOW_TEST_MS,
);
