import type { BlockType, BoardCell, CascadeState, GridPosition } from '../types';
import { chainOfLink, noteFall } from './joined-chains';
import type { MatchWaveState } from './match-wave-services';

/** A removed cell as the co-op partner is told of it: id, row, column, type. */
export type RemovedCell = [id: string, row: number, col: number, type: BlockType | undefined];

/** What one chain gets out of a wave. */
export interface WaveShare {
  removed: Map<string, RemovedCell>;
  score: number;
  secretPoints: number;
  /** The prices that wait for a jackpot round. */
  heldPoints: number;
}

/** One wave while it is being resolved. */
export interface WaveInProgress {
  state: MatchWaveState;
  cascade: CascadeState | null;
  anchors: readonly GridPosition[];
  shares: Map<CascadeState | null, WaveShare>;
  missionsChanged: boolean;
  /** Resonance steps of the earthquake that this wave's bombs set off, 0 for none. */
  earthquakeSteps: number;
}

export const coopOwners = (cells: readonly BoardCell[]): number[] => [
  ...new Set(cells.flatMap(({ _coopOwnerIndex: owner }) => (owner === 0 || owner === 1 ? [owner] : []))),
];

/** Who lands a piece makes what it links; the rest goes on with an earlier link. */
export const chainOf = (
  { cascade, anchors }: WaveInProgress,
  cells: readonly BoardCell[],
): CascadeState | null => (cascade && anchors.length === 0 ? chainOfLink(cascade, cells) : cascade);

export function shareOf({ shares }: WaveInProgress, chain: CascadeState | null): WaveShare {
  const share = shares.get(chain) ?? { removed: new Map(), score: 0, secretPoints: 0, heldPoints: 0 };
  shares.set(chain, share);
  return share;
}

/** Notes a cell that a chain takes off the board, and what falls after it. */
export function rememberRemoval(
  wave: WaveInProgress,
  chain: CascadeState | null,
  row: number,
  col: number,
  cell: BoardCell,
): void {
  if (chain) noteFall(chain, wave.state.grid, row, col);
  const id = cell._coopCellId;
  if (wave.state.coopMode && id) shareOf(wave, chain).removed.set(id, [id, row, col, cell.type]);
}
