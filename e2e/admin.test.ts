/*
 * Drives the administrators' tools in a browser: the mode itself, its keys, the error log and the
 * list of sounds. The fixture is bundled once, but each test loads the page again and makes a new
 * bench, so nothing carries over. A test changes facts or answers, acts by key, click or
 * controller, and compares what the page shows with the calls that the bench has written down.
 * Reading those calls also clears them, so the order of the take calls matters.
 */
import type { Page } from 'playwright-core';
import { beforeAll, beforeEach, describe, expect, inject, test } from 'vitest';
import type { AdminBench } from './admin.fixture';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';

/**
 * For the type checker only: createAdminBench comes from the bundled script, and tools is set
 * before each test.
 */
declare global {
  interface Window {
    createAdminBench(): AdminBench;
    tools: AdminBench;
  }
}

const openGame = useBrowser();
let script = '';
let page: Page;

beforeAll(async () => {
  script = await bundleFixture('admin.fixture.ts');
  ({ page } = await openGame());
  // Answers the address with a small page of its own, so no server has to know it. The pause
  // overlay starts out active, which the test of freezing needs to see it closed.
  await page.route('**/admin-bench', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: '<body><div id="start-screen"></div><div id="pause-overlay" class="active"></div></body>',
    }),
  );
});

beforeEach(async () => {
  // Loading again throws away the classes, elements and listeners that the last test added. The
  // route belongs to the page object and stays.
  await page.goto(`${inject('address')}admin-bench`);
  await page.addScriptTag({ content: script });
  // The braces matter: without them the bench would be the result, and a result has to be
  // serialised on its way out of the page.
  await page.evaluate(() => {
    window.tools = window.createAdminBench();
  });
});

/**
 * Gives the calls since the last take and empties the list.
 */
const take = () => page.evaluate(() => window.tools.take());
/**
 * Here void keeps the changed object from being sent back.
 */
const set = (facts: Partial<AdminBench['facts']>) =>
  page.evaluate((given) => void Object.assign(window.tools.facts, given), facts);
/**
 * True means that the switch was made, in either direction, not that the mode is now on; isMarked
 * tells that.
 */
const toggle = () => page.evaluate(() => window.tools.admin._toggleAdminAccessMode());
const isMarked = () => page.evaluate(() => document.documentElement.classList.contains('admin-mode-active'));
const addToStartScreen = (name: string) =>
  page.evaluate((added) => document.getElementById('start-screen')!.classList.add(added), name);

/** Switches the mode on and puts the sheet of keys away. */
async function switchOn(): Promise<void> {
  await toggle();
  await page.locator('#admin-shortcuts-ok').click();
  // Drops the calls made by switching on, among them the first GET of the error log, so a test
  // begins with an empty list.
  await take();
}

describe("the administrators' mode", () => {
  test('is for administrators, and not while they type', async () => {
    await set({ isRealAdmin: false });
    expect([await toggle(), await isMarked()]).toEqual([false, false]);
    await set({ isRealAdmin: true });
    await page.evaluate(() => {
      // Even a slider counts as typing here, not just a field for text.
      document.body.insertAdjacentHTML('beforeend', '<input type="range">');
      document.querySelector('input')!.focus();
    });
    expect([await toggle(), await isMarked(), await take()]).toEqual([false, false, []]);
  });

  test('shows its keys, and takes back all that it has done', async () => {
    expect([await toggle(), await isMarked()]).toEqual([true, true]);
    const sheet = page.locator('#admin-shortcuts-overlay.open');
    expect(await sheet.locator('.admin-shortcut-row').count()).toBe(13);
    // The whole list is compared, so an additional call or another order fails as well. The error
    // log asks for its first page as soon as the mode is on.
    expect(await take()).toEqual([
      '_markAdminUsedForRun',
      '_updateCampaignEditorBtn',
      'updateUserChip',
      'updateSettingsSessionPanel',
      '_attractorStop',
      'GET client-errors',
    ]);
    await set({ language: 'es' });
    // Shown again, the sheet takes the language that holds now, not the one it was first made
    // with.
    await page.evaluate(() => window.tools.admin._showAdminShortcutsOverlay());
    expect(await page.locator('#admin-shortcuts-title').textContent()).toBe('MODO ADMIN');
    await take();
    await page.locator('#admin-shortcuts-ok').click();
    // The attractor was stopped when the mode went on, and starts over only when the sheet is put
    // away.
    expect([await sheet.count(), await take()]).toEqual([0, ['_attractorReset']]);

    // The open map and the forced card each add calls when the mode goes off: the map is drawn
    // again and brought to the selected level, and the cards are rolled anew.
    await addToStartScreen('campaign-worlds-open');
    await set({ forcedCard: true });
    expect([await toggle(), await isMarked()]).toEqual([true, false]);
    // The last call in the list waits for the next frame. Callbacks run in the order they were
    // requested, so this one comes after it.
    await page.evaluate(() => new Promise(requestAnimationFrame));
    expect(await take()).toEqual([
      '_closePracticeUpgradeDialog null',
      '_setAdminBotMode false {"announce":false}',
      '_clearAdminGrantedCardEffects',
      'clearAdminPreview',
      'rerollExperienceCards',
      '_cancelTrailerCaptureState',
      'renderCampaignWorldMap {"centerOnSelected":true}',
      '_updateCampaignEditorBtn',
      'updateUserChip',
      'updateSettingsSessionPanel',
      'focusCampaignRouteOnSelected {"animate":true}',
    ]);
  });

  test('switched off over the inventory, leaves only the cards that are owned there', async () => {
    await switchOn();
    await addToStartScreen('inventory-open');
    await toggle();
    const calls = await take();
    // Drawing the inventory before the preview is cleared would leave the borrowed cards on it. A
    // missing redraw fails too, because indexOf then gives -1.
    expect(calls.indexOf('initInventoryScreen {"preserveSelection":true}')).toBeGreaterThan(
      calls.indexOf('clearAdminPreview'),
    );
  });

  test('switched off before its keys are there, shows none', async () => {
    // Both switches happen in one call, so no frame or timer of the page can come between them.
    await page.evaluate(() => {
      window.tools.admin._toggleAdminAccessMode();
      window.tools.admin._toggleAdminAccessMode();
    });
    // Gives a sheet that was still due the time to appear; without the wait the check could pass
    // too early.
    await page.waitForTimeout(50);
    expect(await page.locator('#admin-shortcuts-overlay').count()).toBe(0);
  });
});

describe('the keys', () => {
  const press = async (key: string) => {
    await page.keyboard.press(key);
    return take();
  };

  test('work in the mode only, and each where it belongs', async () => {
    // Before the mode is on, the key does nothing.
    expect(await press('g')).toEqual([]);
    await switchOn();
    expect(await press('f')).toEqual(['endgamePreview']);
    expect(await press('i')).toEqual(['_cycleAdminLanguage']);
    expect(await press('v')).toEqual(['_startTrailerCapture']);
    // With Control held, the key is left to the browser.
    expect(await press('Control+g')).toEqual([]);
    await addToStartScreen('inventory-open');
    // The capital letter works like the small one. Over the inventory the cards are drawn again as
    // well, so that the new ones show.
    expect(await press('Shift+G')).toEqual([
      '_activateAllLegendaryAdminPreview',
      'initInventoryScreen {"preserveSelection":true}',
    ]);

    await set({ isMainMenu: false });
    await page.evaluate(() =>
      document.body.insertAdjacentHTML('beforeend', '<div id="auth-modal" class="active"></div>'),
    );
    // Away from the menu and under an open dialog these three do nothing, while g still works.
    expect([await press('f'), await press('i'), await press('v')]).toEqual([[], [], []]);
    expect((await press('g'))[0]).toBe('_activateAllLegendaryAdminPreview');
  });

  test('freeze a running game without a menu', async () => {
    // Gives the shortcut's own answer, then running and paused as it left them.
    const run = (operation: 'pauseGameplayLoop' | 'resumeGameplayLoop') =>
      page.evaluate((name) => {
        const { admin, runMode } = window.tools;
        return [admin._adminShortcuts[name](), runMode.running, runMode.paused];
      }, operation);
    await switchOn();
    // With no game running there is nothing to freeze, so it refuses and changes neither flag.
    expect(await run('pauseGameplayLoop')).toEqual([false, false, false]);
    await page.evaluate(() => {
      window.tools.runMode.running = true;
    });
    expect(await run('pauseGameplayLoop')).toEqual([true, false, true]);
    // The page began with this overlay active. An empty class shows that freezing took the pause
    // menu away.
    expect(await page.locator('#pause-overlay').getAttribute('class')).toBe('');
    expect(await run('resumeGameplayLoop')).toEqual([true, true, false]);

    await run('pauseGameplayLoop');
    // An open pause menu means an ordinary pause, which this shortcut must not end, so the flags
    // stay as they were.
    await page.evaluate(() => document.getElementById('pause-overlay')!.classList.add('active'));
    expect(await run('resumeGameplayLoop')).toEqual([false, false, true]);
  });
});

describe('the error log', () => {
  const trigger = () => page.locator('#client-error-log-trigger');
  const dialog = () => page.locator('#client-error-log-dialog');
  const cards = () => page.locator('.client-error-log-entry');
  // Merges into the answers that are there; a key that isn't given keeps its old one.
  const answer = (pages: AdminBench['pages']) =>
    page.evaluate((given) => void Object.assign(window.tools.pages, given), pages);
  const reports = (...ids: string[]) => ids.map((id) => ({ id, message: `Error ${id}` }));

  test('is offered when there is something to read, and on the menu alone', async () => {
    await switchOn();
    // The bench has no pages yet, so the log came back empty and its button stays away.
    expect(await trigger().isVisible()).toBe(false);
    await toggle();
    // The first page is empty but has a token, so the log must read on before it decides that
    // there is nothing. The blank in the token checks that it is escaped in the address.
    await answer({ '': { nextToken: 'a b' }, 'a b': { errors: reports('1') } });
    await take();
    // Switching on again makes the log ask anew, now with the answers above.
    await toggle();
    await page.locator('#admin-shortcuts-ok').click();
    await trigger().click();
    expect(await cards().count()).toBe(1);
    expect((await take()).filter((call) => call.startsWith('GET'))).toEqual([
      'GET client-errors',
      'GET client-errors a b',
    ]);
    await set({ isMainMenu: false });
    await addToStartScreen('settings-open');
    // Nobody closes the dialog; it goes by itself once the menu is left, and that may take a
    // moment.
    await dialog().waitFor({ state: 'hidden' });
    expect(await trigger().isVisible()).toBe(false);
  });

  test('shows what players sent as text, and what is missing', async () => {
    // The markup must come out as plain letters, and the score of 0 must be shown as 0, not as a
    // dash like the facts that are missing.
    await answer({
      '': { errors: [{ message: '<b>no</b>', receivedAt: 'once', score: 0, stack: 'at <i>' }] },
    });
    await switchOn();
    await trigger().click();
    expect(await cards().locator('h3').textContent()).toBe('<b>no</b>');
    expect(await cards().locator('.client-error-log-facts > *').allTextContents()).toEqual([
      'once',
      'User: —',
      'World: —',
      'Level: —',
      'Play time: —',
      'Score: 0',
    ]);
    // Without an id there is nothing to name in a DELETE.
    expect(await page.locator('.client-error-log-delete').isDisabled()).toBe(true);
    // Click and reading share one call into the page, since a second trip from the test might come
    // after the label has changed back.
    const label = await page.locator('.client-error-log-copy').evaluate(async (button) => {
      (button as HTMLElement).click();
      // It says so for a moment only.
      await new Promise((resolve) => setTimeout(resolve, 0));
      return button.textContent;
    });
    expect([label, await take()]).toEqual(['Copied', expect.arrayContaining(['copy "at <i>"'])]);
  });

  test('follows the language of the menu that it stands on', async () => {
    await answer({ '': { errors: reports('1') } });
    await switchOn();
    // The tools take the language from the facts, and the root element's lang is changed along
    // with it, as the button is already standing there.
    await set({ language: 'es' });
    await page.evaluate(() => document.documentElement.setAttribute('lang', 'es'));
    await page.getByText('Ver LOG').click();
    expect(await page.locator('#client-error-log-title').textContent()).toBe('LOG de errores');
  });

  test('deletes at the second click', async () => {
    // The slash in the id has to be escaped, or it would split the path. The 500 makes the first
    // deletion fail.
    await answer({ '': { errors: reports('1/2') }, DELETE: 500 });
    await switchOn();
    await trigger().click();
    const remove = page.locator('.client-error-log-delete');
    await take();
    await remove.click();
    // The first click only asks for confirmation, and nothing is sent.
    expect(await take()).toEqual([]);
    await remove.click();
    await page.getByText('Could not delete the error.').waitFor();
    expect(await take()).toEqual(['DELETE 1%2F2']);
    // After the failure the entry is still there and has to be confirmed from the start, so two
    // clicks are needed again.
    await answer({ DELETE: {} });
    await remove.click();
    await remove.click();
    await page.getByText('No errors recorded.').waitFor();
    // With the last entry gone the dialog stays open to say so, but the button on the menu
    // disappears.
    expect([await dialog().isVisible(), await trigger().isVisible()]).toEqual([true, false]);
  });

  test('loads until it fills the dialog, and stops at a failure', async () => {
    // Three pages in a chain, of which the last fails. One short entry doesn't fill the dialog, so
    // the log goes on without any scrolling.
    await answer({
      '': { errors: reports('1'), nextToken: '2' },
      '2': { errors: reports('2'), nextToken: '3' },
      '3': 500,
    });
    await switchOn();
    await trigger().click();
    // The condition is asked again and again and empties the list each time, so the list holds
    // only what came after the third request.
    await page.waitForFunction(() => window.tools.take().includes('GET client-errors 3'));
    await page.waitForTimeout(60);
    // Both entries that arrived are kept, and the failed page isn't asked for again in the time
    // waited.
    expect([await cards().count(), await take()]).toEqual([2, []]);
  });

  test('keeps its keys from the menu', async () => {
    await answer({ '': { errors: reports('1') } });
    await switchOn();
    await trigger().click();
    // Collects the keys that get through to the document in its title, which is empty at first. It
    // has to be still empty at the end.
    await page.evaluate(() => {
      document.addEventListener('keydown', ({ key }) => {
        document.title += key;
      });
    });
    await page.keyboard.press('g');
    // Goes back to a delete button, where Enter then counts as its first click.
    await page.keyboard.press('Shift+Tab');
    await page.keyboard.press('Enter');
    expect(await page.locator('.awaiting-confirm').count()).toBe(1);
    await page.keyboard.press('Escape');
    expect([await dialog().isVisible(), await page.title()]).toEqual([false, '']);
    // The focus returns to the button that opened the dialog, so play by keys can go on from
    // there.
    expect(await page.evaluate(() => document.activeElement?.id)).toBe('client-error-log-trigger');
  });

  test('is read and worked with a controller', async () => {
    await answer({ '': { errors: reports('1', '2') } });
    await switchOn();
    await trigger().click();
    const press = (...keys: string[]) =>
      page.evaluate((given) => given.forEach((key) => void window.tools.pressAsKey(key)), keys);
    // Four steps down end on the delete button of the second entry, and the blank presses it once.
    await press('ArrowDown', 'ArrowDown', 'ArrowDown', 'ArrowDown', ' ');
    expect(await cards().last().locator('.awaiting-confirm').count()).toBe(1);
    // One step further is a button that closes the dialog.
    await press('ArrowDown', ' ');
    expect(await dialog().isVisible()).toBe(false);
  });
});

describe('the list of sounds', () => {
  const row = (id: string) => page.locator(`[data-audio-id="${id}"]`);
  // Gives the class of the focused element, or its tag if it has none.
  const focused = () =>
    page.evaluate(() => (document.activeElement as HTMLElement).className || document.activeElement!.tagName);
  const music = () =>
    page.evaluate(() => [window.tools.music.getCurrentTrack(), window.tools.music.isPaused()]);

  // Runs after the outer beforeEach, so the bench is new. Music is playing and the game is running
  // before the list opens; only then can the tests see that both are stopped and given back.
  beforeEach(async () => {
    await switchOn();
    await page.evaluate(() => {
      window.tools.sound.open();
      window.tools.music.play('ice');
      window.tools.runMode.running = true;
      window.tools.admin._adminShortcuts.openAudio();
    });
    await row('file:assets/levels/campaign/hurry_up.mp3').waitFor();
  });

  test('quiets the game, and gives it back as it was', async () => {
    expect(await music()).toEqual(['ice', true]);
    // A click on a row plays it, and a second click on the same row stops it and puts the game's
    // own track back, still paused.
    await row('music:forest').click();
    expect(await music()).toEqual(['forest', false]);
    await row('music:forest').click();
    expect(await music()).toEqual(['ice', true]);
    expect(await page.evaluate(() => window.tools.runMode.running)).toBe(false);
    await page.keyboard.press('Escape');
    expect([await page.locator('#audio-debug-dialog').count(), await music()]).toEqual([0, ['ice', false]]);
    // Closing starts again what opening had stopped: the track and the game.
    expect(await page.evaluate(() => window.tools.runMode.running)).toBe(true);
  });

  test('finds a sound by its source, and an effect ends by itself', async () => {
    const search = page.locator('#audio-debug-dialog input[type="search"]');
    // Blanks, quotation marks and capitals make no difference. The name that is found doesn't
    // contain the word, so the match comes from elsewhere in the entry.
    await search.fill('  "WIN"');
    expect(await page.locator('.audio-debug-row b').allTextContents()).toEqual(['Jackpot Result · premio']);
    const found = page.locator('.audio-debug-row');
    await found.click();
    expect(await found.getAttribute('aria-label')).toBe('Stop: Jackpot Result · premio');
    // Nobody clicks again: the row must change back by itself when the effect is over.
    await page.locator('.audio-debug-row[aria-pressed="false"]').waitFor();
    await search.fill('no such sound');
    expect(await page.locator('.audio-debug-empty').textContent()).toBe('No results.');
    // How many were found, and how many there are. A sound added to or taken from the list changes
    // the second number.
    expect(await page.locator('.audio-debug-count').textContent()).toMatch(/^0 \/ 122$/);
  });

  test('closes by a click beside it, not by a drag on its slider that ends there', async () => {
    const dialog = page.locator('#audio-debug-dialog');
    const openAfter: number[] = [];
    // A browser sends the click to the element around both ends when press and release fall on
    // different ones. So the dialog also gets a click after a drag from the slider, and must go by
    // where the press began.
    for (const pressed of [dialog.locator('input[type="range"]'), dialog]) {
      await pressed.dispatchEvent('pointerdown');
      await dialog.dispatchEvent('click');
      openAfter.push(await dialog.count());
    }
    // The dialog is still there after the drag, and gone once press and click both hit it
    // directly.
    expect(openAfter).toEqual([1, 0]);
  });

  test('is worked by keys', async () => {
    await page.keyboard.press('ArrowDown');
    expect(await focused()).toBe('audio-debug-row');
    await page.locator('.audio-debug-close').focus();
    // The focus goes round within the dialog: back from the first button to the last, and forward
    // to the first again.
    await page.keyboard.press('Shift+Tab');
    expect(await focused()).toBe('audio-debug-footer-close');
    await page.keyboard.press('Tab');
    await page.keyboard.press('ArrowRight');
    expect(await focused()).toBe('audio-debug-close');
    await page.keyboard.press('ArrowDown');
    await page.keyboard.press('ArrowRight');
    const list = page.locator('.audio-debug-list');
    const scrolledTo = await list.evaluate((element) => {
      // Makes the list so small that it has to scroll, whatever the size of the window.
      element.style.cssText = 'width: 60px; height: 60px; overflow: auto';
      element.scrollTop = 100;
      return element.scrollTop;
    });
    await page.keyboard.press('Enter');
    expect(await page.locator('.audio-debug-tab[aria-pressed="true"]').textContent()).toBe('Music');
    // The 100 proves that the list really had been scrolled; otherwise the 0 after choosing the
    // tab would say nothing.
    expect([scrolledTo, await list.evaluate(({ scrollTop }) => scrollTop)]).toEqual([100, 0]);
  });

  test('is worked by a controller', async () => {
    // Holds one button of a made-up controller at the given times, with the sticks at rest. The
    // times are handed over as now, so nothing has to be waited for. Gives for each the place of
    // the focus among the dialog's buttons and fields, or false if the dialog didn't take the
    // input.
    const hold = (button: number, times: number[]) =>
      page.evaluate(
        ([held, frames]) => {
          const buttons = Array.from({ length: 17 }, (_, index) => ({ pressed: index === held }));
          const pad = { buttons, axes: [0, 0, 0, 0] } as unknown as Gamepad;
          return frames.map((now) => {
            const isTaken = window.tools.admin._adminShortcuts.handleAudioGamepad(pad, now);
            const all = [...document.querySelectorAll('#audio-debug-dialog :is(button, input)')];
            return isTaken && all.indexOf(document.activeElement!);
          });
        },
        [button, times] as const,
      );
    // Button 13 is down on a standard controller. It steps at once, again after 260 milliseconds
    // and then after another 150; a millisecond earlier the focus hasn't moved.
    expect(await hold(13, [0, 259, 260, 409, 410])).toEqual([6, 6, 7, 7, 8]);
    const slider = page.locator('#audio-debug-dialog input[type="range"]');
    await slider.focus();
    // Right on a focused slider changes its value instead of moving the focus; the second time is
    // late enough to count as a repeat.
    await hold(15, [1000, 1260]);
    expect(await slider.inputValue()).toBe('65');
    // The first press closes the dialog and is still taken, but the focus is no longer inside,
    // hence -1. At the next frame there is no dialog to take it.
    expect(await hold(1, [2000, 2016])).toEqual([-1, false]);
  });
});
