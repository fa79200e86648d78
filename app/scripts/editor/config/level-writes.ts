import type { AuthoredMission } from '../../game/outcome/types';
import { _editorCloneJson, sameJson } from '../document/records';
import type { DesignMode, EditorLevel, EditorLevelSettings } from '../document/types';
import type { MissionField } from '../missions/level-lists';
import type { ConfigSpecials } from './model';

export function writeTimeLimit(variant: EditorLevelSettings, mode: DesignMode, timeMs: number): void {
  variant.timeMs = timeMs;
  // A co-op variant without the flag would inherit that of its level.
  if (mode === 'coop' && timeMs > 0) variant.timeUnlimited = false;
  else delete variant.timeUnlimited;
}

export function writeSpecials(variant: EditorLevelSettings, specials: ConfigSpecials): void {
  Object.assign(variant, _editorCloneJson(specials));
}

/** Outside the campaign nobody can edit the co-op list, so it follows for as long as it is a mere copy. */
export function writeMissions(
  level: EditorLevel,
  field: MissionField,
  missions: AuthoredMission[],
  { campaign }: { campaign: boolean },
): void {
  if (!campaign && level.coopMissions && sameJson(level.missions, level.coopMissions)) {
    level.coopMissions = _editorCloneJson(missions);
  }
  level[field] = missions;
}
