import { blockIdToIndex, isStandardType, METAL_TYPE, SAND_TYPE } from '../../rules/block-table';
import type { BlockType, BoardCell, Grid, GridSlot, SceneObject } from '../board/types';
import type { CoopCellChanges } from './coop-cell-changes';
import type { ObstacleCells } from './obstacle-cells';

/** Starts the pour that covers the change of the board. False when there is none to be seen. */
export type StartPour = (
  sourceRow: number,
  targetRow: number,
  col: number,
  source: SceneObject,
  obstacle: SceneObject,
  options: { coveredObj?: SceneObject },
) => boolean;

export interface MaterialLandingDeps extends Pick<ObstacleCells, 'createBrickCell'> {
  getGrid(): Grid;
  clearLavaHeat(cell: BoardCell): void;
  createBrickGroup(): SceneObject;
  createDamagedBrickGroup(): SceneObject;
  createSteelGroup(): SceneObject;
  /** Adds the object to the scene at the centre of the slot. */
  placeObstacle(object: SceneObject, row: number, col: number): void;
  removeSceneObject(object: SceneObject): void;
  spawnSandFx: StartPour;
  spawnMetalFx: StartPour;
  playSandSound(): void;
  playMetalSound(): void;
  /** Lets the board resolve what a push during the fall has changed; that also ends the turn. */
  queuePushedSettlement(): void;
  finishTurn(): void;
  coopCellChanges?: CoopCellChanges;
}

export interface MaterialLandingOptions {
  /** The piece was pushing on its way down. */
  pushedDuringFall?: boolean;
  /** False leaves the turn open. */
  spawnOnDone?: boolean;
}

export interface MaterialLandingController {
  /** Petrifies the block below, or else the piece itself. False for anything but sand and metal. */
  resolve(
    row: number,
    col: number,
    type: BlockType,
    sourceObject: SceneObject,
    options?: MaterialLandingOptions,
  ): boolean;
}

/** Blocks so hard that sand makes a whole brick of them. */
const HARD_TYPES: ReadonlySet<unknown> = new Set(['diamond', 'emerald'].map(blockIdToIndex));

const canBePetrified = (cell: GridSlot | undefined): cell is BoardCell =>
  Boolean(cell) && !cell?.fixed && isStandardType(cell?.type);

/** The obstacle falls if what it replaces could fall. */
const mobilityOf = (replaced: GridSlot): Pick<BoardCell, 'fixed' | 'gravity'> =>
  replaced && (replaced.fixed || replaced.gravity === false)
    ? { fixed: true }
    : { fixed: false, gravity: true };

export function createMaterialLandingController(deps: MaterialLandingDeps): MaterialLandingController {
  function makeObstacle(isSand: boolean, isHard: boolean, mobility: Partial<BoardCell>): BoardCell {
    if (!isSand) return { ...mobility, kind: 'steel', obj: deps.createSteelGroup() };
    return isHard
      ? deps.createBrickCell(deps.createBrickGroup(), 2, mobility)
      : deps.createBrickCell(deps.createDamagedBrickGroup(), 1, mobility);
  }

  return {
    resolve(row, col, type, sourceObject, { pushedDuringFall = false, spawnOnDone = true } = {}) {
      if (type !== SAND_TYPE && type !== METAL_TYPE) return false;
      const isSand = type === SAND_TYPE;
      const grid = deps.getGrid();
      const piece = grid[row][col];
      const below = grid[row + 1]?.[col];
      const covered = canBePetrified(below) ? below : null;
      const targetRow = covered ? row + 1 : row;

      const removed = [
        ...(covered ? [{ cell: covered, row: targetRow, col }] : []),
        ...(piece ? [{ cell: piece, row, col }] : []),
      ];
      deps.coopCellChanges?.replacing(removed);
      for (const { cell } of removed) deps.clearLavaHeat(cell);

      const obstacle = makeObstacle(isSand, HARD_TYPES.has(covered?.type), mobilityOf(covered ?? piece));
      deps.placeObstacle(obstacle.obj, targetRow, col);
      grid[row][col] = null;
      grid[targetRow][col] = obstacle;
      deps.coopCellChanges?.placed({ cell: obstacle, row: targetRow, col });

      const startPour = isSand ? deps.spawnSandFx : deps.spawnMetalFx;
      const coveredObj = covered?.obj;
      const pours = startPour(row, targetRow, col, sourceObject, obstacle.obj, { coveredObj });
      if (isSand) deps.playSandSound();
      else deps.playMetalSound();
      if (!pours) {
        deps.removeSceneObject(sourceObject);
        if (coveredObj) deps.removeSceneObject(coveredObj);
        obstacle.obj.visible = true;
        obstacle.obj.scale.setScalar(1);
      }

      if (pushedDuringFall) deps.queuePushedSettlement();
      else if (spawnOnDone) deps.finishTurn();
      return true;
    },
  };
}
