/*
 * Fires one event at a time at a made-up page and compares, in order, what the app is told. The
 * cases differ in whether the page is hidden and whether the app's audio is active.
 */
import { expect, test } from 'vitest';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { createAppFocusListeners } from './app-focus-listeners';

/** A page that is shown without having the focus, and what its app is told. */
function setup({ hidden = false, isAppAudioActive = true } = {}) {
  const calls: string[] = [];
  const note = (name: string) => () => void calls.push(name);
  let reportNative = (_: boolean): void => {};
  const window = Object.assign(new EventTarget(), {
    QuorravelDesktop: {
      // Keeps the callback, so that a test can play the part of the native window.
      onNativeWindowFocusChanged(callback: typeof reportNative) {
        reportNative = callback;
        return note('unsubscribed');
      },
    },
  }) as unknown as RuntimeWindow;
  // The page never has the focus, which is why a reappearing one is reported as unfocused and yet
  // gains.
  const document = Object.assign(new EventTarget(), { hidden, hasFocus: () => false }) as unknown as Document;
  const listeners = createAppFocusListeners({
    document,
    window,
    setFocused: (focused) => void calls.push(focused ? 'focused' : 'unfocused'),
    loseFocus: note('lose'),
    gainFocus: note('gain'),
    isAppAudioActive: () => isAppAudioActive,
    scheduleAudioRecovery: note('recover'),
  });
  return {
    listeners,
    // A boolean is a native report, a string an event sent to both targets. Each type used here is
    // listened to on just one of them, so no call is doubled. Reading the log empties it.
    after(event: string | boolean) {
      if (typeof event === 'boolean') reportNative(event);
      else for (const target of [window, document]) target.dispatchEvent(new Event(event));
      return calls.splice(0).join(' ');
    },
  };
}

test.each<[string | boolean, string, Parameters<typeof setup>[0]?]>([
  ['visibilitychange', 'unfocused lose', { hidden: true }],
  ['visibilitychange', 'unfocused gain'],
  ['visibilitychange', 'unfocused', { isAppAudioActive: false }],
  ['blur', 'unfocused lose'],
  ['focus', 'focused gain', { isAppAudioActive: false }],
  ['pagehide', 'unfocused lose'],
  ['pageshow', 'unfocused gain'],
  [false, 'unfocused lose'],
  [true, 'focused gain'],
  [true, 'focused', { isAppAudioActive: false }],
  ['fullscreenchange', 'recover'],
  ['fullscreenchange', '', { hidden: true }],
])('%s: %s %j', (event, expected, page) => {
  expect(setup(page).after(event)).toBe(expected);
});

test('after the release nobody is told anything', () => {
  const { listeners, after } = setup();
  listeners.release();
  // This entry comes from the release itself; the blur adds nothing.
  expect(after('blur')).toBe('unsubscribed');
  expect(after('visibilitychange')).toBe('');
});
