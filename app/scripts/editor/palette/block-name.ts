/*
 * Finds a block's display name by trying three label sources in order, where an empty label falls
 * through to the next and the general block table comes last.
 */
import type { BlockType } from '../../game/board/types';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import { BLOCK_DEFS } from '../../rules/block-table';

export type BlockLabels = Pick<
  BlockPreviewMarkup,
  'tLabel' | 'fixedObstacleLabel' | 'editorRandomBlockLabel'
>;

/** Of a block, a fixed obstacle or a random placeholder. */
export const blockName = (labels: BlockLabels, type: BlockType): string =>
  labels.editorRandomBlockLabel(type) || labels.fixedObstacleLabel(type) || labels.tLabel(BLOCK_DEFS[type]);
