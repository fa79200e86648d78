import { portalTraveller } from '../../board/landing-cell';
import type { BoardCell, GridSlot } from '../../board/types';
import type { FallingPiece } from '../../piece/types';

/** What an anvil carries, both while it falls and on the board. */
export type AnvilBody = Pick<BoardCell, 'anvilStrength' | '_anvilSettledOn'>;

const wholeNumber = (value: unknown): number => Math.trunc(Number(value)) || 0;

/** How an anvil remembers the support that it has dealt with. */
export const cellKey = (row: number, col: number): string => `${row}:${col}`;

/** Blows that a cell takes. An anvil with strength breaks what takes no more than one. */
export function anvilCellResistance(cell: GridSlot | undefined): number {
  if (!cell) return 0;
  if (cell._freshHiddenReward) return Number.POSITIVE_INFINITY;
  switch (cell.kind) {
    case 'anvil':
    case 'steel':
    case 'black_hole':
      return Number.POSITIVE_INFINITY;
    case 'steampunk_gear':
    case 'cursed_statue':
      return 1;
    case 'brick':
      return Math.max(1, wholeNumber(cell.resistance) || 2);
    default:
      return Number.isFinite(cell.resistance) ? Math.max(1, wholeNumber(cell.resistance)) : 1;
  }
}

export const anvilStrength = (anvil: AnvilBody): number => wholeNumber(anvil.anvilStrength);

/** An anvil that has fallen looks afresh at what lies below it. */
export function addAnvilFallStrength(anvil: AnvilBody | null | undefined, cells = 1): void {
  if (!anvil || cells <= 0) return;
  anvil.anvilStrength = anvilStrength(anvil) + cells;
  anvil._anvilSettledOn = '';
}

/** Spends one unit; false when there is none. */
export function consumeAnvilStrength(anvil: AnvilBody | null | undefined): boolean {
  if (!anvil || anvilStrength(anvil) <= 0) return false;
  anvil.anvilStrength = anvilStrength(anvil) - 1;
  return true;
}

/** The board cell that a falling anvil becomes. */
export function placedAnvilCell(piece: FallingPiece): BoardCell {
  const { type, obj, portalSourceCell } = piece;
  return {
    ...(portalSourceCell ? portalTraveller(piece, portalSourceCell) : { _dropped: true }),
    type,
    kind: 'anvil',
    obj,
    gravity: true,
    anvilStrength: anvilStrength(piece) || 1,
    _anvilSettledOn: piece._anvilSettledOn ?? '',
  };
}
