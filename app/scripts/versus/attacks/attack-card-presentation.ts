import type { CardDefinition } from '../../game/cards/types';

export interface AttackCardPresentation {
  title: string;
  asset: string;
}

export interface AttackCardPresentationDeps {
  cards(): readonly CardDefinition[];
  cardText(text: CardDefinition['label']): string;
  /** As a language tag. */
  locale(): string;
}

/** How the card of an attack is shown to its victim; null for an attack that no card stands for. */
export function versusAttackCardPresentation(
  kind: string,
  { cards, cardText, locale }: AttackCardPresentationDeps,
): AttackCardPresentation | null {
  const card = cards().find(
    ({ attackKind, attackTitle, asset }) => attackKind === kind && attackTitle && asset,
  );
  return card ? { title: cardText(card.label).toLocaleUpperCase(locale()), asset: String(card.asset) } : null;
}
