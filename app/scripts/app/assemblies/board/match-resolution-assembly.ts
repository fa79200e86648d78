/*
 * Wires score accounting, match waves and board resolution into one set of operations. A match
 * wave asks the score for its amounts and calls the resolution for gravity and earthquakes, while
 * the resolution in turn gets the wave as one of its ports. That circle is closed with functions
 * that look up the resolution when called, so no wave may run before the assembly is complete.
 */
import { resolveBombBlastCells } from '../../../game/blocks/bomb/blast';
import { createMatchWaveProcessor } from '../../../game/board/matching/match-wave';
import type { MatchWaveServices } from '../../../game/board/matching/match-wave-services';
import { createScoreAccounting } from '../../../game/board/matching/score-accounting';
import { BLOCK_DEFS } from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { extendPorts } from '../../../runtime/extend-ports';
import type { MatchResolutionAssembly, MatchResolutionAssemblyPorts } from '../../ports/match-resolution';
import { createBoardResolutionAssembly } from './board-resolution-assembly';
import type { BoardResolutionAssembly, MatchOperations } from './board-resolution-assembly-parts';

/** Where the points of a treasure chest rise: a little above the board's middle. */
const CHEST_ROW = Math.floor(BOARD_ROWS * 0.42);

/** From a landing to the points: what matches is scored, and the board comes back to rest. */
export function createMatchResolutionAssembly(api: MatchResolutionAssemblyPorts): MatchResolutionAssembly {
  // These three objects are taken once. Their fields may change at any time, but putting a new
  // object on the ports would leave this code with the old one.
  const { _runMode: runMode, _runProgress: progress, _levelCompletionState: completion } = api;

  // The accounting keeps no score of its own here: it reads and writes the run's progress through
  // these functions, and asks for cards and modes at the time of each gain.
  const score = createScoreAccounting({
    score: () => progress.score,
    setScore(value) {
      progress.score = value;
    },
    scoreStackLimit: api.CARD_STACK_LIMITS.score_x2,
    scoreX2Count: () => api._cardState.scoreX2Count,
    isDemoMode: () => runMode.demo,
    isPracticeMode: () => runMode.practice,
    isDeathmatchMode: api._isDeathmatchMode,
    updateUI: api.updateUI,
    updateRankDisplay: api._updateRankDisplay,
    flushScoreArrivalPoints: api._flushScoreArrivalPoints,
    triggerScoreCounter: api.triggerScoreCounter,
    steamAchievement: api._steamAchievement,
    sendDeathmatchDamage: api._sendDeathmatchDamage,
    playBonusTick: api.playBonusTick,
    // Half the columns, rounded down: column 4 of 8, or 1 of 3. The width is read per call, since
    // it can differ between levels.
    treasureChestCenter: () => api.cellPos(CHEST_ROW, Math.floor(api._boardDimensions.cols / 2)),
    showScoreGain: (...gain) => api.showScoreGain(...gain),
    revealScoreAtFlightArrival: api._revealScoreAtFlightArrival,
  });

  const matchWave = createMatchWaveProcessor(
    extendPorts(api, {
      // Built anew at each call, because the grid and other values on the ports can be replaced
      // between waves; a copy held longer would describe an old board.
      readState: () => ({
        grid: api._gameBoard.grid,
        coopMode: runMode.coop,
        demoMode: runMode.demo,
        infernoMode: runMode.inferno,
        bombBlastObjs: api._bombBlastOverlay.objects,
        bombRadiusBonus: api._cardState.bombRadiusBonus,
        currentMissions: api._missionState.currentMissions,
      }),
      // Links count towards the campaign's endgame statistics only while those are being tracked.
      recordLink(size, secret) {
        if (api._trackCampaignEndgameStats()) api._campaignEndgameStats.addLink(size, secret);
      },
      // The final boss is fought by the rules of a deathmatch.
      _isDeathmatchMode: () => api._isDeathmatchMode() || runMode.inferno,
      isPotionAvailable: api._isPotionAvailable,
      killBlock: api._killBlockEffect,
      addToScene: (obj) => void api.scene.add(obj),
      blockAssetUrl: (type) => api.blockAssetUrl(BLOCK_DEFS[type]),
      resolveBombBlastCells,
      scoreGainAmount: score.gainAmount,
      // This and the two functions below name a constant that is declared further down. Passing
      // its methods directly would throw here, so each is reached through a function.
      applyGravity: (options) => resolution.applyGravity(options),
      triggerEarthquake: (options) => resolution.triggerEarthquake(options),
      earthquakeActive: () => Boolean(resolution._earthquakeSession.state),
      refreshSkullShieldRetention: () => api._skullShieldRetention.refresh(),
      incrementSkullTripleLinkCount: () => api._skullPotionProgress.link(),
      skullTriplePotionTarget: () => api._skullPotionProgress.target,
      advanceSkullTriplePotionTarget: () => api._skullPotionProgress.advance(),
      // The wave can only set this flag. Nothing in this assembly's own functions clears it.
      deferXPRewardUntilBoardSettled() {
        api._xpState.deferRewardUntilBoardSettled = true;
      },
      freezeTimer() {
        completion.timerFrozen = true;
      },
      levelCompleteWaitingForSpace: () => completion.waitingForSpace,
    } satisfies Partial<MatchWaveServices>),
  );

  const gravity = api._boardGravitySession;
  // Serves twice: as extra ports for the board resolution, and as part of the returned assembly.
  const operations: MatchOperations = {
    processMatchWave: matchWave.processMatchWave,
    scoreGainAmount: score.gainAmount,
    applyScoreGain: score.applyGain,
    _applyTreasureChestScore: score.applyTreasureChestScore,
    gridPiecesSettled: gravity.piecesSettled,
    boardGravitySettledReady: gravity.settledReady,
    _markBoardGravityMotion: gravity.markMotion,
  };
  // Has to come after the operations, since the resolution calls back into the match wave and the
  // gravity session through them.
  const resolution: BoardResolutionAssembly = createBoardResolutionAssembly(extendPorts(api, operations));
  // The resolution is spread last, so its member would win if both had one of the same name.
  return { ...operations, ...resolution };
}
