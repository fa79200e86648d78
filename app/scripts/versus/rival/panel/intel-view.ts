/*
 * Draws the rival's cards and items as rows of thumbnails in the side menu. Intel entries are
 * first counted into stacks, then matched with their definitions, and at last turned into
 * elements. Visibility and content are decided apart: a row that may be shown but has nothing to
 * list gets a dash. Each render rebuilds both rows from nothing, so no state is kept between
 * calls.
 */
import type { CardDefinition, LocalizedText } from '../../../game/cards/types';
import { type GameplayItems, stacksOf } from '../../../inventory/gameplay-items';
import type { IntelCard, NormalizedIntel } from '../../stream/intel-types';
import { NO_VALUE } from './progress';
import { itemsOfIntel } from './reveal-access';

export interface VersusOpponentIntelViewDeps {
  document: Document;
  renderStats(): void;
  showCards(): boolean;
  showItems(): boolean;
  intel(): NormalizedIntel | null;
  language(): string;
  cardDefs: readonly CardDefinition[];
  cardText(field: LocalizedText): string;
  cardRarityLabel(card: CardDefinition): string;
  inventoryItemMeta: GameplayItems['itemMeta'];
}

/**
 * `card` is undefined for a plain item, which then gets neither the card class nor a rarity colour
 * class.
 */
interface Thumb {
  src: string | undefined;
  title: string;
  count: number;
  card: CardDefinition | undefined;
}

const ENGLISH_LABELS = { cards: "Opponent's active cards", items: "Opponent's inventory" };
/**
 * Looked up by the exact language string, so a language without an entry here gets the English
 * labels.
 */
const ROW_LABELS: Readonly<Partial<Record<string, typeof ENGLISH_LABELS>>> = {
  es: { cards: 'Cartas activas del rival', items: 'Inventario del rival' },
  'zh-CN': { cards: '对手的生效卡牌', items: '对手的道具' },
};

/**
 * One thumb per card id, in the order of first appearance, which the Map keeps. The ids slow,
 * bomb, slow give slow with count 2, then bomb with count 1.
 */
function cardThumbs(cards: readonly IntelCard[], deps: VersusOpponentIntelViewDeps): Thumb[] {
  const counts = new Map<string, number>();
  for (const { id } of cards) counts.set(id, (counts.get(id) ?? 0) + 1);
  return [...counts].flatMap(([cardId, count]) => {
    const card = deps.cardDefs.find(({ id }) => id === cardId);
    // The empty array makes `flatMap` drop an id that has no definition.
    if (!card) return [];
    return {
      src: card.asset,
      title: `${deps.cardText(card.label)} · ${deps.cardRarityLabel(card)}`,
      count,
      card,
    };
  });
}

function itemThumbs(items: readonly string[], deps: VersusOpponentIntelViewDeps): Thumb[] {
  // A stack's item is either a string, for a plain item, or an object that names a card by
  // `cardId`; the two are told apart by type below.
  return stacksOf(itemsOfIntel(items)).flatMap(({ item, count }) => {
    const { src, label } = deps.inventoryItemMeta(item);
    const card = typeof item === 'string' ? undefined : deps.cardDefs.find(({ id }) => id === item.cardId);
    // The inventory shows a card that it doesn't know as a potion; here that would mislead.
    return src && (card || typeof item === 'string') ? { src, title: label, count, card } : [];
  });
}

const span = (document: Document, className: string, textContent = ''): HTMLElement =>
  Object.assign(document.createElement('span'), { className, textContent });

function thumbElement(document: Document, { src, title, count, card }: Thumb): HTMLElement {
  const thumb = span(document, `versus-intel-thumb${card ? ` is-card rarity-${card.rarity}` : ''}`);
  thumb.title = title;
  // Without a source the thumb still stands in the row, with its title and count but no image.
  if (src) thumb.append(Object.assign(document.createElement('img'), { src, alt: '', draggable: false }));
  if (count > 1) thumb.append(span(document, 'versus-intel-count', `×${count}`));
  return thumb;
}

/** The rival's cards and items in the side menu of a match, as far as the player's cards reveal them. */
export function renderVersusOpponentIntelView(deps: VersusOpponentIntelViewDeps): void {
  // Comes before the element check, so the stats are drawn even when the side menu's rows are not
  // on the page.
  deps.renderStats();
  const { document } = deps;
  const [host, cards, cardsRow, items, itemsRow] = ['intel', 'cards', 'cards-row', 'items', 'items-row'].map(
    (name) => document.getElementById(`pause-opponent-${name}`),
  );
  if (!host || !cards || !cardsRow || !items || !itemsRow) return;

  const showCards = deps.showCards();
  const showItems = deps.showItems();
  host.hidden = !showCards && !showItems;
  cards.hidden = !showCards;
  items.hidden = !showItems;
  // Both rows are emptied even when hidden, so that thumbs from an earlier reveal don't stay in
  // the page.
  cardsRow.replaceChildren();
  itemsRow.replaceChildren();
  // Reads `host.hidden` back, so it must follow the assignment above.
  document.getElementById('pause-active-cards')?.classList.toggle('has-opponent-intel', !host.hidden);

  function fill(row: HTMLElement, label: string, thumbs: readonly Thumb[]): void {
    row.setAttribute('aria-label', label);
    row.append(...thumbs.map((thumb) => thumbElement(document, thumb)));
    // Also reached when there were entries but none had a definition.
    if (!thumbs.length) row.append(span(document, 'versus-intel-empty', NO_VALUE));
  }

  const intel = deps.intel();
  const labels = ROW_LABELS[deps.language()] ?? ENGLISH_LABELS;
  // Intel of null counts as an empty list: the row stays visible and shows the dash.
  if (showCards) fill(cardsRow, labels.cards, cardThumbs(intel?.cards ?? [], deps));
  if (showItems) fill(itemsRow, labels.items, itemThumbs(intel?.items ?? [], deps));
}
