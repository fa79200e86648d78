import {
  BLOCK_BASE_ASSET,
  CURSED_STATUE_ASSET,
  CURSED_STATUE_AWAKENED_ASSET,
  LAVA_ASSET,
  STEAMPUNK_GEAR_ACTIVE_ASSET,
  STEAMPUNK_GEAR_ASSET,
  STEEL_ASSET,
  WOODEN_CRATE_ASSET,
} from './block-assets';
import { BLOCK_DEFS } from './block-table';
import { BRICK_COLOR_DEFS } from './brick-colors';

/** Pictures that no entry of the block table has. The plain brick goes without its colour. */
const FIXED_ASSETS = new Map<string, string>([
  ['__base', BLOCK_BASE_ASSET],
  ['steel', STEEL_ASSET],
  ['lava', LAVA_ASSET],
  ['woodencrate', WOODEN_CRATE_ASSET],
  ['cursed_statue', CURSED_STATUE_ASSET],
  ['cursed_statue_awakened', CURSED_STATUE_AWAKENED_ASSET],
  ['steampunk_gear', STEAMPUNK_GEAR_ASSET],
  ['steampunk_gear_active', STEAMPUNK_GEAR_ACTIVE_ASSET],
  ...BRICK_COLOR_DEFS.flatMap(({ id, asset, damagedAsset }): [string, string][] => {
    const color = id === 'default' ? '' : `:${id}`;
    return [
      [`brick${color}`, asset],
      [`brick_damaged${color}`, damagedAsset],
    ];
  }),
]);

/** The picture of a block as boards on their way to a rival name it; empty for an unknown one. */
export function blockSpriteUrl(spriteId: string): string {
  const id = spriteId.replace(/^(invader:)?(oriented:)?(lucky:)?/, '');
  return FIXED_ASSETS.get(id) ?? BLOCK_DEFS.find((def) => def.id === id)?.asset ?? '';
}
