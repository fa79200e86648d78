/*
 * Builds the sections of the block catalogue once, on import: standard blocks, specials and
 * obstacles. Blocks of the table pass through `listed`, obstacles outside it through `obstacle`,
 * and both come out with a `preview` that is called in the same way. A section that ends up
 * without blocks is dropped, so a place in the list doesn't by itself tell which section it is.
 */
import { HOURGLASS_TYPES } from '../../rules/block-catalog';
import {
  ANVIL_TYPE,
  BLOCK_DEFS,
  type BlockDef,
  ICE_TYPE,
  STANDARD_APPEARANCE_TYPES,
} from '../../rules/block-table';
import type { InventorySources } from './types';

/** A kind of block as the catalogue lists it. */
export interface CatalogueBlock extends Pick<BlockDef, 'id' | 'color' | 'label'> {
  /**
   * Where it is missing, the detail counts with `DEFAULT_LINK_POINTS`.
   */
  points?: number;
  hazard?: string;
  special?: string;
  /** An obstacle of the board. */
  fixed?: boolean;
  /**
   * Gets its sources only when called, so the list can exist before they do.
   */
  preview(previews: InventorySources, name: string): string;
}

export interface CatalogueSection {
  titleKey: string;
  blocks: readonly CatalogueBlock[];
}

/**
 * The spread carries `hazard`, `special` and `points` along where the table has them.
 */
const listed = (def: BlockDef): CatalogueBlock => ({
  ...def,
  preview: (previews, name) => previews.blockPreviewMarkup(def, name),
});

/**
 * Sets neither hazard nor special, so the detail of such a block has no score pills.
 */
const obstacle = (id: string, color: number, preview: CatalogueBlock['preview']): CatalogueBlock => ({
  id,
  color,
  label: id,
  fixed: true,
  preview,
});

const isHourglass = ({ id }: BlockDef): boolean => id.startsWith('hourglass_');

/** The hourglasses stand together, from bronze to gold, where the table has the first of them. */
export function specialBlocks(defs: readonly BlockDef[], hourglasses: readonly BlockDef[]): BlockDef[] {
  // Ice and anvil are listed with the obstacles. They are recognised as objects, not by id, so
  // `defs` has to hold the very same entries.
  const hidden = [defs[ICE_TYPE], defs[ANVIL_TYPE]];
  const specials = defs.filter((def) => (def.hazard || def.special) && !hidden.includes(def));
  // The bronze hourglass is replaced by the whole given list and the others are dropped, so each
  // stands once and in the order of that list. From bomb and gold hourglass alone only the bomb
  // remains.
  return specials.flatMap((def) => {
    if (!isHourglass(def)) return [def];
    return def.id === 'hourglass_bronze' ? hourglasses : [];
  });
}

/**
 * A list of one or none, so that a type missing from the table leaves no gap when spread.
 */
function fixedBlock(type: number): readonly CatalogueBlock[] {
  const def = BLOCK_DEFS[type];
  return def ? [{ ...listed(def), fixed: true }] : [];
}

const OBSTACLES: readonly CatalogueBlock[] = [
  ...fixedBlock(ICE_TYPE),
  ...fixedBlock(ANVIL_TYPE),
  obstacle('brick', 0x9ea8b4, (previews, name) => previews.brickPreviewMarkup(name)),
  obstacle('brick_damaged', 0x7f8992, (previews, name) => previews.brickDamagedPreviewMarkup(name)),
  obstacle('steel', 0xb8c2cc, (previews, name) => previews.steelPreviewMarkup(name)),
  obstacle('lava', 0xff5a24, (previews, name) => previews.lavaPreviewMarkup(name)),
  obstacle('woodencrate', 0xb9783c, (previews, name) => previews.woodenCratePreviewMarkup(name)),
  obstacle('cursed_statue', 0x7a3aaa, (previews, name) => previews.cursedStatuePreviewMarkup(name, true)),
  obstacle('steampunk_gear', 0x9a8a60, (previews, name) => previews.steampunkGearPreviewMarkup(name, true)),
  obstacle('black_hole', 0xff790f, (previews, name) => previews.blackHolePreviewMarkup(name)),
];

/**
 * Keeps the order of `types` and skips those that the table lacks.
 */
const pick = (types: readonly number[]): BlockDef[] => types.flatMap((type) => BLOCK_DEFS[type] ?? []);

/** Everything that a player can meet on a board. */
export const BLOCK_SECTIONS: readonly CatalogueSection[] = [
  { titleKey: 'inventory.standard', blocks: pick(STANDARD_APPEARANCE_TYPES).map(listed) },
  {
    titleKey: 'inventory.specials',
    blocks: specialBlocks(BLOCK_DEFS, pick(HOURGLASS_TYPES)).map(listed),
  },
  { titleKey: 'inventory.obstacles', blocks: OBSTACLES },
].filter(({ blocks }) => blocks.length > 0);
