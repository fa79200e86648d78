/** The scenes take their blocks from the campaign's levels: whoever changes a level must not leave one empty. */
import { readFileSync } from 'node:fs';
import { expect, test, vi } from 'vitest';
import type { CampaignData } from '../../campaign/campaign-data-types';
import { createCursedStatueRules } from '../../game/blocks/statue/rules';
import { campaignCellType } from '../../rules/authored-cell';
import {
  blockIdToIndex,
  CURSED_STATUE_BLOCK_TYPE,
  isStandardType,
  LAVA_BLOCK_TYPE,
  SKULL_TYPE,
} from '../../rules/block-table';
import { createTrailerBoardSetup } from './board-setup';
import { preferredLevelOffset, SCENE } from './scene-table';
import { layGear, layIceRunway, layLinkOfFour, loadCrate, loadLava, loadStatues } from './showcases';
import type { StageBoard } from './stage-board';
import { emptyStage } from './stage-board.fixture';

/**
 * The path is relative to the working directory, so the tests must run from the project's root.
 */
const campaign: Required<CampaignData> = JSON.parse(readFileSync('app/data/campaign.json', 'utf8'));

/** The level that the scene plays, as it was drawn. */
function levelOf(scene: keyof typeof SCENE) {
  // The scene's number is also the index of its world in the campaign. A missing world, level or
  // cell list throws here and fails the test that asked for it.
  const world = campaign.worlds[SCENE[scene]]!;
  const level = world.levels![preferredLevelOffset(world, SCENE[scene], campaign.cells)]!;
  const stage = emptyStage(level.cols!);
  // Keys have the form "row,col"; places without a key stay empty on the stage.
  for (const [place, cell] of Object.entries(campaign.cells[`${world.id}:${level.id}`]!)) {
    const [row, col] = place.split(',').map(Number);
    stage.author(row!, col!, campaignCellType(cell));
  }
  return stage;
}

test.each([
  ['upgrade', (board: StageBoard) => layLinkOfFour(board, SKULL_TYPE)],
  ['jackpot', (board: StageBoard) => layLinkOfFour(board, blockIdToIndex('diamond'))],
  ['ice', layIceRunway],
  ['crate', loadCrate],
  ['gear', layGear],
] as const)('the %s scene finds its opening', (scene, lay) => {
  // No midgame band is laid here, so each opening must be found on the drawn blocks alone.
  expect(lay(levelOf(scene).board)).not.toBeNull();
});

test.each([
  ['lava', loadLava, LAVA_BLOCK_TYPE],
  ['statue', loadStatues, CURSED_STATUE_BLOCK_TYPE],
] as const)('the %s scene finds one to lay a block on', (scene, load, type) => {
  const { board, grid } = levelOf(scene);
  // Taken before the load, because the grid is changed in place and new blocks could not be told
  // from drawn ones afterwards.
  const drawn = new Set(grid.flat());
  load(board);
  const loads = [...board.find(type, board.cols)].flatMap(({ row, col }) => board.at(row - 1, col) ?? []);
  // One block is enough, but it must be new and of a standard type; a block the level already had
  // there doesn't count.
  expect(loads.some((cell) => !drawn.has(cell) && isStandardType(cell.type!))).toBe(true);
});

test('the last scene finds a black hole', () => {
  const { grid } = levelOf('blackHole');
  expect(grid.flat().map((cell) => cell?.kind)).toContain('black_hole');
});

// The expected values follow from the numbers given below: 30 minus a step of 5 is a heat of 25,
// and 30000 ms minus the lead of 1000 is 29000. The gear's 4 is one turn short of the full count.
test.each([
  ['lava', { _lavaHeat: 25 }],
  ['statue', { _curseActive: true, _curseElapsedMs: 29_000 }],
  ['gear', { _gearTurnCount: 4 }],
] as const)('the %s scene begins a moment before its mechanic acts', (scene, primed) => {
  const { grid, deps } = levelOf(scene);
  const setup = createTrailerBoardSetup({
    ...deps,
    getActiveWorldData: () => campaign,
    blackHoleField: { syncCores: vi.fn(), states: vi.fn() },
    // Here a cell without a kind counts as an ordinary block, for the gear as well as for the
    // lava.
    isStandardBlockCell: ({ kind }) => !kind,
    updateGearIndicators() {},
    cursedStatueCanWake: createCursedStatueRules({ ...deps, refreshTexture() {} }).canWake,
    cursedStatueCurseIntervalMs: () => 30_000,
    cursedStatueRefreshTexture() {},
    lavaHeatEligibleCell: ({ kind }) => !kind,
    lavaHeatBurnThreshold: () => 30,
    lavaHeatStepForCell: () => 5,
    setLavaHeatVisual() {},
  });
  // The same order as in a real scene: band, mechanic, priming. For the gear the mechanic step
  // lays nothing, so its load must come from the level or the band.
  setup.prepareMidgameBoard(SCENE[scene]);
  setup.prepareMechanicBoard(SCENE[scene]);
  setup.primeSceneMechanics();
  expect(grid.flat()).toContainEqual(expect.objectContaining(primed));
});
