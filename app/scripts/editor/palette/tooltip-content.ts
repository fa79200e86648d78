/*
 * Writes a block's finished tooltip data into the tooltip's existing markup. `fillBlockTooltip`
 * sets picture, tag, name and description, then the compatibility section that `compatibilityOf`
 * picks from the data's flags, and last the score rows. The parts are looked up by id suffix on
 * every fill, so nothing is remembered between two blocks.
 */
import type { BlockType } from '../../game/board/types';
import { pagePointsText } from '../../game/effects/points-text';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import { HIDEABLE_REWARD_TYPES } from '../../rules/block-catalog';
import {
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  ICE_TYPE,
  LAVA_BLOCK_TYPE,
  RANDOM_ITEM_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../rules/block-table';
import type { BlockTooltipContent } from './tooltip-data';

/**
 * Shown as icons, in this order, in the tooltip of a block that can be hidden.
 */
const REWARD_CONTAINER_TYPES: readonly BlockType[] = [
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
  ICE_TYPE,
  LAVA_BLOCK_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
];

export interface TooltipContentDeps extends Pick<BlockPreviewMarkup, 'blockPreviewMarkupForType'> {
  translate(key: string): string;
}

/** With which blocks one goes together. The texts are translation keys. */
interface Compatibility {
  note?: string;
  label: string;
  icons?: readonly BlockType[];
  summary?: string;
}

/**
 * The first flag that holds wins: hideable, then reward container, then mystery target. Null means
 * that the block has no compatibility section.
 */
function compatibilityOf(data: BlockTooltipContent): Compatibility | null {
  if (data.hideable) {
    return {
      note: 'editor.hideableBlockTooltipNote',
      label: 'editor.hideableBlockTooltipCompatible',
      icons: REWARD_CONTAINER_TYPES,
    };
  }
  if (data.rewardContainer) {
    return {
      label: 'editor.rewardContainerTooltipCompatible',
      icons: [...HIDEABLE_REWARD_TYPES, RANDOM_ITEM_BLOCK_TYPE],
    };
  }
  if (!data.mysteryTarget) return null;
  return {
    note: 'editor.mysteryTargetTooltipNote',
    label: 'editor.mysteryTargetTooltipCompatible',
    summary: 'editor.mysteryTargetTooltipAll',
  };
}

/** Parts that have nothing to say are hidden; parts that the markup lacks are passed over. */
export function fillBlockTooltip(
  deps: TooltipContentDeps,
  tooltip: HTMLElement,
  data: BlockTooltipContent,
): void {
  // Sets the visibility and hands back the element, so that the callers can fill it in the same
  // step.
  function part(name: string, shown: boolean): HTMLElement | null {
    const found = tooltip.querySelector<HTMLElement>(`#editor-block-tooltip-${name}`);
    if (found) found.hidden = !shown;
    return found;
  }
  // Parsed as HTML, so it is meant for preview markup; names and descriptions go through
  // `setText`, which inserts them as plain text nodes.
  function setMarkup(name: string, markup: string): void {
    const found = part(name, markup !== '');
    if (found) found.innerHTML = markup;
  }
  const setText = (name: string, text: string) => part(name, text !== '')?.replaceChildren(text);
  // A missing key becomes an empty text, which in turn hides its part.
  const translated = (key: string | undefined) => (key ? deps.translate(key) : '');
  const icon = (type: BlockType) => `<span>${deps.blockPreviewMarkupForType(type)}</span>`;
  function element(tag: string, ...content: (Node | string)[]): HTMLElement {
    const made = tooltip.ownerDocument.createElement(tag);
    made.append(...content);
    return made;
  }

  setMarkup('preview', data.preview);
  setText('tag', data.tag);
  setText('name', data.name);
  setText('desc', data.desc);

  const compatibility = compatibilityOf(data);
  // The inner parts below are set even when this section is hidden: with null they receive empty
  // texts, which clears what the previous block left there.
  part('hideable', compatibility !== null);
  setText('hideable-note', translated(compatibility?.note));
  setText('compatible-label', translated(compatibility?.label));
  setMarkup('compatible-icons', (compatibility?.icons ?? []).map(icon).join(''));
  setText('compatible-summary', translated(compatibility?.summary));

  // An empty score list both hides the part and, through `replaceChildren` without arguments,
  // removes the old rows.
  part('scores', data.scores.length > 0)?.replaceChildren(
    ...data.scores.map(({ label, points }) =>
      element(
        'div',
        element('span', label),
        element('strong', pagePointsText(points, tooltip.ownerDocument)),
        element('small', 'pts'),
      ),
    ),
  );
}
