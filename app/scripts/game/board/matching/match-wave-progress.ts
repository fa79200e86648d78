import type { BlockType, BoardCell, CascadeState, GridPosition } from '../types';
import type { MatchWaveState } from './match-wave-services';

/** A removed cell as the co-op partner is told of it: id, row, column, type. */
export type RemovedCell = [id: string, row: number, col: number, type: BlockType | undefined];

/** One wave while it is being resolved. */
export interface WaveInProgress {
  state: MatchWaveState;
  cascade: CascadeState | null;
  anchors: readonly GridPosition[];
  removed: Map<string, RemovedCell>;
  score: number;
  secretPoints: number;
  missionsChanged: boolean;
  /** Resonance steps of the earthquake that this wave's bombs set off, 0 for none. */
  earthquakeSteps: number;
}

export const coopOwners = (cells: readonly BoardCell[]): number[] => [
  ...new Set(cells.flatMap(({ _coopOwnerIndex: owner }) => (owner === 0 || owner === 1 ? [owner] : []))),
];

/** Notes a cell that leaves the board for the co-op partner. */
export function rememberRemoval(wave: WaveInProgress, row: number, col: number, cell: BoardCell): void {
  const id = cell._coopCellId;
  if (wave.state.coopMode && id) wave.removed.set(id, [id, row, col, cell.type]);
}
