import { normalizeCardDefinition } from './card-modes';
import type { CardTable, CardTablePorts } from './card-table-ports';
import { CLASSIC_UNLOCK_CARD } from './classic-unlock-card';
import type { CardDefinition } from './types';

/** The tables in the order in which the catalogue joins them, after the deathmatch cards. */
export interface CardTables {
  createVersusCardDefs: CardTable;
  createSpecialCardDefs: CardTable;
  createUtilityCardDefs: CardTable;
  createGameplayCardDefs: CardTable;
}

/** Every card of the game. The order is that of offers, pickers and collections. */
export function createCardDefs(ports: CardTablePorts, tables: CardTables): CardDefinition[] {
  return [
    CLASSIC_UNLOCK_CARD,
    ...ports._deathmatchCardDefs(),
    ...tables.createVersusCardDefs(ports),
    ...tables.createSpecialCardDefs(ports),
    ...tables.createUtilityCardDefs(ports),
    ...tables.createGameplayCardDefs(ports),
  ].map(normalizeCardDefinition);
}

export const findCard = (cards: readonly CardDefinition[], id: string): CardDefinition | undefined =>
  cards.find((card) => card.id === id);

/** Whether the card's copies are charges, each spent when its situation arises. */
export function isConsumableActiveCard(
  card: string | CardDefinition | null | undefined,
  cards: readonly CardDefinition[] = [],
): boolean {
  const definition = typeof card === 'string' ? findCard(cards, card) : card;
  return definition?.consumableActive === true;
}
