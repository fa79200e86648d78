/** The art packs of community worlds: a directory each under `assets/levels/community/`. */
export const COMMUNITY_ASSET_PACKS: readonly string[] = Object.freeze([
  'base',
  'alien_biomech',
  'art_deco',
  'bamboo',
  'beach',
  'bone',
  'brick',
  'candy',
  'cardboard_space',
  'celestial',
  'ceramic',
  'chess',
  'cinema',
  'circus',
  'clay',
  'cloud_rainbow',
  'comic_pop',
  'copper',
  'crystal',
  'day_of_the_dead',
  'egyptian',
  'electronic_circuit',
  'enchanted_forest',
  'gold',
  'gothic',
  'haunted',
  'ice',
  'industrial',
  'japanese',
  'jungle_temple',
  'kitchen',
  'laboratory',
  'leather',
  'musical',
  'neon',
  'obsidian',
  'origami',
  'painting',
  'paper',
  'patchwork',
  'pirate',
  'prehistoric',
  'racing_circuit',
  'retro_arcade',
  'rubber',
  'silver',
  'slime',
  'soap_bubbles',
  'space_station',
  'sports',
  'stained_glass',
  'steampunk',
  'toybox',
  'underwater',
  'western',
  'wood',
]);

/** A world with this choice gets another pack for each level. */
export const RANDOM_ASSET_PACK = 'random';

export const BASE_PACK = 'base';

/** The fields that say which art a community world shows. */
export interface CommunityPackWorld {
  isCommunity?: unknown;
  assetPack?: unknown;
  worldId?: string | number | null;
  id?: string | number | null;
}

/** "random" or a known pack; anything else becomes "base". */
export const normalizeCommunityAssetPack = (value: unknown): string =>
  value === RANDOM_ASSET_PACK || COMMUNITY_ASSET_PACKS.includes(value as string)
    ? (value as string)
    : BASE_PACK;

/** Where a community world's art lies. Outside a level, "random" shows the base art: previews stay the same. */
export function communityWorldAssetDir(world: CommunityPackWorld | null | undefined): string {
  const pack = normalizeCommunityAssetPack(world?.assetPack);
  return `assets/levels/community/${pack === RANDOM_ASSET_PACK ? BASE_PACK : pack}`;
}
