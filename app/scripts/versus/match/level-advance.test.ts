/*
 * Checks how a won level is reported to the server and left for the next one, in a shared match
 * and in a campaign race. A bench holds a won level whose state the tests alter between calls,
 * then they call sync or let fake time pass and look at the mocked dependencies. The order matters
 * throughout: finish report, experience, score counter, level report, and only then the way
 * onward.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AdvancePlan } from '../../game/outcome/types';
import type { MatchPlayer, MatchWorld, VersusLevelAdvanceDeps } from '../level-advance-types';
import { createVersusLevelAdvanceCoordinator } from './level-advance';
import { timers } from './match.fixture';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Level 2 is won, and its bonuses are counted. */
function wonLevel(mode?: string, planned: AdvancePlan = {}) {
  // The plan counts in two ways: nextLevel 8 is a number within the whole campaign, versusLevel 2
  // one within this match. Overrides are spread last so that a test can replace any of them.
  const plan = { nextLevel: 8, versusLevel: 2, versusChallengeId: 'c', versusRound: 1, ...planned };
  const [me, rival]: MatchPlayer[] = ['me', 'rival'].map((id) => ({ id, status: 'alive' }));
  const world: MatchWorld = { mode, round: 1 };
  const challenge = { id: 'c', state: 'started', match: { world, players: [me, rival] } };
  // The dependencies read this object at each call, so a test can change it halfway and the
  // coordinator sees the new value.
  const run = { pending: plan as AdvancePlan | null, counting: false, seen: true };
  const deps = {
    ...timers,
    pending: () => run.pending,
    setPending: (pending) => Object.assign(run, { pending }),
    isVersus: () => true,
    challenge: () => challenge,
    ownId: () => 'me',
    bonusPhase: () => 'done',
    waitingForSpace: () => true,
    setWaitingForSpace() {},
    // The half shows the rounding: the level is reported with 1235.
    score: () => 1234.5,
    scoreCounterActive: () => run.counting,
    isSeen: () => run.seen,
    reportFinish: vi.fn(async () => true),
    reportLevel: vi.fn(async () => true),
    settleWaitXP: () => 30,
    transferWaitXP: vi.fn<VersusLevelAdvanceDeps['transferWaitXP']>(() => false),
    resolveBonusXP: () => false,
    cancelCountdown() {},
    startCountdown: vi.fn(() => true),
    tickCards() {},
    hideBanner: vi.fn(),
    continueCampaign: vi.fn(),
    openCampaignMap: vi.fn(),
    worldForLevel: () => ({ world: { id: 2 }, start: 6, end: 10 }),
    markMapTransition() {},
  } satisfies VersusLevelAdvanceDeps;
  const advance = createVersusLevelAdvanceCoordinator(deps);
  return { plan, me, rival, world, run, deps, advance, sync: () => advance.sync(challenge) };
}

test('players who go on together wait for each other, the experience, the score counter and the server', async () => {
  const { plan, me, rival, world, run, deps, advance, sync } = wonLevel();
  deps.transferWaitXP.mockReturnValue(true);
  sync();
  // The rival hasn't finished level 2 yet, so the experience has to wait.
  expect(deps.transferWaitXP).not.toHaveBeenCalled();
  rival.finishedLevels = 2;
  run.counting = true;
  sync();
  // A second sync in the same state must neither report nor transfer again.
  sync();
  expect(deps.reportFinish).toHaveBeenCalledExactlyOnceWith(2);
  expect(deps.transferWaitXP).toHaveBeenCalledExactlyOnceWith(30, expect.any(Function));
  // Runs the callback handed over with the 30 experience points, as if their transfer had ended.
  // The score counter is now all that holds the level report back.
  deps.transferWaitXP.mock.calls[0][1]();
  await vi.advanceTimersByTimeAsync(100);
  expect(deps.reportLevel).not.toHaveBeenCalled();
  run.counting = false;
  await vi.advanceTimersByTimeAsync(16);
  expect(deps.reportLevel).toHaveBeenCalledExactlyOnceWith(2, 1235);

  me.completedLevels = rival.completedLevels = 2;
  expect(sync()).toBe(false);
  // Both players having completed the level isn't the signal to go on: the world has to name the
  // level as ready, and its nextLevelAt is handed to the countdown.
  Object.assign(world, { readyLevel: 2, nextLevelAt: 5000 });
  sync();
  expect(deps.startCountdown).toHaveBeenCalledWith(plan, 5000);
  // The second call is refused, so the campaign can't advance twice for one plan.
  expect([advance.completeLevel(plan), advance.completeLevel(plan)]).toEqual([true, false]);
  expect(deps.continueCampaign).toHaveBeenCalledExactlyOnceWith(8);
});

test.each(['random', 'campaign_race'])(
  'who looks away after a won level keeps nobody waiting in %s',
  async (mode) => {
    const { plan, rival, run, deps, advance, sync } = wonLevel(mode);
    rival.finishedLevels = 2;
    run.counting = true;
    sync();
    expect(deps.reportLevel).not.toHaveBeenCalled();
    // Its score would count on when the page is seen again.
    run.seen = false;
    // The counter still runs here; being out of sight is enough to send the report without it.
    await vi.advanceTimersByTimeAsync(1000);
    expect(deps.reportLevel).toHaveBeenCalledExactlyOnceWith(2, 1235);
    advance.completeLevel(plan);
    expect(deps.continueCampaign).toHaveBeenCalledExactlyOnceWith(8);
  },
);

test('the last racer alive goes over the map a second after the level is confirmed', async () => {
  const { me, rival, deps, sync } = wonLevel('campaign_race');
  // An eliminated rival is no longer waited for, though finishedLevels was never set for them.
  rival.status = 'eliminated';
  expect(sync()).toBe(false);
  // No sync follows this change: the coordinator has to notice the confirmation by itself, and the
  // second is counted in fake time.
  me.completedLevels = 2;
  await vi.advanceTimersByTimeAsync(999);
  expect(deps.openCampaignMap).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(deps.openCampaignMap).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ selectedWorldId: 2, selectedGlobalLevel: 7, transitionToGlobalLevel: 8 }),
  );
});

test.each(['campaign_race', 'random'])(
  'failed reports are repeated every two seconds in %s',
  async (mode) => {
    const { rival, deps, sync } = wonLevel(mode);
    rival.finishedLevels = 2;
    deps.reportFinish.mockResolvedValueOnce(false);
    // A rejected promise and an answer of false both count as failures and lead to another
    // attempt.
    deps.reportLevel.mockRejectedValueOnce(new Error('lost')).mockResolvedValueOnce(false);
    sync();
    await vi.advanceTimersByTimeAsync(3999);
    expect(deps.reportLevel).toHaveBeenCalledTimes(2);
    // The third report succeeds, and a further minute brings no more. The empty timer count shows
    // that no repetition is left behind.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(deps.reportLevel).toHaveBeenCalledTimes(3);
    expect(deps.reportFinish).toHaveBeenCalledTimes(2);
    expect(vi.getTimerCount()).toBe(0);
  },
);

test.each([true, false])('a later round closes only the last level of a world (last: %s)', (last) => {
  const { world, deps, sync } = wonLevel(undefined, { versusWorldEnd: last, versusWaitXPTransferDone: true });
  // The plan belongs to round 1, so the world has moved past it. Only a plan marked as the end of
  // a world is closed by that, and even then the campaign isn't continued from here.
  world.round = 2;
  expect(sync()).toBe(last);
  expect(deps.hideBanner).toHaveBeenCalledTimes(Number(last));
  expect(deps.continueCampaign).not.toHaveBeenCalled();
});

test('an answer for a level that is no longer pending changes nothing', async () => {
  const { plan, run, deps, advance } = wonLevel();
  deps.reportFinish.mockResolvedValue(false);
  advance.reportFinished();
  // The level is dropped while the answer is still on its way; advancing by 0 ms lets the promise
  // settle. The failed answer must then neither mark the old plan nor schedule a repetition.
  run.pending = null;
  await vi.advanceTimersByTimeAsync(0);
  expect(plan.versusFinishReported).toBeUndefined();
  expect(vi.getTimerCount()).toBe(0);
});
