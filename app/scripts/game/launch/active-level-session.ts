/*
 * Turns the run's present level into one configuration and puts it in force through the callbacks
 * in `deps`. The session keeps no level of its own: modes, tuning and worlds are asked for again
 * on every call. Resolving picks the boss encounter's own configuration or gathers the inputs of
 * the active modes for the builder. Applying then sets the record and fall speed, fits the board's
 * width, lays out the board if asked, and finishes with the biome. Renaming resolves the same way
 * but keeps only the two names.
 */
import type { CampaignLevelInfo } from '../../campaign/level-resolver';
import type {
  DeathmatchProgressionConfiguration,
  SurvivalSpecialConfiguration,
} from '../piece/spawn/spawn-mode-rules';
import type { WorldRef } from '../render/world-asset-resolver';
import type { OnlineWorldRun } from '../stage/world-run-content';
import {
  type BaseLevelConfig,
  buildActiveLevelConfiguration,
  type DuelTargets,
  type LevelConfiguration,
  type LevelConfigurationInputs,
  type LevelConfigurationTools,
  type PlacedLevelConfig,
  type VersusLevelInput,
  type VersusTimeRules,
} from './level-configuration';
import type { ActiveLevelConfig } from './types';

/** Everything is asked for when a level is applied. */
export interface ActiveLevelSessionDeps {
  /** The base tuning of the run's present level. */
  getLevelConfig(): BaseLevelConfig;
  activeWorldLevelInfo(globalLevel: number): CampaignLevelInfo | null;
  onlineWorld(): OnlineWorldRun | null;
  builder(): LevelConfigurationTools;
  buildConfiguration?(inputs: LevelConfigurationInputs): LevelConfiguration;

  isInfernoMode?(): boolean;
  /** The boss encounter makes its whole level itself. */
  infernoConfiguration(baseConfig: BaseLevelConfig): LevelConfiguration;
  infernoWorldRef(): WorldRef;

  isDeathmatchMode(): boolean;
  deathmatchProgression(elapsedSeconds: number): DeathmatchProgressionConfiguration;
  deathmatchSpeedToFallMs(percent: number): number;
  deathmatchSpecialChance(): number;
  deathmatchWorldRef: WorldRef & { musicTheme: string };

  isSurvivalMode(): boolean;
  survivalLevel(): number;
  survivalSpecialConfiguration(level: number): SurvivalSpecialConfiguration;
  survivalFallMs(level: number): number;
  survivalInitialTimeMs: number;
  survivalName(): string;
  survivalWorldRef: WorldRef;

  isVersusMode(): boolean;
  versusMissionsMode(): string;
  versusTimeMinutes(): number;
  deathmatchTimeMinutes(): number;
  versusDuelObjective(): string;
  versusDuelMissionTargets(config: PlacedLevelConfig): DuelTargets;
  resolveVersusTimeMs: VersusLevelInput['resolveTimeMs'];

  cols(): number;
  setActiveLevelConfig(config: ActiveLevelConfig): void;
  /** Milliseconds per cell. */
  setDropMs(fallMs: number): void;
  resizeBoard(cols: number): void;
  resetLastPlacedColumn(): void;
  clearCurrent(): void;
  resetGrid(): void;
  placeFixedBricksForLevel(): void;
  resolveInitialBlockGravity(): void;
  updateGearIndicators(): void;
  gridHasSteampunkGear(): boolean;
  applyBiome(world: WorldRef, globalLevel: number): void;
}

/** Puts the run's present level in force. */
export interface ActiveLevelSession {
  /** With `resetBoard` the level's own board takes the place of the present one. */
  apply(options?: { resetBoard?: boolean }): void;
  /** Gives the level its names in the language of now. It stays the same record: a start knows its level by it. */
  rename(level: ActiveLevelConfig): void;
}

export function createActiveLevelSession(deps: ActiveLevelSessionDeps): ActiveLevelSession {
  const { buildConfiguration = buildActiveLevelConfiguration } = deps;
  // The callback is optional, and a session without it counts as not being in inferno.
  const isInferno = (): boolean => deps.isInfernoMode?.() === true;

  function deathmatchInput() {
    // Asks for the progression at zero elapsed seconds, so the level starts at the opening speed.
    // The percentage is then converted to milliseconds per cell, the unit that setDropMs takes.
    const progression = deps.deathmatchProgression(0);
    return {
      progression,
      fallMs: deps.deathmatchSpeedToFallMs(progression.speedPercent),
      specialChance: deps.deathmatchSpecialChance(),
      worldRef: deps.deathmatchWorldRef,
    };
  }

  function survivalInput() {
    // Read once, so the specials and the fall time belong to the same level.
    const level = deps.survivalLevel();
    return {
      level,
      specials: deps.survivalSpecialConfiguration(level),
      fallMs: deps.survivalFallMs(level),
      initialTimeMs: deps.survivalInitialTimeMs,
      name: deps.survivalName(),
    };
  }

  function versusInput(): VersusLevelInput {
    const rules: VersusTimeRules = {
      missionsMode: deps.versusMissionsMode(),
      timeMinutes: deps.versusTimeMinutes(),
      deathmatchTimeMinutes: deps.deathmatchTimeMinutes(),
      duelObjective: deps.versusDuelObjective(),
    };
    // The two functions are passed on uncalled: the duel targets need a placed level
    // configuration, which doesn't exist yet at this point.
    return {
      ...rules,
      duelTargets: deps.versusDuelMissionTargets,
      resolveTimeMs: deps.resolveVersusTimeMs,
    };
  }

  function resolve(base: BaseLevelConfig): LevelConfiguration {
    // Returns before any other mode is asked, so inferno wins even if another mode flag is also
    // on.
    if (isInferno()) return deps.infernoConfiguration(base);
    // Each mode that is off is passed as null. Nothing here makes the modes exclude each other, so
    // with two of them on the builder receives both inputs.
    return buildConfiguration({
      ...deps.builder(),
      baseConfig: base,
      activeInfo: deps.activeWorldLevelInfo(base.globalLevel),
      onlineWorld: deps.onlineWorld(),
      deathmatch: deps.isDeathmatchMode() ? deathmatchInput() : null,
      survival: deps.isSurvivalMode() ? survivalInput() : null,
      versus: deps.isVersusMode() ? versusInput() : null,
    });
  }

  // The order counts. The grid is emptied before bricks are placed, gravity settles what was
  // placed, and the gears are looked for in the settled grid.
  function layOutBoard(config: ActiveLevelConfig): void {
    deps.resetLastPlacedColumn();
    deps.clearCurrent();
    deps.resetGrid();
    // Survival and inferno start without the level's fixed bricks, but still go through gravity
    // and the gear check.
    if (!deps.isSurvivalMode() && !isInferno()) deps.placeFixedBricksForLevel();
    deps.resolveInitialBlockGravity();
    deps.updateGearIndicators();
    // Written onto the same object that apply has already handed to setActiveLevelConfig, since
    // the answer is known only once the board is laid out.
    config.hasSteampunkGear = deps.gridHasSteampunkGear();
  }

  // Uses the same precedence for inferno as resolve, then deathmatch, then survival. The resolved
  // world counts only outside these modes, with the configuration's own world as the fallback.
  function worldRef({ activeWorld, config }: LevelConfiguration): WorldRef {
    if (isInferno()) return deps.infernoWorldRef();
    if (deps.isDeathmatchMode()) return deps.deathmatchWorldRef;
    if (deps.isSurvivalMode()) return deps.survivalWorldRef;
    return activeWorld ?? config.world;
  }

  return {
    apply({ resetBoard = false } = {}) {
      const base = deps.getLevelConfig();
      const level = resolve(base);
      const { activeLevelConfig, boardCols } = level;
      const isOtherWidth = deps.cols() !== boardCols;
      deps.setActiveLevelConfig(activeLevelConfig);
      deps.setDropMs(level.fallMs);
      // The width must be right before the layout below, which places bricks on it. A differing
      // width is corrected even when the board isn't being reset.
      if (isOtherWidth) deps.resizeBoard(boardCols);
      if (resetBoard) layOutBoard(activeLevelConfig);
      // Falls back to the base level only when the number is null or undefined, so a level 0 would
      // be kept.
      deps.applyBiome(worldRef(level), activeLevelConfig.globalLevel ?? base.globalLevel);
    },
    rename(level) {
      // Resolves the run's present level, whatever record is passed in, so the argument should be
      // that level's record. Score, board and speed are untouched because the rest of the result
      // is dropped.
      const { worldName, levelTitle } = resolve(deps.getLevelConfig()).activeLevelConfig;
      Object.assign(level, { worldName, levelTitle });
    },
  };
}
