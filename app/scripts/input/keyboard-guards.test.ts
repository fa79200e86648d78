/*
 * Runs the guards against a fake window, document and navigator. Each test builds its own set,
 * presses keys that are made by hand, and reads the outcome from a return value, from the log of
 * screen changes, or from whether a listener stopped the key. No state passes from one test to the
 * next, so their order doesn't matter.
 */
import { expect, test } from 'vitest';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { createKeyboardGuards, type KeyboardGuards } from './keyboard-guards';

function setup({ desktop = false, blocked = false, playing = false, platform = 'Win32', page = {} } = {}) {
  const calls: string[] = [];
  const listeners = new Set<(event: KeyboardEvent) => void>();
  // The event type is ignored, and window and document share one set, so its size counts the
  // distinct functions bound to both.
  const listening = {
    addEventListener: (_: string, listener: (event: KeyboardEvent) => void) => listeners.add(listener),
    removeEventListener: (_: string, listener: (event: KeyboardEvent) => void) => listeners.delete(listener),
  };
  const document = {
    fullscreenElement: null as object | null,
    documentElement: {
      // An async body runs at once up to its throw, so a test finds 'enter' in the log without
      // waiting. The guards have to swallow the rejection, or it would surface as an unhandled
      // one.
      async requestFullscreen() {
        calls.push('enter');
        throw new Error('refused');
      },
    },
    exitFullscreen: () => void calls.push('leave'),
    ...listening,
  };
  // A page that is a real EventTarget keeps its own listener methods. The fakes would shadow them,
  // and dispatched events would reach nobody.
  const guards = createKeyboardGuards({
    window: Object.assign(page, {
      QuorravelDesktop: { toggleNativeFullscreen: () => void calls.push('toggle') },
      ...(page instanceof EventTarget ? {} : listening),
    }) as unknown as RuntimeWindow,
    document: document as unknown as Document,
    navigator: { platform, userAgent: '' } as Navigator,
    isDesktopApp: () => desktop,
    isShortcutBlocked: () => blocked,
    canUseTestingShortcuts: () => true,
    isPlaying: () => playing,
  });
  return { guards, document, calls, listeners };
}

/** A key, with the words before it as its modifiers; in a text field when one is given. */
function key(name: string, text?: string): KeyboardEvent {
  // 'Ctrl+Meta+p' becomes Ctrl, Meta and p; popping the last part as the key leaves the modifiers
  // for the checks below.
  const parts = name.split('+');
  // Whatever selector closest is asked for, it finds something, so a held Enter in this field also
  // passes for one on a stepper button.
  const field = text === undefined ? null : { value: text, closest: () => ({}) };
  return {
    key: parts.pop(),
    code: '',
    target: field,
    ctrlKey: parts.includes('Ctrl'),
    altKey: parts.includes('Alt'),
    metaKey: parts.includes('Meta'),
    shiftKey: parts.includes('Shift'),
    preventDefault() {},
    stopImmediatePropagation() {},
  } as unknown as KeyboardEvent;
}

// Shift+Escape still goes back, so Shift is no modifier to these guards, while Ctrl is. No options
// are passed, which is why Backspace in an empty field is refused here.
test.each<[keyof KeyboardGuards, yes: KeyboardEvent[], no: KeyboardEvent[]]>([
  ['isBackKey', [key('Backspace')], [key('Backspace', ''), key('Ctrl+Backspace'), key('Escape')]],
  ['isEscapeBackKey', [key('Shift+Escape'), key('Esc')], [key('Ctrl+Escape'), key('Backspace')]],
  ['isBackActionKey', [key('Escape', 'Ana'), key('Backspace')], [key('Backspace', 'Ana'), key('Enter')]],
  ['isGameplayPauseKey', [key('Escape')], [key('Escape', 'Ana')]],
  ['isAdminSilentPauseKey', [key('Ctrl+p')], [key('p'), key('Ctrl+Meta+p'), key('Ctrl+Alt+P')]],
  ['isAdminBotGameplayKey', [key('9'), key(' '), key('W'), key('ArrowUp')], [key('0'), key('b')]],
])('%s', (name, yes, no) => {
  const holds = setup().guards[name] as (event: KeyboardEvent) => boolean;
  expect(yes.map((event) => holds(event))).toEqual(yes.map(() => true));
  expect(no.map((event) => holds(event))).toEqual(no.map(() => false));
});

test('Backspace goes back from an empty field where that is asked for', () => {
  const { isBackActionKey } = setup().guards;
  const options = { allowEmptyTypingTarget: true };
  expect([
    isBackActionKey(key('Backspace', ''), options),
    isBackActionKey(key('Backspace', 'A'), options),
  ]).toEqual([true, false]);
});

// The last column serves twice: it is the logged change, and when empty it also means that the key
// was not taken. Alt+Enter gives '' on the desktop, where F11 alone counts.
test.each([
  [{}, 'Alt+Enter', 'enter'],
  [{}, 'Meta+Enter', ''],
  [{}, 'F11', ''],
  [{ platform: 'MacIntel' }, 'Meta+Enter', 'enter'],
  [{ desktop: true }, 'F11', 'toggle'],
  [{ desktop: true }, 'Alt+Enter', ''],
  [{ desktop: true, blocked: true }, 'F11', ''],
])('%o: %s changes the screen: "%s"', (options, name, change) => {
  const { guards, calls } = setup(options);
  expect(guards.handleFullscreenShortcut(key(name))).toBe(change !== '');
  expect(calls.join()).toBe(change);
  // Held, it does no more, but nobody else gets it.
  expect(guards.handleFullscreenShortcut({ ...key(name), repeat: true } as KeyboardEvent)).toBe(
    change !== '',
  );
  expect(calls.join()).toBe(change);
});

test('the shortcut presses nothing in a dialog that hears the keys first', () => {
  const page = new EventTarget();
  const { guards, calls } = setup({ page });
  // Binding comes first because listeners on one target run in the order they were added. The
  // stopped event then never reaches the next one, which would log 'accepted'.
  guards.bind();
  page.addEventListener('keydown', () => void calls.push('accepted'), true);
  page.dispatchEvent(Object.assign(new Event('keydown'), { key: 'Enter', altKey: true }));
  expect(calls).toEqual(['enter']);
});

test('the same shortcut leaves full screen', () => {
  const { guards, document, calls } = setup();
  // This works after setup because the guards read the document anew at each press.
  document.fullscreenElement = {};
  guards.handleFullscreenShortcut(key('Alt+Enter'));
  expect(calls).toEqual(['leave']);
});

// Keys are mapped through an arrow function since map would otherwise pass the index as the text
// and put the key in a field. Backspace shows the border: with 'Ana' it still deletes and is
// heard, with '' it is stopped.
test.each<[string, held: KeyboardEvent[], isHeard: boolean, options?: { playing: boolean }]>([
  ['a press', ['Enter', ' ', 'Escape', 'Backspace', 'p', '1'].map((name) => key(name)), false],
  ['a move', ['ArrowUp', 'Tab', 'd', 'PageDown'].map((name) => key(name)), true],
  ['typing', [key('p', 'Ana'), key(' ', 'Ana'), key('1', ''), key('Backspace', 'Ana')], true],
  ['a press in a text field', [key('Enter', 'Ana'), key('Escape', 'Ana'), key('Backspace', '')], false],
  ['a drop of the piece', [key(' ')], true, { playing: true }],
  ['a press in a game', [key('Escape'), key('Enter'), key('1')], false, { playing: true }],
])('of a key that is held, the page hears %s: %#', (_, held, isHeard, options) => {
  const { guards, listeners } = setup(options);
  guards.bind();
  const hears = (event: KeyboardEvent) => {
    let isStopped = false;
    const stopImmediatePropagation = () => {
      isStopped = true;
    };
    // The spread can copy these keys because they are plain objects. The loop calls the remaining
    // listeners even after a stop; the flag just records that one of them asked for it.
    for (const listener of listeners) listener({ ...event, repeat: true, stopImmediatePropagation });
    return !isStopped;
  };
  expect(held.map(hears)).toEqual(held.map(() => isHeard));
});

test('binds once and leaves nothing behind', () => {
  const { guards, listeners } = setup();
  guards.bind();
  guards.bind();
  // Two listeners are on the window and one is on the document.
  expect(listeners.size).toBe(3);
  guards.release();
  expect(listeners.size).toBe(0);
});
