import { isBoardCollectibleType, JOKER_TYPE, PORTAL_TYPE, SKULL_TYPE } from '../../../rules/block-table';
import { normalizedRotation } from '../../board/board-interaction';
import type { GridSlot } from '../../board/types';

const isWeightless = (type: unknown): boolean =>
  type === PORTAL_TYPE || type === JOKER_TYPE || isBoardCollectibleType(type);

/** Whether a cell that comes to rest on this skull ends the game. */
export function isSkullLethalVictim(
  cell: GridSlot | undefined,
  supportingSkull: GridSlot | undefined = null,
): boolean {
  if (!cell || isWeightless(cell.type)) return false;
  if (cell.type !== SKULL_TYPE) return true;
  // Skulls that are turned alike can link, so they bear each other.
  return (
    supportingSkull?.type === SKULL_TYPE && normalizedRotation(cell) !== normalizedRotation(supportingSkull)
  );
}
