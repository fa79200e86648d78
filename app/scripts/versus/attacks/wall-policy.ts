/*
 * Chooses what stands in each cell of a wall, builds that cell, and catches up on board rules once
 * the wall is in place. A chaos cell first gets an id from `versusWallChaosTypeId`;
 * `createVersusWallCell` then turns an id into a cell whose object is already positioned and in
 * the scene. After the rise, `reconcileVersusWallSupportedEffects` looks for matches and sets up
 * statues and gears. No state is kept here: the grid, the random source and the scene all come in
 * through the arguments.
 */
import type { MatchWaveOptions } from '../../game/board/matching/match-wave';
import type {
  BlockType,
  BoardCell,
  CascadeState,
  Grid,
  GridPosition,
  GridSlot,
  SceneObject,
  ScenePoint,
} from '../../game/board/types';
import {
  BOMB_TYPE,
  blockIdToIndex,
  blockIndexToId,
  isFixedEditorBlockType,
  MISTERY_TYPE,
  SKULL_TYPE,
  UNKNOWN_BLOCK_TYPE,
} from '../../rules/block-table';
import type { RandomSource } from '../../rules/seeded-random';
import { VERSUS_WALL_BLOCK_ID_SET } from './wall-offer';
import type { WallRiseState } from './wall-rise';

/** A skull may stand only where nothing lies on it and the piece isn't falling onto it. */
export const versusWallColumnHasBlockAbove = (
  grid: Grid,
  row: number,
  col: number,
  touchedCols: readonly number[],
): boolean => touchedCols.includes(col) || grid.some((cells, above) => above < row && Boolean(cells[col]));

export interface ChaosCellOptions {
  random: RandomSource;
  /** The symbols of the level. */
  standardTypes(): readonly BlockType[];
  touchedCols: readonly number[];
  skullChance?: number;
  bombChance?: number;
}

/**
 * NaN becomes 0, and the cap below 1 keeps a scaled index inside its list: with 5 types,
 * 0.999999999 * 5 floors to 4.
 */
const fraction = (random: RandomSource): number => Math.min(0.999999999, Math.max(0, random() || 0));

/** Draws one cell of a chaos row, as a block id. */
export function versusWallChaosTypeId(
  grid: Grid,
  row: number,
  col: number,
  { random, standardTypes, touchedCols, skullChance = 0.05, bombChance = 0.1 }: ChaosCellOptions,
): string {
  // One roll picks the band: with the default chances, below 0.05 is a skull, from there to about
  // 0.15 a bomb, and the rest a symbol.
  const roll = fraction(random);
  if (roll < skullChance) {
    // A skull that may not stand here becomes a symbol, not a bomb, because the `else` branch is
    // skipped: a roll of 0.03 in a touched column goes on to the draw below.
    if (!versusWallColumnHasBlockAbove(grid, row, col, touchedCols)) return blockIndexToId(SKULL_TYPE);
  } else if (roll < skullChance + bombChance) {
    return blockIndexToId(BOMB_TYPE);
  }
  const types = standardTypes();
  // A second roll picks the symbol, independent of the first. An empty list falls back to block
  // index 0.
  return blockIndexToId(types[Math.floor(fraction(random) * types.length)] ?? 0);
}

export interface WallCellDeps {
  standardTypes(): readonly BlockType[];
  createBlockGroup(type: BlockType): SceneObject;
  createFixedObstacleGroup(type: BlockType): SceneObject;
  createFixedObstacleCell(type: BlockType, obj: SceneObject): BoardCell;
  mysteryCellData(type: BlockType, obj: SceneObject, extra: { gravity: boolean }): BoardCell;
  applyHiddenRewardToBlockCell(cell: BoardCell): BoardCell;
  cellPos(row: number, col: number): Required<ScenePoint>;
  applyPosTilt(obj: SceneObject): void;
  addToScene(obj: SceneObject): void;
}

/** A new cell of a wall, seen at `startRow`; null for an id that no wall is made of. */
export function createVersusWallCell(
  typeId: string | undefined,
  col: number,
  startRow: number,
  allowPlayable: boolean,
  deps: WallCellDeps,
): BoardCell | null {
  const type = blockIdToIndex(typeId);
  // Bombs, skulls and the level's own symbols pass this way only if the caller allows it;
  // otherwise the id must be in the wall set.
  const isPlayable =
    allowPlayable &&
    type >= 0 &&
    (type === BOMB_TYPE || type === SKULL_TYPE || deps.standardTypes().includes(type));
  // Refusing before any object is built means that a null answer leaves nothing in the scene to
  // remove.
  if (type === UNKNOWN_BLOCK_TYPE || !(isPlayable || VERSUS_WALL_BLOCK_ID_SET.has(String(typeId))))
    return null;

  const isObstacle = isFixedEditorBlockType(type);
  const obj = isObstacle ? deps.createFixedObstacleGroup(type) : deps.createBlockGroup(type);
  obj.userData.typeIdx = type;
  const { x, y, z } = deps.cellPos(startRow, col);
  obj.position.set(x, y, z);
  deps.applyPosTilt(obj);
  deps.addToScene(obj);

  if (isObstacle) return deps.createFixedObstacleCell(type, obj);
  if (type === MISTERY_TYPE) return deps.mysteryCellData(type, obj, { gravity: false });
  // Blocks and mystery cells begin with `gravity: false`. The flag is later deleted from the
  // playable ones, while the other cells of the wall keep it.
  return deps.applyHiddenRewardToBlockCell({ type, kind: 'block', obj, gravity: false });
}

export interface WallLandingDeps {
  grid(): Grid;
  processMatchWave(options: MatchWaveOptions): number;
  newCascade(): CascadeState;
  waveHadMatches(cascade: CascadeState, gained: number): boolean;
  addWaveScore(cascade: CascadeState, gained: number): void;
  gravityBlockers(): MatchWaveOptions['gravityBlockers'];
  playMatchSound(): void;
  /** The board goes on with this cascade by itself. */
  continueCascade(cascade: CascadeState): void;
  statueShields(): number;
  statueCanWake(row: number, col: number, above: GridSlot): boolean;
  refreshStatue(cell: BoardCell): void;
  updateGearIndicators(): void;
}

function wakeStatue(
  cell: BoardCell,
  { row, col }: GridPosition,
  above: BoardCell,
  deps: WallLandingDeps,
): void {
  // A curse that is pending or active is not restarted, and a single shield is enough to keep the
  // statue asleep.
  if (cell._cursePending || cell._curseActive || deps.statueShields() > 0) return;
  if (!deps.statueCanWake(row, col, above)) return;
  cell._curseActive = true;
  cell._curseElapsedMs = 0;
  try {
    deps.refreshStatue(cell);
  } catch {
    // An awake statue with a sleeping face is still awake.
  }
}

/** A wall's cells rise into place, so no landing rule has run for them: this makes up for it. */
export function reconcileVersusWallSupportedEffects(
  { incomingCells, incomingPlayableCells }: Pick<WallRiseState, 'incomingCells' | 'incomingPlayableCells'>,
  deps: WallLandingDeps,
): boolean {
  // False means that there was no wall to handle; true says nothing about whether a match was
  // found.
  if (incomingCells.length === 0) return false;
  const grid = deps.grid();
  // Cells are recognised by identity, so one that is no longer in the grid is simply not found.
  const playable = new Set(incomingPlayableCells);
  const wall = new Set(incomingCells);

  const anchors: GridPosition[] = [];
  grid.forEach((cells, row) => {
    cells.forEach((cell, col) => {
      if (!cell || !playable.has(cell)) return;
      // Done before the match wave below, which therefore meets these cells without the flag.
      delete cell.gravity;
      anchors.push({ row, col });
    });
  });
  if (anchors.length > 0) {
    const cascadeState = deps.newCascade();
    const gained = deps.processMatchWave({ anchors, cascadeState, gravityBlockers: deps.gravityBlockers() });
    if (deps.waveHadMatches(cascadeState, gained)) {
      // A wave can count as a match and gain nothing; the sound and the cascade follow even then.
      if (gained > 0) deps.addWaveScore(cascadeState, gained);
      deps.playMatchSound();
      deps.continueCascade(cascadeState);
    }
  }

  // Row 0 is left out because it has no row above it to read.
  for (let row = 1; row < grid.length; row += 1) {
    grid[row]!.forEach((cell, col) => {
      if (!cell || !wall.has(cell)) return;
      const above = grid[row - 1]![col] ?? null;
      if (cell.kind === 'cursed_statue' && above) wakeStatue(cell, { row, col }, above, deps);
      if (cell.kind === 'steampunk_gear') {
        cell._gearTurnCount = 0;
        // A gear holds on to a loose object above it; a fixed one counts as nothing.
        cell._gearLoadedObj = above && !above.fixed ? above.obj : null;
      }
    });
  }
  deps.updateGearIndicators();
  return true;
}
