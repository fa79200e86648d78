import type {
  VersusLevelCountdown,
  VersusLevelCountdownDeps,
  VersusWaitXPDeps,
  VersusWaitXPSession,
  VersusWaitXPView,
  VersusWaitXPViewDeps,
} from '../../game/rewards/versus-waiting-types';

/** Stands in for the wait between the levels of a match until it is built: nobody waits, and nothing is earned. */
export const createVersusLevelCountdownSession = (_: VersusLevelCountdownDeps): VersusLevelCountdown => ({
  start: () => false,
  cancel() {},
  active: false,
  pendingLevel: null,
});

export const createVersusWaitXPView = (_: VersusWaitXPViewDeps): VersusWaitXPView => ({
  render() {},
  pulseHUD() {},
  animateWrap() {},
  clearPulses() {},
});

export const createVersusWaitXPSession = (_: VersusWaitXPDeps): VersusWaitXPSession => ({
  forElapsed: () => 0,
  start: () => false,
  update: () => 0,
  settle: () => 0,
  startTransfer: () => false,
  cancelTransfer() {},
  cancel() {},
  earned: 0,
  active: false,
});
