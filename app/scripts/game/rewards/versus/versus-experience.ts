/*
 * Connects two features of a match to the ports of the game: the countdown that skips a card
 * choice, and the theft of experience. Both work on the same `_xpState`: the countdown reads it to
 * see whether its dialog is still the open one, and the theft changes the values of the bar.
 */
import { MAX_VERSUS_XP_MAX } from '../experience/experience-rules';
import type { RewardPorts } from '../reward-ports';
import { createVersusXPSkipCountdown } from './versus-waiting-skip';
import { createVersusXpTheftRuntime } from './xp-theft';

/** What a match makes of experience: it can be stolen, and nobody waits for a choice for ever. */
export function createVersusExperience(api: RewardPorts) {
  const { _runMode: runMode, _xpState: xpState } = api;
  const countdown = createVersusXPSkipCountdown({
    document: api.document,
    startInterval: api.startInterval,
    cancelInterval: api.cancelInterval,
    now: () => api.performance.now(),
    // A function, as are its neighbours, because the countdown asks again at every tick; a value
    // copied here would never change.
    getCycle: () => xpState.dialogCycle,
    isVersus: () => runMode.versus,
    timeLeftMs: () => api._matchClock.leftMs(),
    isOpen: () => xpState.dialogOpen,
    isClosing: () => xpState.dialogClosing,
    isRerolling: () => xpState.rerollAnimating,
    closeDialog: () => api._closeExperienceDialog(),
    translate: (key) => api.t(key),
    pulse: (element, className) => api._restartElementPulse(element, className),
  });
  return {
    _versusXpTheft: createVersusXpTheftRuntime({
      runMode,
      xpState,
      maxXp: MAX_VERSUS_XP_MAX,
      // The port is looked up when it is called, whereas the session and the view below are read
      // once, on creation.
      updateXpUi: () => api._updateXPUI(),
      drainXpQueue: () => void api._drainXPQueue(),
      opponentUiSession: api._versusOpponentUiSession,
      transferView: api._versusXPTransferView,
      playSound: (direction) => api.playVersusXPStealSound(direction),
    }),
    _startVersusXPSkipCountdown: countdown.start,
    _cancelVersusXPSkipCountdown: countdown.cancel,
  } satisfies Partial<RewardPorts>;
}
