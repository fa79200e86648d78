import { findCard, isConsumableActiveCard } from './card-catalog';
import {
  CARD_ADDITIVE_STACK_FAMILIES,
  type CardOrId,
  type CardStackLimits,
  cardFamilyId,
  isRevealCard,
} from './card-families';
import type { ActiveCard, CardDefinition } from './types';

export interface CardActivationPorts {
  definitions(): readonly CardDefinition[];
  /** Asked at every use: an interrupted game swaps the list for another. */
  activeCards(): ActiveCard[];
  stackLimits(): CardStackLimits;
  /** Brings the Oracle's forecast in step with the active cards. */
  syncLookahead(): void;
  updateItemsPanel(): void;
}

type Card = CardDefinition | null | undefined;

/** Which cards may become active, and how their charges are spent. Waiting cards count as active. */
export interface CardActivationRules {
  hasCard(id: string): boolean;
  activePermanentFamily(family: string): boolean;
  /** An active permanent card of the family makes this one useless. */
  permanentFamilyBlocksCard(card: Card): boolean;
  familyStackCount(family: string): number;
  /** Without the cards that still wait for the next level. */
  appliedFamilyStackCount(family: string): number;
  canApply(card: Card): boolean;
  /** Spends one card of this id. Once it has left the list it is gone, whatever fails after. */
  consume(id: string, onConsumed?: () => void): boolean;
  /** Spends the family's card that would run out first, and answers its id. */
  consumeSoonestActiveFamily(family: string, onRemoved?: () => void): string | null;
}

const isPermanent = (card: CardDefinition): boolean => card.duration === 0;

function remainingLife({ levelsRemaining, secondsRemaining }: ActiveCard): number {
  if (levelsRemaining === 0) return Number.POSITIVE_INFINITY;
  if (Number.isFinite(secondsRemaining)) return secondsRemaining!;
  return Math.max(1, Number(levelsRemaining) || 1);
}

export function createCardActivationRules(ports: CardActivationPorts): CardActivationRules {
  const definitionOf = (id: string) => findCard(ports.definitions(), id);
  const belongsTo = (family: string) => (entry: ActiveCard) => cardFamilyId(entry.id) === family;
  const stackLimit = (card: CardOrId): number => {
    const family = cardFamilyId(card);
    const limits = ports.stackLimits();
    const limit = Object.hasOwn(limits, family) ? limits[family] : undefined;
    return limit !== undefined && Number.isFinite(limit) ? limit : Number.POSITIVE_INFINITY;
  };

  const hasCard = (id: string): boolean => ports.activeCards().some((entry) => entry.id === id);

  function activePermanentFamily(family: string): boolean {
    if (!family) return false;
    return ports.activeCards().some((entry) => {
      if (cardFamilyId(entry.id) !== family) return false;
      const card = definitionOf(entry.id);
      return Boolean(card && !card.inventory && !isConsumableActiveCard(card) && isPermanent(card));
    });
  }

  function permanentFamilyBlocksCard(card: Card): boolean {
    if (!card || card.inventory || card.collectible || isConsumableActiveCard(card)) return false;
    const family = cardFamilyId(card);
    const limit = stackLimit(family);
    const stacks = CARD_ADDITIVE_STACK_FAMILIES.has(family) || (Number.isFinite(limit) && limit > 1);
    return !stacks && activePermanentFamily(family);
  }

  const familyStackCount = (family: string): number =>
    family ? ports.activeCards().filter(belongsTo(family)).length : 0;

  /** Takes a card off the list for good, then undoes it. */
  function spend(entries: ActiveCard[], entry: ActiveCard, onGone?: () => void): void {
    entries.splice(entries.indexOf(entry), 1);
    onGone?.();
    if (!entry.pendingActivation) definitionOf(entry.id)?.removeEffect?.();
    ports.syncLookahead();
  }

  return Object.freeze({
    hasCard,
    activePermanentFamily,
    permanentFamilyBlocksCard,
    familyStackCount,
    appliedFamilyStackCount: (family: string) =>
      family
        ? ports.activeCards().filter((entry) => !entry.pendingActivation && belongsTo(family)(entry)).length
        : 0,
    canApply(card: Card) {
      if (!card) return false;
      if (isPermanent(card) && !isConsumableActiveCard(card) && hasCard(card.id)) return false;
      if (permanentFamilyBlocksCard(card)) return false;
      return familyStackCount(cardFamilyId(card)) < stackLimit(card);
    },
    consume(id: string, onConsumed?: () => void) {
      const entries = ports.activeCards();
      const entry = entries.find((candidate) => candidate.id === id);
      if (!entry) return false;
      spend(entries, entry, onConsumed);
      if (isRevealCard(id)) ports.updateItemsPanel();
      return true;
    },
    consumeSoonestActiveFamily(family: string, onRemoved?: () => void) {
      const entries = ports.activeCards();
      let soonest: ActiveCard | null = null;
      for (const entry of entries) {
        if (entry.pendingActivation || cardFamilyId(entry.id) !== family) continue;
        if (!soonest || remainingLife(entry) < remainingLife(soonest)) soonest = entry;
      }
      if (!soonest) return null;
      spend(entries, soonest);
      onRemoved?.();
      return soonest.id;
    },
  });
}
