import { blockIdToIndex } from '../../rules/block-table';
import type { BlockType } from '../board/types';
import type { Mission } from '../outcome/types';
import type { BotSimulatedMatch, BotSimulationResult } from './board-simulation';

/** A pending mission for a double or triple link. */
export interface LargeLinkGoal {
  /** Exactly 3 cells, or 4 and more. */
  size: 3 | 4;
  /** The block it asks for; absent when any will do. */
  missionType?: BlockType;
}

/** What a landing brings, without the links that would spoil a plan. */
export type BotPrediction = Pick<BotSimulationResult, 'matches' | 'lethal' | 'waves'>;

export const isPendingMission = ({ completed, count, _removing }: Mission): boolean =>
  !_removing && completed < count;

/** The kind of link that a mission asks for. */
const linkKind = ({ kind, linkSize }: Mission): string | undefined => (kind === 'block' ? linkSize : kind);

export const missionAsksFor = (mission: Mission, type: BlockType): boolean =>
  mission.kind === 'block' && blockIdToIndex(mission.blockIdx) === type;

export function adminBotActiveLargeLinkGoals(missions: readonly Mission[]): LargeLinkGoal[] {
  return missions.filter(isPendingMission).flatMap((mission): LargeLinkGoal[] => {
    const kind = linkKind(mission);
    if (kind !== 'double' && kind !== 'triple') return [];
    const size = kind === 'double' ? 3 : 4;
    return [mission.kind === 'block' ? { size, missionType: blockIdToIndex(mission.blockIdx) } : { size }];
  });
}

const servesGoal = ({ missionType }: LargeLinkGoal, type: BlockType): boolean =>
  missionType === undefined || missionType === type;

/** The goals that a block of this type can serve. */
export const adminBotPendingLargeLinkGoals = (
  goals: readonly LargeLinkGoal[],
  type: BlockType,
): LargeLinkGoal[] => goals.filter((goal) => servesGoal(goal, type));

export const adminBotHasPendingSimpleGoal = (missions: readonly Mission[], type: BlockType): boolean =>
  missions.some(
    (mission) =>
      isPendingMission(mission) &&
      linkKind(mission) === 'simple' &&
      (mission.kind !== 'block' || missionAsksFor(mission, type)),
  );

export function adminBotLargeGoalMatches(
  goal: LargeLinkGoal,
  { size, type }: Pick<BotSimulatedMatch, 'size' | 'type'>,
): boolean {
  return servesGoal(goal, type) && (goal.size === 3 ? size === 3 : size >= 4);
}

/** While a triple link is asked for, one that has none of its shapes doesn't count: it wastes the blocks. */
export function adminBotPredictionForStrategy(
  { matches, lethal, waves }: BotSimulationResult,
  goals: readonly LargeLinkGoal[],
): BotPrediction {
  const isWasted = ({ size, type, tripleTemplate }: BotSimulatedMatch) =>
    size >= 4 && tripleTemplate === null && goals.some((goal) => goal.size === 4 && servesGoal(goal, type));
  return { matches: matches.filter((match) => !isWasted(match)), lethal, waves };
}
