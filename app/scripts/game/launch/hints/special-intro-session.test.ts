/*
 * Drives the hint dialog through a test bench with a fake clock: open a hint, move the time, press
 * keys, then compare the session's fields and the log of outside calls. Two spans recur: after
 * 1000 ms a hint can be closed, and 520 ms after closing it is gone.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { blockIdToIndex } from '../../../rules/block-table';
import { createHintDialogsBench } from './hint-dialogs.fixture';

beforeEach(() => {
  vi.useFakeTimers();
});

const SKULL = blockIdToIndex('skull');

function openSkullHint() {
  const bench = createHintDialogsBench();
  bench.intros._showSpecialIntro(SKULL, { afterClose: bench.after('skull') });
  return bench;
}

test('a hint stays for its time, takes every key and is followed once', () => {
  const { session, press, log, find } = openSkullHint();
  vi.advanceTimersByTime(200);
  expect(press('Enter')).toBe(false);
  expect(session.closing).toBe(false);
  expect(find('.can-continue')).toBeNull();
  vi.advanceTimersByTime(800);
  expect(find('.can-continue')).not.toBeNull();
  press(' ', { repeat: true });
  expect(session.closing).toBe(false);
  press('Enter');
  press('Enter');
  // Stops 1 ms short of the 520 that closing takes. The dialog still counts as active and still
  // swallows keys, and nothing has followed yet.
  vi.advanceTimersByTime(519);
  expect([session.active, log]).toEqual([true, []]);
  expect(press('ArrowLeft')).toBe(false);
  vi.advanceTimersByTime(1);
  expect([session.active, log]).toEqual([false, ['after skull']]);
  expect(find('#special-intro-overlay')).toBeNull();
  expect(press('Enter')).toBe(true);
});

// The second button is selected at first, so Enter alone just closes. ArrowLeft selects the first,
// which hides, and Tab gets there too by wrapping round: (1 + 1 + 2) % 2 = 0. Escape closes
// without hiding, whichever button is selected.
test.each([
  { keys: ['Enter'], seen: [] },
  { keys: ['ArrowLeft', ' '], seen: ['seen specialIntro:skull 2'] },
  { keys: ['Tab', 'Enter'], seen: ['seen specialIntro:skull 2'] },
  { keys: ['ArrowLeft', 'ArrowRight', 'Enter'], seen: [] },
  { keys: ['ArrowLeft', 'Escape'], seen: [] },
  { keys: ['ArrowLeft', 'Enter'], persists: false, seen: [] },
])('$keys puts the hint away for good: $seen', ({ keys, persists = true, seen }) => {
  const { settings, press, log } = openSkullHint();
  settings.persists = persists;
  vi.advanceTimersByTime(1000);
  for (const key of keys) press(key);
  vi.advanceTimersByTime(520);
  expect(log).toEqual([...seen, 'after skull']);
});

test('only the buttons react to a click', () => {
  const { session, find, log } = openSkullHint();
  vi.advanceTimersByTime(1000);
  find('.special-intro-desc')!.click();
  expect(session.closing).toBe(false);
  find('.helper-hide-button')!.click();
  expect([session.closing, log]).toEqual([true, ['seen specialIntro:skull 2']]);
});

test('without buttons, any real key closes', () => {
  const { session, press, find } = openSkullHint();
  vi.advanceTimersByTime(1000);
  session.continueOnAnyKey = true;
  find('.special-intro-card')!.replaceChildren();
  press('Shift');
  press('a', { repeat: true });
  press('r', { ctrlKey: true });
  // A gamepad's arrow doesn't count as any key, but its press key does, as the space below shows.
  press('ArrowLeft', { _qvGamepadSynthetic: true });
  expect(session.closing).toBe(false);
  press(' ', { _qvGamepadSynthetic: true });
  expect(session.closing).toBe(true);
});

test('an aborted hint is followed by nothing, even on its way out', () => {
  const { session, press, log, helpers } = openSkullHint();
  vi.advanceTimersByTime(1000);
  press('Enter');
  helpers.queueSecretHint([{ en: '', es: '', 'zh-CN': '' }]);
  session.abort();
  // Closing has already handed the follow-up to its timer, so clearing the field isn't enough.
  // Running every timer proves that this one was cancelled.
  vi.runAllTimers();
  expect([session.active, session.closing, log, helpers.pendingSecretHint]).toEqual([false, false, [], null]);
});

test("a partner's close needs no patience and no answer", () => {
  const { runMode, session, intros, press, log } = createHintDialogsBench();
  runMode.coop = true;
  const show = () =>
    intros._showMissionIntro({ kind: 'air', count: 1, completed: 0, _uid: 1 }, null, { force: true });
  show();
  // Comes at once, before the player could close it. Despite hideNext, nothing is marked as seen
  // and no message goes back to the partner.
  session.close({ synchronized: true, hideNext: true });
  vi.advanceTimersByTime(520);
  expect([session.active, log]).toEqual([false, ['opened missionIntro:air']]);
  show();
  vi.advanceTimersByTime(1000);
  press('Escape');
  expect(log.at(-1)).toBe('tell partner missionIntro:air');
});

test.each([true, false])('the end of a hint asks for play, which ran before: %s', (running) => {
  const bench = createHintDialogsBench();
  bench.runMode.running = running;
  // Opened without an afterClose, so closing leads to the request to resume instead.
  bench.intros._showSpecialIntro(SKULL);
  expect(bench.runMode.running).toBe(false);
  bench.readAll();
  expect(bench.log).toEqual(['resume']);
});
