/*
 * Computes where an action tooltip and its arrow go. The control's window box is first converted
 * to body coordinates, and the tooltip is then centred on it and kept inside the surface's side
 * gutters.
 */
import type { EdgeRect, LogicalViewport } from '../../runtime/logical-viewport';

const GUTTER = 10;
const GAP = 11;
const ARROW_INSET = 8;

export interface ActionTooltipSize {
  width?: number;
  height?: number;
  placement?: 'above' | 'below';
}

export interface ActionTooltipSurface extends Pick<LogicalViewport, 'rectToBodyRect'> {
  readonly document: Document;
  readonly gameWidth: number;
}

export interface ActionTooltipPlace {
  left: number;
  top: number;
  /** From the tooltip's left edge. */
  arrowX: number;
  below: boolean;
}

/** Where the tooltip of a control stands on the surface, given the control's box in the window. */
export function editorLevelActionPortalGeometry(
  targetClientRect: EdgeRect,
  size: ActionTooltipSize,
  surface: ActionTooltipSurface,
): ActionTooltipPlace {
  const target = surface.rectToBodyRect(targetClientRect);
  // A missing or zero size counts as 1, so the sums below never meet NaN from an absent value.
  const width = Math.max(1, size.width || 1);
  const height = Math.max(1, size.height || 1);
  const bodyWidth = surface.document.body.style.width;
  // An inline body width in px wins; an empty one, another unit or zero falls back to `gameWidth`.
  const surfaceWidth = (bodyWidth.endsWith('px') && Number.parseFloat(bodyWidth)) || surface.gameWidth;
  const centre = target.left + target.width / 2;
  const below = size.placement === 'below';
  // With a centre of 20 and a width of 100, the wanted -30 becomes 10, and the arrow stands at 20
  // - 10 = 10. The outer `max` gives the left gutter precedence when the tooltip is too wide.
  const left = Math.max(GUTTER, Math.min(centre - width / 2, surfaceWidth - width - GUTTER));
  return {
    left,
    top: below ? target.bottom + GAP : Math.max(GUTTER, target.top - height - GAP),
    arrowX: Math.max(ARROW_INSET, Math.min(centre - left, width - ARROW_INSET)),
    below,
  };
}
