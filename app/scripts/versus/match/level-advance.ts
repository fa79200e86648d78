/*
 * Carries a won match level from its pending plan to the start of the next level. A sync sends the
 * finish report, settles the experience earned by waiting, and moves on once the challenge shows
 * enough completed levels. The score report follows when bonuses are done and the score counter
 * rests. A race then advances after a short delay, while other modes start a countdown to a moment
 * in the challenge. Progress is kept as flags on the plan object itself, so repeated syncs don't
 * repeat a step, and replacing the pending plan makes late callbacks for the old one do nothing.
 */
import type { AdvancePlan } from '../../game/outcome/types';
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import type { MatchChallenge, VersusLevelAdvance, VersusLevelAdvanceDeps } from '../level-advance-types';
import { isFiniteNumber, roundedOf } from '../stream/wire-values';
import { alivePlayers, isAlive } from './match-players';

const REPORT_RETRY_MS = 2000;
const RACE_ADVANCE_MS = 1000;
const SCORE_CHECK_MS = 16;

type KnownChallenge = MatchChallenge | null | undefined;
/** The plan of a won level of a match. */
type VersusPlan = AdvancePlan & { versusLevel: number };

/**
 * A missing challenge or mode counts as no race, so sync then takes the path where all go on
 * together.
 */
const isRace = (challenge: KnownChallenge): boolean => challenge?.match?.world?.mode === 'campaign_race';

/**
 * A plan without a challenge id fits whichever challenge has one; a challenge without an id fits
 * no plan.
 */
const belongsTo = (plan: AdvancePlan, challenge: KnownChallenge): boolean =>
  Boolean(challenge?.id) && (!plan.versusChallengeId || plan.versusChallengeId === challenge?.id);

/**
 * A won level is reported twice: as finished at once, and as complete when its score has settled. Whatever comes
 * late first checks that its plan is still the pending one, so it never acts on a later level or another match.
 */
export function createVersusLevelAdvanceCoordinator(deps: VersusLevelAdvanceDeps): VersusLevelAdvance {
  let settleTimer: TimerHandle | null = null;
  let retryTimer: TimerHandle | null = null;
  let raceAdvance: { timer: TimerHandle; plan: AdvancePlan } | null = null;

  const isPending = (): boolean => deps.isVersus() && Number.isInteger(deps.pending()?.versusLevel);
  // Compares by identity, so an equal copy of the plan doesn't count. Null fails too, because
  // isPending needs a whole versusLevel.
  const isWaiting = (plan: AdvancePlan | null): plan is VersusPlan => plan === deps.pending() && isPending();
  const isTallied = (): boolean => deps.waitingForSpace() && deps.bonusPhase() === 'done';

  const isStillPlayed = (plan: AdvancePlan, challenge: KnownChallenge): boolean =>
    challenge?.state !== 'finished' &&
    challenge?.match?.world?.round === plan.versusRound &&
    isAlive(challenge, deps.ownId());

  // With a plan for level 3, an opponent with finishedLevels 3 and completedLevels 2 counts as
  // finished, since the early finish report is preferred. Without living opponents the answer is
  // false, which the length check ensures because every() is true for an empty list.
  function opponentsFinished(challenge: KnownChallenge, plan = deps.pending()): boolean {
    const world = challenge?.match?.world;
    const level = plan?.versusLevel;
    const ownId = deps.ownId();
    if (level === undefined || !world || world.round !== plan?.versusRound) return false;
    const opponents = alivePlayers(challenge).filter(({ id }) => id !== ownId);
    return (
      isAlive(challenge, ownId) &&
      opponents.length > 0 &&
      opponents.every((player) => (player.finishedLevels ?? player.completedLevels ?? 0) >= level)
    );
  }

  /** Without waiting for a snapshot: none may come while everybody waits for this player. */
  function retryLater(plan: AdvancePlan): void {
    // One retry timer serves both reports, so two failures close together lead to a single new
    // attempt.
    if (retryTimer !== null || !isStillPlayed(plan, deps.challenge())) return;
    retryTimer = deps.startTimeout(() => {
      retryTimer = null;
      if (plan !== deps.pending()) return;
      // This repeats the score report, and the sync after it repeats the finish report. Each
      // refuses by its own flags if it is under way or already taken.
      reportAfterBonuses();
      sync(deps.challenge());
    }, REPORT_RETRY_MS);
  }

  async function send(plan: AdvancePlan, report: Promise<boolean>, onAnswer: (taken: boolean) => void) {
    // A rejected request counts as a report that wasn't taken, so it is retried like a refusal.
    const taken = await report.catch(() => false);
    if (plan !== deps.pending()) return;
    // The answer must clear the reporting flag, or the retry would be turned away as a report
    // still under way.
    onAnswer(taken);
    if (!taken) retryLater(plan);
  }

  // True means that a report was sent now, not that it was accepted. The reporting flag blocks a
  // second one in flight, the reported flag one after success.
  function reportFinished(plan = deps.pending()): boolean {
    if (!isWaiting(plan) || plan.versusFinishReporting || plan.versusFinishReported) return false;
    if (!belongsTo(plan, deps.challenge())) return false;
    plan.versusFinishReporting = true;
    void send(plan, deps.reportFinish(plan.versusLevel), (taken) => {
      plan.versusFinishReporting = false;
      plan.versusFinishReported = taken;
    });
    return true;
  }

  function reportAfterBonuses(): boolean {
    const plan = deps.pending();
    if (!isWaiting(plan) || plan.versusReporting || plan.versusReported) return false;
    if (!plan.versusWaitXPTransferDone || deps.bonusPhase() !== 'done') return false;
    if (!belongsTo(plan, deps.challenge())) return false;
    plan.versusReporting = true;
    // The score is read anew for each attempt, so a retry sends the value of that moment.
    plan.versusFinalScore = roundedOf(deps.score());
    void send(plan, deps.reportLevel(plan.versusLevel, plan.versusFinalScore), (taken) => {
      plan.versusReporting = false;
      plan.versusReported = taken;
      const challenge = deps.challenge();
      // A race depends only on this player's own completed level, so it can go on from here
      // without another snapshot.
      if (taken && isRace(challenge) && isStillPlayed(plan, challenge)) sync(challenge);
    });
    return true;
  }

  function reportWhenScoreSettles(plan: AdvancePlan): void {
    settleTimer = null;
    if (!isWaiting(plan) || deps.bonusPhase() !== 'done') return;
    // Looks again every 16 ms while the counter runs on a visible game. An unseen game reports at
    // once instead of waiting for the animation.
    if (deps.scoreCounterActive() && deps.isSeen()) {
      settleTimer = deps.startTimeout(() => reportWhenScoreSettles(plan), SCORE_CHECK_MS);
    } else {
      reportAfterBonuses();
    }
  }

  function finishWaitXPTransfer(plan: AdvancePlan): void {
    if (plan !== deps.pending() || plan.versusWaitXPTransferDone) return;
    // Set before the bonus is resolved, so a second call for the same plan can't resolve it twice.
    plan.versusWaitXPTransferDone = true;
    const goOn = () => {
      if (plan === deps.pending()) reportWhenScoreSettles(plan);
    };
    // A false answer means going on right here. Otherwise goOn runs as a callback, perhaps after
    // the plan has changed, hence its own check.
    if (!deps.resolveBonusXP(goOn)) goOn();
  }

  function cancelRaceAdvance(): void {
    if (raceAdvance) deps.cancelTimeout(raceAdvance.timer);
    raceAdvance = null;
  }

  // Stops the timers only. A report already sent keeps running, and its answer is dropped once its
  // plan is no longer pending.
  function cancelScoreReport(): void {
    if (settleTimer !== null) deps.cancelTimeout(settleTimer);
    if (retryTimer !== null) deps.cancelTimeout(retryTimer);
    settleTimer = retryTimer = null;
    cancelRaceAdvance();
  }

  // For nextLevel 5 the map opens on level 4 and moves to 5. If the map starts without a finite
  // level number, 5 is used.
  function hopOnMap(nextLevel: number): void {
    deps.openCampaignMap({
      selectedWorldId: deps.worldForLevel(nextLevel - 1)?.world?.id,
      selectedGlobalLevel: nextLevel - 1,
      transitionToGlobalLevel: nextLevel,
      centerOnOpen: true,
      autoContinue: true,
      onStart: (level, options) => deps.continueCampaign(isFiniteNumber(level) ? level : nextLevel, options),
    });
  }

  function completeLevel(plan: AdvancePlan): boolean {
    // Answers false for an old plan, a second call, or experience that isn't transferred yet, so a
    // level is left once at most.
    if (plan !== deps.pending() || plan.versusAdvanceStarted || !plan.versusWaitXPTransferDone) return false;
    plan.versusAdvanceStarted = true;
    deps.cancelCountdown();
    cancelScoreReport();
    deps.tickCards();

    const overMap = !plan.versusWorldEnd && deps.isSeen() && isRace(deps.challenge());
    if (overMap) deps.markMapTransition();
    // From here on, every callback that still holds this plan fails its comparison with the
    // pending one.
    deps.setPending(null);
    deps.setWaitingForSpace(false);
    deps.hideBanner();

    // At the end of a world the plan is closed, but no level is started from here.
    if (plan.versusWorldEnd || plan.nextLevel === undefined) return true;
    if (overMap) hopOnMap(plan.nextLevel);
    else deps.continueCampaign(plan.nextLevel);
    return true;
  }

  function advanceRaceSoon(plan: AdvancePlan, challengeId: string | undefined): void {
    // Further syncs for the same plan keep the running timer; restarting it each time could put
    // off the advance again and again.
    if (raceAdvance?.plan === plan) return;
    cancelRaceAdvance();
    const timer = deps.startTimeout(() => {
      raceAdvance = null;
      const challenge = deps.challenge();
      // The match may have ended or changed during the delay, so challenge, round and survival are
      // checked again.
      if (challenge?.id === challengeId && isStillPlayed(plan, challenge)) completeLevel(plan);
    }, RACE_ADVANCE_MS);
    raceAdvance = { timer, plan };
  }

  /** Everybody goes at their own pace, so waiting earns nothing. */
  function syncRace(plan: VersusPlan, challenge: MatchChallenge): boolean {
    if (isTallied() && !plan.versusWaitXPTransferDone) {
      deps.settleWaitXP();
      // Sets the transfer flag before it returns, so the next check can pass in this same sync.
      finishWaitXPTransfer(plan);
    }
    if (!isTallied() || !plan.versusWaitXPTransferDone) return false;
    const own = alivePlayers(challenge).find(({ id }) => id === deps.ownId());
    // For level 3, a completedLevels of 2 or none at all means the score report hasn't been
    // counted yet.
    if ((own?.completedLevels ?? 0) < plan.versusLevel) return false;
    if (plan.versusWorldEnd) return completeLevel(plan);
    advanceRaceSoon(plan, challenge.id);
    return true;
  }

  function collectWaitXP(plan: AdvancePlan): void {
    // Settled on each sync once the opponents are done, even before the tally is ready; the
    // transfer itself starts only once.
    const earned = deps.settleWaitXP();
    if (!isTallied() || plan.versusWaitXPTransferStarted) return;
    plan.versusWaitXPTransferStarted = true;
    if (!deps.transferWaitXP(earned, () => finishWaitXPTransfer(plan))) finishWaitXPTransfer(plan);
  }

  /** The next level starts for all at the moment that the server names. */
  function syncTogether(plan: VersusPlan, challenge: MatchChallenge): boolean {
    const players = alivePlayers(challenge);
    if (players.length < 2) return false;
    if (opponentsFinished(challenge, plan)) collectWaitXP(plan);
    if (!isTallied() || !plan.versusWaitXPTransferDone) return false;
    // This includes the player's own entry, so the next level also waits for the own score report
    // to be counted.
    if (players.some(({ completedLevels = 0 }) => completedLevels < plan.versusLevel)) return false;
    if (plan.versusWorldEnd) return completeLevel(plan);
    const { readyLevel = 0, nextLevelAt } = challenge.match?.world ?? {};
    if (readyLevel < plan.versusLevel || !isFiniteNumber(nextLevelAt)) return false;
    return deps.startCountdown(plan, nextLevelAt);
  }

  function sync(challenge: KnownChallenge): boolean {
    const plan = deps.pending();
    const world = challenge?.match?.world;
    if (!isWaiting(plan) || !world || !belongsTo(plan, challenge)) return false;
    reportFinished(plan);
    // With a plan from round 2, a world in round 3 closes a plan that ended its world. An earlier
    // round, or a plan within a world, changes nothing.
    if (world.round !== plan.versusRound) {
      const movedOn = (world.round ?? 0) > (plan.versusRound ?? 0);
      return movedOn && Boolean(plan.versusWorldEnd) && completeLevel(plan);
    }
    if (!isStillPlayed(plan, challenge)) return false;
    return isRace(challenge) ? syncRace(plan, challenge) : syncTogether(plan, challenge);
  }

  return {
    isPending,
    opponentsFinished,
    reportFinished,
    reportAfterBonuses,
    cancelScoreReport,
    finishWaitXPTransfer,
    completeLevel,
    sync,
  };
}
