/*
 * Turns the next piece and the forecast into the markup of one row and, when a piece has left, has
 * the row slide on. Each refresh reads the shared state afresh, replaces the whole panel and keeps
 * nothing between calls. The old places are measured before the replacement and the animation
 * starts after it; in any other order there would be nothing to slide from.
 */
import { BLOCK_DEFS, isFixedEditorBlockType } from '../../../rules/block-table';
import type { BlockType } from '../../board/types';
import type { CardStateFields } from '../../cards/types';
import type { RunMode } from '../../engine/types';
import type { BlockPreviewOptions } from '../../render/block-preview-markup';
import type { PieceDetails } from '../types';
import type { LookaheadQueues, NextPieceChoices } from './next-piece-choices';
import { advanceNextQueue, captureNextQueue, type QueueWindow } from './next-queue-advance';

const COVERED_BLOCK_ASSET = 'assets/blocks/block-base-covered.png';

export interface NextQueueRuntimeDeps {
  document: Pick<Document, 'getElementById'>;
  window: QueueWindow | null;
  runMode: Pick<RunMode, 'versus' | 'survival' | 'inferno'>;
  /** A rival's attack hides the preview. */
  attackState: { readonly hideNextActive: boolean };
  cardState: LookaheadQueues & Pick<CardStateFields, 'centinelCount'>;
  nextChoices: Pick<NextPieceChoices, 'type' | 'lucky' | 'details'>;
  /** What a hidden entry is called, ready for markup. */
  hiddenAlt(): string;
  blockPreviewMarkupForType(type: BlockType, options: BlockPreviewOptions): string;
}

export interface RefreshNextOptions {
  /** A piece has left the queue: the others move up. */
  animateAdvance?: boolean;
}

/** Draws the queue as it stands. */
export type NextQueueRuntime = (options?: RefreshNextOptions) => void;

/**
 * One piece of the row, put together from the three parallel lists or from the next choice.
 */
interface QueueEntry {
  type: BlockType;
  lucky: boolean;
  details: PieceDetails;
}

/**
 * A type missing from the table counts as standard rather than failing.
 */
const isFlat = (type: BlockType): boolean =>
  isFixedEditorBlockType(type) || Boolean(BLOCK_DEFS[type]?.special || BLOCK_DEFS[type]?.hazard);

/**
 * The next piece is the last of the row: of three entries, index 2 is immediate and 0 and 1 are
 * lookahead.
 */
const positionClass = (index: number, count: number): string =>
  index === count - 1 ? 'next-immediate' : 'next-lookahead';

/** Draws the row of coming pieces: the next one on the right, the Oracle's forecast to its left. */
export function createNextQueueRuntime(deps: NextQueueRuntimeDeps): NextQueueRuntime {
  // These objects are taken once and kept, so their owners must change the fields and not replace
  // the objects. The lists inside the card state may be swapped, as they are read at each refresh.
  const { runMode, attackState, cardState, nextChoices } = deps;

  const isHidden = (): boolean =>
    (runMode.versus || runMode.survival || runMode.inferno) && attackState.hideNextActive;

  function hiddenMarkup(): string {
    // The covered row is as long as the open one, forecast plus next piece, so the number of
    // pieces stays visible.
    const count = cardState.lookaheadQueue.length + 1;
    const image = `<img class="block-preview-img" src="${COVERED_BLOCK_ASSET}" alt="${deps.hiddenAlt()}">`;
    return Array.from(
      { length: count },
      (_, index) => `<div class="next-piece next-hidden ${positionClass(index, count)}">${image}</div>`,
    ).join('');
  }

  /** From the furthest forecast to the next piece. */
  function entriesInRow(): QueueEntry[] {
    const { lookaheadQueue, lookaheadLuckyQueue, lookaheadDetailsQueue } = cardState;
    const { type, lucky, details } = nextChoices;
    // The type list decides the length; a missing luck entry reads as false and missing details as
    // an empty record.
    const forecast = lookaheadQueue.map((ahead, index) => ({
      type: ahead,
      lucky: Boolean(lookaheadLuckyQueue[index]),
      details: lookaheadDetailsQueue[index] ?? {},
    }));
    // Reverses a new array, which leaves the card lists in their order. Next piece 1 with forecast
    // 5, 6 becomes 6, 5, 1.
    return [{ type, lucky, details }, ...forecast].reverse();
  }

  // Has the parameters of an array callback: the row itself is needed to know which entry is last.
  function entryMarkup({ type, lucky, details }: QueueEntry, index: number, row: QueueEntry[]): string {
    const classes = [
      'next-piece',
      positionClass(index, row.length),
      isFlat(type) ? 'next-flat' : 'next-standard',
    ];
    if (lucky) classes.push('lucky');
    const preview = deps.blockPreviewMarkupForType(type, {
      active: true,
      // The tile of a lucky symbol glows, the symbol doesn't.
      splitStandard: lucky,
      details,
      revealHidden: cardState.centinelCount > 0,
    });
    return `<div class="${classes.join(' ')}">${preview}</div>`;
  }

  return ({ animateAdvance = false } = {}) => {
    const panel = deps.document.getElementById('next-queue');
    if (!panel) return;
    // Has to come before the panel is rewritten, which discards the old elements along with any
    // copy still sliding out.
    const before = animateAdvance ? captureNextQueue(panel, deps.window) : null;
    panel.innerHTML = isHidden() ? hiddenMarkup() : entriesInRow().map(entryMarkup).join('');
    // The snapshot is null without a window, so the second test only tells the compiler so. A row
    // whose length has changed is left standing without a slide.
    if (before && deps.window) advanceNextQueue(panel, before, deps.window);
  };
}
