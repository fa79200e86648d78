/*
 * Fills a card tab with tiles, one for each group of cards, and a panel that shows the face of one
 * card with its variants as radio buttons. Clicks on tiles go through the navigation and come back
 * as `_activateInventoryCard`; clicks on variants go straight to `selectVariant`. Both ways end in
 * `showCardDetail`, which redraws the panel. The active id, the variant index and the variant mode
 * are kept on `navigation`, while `chosen` remembers an index for each group. The returned release
 * has to run when the tab goes, since the listeners sit on `content`.
 */
import { cardRarity } from '../../game/cards/card-rarities';
import type { CardDefinition } from '../../game/cards/types';
import { showCardStandIn } from '../card-placeholder';
import type { CatalogueDeps } from './block-catalogue';
import { type CardGroup, cardSections, defaultVariantOf, faceModeOf } from './card-sections';
import { showInDetailPanel } from './detail-panel';
import type { InventoryMode, VariantNavOptions } from './types';

export interface CardCatalogueDeps extends CatalogueDeps {
  /**
   * Decides which shelves are shown, and also by which rules faces and durations are worded.
   */
  mode: Exclude<InventoryMode, 'blocks'>;
}

/**
 * Sits on `content`, which outlives the tab, so a new build has to take it off.
 */
const VARIANT_NAV_MARK = 'inventory-variant-nav-active';

/** Fills the content with one of the card tabs; answers its release. */
export function buildCardInventory({
  content,
  ports,
  actions,
  navigation,
  mode,
}: CardCatalogueDeps): () => void {
  const { document, translate, escapeHtml, cardText, requestFrame } = ports;

  // The shelves are read once for each build. Whether a card is owned is asked again with each
  // detail, but the tiles keep what they showed at first.
  const sections = cardSections(mode, {
    cards: ports.CARD_DEFS,
    legendaries: ports.legendaryCollectibleDefs(),
    bossCard: ports.zirarozVisibility(),
  });
  const groups: ReadonlyMap<string, CardGroup> = new Map(
    sections.flatMap((section) => section.groups).map((group) => [group.id, group]),
  );
  /** The chosen variant of each group that has been looked at. */
  const chosen = new Map<string, number>();

  const text = (key: string): string => escapeHtml(translate(key));
  // Only collectible cards can be missing; others count as present without asking for ownership.
  const isMissing = (card: CardDefinition): boolean =>
    Boolean(card.collectible) && !ports.ownsProfileCard(card.id);
  const missingName = (card: CardDefinition): string => (card.victoryOnly ? cardText(card.label) : '?');

  const activeGroup = (): CardGroup | undefined => groups.get(navigation.activeCardId ?? '');
  // Brings any number into the group's range: among 4 variants 7 becomes 3, -1 becomes 0, and NaN
  // becomes 0 as well.
  const clampVariant = ({ variants }: CardGroup, index: number): number =>
    Math.min(Math.max(Math.trunc(Number(index)) || 0, 0), variants.length - 1);
  const chosenVariant = (group: CardGroup): number =>
    clampVariant(group, chosen.get(group.id) ?? defaultVariantOf(group));

  // Drawn from the group's first card, which need not be the variant that the panel opens with. A
  // missing card shows the mystery picture, and its label adds the hint where to find it.
  function tileMarkup({ id, representative: card }: CardGroup): string {
    const missing = isMissing(card);
    const art = missing ? ports.legendaryMysteryAsset(card) : (card.asset ?? '');
    const label = missing
      ? `${missingName(card)} ${ports.legendaryFindInWorldHint(card)}`
      : cardText(card.label);
    const cardId = escapeHtml(id);
    return `<button type="button" class="inventory-card card-catalog-card art-only${missing ? ' is-missing' : ''}"
      data-inventory-id="${cardId}" data-card-id="${cardId}" aria-label="${escapeHtml(label)}"
      style="--br: ${cardRarity(card).color}"
      ><img class="inv-card-art" src="${escapeHtml(art)}" alt="" draggable="false"
        data-card-name="${escapeHtml(missing ? missingName(card) : cardText(card.label))}"></button>`;
  }

  /** The card as the player may see it: a creature that isn't captured yet keeps its secret. */
  function shownCard(card: CardDefinition): CardDefinition {
    // An owned card passes through as it is. Otherwise a copy is changed, because the definition
    // itself is shared with the rest of the game. Both descriptions are replaced, or the real text
    // could still reach the face.
    if (!isMissing(card)) return card;
    const hint = ports.legendaryFindInWorldHint(card);
    return {
      ...card,
      asset: ports.legendaryMysteryAsset(card),
      label: missingName(card),
      desc: hint,
      campaignDesc: hint,
    };
  }

  // Only the chosen button is in the tab order, so Tab enters the group once and not at each
  // variant.
  function variantMarkup(card: CardDefinition, index: number, isChosen: boolean): string {
    const rarity = ports.cardRarityLabel(card);
    // The chance is blank outside admin mode. Blank parts are filtered out before joining, so no
    // lone dot is left between the others.
    const weight = ports.isAdminModeActive() ? ports.formatSpawnPercent(card.probability ?? 1) : '';
    const duration = ports.inventoryVariantDurationLabel(card, mode);
    const label = [rarity, weight, duration].filter(Boolean).join(' · ');
    return `<button type="button" class="inv-variant" role="radio" aria-checked="${isChosen}"
      tabindex="${isChosen ? 0 : -1}" data-variant-index="${index}" aria-label="${escapeHtml(label)}"
      style="--br: ${cardRarity(card).color}"
      ><span class="inv-variant-rarity">${escapeHtml([rarity, weight].filter(Boolean).join(' · '))}</span
      ><span class="inv-variant-duration">${escapeHtml(duration)}</span></button>`;
  }

  // The index has to be in range; `showCardDetail` sees to that by taking it from `chosenVariant`.
  function createDetail(group: CardGroup, index: number): HTMLElement {
    const variant = group.variants[index]!;
    const face = ports.cardInnerMarkup(shownCard(variant), { mode: faceModeOf(variant, mode) });
    const detail = document.createElement('div');
    detail.className = 'inv-detail-frame inv-card-detail';
    detail.style.setProperty('--br', cardRarity(variant).color);
    detail.innerHTML = `
      <div class="inv-card-stage"><div class="xp-card ${escapeHtml(variant.rarity ?? 'comun')}"
        ><div class="xp-card-inner">${face}</div></div></div>
      <div class="inv-variants" role="radiogroup" aria-label="${text('inventory.variants')}"
        data-count="${group.variants.length}">${group.variants
          .map((card, at) => variantMarkup(card, at, at === index))
          .join('')}</div>`;
    return detail;
  }

  // Finds its target by `aria-checked`, so the detail with the new choice has to be on the page
  // first.
  function focusChosenVariant(): void {
    content.querySelector<HTMLElement>('.inv-variant[aria-checked="true"]')?.focus({ preventScroll: true });
  }

  // Stores the clamped index in `chosen` and on `navigation` before drawing, so that both agree
  // with the button that is checked. A mere change of variant passes no card transition and marks
  // the detail instead.
  function showCardDetail(group: CardGroup, { variantChange = false } = {}): void {
    const panel = content.querySelector<HTMLElement>('.inv-detail');
    if (!panel) return;
    const index = chosenVariant(group);
    chosen.set(group.id, index);
    navigation.selectedVariantIdx = index;
    const detail = createDetail(group, index);
    detail.classList.toggle('is-variant-change', variantChange);
    showInDetailPanel(panel, detail, variantChange ? null : 'is-card-change-soft');
    content.classList.toggle(VARIANT_NAV_MARK, navigation.variantNavActive);
    if (navigation.variantNavActive) {
      // The redraw made new buttons, so the focus has to be set again. The mode is asked a second
      // time, since it may have ended before the frame came.
      requestFrame(() => {
        if (navigation.variantNavActive) focusChosenVariant();
      });
    }
  }

  // Answers whether there was a mode to leave. Unless told otherwise, it gives the focus back to
  // the active tile.
  function exitVariantNav({ focus = true, sound = true }: VariantNavOptions = {}): boolean {
    if (!navigation.variantNavActive) return false;
    navigation.variantNavActive = false;
    content.classList.remove(VARIANT_NAV_MARK);
    if (focus) {
      // The id goes into a selector, where characters such as quotes would break it unescaped.
      const id = ports.window.CSS.escape(navigation.activeCardId ?? '');
      content.querySelector<HTMLElement>(`[data-card-id="${id}"]`)?.focus({ preventScroll: true });
    }
    if (sound) ports.playAdvance();
    return true;
  }

  // Refuses when no group is active or there is nothing to choose between.
  function enterVariantNav({ sound = true }: VariantNavOptions = {}): boolean {
    const group = activeGroup();
    if (!group || group.variants.length < 2) return false;
    // Has to be set before the focus moves: focusing a variant fires `focusin`, and `handleFocus`
    // would enter the mode a second time.
    navigation.variantNavActive = true;
    navigation.selectedVariantIdx = chosenVariant(group);
    content.classList.add(VARIANT_NAV_MARK);
    focusChosenVariant();
    if (sound) ports.playAdvance();
    return true;
  }

  // False means only that no group is active. A step past either end is clamped to the current
  // variant and answers true, without redraw or sound.
  function selectVariant(index: number, { sound = false }: VariantNavOptions = {}): boolean {
    const group = activeGroup();
    if (!group) return false;
    const target = clampVariant(group, index);
    if (target === chosenVariant(group)) return true;
    chosen.set(group.id, target);
    showCardDetail(group, { variantChange: true });
    if (sound) ports.playAdvance();
    return true;
  }

  function handleClick(event: Event): void {
    const target = event.target as Element;
    const variant = target.closest<HTMLElement>('.inv-variant');
    if (variant) {
      // Entering comes before selecting, so that the redraw finds the mode active and moves the
      // focus to the new variant. In a group of one the mode is refused, and choosing index 0
      // again changes nothing.
      if (!navigation.variantNavActive) enterVariantNav({ sound: false });
      selectVariant(Number(variant.dataset.variantIndex), { sound: true });
      return;
    }
    const tile = target.closest<HTMLElement>('.card-catalog-card');
    if (!tile) return;
    // Both modes end silently and without touching the focus before the new tile is selected.
    navigation.exitModeNav({ focus: false, sound: false });
    exitVariantNav({ focus: false, sound: false });
    navigation.syncSelectionFromCard(tile);
  }

  // Reaching a variant by keyboard thus starts the same mode as a click.
  function handleFocus(event: Event): void {
    const isVariant = (event.target as Element).closest('.inv-variant');
    if (isVariant && !navigation.variantNavActive) enterVariantNav({ sound: false });
  }

  /** Only on its way down does such an event pass here. The faces of cards help themselves. */
  function handleMissingPicture(event: Event): void {
    const image = event.target as HTMLImageElement;
    const name = image.dataset.cardName;
    if (name === undefined) return;
    image.parentElement?.setAttribute('data-stand-in', name);
    showCardStandIn(image, name);
  }

  content.innerHTML = `<div class="inv-list">${sections
    .map(
      ({ titleKey, groups: tiles }) => `<h2 class="inv-section-title">${text(titleKey)}</h2>
        <div class="inv-grid inv-card-grid">${tiles.map(tileMarkup).join('')}</div>`,
    )
    .join('')}</div>
    <aside class="inv-detail is-card-mode" aria-live="polite"
      ><p class="inv-placeholder">${text('inventory.placeholderCard')}</p></aside>`;

  // The object is filled, not replaced, so whoever already holds it sees the new callbacks.
  Object.assign(actions, {
    _activateInventoryCard(id: string) {
      if (id === navigation.activeCardId) return;
      // The mode belongs to the old card, so it ends before the id changes.
      exitVariantNav({ focus: false, sound: false });
      navigation.activeCardId = id;
      for (const tile of content.querySelectorAll<HTMLElement>('.card-catalog-card')) {
        tile.classList.toggle('active', tile.dataset.cardId === id);
      }
      const group = groups.get(id);
      if (!group) return;
      // Coming back to a card starts at its default again, whatever variant was picked before.
      chosen.set(id, defaultVariantOf(group));
      showCardDetail(group);
    },
    _selectInventoryVariant: selectVariant,
    _enterInventoryVariantNav: enterVariantNav,
    // Moves one step whatever the size of `direction`: from index 2, -5 leads to 1. It works only
    // within the variant mode.
    _moveInventoryVariantSelection(direction: number, { sound = true }: VariantNavOptions = {}) {
      const group = activeGroup();
      if (!navigation.variantNavActive || !group || group.variants.length < 2) return false;
      return selectVariant(chosenVariant(group) + Math.sign(direction), { sound });
    },
    _exitInventoryVariantNav: exitVariantNav,
  } satisfies typeof actions);
  content.addEventListener('click', handleClick);
  // Unlike `focus`, this event bubbles, so one listener on `content` is enough.
  content.addEventListener('focusin', handleFocus);
  content.addEventListener('error', handleMissingPicture, true);

  // State left from another tab is cleared before the first tile is selected; with an old id still
  // in place, activating the same card would draw nothing.
  navigation.variantNavActive = false;
  navigation.selectedVariantIdx = 0;
  navigation.activeCardId = null;
  content.classList.remove(VARIANT_NAV_MARK);
  navigation.setSelected(0, { scroll: false });

  return () => {
    content.removeEventListener('click', handleClick);
    content.removeEventListener('focusin', handleFocus);
    content.removeEventListener('error', handleMissingPicture, true);
  };
}
