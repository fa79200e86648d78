/*
 * Turns a level's mission list into the records that the game stores, for solo or cooperative
 * play. The list's length is checked first, then each entry gets its goal from its kind, and team
 * and assignee are added to that goal afterwards. Records are built from named fields, so others
 * in the package are dropped. The first broken rule throws, and the label says which level it
 * belongs to.
 */
import {
  missionSupportsAssignee,
  normalizeMissionAssignee,
} from '../../game/outcome/missions/mission-records';
import type { AuthoredMission } from '../../game/outcome/types';
import { MATCHABLE_SPECIALS } from '../../rules/authored-cell-rules';
import { blockIdToIndex, isStandardType } from '../../rules/block-table';
import { isRecord } from '../../rules/is-record';
import { LEVEL_RANGES, MAX_LEVEL_MISSIONS } from '../../rules/worlds/world-limits';
import { _editorJsonImportNumber, demand, type Fields, textOf } from './fields';

/** Each is a kind of mission, and a link that a block mission may ask for. */
const LINK_KINDS: readonly string[] = ['simple', 'air', 'double', 'triple', 'any'];

function comboMission(source: Fields, count: number, label: string, coop: boolean): AuthoredMission {
  const comboSize = _editorJsonImportNumber(source.comboSize, `${label} comboSize`, LEVEL_RANGES.comboSize);
  // Only the value true makes a team combo; a text such as "true" or a 1 is read as no team.
  const team = source.team === true;
  demand(coop || !team, `${label}: team combos are cooperative-only`);
  return { kind: 'combo', comboSize, ...(team && { team }), count };
}

function blockMission(source: Fields, count: number, label: string): AuthoredMission {
  // Both fields are compared as text, so the number 3 and "3" name the same block, and an absent
  // field becomes an empty text.
  const blockIdx = textOf(source.blockIdx);
  const linkSize = textOf(source.linkSize);
  demand(
    isStandardType(blockIdToIndex(blockIdx)) || MATCHABLE_SPECIALS.has(blockIdx),
    `${label}: block mission uses non-matchable block "${blockIdx}"`,
  );
  demand(LINK_KINDS.includes(linkSize), `${label}: invalid linkSize`);
  return { kind: 'block', blockIdx, linkSize, count };
}

function goalOf(source: Fields, label: string, coop: boolean): AuthoredMission {
  const count = _editorJsonImportNumber(source.count, `${label} mission count`, { min: 1 });
  const kind = textOf(source.kind);
  if (kind === 'combo') return comboMission(source, count, label, coop);
  if (kind === 'block') return blockMission(source, count, label);
  demand(LINK_KINDS.includes(kind), `${label}: invalid mission kind "${kind}"`);
  return { kind, count };
}

function _editorJsonImportMission(source: unknown, label: string, coop: boolean): AuthoredMission {
  demand(isRecord(source), `${label}: invalid mission`);
  const mission = goalOf(source, label, coop);
  // Air can be the mission's own kind or the link that a block mission asks for, and both follow
  // the same rules.
  const inTheAir = mission.kind === 'air' || mission.linkSize === 'air';
  demand(coop || !inTheAir, `${label}: air missions are cooperative-only`);

  if (source.team === true) {
    demand(coop, `${label}: team missions are cooperative-only`);
    demand(!inTheAir, `${label}: air missions are already cooperative`);
    mission.team = true;
  }
  // This comes after team is set because the support check looks at the finished mission: a team
  // mission with the assignee "host" is refused even in cooperative play.
  const assignee = normalizeMissionAssignee(source.assignee);
  if (assignee) {
    demand(
      coop && missionSupportsAssignee(mission),
      `${label}: player assignment is not available for this mission`,
    );
    mission.assignee = assignee;
  }
  return mission;
}

export function readMissions(list: unknown, label: string, { coop }: { coop: boolean }): AuthoredMission[] {
  demand(
    Array.isArray(list) && list.length >= 1 && list.length <= MAX_LEVEL_MISSIONS,
    `${label}: between 1 and ${MAX_LEVEL_MISSIONS} ${coop ? 'cooperative missions' : 'missions'} are required`,
  );
  return list.map((mission) => _editorJsonImportMission(mission, label, coop));
}
