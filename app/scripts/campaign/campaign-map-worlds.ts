import type { WorldDefinition } from '../rules/worlds/world-defs';
import type { CampaignData, WorldEntry } from './campaign-data-types';

/** A world as the map shows it and as every level count goes by it. */
export interface CampaignMapWorld extends Omit<WorldEntry, 'id' | 'name'> {
  id: number;
  name: string;
  levelCount: number;
  isCommunity?: boolean;
  /** The boss encounter, which has no levels. */
  finalEncounter?: boolean;
}

export interface MapWorldNames {
  getCampaignWorldDef(world: WorldEntry): WorldDefinition | null | undefined;
  localizedContentText(content: unknown): string;
  localizedWorldText(world: WorldDefinition): string;
}

const levelsOf = (world: WorldEntry | undefined): number =>
  Array.isArray(world?.levels) ? world.levels.length : 0;

/** One world for each definition, whatever the data leaves out. */
export function officialMapWorlds(
  worldDefs: readonly WorldDefinition[],
  levelsPerWorld: number,
  data: CampaignData | null | undefined,
  names: MapWorldNames,
): CampaignMapWorld[] {
  const dataWorlds = new Map<string, WorldEntry>();
  for (const world of data?.worlds ?? []) {
    const key = world && names.getCampaignWorldDef(world)?.key;
    if (key && !dataWorlds.has(key)) dataWorlds.set(key, world);
  }
  return worldDefs.map((definition) => {
    const world = dataWorlds.get(definition.key);
    // A plain text is in one language only; the game's own name is in all of them.
    const ownName = typeof world?.name === 'object' ? names.localizedContentText(world.name) : '';
    return {
      ...definition,
      ...world,
      id: definition.id,
      key: definition.key,
      assetKey: world?.assetKey || definition.key,
      name: ownName || names.localizedWorldText(definition),
      levelCount: levelsOf(world) || levelsPerWorld,
    };
  });
}

export const communityMapWorlds = (
  data: CampaignData | null | undefined,
  localizedContentText: (content: unknown) => string,
): CampaignMapWorld[] =>
  (data?.worlds ?? []).map((world, index) => ({
    ...world,
    id: index + 1,
    isCommunity: true,
    name: localizedContentText(world.name),
    levelCount: levelsOf(world),
  }));
