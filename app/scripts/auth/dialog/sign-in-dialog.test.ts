// @vitest-environment happy-dom

import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { GOOGLE_GSI_STATE_KEY } from '../google-sign-in-settings';
import { type AuthModalControllerDeps, createAuthModalController } from './auth-modal-controller';
import { mountAuthView, releaseAuthView, renderAuthCompleteView } from './auth-view';
import { createAuthWindowController } from './auth-window-controller';
import { createGoogleIdentityButton } from './google-identity-button';
import { AUTH_ORIGIN, createWebAuthBridge } from './web-auth-bridge';

/**
 * The arrow functions look up setTimeout and clearTimeout when they are called, so they meet the
 * fake timers that beforeEach installs.
 */
const timers = {
  startTimeout: (callback: () => void, ms?: number) => Number(setTimeout(callback, ms)),
  cancelTimeout: (handle?: number | null) => clearTimeout(handle ?? undefined),
};
/**
 * The cast hides what is absent: code that reads a window member which the test didn't name gets
 * undefined.
 */
const windowWith = (members: object) => Object.assign(new EventTarget(), members) as unknown as RuntimeWindow;
const isShown = () => document.querySelector('#auth-modal.active') !== null;

beforeEach(() => void vi.useFakeTimers());
// Without the restoring, the spy on document.head.append would go on swallowing scripts in later
// tests.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  document.body.replaceChildren();
});

describe('an attempt', () => {
  // The collaborators write to one log, so a test can compare which of them ran and in what order.
  // Overrides are spread last and win; a replaced collaborator logs nothing unless it does so
  // itself.
  function dialog(overrides: Partial<AuthModalControllerDeps> = {}) {
    const log: string[] = [];
    const note = (name: string) => () => void log.push(name);
    const controller = createAuthModalController({
      window: windowWith({}),
      document,
      stateKey: GOOGLE_GSI_STATE_KEY,
      isDesktopApp: false,
      stopAttractor() {},
      resetAttractor() {},
      applyI18n() {},
      rememberFocus() {},
      translate: (key) => key,
      language: () => 'es',
      restoreFocus: note('focus'),
      tryRestoreFullscreen: note('fullscreen'),
      isLocalWebOrigin: () => false,
      canUseDirectLocalGoogleAuth: () => false,
      // push returns the new length, so this logs the call and answers true in one expression.
      initGoogle: async () => log.push('google') > 0,
      openLocalWebAuthWindow: () => log.push('popup') > 0,
      renderLocalWebAuthButton: note('button'),
      clearLocalWebAuth: note('clear'),
      ...overrides,
    });
    return { controller, log };
  }
  const local = { isLocalWebOrigin: () => true };

  // The log is read right after open(), with nothing awaited, so the road must be chosen
  // synchronously. Only the popup leaves the dialog hidden; when the window is refused, the button
  // in the dialog takes over. The attempt is pending in all four cases.
  test.each([
    ['the hosted page', {}, 'google', true],
    ['the development address', { ...local, canUseDirectLocalGoogleAuth: () => true }, 'google', true],
    ['another local page', local, 'popup', false],
    [
      'a local page that may open no window',
      { ...local, openLocalWebAuthWindow: () => false },
      'button',
      true,
    ],
  ])('on %s', (_, overrides, road, shown) => {
    const { controller, log } = dialog(overrides);
    void controller.open();
    expect([log, isShown(), controller.pending]).toEqual([[road], shown, true]);
  });

  test('ends with the next one, or with Cancel', async () => {
    const { controller, log } = dialog();
    // The second open() settles the first promise with false, while pending stays true on behalf
    // of the second.
    const [first, second] = [controller.open(), controller.open()];
    expect([await first, controller.pending]).toEqual([false, true]);
    document.getElementById('auth-cancel-btn')!.click();
    expect([await second, document.body.children.length]).toEqual([false, 0]);
    // The first two entries belong to the two openings. What follows is a single ending, by
    // Cancel: replacing the first attempt cleared nothing and moved no focus.
    expect(log.slice(2)).toEqual(['clear', 'focus', 'fullscreen']);
  });

  test('says so when Google’s button can’t be had, but not to the next one', async () => {
    // Each opening leaves its resolver here, so the test decides when each attempt gets its
    // answer.
    const answers: ((isOffered: boolean) => void)[] = [];
    const { controller } = dialog({ initGoogle: () => new Promise((resolve) => answers.push(resolve)) });
    const subtitle = () => document.querySelector('.auth-subtitle')?.textContent;
    void controller.open();
    void controller.open();
    // This answers the attempt that has already been replaced, so the second one's subtitle must
    // stay as it was. The stubbed translate returns its key, which is why the subtitle reads as a
    // key.
    answers[0](false);
    await vi.runAllTimersAsync();
    expect(subtitle()).toBe('auth.modalSubtitle');
    answers[1](false);
    await vi.runAllTimersAsync();
    expect(subtitle()).toBe('auth.directError');
  });

  test('on the desktop ends when its own browser does not start, not an earlier one’s', async () => {
    const answers: ((hasStarted: boolean) => void)[] = [];
    const startGoogleAuth = vi.fn(() => new Promise((resolve) => answers.push(resolve)));
    const window = windowWith({ QuorravelDesktop: { startGoogleAuth } });
    const { controller, log } = dialog({ isDesktopApp: true, window });
    void controller.open();
    const second = controller.open();
    // The refusal belongs to the first attempt's browser, so the second attempt has to stay
    // pending. The dialog stays hidden on this road even while an attempt is open.
    answers[0](false);
    await vi.runAllTimersAsync();
    expect([controller.pending, isShown()]).toEqual([true, false]);
    answers[1](false);
    // Awaiting the second attempt works only because its own refusal ends it. The focus is given
    // back once, and neither Google's nor the popup's road has left an entry.
    expect([await second, log]).toEqual([false, ['focus']]);
    expect(startGoogleAuth).toHaveBeenCalledWith('es');
  });
});

describe('Google’s button', () => {
  const button = (window: RuntimeWindow, onCredential = vi.fn()) =>
    createGoogleIdentityButton({
      ...timers,
      window,
      document,
      clientId: 'id',
      scriptUrl: 'https://provider.example/client',
      stateKey: GOOGLE_GSI_STATE_KEY,
      isDesktopApp: false,
      renderDesktopAuthButton() {},
      onCredential,
    });

  test('is prepared once a page, drawn once a dialog, and signs in the game that shows it', async () => {
    const id = { initialize: vi.fn(), renderButton: vi.fn(), disableAutoSelect() {} };
    // The client is on the window from the start, so this test never loads a script.
    const window = windowWith({ google: { accounts: { id } } });
    const [gone, present] = [vi.fn(), vi.fn()];
    // Four calls in all lead to one preparation and two drawings: the second call in each dialog
    // finds its holder drawn already, while the next dialog brings a new holder.
    for (const game of [button(window, gone), button(window, present)]) {
      mountAuthView(document);
      await game.initialize();
      await game.initialize();
      releaseAuthView(document);
    }
    expect([id.initialize.mock.calls.length, id.renderButton.mock.calls.length]).toEqual([1, 2]);
    // This is the callback that the first game handed over. It still has to reach the second game,
    // which offered the button last.
    id.initialize.mock.calls[0][0].callback({ credential: 'token' });
    expect([gone.mock.calls, present.mock.calls]).toEqual([[], [['token']]]);
  });

  test('gives its script 8 seconds, and asks for it again the next time', async () => {
    // With append doing nothing, neither load nor error ever fires, so only the time limit can end
    // the wait.
    const loads = vi.spyOn(document.head, 'append').mockImplementation(() => {});
    const game = button(windowWith({}));
    // Both calls come before the first has ended, so they share one script element and both get
    // false at 8000 ms.
    const together = Promise.all([game.initialize(), game.initialize()]);
    await vi.advanceTimersByTimeAsync(8000);
    expect([await together, loads.mock.calls.length]).toEqual([[false, false], 1]);
    // The new element is appended synchronously within this call, so the count can be read without
    // awaiting.
    void game.initialize();
    expect(loads).toHaveBeenCalledTimes(2);
  });
});

describe('after the sign-in', () => {
  // The page object is read anew at each query, so a test can leave fullscreen after the
  // controller has been made.
  function controllerWith(requestFullscreenRoot: () => unknown, page = { isFullscreen: false }) {
    const isFullscreenActive = () => page.isFullscreen;
    const window = windowWith({ focus() {} });
    return createAuthWindowController({
      ...timers,
      window,
      document,
      isDesktopApp: false,
      isFullscreenActive,
      requestFullscreenRoot,
    });
  }

  test('the focus goes to the chip once that has a size', () => {
    document.body.innerHTML = '<div id="start-screen"></div><div id="user-chip"></div>';
    const chip = document.getElementById('user-chip')!;
    controllerWith(() => {}).restoreFocus();
    // The chip measures nothing yet, so it is passed over. Once it measures 10 by 10, another try
    // within the next 140 ms, 240 ms in all, focuses it.
    vi.advanceTimersByTime(100);
    expect(document.activeElement).not.toBe(chip);
    chip.getBoundingClientRect = () => new DOMRect(0, 0, 10, 10);
    vi.advanceTimersByTime(140);
    expect(document.activeElement).toBe(chip);
    chip.blur();
    // A div takes the focus from script only with a tabindex, so the controller lends it one,
    // which must be gone again after the blur.
    expect(chip.hasAttribute('tabindex')).toBe(false);
  });

  test('the focus stays with what has taken it meanwhile', () => {
    document.body.innerHTML = '<button>back</button><button>retry</button>';
    const [back, retry] = document.querySelectorAll('button');
    // Both buttons get a size, so a missing size can't be the reason why back isn't focused.
    for (const button of [back, retry]) button.getBoundingClientRect = () => new DOMRect(0, 0, 10, 10);
    back.focus();
    controllerWith(() => {}).restoreFocus(back);
    // Happens after the restoring was requested but before its timers run, which is the gap that
    // this test is about.
    retry.focus();
    vi.advanceTimersByTime(240);
    expect(document.activeElement).toBe(retry);
  });

  test('the focus stays in a field that the player has turned to since the sign-in began', () => {
    document.body.innerHTML = '<button>sign in</button><input />';
    const [chip, field] = document.querySelectorAll<HTMLElement>('button, input');
    for (const element of [chip, field]) element.getBoundingClientRect = () => new DOMRect(0, 0, 10, 10);
    const controller = controllerWith(() => {});
    chip.focus();
    // The chip is remembered while it holds the focus, and the field takes it afterwards.
    // restoreFocus then gets no argument, so it has only the remembered element to go by.
    controller.remember(chip);
    field.focus();
    controller.restoreFocus();
    vi.advanceTimersByTime(240);
    expect(document.activeElement).toBe(field);
  });

  test('fullscreen is asked for with each gesture until it is granted', async () => {
    const page = { isFullscreen: true };
    // The first request is refused and any later one granted, so exactly two calls mean that the
    // asking went on after the refusal and stopped after the grant.
    const request = vi.fn().mockRejectedValueOnce(new Error('refused')).mockResolvedValue(undefined);
    const controller = controllerWith(request, page);
    // Called while the page is still fullscreen; the flag drops afterwards, so there is something
    // to restore.
    controller.remember();
    page.isFullscreen = false;
    controller.tryRestoreFullscreen();
    for (const type of ['keydown', 'pointerdown']) {
      // Lets a refused request settle before the next gesture arrives.
      await vi.runAllTimersAsync();
      document.dispatchEvent(new Event(type));
    }
    expect(request).toHaveBeenCalledTimes(2);
  });

  test('the desktop game’s sign-in page shows nothing but its message', () => {
    mountAuthView(document);
    renderAuthCompleteView(document, '<b>done');
    // Compares the text of the whole body, so any words left over from the mounted dialog would
    // fail it. The tag comes out as typed, which shows that the message is set as text and not as
    // markup.
    expect(document.body.textContent).toBe('Quorravel<b>done');
  });
});

describe('the popup’s answer', () => {
  const LOCAL = 'http://127.0.0.1:3000';
  const HOSTED = 'https://quorravel.example';
  // The state is the id drawn by the second opening, so it fits the attempt that bridgeAt leaves
  // open, while 's-t-a-t-1' belongs to the replaced one.
  const GOOD = { source: 'quorravel-auth', type: 'credential', credential: 'token', state: 's-t-a-t-2' };

  /** With its second attempt open. */
  function bridgeAt(origin: string, isDesktopApp = false) {
    const log: string[] = [];
    let attempts = 0;
    class Channel {
      /**
       * Logs only the type, so 'received' in an expectation is the acknowledgement sent over the
       * channel.
       */
      postMessage = ({ type }: { type: string }) => log.push(type);
      close() {}
    }
    const window = windowWith({ location: { origin }, open: () => ({ close() {} }) });
    const bridge = createWebAuthBridge({
      window,
      crypto: { randomUUID: () => `s-t-a-t-${++attempts}` } as unknown as Crypto,
      PageBroadcastChannel: Channel as unknown as RuntimeWindow['BroadcastChannel'],
      language: () => 'en',
      isDesktopApp,
      onCredential: (credential) => log.push(credential),
      onCancelled: () => void log.push('cancelled'),
    });
    bridge.open();
    bridge.open();
    function hear(origin: string, data: unknown): string[] {
      window.dispatchEvent(new MessageEvent('message', { origin, data }));
      // Dispatching is synchronous, so the log is complete here; splice also empties it for the
      // next message.
      return log.splice(0);
    }
    return { bridge, hear };
  }

  // On the local page 'received' comes first, as acceptForAttempt acknowledges before it hands the
  // answer on. The hosted page hands its own messages on directly, so no acknowledgement appears
  // there.
  test.each([
    ['a credential', LOCAL, AUTH_ORIGIN, GOOD, ['received', 'token']],
    ['a cancellation', LOCAL, LOCAL, { ...GOOD, type: 'cancel' }, ['received', 'cancelled']],
    ['the attempt before', LOCAL, AUTH_ORIGIN, { ...GOOD, state: 's-t-a-t-1' }, []],
    ['another sender', LOCAL, AUTH_ORIGIN, { ...GOOD, source: 'x' }, []],
    ['a credential that is no text', LOCAL, AUTH_ORIGIN, { ...GOOD, credential: {} }, []],
    ['nothing', LOCAL, AUTH_ORIGIN, null, []],
    ['a foreign origin', LOCAL, 'https://evil.example', GOOD, []],
    ['the hosted page’s own', HOSTED, HOSTED, { ...GOOD, state: '' }, ['token']],
    ['the sign-in page, to a page elsewhere', HOSTED, AUTH_ORIGIN, GOOD, []],
  ])('%s', (_, page, sender, data, expected) => {
    expect(bridgeAt(page).hear(sender, data)).toEqual(expected);
  });

  test('does not reach the desktop game, an attempt that is over, or a game that is gone', () => {
    // The origin is local, but a desktop game listens only to its own, and AUTH_ORIGIN isn't that.
    expect(bridgeAt(LOCAL, true).hear(AUTH_ORIGIN, GOOD)).toEqual([]);
    const [over, gone] = [bridgeAt(LOCAL), bridgeAt(HOSTED)];
    over.bridge.clear();
    gone.bridge.release();
    // After clear() the bridge's state is empty and would equal the empty one sent here; the test
    // for an open attempt in acceptForAttempt is what keeps this answer out. The released bridge
    // has removed its listener.
    expect([over.hear(LOCAL, { ...GOOD, state: '' }), gone.hear(HOSTED, GOOD)]).toEqual([[], []]);
  });

  test('is for origins on this machine', () => {
    // URL parsing lowercases the first scheme, and the port plays no part, so the first two pass.
    // The third is another host, the fourth has the wrong scheme, and 'null' doesn't parse, which
    // counts as not local.
    const origins = ['HTTP://127.0.0.1:9', 'https://[::1]', 'http://192.168.1.2', 'ftp://localhost', 'null'];
    expect(origins.filter((origin) => bridgeAt(LOCAL).bridge.isLocalOrigin(origin))).toEqual(
      origins.slice(0, 2),
    );
  });
});
