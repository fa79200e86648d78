import type { InventoryItem } from '../../../inventory/types';
import { POPOVER_CLASS } from './presentation-view';

/** What a theft did on this side: it met a guard, took something, or found nothing. */
export interface TheftOutcome {
  blocked?: boolean;
  guardCardId?: string;
  item?: InventoryItem | null;
  itemSrc?: string;
  itemLabel?: string;
}

export interface StolenItemDeps {
  guardAsset(cardId: string): string | null | undefined;
  /** Stands for whatever has no picture. */
  emptyIcon: string;
  translate(key: string): string;
  playGuardSound(): void;
  playEmptySound(): void;
}

/** Puts the outcome of a theft on the back of its card. */
export function renderStolenItemPopover(
  popover: HTMLElement,
  theft: TheftOutcome,
  deps: StolenItemDeps,
): void {
  const blocked = theft.blocked === true;
  const empty = !blocked && !theft.item;
  const card = popover.querySelector<HTMLImageElement>(`.${POPOVER_CLASS}-card`);
  const title = popover.querySelector(`.${POPOVER_CLASS}-title`);

  if (card) card.src = (blocked ? deps.guardAsset(theft.guardCardId ?? '') : theft.itemSrc) || deps.emptyIcon;
  if (title)
    title.textContent = blocked
      ? deps.translate('versus.stealBlocked')
      : theft.itemLabel || deps.translate('versus.noItem');
  for (const part of [card, title]) {
    part?.classList.add('is-stolen-item');
    part?.classList.toggle('is-empty-steal', empty);
    part?.classList.toggle('is-steal-guard', blocked);
  }
  if (blocked) deps.playGuardSound();
  if (empty) deps.playEmptySound();
}
