/*
 * Runs the story dialogue against a mounted boss view and a page fixture, with fake timers in
 * place of real waiting. The cases cover typing, keys, changing and cancelling scenes, the
 * controller, and the portrait's flight. Each starts from a fresh story() and reads the outcome
 * from the page's elements and from a mock completion callback.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createInfernoBossView } from '../boss-view';
import { createInfernoIntroDialogue } from './story-dialogue';
import { storyPage } from './story-page.fixture';

// Must come before show, whose typing interval would otherwise run on the real clock.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The clef takes two UTF-16 units but is one character, so 'short' has four typing steps. A key
 * not listed here is translated as itself.
 */
const TEXTS: Record<string, string> = { short: 'a 𝄞!', next: 'Burn.' };

function story() {
  const page = storyPage();
  const boss = createInfernoBossView(page.deps);
  // The opening hides the boss by looking up his elements, so they have to be on the page.
  boss.mount();
  const dialogue = createInfernoIntroDialogue({ ...page.deps, translate: (key) => TEXTS[key] ?? key });
  const read = vi.fn();
  const text = () => page.find('.inferno-intro-text').textContent;
  const bossIsHidden = () => page.find('.inferno-demon').style.visibility === 'hidden';
  return { ...page, dialogue, read, text, bossIsHidden };
}

const SCENE = { lines: ['short', 'next'] };

it('types one character a step, whatever its size', () => {
  const { dialogue, read, text, find } = story();
  dialogue.show(read, SCENE);
  // Three steps of 38 ms type three characters; the fourth completes the line and uncovers the
  // prompt.
  vi.advanceTimersByTime(3 * 38);
  expect([text(), find('.inferno-intro-prompt').hidden]).toEqual(['a 𝄞', true]);
  vi.advanceTimersByTime(38);
  expect([text(), find('.inferno-intro-prompt').hidden]).toEqual(['a 𝄞!', false]);
});

it('is read at the pace of the keys, which reach nobody else', () => {
  const { dialogue, read, text, press } = story();
  dialogue.show(read, SCENE);
  // This press is swallowed but types nothing on.
  expect(press('a', true)).toBe(true);
  expect(text()).toBe('');
  // Four presses read two lines: complete the first, open the second empty, complete it, end the
  // scene.
  press();
  expect(text()).toBe('a 𝄞!');
  press();
  expect(text()).toBe('');
  press();
  expect(read).not.toHaveBeenCalled();
  press();
  expect([read.mock.calls.length, dialogue.active, press()]).toEqual([1, false, false]);
});

it('closes one scene for the next, and never completes what was cancelled', () => {
  const { dialogue, read, document, bossIsHidden } = story();
  // Without lines this is the opening speech, which hides the boss by default; a scene with lines
  // has to ask for it.
  dialogue.show(read);
  expect(bossIsHidden()).toBe(true);
  dialogue.show(read, { ...SCENE, hideBoss: true });
  expect(document.querySelectorAll('.inferno-intro-overlay')).toHaveLength(1);
  dialogue.cancel();
  // Neither the replaced scene nor the cancelled one calls back, the boss is visible again and no
  // timer is left.
  expect([read.mock.calls.length, bossIsHidden(), vi.getTimerCount()]).toEqual([0, false, 0]);
});

it('takes the controller, and names its buttons until a key is pressed', () => {
  const { dialogue, read, press, find } = story();
  const pad = { buttons: [{}, {}, {}] } as unknown as Gamepad;
  expect(dialogue.handleGamepad(pad, () => true)).toBe(false);
  dialogue.show(read, SCENE);
  // An open dialogue claims the controller even when no button went down.
  expect(dialogue.handleGamepad(pad, () => false)).toBe(true);
  expect(find('.inferno-intro-prompt').textContent).toBe('inferno.intro.continueGamepad');
  press();
  expect(find('.inferno-intro-prompt').textContent).toBe('inferno.intro.continueKeyboard');
});

it('flies the portrait to the boss and completes once', () => {
  const { dialogue, read, press, find, document, bossIsHidden } = story();
  const flights: { onfinish?: (() => void) | null; cancel(): void }[] = [];
  dialogue.show(read);
  // Stands in for the Web Animations call and never finishes by itself, so the time limit has to
  // end the flight.
  find('.inferno-intro-portrait').animate = find('.inferno-intro-gem').animate = () => {
    flights.push({ cancel() {} });
    return flights.at(-1);
  };
  find('.inferno-intro-gem').children[0]!.animate = () => ({ cancel() {} });
  // Six lines take two steps each, one to complete and one to move on; the twelfth launches the
  // flight.
  for (let i = 0; i < 12; i++) dialogue.advance();
  expect([flights.length, dialogue.active, press(), bossIsHidden()]).toEqual([2, true, true, true]);
  vi.advanceTimersByTime(1599);
  expect(read).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  // A late finish event must not complete the scene a second time.
  flights[0]!.onfinish?.();
  expect([read.mock.calls.length, bossIsHidden(), document.querySelector('.inferno-intro-flight')]).toEqual([
    1,
    false,
    null,
  ]);
});
