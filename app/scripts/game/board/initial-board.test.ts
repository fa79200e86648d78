/*
 * Checks what the starting board of a level holds, by running the placer together with the
 * campaign cell maker on a grid of 14 rows and 8 columns. `startLevel` wires both to the same
 * grid, gives the cell maker fixed draws and logs each stream asked for, and the tests compare the
 * grid with small drawings of its lowest rows. The procedural bricks use the real seeded random.
 * The last group leaves boards aside and tests the weighted choice of random items.
 */
import { Object3D } from 'three';
import { describe, expect, it } from 'vitest';
import type { AuthoredBoard } from '../../campaign/campaign-data-types';
import {
  EDITOR_RANDOM_BLOCK_TYPES,
  EDITOR_RANDOM_ITEM_TYPES,
  EDITOR_RANDOM_ITEM_WEIGHTS,
} from '../../rules/block-catalog';
import {
  blockIdToIndex,
  blockIndexToId,
  configuredStandardTypes,
  ICE_TYPE,
  isFixedEditorBlockType,
  isHourglassType,
  POTION_TYPE,
} from '../../rules/block-table';
import { seededRandom } from '../../rules/seeded-random';
import { expectBoard } from './board-drawing.fixture';
import { createCampaignBoardCells } from './campaign-board-cells';
import { isObstacleKind, isRuntimeStructuralObstacleCell } from './cell-type';
import { createInitialBoardPlacer } from './initial-board-placer';
import { createRandomEditorItemSelector } from './random-editor-item';
import type { BoardCell, CellKind, Grid, SceneObject } from './types';

interface Level {
  /** Null: nobody has authored this level. */
  cells?: AuthoredBoard | null;
  /**
   * When given, the level's own cells are left out, so the placer has to look in the world data.
   */
  sharedCells?: AuthoredBoard;
  globalLevel?: number;
  level?: number;
  maxTypes?: number;
  deathmatch?: boolean;
  goggles?: boolean;
  /** What every random stream draws. */
  draw?: number;
}

/** Places a level's starting board with the real rules and plain makers of cells. */
function startLevel(options: Level) {
  // The defaults replace undefined only: `cells: null` stays null and stands for a level without
  // an entry.
  const { cells = {}, globalLevel = 1, level = 1, maxTypes = 21, draw = 0, goggles = false } = options;
  const grid: Grid = Array.from({ length: 14 }, () => new Array(8).fill(null));
  const draws: string[] = [];
  const scene: SceneObject[] = [];
  const shared = {
    cellPos: (row: number, col: number) => ({ x: col - 3.5, y: 6.5 - row }),
    applyPosTilt: () => {},
    addToScene: (object: SceneObject) => scene.push(object),
  };
  const isContainer = (cell: BoardCell) => cell.type === ICE_TYPE || isObstacleKind(cell.kind);
  // Takes the first type that is not excluded; with all excluded the first type comes back anyway,
  // and an empty list gives 0.
  const pick = (types: readonly number[], excludeTypes: Iterable<number>) => {
    const excluded = new Set(excludeTypes);
    return types.find((type) => !excluded.has(type)) ?? types[0] ?? 0;
  };
  const boardCells = createCampaignBoardCells({
    ...shared,
    rows: 14,
    columns: () => 8,
    grid: () => grid,
    createBlockGroup: () => new Object3D(),
    createFixedObstacleGroup: () => new Object3D(),
    mysteryCellData: (type, obj, { gravity, mysteryTarget }) => ({
      type,
      obj,
      gravity,
      kind: 'block',
      mysteryTargetType: blockIdToIndex(mysteryTarget ?? 'circle'),
    }),
    createFixedObstacleCell: (type, obj, { gravity, hiddenReward, brickColor }) => ({
      obj,
      kind: blockIndexToId(type).replace('_damaged', '') as CellKind,
      resistance: type === -3 ? 1 : 2,
      fixed: !gravity,
      gravity: gravity || undefined,
      ...(hiddenReward == null ? {} : { hiddenRewardType: blockIdToIndex(hiddenReward) }),
      ...(brickColor ? { brickColor } : {}),
    }),
    isHiddenRewardContainerCell: isContainer,
    applyHiddenRewardToBlockCell(cell, extras) {
      // The mere presence of the `hiddenReward` key turns the automatic goldbag off, even when its
      // value is null; so does the suppress flag.
      const automatic = 'hiddenReward' in extras || extras.suppressAutomaticHiddenReward ? null : 'goldbag';
      const reward = extras.hiddenReward ?? automatic;
      cell.hiddenRewardType = reward === null ? null : blockIdToIndex(reward);
    },
    reserveUniqueHiddenRewardType: () => {},
    uniqueHiddenRewards: new Set([POTION_TYPE]),
    secretGogglesAvailable: () => goggles,
    boardFlipInterval: (value) =>
      [30000, 60000, 90000].includes(value as number) ? (value as number) : null,
    // A draw of 0.5 gives index 1, thus 60000.
    chooseBoardFlipInterval: (random) => [30000, 60000, 90000][Math.floor(random() * 3)] ?? 0,
    setBoardFlipInterval: (object, intervalMs) => {
      object.userData.boardFlipIntervalMs = intervalMs;
    },
    applyGravity: () => draws.push('gravity'),
    gameplayRandomForEvent(domain, index) {
      // Logged when the stream is requested, not for each number, and every number drawn is the
      // same `draw`.
      draws.push(`${domain} ${index}`);
      return () => draw;
    },
    randomConfiguredStandardType: ({ excludeTypes }) => pick(configuredStandardTypes(maxTypes), excludeTypes),
    randomEditorItemType: ({ excludeTypes } = {}) => pick([POTION_TYPE, 27], excludeTypes ?? []),
    editorRandomTypePool: (type) => (type === -10 ? [-2] : [22, 21]),
    randomTypeFromPool: (pool, { excludeTypes }) => pick(pool, excludeTypes),
    editorBlocksMustNotTouch: (type) => type <= 22 || type === 37,
  });
  const prepared: unknown[] = [];
  createInitialBoardPlacer({
    ...shared,
    isDeathmatchMode: () => options.deathmatch ?? false,
    activeLevelConfig: () => ({ globalLevel, level }),
    // Null cells return null here, which sends the placer to the procedural bricks.
    campaignLevelKey: () =>
      cells && { worldId: 'w', levelId: 2, cells: options.sharedCells ? undefined : cells },
    activeWorldData: () => ({ cells: { 'w:2': options.sharedCells ?? {} } }),
    // Keeps the argument, so a call without a layout shows up as undefined.
    prepareUniqueHiddenRewardsForLevel: (layout) => prepared.push(layout),
    cols: () => 8,
    grid: () => grid,
    placeCampaignInitialCell: boardCells.placeCampaignInitialCell,
    resolveRandomInitialCell: boardCells.resolveRandomInitialCell,
    editorIsStructuralObstacleType: (type) => type === ICE_TYPE || isFixedEditorBlockType(type),
    isRuntimeStructuralObstacleCell,
    seededRandom,
    createFixedBrickGroup: () => new Object3D(),
    createBrickCell: (obj, resistance, extras) => ({ kind: 'brick', obj, resistance, ...extras }),
  }).place();
  return { grid, draws, scene, prepared, boardCells };
}

/**
 * Lists the taken slots as `row,col`, top row first, whatever stands in them.
 */
const kinds = (grid: Grid) =>
  grid.flatMap((slots, row) => slots.flatMap((cell, col) => (cell ? [`${row},${col}`] : [])));

describe('initial board of an authored level', () => {
  it("lays the designer's cells and nothing off the board or on a taken slot", () => {
    // Row 13 fills all eight columns, and row 12 takes an unknown name and the number 99, which
    // both still become cells. The last four entries are refused: a row too low, a column too far
    // right and two malformed keys.
    const { grid, scene, prepared } = startLevel({
      cells: {
        '13,0': 'diamond',
        '13,1': { type: 'brick', hiddenReward: 'goldbag', brickColor: 'nope' },
        '13,2': { type: 'ice', reward: 'goldbag' },
        '13,3': 'ice',
        '13,4': { type: 'ice' },
        '13,5': { type: 'mistery', mysteryTargetType: 'skull' },
        '13,6': { type: 'steel', gravity: true },
        '13,7': { type: 'lava', gravity: 'true' as never },
        '12,0': 'no_such_block',
        '12,1': 99,
        '14,0': 'skull',
        '3,8': 'skull',
        'x,1': 'skull',
        ',1': 'skull',
      },
    });
    expectBoard(
      grid,
      `
      a- Fl-     .      .      .      .     .  .
      b- #(Gb)   I(Gb)- I(Gb)- I()-   ?(S)- =! ~
    `,
    );
    // An unknown colour is dropped instead of stored.
    expect(grid[13]?.[1]).not.toHaveProperty('brickColor');
    expect(grid[13]?.every((cell) => cell?._authoredLevelCell)).toBe(true);
    expect(scene).toHaveLength(10);
    // From `cellPos` for row 13, column 0: 0 - 3.5 and 6.5 - 13.
    expect(scene[0]?.position).toMatchObject({ x: -3.5, y: -6.5 });
    expect(prepared).toHaveLength(1);
  });

  it('finds the layout in the world data when the level holds none', () => {
    expectBoard(startLevel({ sharedCells: { '13,0': 'circle' } }).grid, 'a- . . . . . . .');
  });

  it('starts empty on an empty layout and in deathmatch', () => {
    // An empty map is still a layout, so no procedural bricks appear.
    expect(kinds(startLevel({ cells: {} }).grid)).toEqual([]);
    const deathmatch = startLevel({ cells: { '13,0': 'circle' }, deathmatch: true });
    expect(kinds(deathmatch.grid)).toEqual([]);
    expect(deathmatch.prepared).toEqual([undefined]);
  });

  it('resolves placeholders from the bottom up, each beside what stands already', () => {
    // The key `12,0` comes before `13,0`, so only the sort by row makes the lower one settle
    // first; the upper then takes another type.
    const { grid, draws } = startLevel({
      maxTypes: 3,
      cells: {
        '12,0': 'random_standard',
        '13,0': 'random_standard',
        '13,2': 'brick',
        '12,2': 'random_block',
        '12,4': 'random_block',
        '13,6': 'random_item',
        '12,6': 'bomb',
        '11,6': 'random_special',
      },
    });
    // Steel falls with the brick below it, and holds its place on its own.
    expectBoard(
      grid,
      `
      .  . .  . . . S-  .
      h- . =! . = . B-  .
      b- . #  . . . Gb- .
    `,
    );
    expect(draws).toContain('initial-cell:-8:12:0 0');
  });

  it('allows one board flip clock, with an interval it knows', () => {
    // The second clock is refused and its slot stays empty. An interval of 5 is unknown, so one is
    // drawn for the first.
    const cells = { '13,1': { type: 'board_flip', boardFlipIntervalMs: 5 }, '13,3': 'board_flip' };
    const { grid, draws } = startLevel({ cells, draw: 0.5 });
    expectBoard(grid, '. Fl- . . . . . .');
    expect(grid[13]?.[1]?.obj.userData.boardFlipIntervalMs).toBe(60000);
    // Only the placed clock opens a stream; 105 is 13 * 8 + 1, its slot counted row by row.
    expect(draws).toEqual(['board-flip-initial 105']);
  });

  it('paints a random brick from its own stream', () => {
    const { grid, draws } = startLevel({
      cells: { '13,1': { type: 'brick', brickColor: 'random' } },
      draw: 0.99,
    });
    expect(grid[13]?.[1]?.brickColor).toBe('purple');
    expect(draws).toEqual(['initial-brick-color:13:1 0']);
  });

  it('withholds secret goggles that the player has not earned', () => {
    // The goggles appear in three ways: as a block, inside ice and behind a mystery block.
    // Withheld, they leave an empty slot, ice without a reward and a mystery block whose target
    // falls back to the circle.
    const cells = {
      '13,0': 'secret_goggles',
      '13,1': { type: 'ice', hiddenReward: 'secret_goggles' },
      '13,2': { type: 'mistery', mysteryTarget: 'secret_goggles' },
    };
    expectBoard(startLevel({ cells }).grid, '. I()- ?(a)- . . . . .');
    expectBoard(startLevel({ cells, goggles: true }).grid, 'Gg- I(Gg)- ?(Gg)- . . . . .');
  });

  it('lets an item without support drop, and leaves designed overhangs', () => {
    const { grid, draws, boardCells } = startLevel({
      cells: { '6,0': 'potion', '6,2': 'circle', '5,2': 'circle' },
    });
    // A separate step, which `place` does not run.
    boardCells.resolveInitialBlockGravity();
    // The potion has nothing below and falls. The circle at row 6 hangs in the air as designed,
    // and the one above rests on it, free to fall later.
    expect([grid[6]?.[0]?.gravity, grid[6]?.[2]?.gravity, grid[5]?.[2]?.gravity]).toEqual([
      true,
      false,
      true,
    ]);
    expect(draws).toEqual(['gravity']);
  });
});

describe('initial board of a level without a layout', () => {
  it('is the same on every play, with bricks in the middle rows', () => {
    const first = kinds(startLevel({ cells: null }).grid);
    // Level 1 asks for min(8, 2 + 0 + 0) = 2 bricks.
    expect(first).toHaveLength(2);
    expect(kinds(startLevel({ cells: null }).grid)).toEqual(first);
    for (const key of first)
      expect(Number(key.split(',')[0])).toSatisfy((row: number) => row >= 6 && row <= 9);
  });

  it('adds two bricks around the middle from the fifth level of a world', () => {
    const placed = kinds(startLevel({ cells: null, globalLevel: 5, level: 5 }).grid);
    expect(placed).toEqual(expect.arrayContaining(['8,3', '8,5']));
    // Three random bricks plus the two fixed ones make five at most; random ones may already stand
    // in the two slots, which leaves three.
    expect(placed.length).toBeGreaterThanOrEqual(3);
  });
});

describe('random items', () => {
  const selector = (timeMs: number | null, refused = -1) =>
    createRandomEditorItemSelector({
      weights: EDITOR_RANDOM_ITEM_WEIGHTS,
      types: EDITOR_RANDOM_ITEM_TYPES,
      levelTimeMs: () => timeMs,
      isHourglassType,
      isUnlimitedTimeMs: (ms) => !ms,
      isAllowedType: (type) => type !== refused,
    });

  it('follow the weights', () => {
    // With 110 as the sum of the weights, the first item ends at 10, so the draws just below and
    // above it differ. A draw of 1 still gives an item, and NaN falls back to the first.
    const item = selector(60000);
    const drawn = [0, 9.99 / 110, 10.01 / 110, 1, Number.NaN].map((draw) => item({ random: () => draw }));
    expect(drawn.map(blockIndexToId)).toEqual(['ice_boot', 'ice_boot', 'potion', 'card_upgrade', 'ice_boot']);
  });

  it('never add time to a level without a clock, nor a refused item', () => {
    const item = selector(null, POTION_TYPE);
    // Even steps across the range of draws, so that each allowed item comes up at least once.
    const drawn = new Set(Array.from({ length: 200 }, (_, i) => item({ random: () => i / 200 })));
    expect([...drawn].some(isHourglassType)).toBe(false);
    // The four that never come are the refused potion and the hourglasses.
    expect(drawn.size).toBe(EDITOR_RANDOM_ITEM_TYPES.length - 4);
    // With everything excluded, something allowed comes all the same.
    expect(item({ excludeTypes: EDITOR_RANDOM_ITEM_TYPES, random: () => 0.13 })).toBe(26);
  });

  it("may become any obstacle of the editor's pool", () => {
    expect(EDITOR_RANDOM_BLOCK_TYPES).toEqual([23, -1, -3, -2, -4, -5, -6, -7, -12]);
  });
});
