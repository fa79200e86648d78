import type { MatchKind } from '../../../rules/link-scoring';
import type { BlockType } from '../../board/types';
import type { Mission } from '../types';

/** Players by their index in co-op. */
export type MissionOwners = ReadonlySet<number> | readonly number[] | null | undefined;

export type AssigneeAllowsOwner = (mission: Mission, ownerIndex: number | null | undefined) => boolean;

export interface MissionMatch {
  missions: readonly Mission[];
  size: number;
  blockTypeIdx: BlockType;
  /** The link was made between falling pieces. */
  airborne?: boolean;
  /** A secret pattern: only missions for links of any size take it. */
  secretMatch?: boolean;
  /** Whose landing began the cascade. */
  playerIndex?: number | null;
  coopOwnerIndexes?: MissionOwners;
  matchKind(size: number): MatchKind;
  blockIdToIndex(id: unknown): BlockType;
  assigneeAllowsOwner: AssigneeAllowsOwner;
  onProgress?(mission: Mission): void;
}

interface Candidate {
  mission: Mission;
  points: number;
  specificity: number;
  rank: number;
}

const RANK = { air: 0, triple: 1, double: 2, simple: 3, any: 4 } as const;
/** A large link does the work of several for a mission that takes any. */
const ANY_POINTS: Record<MatchKind, number> = { simple: 1, double: 2, triple: 3 };
/** A link in the air goes to the missions that only the air can serve, before all others. */
const AIRBORNE_DETOUR = 2;

const isComplete = ({ completed, count }: Mission): boolean => completed >= count;

function includesBothPlayers(owners: MissionOwners): boolean {
  const present: ReadonlySet<number> = owners instanceof Set ? owners : new Set(owners ?? []);
  return present.has(0) && present.has(1);
}

/** How well a mission fits a link of this kind, or null. A mission for a certain block comes first. */
function findFit(mission: Mission, kind: MatchKind, airborne: boolean): Candidate | null {
  const isBlock = mission.kind === 'block';
  const wanted = isBlock ? mission.linkSize : mission.kind;
  const specificity = isBlock ? 0 : 1;
  if (airborne && wanted === 'air') return { mission, points: 1, specificity, rank: RANK.air };
  const detour = specificity + (airborne ? AIRBORNE_DETOUR : 0);
  if (wanted === kind) return { mission, points: 1, specificity: detour, rank: RANK[kind] };
  if (wanted !== 'any') return null;
  return { mission, points: ANY_POINTS[kind], specificity: detour, rank: RANK.any };
}

/** Below 0 when `a` is to be credited rather than `b`. Among equals the first in the list stays. */
const compare = (a: Candidate, b: Candidate): number =>
  a.specificity - b.specificity ||
  a.rank - b.rank ||
  Number(Boolean(b.mission.team)) - Number(Boolean(a.mission.team));

/** Credits one link to the one mission that fits it best. True when that mission moved on. */
export function registerMissionMatchProgress(match: MissionMatch): boolean {
  const kind = match.matchKind(match.size);
  const type = match.blockIdToIndex(match.blockTypeIdx);
  const byTeam = includesBothPlayers(match.coopOwnerIndexes);

  const takesLink = (mission: Mission): boolean => {
    if (isComplete(mission) || !match.assigneeAllowsOwner(mission, match.playerIndex)) return false;
    if (mission.team && !byTeam) return false;
    const isBlock = mission.kind === 'block';
    if (match.secretMatch && (isBlock ? mission.linkSize : mission.kind) !== 'any') return false;
    return !isBlock || match.blockIdToIndex(mission.blockIdx) === type;
  };

  let best: Candidate | null = null;
  for (const mission of match.missions) {
    const candidate = takesLink(mission) ? findFit(mission, kind, Boolean(match.airborne)) : null;
    if (candidate && (!best || compare(candidate, best) < 0)) best = candidate;
  }
  if (!best) return false;
  const { mission, points } = best;
  mission.completed = Math.min(mission.count, mission.completed + points);
  match.onProgress?.(mission);
  return true;
}

export interface CascadeComboClaim {
  missions: readonly Mission[];
  comboCount: number;
  coopOwnerIndexes?: MissionOwners;
  triggerOwnerIndex?: number | null;
  normalizeComboSize(size: unknown): number;
  assigneeAllowsOwner: AssigneeAllowsOwner;
}

/** The combo mission that a cascade of this length earns: the most demanding one. */
export function highestPendingCascadeComboMission(claim: CascadeComboClaim): Mission | null {
  const reached = Math.max(0, Math.trunc(Number(claim.comboCount) || 0));
  const byTeam = includesBothPlayers(claim.coopOwnerIndexes);
  let best: Mission | null = null;
  let bestSize = 0;
  for (const mission of claim.missions) {
    if (mission.kind !== 'combo' || mission._removing || isComplete(mission)) continue;
    const size = claim.normalizeComboSize(mission.comboSize);
    if (size > reached || (mission.team && !byTeam)) continue;
    if (!claim.assigneeAllowsOwner(mission, claim.triggerOwnerIndex)) continue;
    if (size > bestSize || (size === bestSize && mission.team && !best?.team)) {
      best = mission;
      bestSize = size;
    }
  }
  return best;
}
