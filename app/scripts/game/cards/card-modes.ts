import type { CardDefinition, CardMode } from './types';

/** The modes that a card may belong to. */
export const CARD_MODE = Object.freeze({
  CAMPAIGN: 'campaign',
  DUEL: 'duel',
  DEATHMATCH: 'deathmatch',
} as const);

/** Views of the inventory beside them. No card names these. */
export const INVENTORY_CARD_MODE = Object.freeze({ COOP: 'coop', SURVIVAL: 'survival' } as const);

export type InventoryCardMode = (typeof INVENTORY_CARD_MODE)[keyof typeof INVENTORY_CARD_MODE];
export type AnyCardMode = CardMode | InventoryCardMode;

const preset = (...modes: CardMode[]): readonly CardMode[] => Object.freeze(modes);

export const CARD_MODE_PRESETS = Object.freeze({
  ALL: preset('campaign', 'duel', 'deathmatch'),
  CAMPAIGN: preset('campaign'),
  CAMPAIGN_DUEL: preset('campaign', 'duel'),
  VERSUS: preset('duel', 'deathmatch'),
  DUEL: preset('duel'),
  DEATHMATCH: preset('deathmatch'),
});

/** The definition with its modes checked: each once, and all three for a card that names none. */
export function normalizeCardDefinition(definition: CardDefinition): CardDefinition {
  const named = Array.isArray(definition.modes) ? definition.modes : CARD_MODE_PRESETS.ALL;
  const modes = [...new Set<CardMode>(named)];
  if (modes.length === 0 || !modes.every((mode) => CARD_MODE_PRESETS.ALL.includes(mode))) {
    throw new Error(`Invalid card modes for ${definition.id || 'unknown card'}`);
  }
  return { ...definition, modes: Object.freeze(modes) };
}
