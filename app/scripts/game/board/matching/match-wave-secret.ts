import { SKULL_TYPE } from '../../../rules/block-table';
import type { BoardCell, GridPosition, SecretMatch } from '../types';
import { coopOwners, rememberRemoval, type WaveInProgress } from './match-wave-progress';
import type { MatchWaveServices } from './match-wave-services';

/** Resolves a diamond of four like blocks: counts it, rewards it and takes it off the board. */
export function createSecretMatchResolver(
  services: MatchWaveServices,
): (wave: WaveInProgress, match: SecretMatch) => void {
  /** A diamond of skulls costs points in the boss mode. */
  const isPenalty = ({ state }: WaveInProgress, match: SecretMatch): boolean =>
    state.infernoMode && match.ringType === SKULL_TYPE;

  function score(wave: WaveInProgress, match: SecretMatch, shownPoints: number): void {
    const { cascade } = wave;
    const penalty = isPenalty(wave, match);
    if (!cascade) {
      wave.score += penalty ? -match.points : match.points;
      return;
    }
    cascade.comboCount = Math.max(0, cascade.comboCount || 0) + 1;
    if (wave.state.infernoMode && !penalty) {
      cascade.infernoMissionComboCount = (cascade.infernoMissionComboCount ?? 0) + 1;
    }
    if (penalty) {
      cascade.infernoSecretSkullPenalty += match.points;
      cascade.infernoSkullOrigin = services.cellPos(match.center.row, match.center.col);
    } else {
      cascade.secretMatchBonus += match.points;
      wave.secretPoints += match.points;
      cascade.scoreFlightPoints += shownPoints;
    }
    services._registerVersusDuelCombo(cascade.comboCount);
  }

  function show(match: SecretMatch, shownPoints: number, penalty: boolean): void {
    services._showSecretMatchTrace(match);
    if (penalty) services._showSecretMatchNotice(match, -shownPoints);
    else {
      services._showSecretMatchNotice(match, shownPoints, () =>
        services._revealScoreAtFlightArrival(shownPoints),
      );
    }
    services.playSecretFoundSound();
  }

  function creditMissions(wave: WaveInProgress, match: SecretMatch, owners: number[]): void {
    const progressed = services.registerMissionMatch(match.ring.length, match.ringType, {
      secretMatch: true,
      playerIndex: wave.state.coopMode ? wave.cascade?._coopTriggerOwnerIndex : undefined,
      coopOwnerIndexes: owners,
      scorePoints: isPenalty(wave, match) ? 0 : match.points,
      cascadeState: wave.cascade,
    });
    if (progressed) wave.missionsChanged = true;
  }

  function takeOff(
    wave: WaveInProgress,
    { row, col }: GridPosition,
    vanish: (cell: BoardCell) => void,
  ): void {
    const cell = wave.state.grid[row][col];
    if (!cell) return;
    rememberRemoval(wave, row, col, cell);
    for (const owner of coopOwners([cell])) wave.cascade?.coopOwnerIndexes.add(owner);
    services._clearLavaHeatBeforeCellRemoval(cell);
    vanish(cell);
    wave.state.grid[row][col] = null;
  }

  return (wave, match) => {
    const { grid, demoMode } = wave.state;
    if (!grid[match.center.row][match.center.col]) return;
    const owners = coopOwners(match.ring.flatMap(({ row, col }) => grid[row][col] ?? []));
    const shownPoints = services.scoreGainAmount(match.points);

    services.recordLink(match.ring.length, true);
    if (!demoMode) services._steamAchievement('SECRET_MATCH');
    score(wave, match, shownPoints);
    show(match, shownPoints, isPenalty(wave, match));
    creditMissions(wave, match, owners);
    for (const position of match.ring) takeOff(wave, position, ({ obj }) => services.killBlock(obj));
    takeOff(wave, match.center, ({ obj }) => {
      services._destroyVersusParasitesForHostObject(obj);
      services.removeSceneObject(obj);
    });
  };
}
