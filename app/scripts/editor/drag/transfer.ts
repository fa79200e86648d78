import type { BlockType } from '../../game/board/types';
import { cellPosition } from '../document/records';
import { type CellPlace, positionKey } from '../grid/cells';
import type { BlockDetails } from './types';

/** The texts that a drag carries: a native drag's data, or what a pointer drag makes in its likeness. */
export type DragTransfer = Pick<DataTransfer, 'getData'>;

export interface DropEvent {
  dataTransfer?: DragTransfer | null;
}

export interface DraggedBlock {
  type: BlockType;
  source: CellPlace | null;
  /** It was taken out of the source cell, which has lost it already. */
  takenOut: boolean;
  brickColor: string;
}

/** Empty without a whole row and column. */
export const sourceKey = (source: CellPlace | null | undefined): string =>
  source && Number.isInteger(source.r) && Number.isInteger(source.c) ? positionKey(source.r, source.c) : '';

export function dataTransfer(
  type: BlockType,
  sourceCell?: CellPlace | null,
  hiddenRewardSource = false,
  details?: BlockDetails | null,
): DragTransfer {
  const texts = new Map([
    ['blockType', String(type)],
    ['gridSource', sourceKey(sourceCell)],
    ['hiddenRewardSource', hiddenRewardSource ? '1' : ''],
    ['brickColor', details?.brickColor ?? ''],
  ]);
  return { getData: (key) => texts.get(key) ?? '' };
}

/** Null for a drag that carries no block. */
export function readTransfer(transfer: DragTransfer | null | undefined): DraggedBlock | null {
  if (!transfer) return null;
  const type = Number.parseInt(transfer.getData('blockType'), 10);
  if (Number.isNaN(type)) return null;
  const gridSource = transfer.getData('gridSource');
  const { row, col } = cellPosition(gridSource);
  return {
    type,
    source: gridSource ? { r: row, c: col } : null,
    takenOut: transfer.getData('hiddenRewardSource') === '1',
    brickColor: transfer.getData('brickColor'),
  };
}
