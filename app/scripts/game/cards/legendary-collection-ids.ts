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
