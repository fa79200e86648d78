/*
 * Drives the attractor through its cycle with a fake page, fake ports and a clock that starts at
 * zero. The ports write their names and the second of the call into one list, and each test moves
 * the clock, takes that list and compares it. Presses go through a real EventTarget, so the
 * listeners themselves are tested. Opening and closing the Hall of Fame changes the fake screen's
 * classes, because the attractor reads its state from there.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createMenuAttractor, type MenuAttractorDeps } from './menu-attractor';

/** An element that has nothing but classes and a display. */
function createElement(...names: string[]) {
  const classes = new Set(names);
  return {
    hidden: false,
    style: { display: 'flex' },
    classes,
    classList: { contains: (name: string) => classes.has(name) },
    focus: vi.fn(),
  };
}

/** A quiet main menu, with a clock that the test moves. */
function createMenu(own: Partial<MenuAttractorDeps> = {}) {
  const screen = createElement();
  const menu = createElement();
  const page: Record<string, unknown> = { 'start-screen': screen, 'start-menu': menu };
  // A real EventTarget, so that install and release add and remove actual listeners.
  const document = Object.assign(new EventTarget(), { getElementById: (id: string) => page[id] ?? null });
  const calls: string[] = [];
  // The ports read these at every call, so a test can change them in the middle of a cycle.
  const facts = { isDemo: false, isBlocked: false, isAudioActive: true, hasRankings: true };
  const note =
    (name: string, then = () => {}) =>
    () => {
      // The fake clock starts at 0, so a call after 10,000 ms is noted as "10s rankings".
      calls.push(`${Date.now() / 1000}s ${name}`);
      then();
    };
  const attractor = createMenuAttractor({
    document: document as unknown as Document,
    startTimeout: setTimeout as unknown as MenuAttractorDeps['startTimeout'],
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    // Runs the callback at once, so the focus can be checked without waiting for a frame.
    requestFrame: (callback) => {
      callback(0);
      return 1;
    },
    isBootPreloadActive: () => false,
    isGameplayActive: () => facts.isDemo,
    onlineFriendsVisible: () => false,
    hasBlockingOverlayOpen: () => facts.isBlocked,
    mainIdleMs: 5000,
    rankingsMs: 10_000,
    hasRankings: () => facts.hasRankings,
    openRankings: note('rankings', () => screen.classes.add('rankings-open')),
    closeRankings: note('menu', () => screen.classes.delete('rankings-open')),
    isAppAudioActive: () => facts.isAudioActive,
    pauseInactiveAudio: note('silence'),
    startGameplayDemo: note('demo'),
    stopGameplayDemo: note('stop demo'),
    showStartScreen: note('show menu'),
    isDemoMode: () => facts.isDemo,
    invalidateDemoStart: note('give up demo'),
    ...own,
  });

  /** A press as the page sends it; true when it got no further. */
  function press(type: string, { within = '', detail = 1 } = {}): boolean {
    // Only a cancelable event can report through defaultPrevented that it was consumed.
    const event = new Event(type, { cancelable: true });
    const target = { closest: (selector: string) => (selector === within ? {} : null) };
    // Own properties cover the event's target, which would be the document, and add the detail
    // that a plain Event lacks.
    Object.defineProperties(event, { target: { value: target }, detail: { value: detail } });
    document.dispatchEvent(event);
    return event.defaultPrevented;
  }
  // Taking the list also empties it, so each check sees only the calls since the last one.
  return { attractor, screen, menu, calls, facts, press, take: () => calls.splice(0) };
}

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

test('a quiet menu shows the Hall of Fame, then a demo, and then the Hall of Fame again', () => {
  const { attractor, facts, take } = createMenu();
  attractor.reset();
  expect(take()).toEqual(['0s give up demo']);
  facts.isAudioActive = false;
  vi.advanceTimersByTime(60_000);
  // Idle time counts twice before a scene: 5 s until the tick and 5 s more until the Hall of Fame
  // at 10 s. It stays for 10 s, and the demo follows one idle time later, at 25 s. The demo itself
  // schedules nothing, so the list ends there.
  expect(take()).toEqual(['10s rankings', '20s menu', '25s silence', '25s demo']);
  // The demo is over, and the menu is back.
  attractor.schedule(5000, attractor.tick);
  // The clock stands at 60 s: the tick comes at 65 s and the scene at 70 s. The demo has set the
  // next scene back to the Hall of Fame.
  vi.advanceTimersByTime(10_000);
  expect(take()).toEqual(['70s rankings']);
});

test('a Hall of Fame that has nothing to show is left out', () => {
  const { attractor, facts, take } = createMenu();
  facts.hasRankings = false;
  attractor.reset();
  vi.advanceTimersByTime(10_000);
  expect(take()).toEqual(['0s give up demo', '10s demo']);
});

test.each<[string, (menu: ReturnType<typeof createMenu>) => unknown]>([
  ['the modes are open', ({ menu }) => menu.classes.add('play-modes-open')],
  ['a dialog is open', ({ facts }) => Object.assign(facts, { isBlocked: true })],
  ['another screen is open', ({ screen }) => screen.classes.add('settings-open')],
  ['the title is shown', ({ screen }) => screen.classes.add('splash')],
  ['a game is played', ({ screen }) => Object.assign(screen.style, { display: 'none' })],
  [
    'the player has opened the Hall of Fame',
    ({ attractor, screen }) => {
      // As that screen does itself.
      attractor.stop();
      screen.classes.add('rankings-open');
    },
  ],
])('nothing shows by itself while %s', (_, disturb) => {
  const menu = createMenu();
  menu.attractor.reset();
  // At 6 s the tick has run and the scene is due at 10 s, so the disturbance falls between the two
  // and the scene has to look again.
  vi.advanceTimersByTime(6000);
  menu.take();
  disturb(menu);
  vi.advanceTimersByTime(60_000);
  // A screen that returns to the cycle passes a tick like this. It must lead nowhere as well while
  // the disturbance lasts.
  menu.attractor.schedule(5000, menu.attractor.tick);
  vi.advanceTimersByTime(60_000);
  expect(menu.take()).toEqual([]);
});

test('any press ends the Hall of Fame, and neither its touch nor its click reaches the menu', () => {
  const { attractor, press, take } = createMenu();
  attractor.install();
  attractor.install();
  expect(press('pointerdown')).toBe(false);
  attractor.reset();
  vi.advanceTimersByTime(12_000);
  take();
  // The pointerdown closes the board; the touch and the click of the same press are then
  // swallowed, and the click ends that state.
  expect([press('pointerdown'), press('touchstart'), press('click')]).toEqual([true, true, true]);
  expect(take()).toEqual(['12s menu']);
  expect([press('pointerdown'), press('click')]).toEqual([false, false]);
  // The press at 12 s started the wait anew: tick at 17 s, Hall of Fame at 22 s.
  vi.advanceTimersByTime(10_000);
  expect(take()).toEqual(['22s rankings']);

  // The press ends outside; the next click comes from a key.
  press('pointerdown');
  // Detail 0 marks a click without a pointer, so it passes although the last press was still
  // waiting for its own click.
  expect(press('click', { detail: 0 })).toBe(false);
  attractor.release();
  vi.advanceTimersByTime(60_000);
  expect(take()).toEqual(['22s menu']);
});

test('whoever switches the board takes the Hall of Fame over', () => {
  const { attractor, press, take } = createMenu();
  attractor.install();
  attractor.reset();
  vi.advanceTimersByTime(10_000);
  const onTab = { within: '.rankings-mode-option' };
  expect([press('pointerdown', onTab), press('click', onTab)]).toEqual([false, false]);
  take();
  vi.advanceTimersByTime(60_000);
  // The press on the tab has stopped the timer, so the board isn't closed after its 10 s.
  expect([attractor.fromRankings, take()]).toEqual([false, []]);
});

test('the Hall of Fame leaves a press on an invitation alone', () => {
  const { attractor, press } = createMenu();
  attractor.install();
  attractor.reset();
  vi.advanceTimersByTime(10_000);
  // The second click is consumed, which shows that the first one left the board open.
  expect([press('click', { within: '#versus-challenge-notice' }), press('click')]).toEqual([false, true]);
});

test('a running demo keeps its token; one that still loads gives up', () => {
  const { attractor, facts, take } = createMenu();
  facts.isDemo = true;
  // No wait begins either, since a demo counts as gameplay and makes the menu ineligible.
  attractor.reset();
  expect(take()).toEqual([]);
  facts.isDemo = false;
  attractor.reset();
  expect(take()).toEqual(['0s give up demo']);
});

test('after a sign-in the menu comes back from whatever the cycle shows', () => {
  const { attractor, facts, screen, take } = createMenu();
  expect([attractor.returnAfterLogin(), take()]).toEqual([false, []]);
  attractor.reset();
  vi.advanceTimersByTime(10_000);
  take();
  // The entries are evaluated from left to right, so the list is taken after the return has made
  // its calls.
  expect([attractor.returnAfterLogin(), attractor.fromRankings, take()]).toEqual([
    true,
    false,
    ['10s show menu'],
  ]);
  expect(screen.focus).toHaveBeenCalledWith({ preventScroll: true });
  facts.isDemo = true;
  // The board no longer belongs to the cycle, so this time the demo alone makes the answer true.
  expect([attractor.returnAfterLogin(), take()]).toEqual([true, ['10s stop demo', '10s show menu']]);
});
