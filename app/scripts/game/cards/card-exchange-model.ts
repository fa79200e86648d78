import { findCard } from './card-catalog';
import { cardSecondsAgainstClock } from './card-durations';
import type { ActiveCard, CardDefinition } from './types';

/** An active card as one player hands it to another. */
export type ExchangedCard = Pick<
  ActiveCard,
  'id' | 'levelsRemaining' | 'secondsRemaining' | 'pendingActivation'
>;

export interface VersusCardExchangeModelDeps {
  getCardDefs(): readonly CardDefinition[];
  getActiveCards(): readonly ActiveCard[];
  /** The levels that an active card starts with. */
  duration(card: CardDefinition): number;
  maxCards: number;
}

export interface VersusCardExchangeModel {
  /** The list with what may be handed over, or null when anything in it can't be true. */
  normalize(cards: unknown): ExchangedCard[] | null;
  /** This player's active cards. */
  snapshot(): ExchangedCard[] | null;
}

export function createVersusCardExchangeModel(deps: VersusCardExchangeModelDeps): VersusCardExchangeModel {
  function normalizeCard(sent: unknown): ExchangedCard | null {
    if (typeof sent !== 'object' || sent === null) return null;
    const { id, levelsRemaining, secondsRemaining, pendingActivation } = sent as Record<string, unknown>;
    const card = typeof id === 'string' ? findCard(deps.getCardDefs(), id) : undefined;
    if (!card || card.inventory || card.collectible) return null;

    // A parsed object may carry a `valueOf` of its own, and `Number` throws on it.
    if (typeof levelsRemaining !== 'number') return null;
    const longest = deps.duration(card);
    const levels = Math.floor(levelsRemaining);
    if (longest === 0 ? levels !== 0 : !(levels >= 1 && levels <= longest)) return null;

    const normalized: ExchangedCard = { id: card.id, levelsRemaining: levels };
    if (secondsRemaining !== undefined) {
      if (typeof secondsRemaining !== 'number') return null;
      if (!(secondsRemaining >= 0 && secondsRemaining <= cardSecondsAgainstClock(card))) return null;
      normalized.secondsRemaining = secondsRemaining;
    }
    if (pendingActivation === true) normalized.pendingActivation = true;
    return normalized;
  }

  function normalize(cards: unknown): ExchangedCard[] | null {
    if (!Array.isArray(cards) || cards.length > deps.maxCards) return null;
    const normalized = cards.map(normalizeCard);
    return normalized.every((card) => card !== null) ? normalized : null;
  }

  return {
    normalize,
    snapshot: () =>
      normalize(
        deps.getActiveCards().map(({ id, levelsRemaining, secondsRemaining, pendingActivation }) => ({
          id,
          levelsRemaining,
          ...(Number.isFinite(secondsRemaining) ? { secondsRemaining } : {}),
          ...(pendingActivation ? { pendingActivation: true } : {}),
        })),
      ),
  };
}
