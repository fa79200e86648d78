import { isRecord } from '../rules/is-record';
import type { FallbackLevelConfig } from '../rules/worlds/level-configs';
import type { WorldDefinition } from '../rules/worlds/world-defs';
import type {
  AuthoredBoard,
  CampaignData,
  LevelEntry,
  LevelSettings,
  WorldEntry,
} from './campaign-data-types';

/** Zero-based places in the data's world list and in that world's levels. */
export interface LevelPosition {
  wi: number;
  li: number;
}

export interface CampaignLevelInfo extends LevelPosition {
  /** The number shown to the player. */
  worldNum: number;
  world: WorldEntry;
  /** As played: the co-op variant in co-op. Absent when the world has no entry there. */
  levelData: LevelEntry | undefined;
  rawLevelData: LevelEntry | undefined;
}

/** Where a level's starting board is kept. */
export interface CampaignBoardReference {
  worldId: number | string | undefined;
  levelId: number | string | undefined;
  key?: string;
  cells: AuthoredBoard | undefined;
}

export interface CampaignLevelResolverDeps {
  getActiveWorldData(): CampaignData | null | undefined;
  getCoopMode(): boolean;
  levelsPerWorld: number;
  levelConfigs: readonly FallbackLevelConfig[];
  worldDefs: readonly WorldDefinition[];
  localizedWorldText(world: WorldDefinition): string;
}

export interface CampaignLevelResolver {
  activeWorldLevelInfo(globalLevel: number): CampaignLevelInfo | null;
  /** Null tells the board that no designer has laid this level out. */
  campaignLevelKey(globalLevel: number): CampaignBoardReference | null;
  /** The base tuning of a level; levels past the table take its last row. */
  levelConfig(globalLevel: unknown): FallbackLevelConfig;
}

export function campaignWorldLevelIndex(
  globalLevel: number,
  worlds: readonly (WorldEntry | null | undefined)[],
  levelsPerWorld: number,
): LevelPosition | null {
  let li = globalLevel - 1;
  for (let wi = 0; wi < worlds.length; wi++) {
    const levels = worlds[wi]?.levels;
    const count = Array.isArray(levels) ? levels.length : levelsPerWorld;
    if (li < count) return { wi, li };
    li -= count;
  }
  return null;
}

/** The level as it is played alone or, with `coop`, by two. The stored entry is never changed. */
export function campaignLevelVariant<T extends LevelEntry | null | undefined>(
  levelData: T,
  coop: boolean,
): T | LevelEntry {
  if (!levelData || !coop) return levelData;
  const coopConfig: LevelSettings | null = isRecord(levelData.coopConfig) ? levelData.coopConfig : null;
  const { coopMissions } = levelData;
  const missions = Array.isArray(coopMissions) && coopMissions.length ? coopMissions : levelData.missions;
  return { ...levelData, ...coopConfig, missions, coopMissions, coopConfig };
}

export function createCampaignLevelResolver(deps: CampaignLevelResolverDeps): CampaignLevelResolver {
  const { levelConfigs, worldDefs } = deps;

  function activeWorldLevelInfo(globalLevel: number): CampaignLevelInfo | null {
    const worlds = deps.getActiveWorldData()?.worlds;
    if (!Array.isArray(worlds)) return null;
    const position = campaignWorldLevelIndex(globalLevel, worlds, deps.levelsPerWorld);
    const world = position && worlds[position.wi];
    if (!world) return null;
    const rawLevelData = world.levels?.[position.li];
    const ownNumber = world._campaignWorldNum;
    return {
      ...position,
      worldNum: typeof ownNumber === 'number' && Number.isFinite(ownNumber) ? ownNumber : position.wi + 1,
      world,
      levelData: campaignLevelVariant(rawLevelData, deps.getCoopMode()),
      rawLevelData,
    };
  }

  function campaignLevelKey(globalLevel: number): CampaignBoardReference | null {
    const info = activeWorldLevelInfo(globalLevel);
    if (!info?.levelData) return null;
    const { world, levelData } = info;
    return {
      worldId: world.id ?? world.worldId,
      levelId: levelData.id,
      key: world.key,
      cells: levelData.cells,
    };
  }

  function levelConfig(globalLevel: unknown): FallbackLevelConfig {
    const requested = Math.max(1, Number(globalLevel) || 1);
    const row = levelConfigs[Math.min(levelConfigs.length, Math.floor(requested)) - 1]!;
    const definition = worldDefs.find((world) => world.key === row.worldKey);
    const worldName = definition ? deps.localizedWorldText(definition) : row.worldName;
    return { ...row, worldName, globalLevel: requested };
  }

  return { activeWorldLevelInfo, campaignLevelKey, levelConfig };
}
