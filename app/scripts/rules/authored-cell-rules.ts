import type { AuthoredCell } from '../campaign/campaign-data-types';
import type { BlockType } from '../game/board/types';
import { authoredCellDetails, authoredHiddenReward, campaignCellType } from './authored-cell';
import {
  BOMB_TYPE,
  blockIdToIndex,
  blockIndexToId,
  ICE_TYPE,
  isFixedEditorBlockType,
  isRandomEditorBlockType,
  isStandardType,
  NORMAL_BLOCK_COUNT,
  PORTAL_TYPE,
  SKULL_TYPE,
} from './block-table';
import { MAX_BOARD_COLS, MIN_BOARD_COLS } from './board-tuning';
import { isSecretPatternBlockType } from './secret-pattern-rule';
import { NON_DROPPABLE_SPECIAL_IDS, SPECIAL_SPAWN_WEIGHTS } from './special-spawn-odds';

/** Specials that link like symbols. */
export const MATCHABLE_SPECIALS: ReadonlySet<string> = new Set(['bomb', 'skull', 'hook', 'portal']);

const DEFAULT_COLS = 8;

/** What a placed cell is; −999 for an id that no block has. */
export const editorCellType = (value: unknown): BlockType => campaignCellType(value as AuthoredCell);

/** What is hidden in a placed cell; −999 for nothing. */
export const cellHiddenRewardType = (value: unknown): BlockType =>
  blockIdToIndex(authoredHiddenReward(authoredCellDetails(value) ?? {}));

/** What a placed mystery block turns into, where its designer has said so. */
export function cellMysteryTargetType(value: unknown): BlockType | undefined {
  const target = authoredCellDetails(value)?.mysteryTarget;
  return target === undefined || target === null ? undefined : blockIdToIndex(target);
}

/** Two of a kind side by side would link at once. */
export const blocksMustNotTouch = (type: BlockType): boolean =>
  isStandardType(type) || type === BOMB_TYPE || type === SKULL_TYPE || type === PORTAL_TYPE;

/** Obstacles that may stand on each other and then fall together. */
export const isStructuralObstacleType = (type: BlockType): boolean =>
  isFixedEditorBlockType(type) || type === ICE_TYPE;

const SECRET_PATTERN_CATALOGUE = {
  isRandomEditorBlockType,
  normalBlockCount: NORMAL_BLOCK_COUNT,
  blockIndexToId,
  nonDroppableSpecialIds: NON_DROPPABLE_SPECIAL_IDS,
  specialSpawnWeights: SPECIAL_SPAWN_WEIGHTS,
};

/** Of the obstacles ice alone: no other is ever taken for the block of a pattern. */
export const isSecretPatternType = (type: unknown): boolean =>
  !isFixedEditorBlockType(type) && isSecretPatternBlockType(type, SECRET_PATTERN_CATALOGUE);

/** Ids come as numbers and as texts. */
export const sameEditorLevelId = (a: unknown, b: unknown): boolean => String(a ?? '') === String(b ?? '');

export const clampEditorCols = (value: unknown): number =>
  Math.min(MAX_BOARD_COLS, Math.max(MIN_BOARD_COLS, Number.parseInt(String(value), 10) || DEFAULT_COLS));
