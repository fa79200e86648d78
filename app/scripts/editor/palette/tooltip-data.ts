/*
 * Gathers what a block's tooltip says: name, texts, preview markup, link scores and the flags for
 * its compatibility section. `dataForBlock` settles on an id for the texts, lets `texts` choose
 * their source, and adds scores for standard blocks. The result is a plain object that holds
 * translated strings, so it has to be asked for again after a change of language.
 */
import { isHiddenRewardContainerType } from '../../game/blocks/hidden-reward/containers';
import type { BlockType } from '../../game/board/types';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import { editorRandomBlockTranslationStem } from '../../game/render/editor-placeholders';
import {
  BLOCK_DEFS,
  blockIndexToId,
  isStandardType,
  MISTERY_TYPE,
  RANDOM_ITEM_BLOCK_TYPE,
} from '../../rules/block-table';
import { DEFAULT_LINK_POINTS, groupScore, linkMultiplier } from '../../rules/link-scoring';
import { type BlockLabels, blockName } from './block-name';

/** The blocks whose tooltip says that they can be hidden. */
export const HIDEABLE_REWARD_IDS: ReadonlySet<string> = new Set([
  'ice_boot',
  'earthquake',
  'potion',
  'hourglass',
  'hourglass_bronze',
  'hourglass_silver',
  'hourglass_gold',
  'goldbag',
  'board_clear',
  'card_upgrade',
  'secret_goggles',
  'hook',
  'skull',
  'portal',
]);

/**
 * The link sizes that get a score row, in the order of the rows.
 */
const SCORED_LINKS = [
  { size: 2, labelKey: 'match.blocks2' },
  { size: 3, labelKey: 'match.blocks3' },
  { size: 4, labelKey: 'match.blocks4' },
];

export interface BlockTooltipContent {
  name: string;
  tag: string;
  desc: string;
  /** Markup. */
  preview: string;
  /** Empty for all but the standard blocks. */
  scores: { label: string; points: number }[];
  hideable: boolean;
  rewardContainer: boolean;
  mysteryTarget: boolean;
}

export interface EditorBlockTooltipDataDeps
  extends BlockLabels,
    Pick<BlockPreviewMarkup, 'tBlockInfo' | 'blockPreviewMarkupForType'> {
  translate(key: string): string;
}

export interface EditorBlockTooltipData {
  /** `fallbackId` names the texts, in place of the type's own id. */
  dataForBlock(type: BlockType, fallbackId?: string): BlockTooltipContent;
}

export function createEditorBlockTooltipData(deps: EditorBlockTooltipDataDeps): EditorBlockTooltipData {
  // The sources are tried from special to general: a placeholder's translation stem, then the one
  // text that all standard blocks share, then the block's own info under `infoId`.
  function texts(type: BlockType, infoId: string): { tag: string; desc: string } {
    const stem = editorRandomBlockTranslationStem(type);
    if (stem) return { tag: deps.translate(`${stem}.tag`), desc: deps.translate(`${stem}.desc`) };
    if (isStandardType(type)) {
      return {
        tag: deps.translate('editor.standardBlockTooltipTag'),
        desc: deps.translate('editor.standardBlockTooltipDesc'),
      };
    }
    // Info without a tag or description yields empty strings, so the result keeps its type.
    const { tag = '', desc = '' } = deps.tBlockInfo(infoId);
    return { tag, desc };
  }

  // A row shows the group score for that size times the link multiplier for the same size. A type
  // without a definition, or without points in it, counts with `DEFAULT_LINK_POINTS`.
  const scores = (type: BlockType) =>
    SCORED_LINKS.map(({ size, labelKey }) => ({
      label: deps.translate(labelKey),
      points: groupScore(size, BLOCK_DEFS[type]?.points ?? DEFAULT_LINK_POINTS) * linkMultiplier(size),
    }));

  return {
    // `fallbackId` affects the info texts and the hideable flag, which both go by id; name,
    // preview, scores and the other flags still follow `type`.
    dataForBlock(type, fallbackId) {
      // With `||`, an empty `fallbackId` counts as none.
      const id = fallbackId || blockIndexToId(type);
      // The damaged brick has its texts looked up under the plain brick's id.
      const infoId = id === 'brick_damaged' ? 'brick' : id;
      return {
        name: blockName(deps, type),
        ...texts(type, infoId),
        preview: deps.blockPreviewMarkupForType(type),
        scores: isStandardType(type) ? scores(type) : [],
        hideable: type === RANDOM_ITEM_BLOCK_TYPE || HIDEABLE_REWARD_IDS.has(infoId),
        rewardContainer: isHiddenRewardContainerType(type),
        mysteryTarget: type === MISTERY_TYPE,
      };
    },
  };
}
