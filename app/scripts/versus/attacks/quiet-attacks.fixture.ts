import type { GamePorts } from '../../app/ports/game-ports';

const nothing = (): void => {};
/**
 * Refuses each start and answers each question with false.
 */
const no = (): boolean => false;

/** Nothing attacks the player's board: for tests of everything else. */
export const QUIET_ATTACKS: Pick<
  GamePorts,
  | '_clearVersusParasiteState'
  | '_clearVersusWallAttackState'
  | '_destroyVersusParasitesForHostObject'
  | '_releaseAllVersusParasites'
  | '_resetVersusFallSpeedAttackForLevel'
  | '_resetVersusHideNextForLevel'
  | '_resetVersusMessAttackForLevel'
  | '_resetVersusReverseControlsForLevel'
  | '_resetVersusShrinkZoneAttackForLevel'
  | '_resetVersusTimeSpeedAttackForLevel'
  | '_startNextVersusMessAttack'
  | '_startNextVersusShrinkZoneAttack'
  | '_startNextVersusWallAttack'
  | '_versusHallucinations'
  | '_versusWallAttackCanStart'
> = {
  _clearVersusParasiteState: nothing,
  _clearVersusWallAttackState: nothing,
  // Zero, as a count of parasites destroyed.
  _destroyVersusParasitesForHostObject: () => 0,
  _releaseAllVersusParasites: no,
  _resetVersusFallSpeedAttackForLevel: nothing,
  _resetVersusHideNextForLevel: nothing,
  _resetVersusMessAttackForLevel: nothing,
  _resetVersusReverseControlsForLevel: nothing,
  _resetVersusShrinkZoneAttackForLevel: nothing,
  _resetVersusTimeSpeedAttackForLevel: nothing,
  _startNextVersusMessAttack: no,
  _startNextVersusShrinkZoneAttack: no,
  _startNextVersusWallAttack: no,
  _versusHallucinations: {
    active: false,
    secondsRemaining: 0,
    start: no,
    clear: nothing,
    tick: nothing,
    restore: nothing,
  },
  _versusWallAttackCanStart: no,
};
