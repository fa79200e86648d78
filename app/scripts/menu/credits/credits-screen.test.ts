// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { installCredits } from './credits-screen';

it('leaves the back key to a game that has begun in front of the credits', () => {
  document.body.innerHTML = '<div id="start-screen"></div>';
  const startScreen = document.getElementById('start-screen')!;
  const credits = installCredits({
    window: window as unknown as RuntimeWindow,
    document,
    language: () => 'en',
    translate: (key) => key,
    attractorStop: vi.fn(),
    syncVersionLabels: vi.fn(),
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
  const pressBack = () =>
    window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', cancelable: true }));

  credits.openCredits();
  startScreen.style.display = 'none';
  expect([pressBack(), credits.keyboardActive]).toEqual([true, true]);
  startScreen.style.display = '';
  expect([pressBack(), credits.keyboardActive]).toEqual([false, false]);
  credits.release();
});
