import type { LevelCoverTitle } from './map-level-transition';
import type { WorldForLevel } from './types';

export interface LevelCoverTitleDeps {
  t(key: string): string;
  worldForLevel: WorldForLevel;
}

/** What the cover says of the level that is about to begin; nothing for one that no world has. */
export function levelCoverTitle(globalLevel: unknown, deps: LevelCoverTitleDeps): LevelCoverTitle | null {
  if (typeof globalLevel !== 'number' || !Number.isFinite(globalLevel)) return null;
  const { world, start } = deps.worldForLevel(globalLevel);
  if (!world) return null;
  if (world.finalEncounter) {
    return { world: 'INFERNO', level: deps.t('campaignWorlds.transitionFinalChallenge') };
  }
  return {
    world: deps.t('campaignWorlds.transitionWorld').replace('{world}', String(world.id)),
    level: deps.t('campaignWorlds.transitionLevel').replace('{level}', String(globalLevel - start + 1)),
  };
}
