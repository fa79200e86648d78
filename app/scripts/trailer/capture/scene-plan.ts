import type { CampaignMapWorld } from '../../campaign/campaign-map-worlds';
import type { TrailerScene } from '../trailer-types';

export interface ScenePlanDeps {
  levelsPerWorld: number;
  campaignMapWorlds(): readonly CampaignMapWorld[];
  worldDefinitions: readonly { key: string }[];
  /** Which of its world's levels the scene plays, counted from 0. */
  preferredLevelOffset(world: CampaignMapWorld, sceneIndex: number): number;
}

/** One scene for each world of the campaign; the final encounter stays a secret. */
export function planScenes(deps: ScenePlanDeps): TrailerScene[] {
  let firstLevel = 1;
  return deps
    .campaignMapWorlds()
    .slice(0, deps.worldDefinitions.length)
    .map((world, index) => {
      const levelCount = Math.max(1, world.levelCount > 0 ? world.levelCount : deps.levelsPerWorld);
      const globalLevel = firstLevel + Math.min(deps.preferredLevelOffset(world, index), levelCount - 1);
      firstLevel += levelCount;
      return { world, worldKey: deps.worldDefinitions[index]?.key || world.key, globalLevel };
    });
}
