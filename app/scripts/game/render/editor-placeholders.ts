import {
  EDITOR_RANDOM_BLOCK_TYPES,
  EDITOR_RANDOM_ITEM_TYPES,
  EDITOR_RANDOM_SPECIAL_TYPES,
} from '../../rules/block-catalog';
import {
  RANDOM_BLOCK_BLOCK_TYPE,
  RANDOM_ITEM_BLOCK_TYPE,
  RANDOM_SPECIAL_BLOCK_TYPE,
  RANDOM_STANDARD_BLOCK_TYPE,
  STANDARD_APPEARANCE_TYPES,
  UNKNOWN_BLOCK_TYPE,
} from '../../rules/block-table';
import type { BlockType } from '../board/types';

export type PlaceholderKind = 'standard' | 'item' | 'block' | 'special';

interface Placeholder {
  type: BlockType;
  kind: PlaceholderKind;
  translationStem: string;
  /** What it may become. The first one is shown at first. */
  pool: readonly BlockType[];
}

const STANDARD: Placeholder = {
  type: RANDOM_STANDARD_BLOCK_TYPE,
  kind: 'standard',
  translationStem: 'block.randomStandard',
  pool: STANDARD_APPEARANCE_TYPES,
};

const PLACEHOLDERS: readonly Placeholder[] = [
  STANDARD,
  {
    type: RANDOM_ITEM_BLOCK_TYPE,
    kind: 'item',
    translationStem: 'block.randomItem',
    pool: EDITOR_RANDOM_ITEM_TYPES,
  },
  {
    type: RANDOM_BLOCK_BLOCK_TYPE,
    kind: 'block',
    translationStem: 'block.randomBlock',
    pool: EDITOR_RANDOM_BLOCK_TYPES,
  },
  {
    type: RANDOM_SPECIAL_BLOCK_TYPE,
    kind: 'special',
    translationStem: 'block.randomSpecial',
    pool: EDITOR_RANDOM_SPECIAL_TYPES,
  },
];

const placeholderOf = (type: unknown): Placeholder | undefined =>
  PLACEHOLDERS.find((placeholder) => placeholder.type === type);

/** The kind of one of the editor's random placeholders, empty for any other type. */
export const editorRandomPlaceholderKind = (type: BlockType): PlaceholderKind | '' =>
  placeholderOf(type)?.kind ?? '';

export const editorRandomPlaceholderTypeForKind = (kind: string): BlockType =>
  PLACEHOLDERS.find((placeholder) => placeholder.kind === kind)?.type ?? UNKNOWN_BLOCK_TYPE;

/** The placeholder's translation key without its ending, empty for any other type. */
export const editorRandomBlockTranslationStem = (type: BlockType): string =>
  placeholderOf(type)?.translationStem ?? '';

/** What a placeholder may become; the standard symbols for any other type. */
export const editorRandomTypePool = (type: BlockType): readonly BlockType[] =>
  (placeholderOf(type) ?? STANDARD).pool;
