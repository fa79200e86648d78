/*
 * Turns a resting board into plain records and makes another board match such records. Describing
 * names the cells first, then puts one entry for the black holes ahead of one entry per plain
 * cell. Adopting walks the entries in that order, replaces cells whose nature differs, and finally
 * clears each plain cell that no entry has named. Both directions share natureOf, so what is sent
 * is also what is compared.
 */
import { isRecord } from '../../../rules/is-record';
import { flipClockOf } from '../../blocks/board-flip/timing';
import { typeOfCell } from '../../board/cell-type';
import type { BoardCell, GridSlot, SceneObject } from '../../board/types';
import { type CoopPacket, type PacketBlock, readPacketBlock, textField } from '../wire/packets';
import { type CoopBlackHoleCopyDeps, createCoopBlackHoleCopy } from './black-hole-copy';
import type { CoopBoardIdentitySession } from './board-identity';

export interface CoopBoardCopyDeps extends CoopBlackHoleCopyDeps {
  identities: Pick<CoopBoardIdentitySession, 'ensureBoardCellIds'>;
  clearLavaHeatBeforeRemoval(cell: BoardCell): void;
  setOwnershipHalo(obj: SceneObject, ownerIndex: number, options: { falling: boolean }): void;
}

/**
 * A resting board as it travels. Black holes span cells and have an entry of their own. An older game sends none, and
 * passes over it: then each keeps its holes.
 */
export interface CoopBoardCopy {
  describeBoard(): object[];
  /** Makes this board the described one. Cells that are alike already stay as they are. */
  adoptBoard(cells: readonly unknown[]): void;
}

const isPlain = (cell: GridSlot): cell is BoardCell => Boolean(cell) && cell?.kind !== 'black_hole';

/** All that decides what a cell does. */
const natureOf = (cell: BoardCell) => ({
  type: typeOfCell(cell),
  rotation: cell._rotation || undefined,
  hiddenRewardType: cell.hiddenRewardType,
  mysteryTargetType: cell.mysteryTargetType,
});

/**
 * Missing, undefined and null count as the same, because JSON drops undefined fields. A rotation
 * of 0 is described as undefined, so it matches an entry without one.
 */
const isAlike = (cell: BoardCell, told: CoopPacket): boolean =>
  Object.entries(natureOf(cell)).every(([field, value]) => (value ?? null) === (told[field] ?? null));

export function createCoopBoardCopy(deps: CoopBoardCopyDeps): CoopBoardCopy {
  const { describeHoles, adoptHoles } = createCoopBlackHoleCopy(deps);

  // Leaves empty slots and black holes alone, so callers may pass any slot on the board. The heat
  // is cleared while the cell still has its object and its place.
  function remove(row: number, col: number): void {
    const cell = deps.grid()[row][col];
    if (!isPlain(cell)) return;
    deps.clearLavaHeatBeforeRemoval(cell);
    deps.removeSceneObject(cell.obj);
    deps.grid()[row][col] = null;
  }

  function adoptCell(block: PacketBlock, told: CoopPacket): void {
    const slots = deps.grid()[block.row];
    let cell = slots[block.col];
    // The holes have been settled by an earlier entry, so a plain cell can't push one out.
    if (cell?.kind === 'black_hole') return;
    if (!cell || !isAlike(cell, told)) {
      remove(block.row, block.col);
      cell = deps.createPeerCell(block, told);
      cell.fixed = told.fixed === true;
      slots[block.col] = cell;
    }
    // The description mentions gravity just where it is false. Silence therefore has to turn a
    // local false back to true, while a cell that never had the field stays without it.
    if (typeof told.gravity === 'boolean' || cell.gravity === false) cell.gravity = told.gravity !== false;
    cell._coopCellId = textField(told.id);
    const { owner } = told;
    // An unchanged owner ends here, which spares the halo a needless update.
    if ((owner !== 0 && owner !== 1) || owner === cell._coopOwnerIndex) return;
    cell._coopOwnerIndex = owner;
    cell._dropped = true;
    deps.setOwnershipHalo(cell.obj, owner, { falling: false });
  }

  return {
    describeBoard() {
      deps.identities.ensureBoardCellIds();
      const cells = deps.grid().flatMap((slots, row) =>
        slots.flatMap((cell, col) => {
          if (!isPlain(cell)) return [];
          const { _coopCellId: id, _coopOwnerIndex: owner, brickColor, fixed, gravity } = cell;
          // Sends deviations alone: fixed when it is true, gravity when it is false.
          const hold = { fixed: fixed || undefined, gravity: gravity === false ? false : undefined };
          const { boardFlipIntervalMs } = flipClockOf(cell.obj);
          return { id, row, col, owner, brickColor, boardFlipIntervalMs, ...hold, ...natureOf(cell) };
        }),
      );
      // The holes must come first: adoptCell skips a slot that still holds a black hole, so an
      // outdated one would keep out the cell told for its place.
      return [{ holes: describeHoles() }, ...cells];
    },
    adoptBoard(cells) {
      const cols = deps.cols();
      const described = new Set<number>();
      for (const told of cells.filter(isRecord)) {
        if (Array.isArray(told.holes)) adoptHoles(told.holes, remove);
        const block = readPacketBlock(told, cols);
        // The key is unique per slot: on a board five wide, row 2 and column 4 give 14. When two
        // entries name one slot, the first wins.
        if (!block || described.has(block.row * cols + block.col)) continue;
        described.add(block.row * cols + block.col);
        adoptCell(block, told);
      }
      // Silence means empty. A description with no cells at all thus clears every plain cell.
      for (const row of deps.grid().keys()) {
        for (let col = 0; col < cols; col++) if (!described.has(row * cols + col)) remove(row, col);
      }
    },
  };
}
