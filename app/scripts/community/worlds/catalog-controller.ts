/** Loads the published worlds into the screen's body, and leads from their cards to their pages. */
import { node } from '../../runtime/node';
import { returnFocus } from '../../runtime/start-screen';
import type { CatalogEntry, PublicCampaign, PublicWorld } from '../catalog-types';
import { createPublicWorldsClient, type PublicWorldsClient } from '../public-worlds-client';
import { LOADING_BAR_MARKUP } from '../social-markup';
import { type CardAssets, createCardAssets } from './card-assets';
import type { CommunityCatalogDeps } from './catalog-ports';
import { showWorldDetail } from './world-detail';
import { type CatalogLoad, createWorldLists, type WorldLists } from './world-lists';

export interface CommunityCatalogController extends Omit<CardAssets, 'prepareWhenNear'> {
  /** Builds the lists anew. Never fails. */
  loadOnlineWorlds(): Promise<void>;
  /** Settles when the page has its figures, or another has overtaken it. The card carries its rating along. */
  _openOnlineDetail(
    grid: HTMLElement | null,
    card: HTMLElement,
    entry: CatalogEntry,
    ratingHtml?: string,
    context?: { campaign?: PublicCampaign },
  ): Promise<void>;
  searchWorlds(query: string): void;
  isPaged(): boolean;
  hasMore(): boolean;
  /** In no grid; null for a world that the lists don't know. */
  createFavoriteCard(worldId: string): HTMLElement | null;
}

/**
 * The id must be there and not be empty; an entry with a blank campaignId is treated as a world.
 */
const isCampaign = (entry: CatalogEntry): entry is PublicCampaign =>
  'campaignId' in entry && Boolean(entry.campaignId);

export function createCommunityCatalogController(deps: CommunityCatalogDeps): CommunityCatalogController {
  const { document, translate, console, screen, navigation, favorites, campaigns } = deps;
  const assets = createCardAssets(deps);
  let running: AbortController | undefined;
  let client: PublicWorldsClient | undefined;
  /** None until the current load stands on the screen. */
  let shownLists: WorldLists | undefined;
  // Goes up with each world that is opened. completeWorld compares it before and after its request
  // to learn whether another opening came later.
  let detailRequests = 0;

  // Ends the previous load before starting its own, and forgets the lists it showed. The returned
  // object ties client, signal and isCurrent together, so that each step of a load can tell
  // whether it has been superseded.
  function beginLoad(): CatalogLoad {
    running?.abort();
    shownLists = undefined;
    const own = new AbortController();
    running = own;
    const { signal } = own;
    // The counter lives on the screen, so a load is also outdated when something else raises it.
    const token = ++screen.loadToken;
    const isCurrent = () => screen.loadToken === token && !signal.aborted;
    // The load ends with the view. Its own signal removes this listener again, so repeated loads
    // don't pile up listeners on a view signal that outlives them.
    screen.viewSignal?.addEventListener('abort', () => own.abort(), { signal });
    client = createPublicWorldsClient({
      fetch: deps.fetch,
      apiUrl: `${deps.editorApi()}/worlds/public`,
      signal,
      // Changes that arrive before the lists stand on the screen are dropped here; fill makes up
      // for them with one updatePage at its end.
      onChange: (snapshot) => isCurrent() && shownLists?.updatePage(snapshot),
    });
    return { client, signal, isCurrent };
  }

  function resetScreen(body: HTMLElement): void {
    body.classList.remove('detail-mode');
    body.scrollTop = 0;
    for (const control of document.querySelectorAll('.online-search, .online-mode-tabs'))
      control.classList.remove('is-hidden');
    document.querySelector('.online-search')?.toggleAttribute('hidden', true);
    deps.search.bindOnlineWorldSearch();
    body.innerHTML = LOADING_BAR_MARKUP;
    screen.detailState = null;
    navigation.detailActionIndex = 0;
  }

  // Starts with whatever stands in the search field, so a search survives a reload of the lists. A
  // search failure is read from the snapshot and thrown here, which brings loadOnlineWorlds to its
  // retry button.
  async function firstPage({ client }: CatalogLoad): Promise<PublicWorld[]> {
    const text = document.querySelector<HTMLInputElement>('#online-search-input')?.value ?? '';
    // The profile holds the favourites.
    await Promise.all([
      client.search(text, { immediate: true }),
      deps.user() && deps.loadUserStateFromServer(),
    ]);
    const { worlds, error } = client.snapshot();
    if (error) throw error;
    return worlds;
  }

  /** The favourite and the recent worlds that are still public; null when that couldn't be learnt. */
  async function savedWorlds({ client, isCurrent }: CatalogLoad, favoriteIds: string[]) {
    try {
      // The await is what lets the catch below see a rejection.
      return await client.ensure([...favoriteIds, ...deps.recentWorlds.order()]);
    } catch (error) {
      if (isCurrent()) console.warn('Could not load saved community worlds', error);
      return null;
    }
  }

  /** Only of those that were asked for is it known that they are gone. */
  function pruneFavorites(askedIds: string[], published: readonly PublicWorld[]): void {
    // With 'gone' and 'w0' asked for and only w0 published, the kept order is just 'w0'. A
    // favourite added while the request ran isn't among the asked ids and therefore stays.
    const isGone = (id: string) => askedIds.includes(id) && !published.some(({ worldId }) => worldId === id);
    const stored = favorites.order();
    const kept = stored.filter((id) => !isGone(id));
    // The order only ever shrinks here, so comparing lengths is enough to tell whether anything
    // has to be saved.
    if (kept.length < stored.length) void favorites.queueOrderSave(kept, stored);
  }

  // Each await may let a newer load begin, hence the check after every one: an outdated load must
  // neither draw nor prune.
  async function fill(body: HTMLElement, load: CatalogLoad): Promise<void> {
    const page = await firstPage(load);
    if (!load.isCurrent()) return;
    // Taken only after firstPage, because the profile has been loaded by then. The same array
    // later tells pruneFavorites what was asked for.
    const favoriteIds = favorites.order();
    const saved = await savedWorlds(load, favoriteIds);
    if (!load.isCurrent()) return;
    // The Set drops repeated objects, not equal ids. Where the saved worlds couldn't be had, the
    // page stands alone.
    const initial = [...new Set([...page, ...(saved ?? [])])];
    const lists = createWorldLists(deps, assets, load);
    await lists.learn(initial);
    if (!load.isCurrent()) return;
    // A null means that the request failed, which says nothing about missing worlds, so nothing is
    // pruned then.
    if (saved) pruneFavorites(favoriteIds, initial);
    lists.show(body, page);
    // Set only after show, so that onChange can't update lists that aren't on the screen yet.
    shownLists = lists;
    campaigns.mount(load.signal);
    deps.search.arrangeOnlineWorldCards();
    // Catches up with snapshots that came while shownLists was still undefined.
    void lists.updatePage(load.client.snapshot());
    // One listener serves all cards, including those added by later pages, and goes away with the
    // load.
    lists.element.addEventListener('click', onListsClick, { signal: load.signal });
  }

  function showFailure(body: HTMLElement): void {
    const retry = node(document, 'button', 'online-load-more', translate('worlds.retry'));
    retry.type = 'button';
    retry.addEventListener('click', loadOnlineWorlds);
    body.replaceChildren(node(document, 'div', 'online-loading', translate('rankings.error')), retry);
    // Focus moves to the button only when nothing else holds it, so someone typing in the search
    // field isn't interrupted.
    if (document.activeElement === document.body) returnFocus(retry);
  }

  async function loadOnlineWorlds(): Promise<void> {
    const body = document.getElementById('online-body');
    if (!body) return;
    const load = beginLoad();
    resetScreen(body);
    try {
      await fill(body, load);
    } catch (error) {
      // A superseded load fails silently; its error must not replace what the newer one is
      // showing.
      if (!load.isCurrent()) return;
      console.warn('Online worlds load failed', error);
      showFailure(body);
    }
  }

  /** Nothing when it can't be had, or is no longer wanted. */
  async function completeWorld(card: HTMLElement, summary: PublicWorld): Promise<PublicWorld | undefined> {
    const request = detailRequests;
    // The token and signal from the start are kept, since the screen's fields may have changed by
    // the time the answer comes.
    const { loadToken, viewSignal } = screen;
    card.setAttribute('aria-busy', 'true');
    card.removeAttribute('title');
    try {
      const world = await client?.detail(summary);
      // Opening w0 and then w1 raises the counter from 1 to 2. The answer for w0 still holds 1, so
      // it is discarded and only w1 gets its page.
      const isOvertaken = request !== detailRequests || loadToken !== screen.loadToken;
      if (!world || isOvertaken || viewSignal?.aborted || !card.isConnected) return;
      // The full world takes the place of its summary, so openCard finds it there the next time.
      screen.worldEntries = screen.worldEntries.map((entry) =>
        entry.worldId === world.worldId ? world : entry,
      );
      return world;
    } catch (error) {
      if (!viewSignal?.aborted) console.warn('World detail unavailable', error);
      card.title = translate('rankings.error');
    } finally {
      // Runs on every way out, also when the answer is discarded, so the card never stays marked
      // as busy.
      card.removeAttribute('aria-busy');
    }
  }

  const openDetail: CommunityCatalogController['_openOnlineDetail'] = async (
    grid,
    card,
    entry,
    _rating,
    context,
  ) => {
    if (isCampaign(entry)) return void (await campaigns.open(grid, card, entry));
    if (!grid) return;
    // Raised for complete entries too, so that opening one also overtakes a summary that is still
    // loading.
    detailRequests += 1;
    const world = entry.isSummary ? await completeWorld(card, entry) : entry;
    if (world) await showWorldDetail(deps, world, card, context?.campaign);
  };

  function openCard(card: HTMLElement, { scores }: { scores: boolean }): void {
    const { campaignId, worldId = '', worldName } = card.dataset;
    const entry = campaignId
      ? campaigns.get(campaignId)
      : screen.worldEntries.find((world) => world.worldId === worldId);
    // The selection follows the card even when its entry can't be found.
    navigation.syncSelectionFromCard(card, { scroll: false });
    if (!entry) return;
    if (!scores) deps.playConfirm();
    if (isCampaign(entry)) return void campaigns.open(card.parentElement, card, entry, { scores });
    // Not awaited: with scores asked for, the rankings open at once while the page is still being
    // prepared.
    void openDetail(card.parentElement, card, entry, screen.ratingHtmlById.get(worldId));
    if (scores) deps.openCommunityRankings(worldId, worldName);
  }

  function onListsClick(event: Event): void {
    const target = event.target as Element;
    const heart = target.closest<HTMLElement>('[data-action="favorite"]');
    const card = target.closest<HTMLElement>('.online-world-card');
    const scores = target.closest('[data-action="scores"]') !== null;
    // Hearts and score buttons sit within the click area of a card, so the event is kept from
    // listeners further out.
    if (heart || scores) event.stopPropagation();
    // The heart is tested before the card, as a click on it would otherwise open the page as well.
    if (heart) {
      event.preventDefault();
      if (heart.dataset.campaignId) campaigns.toggleFavorite(heart);
      else void favorites.toggle(heart);
    } else if (card) openCard(card, { scores });
  }

  return {
    loadOnlineWorlds,
    _openOnlineDetail: openDetail,
    _waitForOnlineCardImage: assets._waitForOnlineCardImage,
    _prepareOnlineWorldCardAssets: assets._prepareOnlineWorldCardAssets,
    searchWorlds: (query) => void client?.search(query),
    // True from the first load on, even while that is still running or after it has failed.
    isPaged: () => client !== undefined,
    hasMore: () => client?.snapshot().hasMore ?? false,
    createFavoriteCard: (worldId) => shownLists?.createFavoriteCard(worldId) ?? null,
  };
}
