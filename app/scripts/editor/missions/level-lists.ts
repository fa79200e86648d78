import type { LevelEntry } from '../../campaign/campaign-data-types';
import type { AuthoredMission } from '../../game/outcome/types';
import { isRecord } from '../../rules/is-record';
import { _editorCloneJson } from '../document/records';
import type { DesignMode } from '../document/types';

export type MissionField = 'missions' | 'coopMissions';

export const missionFieldOf = (mode: DesignMode): MissionField =>
  mode === 'coop' ? 'coopMissions' : 'missions';

/** The level's own array, not a copy. Without a co-op list, co-op plays the single one. */
export function missionsOf(level: LevelEntry | null | undefined, mode: DesignMode): AuthoredMission[] {
  return [level?.[missionFieldOf(mode)], level?.missions].find(Array.isArray) ?? [];
}

/** Gives every level both lists. */
export function ensureWorldMissionModes<World extends { levels?: LevelEntry[] } | null | undefined>(
  world: World,
): World {
  const levels: LevelEntry[] = Array.isArray(world?.levels) ? world.levels : [];
  for (const level of levels.filter((entry) => isRecord(entry))) {
    if (!Array.isArray(level.missions)) level.missions = [];
    if (!Array.isArray(level.coopMissions)) level.coopMissions = _editorCloneJson(level.missions);
  }
  return world;
}

/** An air pair takes both partners by its nature, and carries no flag. */
export const isTeamMission = ({ kind, linkSize, team }: AuthoredMission): boolean =>
  team === true || kind === 'air' || (kind === 'block' && linkSize === 'air');
