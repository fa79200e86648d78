/*
 * Checks how a running level number becomes a place in the campaign data, a board reference and a
 * base tuning, and which block types a secret pattern accepts. Each resolver is built from plain
 * data but with the real level and world tables behind it, so expected values such as '8.8' follow
 * those tables.
 */
import { expect, it } from 'vitest';
import {
  blockIdToIndex,
  blockIndexToId,
  isRandomEditorBlockType,
  NORMAL_BLOCK_COUNT,
} from '../rules/block-table';
import { isSecretPatternBlockType } from '../rules/secret-pattern-rule';
import { NON_DROPPABLE_SPECIAL_IDS, SPECIAL_SPAWN_WEIGHTS } from '../rules/special-spawn-odds';
import { LEVEL_CONFIGS, LEVELS_PER_WORLD } from '../rules/worlds/level-configs';
import { WORLD_DEFS } from '../rules/worlds/world-defs';
import type { CampaignData, LevelEntry } from './campaign-data-types';
import { createCampaignLevelResolver } from './level-resolver';

/**
 * Ids start at 0, so a level's id equals its index within its world.
 */
const levels = (count: number): LevelEntry[] => Array.from({ length: count }, (_, id) => ({ id }));

const resolver = (data: CampaignData | null, coop = false) =>
  createCampaignLevelResolver({
    getActiveWorldData: () => data,
    getCoopMode: () => coop,
    levelsPerWorld: LEVELS_PER_WORLD,
    levelConfigs: LEVEL_CONFIGS,
    worldDefs: WORLD_DEFS,
    localizedWorldText: ({ key }) => `the ${key}`,
  });

it('counts levels through worlds of any length', () => {
  const { activeWorldLevelInfo, campaignLevelKey } = resolver({
    worlds: [{ levels: levels(10) }, { levels: [] }, { id: 'x' }, { worldId: 'y', levels: levels(2) }],
  });
  const place = (globalLevel: number) => {
    const info = activeWorldLevelInfo(globalLevel);
    return info && [info.worldNum, info.li];
  };
  // World 1 takes levels 1 to 10 and the empty second world takes none. The third has no list and
  // counts as 8, so it takes 11 to 18, which leaves 19 and 20 for the fourth.
  expect([9, 10, 11, 18, 19, 20, 21].map(place)).toEqual([
    [1, 8],
    [1, 9],
    [3, 0],
    [3, 7],
    [4, 0],
    [4, 1],
    null,
  ]);
  // Level 11 has a place in world 3 but no entry there, so there is no board to refer to.
  expect(campaignLevelKey(11)).toBeNull();
  expect(campaignLevelKey(20)).toMatchObject({ worldId: 'y', levelId: 1 });
});

it('shows the number that a world has in the campaign while it is played on its own', () => {
  const data = { worlds: [{ _campaignWorldNum: 4, levels: levels(3) }] };
  expect(resolver(data).activeWorldLevelInfo(1)).toMatchObject({ worldNum: 4, wi: 0 });
});

it('lays the co-op variant over a level, and leaves the level as it is', () => {
  const missions = [{ kind: 'simple' as const, count: 3 }];
  const board = { '13,0': 'brick' };
  const level = { id: 'a', cols: 7, missions, coopMissions: [], coopConfig: { cols: 10, cells: board } };
  const data = { worlds: [{ levels: [level] }] };
  const stored = structuredClone(level);
  const together = resolver(data, true);
  // The empty coopMissions list doesn't replace the solo missions, while cols goes from 7 to 10.
  expect(together.activeWorldLevelInfo(1)?.levelData).toMatchObject({ id: 'a', cols: 10, missions });
  expect(together.campaignLevelKey(1)?.cells).toBe(board);
  expect(resolver(data).activeWorldLevelInfo(1)?.levelData).toBe(level);
  expect(level).toEqual(stored);
});

// Level 70 takes the last row yet keeps its own number; -3 is raised to 1, and a text that isn't a
// number becomes 1.
it.each([
  [70, { id: '8.8', globalLevel: 70, fallMs: 120 }],
  [-3, { id: '1.1', globalLevel: 1, worldName: 'the forest' }],
  ['soon', { id: '1.1', globalLevel: 1 }],
])('tunes level %s', (globalLevel, config) => {
  expect(resolver(null).levelConfig(globalLevel)).toMatchObject(config);
});

it('lets a secret be made of what falls', () => {
  const falls = (type: unknown) =>
    isSecretPatternBlockType(type, {
      isRandomEditorBlockType,
      normalBlockCount: NORMAL_BLOCK_COUNT,
      blockIndexToId,
      nonDroppableSpecialIds: NON_DROPPABLE_SPECIAL_IDS,
      specialSpawnWeights: SPECIAL_SPAWN_WEIGHTS,
    });
  expect([0, 20, blockIdToIndex('bomb'), blockIdToIndex('brick')].map(falls)).toEqual([
    true,
    true,
    true,
    true,
  ]);
  // A fraction can't be a block index, so 1.5 is refused along with the two named blocks.
  expect([blockIdToIndex('potion'), blockIdToIndex('random_standard'), 1.5].map(falls)).toEqual([
    false,
    false,
    false,
  ]);
});
