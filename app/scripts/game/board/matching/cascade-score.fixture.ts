import type { CascadeScoreDeps } from './cascade-score';

const nothing = (): void => {};

/** The rest of the game for cascades that count their points, and nobody sees or hears it. */
export const UNSEEN_SCORE: Omit<CascadeScoreDeps, 'applyScoreGain'> = {
  isInferno: () => false,
  scoreGainAmount: (points) => points,
  registerComboMission: nothing,
  recordCombo: nothing,
  deliverInvasionAwards: nothing,
  activeInvasionPiece: () => null,
  finishInvasionPiece: nothing,
  sendDeathmatchDamage: nothing,
  applyInfernoLinkScore: nothing,
  creditInfernoMissionDamage: nothing,
  showScoreGain: nothing,
  revealScoreAtFlightArrival: nothing,
  showScoreLoss: nothing,
  showXPGain: nothing,
  showFloatingText: nothing,
  missionComboLabel: String,
  translate: (key) => key,
  playComboSequenceSound: nothing,
};
