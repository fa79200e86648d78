/*
 * Fills the tab of blocks: a list of tiles by section, beside a panel that shows the details of
 * one block. The markup is written once; after that a click only hands its tile to the navigation,
 * and a detail is drawn when `_activateInventoryCard` is called with an id. The id on show lives
 * in `navigation.activeCardId`, which this code shares with the navigation. The caller has to run
 * the returned release when the tab goes, because the listeners sit on `content` and outlast the
 * markup inside it.
 */
import { pagePointsText } from '../../game/effects/points-text';
import { DEFAULT_LINK_POINTS, groupScore, linkMultiplier } from '../../rules/link-scoring';
import { syncInventoryObstacleAnimations } from '../obstacle-animation-sync';
import { BLOCK_SECTIONS, type CatalogueBlock } from './block-sections';
import { createDescriptionAutoScroll } from './description-scroll';
import { showInDetailPanel } from './detail-panel';
import type { InventoryNavigation } from './navigation';
import type { InventoryRuntimePorts, InventoryScreenActions } from './types';

/** Where a catalogue stands, and whom it tells what it can do. */
export interface CatalogueDeps {
  /**
   * Its whole inner markup is replaced when a catalogue is built.
   */
  content: HTMLElement;
  ports: InventoryRuntimePorts;
  /**
   * Written to, not only read: the catalogue puts its own callbacks on this object.
   */
  actions: InventoryScreenActions;
  navigation: InventoryNavigation;
}

/**
 * The tuple keeps its literal types, so a pill can't be asked for a size that isn't listed here.
 */
const SCORED_LINKS = [2, 3, 4] as const;
const JACKPOT_LINK = 4;
const JACKPOT_ART = 'assets/jackpot.png';

/**
 * Finds a block by the id that a tile carries. Ids have to be unique across the sections: of two
 * blocks with one id both would get a tile, but only the later one would ever be shown in detail.
 */
const BLOCKS: ReadonlyMap<string, CatalogueBlock> = new Map(
  BLOCK_SECTIONS.flatMap(({ blocks }) => blocks).map((block) => [block.id, block]),
);

/** Red, green and blue, as the style sheet mixes them. */
const rgb = (color: number): string => [color >> 16, (color >> 8) & 255, color & 255].join(',');

const isStandard = ({ fixed, hazard, special }: CatalogueBlock): boolean => !fixed && !hazard && !special;

/** Fills the content with the BLOCKS tab; answers its release. */
export function buildBlockInventory({ content, ports, actions, navigation }: CatalogueDeps): () => void {
  // These are called without `ports` in front, so they can't rely on `this`.
  const { document, translate, escapeHtml, tLabel, tBlockInfo } = ports;
  const descriptions = createDescriptionAutoScroll(ports);

  const text = (key: string): string => escapeHtml(translate(key));

  // The id is written twice; `_activateInventoryCard` reads `data-block-id` to mark the active
  // tile. The preview is markup and goes in as it is, and so it gets the plain name, not the
  // escaped one.
  function tileMarkup(block: CatalogueBlock): string {
    const name = tLabel(block);
    const id = escapeHtml(block.id);
    // Each mark brings its own leading space, since it is glued to the class before it.
    const marks = `${block.hazard ? ' hazard' : ''}${block.fixed ? ' fixed' : ''}`;
    return `<button type="button" class="inventory-card block-catalog-tile${marks}" data-inventory-id="${id}"
      data-block-id="${id}" aria-label="${escapeHtml(name)}" style="--br: ${rgb(block.color)}"
      >${block.preview(ports, name)}</button>`;
  }

  // The number shown is the group's score for this size times the multiplier for a link of that
  // size, with `points` as the worth of the block.
  function pillMarkup(size: (typeof SCORED_LINKS)[number], points: number, winsJackpot: boolean): string {
    const hint = text('inventory.jackpotHint');
    const jackpot = winsJackpot
      ? `<img class="inv-pill-jackpot" src="${JACKPOT_ART}" alt="" title="${hint}" aria-label="${hint}" role="img">`
      : '';
    return `<span class="inv-pill${winsJackpot ? ' is-jackpot' : ''}">
      <span class="inv-pill-size">${text(`match.blocks${size}`)}</span>
      <strong>${pagePointsText(groupScore(size, points) * linkMultiplier(size), document)}</strong>
      <span class="inv-pill-unit">pts</span>${jackpot}</span>`;
  }

  // Answers plain text, which `createDetail` escapes. Standard blocks share one description, and
  // the goggles keep a locked one until the player owns a legendary creature. The order matters: a
  // standard block never gets as far as its own text.
  function descriptionOf(block: CatalogueBlock): string {
    if (isStandard(block)) return translate('inventory.stdDesc');
    if (block.id === 'secret_goggles' && !ports.ownsAnyLegendaryCreature()) {
      return translate('block.secret_goggles.descLocked');
    }
    return tBlockInfo(block.id).desc ?? '';
  }

  // Builds the frame without putting it on the page; `showDetail` does that.
  function createDetail(block: CatalogueBlock): HTMLElement {
    const { tag, tagClass = '', flavor } = tBlockInfo(block.id);
    const name = tLabel(block);
    const standard = isStandard(block);
    // Standard blocks score in any case, others only if their hazard or special is among the
    // matchable ones. Brick has neither, so both entries are undefined, `some` answers false and
    // the pills are left out.
    const scores =
      standard || [block.hazard, block.special].some((kind) => kind && ports.MATCHABLE_SPECIALS.has(kind));
    // Only a missing value takes the default; a block worth 0 points keeps its 0.
    const points = block.points ?? DEFAULT_LINK_POINTS;

    const detail = document.createElement('div');
    detail.className = 'inv-detail-frame inv-block-detail';
    // The property takes bare channels: brick's 0x9ea8b4 becomes "158,168,180".
    detail.style.setProperty('--br', rgb(block.color));
    detail.innerHTML = `
      <div class="inv-detail-glow"></div>
      <div class="inv-detail-preview">${block.preview(ports, name)}</div>
      <h2 class="inv-detail-name">${escapeHtml(name)}</h2>
      ${tag ? `<span class="inv-detail-tag ${escapeHtml(tagClass)}">${escapeHtml(tag)}</span>` : ''}
      ${
        scores
          ? `<div class="inv-pills">${SCORED_LINKS.map((size) =>
              pillMarkup(size, points, standard && size === JACKPOT_LINK),
            ).join('')}</div>`
          : ''
      }
      ${standard && flavor ? `<p class="inv-detail-flavor">${escapeHtml(flavor)}</p>` : ''}
      <hr class="inv-detail-rule">
      <div class="inv-detail-desc"><p>${escapeHtml(descriptionOf(block))}</p></div>`;
    return detail;
  }

  // The frame has to be in the panel before the animations are synced there. The scroll then
  // starts on the description of the frame just shown, not on the first one found in the panel.
  function showDetail(block: CatalogueBlock): void {
    const panel = content.querySelector<HTMLElement>('.inv-detail');
    if (!panel) return;
    const frame = showInDetailPanel(panel, createDetail(block), 'is-block-change-soft');
    syncInventoryObstacleAnimations(panel, document);
    descriptions.start(frame.querySelector<HTMLElement>('.inv-detail-desc'));
  }

  // A click may land on a picture inside the tile, hence `closest`. The mode navigation is left
  // first, silently and without moving the focus, and then the navigation takes over the tile.
  function handleClick(event: Event): void {
    const tile = (event.target as Element).closest<HTMLElement>('.block-catalog-tile');
    if (!tile) return;
    navigation.exitModeNav({ focus: false, sound: false });
    navigation.syncSelectionFromCard(tile);
  }

  /** The gold of the pill says enough where the icon can't be had. */
  function handleMissingPicture(event: Event): void {
    const image = event.target as HTMLElement;
    if (image.classList.contains('inv-pill-jackpot')) image.hidden = true;
  }

  const sections = BLOCK_SECTIONS.map(
    ({ titleKey, blocks }) => `<h2 class="inv-section-title">${text(titleKey)}</h2>
      <div class="inv-grid">${blocks.map(tileMarkup).join('')}</div>`,
  );
  content.innerHTML = `<div class="inv-list">${sections.join('')}</div>
    <aside class="inv-detail" aria-live="polite"><p class="inv-placeholder">${text('inventory.placeholder')}</p></aside>`;

  // An id that is already active is ignored, so the panel isn't rebuilt and its description
  // doesn't start scrolling afresh.
  actions._activateInventoryCard = (id) => {
    if (id === navigation.activeCardId) return;
    navigation.activeCardId = id;
    for (const tile of content.querySelectorAll<HTMLElement>('.block-catalog-tile')) {
      tile.classList.toggle('active', tile.dataset.blockId === id);
    }
    // With an unknown id the marks have already changed, but the panel keeps what it showed.
    const block = BLOCKS.get(id);
    if (block) showDetail(block);
  };
  content.addEventListener('click', handleClick);
  // Errors of images don't bubble, so `content` hears of them only while capturing.
  content.addEventListener('error', handleMissingPicture, true);
  // An id left from an earlier build would make `_activateInventoryCard` take the same block for
  // shown and draw nothing. The selection comes last, when tiles and callback are both in place.
  navigation.activeCardId = null;
  navigation.setSelected(0, { scroll: false });
  syncInventoryObstacleAnimations(content, document);

  // Stops the scroll and the listeners; the markup and the callback on `actions` stay until
  // something replaces them.
  return () => {
    descriptions.stop();
    content.removeEventListener('click', handleClick);
    content.removeEventListener('error', handleMissingPicture, true);
  };
}
