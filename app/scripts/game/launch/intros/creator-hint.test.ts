/*
 * Checks how a creator hint opens, closes and hands control back to the intro. Each test builds a
 * hint on a page double, shows a text with a spy as the continuation, dismisses it, and then
 * compares what is left on the page with the calls that the spies received.
 */
import { expect, it, vi } from 'vitest';
import { createCreatorHint } from './creator-hint';
import { createIntroPage } from './intro-page.fixture';

function card({ coop = false, level = 3 } = {}) {
  const page = createIntroPage();
  const goOn = vi.fn();
  const sendCoopClose = vi.fn();
  const hint = createCreatorHint({
    document: page.document,
    translate: (key) => key,
    getLevel: () => level,
    getMaxLength: () => 64,
    isCoop: () => coop,
    sendCoopClose,
    onCoopOpened() {},
    drainCoopOpens() {},
    playSound() {},
  });
  return { page, hint, goOn, sendCoopClose };
}

it('shows the first 64 characters and goes on once, however it is dismissed', () => {
  const { page, hint, goOn } = card();
  // Trimming comes before cutting. The other way round, the leading space would use up one of the
  // 64 places and leave only 63 letters.
  hint.show(` ${'a'.repeat(70)}`, goOn);
  const [overlay] = page.present();
  expect(overlay!.className).toContain('active');
  expect(overlay!.querySelector('#creator-level-hint-text').textContent).toBe('a'.repeat(64));
  expect(hint.key).toBe(`creator-level-hint:3:${'a'.repeat(64)}`);
  overlay!.dispatch('pointerdown');
  // The press has already cleared the view, so this second dismissal does nothing.
  hint.continueHint();
  expect([page.present(), hint.key, goOn.mock.calls.length]).toEqual([[], '', 1]);
});

it('goes on at once without a text', () => {
  const { page, hint, goOn } = card();
  hint.show('  ', goOn);
  expect([page.present(), goOn.mock.calls.length]).toEqual([[], 1]);
});

it('starts nothing when the intro is cancelled', () => {
  const { page, hint, goOn, sendCoopClose } = card({ coop: true });
  hint.show('Wait', goOn);
  // False drops the continuation, and `synchronized` suppresses the message that a co-op game
  // would otherwise send.
  hint.hide(false, { synchronized: true });
  hint.continueHint();
  expect([page.present(), goOn.mock.calls, sendCoopClose.mock.calls]).toEqual([[], [], []]);
});

it('tells the partner which hint was closed', () => {
  // A level that is not a number becomes 0 in the key.
  const { hint, goOn, sendCoopClose } = card({ coop: true, level: Number.NaN });
  hint.show('Wait', goOn);
  hint.continueHint();
  expect(sendCoopClose.mock.calls).toEqual([['creator-level-hint:0:Wait']]);
});
