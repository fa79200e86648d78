/*
 * Resolves a diamond, a ring of four like blocks around a centre, before the ordinary links of the
 * wave have their turn. Chain and owners are read from the intact cells first, then the points are
 * booked and shown, missions are credited, and at last ring and centre leave the grid. With a
 * chain the points go to its bonus or penalty fields; without one they go straight into the
 * share's score.
 */
import { SKULL_TYPE } from '../../../rules/block-table';
import type { BoardCell, CascadeState, GridPosition, SecretMatch } from '../types';
import { chainOf, coopOwners, rememberRemoval, shareOf, type WaveInProgress } from './match-wave-progress';
import type { MatchWaveServices } from './match-wave-services';

/** Resolves a diamond of four like blocks: counts it, rewards it and takes it off the board. */
export function createSecretMatchResolver(
  services: MatchWaveServices,
): (wave: WaveInProgress, match: SecretMatch) => void {
  /** A diamond of skulls costs points in the boss mode. */
  const isPenalty = ({ state }: WaveInProgress, match: SecretMatch): boolean =>
    state.infernoMode && match.ringType === SKULL_TYPE;

  function score(
    wave: WaveInProgress,
    chain: CascadeState | null,
    match: SecretMatch,
    shownPoints: number,
  ): void {
    const share = shareOf(wave, chain);
    const penalty = isPenalty(wave, match);
    if (!chain) {
      // With no chain to carry a penalty, it is subtracted from the score at once.
      share.score += penalty ? -match.points : match.points;
      return;
    }
    chain.comboCount = Math.max(0, chain.comboCount || 0) + 1;
    if (wave.state.infernoMode && !penalty) {
      chain.infernoMissionComboCount = (chain.infernoMissionComboCount ?? 0) + 1;
    }
    if (penalty) {
      chain.infernoSecretSkullPenalty += match.points;
      chain.infernoSkullOrigin = services.cellPos(match.center.row, match.center.col);
    } else {
      chain.secretMatchBonus += match.points;
      // Kept apart from the share's score, so the wave does not return it. In the tests a diamond
      // of 1000 beside a pair worth 50 returns 50 with a cascade and 1050 without.
      share.secretPoints += match.points;
      chain.scoreFlightPoints += shownPoints;
    }
    if (!chain.versusInvasionPieceId) services._registerVersusDuelCombo(chain.comboCount);
  }

  function show(match: SecretMatch, shownPoints: number, penalty: boolean): void {
    services._showSecretMatchTrace(match);
    // A penalty is shown as a negative number and has no callback, as there is no gained score to
    // reveal.
    if (penalty) services._showSecretMatchNotice(match, -shownPoints);
    else {
      services._showSecretMatchNotice(match, shownPoints, () =>
        services._revealScoreAtFlightArrival(shownPoints),
      );
    }
    services.playSecretFoundSound();
  }

  function creditMissions(
    wave: WaveInProgress,
    chain: CascadeState | null,
    match: SecretMatch,
    owners: number[],
  ): void {
    // Missions see the ring only: its length and type, never the centre block.
    const progressed = services.registerMissionMatch(match.ring.length, match.ringType, {
      secretMatch: true,
      playerIndex: wave.state.coopMode ? chain?._coopTriggerOwnerIndex : undefined,
      coopOwnerIndexes: owners,
      scorePoints: isPenalty(wave, match) ? 0 : match.points,
      cascadeState: chain,
    });
    if (progressed) wave.missionsChanged = true;
  }

  function takeOff(
    wave: WaveInProgress,
    chain: CascadeState | null,
    { row, col }: GridPosition,
    vanish: (cell: BoardCell) => void,
  ): void {
    const cell = wave.state.grid[row][col];
    // An earlier diamond of the wave may have emptied a slot they share.
    if (!cell) return;
    rememberRemoval(wave, chain, row, col, cell);
    // Owners are added cell by cell, so the owner of the centre joins the chain too, although the
    // missions hear only of the ring's owners.
    for (const owner of coopOwners([cell])) chain?.coopOwnerIndexes.add(owner);
    services._clearLavaHeatBeforeCellRemoval(cell);
    vanish(cell);
    // Emptied without asking for a hidden reward, unlike the cells of an ordinary link.
    wave.state.grid[row][col] = null;
  }

  return (wave, match) => {
    const { grid, demoMode } = wave.state;
    // An empty centre means the match no longer stands, so it is skipped whole, with no count and
    // no points.
    if (!grid[match.center.row][match.center.col]) return;
    const cellsAt = (positions: readonly GridPosition[]) =>
      positions.flatMap(({ row, col }) => grid[row][col] ?? []);
    const owners = coopOwners(cellsAt(match.ring));
    // Must come before any removal, since the chain can depend on the cells still lying there.
    const chain = chainOf(wave, cellsAt(match.cells));
    const shownPoints = services.scoreGainAmount(match.points);

    services.recordLink(match.ring.length, true);
    if (!demoMode) services._steamAchievement('SECRET_MATCH');
    score(wave, chain, match, shownPoints);
    show(match, shownPoints, isPenalty(wave, match));
    creditMissions(wave, chain, match, owners);
    for (const position of match.ring) takeOff(wave, chain, position, ({ obj }) => services.killBlock(obj));
    // The centre is removed directly instead of through killBlock, and whatever is attached to its
    // object is destroyed before the object goes.
    takeOff(wave, chain, match.center, ({ obj }) => {
      services._destroyVersusParasitesForHostObject(obj);
      services.removeSceneObject(obj);
    });
  };
}
