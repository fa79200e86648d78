/*
 * Sorts card definitions onto the titled shelves of a card tab and folds cards with one picture
 * into groups. `cardSections` takes the campaign or the versus shelves by mode, drops the empty
 * ones and only then groups, so a tile holds just the variants that fit its shelf. `faceModeOf`
 * stands apart: it tells for a single card under which rules its face is read. The given lists and
 * cards are left unchanged.
 */
import {
  cardSupportsMode,
  isNativeVersusCard,
  sortDeathmatchExclusiveCardsLast,
} from '../../game/cards/card-mode-policy';
import { CARD_MODE } from '../../game/cards/card-modes';
import { cardRarity } from '../../game/cards/card-rarities';
import type { CardDefinition } from '../../game/cards/types';
import type { BossCardVisibility, InventoryMode } from './types';

/** Cards that differ only in rarity and strength: one tile. */
export interface CardGroup {
  /** Of its first card. */
  id: string;
  /** The first card, which makes the tile. */
  representative: CardDefinition;
  /** From common to legendary. */
  variants: readonly CardDefinition[];
}

export interface CardSection {
  titleKey: string;
  groups: readonly CardGroup[];
}

/**
 * Legendaries come as a list of their own, because the campaign shelves leave out collectible
 * cards from `cards`. The versus shelves use neither them nor `bossCard`.
 */
export interface CardShelves {
  cards: readonly CardDefinition[];
  legendaries: readonly CardDefinition[];
  bossCard: BossCardVisibility;
}

const SECRET_HINT = 'secret_hint';
const BOSS_CARD = 'legendary_ziraroz';

/**
 * One fitting mode is enough.
 */
const supports = (card: CardDefinition, ...modes: (keyof typeof CARD_MODE)[]): boolean =>
  modes.some((mode) => cardSupportsMode(card, CARD_MODE[mode]));

const isInventory = (card: CardDefinition): boolean => Boolean(card.inventory);

/** Belongs to campaign races between rivals. */
const isForVersusCampaign = (card: CardDefinition): boolean =>
  Boolean(
    card.requiresVersusCampaign ||
      card.versusCampaignOnly ||
      card.requiresCampaignRulesInVersus ||
      card.requiresPreviousLevel,
  );

/** Whether the card can be won against rivals. */
export function supportsVersusInventoryCard(card: CardDefinition): boolean {
  // These are refused before the modes are asked, so a chest stays out even if it supports a duel.
  if (card.collectible || card.id === SECRET_HINT || card.id.startsWith('chest_')) return false;
  // Campaign support alone isn't enough. A campaign card with `requiresPreviousLevel` gets in,
  // while one without any mark of the versus campaign needs duel or deathmatch.
  return (supports(card, 'CAMPAIGN') && isForVersusCampaign(card)) || supports(card, 'DUEL', 'DEATHMATCH');
}

/** The last boss stays a secret until the player has reached him. */
export function visibleLegendaryInventoryCards(
  cards: readonly CardDefinition[],
  { reachedInferno, ownedZiraroz, adminUnlockPreview }: BossCardVisibility,
): CardDefinition[] {
  // Any one of the three reveals the boss.
  const knowsBoss = reachedInferno || ownedZiraroz || adminUnlockPreview;
  return cards.filter(({ id }) => id !== BOSS_CARD || knowsBoss);
}

/** In the order in which their pictures first occur. */
export function groupCards(cards: readonly CardDefinition[]): CardGroup[] {
  const byArt = new Map<string, [CardDefinition, ...CardDefinition[]]>();
  for (const card of cards) {
    // A card without a picture goes by its id, or such cards would all share one tile.
    const art = card.asset || card.id;
    const group = byArt.get(art);
    if (group) group.push(card);
    else byArt.set(art, [card]);
  }
  // The sort works on a copy, so the first card found still gives id and tile: gold_2 (legendary)
  // before gold_1 (rare) makes a group gold_2 whose variants run gold_1, gold_2. Equal ranks keep
  // their order.
  return [...byArt.values()].map((group) => ({
    id: group[0].id,
    representative: group[0],
    variants: group.toSorted((a, b) => cardRarity(a).rank - cardRarity(b).rank),
  }));
}

/** The variant that a tile shows first. */
export function defaultVariantOf({ variants }: CardGroup): number {
  // Without a card of rank 1 this is -1, which the next line turns into 0, the lowest rarity there
  // is.
  const common = variants.findIndex((card) => cardRarity(card).rank === 1);
  return Math.max(0, common);
}

/**
 * Pairs of title key and cards, in the order in which the tab shows them. The secret hint is taken
 * out of the upgrades and put back at their end.
 */
function campaignShelves({ cards, legendaries, bossCard }: CardShelves): [string, CardDefinition[]][] {
  const campaign = cards.filter((card) => !card.collectible && supports(card, 'CAMPAIGN'));
  const upgrades = campaign.filter((card) => !isInventory(card));
  return [
    [
      'inventory.cardUpgrades',
      [
        ...upgrades.filter(({ id }) => id !== SECRET_HINT),
        ...upgrades.filter(({ id }) => id === SECRET_HINT),
      ],
    ],
    ['inventory.cardItems', campaign.filter(isInventory)],
    ['inventory.cardLegendary', visibleLegendaryInventoryCards(legendaries, bossCard)],
  ];
}

/**
 * Upgrades made for versus are kept apart from those that also serve elsewhere; only the latter
 * keep their order untouched.
 */
function versusShelves({ cards }: CardShelves): [string, CardDefinition[]][] {
  const versus = cards.filter(supportsVersusInventoryCard);
  const upgrades = versus.filter((card) => !isInventory(card));
  return [
    ['inventory.cardItems', sortDeathmatchExclusiveCardsLast(versus.filter(isInventory))],
    ['inventory.cardVersusModes', sortDeathmatchExclusiveCardsLast(upgrades.filter(isNativeVersusCard))],
    ['inventory.cardStandardUpgrades', upgrades.filter((card) => !isNativeVersusCard(card))],
  ];
}

/** What a card tab shows; a section without cards is left out. */
export function cardSections(mode: Exclude<InventoryMode, 'blocks'>, shelves: CardShelves): CardSection[] {
  const sections = mode === 'cards' ? campaignShelves(shelves) : versusShelves(shelves);
  return sections
    .filter(([, cards]) => cards.length > 0)
    .map(([titleKey, cards]) => ({ titleKey, groups: groupCards(cards) }));
}

/** The rules under which a card's face is worded. */
export function faceModeOf(
  card: CardDefinition,
  mode: InventoryMode,
): (typeof CARD_MODE)[keyof typeof CARD_MODE] {
  // Duel is asked first, so a card for both reads as in a duel. One that supports neither falls
  // through to the campaign wording.
  if (mode === 'versus-cards') {
    if (supports(card, 'DUEL')) return CARD_MODE.DUEL;
    if (supports(card, 'DEATHMATCH')) return CARD_MODE.DEATHMATCH;
  }
  return CARD_MODE.CAMPAIGN;
}
