import type { RandomSource } from '../../../rules/seeded-random';
import { isConsumableActiveCard } from '../../cards/card-catalog';
import { CARD_ADDITIVE_STACK_FAMILIES, type CardStackLimits, cardFamilyId } from '../../cards/card-families';
import { isNativeVersusCard } from '../../cards/card-mode-policy';
import type { CardDefinition, OfferedCard } from '../../cards/types';
import { prepareOffered } from '../card-choice/card-offer-picks';

/** What the picker is opened for. Absent for a practice run. */
export interface UpgradePoolOptions {
  mode?: 'admin' | 'editor';
  /** For an editor's playtest: creatures that are offered as well, before everything else. */
  prependCardIds?: readonly string[];
}

export interface UpgradePoolDeps {
  cardDefs(): readonly CardDefinition[];
  /** In the mode and the level that the cards are for. */
  isCardUseful(card: CardDefinition): boolean;
  /** Next to the player's other cards. */
  canApply(card: CardDefinition): boolean;
  isAdminMode(): boolean;
  isVersusMode(): boolean;
  legendaryCollectibleDefs(): readonly CardDefinition[];
  random?: RandomSource;
}

const INVENTORY_COPIES = 9;
const VARIANT = /_(?:1|2|3|5|10|15|perm|legendary)$/;

/** The same for all variants of a card. Unlike its family, it tells cards of different strength apart. */
export function practiceUpgradeFamilyKey(card: Pick<CardDefinition, 'id'>): string {
  const id = String(card.id ?? '');
  return id.startsWith('chest_') ? cardFamilyId(id) : id.replace(VARIANT, '').replace(/_perm$/, '');
}

/** How many copies of the card one choice may hold. */
export function practiceUpgradeStackLimit(
  card: CardDefinition | null | undefined,
  stackLimits: CardStackLimits,
): number {
  if (!card) return 1;
  if (card.inventory) return INVENTORY_COPIES;
  if (isConsumableActiveCard(card)) return Number.POSITIVE_INFINITY;
  const family = cardFamilyId(card);
  const limit = Number(stackLimits[family]);
  if (Number.isFinite(limit)) return Math.max(1, Math.floor(limit));
  return CARD_ADDITIVE_STACK_FAMILIES.has(family) ? Number.POSITIVE_INFINITY : 1;
}

/** The shorter a card lasts, the sooner it stands for its variants. Not a number for one that has no length. */
function lengthRank({ duration }: CardDefinition): number {
  if (typeof duration !== 'number' || !Number.isFinite(duration) || duration < 0) return Number.NaN;
  return duration || Number.POSITIVE_INFINITY;
}

/** One variant of every card that may be chosen now, in the order of the catalogue. */
function variantsToOffer(deps: UpgradePoolDeps, isAdmin: boolean): CardDefinition[] {
  const held = new Map<string, CardDefinition>();
  for (const card of deps.cardDefs()) {
    if (!card || card.collectible || !deps.isCardUseful(card)) continue;
    if (!card.inventory && !deps.canApply(card)) continue;
    const key = practiceUpgradeFamilyKey(card);
    if (!key) continue;
    const holder = held.get(key);
    const isAnyLength = card.inventory || (isAdmin && card.instant);
    const isOffered = isAnyLength
      ? !holder
      : holder
        ? lengthRank(card) < lengthRank(holder)
        : !Number.isNaN(lengthRank(card));
    if (isOffered) held.set(key, card);
  }
  const offered = new Set(held.values());
  return deps.cardDefs().filter((card) => offered.has(card));
}

/** The cards that the picker offers now. */
export function practiceUpgradeCardPool(
  { mode, prependCardIds }: UpgradePoolOptions,
  deps: UpgradePoolDeps,
): OfferedCard[] {
  const isAdmin = mode === 'admin' && deps.isAdminMode();
  const cards = variantsToOffer(deps, isAdmin);
  if (isAdmin) {
    const random = deps.random ?? Math.random;
    const prepared = cards.map((card) => (isNativeVersusCard(card) ? prepareOffered(card, random) : card));
    if (!deps.isVersusMode()) return prepared;
    return [...prepared.filter(isNativeVersusCard), ...prepared.filter((card) => !isNativeVersusCard(card))];
  }
  if (mode !== 'editor' || !Array.isArray(prependCardIds)) return cards;
  const first = new Set(prependCardIds.map(String).filter(Boolean));
  return [
    ...deps.legendaryCollectibleDefs().filter(({ id }) => first.has(id)),
    ...cards.filter(({ id }) => !first.has(id)),
  ];
}
