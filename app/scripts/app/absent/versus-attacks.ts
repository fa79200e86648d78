/*
 * Gives the game the versus attack calls it makes, with no state behind them. Resets and clears do
 * nothing, and each attempt to start an attack answers false. The two nested members are objects
 * with a working empty method, so callers can reach through them without a null check.
 */
import type { GamePorts } from '../ports/game-ports';

/** Stands in for the attacks of rivals until they are built: none is queued, under way or pending. */
export const ABSENT_VERSUS_ATTACKS: Pick<
  GamePorts,
  | '_clearVersusWallAttackState'
  | '_resetVersusFallSpeedAttackForLevel'
  | '_resetVersusHideNextForLevel'
  | '_resetVersusMessAttackForLevel'
  | '_resetVersusReverseControlsForLevel'
  | '_resetVersusShrinkZoneAttackForLevel'
  | '_resetVersusTimeSpeedAttackForLevel'
  | '_startNextVersusMessAttack'
  | '_startNextVersusShrinkZoneAttack'
  | '_startNextVersusWallAttack'
  | '_versusAttackPresentationView'
  | '_versusPendingAttacks'
  | '_versusWallAttackCanStart'
> = {
  _clearVersusWallAttackState() {},
  _resetVersusFallSpeedAttackForLevel() {},
  _resetVersusHideNextForLevel() {},
  _resetVersusMessAttackForLevel() {},
  _resetVersusReverseControlsForLevel() {},
  _resetVersusShrinkZoneAttackForLevel() {},
  _resetVersusTimeSpeedAttackForLevel() {},
  _startNextVersusMessAttack: () => false,
  _startNextVersusShrinkZoneAttack: () => false,
  _startNextVersusWallAttack: () => false,
  _versusAttackPresentationView: { layoutNotices() {} },
  _versusPendingAttacks: { clearBoardExchange() {} },
  // Agrees with the wall start above: a caller that asks first and one that simply tries both get
  // false.
  _versusWallAttackCanStart: () => false,
};
