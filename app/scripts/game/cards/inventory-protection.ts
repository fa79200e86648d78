import type { InventoryState, PlainItemKind } from '../../inventory/types';
import type { BoardLevelState } from '../board/types';
import { cardFamilyId } from './card-families';
import type { CardDefinition } from './types';

/** Whether the player wears, has raised or carries the very item that the card stands for. */
export function hasLastingInventoryProtection(
  card: CardDefinition,
  level: Pick<BoardLevelState, 'iceBootActive' | 'hookShieldActive'>,
  inventory: Pick<InventoryState, 'visible' | 'queued'>,
): boolean {
  const carries = (item: PlainItemKind) =>
    inventory.visible.includes(item) || inventory.queued.includes(item);
  switch (cardFamilyId(card)) {
    case 'ice':
      return level.iceBootActive || carries('ice_boot');
    case 'hook':
      return level.hookShieldActive || carries('hook_shield');
    default:
      return false;
  }
}
