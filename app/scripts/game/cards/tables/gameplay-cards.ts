import type { CardTable } from '../card-table-ports';
import { createProtectionCards } from './protection-cards';
import { createStrengthCards } from './strength-cards';

/** The upgrades of the player's own play. */
export const createGameplayCardDefs: CardTable = (ports) => [
  ...createStrengthCards(ports),
  ...createProtectionCards(ports),
];
