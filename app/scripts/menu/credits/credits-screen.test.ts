// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { installCredits } from './credits-screen';

/**
 * Without block definitions the ring holds only brick, steel and lava, and the labels' keys stand
 * in for their texts.
 */
const install = () =>
  installCredits({
    window: window as unknown as RuntimeWindow,
    document,
    language: () => 'en',
    translate: (key) => key,
    attractorStop: vi.fn(),
    syncVersionLabels: vi.fn(),
    // Only Escape leads back here, which is the key that the first test presses.
    isBackActionKey: ({ key }) => key === 'Escape',
    blockDefinitions: [],
    normalBlockCount: 0,
    blockLabel: () => '',
    blockAssetUrl: () => '',
    blockPreviewMarkup: () => '',
    configuredStandardTypes: () => [],
    brickPreviewMarkup: String,
    steelPreviewMarkup: String,
    lavaPreviewMarkup: String,
  });

it('leaves the back key to a game that has begun in front of the credits', () => {
  document.body.innerHTML = '<div id="start-screen"></div>';
  const startScreen = document.getElementById('start-screen')!;
  const credits = install();
  // The result is false once a listener has prevented the default, so true means that the credits
  // left the key alone.
  const pressBack = () =>
    window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', cancelable: true }));

  credits.openCredits();
  startScreen.style.display = 'none';
  // The entries are evaluated from left to right: the state is read after the key has been
  // pressed.
  expect([pressBack(), credits.keyboardActive]).toEqual([true, true]);
  startScreen.style.display = '';
  expect([pressBack(), credits.keyboardActive]).toEqual([false, false]);
  credits.release();
});

it('shuts off the settings beneath, and opens only settings that are still there', () => {
  document.body.innerHTML =
    '<div id="start-screen" class="settings-open"><section id="settings-screen"></section></div>';
  const settings = document.getElementById('settings-screen')!;
  const credits = install();
  // The attribute, not a class, is what keeps keys and focus out of the settings.
  const isShut = () => settings.hasAttribute('inert');
  credits.openCredits();
  const during = isShut();
  credits.closeCredits();
  expect([during, isShut()]).toEqual([true, false]);

  // As an open dialog of theirs does.
  settings.toggleAttribute('inert', true);
  // The credits are closed already, so this second call must not lift a lock that isn't theirs.
  credits.closeCredits();
  expect(isShut()).toBe(true);

  credits.openCredits();
  document.getElementById('start-screen')!.classList.remove('settings-open');
  credits.release();
  // Without their open class the settings no longer match, and closing leaves them inert.
  expect(isShut()).toBe(true);
});
