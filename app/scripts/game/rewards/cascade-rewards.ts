/*
 * Connects the scoring of a cascade to the rest of the game. The controller does the calculation
 * and reports through callbacks, which pass score, experience, combos, invasion results and damage
 * on to the ports. Most of the callbacks look their port up when called, so they use what is in
 * place at that moment.
 */
import { createCascadeScoreController } from '../board/matching/cascade-score';
import { createScoreLossFlight } from '../effects/score-loss-flight';
import type { RewardPorts } from './reward-ports';

/** What a finished cascade pays: score, experience, and blows against the boss or a rival. */
export function createCascadeRewards(api: RewardPorts) {
  const { _runMode: runMode } = api;
  // One flight serves both the controller below and the returned port.
  const showScoreLoss = createScoreLossFlight({
    showFlight: (...flight) => api._showHudValueFlight(...flight),
    locale: () => api.localeForLang(),
    eventFontSize: (points) => api._scoreFlightEventFontSize(points),
  });

  const scores = createCascadeScoreController({
    isInferno: () => runMode.inferno,
    scoreGainAmount: (points) => api.scoreGainAmount(points),
    applyScoreGain: (points, options) => api.applyScoreGain(points, options),
    registerComboMission: (cascade) => api._registerCascadeComboMission(cascade),
    // Combos enter the endgame statistics only while these are being tracked.
    recordCombo() {
      if (api._trackCampaignEndgameStats()) api._campaignEndgameStats.addCombo();
    },
    deliverInvasionAwards: (...awards) => api._deliverVersusInvasionAwards(...awards),
    activeInvasionPiece: () => api._versusInvasionState.inbound?.activePiece,
    finishInvasionPiece: (outcome) => api._finishVersusIncomingInvasionPiece(outcome),
    sendDeathmatchDamage: (points) => void api._sendDeathmatchDamage(points),
    applyInfernoLinkScore: (amounts) => api._inferno.applyLinkScore(amounts),
    // Damage is credited first, then the pending mark is removed from the mission with the same
    // uid. If that mission is no longer among the current ones, only the credit happens.
    creditInfernoMissionDamage(uid, points) {
      api._inferno.creditMissionDamage(uid, points);
      const mission = api._missionState.currentMissions.find(({ _uid }) => _uid === uid);
      if (mission) delete mission._infernoPendingDamage;
    },
    showScoreGain: (...flight) => void api.showScoreGain(...flight),
    revealScoreAtFlightArrival: (points) => api._revealScoreAtFlightArrival(points),
    showScoreLoss: (...flight) => void showScoreLoss(...flight),
    showXPGain(...flight) {
      // Nobody chooses cards any more while the boss falls.
      if (runMode.inferno && api._inferno.phase === 'finale') return;
      api.showXPGain(...flight);
    },
    showFloatingText: (...notice) => api.showFloatingText(...notice),
    missionComboLabel: (combo) => api._missionComboLabel(combo),
    translate: (key) => api.t(key),
    playComboSequenceSound: (combo) => api.playComboSequenceSound(combo),
  });

  return {
    showScoreLoss,
    _newCascadeState: scores.newState,
    _cascadeWaveHadMatches: scores.waveHadMatches,
    _addCascadeWaveScore: scores.addWaveScore,
    // Missions are synchronised after finalizing, because the controller's callbacks can credit
    // mission damage on the way. The credited result is returned unchanged.
    _finalizeCascadeScore(cascade) {
      const credited = scores.finalize(cascade);
      if (runMode.inferno) api._inferno.syncMissions();
      return credited;
    },
  } satisfies Partial<RewardPorts>;
}
