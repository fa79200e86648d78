/*
 * Judges whether the missions and the secret of one level variant can be completed, and answers
 * with translation keys and values instead of finished text. A mission goes through judge, which
 * tests the partner rules first and then, for a block, the variety or the state of the special; it
 * yields one finding at most. The secret check asks for the same state for the specials in the
 * pattern.
 */
import {
  missionSupportsAssignee,
  normalizeMissionAssignee,
} from '../../game/outcome/missions/mission-records';
import type { AuthoredMission } from '../../game/outcome/types';
import { MATCHABLE_SPECIALS } from '../../rules/authored-cell-rules';
import {
  BLOCK_DEFS,
  type BlockDef,
  blockIdToIndex,
  NORMAL_BLOCK_COUNT,
  standardAppearanceRequiredCount,
} from '../../rules/block-table';
import type { DesignMode, EditorLevel } from '../document/types';
import { levelVariant } from '../document/variants';
import type { EditorMissionAvailability } from './availability';
import { missionBlockIndex, readVariety, secretSpecialIds, specialIdOf } from './demands';
import { isTeamMission, missionsOf } from './level-lists';

export interface ConsistencyIssue {
  level: EditorLevel;
  /** −1 when the position was not given. */
  levelIndex: number;
  /** Of the message's translation. */
  key: string;
  /**
   * Fills the placeholders of the message; empty when it has none.
   */
  values: Record<string, string | number>;
}

export interface EditorMissionConsistencyPorts {
  specialState: EditorMissionAvailability['specialMissionState'];
  blockLabel(def: BlockDef): string;
  /** As the board editor names a type; it knows the fixed obstacles too. */
  recentBlockLabel(type: number): string;
}

/** Finds what can't be completed in one variant of a level, from its data alone. */
export interface EditorMissionConsistency {
  levelMissionIssues(level: EditorLevel, levelIndex?: number, mode?: DesignMode): ConsistencyIssue[];
  /**
   * Takes a variant that is already resolved, unlike levelMissionIssues, which picks it from the
   * level by mode.
   */
  levelSecretIssues(variant: EditorLevel, levelIndex?: number): ConsistencyIssue[];
}

type Finding = Pick<ConsistencyIssue, 'key' | 'values'>;

const finding = (key: string, values: Finding['values'] = {}): Finding => ({ key, values });

function misusesPartners(mission: AuthoredMission, mode: DesignMode): boolean {
  const assigned = normalizeMissionAssignee(mission.assignee) !== '';
  // Co-op accepts an assignee if the mission supports one, so host on an any mission passes until
  // team is set as well. Single play accepts neither an assignee nor a team mission.
  return mode === 'coop' ? assigned && !missionSupportsAssignee(mission) : assigned || isTeamMission(mission);
}

export function createEditorMissionConsistency(
  ports: EditorMissionConsistencyPorts,
): EditorMissionConsistency {
  // A world check also covers levels that are not open, so the panel's tiles must not answer for
  // them.
  const storedState = (id: string, variant: EditorLevel) =>
    ports.specialState(id, variant, { preferPanel: false });

  function judgeBlock(type: number, variant: EditorLevel): Finding | null {
    const def = BLOCK_DEFS[type];
    if (!def) return finding('editor.inconsistentUnknownBlock');
    const block = ports.blockLabel(def);
    if (type < NORMAL_BLOCK_COUNT) {
      const required = standardAppearanceRequiredCount(type);
      // A variant without a variety counts as having the full one, so it can't fall short here.
      const configured = readVariety(variant.maxTypes);
      return required > configured
        ? finding('editor.inconsistentStandardBlock', { block, required, configured })
        : null;
    }
    const id = specialIdOf(def);
    // Covers specials that do fall but can't be matched, such as ice, as well as blocks that are
    // no spawnable special.
    if (!MATCHABLE_SPECIALS.has(id)) return finding('editor.inconsistentUnknownBlock');
    const { active, probability } = storedState(id, variant);
    // Tested before the probability, so an inactive special is reported as inactive whatever its
    // percentage is.
    if (!active) return finding('editor.inconsistentSpecialInactive', { block });
    return probability > 0 ? null : finding('editor.inconsistentSpecialProbability', { block });
  }

  function judge(mission: AuthoredMission | null, variant: EditorLevel, mode: DesignMode): Finding | null {
    if (!mission) return null;
    if (misusesPartners(mission, mode)) return finding('editor.inconsistentCoopMission');
    return mission.kind === 'block' ? judgeBlock(missionBlockIndex(mission), variant) : null;
  }

  return {
    levelMissionIssues(level, levelIndex = -1, mode = 'single') {
      const variant = levelVariant(level, mode, missionsOf);
      // A null finding becomes an empty list and vanishes; the rest keep the order of the
      // missions.
      return missionsOf(level, mode)
        .flatMap((mission) => judge(mission, variant, mode) ?? [])
        .map((found) => ({ level, levelIndex, ...found }));
    },
    // The ids come as a set, so a special used twice in the pattern gives one issue.
    levelSecretIssues: (variant, levelIndex = -1) =>
      [...secretSpecialIds(variant)].flatMap((id) => {
        const { active, probability } = storedState(id, variant);
        if (active && probability > 0) return [];
        const block = ports.recentBlockLabel(blockIdToIndex(id));
        return { level: variant, levelIndex, ...finding('editor.inconsistentSecretSpecial', { block }) };
      }),
  };
}
