/*
 * Sends real key presses and a made-up controller through the bench of the hands fixture, and
 * checks which game calls come out and in which order. The fixture is bundled once, and each test
 * gets a new blank page with its own bench, so no held key or recorded call passes from one test
 * to the next. The controller is a plain object in window.pad: hold changes its buttons, runs the
 * frames by hand and returns the calls they caused. Tests switch between game and menu through
 * runMode.running and the display of the start screen.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { project } from '../tools/project.ts';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type { HandsBench } from './hands.fixture';

declare global {
  interface Window {
    createHandsBench(): HandsBench;
    hands: HandsBench;
    pad: { id: string; buttons: { pressed: boolean }[]; axes: number[] } & Record<string, unknown>;
  }
}

const openGame = useBrowser();
let script = '';
let page: Page;

beforeAll(async () => {
  script = await bundleFixture('hands.fixture.ts');
});

beforeEach(async () => {
  ({ page } = await openGame());
  await page.goto('about:blank');
  // The start screen exists from the outset but is hidden, which stands for a game in progress.
  // Tests that need the menu clear its display style.
  await page.setContent('<body><div id="start-screen" style="display: none"></div></body>');
  await page.addStyleTag({
    content: readFileSync(join(project, 'app/styles/input/controller-glyphs.css'), 'utf8'),
  });
  await page.addScriptTag({ content: script });
  await page.evaluate(() => {
    // The standard mapping has 17 buttons and four axes, and the numbers given to hold are indices
    // into it.
    const buttons = Array.from({ length: 17 }, () => ({ pressed: false }));
    window.pad = { id: 'Pad', index: 0, connected: true, mapping: 'standard', buttons, axes: [0, 0, 0, 0] };
    // Looks up window.pad at every call, so a test may change the object or put another in its
    // place. It is in place before the bench is created.
    navigator.getGamepads = () => [window.pad as unknown as Gamepad];
    window.hands = window.createHandsBench();
  });
});

const take = () => page.evaluate(() => window.hands.take());

/** The frames of a controller that holds this button, and what they do. */
const hold = (button: number, times = [0]) =>
  page.evaluate(
    ([held, frames]) => {
      // Exactly one button is down afterwards, or none: with -1 no index matches, so everything is
      // released.
      window.pad.buttons.forEach((state, index) => {
        state.pressed = index === held;
      });
      // Each time is one frame, in milliseconds, and the button stays down through all of them.
      for (const time of frames) window.hands.gamepad.updateGamepadInput(time);
      return window.hands.take();
    },
    [button, times] as const,
  );

describe('a key', () => {
  test('meets the guards, then the open dialog, then the game', async () => {
    await page.keyboard.press('Space');
    expect(await take()).toEqual(['guards', 'dialog', 'hardDrop']);
    // With this element in the page the dialog's listener stops the key, so hardDrop is missing
    // from the next list.
    await page.evaluate(() => document.body.insertAdjacentHTML('beforeend', '<div id="dialog"></div>'));
    await page.keyboard.press('Space');
    expect(await take()).toEqual(['guards', 'dialog']);
  });

  test('goes on moving the piece until it is up or the window is left', async () => {
    await page.keyboard.down('ArrowRight');
    // The key is not released here. The condition calls take itself and so uses up the calls while
    // it waits for the first moveRight.
    await page.waitForFunction(() => window.hands.take().filter((name) => name === 'moveRight').length > 0);
    expect(await page.evaluate(() => window.hands.control._heldGameplayInput.moveTimerActive)).toBe(true);
    // The key is still down when the window loses focus, so it is the blur that has to stop the
    // move timer and pause the run.
    await page.evaluate(() => window.dispatchEvent(new Event('blur')));
    expect(await page.evaluate(() => window.hands.control._heldGameplayInput.moveTimerActive)).toBe(false);
    expect(await page.evaluate(() => window.hands.runMode.paused)).toBe(true);
  });

  test('on the start screen ends the game that was left running, and does nothing else', async () => {
    // The start screen becomes visible while runMode.running is still true, which is the leftover
    // state that the key has to end.
    await page.evaluate(() => {
      document.getElementById('start-screen')!.style.display = '';
    });
    await page.keyboard.press('Space');
    expect(await take()).toEqual(['guards', 'dialog', '_resetAdminBotState', '_cancelLevelIntro']);
    expect(await page.evaluate(() => window.hands.runMode.running)).toBe(false);
  });
});

describe('a controller', () => {
  test('plays while the game runs, and presses keys for a menu', async () => {
    expect(await hold(0)).toEqual(['hardDrop']);
    // Lets go of the button before the next part, so that what follows starts from a controller at
    // rest.
    await hold(-1);
    await page.evaluate(() => {
      window.hands.runMode.running = false;
      const keys: string[] = [];
      Object.assign(window, { keys });
      window.addEventListener('keydown', ({ key, code }) => keys.push(`${key} ${code}`));
    });
    // Five frames yield three ArrowDown keys. The times lie one millisecond apart on either side
    // of the limits, which fits a key at 0, a first repeat at 260 and the next 150 later, at 410,
    // with nothing at 259 and 409.
    await hold(13, [0, 259, 260, 409, 410]);
    await hold(0, [500]);
    const keys = await page.evaluate(() => (window as unknown as { keys: string[] }).keys);
    // The last entry starts with two spaces: the first is the key itself, the second parts it from
    // its code.
    expect(keys).toEqual(['ArrowDown ArrowDown', 'ArrowDown ArrowDown', 'ArrowDown ArrowDown', '  Space']);
  });

  test('steps through the tabs of a screen, around its ends', async () => {
    await page.evaluate(() => {
      window.hands.runMode.running = false;
      const screen = document.getElementById('start-screen')!;
      screen.className = 'rankings-open';
      screen.style.display = '';
      screen.innerHTML = `<div id="rankings-screen">${['Solo', 'Hidden', 'Duel']
        .map(
          (name) =>
            `<button class="rankings-mode-option" ${name === 'Hidden' ? 'hidden' : ''}>${name}</button>`,
        )
        .join('')}</div>`;
      for (const button of screen.querySelectorAll('button')) {
        // Stands in for the real screen by marking the clicked tab as selected and all others as
        // not. Before the first click no tab is marked.
        button.addEventListener('click', () => {
          for (const other of screen.querySelectorAll('button'))
            other.ariaSelected = String(other === button);
        });
      }
    });
    const selected: (string | null)[] = [];
    // Button 5 goes forward from Solo to Duel and passes over the hidden tab, 7 goes forward past
    // the end to Solo, and 4 goes back past the start to Duel.
    for (const button of [5, 7, 4]) {
      // A release comes before each press, so every button counts as newly pressed.
      await hold(-1);
      await hold(button);
      selected.push(await page.locator('[aria-selected="true"]').textContent());
    }
    expect(selected).toEqual(['Duel', 'Solo', 'Duel']);
  });
});

test('hints show the buttons of the controller that is in use, whenever they appear', async () => {
  await page.evaluate(() => {
    document.body.classList.add('gamepad-active');
    document.body.insertAdjacentHTML(
      'beforeend',
      '<p class="hint">Press <span class="gamepad-hint"><span class="keycap" style="padding: 9px">B</span></span></p>',
    );
  });
  const badge = page.getByRole('img');
  await badge.waitFor();
  expect(await badge.getAttribute('aria-label')).toBe('B');
  // The keycap brings a padding of 9px with it, and the badge must still come out as wide as it is
  // high.
  const box = await badge.boundingBox();
  expect(box?.width).toBe(box?.height);

  const showAs = async (id: string) => {
    await page.evaluate((name) => {
      // A copy with another id acts as a different controller. The frame that hold then runs, with
      // no button down, is what lets the change be noticed.
      window.pad = { ...window.pad, id: name };
    }, id);
    await hold(-1);
    return badge.getAttribute('aria-label');
  };
  expect(await showAs('DualSense')).toBe('○');
  expect(await showAs('Xbox')).toBe('B');
  expect(await page.locator('body').getAttribute('data-gamepad-family')).toBe('generic');
  // The label changed twice, yet there is one badge: it is redrawn and not added again.
  expect(await page.locator('.gamepad-button').count()).toBe(1);
});
