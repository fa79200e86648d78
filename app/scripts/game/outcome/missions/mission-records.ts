import type { BlockType } from '../../board/types';
import type { AuthoredMission, Mission, MissionKind, MissionLinkSize } from '../types';

/** A mission without its progress and its identity. */
type Goal = Pick<Mission, 'kind' | 'blockIdx' | 'linkSize' | 'comboSize' | 'team'>;

export interface MissionTable {
  /** Only what can be linked or collected stands in it, so a mission can't ask for a fixed obstacle. */
  blockDefs: { readonly length: number };
  blockIdToIndex(id: unknown): BlockType;
  nextUid(): number;
}

const LINK_SIZES: ReadonlySet<unknown> = new Set<MissionLinkSize>([
  'simple',
  'air',
  'double',
  'triple',
  'any',
]);
const LINK_KINDS: ReadonlySet<unknown> = new Set<MissionKind>(['simple', 'air', 'double', 'triple', 'any']);
const SMALLEST_COMBO = 2;
const LARGEST_COMBO = 10;

/** What a level asks for when it says nothing usable itself. */
export const DEFAULT_LEVEL_MISSIONS: readonly Readonly<Pick<Mission, 'kind' | 'count'>>[] = Object.freeze([
  { kind: 'simple', count: 15 },
  { kind: 'double', count: 2 },
  { kind: 'triple', count: 1 },
]);

const readInteger = (value: unknown): number => Number.parseInt(String(value), 10);

/** A link in the air always takes both partners, so it needs no mark for them. */
const teamMark = (authored: AuthoredMission, inTheAir: boolean): Pick<Mission, 'team'> =>
  authored.team === true && !inTheAir ? { team: true } : {};

function readBlockGoal(authored: AuthoredMission, table: MissionTable): Goal | null {
  const { blockIdx: block } = authored;
  // The editor stores a type number as a text of digits.
  const isId = typeof block === 'string' && !/^\d+$/.test(block);
  const blockIdx = isId ? table.blockIdToIndex(block) : Math.trunc(Number(block ?? NaN));
  if (!(blockIdx >= 0 && blockIdx < table.blockDefs.length)) return null;
  const linkSize = LINK_SIZES.has(authored.linkSize) ? (authored.linkSize as MissionLinkSize) : 'simple';
  return { kind: 'block', blockIdx, linkSize, ...teamMark(authored, linkSize === 'air') };
}

function readGoal(authored: AuthoredMission | null | undefined, table: MissionTable): Goal | null {
  if (!authored) return null;
  const { kind } = authored;
  if (kind === 'block') return readBlockGoal(authored, table);
  if (LINK_KINDS.has(kind)) return { kind: kind as MissionKind, ...teamMark(authored, kind === 'air') };
  if (kind !== 'combo') return null;
  const comboSize = readInteger(authored.comboSize);
  if (!(comboSize >= SMALLEST_COMBO && comboSize <= LARGEST_COMBO)) return null;
  return { kind, comboSize, ...teamMark(authored, false) };
}

export const normalizeMissionAssignee = (value: unknown): 'host' | 'guest' | '' =>
  value === 'host' || value === 'guest' ? value : '';

/** Whether one of two partners may own such a mission alone. */
export function missionSupportsAssignee(
  mission: Pick<Partial<AuthoredMission>, 'kind' | 'linkSize' | 'team'> | null | undefined,
): boolean {
  if (!mission || mission.team === true || mission.kind === 'air') return false;
  if (mission.kind === 'block') return mission.linkSize !== 'air';
  return mission.kind === 'combo' || LINK_KINDS.has(mission.kind);
}

/** Whether the player with this owner index may earn the mission. */
export function missionAssigneeAllowsOwner(
  mission: Pick<Mission, 'assignee'> | null | undefined,
  ownerIndex: number | null | undefined,
  { coop, hostPlayerIndex }: { coop: boolean; hostPlayerIndex: number },
): boolean {
  const assignee = normalizeMissionAssignee(mission?.assignee);
  if (!assignee) return true;
  if (!coop || (ownerIndex !== 0 && ownerIndex !== 1)) return false;
  return assignee === (ownerIndex === hostPlayerIndex ? 'host' : 'guest');
}

/** The missions of a level as they are played. What makes no sense is left out. */
export function normalizeLevelMissions(missions: unknown, table: MissionTable): Mission[] {
  if (!Array.isArray(missions)) return [];
  const playable: Mission[] = [];
  for (const authored of missions as (AuthoredMission | null)[]) {
    const goal = readGoal(authored, table);
    if (!authored || !goal) continue;
    const count = Math.max(1, readInteger(authored.count) || 1);
    const mission: Mission = { ...goal, count, completed: 0, _uid: table.nextUid() };
    const assignee = normalizeMissionAssignee(authored.assignee);
    if (assignee && missionSupportsAssignee(mission)) mission.assignee = assignee;
    playable.push(mission);
  }
  return playable;
}

export const defaultLevelMissions = (nextUid: () => number): Mission[] =>
  DEFAULT_LEVEL_MISSIONS.map((goal) => ({ ...goal, completed: 0, _uid: nextUid() }));
