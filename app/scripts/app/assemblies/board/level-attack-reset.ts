/*
 * Gives the board reset one action for each kind of attack. Some run in every mode, while others
 * are skipped in versus and inferno. The mode is read when an action runs, so the same set stays
 * right when the mode changes between levels.
 */
import type { BoardResetDeps } from '../../../game/board/board-reset';
import type { GamePorts } from '../../ports/game-ports';

export type LevelAttackPorts = Pick<
  GamePorts,
  | '_clearVersusWallAttackState'
  | '_resetVersusFallSpeedAttackForLevel'
  | '_resetVersusHideNextForLevel'
  | '_resetVersusMessAttackForLevel'
  | '_resetVersusPieceSequenceForLevel'
  | '_resetVersusReverseControlsForLevel'
  | '_resetVersusShrinkZoneAttackForLevel'
  | '_resetVersusTimeSpeedAttackForLevel'
  | '_runMode'
  | '_versusHallucinations'
  | '_versusPendingAttacks'
  | '_versusPieceRain'
>;

/** Ends what was done to the player's board. Some attacks outlive the level while the opponent stays. */
export function createLevelAttackReset(api: LevelAttackPorts): BoardResetDeps['attacks'] {
  // With `versus` or `inferno` set, the returned function does nothing; with both off, it runs the
  // reset.
  const unlessOpponentStays = (reset: () => void) => () => {
    if (!api._runMode.versus && !api._runMode.inferno) reset();
  };

  return {
    pieceSequence: api._resetVersusPieceSequenceForLevel,
    // The wall itself is cleared in every mode, but in versus its queue is kept.
    wall: () => api._clearVersusWallAttackState({ clearQueue: !api._runMode.versus }),
    fallSpeed: unlessOpponentStays(api._resetVersusFallSpeedAttackForLevel),
    reverseControls: unlessOpponentStays(api._resetVersusReverseControlsForLevel),
    timeSpeed: unlessOpponentStays(api._resetVersusTimeSpeedAttackForLevel),
    shrinkZone: api._resetVersusShrinkZoneAttackForLevel,
    mess: api._resetVersusMessAttackForLevel,
    hideNext: unlessOpponentStays(api._resetVersusHideNextForLevel),
    // Looked up at the call, since the hallucinations are built after the board session.
    hallucinations: () => api._versusHallucinations.clear(),
    pieceRain: () => api._versusPieceRain.stop(),
    lateBoards: () => api._versusPendingAttacks.clearLapsedBoardExchanges(),
  };
}
