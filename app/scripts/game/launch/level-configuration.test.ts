/*
 * Checks how the base tuning, a designer's level and the mode are merged into the record that play
 * reads, and how a session then applies that record to the board. configOf builds one record from
 * a partial level, and most tests compare only the fields they are about. Level 50 of the fallback
 * configs is the base throughout, so a value that equals it shows that the level had no say. The
 * last test runs a real session against recorded calls to check their order.
 */
import { expect, test } from 'vitest';
import { normalizeMusicTheme } from '../../audio/music-themes';
import type { LevelEntry, WorldEntry } from '../../campaign/campaign-data-types';
import { localizeContentText } from '../../i18n/content-text';
import { LEVEL_CONFIGS } from '../../rules/worlds/level-configs';
import { WORLD_DEFS } from '../../rules/worlds/world-defs';
import { normalizeFallMsForPlay } from '../piece/fall/fall-speed';
import type { OnlineWorldRun } from '../stage/world-run-content';
import { type ActiveLevelSessionDeps, createActiveLevelSession } from './active-level-session';
import {
  buildActiveLevelConfiguration,
  type DeathmatchLevelInput,
  type LevelConfigurationInputs,
  type SurvivalLevelInput,
} from './level-configuration';
import type { ActiveLevelConfig, LevelSecret } from './types';

/**
 * The stub normalizer hands out this same object for any truthy secret, so the tests see whether a
 * secret was asked for, not how one is cleaned up.
 */
const SECRET: LevelSecret = { pattern: [{ row: 13, col: 0, type: 1 }], rewards: [] };

const tools = {
  worldDefs: WORLD_DEFS,
  localizedContentText: (value: unknown) => localizeContentText(value, 'en'),
  localizedWorldText: ({ key }: { key?: string }) => `world ${key}`,
  levelDisplayName: ({ title }: LevelEntry, index: number) => String(title ?? `Level ${index + 1}`),
  officialLevelDisplayName: (_: WorldEntry, level: LevelEntry, index: number) =>
    String(level.title ?? `Level ${index + 1}`),
  normalizeMusicTheme,
  defaultSpecialChance: 10,
  // Numbers are rounded and kept within 0 to 100; what is no number, such as "abc", becomes the
  // default 10.
  clampSpecialChance(value: unknown) {
    const chance = Number(value);
    return Number.isFinite(chance) ? Math.min(100, Math.max(0, Math.round(chance))) : 10;
  },
  hintMaxLength: 64,
  normalizeFallMs: normalizeFallMsForPlay,
  normalizeSecret: (secret: unknown) => (secret ? SECRET : null),
};

/** What play reads of this level when it stands at the third place of the desert. */
function configOf(
  level: object | undefined,
  mode: Partial<LevelConfigurationInputs> = {},
  world: WorldEntry = { id: 2, key: 'desert' },
): ActiveLevelConfig {
  // Lets a test pass malformed fields, such as a width of "wide", that the type would refuse.
  const levelData = level as LevelEntry | undefined;
  const activeInfo = { wi: 1, li: 2, worldNum: 2, world, levelData, rawLevelData: levelData };
  const baseConfig = LEVEL_CONFIGS[49]!;
  return buildActiveLevelConfiguration({ ...tools, baseConfig, activeInfo, onlineWorld: null, ...mode })
    .activeLevelConfig;
}

// Each row is a level and what must come of it. A fall time of 0 counts as not given, while 1000
// and 40 are pulled to 500 and 63. A time of null is a value of its own and stays, but "soon"
// leaves the base time. timeUnlimited beats the 90000 beside it. The long hint loses its leading
// spaces before it is cut, so 64 letters remain.
test.each<[object, Partial<ActiveLevelConfig>]>([
  [{}, { boardCols: 8, maxTypes: 21, timeMs: LEVEL_CONFIGS[49]!.timeMs, specialSpawnChance: 10, hint: '' }],
  [{ fallMs: 0 }, { fallMs: normalizeFallMsForPlay(LEVEL_CONFIGS[49]!.fallMs) }],
  [{ fallMs: 1000 }, { fallMs: 500 }],
  [{ fallMs: 40 }, { fallMs: 63 }],
  [{ timeMs: null }, { timeMs: null }],
  [{ timeMs: 90000, timeUnlimited: true }, { timeMs: 0 }],
  [{ timeMs: 'soon' }, { timeMs: LEVEL_CONFIGS[49]!.timeMs }],
  [{ cols: 99 }, { boardCols: 12 }],
  [{ cols: 1 }, { boardCols: 3 }],
  [{ cols: 'wide' }, { boardCols: 8 }],
  [{ specialSpawnChance: 'abc' }, { specialSpawnChance: 10 }],
  [{ hint: `  ${'x'.repeat(70)}` }, { hint: 'x'.repeat(64) }],
  [{ title: 'Dunes' }, { id: '2.3', levelTitle: 'Dunes', worldName: 'world desert', musicTheme: 'desert' }],
])('a level with %o', (level, config) => {
  expect(configOf(level)).toMatchObject(config);
});

test('beyond the world data the base tuning holds', () => {
  // Without a place in the world data there is no designer's level either, so the width is the
  // base's 10 and not the 8 of a level that gives none.
  const config = configOf(undefined, { activeInfo: null });
  expect(config).toMatchObject({ id: LEVEL_CONFIGS[49]!.id, boardCols: 10, musicTheme: 'machine' });
  expect(config).not.toHaveProperty('levelTitle');
});

test('a world that names no theme of ours plays any', () => {
  // A theme that is present but unknown goes through the normalizer. The world's key serves as
  // theme only when the property is missing.
  expect(configOf({}, {}, { id: 9, key: 'mine', musicTheme: 'polka' }).musicTheme).toBe('random');
});

const survival = (level: number): SurvivalLevelInput => ({
  level,
  specials: { allowedSpecials: { bomb: true }, specialSpawnChance: 12, specialSpawnPercents: {} },
  fallMs: 400,
  initialTimeMs: 480000,
  name: 'Survival',
});

const deathmatch: DeathmatchLevelInput = {
  progression: {
    completedMinutes: 0,
    maxTypes: 9,
    allowedSpecials: {},
    specialSpawnPercents: {},
    speedPercent: 30,
  },
  fallMs: 208,
  specialChance: 25,
  worldRef: { musicTheme: 'deathmatch' },
};

test('only the official campaign has secrets', () => {
  const secretOf = (mode: object) => configOf({ secret: {} }, mode).secret;
  const online = (isCommunity?: boolean) => ({ onlineWorld: { isCommunity } as OnlineWorldRun });
  expect([secretOf({}), secretOf(online(false))]).toEqual([SECRET, SECRET]);
  // A world whose isCommunity is undefined gets no secret: only an explicit false marks an online
  // world as official.
  const others = [online(true), online(), { survival: survival(1) }, { deathmatch }];
  expect(others.map(secretOf)).toEqual([null, null, null, null]);
});

test('survival and deathmatch make the level their own', () => {
  const level = { cols: 10, maxTypes: 3, timeMs: 1000, hint: 'no' };
  // The variety follows the survival level, 8 types at level 1, 10 at 9 and 14 at 50, whatever the
  // 3 of the designer says.
  expect([1, 9, 50].map((at) => configOf(level, { survival: survival(at) }).maxTypes)).toEqual([8, 10, 14]);
  expect(configOf(level, { survival: survival(9) })).toMatchObject({
    id: 'survival',
    globalLevel: 1,
    level: 9,
    boardCols: 8,
    timeMs: 480000,
    hint: '',
  });
  // Deathmatch sets no width, so the designer's 10 columns stay, where survival goes back to 8.
  expect(configOf(level, { deathmatch })).toMatchObject({
    id: 'deathmatch',
    world: 'deathmatch',
    levelTitle: 'Death match',
    boardCols: 10,
    musicTheme: 'deathmatch',
    specialSpawnChance: 25,
  });
});

test('a match asks its rules for the time, and a duel brings its targets', () => {
  const targets = { points: 5000, combos: 3 };
  const versus = (missionsMode: string) => ({
    versus: {
      missionsMode,
      timeMinutes: 0,
      deathmatchTimeMinutes: 10,
      duelObjective: 'points',
      duelTargets: () => targets,
      // Answers 1 only for the very targets object that duelTargets returned. Otherwise it adds 1
      // to the time it is given, so 60001 proves that the level's 60000 arrived and that no
      // targets came with it.
      resolveTimeMs: (_: object, duel: object | null, timeMs: number | null) =>
        duel === targets ? 1 : timeMs! + 1,
    },
  });
  expect(configOf({ timeMs: 60000 }, versus('campaign')).timeMs).toBe(60001);
  expect(configOf({ timeMs: 60000 }, versus('duel')).timeMs).toBe(1);
});

test('a level resizes the board before it fills it, and leaves it alone when it only takes force', () => {
  const calls: string[] = [];
  let config: ActiveLevelConfig | undefined;
  // The answers that the session needs. What isn't listed here is recorded as a call by the proxy
  // below.
  const own: Partial<ActiveLevelSessionDeps> = {
    getLevelConfig: () => LEVEL_CONFIGS[49]!,
    activeWorldLevelInfo: () => null,
    onlineWorld: () => null,
    builder: () => tools,
    isInfernoMode: () => false,
    isDeathmatchMode: () => false,
    isSurvivalMode: () => false,
    isVersusMode: () => false,
    cols: () => 8,
    setActiveLevelConfig(next) {
      config = next;
    },
    gridHasSteampunkGear: () => true,
    buildConfiguration: undefined,
  };
  // The check is on the name, not the value: buildConfiguration is listed as undefined and so
  // reads as undefined, not as a recorder. A recorder notes its name and first argument, and the
  // trim drops the space when there is none.
  const deps = new Proxy(own, {
    get: (target, name: string) =>
      name in target
        ? target[name as keyof typeof target]
        : (value: unknown) => calls.push(`${name} ${value ?? ''}`.trim()),
  });
  const session = createActiveLevelSession(deps as ActiveLevelSessionDeps);
  session.apply({ resetBoard: true });
  // splice(0) also empties the log, so the last expectation sees the second apply alone. The board
  // is resized because the base wants 10 columns and cols() answers 8.
  expect(calls.splice(0)).toEqual([
    `setDropMs ${normalizeFallMsForPlay(LEVEL_CONFIGS[49]!.fallMs)}`,
    'resizeBoard 10',
    'resetLastPlacedColumn',
    'clearCurrent',
    'resetGrid',
    'placeFixedBricksForLevel',
    'resolveInitialBlockGravity',
    'updateGearIndicators',
    'applyBiome 7',
  ]);
  expect(config?.hasSteampunkGear).toBe(true);
  // The proxy reads its target anew at each access, so the session now finds a board that already
  // has the 10 columns.
  own.cols = () => 10;
  session.apply();
  expect(calls.map((call) => call.split(' ')[0])).toEqual(['setDropMs', 'applyBiome']);
});
