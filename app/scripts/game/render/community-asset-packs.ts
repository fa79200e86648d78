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

const BASE_PACK = 'base';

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

/** Remembers which pack was drawn for the level being played. The world itself keeps "random". */
export interface CommunityLevelAssetSession {
  /** Draws a pack when the level is another one, or anew with `restart`. Answers the world as it is shown. */
  begin<World extends CommunityPackWorld>(
    world: World,
    levelKey?: string | number | null,
    options?: { restart?: boolean },
  ): World;
  /** The world with the drawn pack, or unchanged when none was drawn for it. */
  resolve<World extends CommunityPackWorld | null | undefined>(world: World): World;
  release(): void;
}

const drawsPack = (world: CommunityPackWorld | null | undefined): boolean =>
  world?.isCommunity === true && world.assetPack === RANDOM_ASSET_PACK;

const worldKey = (world: CommunityPackWorld): string => String(world.worldId || world.id || 'community');

export function createCommunityLevelAssetSession(
  random: () => number = Math.random,
): CommunityLevelAssetSession {
  let draw: { world: string; level: string; pack: string } | null = null;

  function resolve<World extends CommunityPackWorld | null | undefined>(world: World): World {
    if (!world || !draw || !drawsPack(world) || worldKey(world) !== draw.world) return world;
    return { ...world, assetPack: draw.pack };
  }

  return {
    resolve,
    begin(world, levelKey, { restart = false } = {}) {
      if (!drawsPack(world)) return world;
      const key = worldKey(world);
      const level = String(levelKey ?? 1);
      if (restart || draw?.world !== key || draw.level !== level) {
        const count = COMMUNITY_ASSET_PACKS.length;
        const index = Math.min(count - 1, Math.max(0, Math.floor(random() * count)));
        draw = { world: key, level, pack: COMMUNITY_ASSET_PACKS[index] ?? BASE_PACK };
      }
      return resolve(world);
    },
    release() {
      draw = null;
    },
  };
}
