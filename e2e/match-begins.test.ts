/*
 * Checks that a match can begin over whatever the player has open, and that the player is back
 * there when it ends. Ben has no page: his invitations, starts and forfeits go straight to the
 * service, while the player's side runs in a real browser. A match goes through invite, accept,
 * steer and win in that order, tied together by the challenge id that invite returns. The tests
 * differ in what is open beforehand, such as the editor, a map, a card choice or the lobby, and
 * compare it with what is there afterwards.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { RuntimeWindow } from '../app/scripts/runtime/runtime-environment-types';
import { act } from '../server/online-play.fixture';
import { installFirstContent } from '../server/worlds/first-content';
import { openCommunity, pressKeys } from './community.fixture';
import { BUTTON, cell, designerAt, openNewWorld, tile } from './editor-level.fixture';
import { useOnlineGame } from './online.fixture';
import type { PlayerPage } from './online-game.fixture';
import {
  followFriend,
  NOTICE,
  type OnlineWindow,
  press,
  rowOf,
  startMatch,
  winLevel,
} from './online-match.fixture';
import { chooseMode, enterMenu, PATIENCE, SLOW_TEST_MS, untilPieceFalls } from './played-game.fixture';

// Ben's client is only a line to the service, which sends no heartbeats, and a level is won at once.
const timings = { launchMs: 300, fastestLevelMs: 0, firstBeatMs: 600_000, beatLeaseMs: 600_000 };
const online = useOnlineGame({ prepare: installFirstContent, timings });

const DEATHMATCH = { missionsMode: 'deathmatch' };
const RACE = { missionsMode: 'campaign', campaignRaceMode: 'full' };

/** Ben invites the player. */
async function invite(player: PlayerPage, rules: object = DEATHMATCH): Promise<string> {
  // The id is made once, outside the poll, so every repeated attempt asks for the same challenge
  // and not for a further one.
  const id = randomUUID();
  const room = { participants: [player.sub], gameMode: 'versus', rules };
  // The service hears of a player a moment after the menu stands.
  await expect
    .poll(async () => (await act(online().as('Ben'), id, 'create', room)).status, PATIENCE)
    .toBe(200);
  return id;
}

/** The player accepts by mouse, whatever is open, and the match begins. */
async function accept({ page }: PlayerPage, id: string, guide = {}): Promise<void> {
  const ben = online().as('Ben');
  // After the press the room has to be visible and free. The trial click on its leave button
  // checks that the button could be clicked, without clicking it, so the match is not left.
  await press(page, `${NOTICE} [data-action="accept"]`);
  // Nothing that was open lies over the room.
  await page.click(`${NOTICE}[data-view="room"] [data-action="leave"]`, { ...PATIENCE, trial: true });
  // Ben first starts the match and then reports that he is ready for round 1. The guide object
  // travels as the body of the start, and the empty default asks for nothing special.
  await act(ben, id, 'start', guide);
  await act(ben, id, 'ready_world', { round: 1 });
}

/**
 * Gives undefined while there is no current piece, which one test below uses to show that no level
 * has begun.
 */
const column = (page: Page) => page.evaluate(() => window.QuorravelTest.game._gameBoard.current?.col);

/** Nothing stands over the match, and the first arrow key is the piece's. */
async function steer(page: Page): Promise<void> {
  // Waits for a running versus game with a piece on the board. Before that there would be no
  // column to compare with.
  await page.waitForFunction(
    () => {
      const { _runMode: mode, _gameBoard: board } = window.QuorravelTest.game;
      return mode.versus && mode.running && board.current;
    },
    null,
    PATIENCE,
  );
  expect(await page.evaluate(() => window.QuorravelTest.game._hasBlockingOverlayOpen())).toBe(false);
  const start = (await column(page))!;
  await page.keyboard.press('ArrowLeft');
  // One press moves the piece one column, from 4 to 3 for example. The column is polled because
  // the move need not be visible as soon as the key has been sent.
  await expect.poll(() => column(page), PATIENCE).toBe(start - 1);
}

async function win(page: Page, id: string): Promise<void> {
  // Ben gives up, which makes the player the winner. Enter then closes the result, and the caller
  // checks which screen comes back.
  await act(online().as('Ben'), id, 'forfeit', { cause: 'abandon' });
  await page.waitForSelector('#versus-match-result.is-visible', PATIENCE);
  await page.keyboard.press('Enter');
}

async function playMatch(player: PlayerPage): Promise<void> {
  const id = await invite(player);
  await accept(player, id);
  await steer(player.page);
  await win(player.page, id);
}

/** The match waits until the player has closed its guide to the controls. */
async function playGuidedMatch(player: PlayerPage): Promise<void> {
  const { page } = player;
  const id = await invite(player);
  // The start tells the service that the guide is supported, and the overlay then has to carry the
  // class of a versus match. Enter closes it, and only after that can steer find the board free.
  await accept(player, id, { controlsGuideSupported: 1 });
  await page.waitForSelector('#controls-intro-overlay.active.is-versus', PATIENCE);
  await page.keyboard.press('Enter');
  await steer(page);
  await win(page, id);
}

/**
 * Starts a level without waiting for the launch to finish, so callers wait for a guide or a
 * falling piece themselves. With tips enabled the level opens with its guide to the controls.
 */
const startLevel = (page: Page, startLevel: number, tipsEnabled: boolean) =>
  page.evaluate(
    ([startLevel, tipsEnabled]) => {
      const { game } = window.QuorravelTest;
      game._languagePreferences.tipsEnabled = tipsEnabled;
      void game._launchPreparedGameplay({ startLevel });
    },
    [startLevel, tipsEnabled] as const,
  );

test("a match takes the editor's place, whatever is open there, and the design stays", {
  timeout: SLOW_TEST_MS,
}, async () => {
  const player = await online().open('Ana', {
    window: { viewport: { width: 640, height: 360 }, reducedMotion: 'reduce', isUnseen: true },
  });
  const { page, errors } = player;
  const { click, design, drag } = designerAt(page);
  await openNewWorld(page);
  // The tutorial opens with the new world and lies over the editor, so it has to be gone before
  // the mouse can reach the palette.
  await page.keyboard.press('Escape');
  await page.waitForSelector('#editor-tutorial-layer', { state: 'hidden' });
  await click('.editor-tab[data-tab="palette"]');
  // Puts one brick at row and column key 13,0. It makes the design dirty and is the mark by which
  // the design is recognised after the match.
  await drag(tile(-1), cell(13, 0));

  // Opens seven layers on top of each other in one go. Clicks are made from inside the page
  // because a mouse click would be refused as soon as one layer covers the next button.
  await page.evaluate(() => {
    const { game } = window.QuorravelTest;
    const clickOn = (selector: string) => document.querySelector<HTMLElement>(selector)!.click();
    clickOn('#btn-editor-tutorial');
    clickOn('#btn-editor-volver');
    clickOn('.editor-level-item .hint');
    (window as unknown as RuntimeWindow)._openMissionWizard!(() => {});
    void game.showPracticeUpgradesDialog(1);
    void game.showImageModerationDialog({});
    game._openVirtualKeyboard(document.querySelector('#editor-level-hint-input')!);
  });
  // Each layer only has to be attached in its open state, since layers may cover one another.
  for (const open of [
    '#editor-tutorial-layer.is-visible',
    '#editor-exit-dialog.open',
    '#editor-level-hint-dialog.open',
    '#mission-wizard.mw-active',
    '#practice-upgrades-modal.active',
    '#image-moderation-dialog.open',
    '#virtual-keyboard-overlay.active',
  ])
    await page.waitForSelector(open, { ...PATIENCE, state: 'attached' });

  await playGuidedMatch(player);
  // After the match the editor is back with its tutorial still showing, and the brick is there,
  // still unsaved.
  await page.waitForSelector('#start-screen.level-open #editor-tutorial-layer.is-visible', PATIENCE);
  expect(await design()).toMatchObject({ board: { '13,0': 'brick' }, dirty: true });
  expect(errors).toEqual([]);
});

/**
 * A game that was interrupted comes back paused, so the absence of versus alone would not be
 * enough.
 */
const untilGameIsBack = (page: Page) =>
  page.waitForFunction(
    () => {
      const { versus, paused } = window.QuorravelTest.game._runMode;
      return !versus && paused;
    },
    null,
    PATIENCE,
  );

/** Runs in the page: opens a jackpot over the card of an attack, and breaks it off. */
function isJackpotBeforeAttack(): boolean {
  // A cascade with a single jackpot target is enough to bring up the machine. The functions given
  // to it do nothing, as the sequence is broken off before it pays out.
  const { game } = window.QuorravelTest;
  const cascade = game._newCascadeState();
  cascade.jackpotTargets.push(0);
  game._maybeStartJackpotSequence(cascade, () => {});
  // The stolen item is made by hand, since a style can only be computed for an element that is in
  // the document. It is removed again right after the measurement.
  const loot = document.createElement('b');
  loot.className = 'versus-mission-steal-value';
  document.body.append(loot);
  const [machine, card, stolen] = [
    '#jackpot-overlay',
    '.versus-attack-popover',
    '.versus-mission-steal-value',
  ].map((selector) => Number(getComputedStyle(document.querySelector(selector)!).zIndex));
  loot.remove();
  // The match goes on after this check, so the sequence is cancelled and play is resumed before
  // the answer is returned.
  game._cancelJackpotSequenceForExit();
  game.resumeGameplayIfNotPaused();
  // The machine has to lie above both others. A z-index of auto turns into NaN, which makes the
  // comparison false, so a missing value fails the check as well.
  return machine! > Math.max(card!, stolen!);
}

/** Plays two levels, and tries on the map between them every key that a screen behind it might take. */
async function race(player: PlayerPage): Promise<void> {
  const { page } = player;
  // The race covers the campaign, so winning a level leads to the map and on to the next level
  // instead of ending the match.
  const id = await invite(player, RACE);
  await accept(player, id);
  await steer(page);
  // Such an attack waits for a board on which it can act, with its card beside the rival.
  await page.evaluate(() => {
    const attack = { id: crypto.randomUUID(), kind: 'hallucinations' };
    window.QuorravelTest.game._receiveVersusAttack(attack, { from: '' });
  });
  expect(await page.evaluate(isJackpotBeforeAttack)).toBe(true);
  await winLevel(page);
  // The map goes on by itself a moment later, so looking and pressing are one step.
  const cards = await page.waitForFunction(
    () => {
      // Returning null makes the wait try again. The list returned further down ends it, even if
      // it were empty, so the keys are sent exactly once.
      if (!document.querySelector('.campaign-worlds-open .is-auto-continue:not(.is-loading-art)'))
        return null;
      // The visibility of the attack cards is noted before any key is sent, so the keys cannot
      // influence it.
      const seen = [...document.querySelectorAll('.versus-attack-popover')].map(
        (card) => getComputedStyle(card).visibility,
      );
      for (const code of ['Enter', 'Space', 'Delete', 'ArrowDown', 'Escape']) {
        const press = { key: code === 'Space' ? ' ' : code, code, bubbles: true, cancelable: true };
        // Looked up anew for each key, because the one before may have moved the focus.
        const focused = document.activeElement as HTMLElement;
        // False means that a listener has called preventDefault, so the key has been taken.
        const isFree = focused.dispatchEvent(new KeyboardEvent('keydown', press));
        // As the browser does with a key of its own.
        if (isFree && code === 'Enter') focused.click();
        focused.dispatchEvent(new KeyboardEvent('keyup', press));
      }
      return seen;
    },
    null,
    PATIENCE,
  );
  // There is exactly one card: it is still in the page but cannot be seen on the map.
  expect(await cards.jsonValue()).toEqual(['hidden']);
  // The second level has to come in spite of the five keys, and steer then shows that no layer was
  // opened by them.
  await page.waitForFunction(() => window.QuorravelTest.game._runProgress.level === 2, null, PATIENCE);
  await steer(page);
  await win(page, id);
}

test('between two levels of a race, no screen behind its map takes a key', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const player = await online().open('Cleo');
  const { page, errors } = player;
  // The page of a campaign, recognised by its rating control. It is open before the race and has
  // to be there again after it.
  const campaignPage = '.online-open .online-detail-rate';
  await openCommunity(page);
  await page.click('#online-campaigns-tab', PATIENCE);
  await page.click('#online-campaigns-grid .assets-ready', PATIENCE);
  await page.waitForSelector(campaignPage, PATIENCE);
  await race(player);
  await page.waitForSelector(campaignPage, PATIENCE);
  // A menu whose layers are still changing places takes no click.
  for (const shown of ['.online-detail', '.online-open', '.play-modes-open, [style*="transition-delay"]']) {
    // Each Escape closes one layer, and the next waits until that layer has gone. Pressing three
    // times in a row could lose a key during a change.
    await page.keyboard.press('Escape');
    await page.waitForSelector(shown, { ...PATIENCE, state: 'detached' });
  }

  await openNewWorld(page);
  await page.keyboard.press('Escape');
  await page.waitForSelector('#editor-tutorial-layer', { state: 'hidden' });
  // The right click opens a popup at the cell, so the editor behind the match has something open
  // that could react to Enter, Delete or an arrow.
  await page.click(cell(13, 0), { button: 'right' });
  await page.waitForSelector('.editor-recent-popup');
  await race(player);
  await page.waitForSelector('.level-open > #editor-screen', PATIENCE);
  // The design is not dirty, so none of the keys pressed on the map has changed it.
  expect(await designerAt(page).design()).toMatchObject({ board: {}, dirty: false });
  expect(errors).toEqual([]);
});

test("a match shows its own guide in place of a level's, and the game goes on after it", {
  timeout: SLOW_TEST_MS,
}, async () => {
  const player = await online().open('Ana');
  const { page, errors } = player;
  // Tips are on, so the level's own guide is open when the invitation comes. The match then has to
  // show the versus guide, which playGuidedMatch waits for by its class.
  await startLevel(page, 1, true);
  await page.waitForSelector('#controls-intro-overlay.active', PATIENCE);
  await playGuidedMatch(player);
  await untilGameIsBack(page);
  // The level comes back paused. Once the menu is hidden a piece has to fall, so its own guide may
  // not hold it up any longer.
  await page.evaluate(() => window.QuorravelTest.game.hidePauseMenu());
  await untilPieceFalls(page);
  expect(errors).toEqual([]);
});

test('whoever accepts on the practice map is back there, after a match that was called off as well', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const player = await online().open('Ana');
  const { page, errors } = player;
  const ben = online().as('Ben');
  // Waits for the practice map with its pictures loaded, both before the matches and after each of
  // them.
  const practiceMap = () =>
    page.waitForSelector('.campaign-worlds-open .is-practice:not(.is-loading-art)', PATIENCE);
  await chooseMode(page, '4');
  await practiceMap();

  const id = await invite(player);
  await press(page, `${NOTICE} [data-action="accept"]`);
  await page.waitForSelector(`${NOTICE}[data-view="room"]`, PATIENCE);
  // Ben starts but never reports that he is ready, unlike in accept. His forfeit therefore comes
  // before play has begun, and the match is called off instead of won.
  await act(ben, id, 'start');
  // The notice has left the room view, so the launch is under way when Ben drops out. It only has
  // to be attached, because it need not be visible at that moment.
  await page.waitForSelector(`${NOTICE}:not([data-view="room"])`, { ...PATIENCE, state: 'attached' });
  await act(ben, id, 'forfeit', { cause: 'abandon' });
  await page.waitForSelector(`${NOTICE}[data-view="message"] >> text=Challenge canceled`, PATIENCE);
  await practiceMap();

  // The same map is then left for a match that is played to its end, to cover both ways back.
  await playMatch(player);
  await practiceMap();
  expect(errors).toEqual([]);
});

test('a card that paid for a choice, and a record, come back after a match', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const player = await online().open('Ana');
  const { page, errors } = player;
  // Counts the cards the player can see in the inventory: 0 once the card is spent, 1 when it has
  // been given back.
  const items = () => page.evaluate(() => window.QuorravelTest.game._inventoryState.visible.length);

  await startLevel(page, 1, false);
  await untilPieceFalls(page);
  await page.evaluate(() => window.QuorravelTest.game._awardUpgradeCard({ silent: true }));
  // Key 1 uses the card just awarded and opens the choice it pays for. The match interrupts that
  // choice before anything is chosen.
  await page.keyboard.press('1');
  await page.waitForSelector('#xp-modal.active', PATIENCE);
  expect(await items()).toBe(0);
  await playMatch(player);
  await untilGameIsBack(page);
  // The choice was never made, so the card that paid for it has to be in the inventory again.
  expect(await items()).toBe(1);

  await page.evaluate(() => {
    const { game } = window.QuorravelTest;
    game.hidePauseMenu();
    // The score is set by hand and the run ended at once, which brings up the picture and, after
    // Enter, the dialog for the record. Each of the two is interrupted by a match and has to come
    // back.
    game._runProgress.score = 5000;
    game.triggerGameOver();
  });
  const picture = '#gameover-img-overlay.active-overlay';
  await page.waitForSelector(picture, PATIENCE);
  await playMatch(player);
  await page.waitForSelector(picture, PATIENCE);
  await page.keyboard.press('Enter');
  await page.waitForSelector('#hs-modal.active', PATIENCE);
  await playMatch(player);
  await page.waitForSelector('#hs-modal.active', PATIENCE);
  expect(errors).toEqual([]);
});

test('a level on its way begins neither in the menu nor in a match', { timeout: SLOW_TEST_MS }, async () => {
  const player = await online().open('Ana');
  const { page, errors } = player;
  // Not tied to the end of the address, so a picture with a query after its name is matched too.
  const PICTURES = /\.(png|jpe?g|webp)/;

  /** Wins a world's last level, and answers while the next world's pictures are awaited behind the cover. */
  async function departForNextWorld(): Promise<() => Promise<void>> {
    // Level 20 closes its world, so going on from it leads to level 21 and needs the pictures of
    // the next world.
    await startLevel(page, 20, false);
    await untilPieceFalls(page);
    await winLevel(page);
    await page.waitForSelector('#level-complete-hint:not([hidden])', PATIENCE);
    await page.keyboard.press('Space');
    await page.waitForSelector('.campaign-worlds-open .is-auto-continue:not(.is-loading-art)', PATIENCE);
    let letPicturesCome = () => {};
    // The executor runs at once, so letPicturesCome is already the real resolver when the route is
    // set up.
    const wait = new Promise<void>((resolve) => (letPicturesCome = resolve));
    // The wait begins before the route is in place and is awaited only after the level title
    // shows, so a request made in between is not missed.
    const isAwaited = page.waitForRequest(PICTURES, PATIENCE);
    await page.route(PICTURES, async (route) => {
      await wait;
      await route.continue();
    });
    await page.waitForSelector('.campaign-map-level-title', PATIENCE);
    await isAwaited;
    // The caller decides when the pictures arrive. The route is then taken away, and the wait
    // option lets the requests still being handled finish first.
    return async () => {
      letPicturesCome();
      await page.unrouteAll({ behavior: 'wait' });
    };
  }

  const letPicturesCome = await departForNextWorld();
  // The player goes to the menu while the level is still waiting for its pictures. Once they have
  // come, one second is allowed for a level that would wrongly begin, and the menu has to be
  // active with no piece on any board.
  await page.evaluate(() => window.QuorravelTest.game.showStartScreen());
  await letPicturesCome();
  await page.waitForTimeout(1000);
  expect(await page.evaluate(() => window.QuorravelTest.game._isMainMenuScreenActive())).toBe(true);
  expect(await column(page)).toBeUndefined();

  const letThemComeAgain = await departForNextWorld();
  const id = await invite(player);
  // Now a match begins during the same wait, and the pictures arrive after it has started. The run
  // has to stay a versus run at level 1 and not become the awaited level 21.
  await accept(player, id);
  await letThemComeAgain();
  await steer(page);
  await page.waitForTimeout(1000);
  const run = await page.evaluate(() => {
    const { _runMode: mode, _runProgress: progress } = window.QuorravelTest.game;
    return [mode.versus, progress.level];
  });
  expect(run).toEqual([true, 1]);

  await win(page, id);
  // The run goes on from the map, or in the pause menu of a level that had come just before the match.
  await page.waitForFunction(
    () => {
      const { game } = window.QuorravelTest;
      // Hidden inside the polled condition, because the pause menu may or may not be there and can
      // appear at any moment of the wait.
      if (game._runMode.paused) game.hidePauseMenu();
      return !game._runMode.versus && game._runProgress.level === 21;
    },
    null,
    PATIENCE,
  );
  await untilPieceFalls(page);
  expect(errors).toEqual([]);
});

test('the lobby that a friend leads to stands in front of everything, and leads back there', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const { page, errors } = await online().open('Dora', {
    window: { viewport: { width: 640, height: 360 }, reducedMotion: 'reduce', isUnseen: true },
  });
  const { click, design, drag, plugInController, tap } = designerAt(page);
  // A trial click checks that the control is visible and not covered, without using it. This is
  // how the test tells which screen lies on top.
  const isInFront = (control: string) => page.click(control, { ...PATIENCE, trial: true });
  const untilLobbyHasGone = () =>
    page.waitForSelector('.versus-lobby-open', { ...PATIENCE, state: 'detached' });

  // What has the focus behind the lobby would hear its keys, and show a tooltip over it.
  const expectNoFocusBehind = async () =>
    expect(await page.locator('#start-screen > section:not(.vs-lobby) :focus').count()).toBe(0);

  // A full visit to the lobby: it has to lie in front with no focus behind it, the first arrow key
  // has to move the focus into it, and Escape has to close it. What is open afterwards is for the
  // caller to check.
  async function lookIntoLobby(): Promise<void> {
    await followFriend(page);
    await isInFront('.vs-lobby [data-view="requests"]');
    await expectNoFocusBehind();
    await page.keyboard.press('ArrowDown');
    await page.waitForSelector('.vs-lobby :focus', PATIENCE);
    await page.keyboard.press('Escape');
    await untilLobbyHasGone();
  }

  // Each entry pairs a way to open a screen with a control on it that can be reached only while
  // the screen is in front. The same control is tested before and after the visit to the lobby.
  const SCREENS: [open: () => Promise<unknown>, control: string][] = [
    [
      () => page.evaluate(() => window.QuorravelTest.game.openCredits()),
      '#credits-screen .rankings-esc-hint',
    ],
    [() => page.evaluate(() => window.QuorravelTest.game.openSettings()), '#btn-settings-credits'],
    [() => openCommunity(page), '#online-campaigns-tab'],
    [() => chooseMode(page, '4'), '.campaign-worlds-open .is-practice .campaign-world-card'],
  ];
  // From the board of a community's world, the way back leads to the world's page.
  await openCommunity(page);
  await page.click('#online-explore-grid .assets-ready', PATIENCE);
  await page.click('.online-detail-scores', PATIENCE);
  await isInFront('.rankings-community #rankings-screen .rankings-esc-hint');
  await lookIntoLobby();
  // The lobby was opened over the scores, yet what follows it is the page of the world. Two
  // Escapes then lead from there to the plain start screen.
  await isInFront('.online-detail-play');
  await pressKeys(page, 'Escape', 'Escape');
  await page.waitForSelector('#start-screen:not([class*="-open"])', PATIENCE);

  for (const [open, control] of SCREENS) {
    await open();
    await isInFront(control);
    await lookIntoLobby();
    await isInFront(control);
    await page.keyboard.press('Escape');
    // No class ending in -open is left on the start screen, so the next entry begins from the same
    // state as the first.
    await page.waitForSelector('#start-screen:not([class*="-open"])', PATIENCE);
  }
  // The last entry came through the choice of modes. That layer is waited for separately, as the
  // loop looks only at the classes of the start screen.
  await page.keyboard.press('Escape');
  await page.waitForSelector('.play-modes-open', { ...PATIENCE, state: 'detached' });

  await openNewWorld(page);
  await page.keyboard.press('Escape');
  await page.waitForSelector('#editor-tutorial-layer', { state: 'hidden' });
  await click('.editor-tab[data-tab="palette"]');
  await drag(tile(-1), cell(13, 0));
  await click('.editor-tab[data-tab="config"]');
  // A focused field in the editor is the hard case for the check that nothing behind the lobby
  // keeps the focus.
  await page.focus('#cfg-fall-ms');
  await lookIntoLobby();
  await page.click('#btn-editor-volver');
  await page.waitForSelector('#editor-exit-dialog.open');
  await lookIntoLobby();
  // The exit dialog was open when the lobby came. Now a cell of the board can be reached, so the
  // dialog no longer covers it.
  await isInFront(cell(13, 0));
  // What the designer is writing waits for nobody, and the lobby waits behind it.
  await page.evaluate(() => document.querySelector<HTMLElement>('.editor-level-item .hint')!.click());
  await page.fill('#editor-level-hint-input', 'Dig deep');
  // The friend is followed while the hint is being written. The dialog has to stay open with its
  // text, and the lobby comes to the front only once the dialog is closed.
  await followFriend(page);
  expect(await page.inputValue('.open #editor-level-hint-input')).toBe('Dig deep');
  await page.click('#btn-level-hint-close');
  await isInFront('.vs-lobby [data-view="requests"]');
  await expectNoFocusBehind();
  await page.keyboard.press('Escape');
  await untilLobbyHasGone();

  await plugInController();
  await followFriend(page);
  // With a controller the lobby is left by its B button, after one step down.
  await tap(BUTTON.DOWN, BUTTON.B);
  await untilLobbyHasGone();
  // After all the visits the brick is still in place and the design still unsaved.
  expect(await design()).toMatchObject({ board: { '13,0': 'brick' }, dirty: true });
  expect(errors).toEqual([]);
});

test('who leaves a co-op game for another match lets the partner go', { timeout: SLOW_TEST_MS }, async () => {
  const [ana, cleo] = await Promise.all([online().open('Ana'), online().open('Cleo')]);
  // Ben's invitation to Cleo exists before the co-op game begins, so she has two to tell apart.
  // She accepts the co-op one first by its game mode.
  const id = await invite(cleo);
  await chooseMode(ana.page, '5');
  await press(ana.page, `${rowOf(cleo)} [data-action="match-add"]`);
  await press(ana.page, '[data-action="challenge-send"]');
  await press(cleo.page, `${NOTICE}[data-game-mode="coop"] [data-action="accept"]`);
  await cleo.page.waitForSelector(`${NOTICE}[data-view="room"]`, PATIENCE);
  await startMatch(ana, cleo);
  // Cleo takes Ben's invitation in the middle of the co-op game. Her own match has to be playable,
  // and Ana must not be left waiting but return to the lobby.
  await accept(cleo, id);
  await steer(cleo.page);
  await ana.page.waitForSelector('#start-screen.versus-lobby-open', PATIENCE);
  await win(cleo.page, id);
  expect([...ana.errors, ...cleo.errors]).toEqual([]);
});

test('who accepts on the title plays on', { timeout: SLOW_TEST_MS }, async () => {
  const player = await online().open('Ana');
  const { page, errors } = player;
  const id = await invite(player);
  // The reload puts the player back on the title with the invitation still open. It is accepted
  // from there, without entering the menu first.
  await page.reload();
  await accept(player, id);
  await steer(page);
  const isConnected = () =>
    page.evaluate(() => (window as unknown as OnlineWindow).QuorravelVersusLobby.connected());
  // Starting from the title skips the menu, so the lobby's connection is checked on its own. It
  // may be made only after play has begun, hence the poll.
  await expect.poll(isConnected, PATIENCE).toBe(true);

  // Reloading in the middle of the match gives it up. The player hears of it once in the menu, by
  // the notice.
  await page.reload();
  await enterMenu(page);
  await page.waitForSelector(`${NOTICE} >> text=You left the match`, PATIENCE);
  expect(errors).toEqual([]);
});
