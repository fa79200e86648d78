import {
  BASE_PACK,
  COMMUNITY_ASSET_PACKS,
  type CommunityPackWorld,
  RANDOM_ASSET_PACK,
} from '../../rules/worlds/asset-packs';

export * from '../../rules/worlds/asset-packs';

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
