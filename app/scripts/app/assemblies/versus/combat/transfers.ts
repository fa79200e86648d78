/*
 * Connects the counting and the showing of experience and mission progress that pass between
 * players. The mission controller changes the numbers and leaves the movement to the mission view,
 * which takes its generation from the experience view. Parasites use the same controller and view,
 * but split a loss in two: the points go first, and the rest is finalized when the animation
 * lands.
 */
import {
  VERSUS_MISSION_STEAL_FX_MS,
  VERSUS_PARASITE_TRANSFER_MS,
} from '../../../../rules/versus/attack-tuning';
import { matchStream } from '../../../../runtime/lobby-window';
import {
  createVersusXPTransferView,
  VERSUS_XP_STEAL_DURATION_MS,
  type XpTransferView,
} from '../../../../versus/attacks/xp-transfer-view';
import {
  createVersusMissionTransferView,
  type VersusMissionTransferView,
} from '../../../../versus/exchanges/mission-transfer-view';
import {
  createDuelMissionTransferController,
  type DuelMissionTransferController,
} from '../../../../versus/match/duel-mission-transfer';
import type { ParasiteMatchParts } from '../../../../versus/parasites/parasite-composition';
import { effectPage } from './combat-page';
import type { CombatPorts } from './combat-ports';

/** Experience and mission progress on their way from one player to another. */
export interface Transfers {
  xpView: XpTransferView;
  missionView: VersusMissionTransferView;
  missions: DuelMissionTransferController;
  /** How a rival's parasites drain the score mission. */
  parasiteDrain: ParasiteMatchParts;
}

export function wireTransfers(api: CombatPorts): Transfers {
  const xpView = createVersusXPTransferView({
    ...effectPage(api),
    translate: (key) => api.t(key),
    getXPMax: () => api._xpState.threshold,
    updateXPUI: () => api._updateXPUI(),
    durationMs: VERSUS_XP_STEAL_DURATION_MS,
  });

  // Has to come after `xpView`, whose `generation` function it borrows. Both views thus go by one
  // count, and there is no second one to keep in step.
  const missionView = createVersusMissionTransferView({
    ...effectPage(api),
    locale: () => api.localeForLang(),
    playSound: (direction) => api.playVersusXPStealSound(direction),
    getCamera: () => api._gameplayCamera.camera,
    getVisualGeneration: xpView.generation,
    missionDurationMs: VERSUS_MISSION_STEAL_FX_MS,
    parasiteDurationMs: VERSUS_PARASITE_TRANSFER_MS,
  });

  const missions = createDuelMissionTransferController({
    // Progress moves only in a versus run whose missions are set to `duel`; both are checked at
    // each call, as the mode can change after building.
    active: () => api._runMode.versus && api._versusRules.missionsMode === 'duel',
    missions: () => api._missionState.currentMissions,
    syncScore: () => api._syncVersusDuelScoreMission(),
    scoreBaseline: () => api._versusRules.duelScoreStart,
    setScoreBaseline(score) {
      api._versusRules.duelScoreStart = score;
    },
    updateUI: () => api.updateMissionUI(),
    animate: missionView.animateDuel,
    animateParasite: missionView.animateParasite,
    missionsComplete: () => api.missionsComplete(),
    // The timer is frozen before the level advances, so whatever the advance sets off already
    // finds it stopped.
    finishLevel() {
      api._levelCompletionState.timerFrozen = true;
      api.advanceLevelFromMissions();
    },
  });

  const parasiteDrain: ParasiteMatchParts = {
    // Takes the points without animation and with the display deferred, since the drain is
    // animated separately. For 50 points it calls `change('score', 50, 'lost', …)`, and
    // `finalize('lost')` follows once the animation has landed.
    stealMissionProgress: (points) =>
      missions.change('score', points, 'lost', { animate: false, deferUI: true }),
    // `direction` and `onImpact` stand after the spread, so they win over fields of the same name
    // in `drain`.
    animateMissionDrain: (drain) =>
      missionView.animateParasite({ ...drain, direction: 'lost', onImpact: () => missions.finalize('lost') }),
    // Comparing with true turns the undefined of a missing stream into false, so the parasites get
    // a plain yes or no about the sending.
    sendResult: (attackerId, result) =>
      matchStream(api.window)?.sendAttackResultTo(attackerId, { id: api.crypto.randomUUID(), ...result }) ===
      true,
  };

  return { xpView, missionView, missions, parasiteDrain };
}
