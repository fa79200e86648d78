/*
 * Connects the awards that fly to the HUD with the score, the camera, the sounds and the
 * experience bar. The session gets small functions that look things up on `api` at each call, so
 * the order in which the runtimes are created matters less. Its methods are returned under the
 * game's own names.
 */
import type { RewardPorts } from '../reward-ports';
import { createHudAwardsSession } from './hud-awards';

/** The flights to the HUD, under the names by which the game asks for them. */
export function createHudAwardsRuntime(api: RewardPorts) {
  const awards = createHudAwardsSession({
    document: api.document,
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    now: () => api.performance.now(),
    // Asked for anew each time, so a replaced camera is picked up.
    getCamera: () => api._gameplayCamera.camera,
    clientToRenderedBodyPoint: (x, y) => api.clientToRenderedBodyPoint(x, y),
    score: () => api._runProgress.score,
    // The score lives in the run's progress, and the counter reads and writes it there.
    setScore(value) {
      api._runProgress.score = value;
    },
    locale: () => api.localeForLang(),
    playCountUpTick: (progress) => api.playScoreCountUpTick(progress),
    playCountDownTick: (progress) => api.playScoreCountDownTick(progress),
    showScoreLoss: (...loss) => api.showScoreLoss(...loss),
    playHookStealSound: () => api.playHookStealSound(),
    updateRankDisplay: () => api._updateRankDisplay(),
    boostXP: (points) => api._xpBoostedAmount(points),
    // `options` must be passed on: its `alreadyBoosted` mark tells the bar that `boostXP` has been
    // applied.
    addXP: (points, options) => api._addToXP(points, options),
    // Lets a completed level that was held back for experience in flight go on.
    continueAfterXP: () => api._continueLevelCompletionAfterXPReward(),
    restartPulse: (element, className) => api._restartElementPulse(element, className),
  });
  return {
    _hudAwards: awards,
    clearScoreCounter: awards.clearScoreCounter,
    resetScoreDisplay: awards.reset,
    triggerScoreCounter: awards.triggerScoreCounter,
    _flushScoreArrivalPoints: awards.flushScoreArrivalPoints,
    _revealScoreAtFlightArrival: awards.revealScoreAtFlightArrival,
    _pulseHudValueArrival: awards.pulseHudValue,
    _scoreFlightEventFontSize: awards.scoreEventFontSize,
    _showHudValueFlight: awards.showFlight,
    showScoreGain: awards.showScoreGain,
    showGoldBagScoreGain: awards.showGoldBagScoreGain,
    showHourglassTimeGain: awards.showHourglassTimeGain,
    showXPGain: awards.showXPGain,
  } satisfies Partial<RewardPorts>;
}
