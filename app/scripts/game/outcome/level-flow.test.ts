/*
 * Plays the end of a level in a real match on fake time, from the winning trio over banner and
 * bonuses to whatever follows: the map, the boss, the menu or the result card. The bench replaces
 * the game's outer screens with functions that note their names in `road`, while the gates, the
 * run's content and the view are real. A test moves on by advancing the clock and by sending the
 * advance input that a key would cause.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createMatchBench } from '../../app/assemblies/board/match.fixture';
import { drawnBoard } from '../board/board-drawing.fixture';
import { normalizeMissionComboSize } from '../stage/mission-panel/mission-panel-labels';
import { createStagePage } from '../stage/stage-page.fixture';
import { createWorldRunContentState, type OnlineWorldRun } from '../stage/world-run-content';
import type { CampaignMapOptions } from './level-advance-flow';
import { isLevelCompleteBannerVisible } from './level-complete-banner-view';
import { createLevelCompletionRuntimeState } from './level-completion-state';
import type { Mission } from './types';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const LEVELS = 64;

/** A level that the next trio wins, in a real game on a page of its own. */
function lastMissionBench(level: number, world: OnlineWorldRun | null = null) {
  // The start screen exists but is hidden, as it is during play.
  const page = createStagePage('<section id="stage"></section><div id="start-screen"></div>');
  page.find('#start-screen').style.display = 'none';
  const gates = createLevelCompletionRuntimeState();
  const progress = { level, score: 0, activeLevelConfig: { globalLevel: level, timeMs: 60000 } };
  const content = createWorldRunContentState();
  content.beginRun(world);
  // One combo is enough to meet the only mission, so the drop below ends the level.
  const missions = { currentMissions: [{ kind: 'double', count: 1, completed: 0, _uid: 0 }] as Mission[] };
  const road: string[] = [];
  const passes = (name: string) => () => void road.push(name);
  let map: CampaignMapOptions | undefined;
  const bench = createMatchBench('. a a . .', {
    document: page.document,
    AbortSource: AbortController,
    startTimeout: (run: () => void, ms: number) => setTimeout(run, ms),
    cancelTimeout: (timer: number) => clearTimeout(timer),
    startInterval: (run: () => void, ms: number) => setInterval(run, ms),
    cancelInterval: (timer: number) => clearInterval(timer),
    _levelCompletionState: gates,
    _runProgress: progress,
    _worldRunContent: content,
    _missionState: missions,
    _missionAssigneeAllowsOwner: () => true,
    _normalizeMissionComboSize: normalizeMissionComboSize,
    _gameplayTiming: { dropMs: 500, timeLeftMs: 2500 },
    _editorMode: { playtest: false },
    _campaignSession: {},
    ZUZeziz: { victory: passes('fanfare'), stop() {} },
    _specialIntroSession: {},
    _controlsIntro: { active: () => false },
    _communityRating: { pending: null },
    _gameplayCamera: { camera: null },
    _pendingCoopLevelAdvanceKey: () => '',
    // Reporting fails on purpose. The warning expected further down shows that the failure was
    // caught, and the tests show that the level is completed all the same.
    _reportLevelFinished() {
      throw new Error('offline');
    },
    applyScoreGain(points: number) {
      progress.score += points;
    },
    campaignTotalLevels: () => LEVELS,
    // With 64 levels, level 65 falls into the world marked as the final encounter; 64 and below
    // stay in world 1.
    campaignJourneyWorldForGlobalLevel: (at: number) => ({
      world: at > LEVELS ? { id: 9, finalEncounter: true } : { id: 1 },
      start: 1,
      end: LEVELS,
    }),
    // Only keeps the options. The test presses start itself by calling `onStart`.
    openCampaignWorldsScreen(options: CampaignMapOptions) {
      map = options;
    },
    applyLevelConfig() {
      progress.activeLevelConfig = { globalLevel: progress.level, timeMs: 90000 };
    },
    // Opens the transition again and sets a mission that isn't met yet, or the new level would
    // count as won at once.
    resetMissionProgress() {
      gates.transitionStarted = false;
      gates.advancingThroughMap = false;
      missions.currentMissions = [{ kind: 'triple', count: 1, completed: 0, _uid: 1 }];
    },
    _tickCardDurations: passes('cards'),
    _startInferno: (fight: { wonCampaign: { score: number } }) =>
      void road.push(`boss after ${fight.wonCampaign.score}`),
    _currentHighscoreDurationSeconds: () => 60,
    showStartScreen: passes('menu'),
    showOverlay: passes('result'),
    hideOverlay() {},
    showLevelIntro: (goOn: () => void) => goOn(),
    _startAfterLevelIntro: (goOn: () => void) => goOn(),
  });
  const warn = vi.spyOn(console, 'warn').mockReturnValue(undefined);
  // The third `a` joins the two in the drawn row.
  bench.drop('a', 3);
  bench.play(2);
  expect(warn).toHaveBeenCalledWith('Level completion telemetry failed', expect.anything());
  // `map` is handed out as a function because the map opens only after this return.
  return { ...bench, gates, progress, content, missions, road, page, map: () => map! };
}

test('a won level shows its banner, counts its bonuses and leads over the map to the next', async () => {
  const { engine, gates, progress, content, road, page, map, runMode, board } = lastMissionBench(7);
  expect(isLevelCompleteBannerVisible(page.document)).toBe(true);
  expect(gates).toMatchObject({
    pendingAdvance: { nextLevel: 8 },
    pendingCascade: false,
    timerFrozen: false,
  });
  expect([content.levelsCompletedThisRun, runMode.running, board.current]).toEqual([1, false, null]);
  // The score with the trio already in it, so that the difference later holds the bonuses alone.
  const linked = progress.score;

  vi.advanceTimersByTime(735);
  expect(engine._bonusSequence.phase).toBe('time');
  // The first input cuts the counting short and pays out what is left.
  expect(engine._handleLevelCompleteAdvanceInput()).toBe(true);
  // 3 × 50 for the time and 14 × 25 for the rows: 150 + 350 = 500 points.
  expect(progress.score - linked).toBe(3 * 50 + 14 * 25);
  expect(page.find('#level-complete-hint')).toMatchObject({ textContent: 'lc.hint', hidden: false });

  // With the bonuses done, the second input leads on to the map. A third finds nothing waiting and
  // isn't taken.
  expect(engine._handleLevelCompleteAdvanceInput()).toBe(true);
  expect(engine._handleLevelCompleteAdvanceInput()).toBe(false);
  expect(road).toEqual(['fanfare', 'cards']);
  expect(page.find('#level-complete-banner')).toBeNull();
  expect(map()).toMatchObject({ selectedWorldId: 1, selectedGlobalLevel: 7, transitionToGlobalLevel: 8 });
  expect(gates.advancingThroughMap).toBe(true);

  // With the intro deferred, `onStart` moves to level 8 but leaves the run stopped, and hands back
  // the function that sets it going.
  const activate = (await map().onStart(undefined, { deferIntro: true })) as () => void;
  expect([progress.level, runMode.running, gates.advancingThroughMap]).toEqual([8, false, false]);
  // Swapped in before the activation, so that the check below sees what `activate` does to a board
  // that is already laid out.
  board.grid = drawnBoard('. a . . .\nb & b . .');
  activate();
  // The statue stands under a block from the start.
  expect(board.grid[13][1]?._curseActive).toBe(true);
  expect([runMode.running, board.current !== null]).toEqual([true, true]);
});

// Level 64 is the last, so the map's start leads to the final encounter. The first input skips the
// tally before it has begun, the second goes on, and the boss gets a score with the bonuses in it.
test('the last campaign level leads to the boss, who knows the points of the campaign', async () => {
  const { engine, road, map, progress } = lastMissionBench(LEVELS);
  engine._handleLevelCompleteAdvanceInput();
  engine._handleLevelCompleteAdvanceInput();
  await map().onStart();
  expect(road).toEqual(['fanfare', 'cards', `boss after ${progress.score}`]);
});

test.each([
  { isCommunityCampaign: false, next: 'menu' },
  { isCommunityCampaign: true, next: 'result' },
])(
  'the last level of someone else’s world ends the game once: $next',
  async ({ isCommunityCampaign, next }) => {
    // One world of two levels, so level 2 is the last and winning it ends the whole game.
    const world = { worldId: 'w', isCommunityCampaign, data: { worlds: [{ levels: [{}, {}] }] } };
    const { gates, road, engine } = lastMissionBench(2, world as unknown as OnlineWorldRun);
    // The way out leads past the record prompt.
    await vi.advanceTimersByTimeAsync(0);
    // A single world goes straight to the menu, without a result card. A campaign stops at the
    // card, whose button nobody presses here, so 'menu' doesn't follow.
    expect(road).toEqual(['fanfare', next]);
    // Marked as left, so that no later frame wins it again.
    expect(gates).toMatchObject({ pendingAdvance: null, dismissed: true });
    expect(engine._presentLevelCompletion()).toBe(false);
  },
);

// The intro here never calls back, so only the watch over a sleeping level can bring the first
// piece.
test('a level whose intro never ends is woken, once nothing else shows', () => {
  const bench = lastMissionBench(7);
  const { engine, ports, gates, runMode, board, missions } = bench;
  Object.assign(ports, { showLevelIntro() {} });
  runMode.practice = true;
  gates.pendingAdvance = { nextLevel: 8 };
  // Ends the tally without waiting, so that the way on can be taken at once.
  engine._skipAllBonus();
  engine._bonusAllDone();
  engine.resumeAfterLevelComplete();
  // Emptied so that the one mission counted at the end must come from the waking.
  missions.currentMissions = [];
  // A pause holds the waking back, however long it lasts: 6900 ms pass and no piece appears.
  runMode.paused = true;
  vi.advanceTimersByTime(6900);
  expect(board.current).toBeNull();
  runMode.paused = false;
  // An intro that was only held back gets its whole time.
  vi.advanceTimersByTime(5900);
  expect(board.current).toBeNull();
  // 5900 ms after the pause weren't enough, but 6100 are.
  vi.advanceTimersByTime(200);
  expect([board.current !== null, runMode.running, missions.currentMissions.length]).toEqual([true, true, 1]);
  // Nothing keeps ticking once the level has been woken.
  expect(vi.getTimerCount()).toBe(0);
});
