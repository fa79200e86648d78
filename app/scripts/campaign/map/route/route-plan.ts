import type { LevelEntry } from '../../campaign-data-types';
import type { CampaignMapWorld } from '../../campaign-map-worlds';

/** How much of a world the player can see: all, the next one's outline, or only that there is something. */
export type WorldSight = 'revealed' | 'dark' | 'mystery';

/** "world" is the world's own step; the others look the same in all worlds. */
export type StepArt = 'world' | 'placeholder' | 'dark' | 'mystery';

export interface RoutePlanInput {
  /** In the map's order, the boss encounter last. */
  worlds: readonly CampaignMapWorld[];
  levelsPerWorld: number;
  startOf(world: CampaignMapWorld): number;
  isPractice: boolean;
  /** An administrator sees every level as open. */
  unlockPreview: boolean;
  highestUnlocked: number;
  highestCompleted: number;
  /** The level that the map shows as the current one. */
  visualLevel: number;
  pawnLevel: number;
  selectedWorldId: number;
  /** In practice and in the preview, when a level is selected. */
  selectedLevel: number | null;
  ownsZiraroz: boolean;
}

export interface StepPlan {
  globalLevel: number;
  /** Within its world, from 1. */
  levelNumber: number;
  entry: LevelEntry;
  art: StepArt;
  revealedArt: StepArt;
  isComplete: boolean;
  isLocked: boolean;
  hasLock: boolean;
  isSelected: boolean;
  isPlayerLevel: boolean;
  /** The boss is selected, who has no steps: the pawn waits here unseen for the next selection. */
  keepsPawn: boolean;
}

export interface WorldPlan {
  world: CampaignMapWorld;
  sight: WorldSight;
  isLocked: boolean;
  /** The last creature isn't won yet, and the way to it isn't walked. */
  isFinalLegendPending: boolean;
  /** None for the boss encounter. */
  steps: StepPlan[];
}

/** A world's levels; one that doesn't list them has as many as it counts. */
function levelEntriesOf(world: CampaignMapWorld, levelsPerWorld: number): readonly LevelEntry[] {
  if (world.levels?.length) return world.levels;
  const count = world.levelCount || levelsPerWorld;
  return Array.from({ length: count }, (_, index) => ({ id: `${world.id}.${index + 1}` }));
}

function sightOf(position: number, current: number): WorldSight {
  if (position <= current) return 'revealed';
  return position === current + 1 ? 'dark' : 'mystery';
}

function artOf(sight: WorldSight, isLocked: boolean, revealedArt: StepArt, isPractice: boolean): StepArt {
  if (sight !== 'revealed') return sight;
  return isLocked && !isPractice ? 'dark' : revealedArt;
}

/** What the map shows of every world and every level. */
export function planRoute(input: RoutePlanInput): WorldPlan[] {
  const { worlds, isPractice, unlockPreview, visualLevel } = input;
  const selectsLevels = isPractice || unlockPreview;

  const holdsVisualLevel = (world: CampaignMapWorld): boolean => {
    const start = input.startOf(world);
    if (world.finalEncounter) return visualLevel === start;
    return visualLevel >= start && visualLevel < start + (world.levelCount || input.levelsPerWorld);
  };
  const current = Math.max(0, worlds.findIndex(holdsVisualLevel));
  const endOf = (world: CampaignMapWorld) =>
    input.startOf(world) + levelEntriesOf(world, input.levelsPerWorld).length - 1;
  const lastStep = Math.max(...worlds.map((world) => (world.finalEncounter ? 0 : endOf(world))));
  const completedThrough = isPractice ? input.highestCompleted : visualLevel - 1;

  return worlds.map((world, position) => {
    const start = input.startOf(world);
    const isBoss = Boolean(world.finalEncounter);
    const isBossBeaten = isBoss && input.ownsZiraroz;
    const sight = unlockPreview || isBossBeaten ? 'revealed' : sightOf(position, current);
    const isAhead = isPractice ? !isBoss && start > input.highestUnlocked : world.id > input.selectedWorldId;

    const planStep = (entry: LevelEntry, index: number): StepPlan => {
      const globalLevel = start + index;
      const isComplete = globalLevel <= completedThrough;
      const isLocked = selectsLevels
        ? !unlockPreview && globalLevel > input.highestUnlocked
        : position > current;
      const revealedArt = isPractice && isLocked ? 'placeholder' : 'world';
      return {
        globalLevel,
        levelNumber: index + 1,
        entry,
        art: artOf(sight, isLocked, revealedArt, isPractice),
        revealedArt,
        isComplete,
        isLocked,
        hasLock: isLocked && (selectsLevels || !isComplete),
        isSelected: globalLevel === input.selectedLevel,
        isPlayerLevel: globalLevel === input.pawnLevel,
        keepsPawn: selectsLevels && globalLevel === lastStep && input.pawnLevel > lastStep,
      };
    };

    return {
      world,
      sight,
      isLocked: isAhead && !unlockPreview && !isBossBeaten,
      isFinalLegendPending:
        isBoss && !input.ownsZiraroz && !unlockPreview && !isPractice && visualLevel < start,
      steps: isBoss ? [] : levelEntriesOf(world, input.levelsPerWorld).map(planStep),
    };
  });
}

const seconds = (value: number): string => `${value.toFixed(2)}s`;

/** Neighbouring steps bob out of step with each other. */
export const stepFloat = (globalLevel: number) => ({
  duration: seconds(3.6 + ((globalLevel * 7) % 9) * 0.18),
  delay: seconds(-((globalLevel * 11) % 23) * 0.17),
});
