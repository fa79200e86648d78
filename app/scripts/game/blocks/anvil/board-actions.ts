import { BOMB_TYPE } from '../../../rules/block-table';
import type { BoardCell, Grid, GridPosition, GridSlot, SceneObject, ScenePoint } from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import {
  type BlastCells,
  blastDestroys,
  type RevealHiddenReward,
  resolveBombBlastCells,
} from '../bomb/blast';
import { type BrickDamageDeps, brickHealthAfter, crackBrick } from '../brick-damage';
import type { CoopCellChanges, PlacedCell } from '../coop-cell-changes';
import { anvilCellResistance } from './cell';
import type { AnvilImpact } from './impact-view';

export interface AnvilBoardActionsDeps extends BrickDamageDeps {
  getGrid(): Grid;
  getCurrent(): FallingPiece | null;
  position(row: number, col: number): ScenePoint;
  applyPosTilt(obj: SceneObject): void;
  clearLavaHeat(cell: BoardCell): void;
  killBlock(obj: SceneObject): void;
  revealBrickHiddenReward: RevealHiddenReward;
  isHiddenRewardContainerCell(cell: GridSlot): boolean;
  blastCellsForGroup(group: readonly GridPosition[]): BlastCells;
  /** The objects that preview the blast of a falling bomb. */
  getBombBlastObjects(): readonly SceneObject[];
  getBombRadiusBonus(): number;
  playBombExplosionSound(): void;
  /** Lets the board down around the falling piece. */
  applyGravity(): unknown;
  /** Has the board look for links once it has settled. That ends no turn. */
  startCascade(): void;
  coopCellChanges: Pick<CoopCellChanges, 'removing'>;
}

/** What an anvil does to one cell. Each answers whether it did anything. */
export interface AnvilBoardActions {
  /** Takes one hit off a brick. */
  damageResistantCell(row: number, col: number): boolean;
  /** Lava sets bombs off too; such a passive blast earns the player nothing. */
  detonateBombCellByAnvil(row: number, col: number, options?: { passive?: boolean }): boolean;
  breakAnvilSoftCell(row: number, col: number): boolean;
}

export function createAnvilBoardActions(deps: AnvilBoardActionsDeps): AnvilBoardActions {
  const cellAt = (row: number, col: number): GridSlot => deps.getGrid()[row]?.[col] ?? null;

  function destroy(row: number, col: number, cell: BoardCell): void {
    deps.clearLavaHeat(cell);
    deps.killBlock(cell.obj);
    if (!deps.revealBrickHiddenReward(row, col, cell)) deps.getGrid()[row][col] = null;
  }

  function detonateBombCellByAnvil(row: number, col: number, { passive = false } = {}): boolean {
    const bomb = cellAt(row, col);
    if (bomb?.type !== BOMB_TYPE) return false;
    const grid = deps.getGrid();
    const blastCells = deps.blastCellsForGroup([{ row, col }]);
    for (const preview of deps.getBombBlastObjects()) preview.visible = false;
    deps.playBombExplosionSound();
    deps.clearLavaHeat(bomb);
    deps.killBlock(bomb.obj);
    grid[row][col] = null;
    resolveBombBlastCells({
      blastCells,
      grid,
      radiusBonus: deps.getBombRadiusBonus(),
      removeSceneObject: deps.removeSceneObject,
      createDamagedBrick: deps.createDamagedBrick,
      addToScene: deps.addToScene,
      syncBrickRewardOverlay: deps.syncBrickRewardOverlay,
      isHiddenRewardContainerCell: deps.isHiddenRewardContainerCell,
      rememberRemoval() {},
      clearLavaHeat: deps.clearLavaHeat,
      killBlock: deps.killBlock,
      revealBrickHiddenReward: deps.revealBrickHiddenReward,
      passive,
    });
    return true;
  }

  function cellsLostWith(row: number, col: number, cell: BoardCell): PlacedCell[] {
    const lost = [{ row, col, cell }];
    if (cell.type !== BOMB_TYPE) return lost;
    for (const [blastRow, blastCol] of deps.blastCellsForGroup([{ row, col }])) {
      const blasted = cellAt(blastRow, blastCol);
      if (blasted && blastDestroys(blasted, deps.getBombRadiusBonus())) {
        lost.push({ row: blastRow, col: blastCol, cell: blasted });
      }
    }
    return lost;
  }

  function isStruckByPiece(cell: BoardCell): boolean {
    const impact = deps.getCurrent()?._anvilResistanceImpactFx as AnvilImpact | null | undefined;
    return impact?.support === cell;
  }

  return {
    damageResistantCell(row, col) {
      const cell = cellAt(row, col);
      if (cell?.kind !== 'brick') return false;
      const health = brickHealthAfter(cell, 1);
      if (health <= 0) {
        destroy(row, col, cell);
      } else if (health > 1) {
        cell.resistance = health;
      } else {
        crackBrick(cell, health, deps);
        // The blow had pressed the whole brick down.
        const { x, y, z = 0 } = deps.position(row, col);
        cell.obj.position.set(x, y, z);
        deps.applyPosTilt(cell.obj);
      }
      return true;
    },
    detonateBombCellByAnvil,
    breakAnvilSoftCell(row, col) {
      const cell = cellAt(row, col);
      if (!cell || anvilCellResistance(cell) > 1) return false;
      const byPiece = isStruckByPiece(cell);
      // Anvils on the board act in both copies of a shared board; a falling one only in its player's.
      if (byPiece) deps.coopCellChanges.removing(cellsLostWith(row, col, cell));
      if (!detonateBombCellByAnvil(row, col)) {
        destroy(row, col, cell);
      } else if (byPiece) {
        // An anvil of the board has its sequence for this.
        deps.applyGravity();
        deps.startCascade();
      }
      return true;
    },
  };
}
