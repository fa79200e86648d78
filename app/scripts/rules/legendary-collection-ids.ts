/** The legendary creatures in the order of the collection. */
export const LEGENDARY_COLLECTION_CARD_IDS = Object.freeze([
  'legendary_minotaur',
  'legendary_ent',
  'legendary_anubis',
  'legendary_yeti',
  'legendary_kraken',
  'legendary_phoenix',
  'legendary_medusa',
  'legendary_golem',
  'legendary_leviathan',
  'legendary_ziraroz',
] as const);

/** Those that are found in the worlds; the last one is won from the boss. */
export const LEGENDARY_HUNTER_CARD_IDS: readonly string[] = Object.freeze(
  LEGENDARY_COLLECTION_CARD_IDS.filter((id) => id !== 'legendary_ziraroz'),
);
