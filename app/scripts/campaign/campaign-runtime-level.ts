/*
 * Supplies the active level session with what it reads and what it changes. The session gets the
 * base config from the resolver, asks which mode is on, and takes that mode's values from the
 * matching group of functions. It then writes the result back through the setters and board
 * functions at the end. Nearly all of these are functions that look at the api when called, so one
 * session serves through changes of level, mode and rules.
 */
import { normalizeMusicTheme } from '../audio/music-themes';
import { type ActiveLevelSession, createActiveLevelSession } from '../game/launch/active-level-session';
import { normalizeFallMsForPlay } from '../game/piece/fall/fall-speed';
import type { WorldRunContent } from '../game/stage/world-run-content';
import { SURVIVAL_INITIAL_TIME_MS, SURVIVAL_WORLD_REF } from '../game/survival/survival-world';
import { infernoWorldAfter } from '../inferno/inferno-world';
import { resolveVersusTimeMs } from '../rules/versus/versus-level-time';
import { WORLD_DEFS } from '../rules/worlds/world-defs';
import type { CampaignRuntimeParts, CampaignRuntimePorts } from './campaign-runtime-parts';
import type { CampaignLevelResolver } from './level-resolver';
import type { CampaignLevelTitles } from './level-titles';

/** How fast the boss encounter begins, in percent of the fastest fall. */
const INFERNO_INITIAL_SPEED_PERCENT = 30;

/** Joins the level in force to the campaign, the modes and the board. */
export function createCampaignLevelSession(
  api: CampaignRuntimePorts,
  parts: CampaignRuntimeParts,
  {
    content,
    resolver,
    titles,
  }: { content: WorldRunContent; resolver: CampaignLevelResolver; titles: CampaignLevelTitles },
): ActiveLevelSession {
  // Worked out from the current map at every call, because the worlds it follows change with the
  // campaign data.
  const infernoWorld = () => infernoWorldAfter(api.getCampaignMapWorlds());

  return createActiveLevelSession({
    getLevelConfig: () => resolver.levelConfig(api._runProgress.level),
    activeWorldLevelInfo: resolver.activeWorldLevelInfo,
    onlineWorld: () => content.onlineWorld,
    // Made anew whenever it is asked for, so it picks up the text functions and limits that the
    // api holds at that time.
    builder: () => ({
      worldDefs: WORLD_DEFS,
      localizedContentText: api.localizedContentText,
      localizedWorldText: api.localizedWorldText,
      levelDisplayName: titles.displayName,
      officialLevelDisplayName: titles.officialDisplayName,
      normalizeMusicTheme,
      defaultSpecialChance: api.DEFAULT_SPECIAL_SPAWN_CHANCE_PERCENT,
      clampSpecialChance: api.clampSpecialSpawnChancePercent,
      hintMaxLength: api.LEVEL_HINT_MAX_LENGTH,
      normalizeFallMs: normalizeFallMsForPlay,
      normalizeSecret: api._normalizeLevelSecret,
    }),

    isInfernoMode: () => api._runMode.inferno,
    infernoConfiguration(base) {
      const world = infernoWorld();
      // The boss encounter takes the number after the last campaign level: with 64 levels it is
      // 65. It therefore moves when the campaign data has more or fewer levels.
      const config = parts.infernoLevelConfiguration(
        base,
        api.campaignTotalLevels() + 1,
        parts.infernoFallMs(INFERNO_INITIAL_SPEED_PERCENT),
        world,
      );
      // The fall time and the width are handed over beside the config but taken from it, so the
      // two can't differ.
      const { fallMs, boardCols } = config;
      return { activeLevelConfig: config, activeWorld: world, config, fallMs, boardCols };
    },
    infernoWorldRef: infernoWorld,

    isDeathmatchMode: () => api._isDeathmatchMode(),
    deathmatchProgression: (elapsedSeconds) => api._deathmatchProgressionConfiguration(elapsedSeconds),
    deathmatchSpeedToFallMs: (percent) => api._deathmatchSpeedPercentToFallMs(percent),
    deathmatchSpecialChance: () => api._versusRules.deathmatchSpecialChance,
    // A getter, so the world is read from the api when it is used and not when this object is
    // built. Spreading or copying the object would fix the value at that moment.
    get deathmatchWorldRef() {
      return api.DEATHMATCH_WORLD_REF;
    },

    isSurvivalMode: () => api._runMode.survival,
    survivalLevel: () => api._survivalProgress.level,
    survivalSpecialConfiguration: (level) => api._survivalSpecialConfiguration(level),
    survivalFallMs: (level) => api._survivalFallMs(level),
    survivalInitialTimeMs: SURVIVAL_INITIAL_TIME_MS,
    survivalName: () => api.t('survival.name'),
    survivalWorldRef: SURVIVAL_WORLD_REF,

    isVersusMode: () => api._runMode.versus,
    versusMissionsMode: () => api._versusRules.missionsMode,
    versusTimeMinutes: () => api._versusRules.timeMinutes,
    deathmatchTimeMinutes: () => api._versusRules.deathmatchTimeMinutes,
    versusDuelObjective: () => api._versusRules.duelObjective,
    versusDuelMissionTargets: (config) => api._versusDuelMissionTargets(config),
    resolveVersusTimeMs,

    cols: () => api._boardDimensions.cols,
    // The run progress is where the rest of the campaign reads the config in force, such as the
    // endgame statistics and the renaming of levels.
    setActiveLevelConfig(config) {
      api._runProgress.activeLevelConfig = config;
    },
    setDropMs(fallMs) {
      api._gameplayTiming.dropMs = fallMs;
    },
    // The width must be stored first. The two calls after it are given no width, so they would
    // otherwise run while the board still has the old one.
    resizeBoard(cols) {
      api._boardDimensions.cols = cols;
      api.buildGridVisuals();
      api.onResize();
    },
    resetLastPlacedColumn() {
      // No column has the number -1, so a new level starts without a last placed column from the
      // one before.
      api._boardLevelState.lastPlacedCol = -1;
    },
    // The functions from here on only pass the call to the api. Their order at run time is up to
    // the level session, not to their order here.
    clearCurrent: () => api.clearCurrent(),
    resetGrid: () => api.resetGrid(),
    placeFixedBricksForLevel: () => api.placeFixedBricksForLevel(),
    resolveInitialBlockGravity: () => api._resolveInitialBlockGravity(),
    updateGearIndicators: () => api._updateGearIndicators(),
    gridHasSteampunkGear: () => api._gridHasFixedObstacleType('steampunk_gear'),
    applyBiome: (world, globalLevel) => api.applyBiome(world, globalLevel),
  });
}
