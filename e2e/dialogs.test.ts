/*
 * Checks which part of the program answers a key, a controller or the pointer while a dialog is
 * open. The page has no game in it: each test begins on an empty document, loads the bundled bench
 * and adds the markup of the dialog it needs. A test then sets what the bench should answer, sends
 * real keys through Playwright or controller input through the bench, and compares the log that
 * `take` empties. Time is stopped or passed in by hand where it matters, so results don't hang on
 * the machine's speed.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { GAME_OVERLAYS } from '../app/scripts/input/overlay-presence';
import { project } from '../tools/project.ts';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type { DialogsBench } from './dialogs.fixture';

declare global {
  interface Window {
    createDialogsBench(language?: 'en' | 'es' | 'zh-CN'): DialogsBench;
    dialogs: DialogsBench;
  }
}

const openGame = useBrowser();
/**
 * Bundled once and injected anew for each test, since the page's document is thrown away in
 * between.
 */
let script = '';
let page: Page;

beforeAll(async () => {
  script = await bundleFixture('dialogs.fixture.ts');
  ({ page } = await openGame());
});

beforeEach(async () => {
  // A new document drops the listeners, the log and the replaced clock of the test before, which
  // lets all tests share one page.
  await page.goto('about:blank');
  await page.setContent('<body><div id="start-screen" style="display: none"></div></body>');
  for (const sheet of ['intros/controls-intro', 'input/virtual-keyboard']) {
    await page.addStyleTag({ content: readFileSync(join(project, `app/styles/${sheet}.css`), 'utf8') });
  }
  // Has to come before the next call, as it is this script that puts `createDialogsBench` on the
  // window.
  await page.addScriptTag({ content: script });
  await page.evaluate(() => {
    window.dialogs = window.createDialogsBench();
  });
});

/**
 * Reading also empties the log, so each call shows what happened since the last one.
 */
const take = () => page.evaluate(() => window.dialogs.take());
/** Time stands still at this moment, so that a busy machine changes nothing. */
const stopClock = (now: number) =>
  page.evaluate((time) => {
    // Changes the method on the page's own `performance`, the object that the bench hands to the
    // input mode. The time then stands until it is set again.
    performance.now = () => time;
  }, now);
/**
 * Merged into what was set before: an earlier answer holds until it is named again.
 */
const answer = (answers: object) =>
  page.evaluate((given) => void Object.assign(window.dialogs.answers, given), answers);
/**
 * Goes to the end of the body, where a test can find it again as the last child.
 */
const show = (markup: string) =>
  page.evaluate((html) => document.body.insertAdjacentHTML('beforeend', html), markup);
const value = (id: string) => page.locator(`#${id}`).inputValue();

/** What each key does, in turn. */
async function press(keys: readonly string[]): Promise<string[]> {
  const done: string[] = [];
  for (const key of keys) {
    await page.keyboard.press(key);
    // Several calls are joined, as in 'r: adminRerollXp, rerollXp'. A key that was swallowed
    // without effect leaves 'x: ', whereas one that slipped past the dialogs would read 'x: game
    // x'.
    done.push(`${key}: ${(await take()).join(', ')}`);
  }
  return done;
}

/** A button that writes down that it was clicked. */
const button = (id: string, name = '') =>
  `<button id="${id}" class="${name}" onclick="dialogs.answers.log(this.id)">${id}</button>`;

describe('an open dialog takes every key, and', () => {
  beforeEach(() =>
    page.evaluate(() => {
      // Remembers the last click and no more, so a test has to read it before the next button is
      // pressed.
      window.dialogs.answers.log = (id: string) => (window.dialogs.answers.clicked = id);
    }),
  );

  // Each row opens one dialog and lists its keys with the calls they must cause, where an empty
  // text means taken but without effect. Objects list whole-number names first, so '5' and '9' are
  // pressed before Space in the first row. Expectation and key presses are read from the same
  // object and stay in step.
  test.each<{ open: string; answers?: object; keys: Record<string, string> }>([
    {
      open: '<div id="jackpot-overlay" class="active"></div>',
      keys: {
        Space: 'jackpotStopNextReel',
        p: 'showPauseMenu',
        Escape: 'showPauseMenu',
        '5': 'adminForceJackpotOutcome 5',
        '9': '',
        x: '',
      },
    },
    {
      // The rest is for the side menu of the match, which the game's own keys reach.
      open: '<div id="jackpot-overlay" class="active"></div>',
      answers: { isVersusPauseOpen: true },
      keys: { Space: 'jackpotStopNextReel', ArrowDown: 'game ArrowDown', Escape: 'game Escape' },
    },
    {
      open: '<div id="creator-level-hint-overlay" class="active"></div>',
      keys: { ArrowDown: 'continueCreatorLevelHint', x: 'continueCreatorLevelHint' },
    },
    {
      open: '<div id="admin-shortcuts-overlay" class="open"></div>',
      answers: { canUseTestingShortcuts: true },
      keys: { i: 'cycleAdminLanguage', s: '', Enter: 'closeAdminShortcutsOverlay' },
    },
    {
      open: '<div id="settings-signout-dialog" class="open"></div>',
      answers: { getSettingsSignOutDialogSelection: 1 },
      keys: {
        ArrowLeft: 'setSettingsSignOutDialogSelection 0',
        Tab: 'setSettingsSignOutDialogSelection 2',
        Backspace: 'closeSettingsSignOutDialog',
      },
    },
    {
      open: '<div id="controller-file-browser" class="active"><button>One</button><button>Two</button></div>',
      keys: {
        Tab: '',
        Enter: 'activate Two',
        'Shift+Tab': '',
        Space: 'activate One',
        ArrowUp: 'move 0 -1',
        Escape: 'controllerFileBrowserBack',
      },
    },
    {
      open: '<div id="world-scores-modal" class="active"></div>',
      keys: { x: '', Escape: 'closeWorldScores' },
    },
    {
      open: '<div id="xp-modal" class="active"></div>',
      answers: { experienceKbIndex: 1, experienceActionButtons: [] },
      keys: {
        r: 'adminRerollXp, rerollXp',
        ArrowLeft: 'setExperienceKbIndex 0',
        ArrowUp: 'setExperienceKbIndex 1',
        ArrowDown: '',
        Enter: 'selectXpCard 1',
        Escape: 'closeExperienceDialog',
      },
    },
  ])('$open answers', async ({ open, answers = {}, keys }) => {
    // These answers don't move along with the keys. With a sign-out selection of 1, ArrowLeft asks
    // for 0 and Tab for 2, both counted from 1.
    await answer(answers);
    await show(open);
    // Makes sure that the markup counts as an open dialog at all, or an id that has changed could
    // look like a key that was refused.
    expect(await page.evaluate(() => window.dialogs.hasBlockingOverlayOpen())).toBe(true);
    const expected = Object.entries(keys).map(([key, calls]) => `${key}: ${calls}`);
    expect(await press(Object.keys(keys))).toEqual(expected);
  });

  test('its buttons are pressed for the player', async () => {
    await show(
      `<div id="rating-modal" class="active">${button('rating-choice-up', 'rating-choice')}${button('rating-choice-down', 'rating-choice')}${button('btn-rating-skip')}</div>`,
    );
    const clicked: unknown[] = [];
    // The selection carries on from one entry to the next. After 'd' it is on the second choice,
    // ArrowUp brings it to the first, ArrowDown to the skip button, and Tab wraps from there to
    // the first choice. Shift+Tab wraps back the other way.
    for (const keys of [
      'Enter',
      'd Space',
      'Escape',
      'ArrowUp Enter',
      'ArrowDown Enter',
      'Tab Enter',
      'Shift+Tab Enter',
    ]) {
      for (const key of keys.split(' ')) await page.keyboard.press(key);
      clicked.push(await page.evaluate(() => window.dialogs.answers.clicked));
    }
    expect(clicked).toEqual([
      'rating-choice-up',
      'rating-choice-down',
      'btn-rating-skip',
      'rating-choice-up',
      'btn-rating-skip',
      'rating-choice-up',
      'btn-rating-skip',
    ]);
    // The buttons were really clicked: no operation was called past them, and no key reached the
    // game.
    expect(await take()).toEqual([]);
  });
});

test("a controller's A answers a result and registers a record, as Enter does, and Space doesn't", async () => {
  const clicked = () =>
    page.evaluate(() => {
      const { answers } = window.dialogs;
      const id = answers.clicked;
      // Cleared on reading, so the silence after Space can't be confused with an older click.
      answers.clicked = '';
      return id;
    });
  await page.evaluate(() => {
    const { answers } = window.dialogs;
    answers.log = (id: string) => (answers.clicked = id);
    // The bench returns this function when the dialog code asks for the overlay's action, and the
    // code then runs it. That makes 'OK' appear.
    answers.overlayAction = () => (answers.clicked = 'OK');
  });
  for (const [dialog, answer] of [
    [`<div id="hs-modal" class="active">${button('hs-submit-btn')}</div>`, 'hs-submit-btn'],
    ['<div id="overlay-card" class="active-overlay"></div>', 'OK'],
  ]) {
    await show(dialog);
    // The same character from a keyboard and from the controller is told apart: the real Space
    // does nothing, the one made from a button confirms.
    await page.keyboard.press('Space');
    expect(await clicked()).toBeFalsy();
    await page.evaluate(() => window.dialogs.pressAsKey(' '));
    expect(await clicked()).toBe(answer);
    // The first dialog has to go before the second is shown, or it would still take the keys.
    await page.evaluate(() => document.body.lastElementChild!.remove());
  }
});

test('the arrows and the controller scroll a result that is longer than its card', async () => {
  // A hundred lines in a box of 200 pixels leave plenty to scroll, so no step is cut short at the
  // end.
  await show(`<div id="overlay-card" class="active-overlay">
    <p id="overlay-msg" style="height: 200px; overflow-y: auto">${'Level<br>'.repeat(100)}</p></div>`);
  const place = () => page.locator('#overlay-msg').evaluate((message) => message.scrollTop);
  await page.keyboard.press('ArrowDown');
  const byKey = await place();
  expect(byKey).toBeGreaterThan(0);
  await page.evaluate(() => window.dialogs.pressAsKey('ArrowDown'));
  expect(await place()).toBeGreaterThan(byKey);
  await page.keyboard.press('ArrowUp');
  // One step up from the second position lands exactly on the first, so controller and keyboard
  // scroll by the same amount.
  expect(await place()).toBe(byKey);
  expect(await take()).toEqual([]);
});

test('an invitation, which Enter accepts, is covered by no dialog', async () => {
  const folder = join(project, 'app/styles');
  const sheets = readdirSync(folder, { encoding: 'utf8', recursive: true })
    .filter((name) => name.endsWith('.css'))
    .map((name) => readFileSync(join(folder, name), 'utf8'));
  // Imports and addresses are cut out because nothing should be fetched. The rules themselves are
  // enough to find the layers.
  await page.addStyleTag({ content: sheets.join('\n').replaceAll(/@import[^;]*;|url\([^)]*\)/g, '') });
  await show('<div id="versus-challenge-notice"></div>');
  // Every overlay the program knows is opened at once, with the class that marks it as open, so
  // one added to that list later is covered by this test too.
  for (const [id, openClass] of GAME_OVERLAYS) await show(`<div id="${id}" class="${openClass}"></div>`);
  const covering = await page.evaluate(() => {
    // 'auto' isn't a number and counts as layer 0.
    const layer = (element: Element) => Number(getComputedStyle(element).zIndex) || 0;
    const invitation = document.querySelector('#versus-challenge-notice')!;
    // The overlays were added beside the invitation, so their layers can be compared directly. The
    // ids that lie higher are what a failure shows.
    return [...invitation.parentElement!.children]
      .filter((other) => layer(other) > layer(invitation))
      .map(({ id }) => id);
  });
  expect(covering).toEqual([]);
});

test('a held key and a held stick answer nothing', async () => {
  await show('<div id="creator-level-hint-overlay" class="active"></div>');
  await page.evaluate(() => {
    // A direction from the controller must not close the hint, though the arrow on a real keyboard
    // does. The second event has `repeat` set, as a key has that was already down when the dialog
    // came.
    window.dialogs.pressAsKey('ArrowLeft');
    document.dispatchEvent(new KeyboardEvent('keydown', { key: 's', repeat: true, bubbles: true }));
  });
  // Empty also means that neither of them was passed on to the game.
  expect(await take()).toEqual([]);
  await page.evaluate(() => window.dialogs.pressAsKey('Enter'));
  expect(await take()).toEqual(['continueCreatorLevelHint']);
});

test('the administrators reach the sounds from a game, the bot from everywhere', async () => {
  // Without the right, both letters are ordinary keys and go to the game.
  expect(await press(['s', 'b'])).toEqual(['s: game s', 'b: game b']);
  await answer({ canUseTestingShortcuts: true, toggleAdminAccessMode: true });
  await page.evaluate(() => {
    // `runMode` is the real state object, so it is set directly and not through the answers.
    window.dialogs.runMode.adminBot = true;
  });
  // Pressing Control is a key of its own and reaches the game; the M that follows is taken for the
  // switch.
  expect(await press(['s', 'Control+m'])).toEqual([
    's: openAudio',
    'Control+m: game Control, toggleAdminAccessMode',
  ]);
  // Over a dialog the sounds no longer open, while the bot can still be switched.
  await show('<div id="xp-modal" class="active"></div>');
  expect(await press(['s', 'b'])).toEqual(['s: ', 'b: cycleAdminBotMode']);
  await answer({ audioOpen: true });
  // The sounds come before the dialog beneath: Escape closes them and not the experience dialog,
  // which is still in the page.
  expect(await press(['b', 'Escape'])).toEqual(['b: ', 'Escape: closeAudio']);
});

test("Enter in a campaign's name saves the campaign", async () => {
  await page.evaluate(() => {
    const dialog = document.body.appendChild(window.dialogs.campaignDialog());
    // The name may stand in a step that is still hidden, and a hidden field can't take the key.
    for (const step of dialog.querySelectorAll<HTMLElement>('[data-step]')) step.hidden = false;
    dialog.addEventListener('submit', (event) => {
      // Keeps the form from leaving the page, which would take the bench with it.
      event.preventDefault();
      window.dialogs.answers.isSubmitted = true;
    });
  });
  // Here Enter is left to the browser, which submits the form by itself. A dialog handler that
  // swallowed the key would break that.
  await page.locator('#campaign-name').press('Enter');
  expect(await page.evaluate(() => window.dialogs.answers.isSubmitted)).toBe(true);
});

test('a record gets its name from the keys, and Backspace skips only an empty one', async () => {
  await show(
    `<div id="hs-modal" class="active" aria-busy="true"><input id="hs-name-input">${button('hs-submit-btn')}</div>`,
  );
  // It is still coming in: these were meant for the screen before.
  expect(await press(['Enter', 'Escape'])).toEqual(['Enter: ', 'Escape: ']);
  await page.locator('#hs-modal').evaluate((dialog) => dialog.setAttribute('aria-busy', 'false'));
  await page.locator('input').focus();
  await page.keyboard.type('A');
  // It doesn't lead to the buttons, from where there would be no way back.
  await page.keyboard.press('Tab');
  await page.keyboard.type('na');
  await page.keyboard.press('Backspace');
  // 'A', then 'na' after a Tab that did nothing, then one letter taken back. Had the Tab moved the
  // focus, 'na' would be missing.
  expect(await value('hs-name-input')).toBe('An');
  expect(await take()).toEqual([]);
  // The first two presses empty 'An' letter by letter. The third finds an empty field and skips
  // the record.
  expect(await press(['Backspace', 'Backspace', 'Backspace'])).toEqual([
    'Backspace: ',
    'Backspace: ',
    'Backspace: closeHighscore skipped',
  ]);
});

test('back leaves the settings, after the name that is being edited', async () => {
  await page.evaluate(() => {
    // The start screen is hidden in the markup of every test. It has to be visible here for its
    // settings to count as open.
    const screen = document.getElementById('start-screen')!;
    screen.style.display = '';
    screen.className = 'settings-open';
  });
  // Two things could be left now, and the inner one goes first: Escape ends the editing and the
  // settings stay.
  await answer({ isPublicNameEditing: true });
  expect(await press(['Escape'])).toEqual(['Escape: cancelPublicNameEdit']);
  await answer({ isPublicNameEditing: false });
  // Unlike a dialog, the settings let other keys through, as the X shows.
  expect(await press(['x', 'Backspace'])).toEqual(['x: game x', 'Backspace: closeSettings']);
});

test('the page keeps its size until Z, and leaves nothing behind', async () => {
  // Reports whether the browser's zoom was prevented for a key and for the wheel with Control
  // held. The events have to be cancelable, or `defaultPrevented` would stay false whatever the
  // guards did.
  const isRefused = (key: string) =>
    page.evaluate((name) => {
      const event = new KeyboardEvent('keydown', {
        key: name,
        ctrlKey: true,
        bubbles: true,
        cancelable: true,
      });
      document.body.dispatchEvent(event);
      const wheel = new WheelEvent('wheel', { ctrlKey: true, bubbles: true, cancelable: true });
      document.body.dispatchEvent(wheel);
      return [event.defaultPrevented, wheel.defaultPrevented];
    }, key);
  expect(await isRefused('+')).toEqual([true, true]);
  // Shift+Z isn't the switch. A plain Z turns the lock off, and the next one turns it on again.
  await page.keyboard.press('Shift+Z');
  expect(await isRefused('0')).toEqual([true, true]);
  await page.keyboard.press('z');
  expect(await isRefused('+')).toEqual([false, false]);
  await page.keyboard.press('z');
  expect(await isRefused('-')).toEqual([true, true]);
  // The lock was on just before, so the two false values can come from nothing but the removed
  // listeners.
  await page.evaluate(() => window.dialogs.release());
  expect(await isRefused('+')).toEqual([false, false]);
});

test('the pointer goes with the first key and comes back with a real move', async () => {
  const state = () =>
    page.evaluate(() => [
      document.body.classList.contains('cursor-hidden'),
      window.dialogs.inputMode.source(),
    ]);
  await stopClock(1000);
  await page.keyboard.press('x');
  expect(await state()).toEqual([true, 'keyboard']);
  // The first move after the key sets the point from which the way is measured.
  await page.mouse.move(300, 300);
  await stopClock(1500);
  // 500 ms after the key the time is up, but 11 pixels aren't enough. The next move adds one more,
  // and the 12 are counted from 300, not from the last event.
  await page.mouse.move(311, 300);
  expect(await state()).toEqual([true, 'keyboard']);
  await page.mouse.move(312, 300);
  expect(await state()).toEqual([false, 'mouse']);

  await page.keyboard.press('x');
  await page.mouse.move(300, 300);
  // 499 ms after the key, even 200 pixels don't bring the pointer back.
  await stopClock(1999);
  await page.mouse.move(500, 300);
  expect(await state()).toEqual([true, 'keyboard']);
});

describe('the guide to the controls', () => {
  const open = (options: object) =>
    page.evaluate((given) => {
      // The promise stays open as long as the guide does, so it isn't awaited here. Its result is
      // kept: undefined means still open, true closed, and false that it wasn't shown.
      const shown = window.dialogs.controlsIntro.show(given);
      void shown.then((closed) => {
        window.dialogs.answers.closed = closed;
      });
    }, options);
  const closed = () => page.evaluate(() => window.dialogs.answers.closed);
  const overlay = () => page.locator('#controls-intro-overlay');

  test('keeps keys and pointer from the game until it is closed', async () => {
    await answer({ gameplayTipsEnabledForSession: true, shouldPersistGameplayHelperSeen: true });
    await page.evaluate(() => {
      // Sits on the body, where a click that got through the guide would arrive.
      document.body.addEventListener('pointerdown', () => {
        window.dialogs.answers.touched = true;
      });
    });
    await open({});
    // Drops what opening the guide has written down, so the later list holds the closing alone.
    await take();
    expect(await press(['x', 'ArrowLeft'])).toEqual(['x: ', 'ArrowLeft: ']);
    await page.mouse.click(400, 500);
    expect(await closed()).toBeUndefined();
    expect(await page.evaluate(() => window.dialogs.answers.touched)).toBeUndefined();
    await page.keyboard.press('Enter');
    expect(await closed()).toBe(true);
    // The guide is marked as seen when it closes, and the helpers that had to wait are let go
    // after that.
    expect(await take()).toEqual(['markSeenHelper controlsIntro 2', 'drainCoopHelperOpens']);
    expect(await overlay().count()).toBe(0);
    // With the guide gone, the same key reaches the game again.
    expect(await press(['x'])).toEqual(['x: game x']);
  });

  test('stays away once it was seen, but not before a match', async () => {
    await answer({
      gameplayTipsEnabledForSession: true,
      shouldPersistGameplayHelperSeen: true,
      hasSeenHelper: true,
    });
    await open({});
    // Already seen, so the promise answers false without the guide having been up.
    expect(await closed()).toBe(false);
    await page.evaluate(() => {
      const reports = { count: 0 };
      const closeControls = () => {
        reports.count++;
        // The report to the other player fails on purpose. The guide has to close all the same.
        return Promise.reject(new Error('offline'));
      };
      Object.assign(window, { reports, QuorravelVersusLobby: { challenges: { closeControls } } });
    });
    const reports = () =>
      page.evaluate(() => (window as unknown as { reports: { count: number } }).reports.count);
    // `force` shows it although it was seen, and the choice to hide it next time isn't offered
    // before a match.
    await open({ force: true, mode: 'versus' });
    expect(await page.locator('#controls-intro-hide-next').isVisible()).toBe(false);
    await page.keyboard.press('Tab');
    await page.keyboard.press('Enter');
    expect(await closed()).toBe(true);
    expect(await reports()).toBe(1);

    await open({ force: true, mode: 'versus' });
    // A close that came from the other side isn't reported back, so the count stays at 1.
    await page.evaluate(() => window.dialogs.controlsIntro.close({ synchronized: true }));
    expect(await reports()).toBe(1);
  });

  test('is worked by a controller, at the pace of every menu', async () => {
    await open({ force: true });
    await take();
    const selected: number[] = [];
    // The same button is held through all five frames. The selection stands until 300 ms have
    // passed, then changes every 180 ms: at 300 and at 480, but not at 299 or 479. With two places
    // the second change leads back to 0.
    for (const time of [0, 299, 300, 479, 480]) {
      await page.evaluate((now) => window.dialogs.frame(now, 15), time);
      selected.push(await page.evaluate(() => window.dialogs.controlsIntro.selectedIndex()));
    }
    expect(selected).toEqual([0, 0, 1, 1, 0]);
    await page.evaluate(() => window.dialogs.frame(600, 1));
    expect(await closed()).toBe(true);
    // Closed without a mark here, so the guide would come again.
    expect(await take()).not.toContain('markSeenHelper controlsIntro 2');
  });
});

describe('the on-screen keyboard', () => {
  // Indices of the buttons in the standard controller layout.
  const A = 0;
  const B = 1;
  const Y = 3;
  const START = 9;
  const DOWN = 13;
  const RIGHT = 15;

  /** Presses these buttons one after the other. */
  const tap = (...buttons: number[]) =>
    page.evaluate((list) => {
      for (const held of list) {
        // Each button is held for one frame and released in the next. Without the empty frame, A
        // twice in a row would be a single long press.
        window.dialogs.frame(0, held);
        window.dialogs.frame(0);
      }
    }, buttons);
  const useController = () => page.evaluate(() => window.dialogs.inputMode.setControlInputMode('gamepad'));
  const isOpen = () => page.evaluate(() => window.dialogs.keyboard.state.active);

  beforeEach(() =>
    page.evaluate(() => {
      document.body.insertAdjacentHTML(
        'beforeend',
        '<input id="name" maxlength="5"><input id="search" type="search" data-gamepad-keyboard="confirm">',
      );
      const events: string[] = [];
      // Caught at the document, after rising from the field, so they show what the page's own
      // listeners would be told.
      for (const type of ['input', 'change']) document.addEventListener(type, () => events.push(type));
      window.dialogs.answers.events = events;
    }),
  );
  // Emptied on reading, as the log is.
  const events = () => page.evaluate(() => (window.dialogs.answers.events as string[]).splice(0).join(' '));

  test('opens on a focused field and types into it', async () => {
    await useController();
    // With the controller in use, the focus alone opens the keyboard.
    await page.locator('#name').focus();
    await tap(A, RIGHT, A, Y);
    // A types the key under the selection, first as a capital and then small, and Y adds a space.
    expect(await value('name')).toBe('Qw ');
    await page.keyboard.type('a1b2');
    // Three characters are there and the field allows 5, so 'a1' fits and 'b2' is dropped. Dropped
    // characters cause no event, which leaves five.
    expect(await value('name')).toBe('Qw a1');
    expect(await events()).toBe('input input input input input');
    expect(await take()).toEqual([]);
    await tap(START);
    // START closes and confirms, and `change` comes just this once, not with each letter.
    expect([await isOpen(), await events()]).toEqual([false, 'input change']);
    expect(await page.locator('#virtual-keyboard-overlay').count()).toBe(0);
  });

  test.each([
    ['all', 0, 5, 'Qq'],
    ['a part', 1, 3, 'Nqqod'],
  ])('types over %s of the text, as it is selected', async (_, start, end, typed) => {
    await useController();
    await page.locator('#name').evaluate(
      (field: HTMLInputElement, range) => {
        field.value = 'Nobod';
        field.focus();
        field.setSelectionRange(...range);
      },
      [start, end] as [number, number],
    );
    // The preview has to show the selection before the first key, since the change reaches it a
    // little later.
    const selected = page.locator('#virtual-keyboard-preview mark');
    await expect.poll(() => selected.textContent()).toBe('Nobod'.slice(start, end));
    // The first letter replaces the selection and the second follows it. From 'Nobod' with 'ob'
    // selected comes 'Nqqod', which still fits the limit of 5; the capital appears just at the
    // start of the text.
    await tap(A, A);
    expect(await value('name')).toBe(typed);
  });

  test('gives the old text back, and leaves a field alone that it has just left', async () => {
    await page.locator('#name').evaluate((field: HTMLInputElement) => {
      field.value = 'Old';
      field.focus();
    });
    // The field got its focus while no controller was in use. Switching to one opens the keyboard
    // for it afterwards.
    await useController();
    await expect.poll(isOpen).toBe(true);
    await stopClock(1000);
    await page.keyboard.press('Backspace');
    expect(await value('name')).toBe('Ol');
    // B discards the edit. The field hears an `input` for the restored text but no `change`, as
    // nothing has changed in the end.
    await tap(B);
    expect(await value('name')).toBe('Old');
    expect(await events()).toBe('input input');
    // The clock hasn't moved since the keyboard closed, so returning to the field must not open it
    // again at once.
    await useController();
    await page.locator('#name').focus();
    expect(await isOpen()).toBe(false);
    await stopClock(2000);
    // A field that has the focus gets no new focus event. It has to lose it first.
    await page.locator('#name').blur();
    await page.locator('#name').focus();
    expect(await isOpen()).toBe(true);
    // When the field leaves the page, the keyboard closes with it and isn't left typing into
    // nothing.
    await page.evaluate(() => document.getElementById('name')!.remove());
    expect(await isOpen()).toBe(false);
  });

  test('waits for a confirmation where a search would be in the way', async () => {
    await useController();
    await page.locator('#search').focus();
    expect(await isOpen()).toBe(false);
    // The controller's A as a key is the confirmation that this field asks for in its markup.
    await page.evaluate(() => window.dialogs.pressAsKey(' '));
    expect(await isOpen()).toBe(true);
    await tap(START);
    // After closing, the focus is back on the field, so the player goes on from where he was.
    expect(await page.evaluate(() => document.activeElement?.id)).toBe('search');
  });

  test('keeps the place along rows of different length', async () => {
    await useController();
    await page.locator('#name').focus();
    const place = () =>
      page.evaluate(() => {
        const { row, col } = window.dialogs.keyboard.state;
        return [row, col];
      });
    // Five steps right and two down end in column 3 and not 5: the rows differ in length and their
    // keys in width, so it is the place across the keyboard that is kept, not the index.
    await tap(RIGHT, RIGHT, RIGHT, RIGHT, RIGHT, DOWN, DOWN);
    expect(await place()).toEqual([2, 3]);
    await tap(DOWN, DOWN, DOWN, RIGHT, RIGHT);
    expect(await place()).toEqual([4, 1]);
  });
});
