/*
 * Drives the campaign and practice starts on fake timers, from the press on the map to the launch
 * request. The setup function builds a map page and a set of dependencies that record what they
 * are given: launches collects the launch requests, titles the level numbers handed to the
 * transition. The session object is shared between the page, the flow and the test, so a test sets
 * up a situation or plays a map reset by writing to it. Time moves only when a test advances it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { GameplayLaunchRequest } from '../../game/stage/gameplay-launcher';
import { createCampaignFlow } from './campaign-flow';
import type { CampaignFlowDeps } from './campaign-flow-types';
import { createMapPage } from './map-page.fixture';

beforeEach(() => void vi.useFakeTimers());
// Also undoes the console spies, so a muted console.error doesn't reach into the next test.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Worlds 1 and 2 have two levels each; world 3 has none of its own and is the boss encounter.
 */
const WORLDS = [1, 2, 3].map((id) => ({
  id,
  name: `World ${id}`,
  levelCount: id === 3 ? 0 : 2,
  finalEncounter: id === 3,
}));

function setup(changes: Partial<CampaignFlowDeps> = {}) {
  const page = createMapPage();
  const { session, document } = page;
  const gate = Promise.resolve();
  const titles: unknown[] = [];
  const launches: GameplayLaunchRequest[] = [];
  const deps = {
    ...page.time,
    document,
    session,
    isPracticeMode: () => session.worldMode === 'practice',
    getWorlds: () => WORLDS,
    // Gives starts 1, 3 and 5, so the boss follows directly on the 4 ordinary levels.
    worldStartGlobalLevel: (_: unknown, id: number) => id * 2 - 1,
    totalLevels: () => 4,
    // Leaves level 4 existing but locked, which the practice tests rely on.
    maxUnlockedGlobalLevel: () => 3,
    levelsPerWorld: 8,
    // Runs on the fake clock; passTime's 1000 ms is long enough to cover it.
    waitForTransition: () => new Promise((resolve) => setTimeout(resolve, 560)),
    nudgeDenied: vi.fn(),
    showKeyboardPopover: vi.fn(),
    clearPopover: vi.fn(),
    showUpgrades: vi.fn(async () => ['hammer']),
    cancelUpgrades: vi.fn(),
    rememberUpgrades: vi.fn(),
    getAudioContext() {},
    playConfirmSound() {},
    playMainMusic: vi.fn(),
    preloadWorldUiAssets: async () => {},
    texturesReady: async () => {},
    launchGameplay: async (request: GameplayLaunchRequest) => void launches.push(request),
    // Calls the start at once, without any cover, and hands over the gate that the launch options
    // should carry on.
    departToLevel: async (start, { globalLevel }) => {
      titles.push(globalLevel);
      await start(undefined, { deferIntro: true, revealGate: gate, isCurrent: () => true });
    },
    setWorldAccent() {},
    freezeRoute: () => 0,
    resetCards() {},
    leavePracticeMode() {},
    fallbackWorldId: () => 2,
    showStartScreen() {},
    openCampaignWorldsScreen: vi.fn(),
  } satisfies CampaignFlowDeps;
  // Changes the same object that is returned, before the flow is built, so a test that looks at
  // deps sees the functions the flow calls.
  Object.assign(deps, changes);
  return { ...page, deps, flow: createCampaignFlow(deps), titles, launches, gate };
}

const passTime = () => vi.advanceTimersByTimeAsync(1000);

describe('the campaign', () => {
  it('starts once, at its first level, and holds the map until the game has the screen', async () => {
    const { flow, launches, session, gate, titles, card } = setup();
    void flow.startSelectedWorld();
    // The first call has set the selecting lock before it returns, so this one ends at once.
    void flow.startSelectedWorld();
    // One frame and then 1 ms short of the 180 ms for which the chosen card is shown: the card is
    // marked, but nothing has been launched.
    await vi.advanceTimersByTimeAsync(16 + 179);
    expect([launches.length, card(1).classList.contains('is-selected')]).toEqual([0, true]);
    await passTime();
    expect(launches).toMatchObject([
      { worldRef: WORLDS[0], startLevel: 1, options: { mapRevealGate: gate }, loaderDelayMs: 500 },
    ]);
    // The lock outlasts a successful start, so the map takes no second press while the game comes
    // up.
    expect([titles, session.selecting]).toEqual([[1], true]);
  });

  // Each state alone is enough to make the start return before it changes anything.
  it.each([
    ['departs by itself', { autoContinue: true }],
    ['moves its pawn', { selecting: true }],
    ['is for practice', { worldMode: 'practice' as const }],
  ])('doesn’t start from a map that %s', async (_, state) => {
    const { flow, launches, session } = setup();
    Object.assign(session, state);
    void flow.startSelectedWorld();
    await passTime();
    expect(launches).toEqual([]);
  });

  it('ends the start when the map is reset, however far it has come', async () => {
    // The moments fall into different waits: 0 before the frame has come, 16 and 100 in the 180 ms
    // of confirmation, 196 in the 300 ms that the textures take.
    for (const elapsed of [0, 16, 100, 196]) {
      const { flow, launches, session } = setup({
        texturesReady: () => new Promise((resolve) => setTimeout(resolve, 300)),
      });
      void flow.startSelectedWorld();
      await vi.advanceTimersByTimeAsync(elapsed);
      // Clears the lock but leaves the timer running, so it is the check after each wait that has
      // to stop the start.
      session.selecting = false;
      await passTime();
      expect(launches).toEqual([]);
    }
  });

  it('starts the boss encounter, and an administrator’s level', async () => {
    const { flow, launches, session, titles } = setup();
    session.selectedWorldId = 3;
    void flow.startSelectedWorld();
    await passTime();
    // The lock is released by hand because the boss start succeeded and kept it. With the preview
    // on, the picked level 4 replaces the usual start at level 1.
    Object.assign(session, { selecting: false, selectedWorldId: 2, unlockAllPreview: true });
    session.practiceSelectedGlobalLevel = 4;
    void flow.startSelectedWorld();
    await passTime();
    expect(launches).toMatchObject([
      { startLevel: 5, options: { inferno: true } },
      { worldRef: WORLDS[1], startLevel: 4 },
    ]);
    // The transition gets the same numbers as the launches: 4 + 1 for the boss, then the picked
    // level.
    expect(titles).toEqual([5, 4]);
  });

  it('runs its opener’s own start, and gives it back when that fails', async () => {
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    const { flow, launches, session } = setup();
    const start = vi.fn(() => {
      // The call is already recorded when the body runs, so a length of 1 means the first attempt.
      if (start.mock.calls.length === 1) throw new Error('offline');
    });
    session.startOverride = start;
    void flow.startSelectedWorld();
    await passTime();
    expect(report.mock.calls[0]![0]).toBe('Campaign world launch failed');
    // The override was taken out of the session before the attempt; without its return, the second
    // press would launch the ordinary game instead.
    expect(session).toMatchObject({ selecting: false, startOverride: start });
    void flow.startSelectedWorld();
    await passTime();
    // The second attempt goes through the override too, so launchGameplay has still not been
    // called.
    expect([start.mock.calls.length, launches, session.selecting]).toEqual([2, [], true]);
  });
});

describe('a practice', () => {
  function setupPractice(changes: Partial<CampaignFlowDeps> = {}) {
    const bench = setup(changes);
    // Set after the flow is built, which works because isPracticeMode reads the session at each
    // call.
    bench.session.worldMode = 'practice';
    return bench;
  }

  it('plays one level, or a world to its end, and comes back to it', async () => {
    const { flow, launches, session, deps } = setupPractice();
    void flow.startLevelAt('2');
    // Comes while the first start is pending and is dropped: the launch below is for level 2,
    // which was given as a text.
    void flow.startLevelAt(1);
    expect([session.practiceStartPending, launches.length]).toEqual([true, 0]);
    await passTime();
    expect(launches).toMatchObject([
      { worldRef: WORLDS[0], startLevel: 2, options: { practice: true, practiceCards: [] } },
    ]);
    expect(session.practiceReturnContext).toMatchObject({ selectionKind: 'level', wholeWorld: false });

    void flow.startWorld(2);
    await passTime();
    // World 2 starts at level 3 and has two levels, so its end is 3 + 2 - 1 = 4.
    expect(session.practiceReturnContext).toEqual({
      source: 'campaign_map',
      selectedWorldId: 2,
      globalLevel: 3,
      selectionKind: 'world',
      wholeWorld: true,
      worldStartGlobalLevel: 3,
      worldEndGlobalLevel: 4,
    });
    flow.returnFromPractice();
    expect(deps.openCampaignWorldsScreen).toHaveBeenCalledWith({
      mode: 'practice',
      selectedWorldId: 2,
      selectedGlobalLevel: 3,
      selectionKind: 'world',
      centerOnOpen: true,
      allowBackToMain: true,
    });
    // The context is used up by the return, and the music is started once.
    expect([session.practiceReturnContext, deps.playMainMusic.mock.calls.length]).toEqual([null, 1]);
  });

  // Level 99 is past the end and 4 is above the unlocked 3, so both are refused with a nudge. A
  // text that isn't a number still starts a practice.
  it.each([
    [99, false],
    [4, false],
    ['oops', true],
  ])('of level %s starts: %s', async (level, starts) => {
    const { flow, launches, deps } = setupPractice();
    void flow.startLevelAt(level);
    await passTime();
    // Both values must agree: either one launch and no nudge, or a nudge and no launch.
    expect([launches.length === 1, deps.nudgeDenied.mock.calls.length === 0]).toEqual([starts, starts]);
  });

  it('takes the upgrades that are chosen, and none is a choice too', async () => {
    const { flow, launches, deps, session } = setupPractice();
    void flow.startLevelAt(1, { chooseUpgrades: true });
    await passTime();
    // An empty list is an answer, unlike null, and must lead to a launch without cards.
    deps.showUpgrades.mockResolvedValue([]);
    void flow.startLevelAt(1, { chooseUpgrades: true });
    await passTime();
    expect(launches.map(({ options }) => options?.practiceCards)).toEqual([['hammer'], []]);
    expect([deps.rememberUpgrades.mock.calls, session.practiceLastPopoverActionIdx]).toEqual([
      [
        [1, ['hammer']],
        [1, []],
      ],
      1,
    ]);
  });

  it('doesn’t start without the upgrades that were asked for', async () => {
    const { flow, launches, deps, session } = setupPractice();
    deps.showUpgrades.mockResolvedValue(null as never);
    void flow.startLevelAt(1, { chooseUpgrades: true });
    await passTime();
    // Backing out of the dialog brings the keyboard popover back, and the pending mark is cleared
    // so that another start is possible.
    expect([launches, deps.showKeyboardPopover.mock.calls.length]).toEqual([[], 1]);
    expect(session.practiceStartPending).toBe(false);
  });

  it('ends with the map, in the upgrade dialog or on the way', async () => {
    const { flow, launches, deps, session } = setupPractice();
    void flow.startLevelAt(1);
    // Stops the first start on its way, before the 560 ms transition wait is over. No dialog was
    // asked for, so there is none to cancel.
    await vi.advanceTimersByTimeAsync(300);
    flow.cancelPracticeStart();
    expect(deps.cancelUpgrades).not.toHaveBeenCalled();
    // The dialog still answers 50 ms later, after the cancel; that late answer mustn't launch
    // anything.
    deps.showUpgrades.mockImplementation(() => new Promise((resolve) => setTimeout(resolve, 50, ['hammer'])));
    void flow.startLevelAt(1, { chooseUpgrades: true });
    flow.cancelPracticeStart();
    await passTime();
    expect([launches, deps.cancelUpgrades.mock.calls.length]).toEqual([[], 1]);
    // A community's practice, which begins elsewhere, would take the way back for its own.
    expect([session.practiceStartPending, session.practiceReturnContext]).toEqual([false, null]);
  });

  it('of the boss asks for no upgrades, and one that fails can be tried again', async () => {
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    // Fails once and then succeeds, so the same flow can be tried twice.
    const launchGameplay = vi.fn().mockRejectedValueOnce(new Error('no stage')).mockResolvedValue(undefined);
    const { flow, deps, session, find } = setupPractice({ launchGameplay });
    void flow.startWorld(3, { chooseUpgrades: true });
    await passTime();
    expect(report).toHaveBeenCalledOnce();
    expect(session).toMatchObject({
      selecting: false,
      practiceStartPending: false,
      practiceReturnContext: null,
    });
    // The loading mark has to go as well, or the map would go on looking busy after the failure.
    expect(find('#campaign-worlds-screen').className).not.toContain('is-loading-practice');
    void flow.startWorld(3);
    await passTime();
    expect(launchGameplay.mock.calls[1]![0]).toMatchObject({
      worldRef: WORLDS[2],
      startLevel: 5,
      options: { practice: true, inferno: true },
    });
    // Holds although the first call asked for upgrades: the boss encounter skips the dialog.
    expect(deps.showUpgrades).not.toHaveBeenCalled();
  });
});
