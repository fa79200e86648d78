import { typeOfCell } from '../board/cell-type';
import type { BoardCell, GridPosition } from '../board/types';

export interface CoopCellChangesDeps {
  coopMode(): boolean;
  /** 0 host, 1 guest. */
  coopPlayerIndex(): number;
  /** Names every cell that has no co-op id yet. */
  ensureBoardCellIds(): void;
  /** An id that no other piece of the game bears. */
  newPieceId(): string;
  missionProgress(): number[];
  coopSend(kind: string, payload: Record<string, unknown>): void;
}

export interface PlacedCell extends GridPosition {
  cell: BoardCell;
}

/**
 * Tells the co-op partner what a special block did to the shared board outside of any link.
 * The partner runs no rule for our pieces: cells that go unreported stay on its board for good.
 */
export interface CoopCellChanges {
  /** To be called while the cells still lie on the board. */
  removing(cells: readonly PlacedCell[]): void;
  /** Like `removing`, but `placed` follows: until then nothing falls into their slots. */
  replacing(cells: readonly PlacedCell[]): void;
  /** The cell that took their place. */
  placed(cell: PlacedCell): void;
  /** Whether this client, and not the partner, lets the cell act on its own. */
  decides(cell: BoardCell): boolean;
}

export function createCoopCellChanges(deps: CoopCellChangesDeps): CoopCellChanges {
  function tellRemoval(cells: readonly PlacedCell[], extras: object): void {
    if (!deps.coopMode() || cells.length === 0) return;
    deps.ensureBoardCellIds();
    const resolutionId = deps.newPieceId();
    deps.coopSend('coop_match_wave', {
      eventId: `coop-match:${resolutionId}:1`,
      resolutionId,
      cells: cells.map(({ cell, row, col }) => [cell._coopCellId, row, col, cell.type ?? null]),
      waveScore: 0,
      secretMatchBonus: 0,
      comboCount: 0,
      coopOwnerIndexes: [deps.coopPlayerIndex()],
      missionProgress: deps.missionProgress(),
      ...extras,
    });
  }

  return {
    removing: (cells) => tellRemoval(cells, {}),
    replacing: (cells) => tellRemoval(cells, { replaced: true }),
    placed({ cell, row, col }) {
      if (!deps.coopMode()) return;
      const pieceId = deps.newPieceId();
      const ownerIndex = deps.coopPlayerIndex();
      cell._coopCellId = `piece:${pieceId}`;
      cell._coopOwnerIndex = ownerIndex;
      deps.coopSend('coop_land', {
        eventId: `coop-land:${pieceId}`,
        pieceId,
        row,
        col,
        type: typeOfCell(cell),
        rotation: cell._rotation || undefined,
        ownerIndex,
        replaces: true,
        hangs: cell.gravity === false || undefined,
        ...(cell.hiddenRewardType === undefined
          ? {}
          : { hiddenRewardType: cell.hiddenRewardType, suppressAutomaticHiddenReward: true }),
      });
    },
    decides: (cell) => !deps.coopMode() || (cell._coopOwnerIndex ?? 0) === deps.coopPlayerIndex(),
  };
}
