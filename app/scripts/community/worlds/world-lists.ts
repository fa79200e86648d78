/** The lists of one load: their sections, the worlds' cards in them, and the button for the next page. */
import { watchAvatar } from '../card-parts';
import type { PublicWorld } from '../catalog-types';
import type { CatalogSnapshot, PublicWorldsClient } from '../public-worlds-client';
import { onlineWorldRatingMarkup, type RatingSummary } from '../rating-badge';
import { type CommunityCategory, sectionId } from '../screen/categories';
import { escapeMarkup as esc } from '../social-markup';
import type { CardAssets } from './card-assets';
import type { CommunityCatalogDeps } from './catalog-ports';
import { createWorldCard } from './world-card';

/** With less than this left below, the next page is asked for. */
const NEAR_END_PX = 300;

/**
 * What ties the lists to one load: the client brings pages, the signal ends the listeners, and
 * isCurrent tells after a wait whether the result is still wanted.
 */
export interface CatalogLoad {
  client: PublicWorldsClient;
  signal: AbortSignal;
  isCurrent(): boolean;
}

/**
 * Worlds have to be learned before they are shown: a card is made only from what is known, and an
 * unknown world gets none.
 */
export interface WorldLists {
  readonly element: HTMLElement;
  /** Fetches these worlds' ratings and their creators' pictures, and knows them from then on. */
  learn(worlds: readonly PublicWorld[]): Promise<void>;
  /** Takes the place of the loading bar. */
  show(body: HTMLElement, page: readonly PublicWorld[]): void;
  /**
   * Adds cards for worlds not yet listed, then brings the order and the button up to date.
   */
  updatePage(snapshot: CatalogSnapshot): Promise<void>;
  /**
   * The card is in no grid yet; placing it is up to the caller. Null if the load is over or the
   * world was never learned.
   */
  createFavoriteCard(worldId: string): HTMLElement | null;
}

function listsMarkup(translate: (key: string) => string): string {
  const grid = (name: string) => `<div id="online-${name}-grid" class="online-grid"></div>`;
  // The campaigns' half starts hidden, the worlds' half is visible from the start.
  const groups = (campaigns: string, worlds: string) => `
<div class="online-content-group" hidden><h2>${esc(translate('community.campaigns'))}</h2>${grid(campaigns)}</div>
<div class="online-content-group"><h2>${esc(translate('community.worlds'))}</h2>${grid(worlds)}</div>`;
  // Only explore starts visible. Each section is labelled by the tab whose id carries the same
  // category.
  const section = (category: CommunityCategory, content: string) =>
    `<section id="${sectionId(category)}" role="tabpanel" aria-labelledby="online-${category}-tab"${category === 'explore' ? '' : ' hidden'}>${content}</section>`;
  return `${section('explore', grid('explore'))}
${section('campaigns', grid('campaigns'))}
${section('favorites', groups('favorite-campaigns', 'favorites'))}
${section('recent', groups('recent-campaigns', 'recent'))}
<div id="online-favorites-notice" role="status">${esc(translate('community.favoriteLimit'))}</div>
<div id="online-search-empty" role="status">${esc(translate('community.searchEmpty'))}</div>`;
}

export function createWorldLists(
  deps: CommunityCatalogDeps,
  assets: CardAssets,
  load: CatalogLoad,
): WorldLists {
  const { document, translate, screen } = deps;
  const { client, signal, isCurrent } = load;
  /** As they are shown: with their creators' pictures. */
  const known = new Map<string, PublicWorld>();
  // Holds undefined for a world that was learned without votes.
  const ratings = new Map<string, RatingSummary | undefined>();
  // Handed to the screen in show, so a rating refreshed on a world's page lands in this same map.
  const ratingHtmlById = new Map<string, string>();
  /** The worlds that have a card in the explore grid. */
  const listed = new Set<string>();

  const element = Object.assign(document.createElement('div'), { className: 'online-worlds-lists' });
  element.innerHTML = listsMarkup(translate);
  const moreButton = Object.assign(document.createElement('button'), {
    type: 'button',
    className: 'online-load-more',
  });

  async function learn(worlds: readonly PublicWorld[]): Promise<void> {
    const ids = worlds.map(({ worldId }) => worldId);
    // A world without a creator adds nothing to the list.
    const creators = worlds.flatMap(({ userId }) => userId || []);
    // Each request catches its own failure, so losing the ratings doesn't cost the pictures, and
    // the worlds become known even if both fail.
    const [votes, profiles] = await Promise.all([
      deps.stats.fetchWorldRatings(ids).catch(() => null),
      deps.loadPublicProfileMap(creators, { signal }).catch(() => null),
    ]);
    for (const world of worlds) {
      const creatorPicture = profiles?.get(world.userId ?? '')?.avatar;
      // The picture goes onto a copy, leaving the caller's object unchanged. Learning a world
      // again replaces its entry but keeps its place in the map's order.
      known.set(world.worldId, creatorPicture ? { ...world, creatorPicture } : world);
      ratings.set(world.worldId, votes?.[world.worldId]);
    }
  }

  // Makes a new card on each call, so one world can stand in explore, recent and favorites at
  // once. The placement tells these cards apart.
  function appendWorldCard(
    worldId: string,
    placement: string | number,
    grid?: Element | null,
  ): HTMLElement | null {
    const world = known.get(worldId);
    if (!world) return null;
    const rating = ratings.get(worldId);
    ratingHtmlById.set(worldId, onlineWorldRatingMarkup(rating));
    const isFavorite = deps.favorites.order().includes(worldId);
    const card = createWorldCard(deps, world, { placement, rating, isFavorite });
    watchAvatar(card, signal);
    grid?.append(card);
    deps.favoriteDrag.bindCard(card);
    assets.prepareWhenNear(card, signal);
    return card;
  }

  // Keeps explore to one card per world. The id is marked before the card is made, so the world
  // must already be known.
  function list(worldId: string, placement: number): void {
    if (listed.has(worldId)) return;
    listed.add(worldId);
    appendWorldCard(worldId, placement, element.querySelector('#online-explore-grid'));
  }

  /** Once a search is over, what it found waits for its page again, and the list begins as it did before. */
  function followCatalogue(): void {
    const { worlds, query } = client.snapshot();
    const grid = element.querySelector('#online-explore-grid');
    // During a search, or before any world has loaded, the grid is left alone.
    if (!grid || query || !worlds.length) return;
    const cards = new Map([...grid.children].map((card) => [(card as HTMLElement).dataset.worldId, card]));
    // In the catalogue's order; worlds that have no card yet are passed over.
    const wanted = worlds.flatMap(({ worldId }) => cards.get(worldId) ?? []);
    for (const [worldId = '', card] of cards) {
      // A page that is on its way opens only from a card that still stands.
      if (wanted.includes(card) || card.matches('.assets-ready[aria-busy="true"]')) continue;
      card.remove();
      // Forgotten here too, or the world would get no card when its own page comes. What was
      // learned about it stays.
      listed.delete(worldId);
    }
    // Moves only cards that are out of place. With C, A, B in the grid and A, B, C wanted, A goes
    // before C, then B before C, and C already stands right. A card kept for its opening page ends
    // up behind the wanted ones.
    for (const [index, card] of wanted.entries())
      if (grid.children[index] !== card) grid.insertBefore(card, grid.children[index] ?? null);
  }

  async function updatePage({ worlds }: CatalogSnapshot): Promise<void> {
    // Measured against the explore grid, not against what is known: a world learned for another
    // list still needs its card here.
    const fresh = worlds.filter(({ worldId }) => !listed.has(worldId));
    if (fresh.length) {
      await learn(fresh);
      // The load may have ended while the ratings were fetched; then neither the grid nor the
      // screen is touched.
      if (!isCurrent()) return;
      const order = [...known.keys()];
      // Placement counts from 1 in the order of learning: with two worlds known before, the next
      // one has index 2 and placement 3.
      for (const { worldId } of fresh) list(worldId, order.indexOf(worldId) + 1);
      screen.worldEntries = [...known.values()];
    }
    // Needed even without fresh worlds, since the end of a search may only take cards away.
    followCatalogue();
    // Asked for again, because the snapshot passed in may have aged during the wait.
    const { busy, hasMore, error } = client.snapshot();
    const offer = error ? 'worlds.retry' : 'campaigns.loadMore';
    // An error keeps the button in view even if no further page is known, so that the player can
    // retry.
    moreButton.hidden = !hasMore && !error;
    moreButton.disabled = busy;
    moreButton.textContent = translate(busy ? 'campaigns.loadingWorlds' : offer);
    deps.search.arrangeOnlineWorldCards();
  }

  function offerMore(body: HTMLElement): void {
    function onScroll(): void {
      // The button's own hidden attribute counts as well as a section's, so nothing loads from
      // another tab or after the last page.
      if (!isCurrent() || body.classList.contains('detail-mode') || moreButton.closest('[hidden]')) return;
      // With a height of 2000, scrolled to 1200 in a window of 600, 200 are left and the next page
      // is asked for. At the very top nothing is, however short the list.
      const below = body.scrollHeight - body.scrollTop - body.clientHeight;
      if (body.scrollTop > 0 && below < NEAR_END_PX) void client.loadMore();
    }
    element.querySelector(`#${sectionId('explore')}`)?.append(moreButton);
    // Both listeners end with the load's signal. The body was handed in and may outlive these
    // lists, so its listener must not stay behind.
    moreButton.addEventListener('click', () => client.loadMore(), { signal });
    body.addEventListener('scroll', onScroll, { signal, passive: true });
  }

  return {
    element,
    learn,
    updatePage,
    show(body, page) {
      screen.worldEntries = [...known.values()];
      screen.ratingHtmlById = ratingHtmlById;
      // Fills the grids while they are still detached; the body then takes them in one step.
      for (const [index, { worldId }] of page.entries()) list(worldId, index);
      for (const [index, worldId] of deps.recentWorlds.order(new Set(known.keys())).entries())
        appendWorldCard(worldId, `recent:${index}`, element.querySelector('#online-recent-grid'));
      body.replaceChildren(element);
      offerMore(body);
    },
    createFavoriteCard: (worldId) => (isCurrent() ? appendWorldCard(worldId, `favorite:${worldId}`) : null),
  };
}
