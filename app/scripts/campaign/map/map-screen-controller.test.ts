/*
 * Tests how the map screen opens, how it hops to the next level and departs, and how it closes.
 * Setup puts a controller on a page fixture with stubbed deps and fake timers, so that waits can
 * be stepped through exactly. The hop stub ends by clearing the session's selecting flag, and the
 * tests read the outcome from the session, the mock calls and the section's classes.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { CampaignStartOverride } from '../campaign-session-state';
import { createMapPage } from './map-page.fixture';
import {
  type CampaignMapScreenControllerDeps,
  createCampaignMapScreenController,
} from './map-screen-controller';
import type { CampaignMapOpenOptions } from './types';

beforeEach(() => void vi.useFakeTimers());
// Restoring the mocks also gives console.error back after the tests that silence it.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** The pawn needs this long to land. */
const HOP_MS = 1150;

/**
 * Levels 1 and 2 belong to world 1, levels 3 and 4 to world 2.
 */
const WORLDS = [1, 2].map((id) => ({ id, name: '', levelCount: 2 }));

function setup(changes: Partial<CampaignMapScreenControllerDeps> = {}) {
  const page = createMapPage();
  const { session, document, find } = page;
  Object.assign(document, { documentElement: find('#start-screen') });
  // A real EventTarget, so that key events can be dispatched on the window and reach the
  // controller's listeners.
  const window = Object.assign(new EventTarget(), {
    scrollTo() {},
    _focusMainMenuAfterReturn: vi.fn(),
  }) as unknown as RuntimeWindow;
  const section = find('#campaign-worlds-screen') as unknown as HTMLElement;
  // Returns at once, like a hop that has only begun. The flag falls when the pawn would have
  // landed.
  const hop = vi.fn(() => {
    setTimeout(() => {
      session.selecting = false;
    }, HOP_MS);
  });
  const deps = {
    ...page.time,
    window,
    document,
    session,
    routeDrag: { bind() {}, reset() {}, consumeClick: () => false },
    routeMotion: { stop() {} } as CampaignMapScreenControllerDeps['routeMotion'],
    // Hands out the same section at each opening, which lets a test notice handlers that are bound
    // twice.
    mountView: () => ({ section, fresh: false }),
    releaseView: vi.fn(),
    applyI18n() {},
    onKeydown: vi.fn(),
    onClick: vi.fn(),
    stopAttractor() {},
    scheduleAttractor: vi.fn(),
    getAttractorIdleMs: () => 5000,
    attractorTick() {},
    isPracticeMode: () => session.worldMode === 'practice',
    renderMap: vi.fn(),
    scheduleRouteLayout() {},
    runWorldAdvance: Object.assign(hop, { cancel: vi.fn() }),
    showPracticePopover: vi.fn(),
    clearPracticePopover() {},
    cancelPracticeStart() {},
    setSocialGameplaySession() {},
    departToLevel: vi.fn(async (start: CampaignStartOverride) => void start()),
    showStartScreen: vi.fn(),
    hasPendingWorldReward: () => false,
    showWorldReward: () => false,
    // Level 3 is the first of world 2, so that world is open but not finished.
    maxUnlockedLevel: () => 3,
    // World 1 starts at 1 and world 2 at 3.
    worldStartLevel: (_: unknown, id: number) => id * 2 - 1,
    worldForGlobalLevel: (level: number) => ({
      world: WORLDS[level > 2 ? 1 : 0]!,
      start: 1,
      end: 2,
      worlds: WORLDS,
    }),
    getWorlds: () => WORLDS,
  } satisfies CampaignMapScreenControllerDeps;
  // The changes go into deps itself, so the controller and the assertions share the replaced
  // functions.
  Object.assign(deps, changes);
  // Returns whether the controller took the key, seen by the prevented default. The event has to
  // be cancelable, or the answer would always be false.
  const key = (name: string, target: EventTarget = window, more: object = {}) => {
    const event = Object.assign(new Event('keydown', { cancelable: true }), { key: name, ...more });
    target.dispatchEvent(event);
    return event.defaultPrevented;
  };
  // Adds a picture that stays undecoded until the returned function is called. That function looks
  // loaded up late, because decode() sets it only when the controller asks for the picture.
  const pictures = () => {
    let loaded = () => {};
    const image = document.createElement('img');
    image.setAttribute('src', 'map.png');
    image.decode = () => new Promise((resolve) => (loaded = resolve));
    page.route.append(image);
    return () => loaded();
  };
  return { ...page, deps, screen: createCampaignMapScreenController(deps), section, key, pictures, window };
}

/**
 * The way from the last level of world 1 to the first of world 2, with keys allowed to cut it
 * short.
 */
const between = (
  onStart: CampaignStartOverride,
  more: CampaignMapOpenOptions = {},
): CampaignMapOpenOptions => ({
  selectedWorldId: 1,
  selectedGlobalLevel: 2,
  transitionToGlobalLevel: 3,
  allowTransitionSkip: true,
  onStart,
  ...more,
});

describe('between two levels', () => {
  it('takes the pawn over and departs a second after it has landed', async () => {
    const { screen, deps, session } = setup();
    const start = vi.fn();
    screen.open(between(start));
    expect(deps.renderMap.mock.calls[0]![0]).toMatchObject({ visualCurrentGlobalLevel: 2 });
    // A close during the transition has no effect: the hop still begins below.
    screen.close();
    await vi.advanceTimersByTimeAsync(32);
    expect(deps.runWorldAdvance.mock.calls).toEqual([[2, 3]]);
    // Counted from here, the pawn lands after about 1150 ms and the departure is due near 2150.
    // The checks stand on both sides of that, at 2100 and 2250.
    await vi.advanceTimersByTimeAsync(HOP_MS + 950);
    expect(start).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(150);
    expect(deps.departToLevel).toHaveBeenCalledWith(start, { globalLevel: 3 });
    // The hop had cleared selecting, so true means that the departure has claimed the session
    // again. The close after it must not release the view.
    expect([start.mock.calls.length, session.selecting]).toEqual([1, true]);
    screen.close();
    expect(deps.releaseView).not.toHaveBeenCalled();
  });

  it('departs at once by any key, even while the pictures load, and only once', async () => {
    const { screen, deps, key, pictures } = setup();
    const loaded = pictures();
    const start = vi.fn();
    screen.open(between(start));
    // A repeated event comes from a key that is still held down, and doesn't count as a wish to
    // skip.
    expect(key('a', undefined, { repeat: true })).toBe(false);
    expect(key('a')).toBe(true);
    expect([key('a'), deps.departToLevel.mock.calls.length]).toEqual([false, 1]);
    // Pictures that finish after the departure must not set off the hop any more.
    loaded();
    await vi.advanceTimersByTimeAsync(5000);
    expect([start.mock.calls.length, deps.runWorldAdvance.mock.calls.length]).toEqual([1, 0]);
  });

  it('waits with the hop and the keys until the reward is closed', async () => {
    let close = () => {};
    const { screen, deps, key } = setup({
      hasPendingWorldReward: () => true,
      showWorldReward(afterClose) {
        // Keeps the callback, so that the test decides when the reward closes. Returning true says
        // that a reward is being shown.
        close = afterClose;
        return true;
      },
    });
    screen.open(between(vi.fn()));
    await vi.advanceTimersByTimeAsync(3000);
    expect([key('a'), deps.runWorldAdvance.mock.calls.length]).toEqual([false, 0]);
    close();
    await vi.advanceTimersByTimeAsync(16);
    expect([deps.runWorldAdvance.mock.calls.length, key('a')]).toEqual([1, true]);
  });

  it('offers a level that failed again, and a way out', async () => {
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    const { screen, deps, key, session } = setup({
      departToLevel: vi.fn(async () => {
        throw new Error('offline');
      }),
    });
    const start = vi.fn();
    screen.open(between(start));
    key('a');
    // Advancing by 0 ms lets the rejected promise reach the controller without moving the clock.
    await vi.advanceTimersByTimeAsync(0);
    expect(report.mock.calls[0]![0]).toBe('Campaign map level transition failed');
    // After a failure the player has the map back: level 3 in its world 2 stays selected, the same
    // start is kept for another try, and going back is allowed.
    expect(session).toMatchObject({
      selecting: false,
      autoContinue: false,
      startOverride: start,
      allowBack: true,
      selectedGlobalLevel: 3,
      selectedWorldId: 2,
    });
    screen.close();
    expect(deps.showStartScreen).toHaveBeenCalled();
  });

  it('leaves a map alone that a game has taken the place of', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const { screen, key, session } = setup({
      departToLevel: vi.fn(async () => {
        // The screen is reset before the departure fails, so the failure must not write its retry
        // state into the session.
        screen.reset();
        throw new Error('no sound');
      }),
    });
    screen.open(between(vi.fn()));
    key('a');
    await vi.advanceTimersByTimeAsync(0);
    expect(session).toMatchObject({ startOverride: null, allowBack: false, selectedGlobalLevel: null });
  });
});

describe('the map from the menu', () => {
  it('lets only the way back through while its pictures load, and no handler twice', async () => {
    const { screen, deps, key, section, pictures } = setup();
    const loaded = pictures();
    screen.open({ allowBackToMain: true });
    // Opened twice on purpose. Handlers bound twice would raise the counts below.
    screen.open({ allowBackToMain: true });
    // Enter is swallowed during loading, while Escape gets through and makes the single onKeydown
    // call.
    expect([key('Enter', section), key('Escape', section)]).toEqual([true, false]);
    section.dispatchEvent(new Event('click'));
    expect([deps.onKeydown.mock.calls.length, deps.onClick.mock.calls.length]).toEqual([1, 0]);
    loaded();
    await vi.advanceTimersByTimeAsync(32);
    key('Enter', section);
    section.dispatchEvent(new Event('click'));
    expect([deps.onKeydown.mock.calls.length, deps.onClick.mock.calls.length]).toEqual([2, 1]);
  });

  it('shows itself after 20 seconds with whatever pictures there are', async () => {
    const { screen, section, pictures } = setup();
    // The returned function is never called, so only the time limit can end the loading.
    pictures();
    screen.open();
    await vi.advanceTimersByTimeAsync(19_999);
    expect(section.className).toContain('is-loading-art');
    await vi.advanceTimersByTimeAsync(1);
    expect(section.className).not.toContain('is-loading-art');
  });

  it('closes to the menu, or to where it came from, and keeps what the next visit needs', async () => {
    const { screen, deps, session, section, find, window } = setup();
    session.unlockAllPreview = true;
    screen.open({ mode: 'practice', selectedGlobalLevel: 3, selectionKind: 'level', selectedWorldId: 2 });
    await vi.advanceTimersByTimeAsync(50);
    expect([deps.showPracticePopover.mock.calls.length, section.className]).toEqual([
      1,
      'is-practice is-pointer-mode',
    ]);
    screen.close();
    await vi.advanceTimersByTimeAsync(16);
    expect([section.className, find('#start-screen').className]).toEqual(['', '']);
    // The mode falls back to campaign on closing, but the chosen world and the preview survive for
    // the next visit.
    expect(session).toMatchObject({ worldMode: 'campaign', selectedWorldId: 2, unlockAllPreview: true });
    expect(window._focusMainMenuAfterReturn).toHaveBeenCalled();
    expect(deps.scheduleAttractor).toHaveBeenCalledWith(5000, deps.attractorTick);

    const onBack = vi.fn();
    screen.open({ onBack, title: 'Ours' });
    expect([session.communityTitle, session.unlockAllPreview]).toEqual(['Ours', false]);
    screen.close();
    // With onBack the close leads there, and the attractor count stays at the 1 from the first
    // close.
    expect([onBack.mock.calls.length, deps.scheduleAttractor.mock.calls.length]).toEqual([1, 1]);
  });

  // Each result lists kind, level and world. With no options practice opens on the highest
  // unlocked level, 3 in world 2. A world selection takes that world's first level, so the last
  // row drops its level 2 for 1. Level 99 is cut to 3, yet world 1 stays, since renderMap is a
  // mock and doesn't match the world to the level.
  it.each([
    [{}, ['level', 3, 2]],
    [{ selectionKind: 'world', selectedWorldId: 2 }, ['world', 3, 2]],
    [{ selectionKind: 'level', selectedGlobalLevel: 99, selectedWorldId: 1 }, ['level', 3, 1]],
    [{ selectedGlobalLevel: 2, selectedWorldId: 1 }, ['world', 1, 1]],
  ] as const)('opens practice on %j', (options, selection) => {
    const { screen, session } = setup();
    screen.open({ mode: 'practice', ...options });
    const { practiceSelectionKind, practiceSelectedGlobalLevel, selectedWorldId } = session;
    expect([practiceSelectionKind, practiceSelectedGlobalLevel, selectedWorldId]).toEqual(selection);
  });
});
