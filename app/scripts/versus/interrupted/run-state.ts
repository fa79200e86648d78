/** What a run owns beyond its board and its plain fields. What runs against a clock is kept as the time left. */
import type { InterruptedGameRuntime } from './records';

/**
 * Flattens the clocks and pending values of several owners into one object. Some keys differ from
 * the owners' own, such as lastWarningSecond kept as timeWarningLastSecond, and restoreTiming maps
 * each one back by hand.
 */
export function captureTiming(game: InterruptedGameRuntime) {
  const { lastWarningSecond, hurryActive } = game._gameTimerSession.state();
  return {
    highscoreRunDurationSeconds: game._rankingDuration.elapsedSeconds,
    timeWarningLastSecond: lastWarningSecond,
    timeWarningHurryActive: hurryActive,
    pendingLevelIntroTimeBonusSeconds: game._levelIntroTimeBonus.pendingSeconds,
    boardGravitySettleRemaining: game._boardGravitySession.remaining(),
    jackpotReelAudio: game._jackpotSounds.snapshotReels(),
    potionCompletionToken: game._potionLevelCompletion.snapshotToken(),
  };
}
/**
 * Derived from the return value, so a field added to captureTiming reaches the state that
 * restoreTiming takes without a second declaration.
 */
export type TimingFields = ReturnType<typeof captureTiming>;

/**
 * potionUseFxPending isn't captured here: it comes in with the rest of the state and decides what
 * becomes of the potion token.
 */
export function restoreTiming(
  game: InterruptedGameRuntime,
  state: TimingFields & { potionUseFxPending?: unknown },
): void {
  game._rankingDuration.restore(state.highscoreRunDurationSeconds);
  game._gameTimerSession.restore({
    lastWarningSecond: state.timeWarningLastSecond,
    hurryActive: state.timeWarningHurryActive,
  });
  game._levelIntroTimeBonus.restorePending(state.pendingLevelIntroTimeBonusSeconds);
  game._boardGravitySession.restoreRemaining(state.boardGravitySettleRemaining);
  game._jackpotSounds.restoreReels(state.jackpotReelAudio);
  // The saved token counts only while a potion effect was pending. Otherwise the completion is
  // reset, whatever token was captured.
  if (state.potionUseFxPending) game._potionLevelCompletion.restoreToken(state.potionCompletionToken);
  else game._potionLevelCompletion.reset();
}

export function captureTransientState(game: InterruptedGameRuntime) {
  // Read once, so that the remaining time and the resonance steps belong to the same moment.
  const earthquake = game._bombEarthquakeQueue.snapshot();
  // The spread snapshots lie flat beside the named keys, where a later entry would overwrite an
  // earlier one of the same name. restoreTransientState passes the whole object back to those
  // owners.
  return {
    lavaHeatPulse: game._lavaHeatVisuals.snapshotPulse(),
    ...game._horizontalMotionState.snapshot(),
    ...game._pushedBoardState.snapshot(),
    boardClearState: game._boardClearSession.state(),
    pendingBombEarthquakeRemaining: earthquake.remainingMs,
    pendingBombEarthquakeResonanceSteps: earthquake.resonanceSteps,
    ...game._cardState.snapshot(),
    ...game._legendaryResonance.snapshot(),
    ...game._xpState.snapshot(),
    helpers: game._gameplayHelperSession.snapshot(),
    isRunOver: game._levelCompletionState.dismissed,
    isCardChoicePaidByItem: game._xpState.returnPayment !== null,
    survivalProgress: game._survivalProgress.snapshot(),
    survivalHazards: game._survivalHazards.snapshot(),
    bombDroughtCount: game._bombDrought.count,
    campaignStats: game._campaignEndgameStats.snapshot(),
  };
}
export type TransientFields = ReturnType<typeof captureTransientState>;

/**
 * Has to run after captureTransientState: it clears returnPayment, from which
 * isCardChoicePaidByItem is derived, and a later capture would record false.
 */
export function detachTransientState(game: InterruptedGameRuntime): void {
  // Assigns a new array and leaves the old one as it is, so whoever still holds that list keeps
  // its missions.
  game._missionState.currentMissions = [];
  game._inventoryState.detach();
  game._pushedBoardState.reset();
  game._horizontalMotionState.reset();
  game._cardState.detach();
  // In a match, those of a rival outlast the level: nothing else would end a hazard's or the boss's.
  game._versusAttackState.release();
  game._jackpotRoundController.suspend();
  game._jackpotRuntimeState.clearRound();
  game._jackpotSounds.detachReels();
  game._skullDeathSequence.cancel();
  game._xpFlowSession.release();
  game._xpState.rewardTimer = null;
  game._xpState.returnPayment = null;
}

/**
 * Of a card choice paid by an item, only the fact was saved and not the payment, so the choice is
 * awarded anew.
 */
export function restoreTransientState(game: InterruptedGameRuntime, state: TransientFields): void {
  game._lavaHeatVisuals.restorePulse(state.lavaHeatPulse);
  game._horizontalMotionState.restore(state);
  game._pushedBoardState.restore(state);
  game._boardClearSession.restore(state.boardClearState);
  game._bombEarthquakeQueue.restore(
    state.pendingBombEarthquakeRemaining,
    state.pendingBombEarthquakeResonanceSteps,
  );
  game._cardState.restore(state);
  game._legendaryResonance.restore(state);
  game._gameplayHelperSession.restore(state.helpers);
  // The bar must be back before the card is awarded below, since the choice depends on it.
  game._xpState.restore(state);
  game._levelCompletionState.dismissed = state.isRunOver;
  // Only a full bar opens its choice again.
  if (state.isCardChoicePaidByItem) game._awardUpgradeCard({ silent: true });
  game._survivalProgress.restore(state.survivalProgress);
  game._survivalHazards.restore(state.survivalHazards);
  game._bombDrought.restore(state.bombDroughtCount);
  game._campaignEndgameStats.restore(state.campaignStats);
}
