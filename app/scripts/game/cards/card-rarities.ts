import type { CardDefinition, CardRarity } from './types';

export interface CardRarityStyle {
  readonly rank: number;
  readonly labelKey: string;
  readonly frame: string;
  /** The style variable with the rarity's red, green and blue. */
  readonly color: string;
}

const rarity = (rank: number, id: CardRarity, english: string): CardRarityStyle =>
  Object.freeze({
    rank,
    labelKey: `xp.rarity.${english}`,
    frame: `assets/cards/card_frame_${english}.png`,
    color: `var(--card-rgb-${id})`,
  });

/** How rare a card looks. How often it is offered is told by its `probability` alone. */
export const CARD_RARITIES: Readonly<Record<CardRarity, CardRarityStyle>> = Object.freeze({
  comun: rarity(1, 'comun', 'common'),
  rara: rarity(2, 'rara', 'rare'),
  epica: rarity(3, 'epica', 'epic'),
  legendaria: rarity(4, 'legendaria', 'legendary'),
});

export function cardRarity(card: Pick<CardDefinition, 'rarity'> | null | undefined): CardRarityStyle {
  const id = card?.rarity;
  return id && Object.hasOwn(CARD_RARITIES, id) ? CARD_RARITIES[id] : CARD_RARITIES.comun;
}
