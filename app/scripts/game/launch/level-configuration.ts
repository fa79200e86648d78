/*
 * Builds the configuration of the level about to be played by laying several sources over each
 * other. placeLevel first gives the base tuning its names and its place in the world. Then the
 * default rules, the designer's level, deathmatch and survival are spread in that order, so that a
 * later one wins wherever it sets a key. A match has its say about the time after that, and the
 * fall speed is normalized last, whoever set it.
 */
import type { MusicTheme } from '../../audio/music-themes';
import type { LevelEntry, WorldEntry } from '../../campaign/campaign-data-types';
import type { CampaignLevelInfo } from '../../campaign/level-resolver';
import type { NamedWorld } from '../../campaign/world-names';
import { MAX_BOARD_COLS, MIN_BOARD_COLS } from '../../rules/board-tuning';
import type { FallbackLevelConfig } from '../../rules/worlds/level-configs';
import type { WorldDefinition } from '../../rules/worlds/world-defs';
import type {
  DeathmatchProgressionConfiguration,
  SurvivalSpecialConfiguration,
} from '../piece/spawn/spawn-mode-rules';
import type { OnlineWorldRun } from '../stage/world-run-content';
import { survivalStandardTypes } from '../survival/survival-world';
import type { ActiveLevelConfig, LevelSecret } from './types';

/** The tuning of a level before its designer and the mode have their say. */
export type BaseLevelConfig = FallbackLevelConfig & { hint?: unknown };

/** The level as the world data places it, before its rules. */
export type PlacedLevelConfig = BaseLevelConfig & { musicTheme?: string; levelTitle?: string };

export interface DeathmatchLevelInput {
  /** The variety of the first minute. */
  progression: DeathmatchProgressionConfiguration;
  /**
   * Still goes through normalizeFallMs, like the fall time of a designer.
   */
  fallMs: number;
  specialChance: number;
  worldRef: { musicTheme: string };
}

export interface SurvivalLevelInput {
  level: number;
  specials: SurvivalSpecialConfiguration;
  fallMs: number;
  initialTimeMs: number;
  name: string;
}

/** What a match says about its time. */
export interface VersusTimeRules {
  /**
   * "duel" is the value that makes the builder ask for targets.
   */
  missionsMode: string;
  timeMinutes: number;
  deathmatchTimeMinutes: number;
  duelObjective: string;
}

export interface DuelTargets {
  points: number;
  combos: number;
}

/**
 * Carries the rules as its own fields, so the builder passes this same object as the first
 * argument of resolveTimeMs.
 */
export interface VersusLevelInput extends VersusTimeRules {
  duelTargets(config: PlacedLevelConfig): DuelTargets;
  /**
   * The time passed in is the merged one, after the level, deathmatch and survival. The targets
   * are null unless the match is a duel.
   */
  resolveTimeMs(rules: VersusTimeRules, targets: DuelTargets | null, campaignTimeMs: number | null): number;
}

export interface LevelConfigurationTools {
  worldDefs: readonly WorldDefinition[];
  /** The text of a record that carries its own languages. */
  localizedContentText(value: unknown): string;
  localizedWorldText(world: NamedWorld): string;
  levelDisplayName(level: LevelEntry, index: number): string;
  officialLevelDisplayName(world: WorldEntry, level: LevelEntry, index: number): string;
  normalizeMusicTheme(value: unknown): MusicTheme;
  defaultSpecialChance: number;
  clampSpecialChance(value: unknown): number;
  hintMaxLength: number;
  normalizeFallMs(value: unknown): number;
  /**
   * Gets the final width of the board, after the mode has set it, and not the one the designer
   * asked for.
   */
  normalizeSecret(secret: unknown, cols: number): LevelSecret | null;
}

export interface LevelConfigurationInputs extends LevelConfigurationTools {
  baseConfig: BaseLevelConfig;
  /** Null beyond the world data. */
  activeInfo: CampaignLevelInfo | null;
  /**
   * Decides between the two ways to name a level, whether official world names may step in, and
   * whether a secret is possible.
   */
  onlineWorld: OnlineWorldRun | null;
  deathmatch?: DeathmatchLevelInput | null;
  survival?: SurvivalLevelInput | null;
  versus?: VersusLevelInput | null;
}

export interface LevelConfiguration {
  activeLevelConfig: ActiveLevelConfig;
  activeWorld: WorldEntry | undefined;
  /**
   * The level as placed, before any rules: its fallMs and boardCols can differ from the two fields
   * beside it.
   */
  config: PlacedLevelConfig;
  fallMs: number;
  boardCols: number;
}

/** The columns of a level whose designer gave none. */
const DEFAULT_BOARD_COLS = 8;
const STANDARD_TYPES = 21;

const DEATHMATCH_NAMES = {
  id: 'deathmatch',
  world: 'deathmatch',
  worldKey: 'deathmatch',
  worldName: 'Death match',
  levelTitle: 'Death match',
  level: 1,
} as const;

/** Levels also come from other players: whatever is no width becomes the usual one. */
function authoredBoardCols(value: unknown): number {
  // Zero, null and text such as "wide" end as 0 or NaN, both falsy, and give 8. Real numbers are
  // rounded and held within the limits: 1 becomes 3 and 99 becomes 12.
  const cols = Math.round(Number(value));
  return cols ? Math.min(MAX_BOARD_COLS, Math.max(MIN_BOARD_COLS, cols)) : DEFAULT_BOARD_COLS;
}

function placeLevel(inputs: LevelConfigurationInputs): PlacedLevelConfig {
  const { baseConfig, activeInfo, onlineWorld, localizedContentText } = inputs;
  // Beyond the world data the base is returned as it is, so such a level has no levelTitle.
  if (!activeInfo) return baseConfig;
  const { world, wi, li, levelData } = activeInfo;

  // A function, so that the lookup only runs when the world brings no name of its own and isn't an
  // online one.
  const officialName = () => {
    // The key or the id is enough for a match. The id may come as text, hence the Number. A world
    // without a definition is named from its own record.
    const definition = inputs.worldDefs.find(({ id, key }) => key === world.key || id === Number(world.id));
    return inputs.localizedWorldText(definition ?? world);
  };
  const displayName = (level: LevelEntry) =>
    onlineWorld ? inputs.levelDisplayName(level, li) : inputs.officialLevelDisplayName(world, level, li);

  return {
    ...baseConfig,
    id: `${world.id || world.worldId || wi + 1}.${li + 1}`,
    world: activeInfo.worldNum,
    worldKey: String(world.key || world.id || world.worldId || baseConfig.worldKey),
    musicTheme: Object.hasOwn(world, 'musicTheme')
      ? inputs.normalizeMusicTheme(world.musicTheme)
      : world.key || baseConfig.worldKey,
    worldName: localizedContentText(world.name) || (!onlineWorld && officialName()) || baseConfig.worldName,
    levelTitle: levelData ? displayName(levelData) : '',
    level: li + 1,
  };
}

/** What the rules of a level are made of, whoever sets them. */
type LevelRules = Pick<
  ActiveLevelConfig,
  | 'fallMs'
  | 'boardCols'
  | 'timeMs'
  | 'maxTypes'
  | 'allowedSpecials'
  | 'specialSpawnChance'
  | 'specialSpawnPercents'
  | 'hint'
>;

/**
 * Sets a key only when the level has a usable value, since the result is spread over the defaults
 * and an undefined would wipe them out. Width and hint are the exception: they are set for every
 * level, so the empty level {} gets 8 columns even if its base has 10.
 */
function authoredRules(
  level: LevelEntry,
  inputs: LevelConfigurationInputs,
  hintText: (hint: unknown) => string,
): Partial<LevelRules> {
  const { timeMs, allowedSpecials, specialSpawnPercents } = level;
  const rules: Partial<LevelRules> = {
    boardCols: authoredBoardCols(level.cols),
    hint: hintText(level.hint),
  };
  // Zero counts as not given and leaves the base speed.
  if (level.fallMs) rules.fallMs = level.fallMs;
  // Null is taken over as it is. Number.isFinite converts nothing, so text such as "soon" or a
  // missing time leaves the base time.
  if (timeMs === null || Number.isFinite(timeMs)) rules.timeMs = timeMs;
  // Has to come after the line above, so that the flag beats a time given beside it: 90000 with
  // timeUnlimited ends as 0.
  if (level.timeUnlimited === true) rules.timeMs = 0;
  if (allowedSpecials) rules.allowedSpecials = allowedSpecials;
  if (level.maxTypes != null) rules.maxTypes = level.maxTypes;
  if (level.specialSpawnChance != null) {
    rules.specialSpawnChance = inputs.clampSpecialChance(level.specialSpawnChance);
  }
  if (specialSpawnPercents && typeof specialSpawnPercents === 'object') {
    rules.specialSpawnPercents = specialSpawnPercents;
  }
  return rules;
}

/**
 * Leaves out boardCols and timeMs, which therefore stay as the level or the base set them.
 */
function deathmatchRules({ progression, fallMs, specialChance }: DeathmatchLevelInput): Partial<LevelRules> {
  const { maxTypes, allowedSpecials, specialSpawnPercents } = progression;
  return {
    fallMs,
    maxTypes,
    allowedSpecials,
    specialSpawnPercents,
    specialSpawnChance: specialChance,
    hint: '',
  };
}

/**
 * Replaces the designer's width, time, speed, variety and hint. The named keys follow the spread,
 * so they would also win over equal names in specials.
 */
function survivalRules(survival: SurvivalLevelInput): Partial<LevelRules> {
  return {
    ...survival.specials,
    fallMs: survival.fallMs,
    boardCols: DEFAULT_BOARD_COLS,
    timeMs: survival.initialTimeMs,
    maxTypes: survivalStandardTypes(survival.level),
    hint: '',
  };
}

/** Merges the base tuning, the designer's level and the mode into the one record that play reads. */
export function buildActiveLevelConfiguration(inputs: LevelConfigurationInputs): LevelConfiguration {
  const { activeInfo, onlineWorld, deathmatch, survival, versus } = inputs;
  const config = placeLevel(inputs);
  const level = activeInfo?.levelData;
  // Trims before it cuts, so that leading spaces use up none of the allowed length.
  const hintText = (hint: unknown) => inputs.localizedContentText(hint).trim().slice(0, inputs.hintMaxLength);

  // Order is precedence here: each later spread overrides the keys it has. A mode that is null or
  // missing spreads nothing.
  const rules: LevelRules = {
    fallMs: config.fallMs,
    boardCols: config.boardCols,
    timeMs: config.timeMs,
    maxTypes: STANDARD_TYPES,
    allowedSpecials: null,
    specialSpawnChance: inputs.defaultSpecialChance,
    specialSpawnPercents: null,
    hint: hintText(config.hint),
    ...(level && authoredRules(level, inputs, hintText)),
    ...(deathmatch && deathmatchRules(deathmatch)),
    ...(survival && survivalRules(survival)),
  };
  // Runs after the merge, because the match works from the time that the level ended up with.
  if (versus) {
    const targets = versus.missionsMode === 'duel' ? versus.duelTargets(config) : null;
    rules.timeMs = versus.resolveTimeMs(versus, targets, rules.timeMs);
  }
  // One pass for all sources, which is why authoredRules can take a designer's value unchecked:
  // 1000 ends as 500 and 40 as 63.
  rules.fallMs = inputs.normalizeFallMs(rules.fallMs);

  // A secret belongs to the official campaign, also while its editor tries it out.
  const mayHaveSecret = !deathmatch && !survival && (!onlineWorld || onlineWorld.isCommunity === false);
  // The rules follow config, so that they override the base values of the same names. Survival's
  // names come last and replace those of the placed level, but the music theme is worked out from
  // config and stays that of the placed world, not of "forest".
  const activeLevelConfig: ActiveLevelConfig = {
    ...config,
    ...(deathmatch && DEATHMATCH_NAMES),
    musicTheme: deathmatch?.worldRef.musicTheme ?? (config.musicTheme || config.worldKey),
    ...rules,
    secret: mayHaveSecret ? inputs.normalizeSecret(level?.secret, rules.boardCols) : null,
    ...(survival && {
      id: 'survival',
      world: 1,
      worldKey: 'forest',
      worldName: survival.name,
      levelTitle: '',
      level: survival.level,
      globalLevel: 1,
      survival: true,
    }),
  };
  return {
    activeLevelConfig,
    activeWorld: activeInfo?.world,
    config,
    fallMs: rules.fallMs,
    boardCols: rules.boardCols,
  };
}
