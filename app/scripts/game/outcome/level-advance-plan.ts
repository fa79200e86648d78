import type { MatchChallenge } from '../../versus/level-advance-types';
import type { OnlineWorldRun } from '../stage/world-run-content';
import type { AdvancePlan } from './types';

export interface PracticeReturnContext {
  /** The practice goes through all levels of its world. */
  wholeWorld?: boolean;
  worldEndGlobalLevel?: number;
}

export interface LevelAdvanceSituation {
  /** The won level. In versus the one that the match counts. */
  level: number;
  practiceMode: boolean;
  practiceReturnContext: PracticeReturnContext | null | undefined;
  editorPlayMode: boolean;
  /** A world of the community or of the editor. */
  onlineWorld: Pick<OnlineWorldRun, 'data'> | null | undefined;
  versusMode: boolean;
  /** The campaign world of the level, from its first to its last global level. */
  versusWorld?: { start: number; end: number } | null;
  challenge?: MatchChallenge | null;
  campaignLevelCount(): number;
  finalEncounterEnabled?: boolean;
}

function planPractice(level: number, context: PracticeReturnContext | null | undefined): AdvancePlan {
  if (!context?.wholeWorld) return { practiceReturnReason: 'completed' };
  const end = context.worldEndGlobalLevel;
  if (typeof end === 'number' && Number.isFinite(end) && level < end) return { nextLevel: level + 1 };
  return { practiceReturnReason: 'world_completed' };
}

function planVersus({ level, versusWorld, challenge }: LevelAdvanceSituation): AdvancePlan {
  const world = challenge?.match?.world;
  const isRandom = world?.mode === 'random';
  const raceStart = world?.mode === 'campaign_race' ? world.startGlobalLevel : undefined;
  const { start, end } = versusWorld ?? { start: level, end: level };
  let versusLevel = isRandom ? 1 : level - start + 1;
  if (Number.isInteger(raceStart)) versusLevel = level - raceStart! + 1;
  return {
    nextLevel: level + 1,
    versusLevel,
    versusWorldEnd:
      world?.mode === 'campaign_race' ? versusLevel >= (world.levelCount ?? 0) : isRandom || level >= end,
    versusChallengeId: challenge?.id,
    versusRound: world?.round,
  };
}

/** A world whose data is missing counts as one level, so that its run can end. */
const countLevels = (world: Pick<OnlineWorldRun, 'data'>): number =>
  world.data?.worlds?.reduce((sum, { levels }) => sum + (levels?.length ?? 0), 0) || 1;

/** Where a won level leads. */
export function planMissionLevelAdvance(situation: LevelAdvanceSituation): AdvancePlan {
  const { level, onlineWorld, finalEncounterEnabled = true } = situation;
  if (situation.practiceMode) return planPractice(level, situation.practiceReturnContext);
  if (situation.editorPlayMode) return { editorReturn: true };
  if (situation.versusMode) return planVersus(situation);
  const levelCount = onlineWorld ? countLevels(onlineWorld) : situation.campaignLevelCount();
  if (level < levelCount) return { nextLevel: level + 1 };
  if (!onlineWorld && finalEncounterEnabled) return { nextLevel: levelCount + 1, infernoUnlock: true };
  return { gameComplete: true };
}
