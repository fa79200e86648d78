import { BLOCK_DEFS, isFixedEditorBlockType, PORTAL_TYPE } from '../../../rules/block-table';
import { isObstacleKind, typeOfCell } from '../../board/cell-type';
import type { BlockType, BoardCell, Grid, GridPosition, GridSlot, SceneObject } from '../../board/types';
import type { MoveDirection } from '../../piece/types';

interface PortalTravelBase {
  /** Seconds. */
  elapsed: number;
  duration: number;
  startScale: number;
  /** Where the piece slides on after the exit. */
  slideDir: MoveDirection;
  /** The board, not the player, sent the piece in. */
  fromBoardResolution: boolean;
}

/** The piece is drawn to the centre of the entry portal. */
export interface PortalApproach extends PortalTravelBase {
  phase: 'approach';
  entryRow: number;
  entryCol: number;
  fromX: number;
  fromY: number;
  toX: number;
  toY: number;
  /** Below this height the piece shrinks. */
  zoneStartY: number;
  endScale: number;
}

/** The piece vanishes in one portal and comes out of the other; without an exit it is gone. */
export interface PortalPassage extends PortalTravelBase {
  phase: 'enter' | 'exit';
  exitRow: number | null;
  exitCol: number | null;
  exitStartRot?: number;
}

export type PortalTravel = PortalApproach | PortalPassage;

export const isOpenPortal = (cell: GridSlot | undefined): cell is BoardCell =>
  cell?.type === PORTAL_TYPE && !cell.portalClosing;

/** What a turn of the board is still bringing down leads out already, but not in. */
export const isPortalEntrance = (cell: GridSlot | undefined): cell is BoardCell =>
  isOpenPortal(cell) && !cell._boardFlipFall;

/** The farthest open portal; those below the entry come first. */
export function findPortalExit(grid: Grid, entryRow: number, entryCol: number): GridPosition | null {
  let best: { row: number; col: number; below: boolean; distance: number; seq: number } | null = null;
  for (let row = 0; row < grid.length; row++) {
    for (let col = 0; col < grid[row].length; col++) {
      const portal = grid[row][col];
      if (!isOpenPortal(portal) || (row === entryRow && col === entryCol)) continue;
      const below = row > entryRow;
      const distance = (row - entryRow) ** 2 + (col - entryCol) ** 2;
      // A portal that nobody placed has stood there longest.
      const seq = portal.portalSeq ?? -1;
      const isBetter =
        !best ||
        (below !== best.below
          ? below
          : distance !== best.distance
            ? distance > best.distance
            : seq < best.seq);
      if (isBetter) best = { row, col, below, distance, seq };
    }
  }
  return best && { row: best.row, col: best.col };
}

/** The type as which a cell travels, null for a black hole. */
export function transferTypeForCell(cell: GridSlot | undefined): BlockType | null {
  if (!cell) return null;
  if (Number.isInteger(cell.type)) return cell.type as BlockType;
  if (!isObstacleKind(cell.kind) || cell.kind === 'black_hole') return null;
  return typeOfCell({ kind: cell.kind, resistance: cell.resistance || 2 }) ?? null;
}

export function canBoardCellEnterPortal(cell: GridSlot | undefined): cell is BoardCell {
  const type = transferTypeForCell(cell);
  if (!cell?.obj || type === null || type === PORTAL_TYPE) return false;
  return isFixedEditorBlockType(type) || BLOCK_DEFS[type] !== undefined;
}

const FOREGROUND_Z = 0.16;
const FOREGROUND_RENDER_ORDER = 90;

/** Shows a travelling object in front of the board, or puts it back. */
export function setPortalForeground(obj: SceneObject, active: boolean): void {
  const { userData } = obj;
  if (active) {
    if (!userData.portalTravelerForeground) {
      userData.portalTravelerForeground = true;
      userData.portalTravelerPreviousZ = obj.position.z;
      obj.traverse((part) => {
        if (part !== obj) part.userData.portalTravelerPreviousRenderOrder = part.renderOrder;
      });
    }
    obj.position.z = FOREGROUND_Z;
    obj.traverse((part) => {
      if (part === obj) return;
      const order = part.userData.portalTravelerPreviousRenderOrder ?? part.renderOrder;
      part.renderOrder = Math.max(FOREGROUND_RENDER_ORDER, order);
    });
    return;
  }
  if (!userData.portalTravelerForeground) return;
  obj.position.z = userData.portalTravelerPreviousZ;
  delete userData.portalTravelerForeground;
  delete userData.portalTravelerPreviousZ;
  obj.traverse((part) => {
    const order = part.userData.portalTravelerPreviousRenderOrder;
    if (order === undefined) return;
    part.renderOrder = order;
    delete part.userData.portalTravelerPreviousRenderOrder;
  });
}
