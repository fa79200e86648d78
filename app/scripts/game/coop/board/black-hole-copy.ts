import { BLACK_HOLE_BLOCK_TYPE } from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { isRecord } from '../../../rules/is-record';
import { slotX, slotY } from '../../../rules/slot-center';
import {
  blackHoleSquare,
  clampBlackHoleBounds,
  compareBlackHoles,
  isInBlackHoleBounds,
} from '../../blocks/black-hole/bounds';
import type { BlackHoleField, ToldBlackHole } from '../../blocks/black-hole/field';
import type { BoardCell, Grid, SceneObject } from '../../board/types';
import { type CoopPacket, countField, readPacketBlock, textField } from '../wire/packets';
import type { CoopPeerCells } from './peer-cells';

export interface CoopBlackHoleCopyDeps {
  grid(): Grid;
  cols(): number;
  blackHoles(): Pick<BlackHoleField, 'syncCores' | 'adopt' | 'states'>;
  createPeerCell: CoopPeerCells;
  removeSceneObject(obj: SceneObject): void;
}

/** The black holes of a resting board as they travel. Each has its clock for itself. */
export interface CoopBlackHoleCopy {
  describeHoles(): object[];
  /** Puts the described holes in the place of these. `emptySlot` takes away what lies where a core goes. */
  adoptHoles(told: readonly unknown[], emptySlot: (row: number, col: number) => void): void;
}

/** Null unless the hole's square lies on the board, around its core. */
function readHole(told: CoopPacket, cols: number): ToldBlackHole | null {
  const core = readPacketBlock({ ...told, type: BLACK_HOLE_BLOCK_TYPE }, cols);
  const [top, left, size, absorbed] = [told.top, told.left, told.size, told.absorbed].map(countField);
  const bounds = blackHoleSquare(top, left, size);
  const isOnBoard = clampBlackHoleBounds(bounds, BOARD_ROWS, cols).size === size;
  if (!core || !isOnBoard || !isInBlackHoleBounds(bounds, core.row, core.col)) return null;
  return { row: core.row, col: core.col, absorbed, bounds };
}

export function createCoopBlackHoleCopy(deps: CoopBlackHoleCopyDeps): CoopBlackHoleCopy {
  function describeHoles(): object[] {
    deps.blackHoles().syncCores();
    const holes = deps.blackHoles().states();
    return holes
      .map(([{ _coopCellId: id }, { row, col, size, absorbed, bounds }]) => {
        return { id, row, col, size, absorbed, top: bounds.top, left: bounds.left };
      })
      .sort(compareBlackHoles);
  }

  /** Takes every hole off the board. Answers the cores by their names. */
  function liftHoles(): Map<string, BoardCell> {
    const cores = new Map<string, BoardCell>();
    for (const slots of deps.grid()) {
      for (const [col, cell] of slots.entries()) {
        if (cell?.kind !== 'black_hole') continue;
        slots[col] = null;
        if (cell._blackHoleSegment) deps.removeSceneObject(cell.obj);
        else cores.set(textField(cell._coopCellId), cell);
      }
    }
    return cores;
  }

  return {
    describeHoles,
    adoptHoles(told, emptySlot) {
      if (JSON.stringify(told) === JSON.stringify(describeHoles())) return;
      const cols = deps.cols();
      const lifted = liftHoles();
      const placed = new Map<BoardCell, ToldBlackHole>();
      for (const packet of told.filter(isRecord)) {
        const hole = readHole(packet, cols);
        if (!hole) continue;
        const { row, col } = hole;
        const id = textField(packet.id);
        const core = lifted.get(id) ?? deps.createPeerCell({ type: BLACK_HOLE_BLOCK_TYPE, row, col }, {});
        lifted.delete(id);
        emptySlot(row, col);
        core._coopCellId = id;
        core.obj.position.set(slotX(col, cols), slotY(row), 0);
        deps.grid()[row][col] = core;
        placed.set(core, hole);
      }
      for (const { obj } of lifted.values()) deps.removeSceneObject(obj);
      // Every core stands by now, so that none is taken for another's square.
      for (const [core, hole] of placed) deps.blackHoles().adopt(core, hole);
    },
  };
}
