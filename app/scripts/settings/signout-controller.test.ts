// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { PlayerRecord } from '../auth/identity-types';
import { createSignoutController } from './signout-controller';

/**
 * One controller serves all the tests. Its player can always sign out, so every `open` succeeds,
 * and its frames never run, so closing gives no focus back.
 */
const question = createSignoutController({
  document,
  requestFrame: () => 0,
  cancelFrame() {},
  isSteamSessionActive: () => false,
  getGoogleUser: () => ({}) as PlayerRecord,
  isGoogleCredentialUsable: () => true,
  applyI18n() {},
  signOutUser() {},
});
const [CONFIRM, CANCEL] = [0, 1];
const dialog = () => document.getElementById('settings-signout-dialog');
const pointer = (type: string, target: Element | null | undefined) =>
  target?.dispatchEvent(new PointerEvent(type, { bubbles: true }));

beforeEach(() => void question.open());
// Releasing removes the dialog, so each test starts with a fresh one that has cancel selected.
afterEach(() => {
  question.release();
  document.body.className = '';
});

it('leaves the choice to the keys while the mouse is hidden, however it is nudged', () => {
  document.body.className = 'cursor-hidden';
  pointer('pointermove', question.buttons()[CONFIRM]);
  expect(question.getSelection()).toBe(CANCEL);
  document.body.className = '';
  pointer('pointermove', question.buttons()[CONFIRM]);
  expect(question.getSelection()).toBe(CONFIRM);
});

// A press on the text followed by a click on the dialog is a drag, and a press alone is half a
// click; only the click that completes the second press closes.
it('closes by a whole click beside it: neither by a drag out of it, nor before a finger is lifted', () => {
  pointer('pointerdown', dialog()?.querySelector('p'));
  dialog()?.click();
  pointer('pointerdown', dialog());
  expect(dialog()).not.toBeNull();
  dialog()?.click();
  expect(dialog()).toBeNull();
});
