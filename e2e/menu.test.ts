/*
 * Drives the main menu in a browser page and checks mainly which item is marked and what the menu
 * has asked of the game. One page and one bundled script serve the whole run, and open() builds
 * the document afresh before each test, so that no test inherits another's listeners or globals.
 * The bench on window.menu keeps a log of requests, which take() reads and empties, so an
 * expectation covers just the time since the previous take(). Tests that need other facts call
 * open() again, and openPlay() goes one layer deeper.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { project } from '../tools/project.ts';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type { MenuBench } from './menu.fixture';

/**
 * The facts are partial: a test names those it cares about, and the bench has to supply the rest.
 */
type CreateMenuBench = (language?: 'en', facts?: Partial<MenuBench['facts']>) => MenuBench;

declare global {
  interface Window {
    createMenuBench: CreateMenuBench;
    menu: MenuBench;
    /**
     * Optional, since a blank page lacks it until the menu is set up. The callers here come later
     * and assert it.
     */
    enterMainMenuFromSplash?(): boolean;
  }
}

const openGame = useBrowser();
let script = '';
let page: Page;

// Bundling and starting the browser take long, so both happen once. What a test changes in the
// page is undone by the navigation in open().
beforeAll(async () => {
  script = await bundleFixture('menu.fixture.ts');
  ({ page } = await openGame());
});

/** Opens the menu, on its title unless told otherwise. Motion is switched off where nothing waits for it. */
async function open(facts: Partial<MenuBench['facts']> = {}, { onTitle = false } = {}): Promise<void> {
  // Navigating gives a new window. Calling setContent alone would write into the old one and leave
  // window.menu and other globals in place.
  await page.goto('about:blank');
  await page.setContent('<body><div id="start-screen" class="splash"></div></body>');
  for (const sheet of ['menu/menu', 'menu/splash', 'menu/user-chip']) {
    const content = readFileSync(join(project, `app/styles/${sheet}.css`), 'utf8');
    // No test here looks at the pictures, so each url(...) becomes none and the sheets request
    // nothing.
    await page.addStyleTag({ content: content.replaceAll(/url\([^)]*\)/g, 'none') });
  }
  // Only animations are stopped. Transitions still run, because openPlay() watches for the inline
  // transition-delay to go.
  await page.addStyleTag({
    content:
      '#start-screen { position: fixed; inset: 0 } *, ::before, ::after { animation: none !important }',
  });
  await page.addScriptTag({ content: script });
  // The facts cross into the page as a serialised copy. Changing the object in the test afterwards
  // has no effect there, so a test writes to window.menu.facts instead.
  await page.evaluate((given) => {
    window.menu = window.createMenuBench('en', given);
  }, facts);
  // The editor's item appears with the first player.
  await page.waitForSelector('#btn-level-editor:not(.menu-collapsed)', { state: 'attached' });
  // Entering the menu and emptying the log come last, so that nothing written down during the
  // start is taken for an answer to the test's first key.
  if (!onTitle) await page.evaluate(() => window.enterMainMenuFromSplash!());
  await take();
}

beforeEach(() => open());

const take = () => page.evaluate(() => window.menu.take());
/**
 * Undefined when no item is marked; walk() writes that down as an empty string.
 */
const selected = () => page.evaluate(() => document.querySelector<HTMLElement>('.selected')?.dataset.action);
const item = (action: string) => page.locator(`.sim-item[data-action="${action}"]`);

/** Opens the layer behind PLAY, and waits until it takes input. */
async function openPlay(): Promise<void> {
  await page.keyboard.press('1');
  // The first wait ends when the marked item belongs to a deeper layer, the second when no item
  // has an inline transition-delay left. A key pressed while the layers still change places would
  // be lost.
  await page.waitForFunction(() => document.querySelector('.selected')?.getAttribute('data-menu-layer'));
  await page.waitForFunction(
    () => !document.querySelector<HTMLElement>('.sim-item[style*="transition-delay"]'),
  );
  // Drops the entries made by the opening itself, so that a test sees just its own.
  await take();
}

/** Where each key leads. */
async function walk(keys: string): Promise<string[]> {
  // "Left Right" becomes ArrowLeft and then ArrowRight, with one entry per key, read right after
  // the press. A key that leads nowhere repeats the item before it.
  const way: string[] = [];
  for (const key of keys.split(' ')) {
    await page.keyboard.press(`Arrow${key}`);
    way.push((await selected()) ?? '');
  }
  return way;
}

describe('the selection', () => {
  test('goes round the first layer', async () => {
    // From play, Left leads round to editor and Right comes back. Up finds nothing from
    // inventario, so four keys give four places but three "move" entries.
    expect(await walk('Left Right Right Up')).toEqual(['editor', 'play', 'inventario', 'inventario']);
    expect(await take()).toEqual(['move', 'move', 'move']);
    // The number pad without its numbers.
    await page.keyboard.press('Numpad4');
    // The mark went from inventario back to play, so the key counted as a left arrow.
    expect([await selected(), await take()]).toEqual(['play', ['move']]);
  });

  test('moves by rows behind PLAY, and every way back closes the layer', async () => {
    await openPlay();
    expect(await selected()).toBe('comenzar');
    // Down leads from survival to versus in the row below. The row doesn't wrap: another Right on
    // classic stays there, while Left from coop steps out to play.
    expect(await walk('Right Down Right Right Right Left Left Left Left')).toEqual([
      'survival',
      'versus',
      'online',
      'classic',
      'classic',
      'online',
      'versus',
      'coop',
      'play',
    ]);
    await take();
    await page.keyboard.press('Escape');
    expect(await take()).toEqual(['confirm']);
    // The log is read at once, but the mark may settle later, so it is waited for.
    await page.waitForFunction(
      () => document.querySelector('.selected')?.getAttribute('data-action') === 'play',
    );
    expect(await page.locator('.play-modes-open').count()).toBe(0);
  });

  test('follows the mouse, unless that is hidden and only nudged; a click opens', async () => {
    const hidePointer = (hidden: boolean) =>
      page.evaluate((isHidden) => document.body.classList.toggle('cursor-hidden', isHidden), hidden);
    await hidePointer(true);
    await item('logros').hover();
    expect(await selected()).toBe('play');
    await hidePointer(false);
    await item('ajustes').hover();
    expect(await selected()).toBe('ajustes');
    await item('clasificaciones').click();
    // The hover over ajustes gives the first move. The click gives the second as the mouse
    // arrives, then confirm and openRankings. The hover with the pointer hidden left no entry.
    expect(await take()).toEqual(['move', 'move', 'confirm', 'openRankings']);
  });

  test('is where it was after a game', async () => {
    await openPlay();
    await walk('Right');
    await page.evaluate(() => window.menu.shell.hide());
    // hide() empties the start screen, so the items after show() are new elements, and the place
    // can't be remembered in the old ones.
    expect(await page.locator('#start-screen *').count()).toBe(0);
    await page.evaluate(() => window.menu.shell.show());
    expect(await selected()).toBe('survival');
    expect(await item('survival').isVisible()).toBe(true);
  });

  test('takes nothing while the layers change places', async () => {
    // In one turn: the layers don't wait for a slow second key.
    await page.evaluate(() => {
      // dispatchEvent runs the listeners before it returns, so the second Enter surely falls
      // within the change of layers. Had it been accepted, a second "confirm" would follow.
      for (let press = 0; press < 2; press++)
        document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
    });
    expect(await take()).toEqual(['confirm']);
  });
});

describe('an item', () => {
  // The log holds these options as JSON text, so the order of the properties counts too: mode
  // comes last.
  const campaign = { selectedWorldId: 1, centerOnOpen: true, allowBackToMain: true };

  test.each([
    ['2', `openCampaignWorldsScreen ${JSON.stringify(campaign)}`],
    ['3', 'startSurvivalMode'],
    ['4', `openCampaignWorldsScreen ${JSON.stringify({ ...campaign, mode: 'practice' })}`],
    ['7', 'openOnlineScreen'],
  ])('behind PLAY, number %s, does %s', async (key, done) => {
    await openPlay();
    await page.keyboard.press(key);
    // Marking and confirming may leave entries as well, so only the last one is compared.
    expect((await take()).at(-1)).toBe(done);
  });

  test('that is locked can be selected but not opened', async () => {
    await openPlay();
    await page.keyboard.press('8');
    expect(await selected()).toBe('classic');
    expect(await item('classic').locator('.sim-mode-disabled-tooltip').textContent()).toMatch('World 1');
    // Marking it gives "move"; the lack of a "confirm" shows that nothing was opened.
    expect(await take()).toEqual(['move']);
    // The fact is changed in place, and syncLayout() brings the item up to date. The mark stays on
    // classic, so Enter needs no further move.
    await page.evaluate(() => {
      window.menu.facts.isClassicUnlocked = true;
      window.menu.availability.syncLayout();
    });
    await page.keyboard.press('Enter');
    expect(await take()).toEqual(['confirm', 'openClassic']);
  });

  test('that needs the network does nothing without it', async () => {
    await page.evaluate(() => window.menu.setOnline(false));
    await openPlay();
    for (const key of ['5', '6', '7']) await page.keyboard.press(key);
    // Three moves and no confirm: each of these items can be reached, but none opened.
    expect(await take()).toEqual(['move', 'move', 'move']);
    await page.evaluate(() => window.menu.setOnline(true));
    // With the network back, coop still asks for a sign-in, as open() was given no account.
    expect(await item('coop').getAttribute('class')).toMatch(/sign-in-required/);
  });

  test('for online games opens the lobby once the account is accepted, unless the player has left', async () => {
    await openPlay();
    await page.keyboard.press('6');
    // A guest's sign-in may stand in another window: the menu goes on meanwhile.
    expect(await walk('Left')).toEqual(['coop']);
    await page.evaluate(() => window.menu.answerAccount(true));
    // By now coop is marked, yet the lobby opens for versus. The mode is that of the item that was
    // confirmed, not of the one marked when the answer arrives.
    expect(await take()).toContain('lobby.open {"mode":"versus"}');

    await page.keyboard.press('6');
    await take();
    // Both calls happen in one turn, the return to the menu first and the late yes after it. That
    // answer must open nothing, and the menu must still take keys.
    await page.evaluate(() => {
      window.menu.carousel.focusMenuAfterReturn();
      window.menu.answerAccount(true);
    });
    expect(await take()).toEqual([]);
    expect(await walk('Left')).toEqual(['coop']);
  });

  test('that comes and goes never flickers', async () => {
    const editor = item('editor');
    const isShown = () => editor.evaluate((element) => getComputedStyle(element).display !== 'none');
    const show = (isVisible: boolean) =>
      page.evaluate((visible) => {
        const button = document.getElementById('btn-level-editor');
        window.menu.availability.setDynamicItemVisible(button, visible);
      }, isVisible);
    await show(false);
    await show(true);
    // Polling would succeed at once here. A fixed wait gives a hide left over from the first call
    // time to show itself.
    await page.waitForTimeout(500);
    expect(await isShown()).toBe(true);
    await show(false);
    // Hiding may take a moment, so here the test polls.
    await expect.poll(isShown).toBe(false);
    // Shown and hidden within one frame, it stays hidden.
    await page.evaluate(() => {
      const button = document.getElementById('btn-level-editor');
      window.menu.availability.setDynamicItemVisible(button, true);
      window.menu.availability.setDynamicItemVisible(button, false);
    });
    await page.waitForTimeout(500);
    await expect.poll(isShown).toBe(false);
  });
});

describe('the player', () => {
  const identity = {
    googleUser: { sub: 'a', name: 'Ana María Paz', email: 'ana@example.com' },
    steamUser: null,
    credentialUsable: true,
    avatarUrl: 'data:image/png;base64,broken',
    steamSessionActive: false,
  };

  test('signs in from the line below the menu; the key does nothing else, until an arrow has gone back', async () => {
    await page.locator('#start-footer').focus();
    await page.keyboard.press('Enter');
    // A single entry: the menu did not confirm its own marked item, play, as well.
    expect(await take()).toEqual(['openAuthModal start-footer']);
    await page.keyboard.press('ArrowRight');
    await page.keyboard.press('Enter');
    // The arrow moves from play to inventario and gives Enter back to the menu.
    expect(await take()).toEqual(['move', 'confirm', 'openInventoryScreen']);
  });

  test('keeps the focus on the answer to an invitation, whatever an arrow marks in the menu', async () => {
    await page.evaluate(() => {
      const decline = document.createElement('button');
      document.body.append(decline);
      decline.focus();
    });
    await page.keyboard.press('ArrowRight');
    expect(await page.evaluate(() => document.activeElement?.tagName)).toBe('BUTTON');
  });

  test('shows by first name, and by an initial where the picture fails', async () => {
    await open({ identity });
    // A picture fails some time after the page is built, so the test waits until the avatar is
    // hidden before it reads the initials.
    await page.waitForFunction(() => document.getElementById('user-chip-avatar')?.style.display === 'none');
    expect(await page.locator('#user-chip-name').textContent()).toBe('Ana');
    expect(await page.locator('#user-chip-initials').textContent()).toBe('A');
    expect(await page.locator('#start-footer').isVisible()).toBe(false);
    // The chip is filled in already but stays out of sight on the plain menu, until online-open is
    // set on the start screen.
    expect(await page.locator('#user-chip').isVisible()).toBe(false);
    await page.evaluate(() => document.getElementById('start-screen')?.classList.add('online-open'));
    expect(await page.locator('#user-chip').isVisible()).toBe(true);
  });

  test('of Steam carries the Steam name, and no chip', async () => {
    const steamUser = { name: 'Rook', steamId: '7' };
    // Both accounts are given here, and the Steam name wins.
    await open({ identity: { ...identity, steamUser, steamSessionActive: true } });
    expect(await page.locator('#user-chip-name').textContent()).toBe('Rook');
    expect(await page.locator('#user-chip.visible').count()).toBe(0);
  });
});

describe('the title', () => {
  const isShown = () => page.locator('#start-screen.splash').isVisible();

  test('waits for the game, and for a key that is meant for it', async () => {
    await open({ isPreloading: true }, { onTitle: true });
    await page.keyboard.press('a');
    await page.evaluate(() => {
      window.menu.facts.isPreloading = false;
    });
    // The game is ready by now, so what keeps the title up is the choice of keys alone.
    for (const key of ['Escape', 'Tab', 'Control+b']) await page.keyboard.press(key);
    await page.waitForTimeout(200);
    expect(await isShown()).toBe(true);
    // The second key comes while the title still departs, however slow the machine is.
    await page.evaluate(() => {
      for (const key of ['a', 'Enter'])
        document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
    });
    await page.waitForSelector('#start-screen:not(.splash)');
    // One round of entries for all the keys. Those that came too early left no trace, and the
    // Enter sent during the departure neither starts a second round nor confirms a menu item.
    expect(await take()).toEqual([
      'getAudioCtx keydown',
      'onMainMenuReady',
      'setCursorHidden false',
      'playMainMenuMusic',
    ]);
    expect(await page.locator('.splash-prompt').count()).toBe(0);
    // The answer false says that there was no title left to leave.
    expect(await page.evaluate(() => window.enterMainMenuFromSplash!())).toBe(false);
  });

  test('covers whatever was open', async () => {
    await page.evaluate(() => {
      document.getElementById('start-screen')!.classList.add('settings-open');
      // The second call must not add a second prompt. Below, the exact class "splash" shows that
      // settings-open is gone.
      window.menu.restoreSplash();
      window.menu.restoreSplash();
    });
    expect(await page.locator('#start-screen').getAttribute('class')).toBe('splash');
    expect(await page.locator('.splash-prompt').count()).toBe(1);
  });
});

test('a key on a button beside the menu presses that button alone', async () => {
  const button = page.locator('#client-error-log-trigger');
  await button.evaluate((element: HTMLElement) => {
    element.hidden = false;
    // Each click lengthens the title by one plus sign, so "++" means that Enter and Space pressed
    // the button once each.
    element.addEventListener('click', () => {
      document.title += '+';
    });
    element.focus();
  });
  await page.keyboard.press('Enter');
  await page.keyboard.press('Space');
  expect([await page.title(), await take(), await selected()]).toEqual(['++', [], 'play']);
  expect(await page.locator('.play-modes-open').count()).toBe(0);
});

test('Escape asks before the desktop game ends; Backspace does not', async () => {
  await open({ isDesktop: true });
  await page.keyboard.press('Backspace');
  await page.keyboard.press('Escape');
  expect(await take()).toEqual(['openDesktopQuitDialog']);
});

test('the campaign map has its own keys', async () => {
  const openMap = () =>
    page.evaluate(() => document.getElementById('start-screen')!.classList.add('campaign-worlds-open'));
  await openMap();
  // A second down without an up between them is what a held key sends. Four downs give two starts.
  for (const key of ['ArrowUp', 'g']) {
    await page.keyboard.down(key);
    // Held, it starts nothing more.
    await page.keyboard.down(key);
    await page.keyboard.up(key);
  }
  await page.keyboard.press('Escape');
  expect(await take()).toEqual([
    'startSelectedCampaignWorld',
    'startSelectedCampaignWorld',
    'closeCampaignWorldsScreen',
  ]);

  // While its pictures load, nobody has seen it.
  await page.evaluate(() => {
    // The map isn't opened again, so this part counts on the class from openMap() still being set.
    // Enter and ArrowUp then do nothing, but Escape still closes.
    const map = '<section id="campaign-worlds-screen" class="is-loading-art"></section>';
    document.getElementById('start-screen')!.insertAdjacentHTML('beforeend', map);
  });
  for (const key of ['Enter', 'ArrowUp', 'Escape']) await page.keyboard.press(key);
  expect(await take()).toEqual(['closeCampaignWorldsScreen']);

  await open({ isPractice: true });
  // open() has made a new document, so the map's class has to be set again.
  await openMap();
  for (const key of ['0', 'ArrowRight', 'ArrowDown', 'PageDown', 'Enter', 'g'])
    await page.keyboard.press(key);
  // Six keys leave five entries, so one of the last two adds nothing.
  expect(await take()).toEqual([
    'startCampaignPracticeLevelByNumberKey 0',
    'selectCampaignPracticeLevel 1',
    'setCampaignPracticePopoverAction 1',
    'selectCampaignPracticeWorld 1',
    'activateCampaignPracticePopoverAction',
  ]);
});
