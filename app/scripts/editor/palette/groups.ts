/*
 * Lays out the editor's palette as a fixed table of groups, in the order in which they are
 * displayed. Most block types come from lists in the rules modules, so a block added there turns
 * up here without a change, while the random placeholders are named one by one.
 */
import type { BlockType } from '../../game/board/types';
import {
  EDITOR_INVENTORY_ITEM_TYPES,
  EDITOR_RANDOM_BLOCK_TYPES,
  EDITOR_RANDOM_SPECIAL_TYPES,
} from '../../rules/block-catalog';
import {
  configuredStandardTypes,
  RANDOM_BLOCK_BLOCK_TYPE,
  RANDOM_ITEM_BLOCK_TYPE,
  RANDOM_SPECIAL_BLOCK_TYPE,
  RANDOM_STANDARD_BLOCK_TYPE,
} from '../../rules/block-table';

export interface PaletteGroup {
  /**
   * Becomes the element id of the group's section and is put unescaped into a `#id` selector, so
   * it must be unique and valid there.
   */
  id: string;
  titleKey: string;
  /** Colours the tiles. A special that is a hazard has a colour of its own. */
  kind: 'special' | 'fixed' | 'inventory' | 'standard' | 'random';
  types: readonly BlockType[];
  /** Further tiles, shown only while a secret is edited. */
  secretTypes?: readonly BlockType[];
}

/**
 * The random item type stands in two groups, once as a secret-only tile, so a block type alone
 * does not identify a tile.
 */
export const PALETTE_GROUPS: readonly PaletteGroup[] = [
  {
    id: 'editor-palette-specials',
    titleKey: 'editor.paletteSpecials',
    kind: 'special',
    types: EDITOR_RANDOM_SPECIAL_TYPES,
  },
  {
    id: 'editor-palette-obstacles',
    titleKey: 'editor.paletteObstacles',
    kind: 'fixed',
    types: EDITOR_RANDOM_BLOCK_TYPES,
  },
  {
    id: 'editor-palette-inventory',
    titleKey: 'editor.paletteInventory',
    kind: 'inventory',
    types: EDITOR_INVENTORY_ITEM_TYPES,
    secretTypes: [RANDOM_ITEM_BLOCK_TYPE],
  },
  {
    id: 'editor-palette-standard',
    titleKey: 'editor.paletteStandard',
    kind: 'standard',
    types: configuredStandardTypes(),
  },
  {
    id: 'editor-palette-random',
    titleKey: 'editor.paletteRandom',
    kind: 'random',
    types: [
      RANDOM_STANDARD_BLOCK_TYPE,
      RANDOM_ITEM_BLOCK_TYPE,
      RANDOM_BLOCK_BLOCK_TYPE,
      RANDOM_SPECIAL_BLOCK_TYPE,
    ],
  },
];
