// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { createClassicLore } from './classic-lore';
import { createClassicLoreMusic } from './lore-music';

/**
 * Hoisted because the mock's factory runs while the imports load, before an ordinary constant of
 * this module would have its value.
 */
const piano = vi.hoisted(() => ({ volume: { setTargetAtTime: vi.fn() }, play: vi.fn(), release: vi.fn() }));
vi.mock('./lore-piano', () => ({ createLorePiano: () => piano }));

const page = { window: window as RuntimeWindow, document };

beforeEach(() => vi.useFakeTimers({ now: 0 }));
afterEach(() => vi.useRealTimers());

test('the story waits for its reader, scrolls to its end, and keeps Escape to itself', () => {
  const stage = document.createElement('div');
  const lore = createClassicLore({ ...page, translate: () => '<b>One</b>\n\n[disquette]\n\nTwo' });
  lore.open(stage, stage);
  const scroller = document.querySelector('.classic-lore-scroll')!;
  // There is no layout here to give a height, so it is set by hand; with a clientHeight of 0 the
  // bottom is at 100.
  Object.defineProperty(scroller, 'scrollHeight', { value: 100 });
  expect([...scroller.children].map(({ tagName }) => tagName)).toEqual(['P', 'FIGURE', 'P']);
  expect(scroller.querySelector('b')).toBeNull();

  vi.advanceTimersByTime(5000);
  // At 5000 ms the wheel moves the start from 5500 to 10500. At 10400 nothing has moved yet, and
  // at 11500 a second of motion has made 1000 × 0.024 = 24 pixels. The other 76 take a little over
  // three seconds.
  scroller.dispatchEvent(new Event('wheel'));
  vi.advanceTimersByTime(5400);
  expect(scroller.scrollTop).toBe(0);
  vi.advanceTimersByTime(1100);
  expect(scroller.scrollTop).toBeCloseTo(24, 0);
  vi.advanceTimersByTime(9000);
  expect(scroller.scrollTop).toBe(100);

  const heard = vi.fn();
  document.addEventListener('keydown', heard);
  // It bubbles from the scroller, and yet the document's listener hears nothing, since the
  // window's capturing listener stops it first. No timer may be left after the close, the
  // animation frame included.
  scroller.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  expect([lore.isOpen(), stage.inert, heard.mock.calls.length, vi.getTimerCount()]).toEqual([
    false,
    false,
    0,
    0,
  ]);
});

// The first two rows are back keys. The last two close only because the event counts as a
// controller's; a plain Enter or blank would be left to the browser.
test.each([
  { key: 'Backspace' },
  { key: 'ArrowLeft', altKey: true },
  { key: 'Enter', isController: true },
  { key: ' ', isController: true },
])('the story closes by $key on its button', ({ isController, ...key }) => {
  const lore = createClassicLore({ ...page, translate: String });
  lore.open(document.createElement('div'), document.body);
  document.querySelector<HTMLElement>('.classic-lore-close')!.focus();
  const event = new KeyboardEvent('keydown', key);
  window.dispatchEvent(Object.assign(event, { _qvGamepadSynthetic: isController }));
  // Read before the close below, which clears the dialog away for the next row even when this one
  // fails.
  const isOpen = lore.isOpen();
  lore.close();
  expect(isOpen).toBe(false);
});

test('a click beside the story closes it, and a selection that ends there does not', () => {
  const lore = createClassicLore({ ...page, translate: String });
  lore.open(document.createElement('div'), document.body);
  const root = document.querySelector('#classic-lore-overlay')!;
  // Both clicks land on the root, and only the place of the press differs: the first begins in a
  // paragraph and leaves the story open, the second begins on the root and closes it.
  const openAfter = [root.querySelector('p')!, root].map((pressed) => {
    pressed.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
    root.dispatchEvent(new MouseEvent('click', { bubbles: true }));
    return lore.isOpen();
  });
  expect(openAfter).toEqual([true, false]);
});

test('one loop plays in strict time, and falls silent in the background', () => {
  // Stands in for the audio clock by following the faked date, so audio time and timers advance
  // together.
  class Context {
    get currentTime() {
      return Date.now() / 1000;
    }
    resume = async () => {};
    close = async () => {};
  }
  vi.stubGlobal('AudioContext', Context);
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  const music = createClassicLoreMusic(page);
  music.start();
  // Forgets the first loop's opening bar, so that only the second loop's notes are counted.
  piano.play.mockClear();
  music.start();
  vi.advanceTimersByTime(64_000);
  const basses = piano.play.mock.calls.filter(([note]) => note.velocity === 0.13);
  // A velocity of 0.13 picks the one bass note of a bar. Bars are 4 seconds long and the first is
  // due at 0.12, so the seventeenth, which is the first bar again, is due at 16 × 4 + 0.12 = 64.12
  // and is placed just before the 64 seconds are over.
  expect(basses).toHaveLength(17);
  expect([basses[16][0].pitch, basses[16][1]]).toEqual([50, expect.closeTo(64.12)]);

  hasFocus.mockReturnValue(false);
  window.dispatchEvent(new Event('blur'));
  // Each start sets 0.15, which is 0.6 of a volume of 25 in 100. The blur adds a single 0, so the
  // first loop no longer listens.
  expect(piano.volume.setTargetAtTime.mock.calls.map(([gain]) => gain)).toEqual([0.15, 0.15, 0]);
  music.start({ enabled: false });
  // The second start released the first loop, and the start that isn't enabled released the second
  // without beginning another.
  expect([piano.release.mock.calls.length, vi.getTimerCount()]).toEqual([2, 0]);
});
