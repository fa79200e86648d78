import type { ActiveCard, CardDefinition } from '../../cards/types';

/** Active cards that look the same, shown as one. */
export interface CardGroup {
  /** The first of them. */
  entry: ActiveCard;
  card: CardDefinition;
  count: number;
}

/** All charges of a consumable card count together, whatever is left of each. */
const groupKey = (entry: ActiveCard, consumable: boolean): string =>
  consumable
    ? `${entry.id}|charge|${entry.pendingActivation ? 1 : 0}`
    : [entry.id, entry.levelsRemaining, entry.secondsRemaining ?? -1, Boolean(entry.pendingActivation)].join(
        '|',
      );

function remainingLife({ levelsRemaining, secondsRemaining }: ActiveCard): number {
  if (levelsRemaining === 0) return Number.POSITIVE_INFINITY;
  return Number.isFinite(secondsRemaining) ? secondsRemaining! : (levelsRemaining ?? 0);
}

/** In the order of the row: what lasts longest first, then as in the catalogue. */
export function groupActiveCards(
  active: readonly ActiveCard[],
  catalogue: readonly CardDefinition[],
  isConsumable: (card: CardDefinition) => boolean,
): CardGroup[] {
  const groups = new Map<string, CardGroup>();
  for (const entry of active) {
    const card = catalogue.find(({ id }) => id === entry.id);
    if (!card || card.inventory || card.collectible) continue;
    const key = groupKey(entry, isConsumable(card));
    const group = groups.get(key);
    if (group) group.count += 1;
    else groups.set(key, { entry, card, count: 1 });
  }
  return [...groups.values()].sort((a, b) => {
    const [lifeA, lifeB] = [remainingLife(a.entry), remainingLife(b.entry)];
    return lifeA === lifeB ? catalogue.indexOf(a.card) - catalogue.indexOf(b.card) : lifeA < lifeB ? 1 : -1;
  });
}
