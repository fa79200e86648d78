/*
 * Maps each scene's index to the level it plays within its world. A fixed offset is tried first,
 * and the authored cells are searched for the scene's block only to see whether that level shows
 * it. The two lists and SCENE share one index, so they must keep the same order.
 */
import type { CampaignData, WorldEntry } from '../../campaign/campaign-data-types';
import type { BlockType } from '../../game/board/types';
import { campaignCellType } from '../../rules/authored-cell';
import {
  BLACK_HOLE_BLOCK_TYPE,
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  ICE_TYPE,
  LAVA_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../rules/block-table';

/** The scenes by what they show, in the order of the campaign's worlds. */
export const SCENE = {
  upgrade: 0,
  jackpot: 1,
  ice: 2,
  crate: 3,
  lava: 4,
  statue: 5,
  gear: 6,
  blackHole: 7,
} as const;

const LEVEL_OFFSETS: readonly number[] = [6, 3, 3, 0, 0, 1, 0, 8];

const BRICKS = [BRICK_BLOCK_TYPE, BRICK_DAMAGED_BLOCK_TYPE];
const SHOWCASE_TYPES: readonly (readonly BlockType[])[] = [
  BRICKS,
  BRICKS,
  [ICE_TYPE],
  [WOODEN_CRATE_BLOCK_TYPE],
  [LAVA_BLOCK_TYPE],
  [CURSED_STATUE_BLOCK_TYPE],
  [STEAMPUNK_GEAR_BLOCK_TYPE],
  [BLACK_HOLE_BLOCK_TYPE],
];

/** The scene's own level, unless only another one of the world has what the scene is about. */
export function preferredLevelOffset(
  world: Pick<WorldEntry, 'id' | 'worldId' | 'levels'>,
  sceneIndex: number,
  cells: CampaignData['cells'],
): number {
  const levels = world.levels ?? [];
  const wanted = SHOWCASE_TYPES[sceneIndex] ?? [];
  // Held within the world's levels: offset 8 in a world of eight levels becomes 7, and a world
  // without levels gives 0.
  const preferred = Math.min(LEVEL_OFFSETS[sceneIndex] ?? 0, Math.max(0, levels.length - 1));
  const showsScene = levels.map(({ id }) =>
    Object.values(cells?.[`${world.id ?? world.worldId}:${id}`] ?? {}).some((cell) =>
      wanted.includes(campaignCellType(cell)),
    ),
  );
  // With the block only in the levels at 1 and 4 and a preferred 7, the answer is 1. If no level
  // has it, the preferred one stays.
  return showsScene[preferred] || !showsScene.includes(true) ? preferred : showsScene.indexOf(true);
}
