import { WORLD_DEFS } from './world-defs';

/** Levels that a world without a level list of its own counts. */
export const LEVELS_PER_WORLD = 8;

/** The base tuning of a level that the campaign data says nothing about. */
export interface FallbackLevelConfig {
  id: string;
  globalLevel: number;
  world: number;
  worldKey: string;
  worldName: string;
  level: number;
  /** As computed: play brings it into its own range. */
  fallMs: number;
  boardCols: number;
  timeMs: number;
  maxTypes: number;
}

const FINAL_LEVEL_TIME_MS = 210000;

function boardColumns(globalLevel: number): number {
  if (globalLevel < 20) return 8;
  return globalLevel < 44 ? 9 : 10;
}

export function createFallbackLevelConfigs(levelsPerWorld: number): readonly FallbackLevelConfig[] {
  return WORLD_DEFS.flatMap((world, w) =>
    Array.from({ length: levelsPerWorld }, (_, l) => {
      const level = l + 1;
      const globalLevel = w * levelsPerWorld + level;
      return {
        id: `${world.id}.${level}`,
        globalLevel,
        world: world.id,
        worldKey: world.key,
        worldName: world.name,
        level,
        fallMs: Math.max(120, 940 - 82 * w - 42 * l),
        boardCols: boardColumns(globalLevel),
        timeMs:
          level === levelsPerWorld
            ? FINAL_LEVEL_TIME_MS
            : Math.max(135000, 180000 - 5000 * w - 5000 * Math.max(0, level - 4)),
        maxTypes: 21,
      };
    }),
  );
}

export const LEVEL_CONFIGS = createFallbackLevelConfigs(LEVELS_PER_WORLD);
