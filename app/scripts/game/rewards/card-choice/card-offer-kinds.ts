import type { RandomSource } from '../../../rules/seeded-random';
import type { CardKind } from '../../cards/card-effects-types';

/** Of the cards of a mixed match, those that act on a rival. */
export const VERSUS_MIXED_CARD_RATIO = 0.6;

/**
 * The kind that each regular slot of a mixed hand asks for, in random order; both kinds occur. The first
 * `sharedBaseCount` slots, which every player of a match sees, are never all of one kind if a later one helps.
 */
export function mixedCardKinds(
  handSize: number,
  standardAlreadySelected: number,
  random: RandomSource,
  sharedBaseCount: number,
): CardKind[] {
  const exact = handSize * VERSUS_MIXED_CARD_RATIO;
  const lower = Math.floor(exact);
  const drawn = lower + (random() < exact - lower ? 1 : 0);
  const versusCards = Math.min(handSize - 1, Math.max(1, drawn));

  const slots = Math.max(0, handSize - standardAlreadySelected);
  const kinds = Array.from(
    { length: slots },
    (_, slot): CardKind => (slot < versusCards ? 'versus' : 'standard'),
  );
  for (let last = kinds.length - 1; last > 0; last--) {
    const other = Math.floor(random() * (last + 1));
    [kinds[last], kinds[other]] = [kinds[other]!, kinds[last]!];
  }

  const baseCount = Math.min(Math.floor(sharedBaseCount), kinds.length);
  if (baseCount < 2 || kinds.slice(0, baseCount).some((kind) => kind !== kinds[0])) return kinds;
  const other = kinds.findIndex((kind, slot) => slot >= baseCount && kind !== kinds[0]);
  if (other >= 0) [kinds[baseCount - 1], kinds[other]] = [kinds[other]!, kinds[baseCount - 1]!];
  return kinds;
}
