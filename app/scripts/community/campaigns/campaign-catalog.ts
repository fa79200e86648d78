/** The campaigns' side of the lists: the paged grid, the favourite and recent ones, and the way to a page. */
import { communityCampaignScoreId } from '../../rules/worlds/community-ids';
import { node } from '../../runtime/node';
import { isMenuScreenInFront } from '../../runtime/start-screen';
import type { PublicCampaign } from '../catalog-types';
import type { CommunityFavorites } from '../favorites/favorites';
import {
  type CatalogSnapshot,
  createPublicWorldsClient,
  type PublicWorldsClient,
} from '../public-worlds-client';
import type { RatingSummary } from '../rating-badge';
import { campaignCoverKey } from '../runs/launchers';
import type { CommunityRecentWorlds } from '../runs/recent-worlds';
import { sectionId } from '../screen/categories';
import type { CommunityRuntimePorts } from '../visit-ports';
import { campaignCardsIn, createCampaignCards } from './campaign-card';
import { type CampaignPagePorts, showCommunityCampaignDetail } from './campaign-detail';

export interface CommunityCampaignCatalogDeps
  extends CampaignPagePorts,
    Pick<CommunityRuntimePorts, 'fetch' | 'loadPublicProfileMap'> {
  favorites: Pick<CommunityFavorites, 'order' | 'toggle' | 'showNotice'>;
  apiUrl(): string;
  assetUrl(key: string): string;
  recents: Pick<CommunityRecentWorlds, 'order' | 'remember'>;
  /** Arranges and filters all grids. */
  onChange(): void;
  fetchRatings(ids: string[]): Promise<Partial<Record<string, RatingSummary>>>;
}

export interface CommunityCampaignCatalog {
  /** Starts the lists anew, once their grids stand. */
  mount(signal?: AbortSignal): void;
  /** Puts the favourite and recent grids in the order of their lists. */
  arrange(): void;
  /** With `scores`, its board in the Hall of Fame opens too. */
  open(
    grid: Element | null,
    card: HTMLElement,
    campaign: PublicCampaign | undefined,
    options?: { scores?: boolean },
  ): Promise<void>;
  get(campaignId: string): PublicCampaign | undefined;
  entries(): PublicCampaign[];
  search(query: string): void;
  toggleFavorite(button: HTMLElement): Promise<void>;
}

/** What one mounting of the lists has under way. */
interface Listing {
  signal?: AbortSignal;
  pager: PublicWorldsClient<PublicCampaign, 'campaigns'>;
  /** Only to learn how many levels the worlds have. */
  worlds: PublicWorldsClient;
  /**
   * Ids of campaigns already asked about. They stay here even if a request fails, so one listing
   * doesn't ask for the same extras again with each snapshot.
   */
  enriched: Set<string>;
}

const scoreIdOf = ({ campaignId }: PublicCampaign): string => communityCampaignScoreId(campaignId);
/**
 * Turns a rejection into null, so that one failed request in a `Promise.all` doesn't cost the
 * results of the others.
 */
const orNull = <Value>(request: Promise<Value>): Promise<Value | null> => request.catch(() => null);

export function createCommunityCampaignCatalog(deps: CommunityCampaignCatalogDeps): CommunityCampaignCatalog {
  const { document, translate, favorites, recents } = deps;
  const entries = new Map<string, PublicCampaign>();
  const ratings = new Map<string, RatingSummary | undefined>();
  // The object itself tells which mounting is current: work that was begun under another one finds
  // that its listing no longer matches and stops.
  let listing: Listing | null = null;
  let latestOpening = 0;

  const coverUrl = (campaign: PublicCampaign) => deps.assetUrl(campaignCoverKey(campaign));
  // Ratings are looked up when a card is drawn, so a new one must be in the map before
  // `cards.refresh` is called.
  const cards = createCampaignCards({ ...deps, coverUrl, ratingOf: (id) => ratings.get(id) });
  const isLive = (own: Listing | null): own is Listing =>
    own !== null && own === listing && !own.signal?.aborted;

  /** Until these lists have their campaigns too, nobody can say how long they are. */
  function markPinnedBusy(busy: boolean): void {
    for (const category of ['favorites', 'recent'] as const)
      document.getElementById(sectionId(category))?.setAttribute('aria-busy', String(busy));
  }

  function merge(campaigns: readonly PublicCampaign[]): void {
    // Newer fields win and those missing from the newer record stay, so a second snapshot doesn't
    // lose a picture or level total found earlier. Each merge makes a new object, so a reference
    // held across an `await` may be out of date.
    for (const campaign of campaigns)
      entries.set(campaign.campaignId, { ...entries.get(campaign.campaignId), ...campaign });
  }

  /** Ratings, level totals and avatars come later than the cards, and each may stay away. */
  async function enrich(own: Listing, campaigns: readonly PublicCampaign[]): Promise<void> {
    const fresh = campaigns.filter(({ campaignId }) => !own.enriched.has(campaignId));
    if (!fresh.length) return;
    // They are marked before the first `await`, because another snapshot may bring the same
    // campaigns while the requests are running.
    for (const { campaignId } of fresh) own.enriched.add(campaignId);
    // Campaigns without a `userId` are skipped, and a creator of several campaigns is asked for
    // once.
    const creators = [...new Set(fresh.flatMap(({ userId }) => userId || []))];
    // The gap skips the worlds' result: that request is awaited so that `own.worlds.get` can find
    // the worlds below.
    const [summaries, , profiles] = await Promise.all([
      orNull(deps.fetchRatings(fresh.map(scoreIdOf))),
      orNull(own.worlds.ensure(fresh.flatMap(({ worldIds = [] }) => worldIds))),
      orNull(deps.loadPublicProfileMap(creators, { signal: own.signal })),
    ]);
    if (!isLive(own)) return;

    // The entries are fetched again by id, since a merge may have replaced them during the wait.
    for (const entry of fresh.flatMap(({ campaignId }) => entries.get(campaignId) ?? [])) {
      const avatar = profiles?.get(entry.userId ?? '')?.avatar;
      const counts = entry.worldIds
        ?.map(own.worlds.get)
        .map((world) => world?.levelCount ?? world?.levels?.length);
      // One world without a known count makes the sum NaN, so no partial total is shown: 5, 5 and
      // 5 give 15, but 5, 5 and unknown give none. Without `worldIds` the total is undefined,
      // which the check for a finite number turns down as well.
      const total = counts?.reduce<number>((sum, count) => sum + (count ?? Number.NaN), 0);
      if (avatar) entry.creatorPicture = avatar;
      if (Number.isFinite(total)) entry.levelCount = total;
      // If the request for ratings failed, the earlier ones stay. If it succeeded, a campaign that
      // is missing from the answer is stored as having none.
      if (summaries) ratings.set(entry.campaignId, summaries[scoreIdOf(entry)]);
      cards.refresh(entry, { avatar: Boolean(avatar) });
    }
  }

  async function refreshRatings(campaign: PublicCampaign): Promise<void> {
    const own = listing;
    // Unlike `enrich`, this asks each time and lets a failure through to its caller.
    const summaries = await deps.fetchRatings([scoreIdOf(campaign)]);
    if (!isLive(own)) return;
    ratings.set(campaign.campaignId, summaries[scoreIdOf(campaign)]);
    cards.refresh({ ...entries.get(campaign.campaignId), ...campaign });
  }

  /** Those of the player's own lists, which no page may have brought. */
  async function loadPinned(own: Listing): Promise<void> {
    // A failure is reported and then treated as an empty list, so that the busy marks below are
    // still cleared and the grids arranged.
    const pinned = await own.pager.ensure([...favorites.order(), ...recents.order()]).catch((error) => {
      if (isLive(own)) deps.reportError('Campaign history unavailable', error);
      return [];
    });
    if (!isLive(own)) return;
    merge(pinned);
    markPinnedBusy(false);
    deps.onChange();
    await enrich(own, pinned);
  }

  function mount(signal?: AbortSignal): void {
    // The old clients are released and `listing` emptied before anything new starts. Answers that
    // are still on their way then fail `isLive` and can't write into the cleared maps.
    listing?.pager.release();
    listing?.worlds.release();
    listing = null;
    entries.clear();
    ratings.clear();
    const section = document.getElementById('online-campaigns-section');
    const grid = document.getElementById('online-campaigns-grid');
    // Without the section or its grid, `listing` stays null, and `open` and `search` do nothing
    // until a later mount.
    if (!section || !grid) return;

    const more = Object.assign(node(document, 'button', 'online-load-more'), { type: 'button' });
    section.append(more);

    // This reads `own`, which is declared below, so it can't run before both clients have been
    // created.
    const showPage = (snapshot: CatalogSnapshot<PublicCampaign, 'campaigns'>) => {
      const { campaigns, busy, hasMore, error, query } = snapshot;
      if (!isLive(own) || !section.isConnected) return;
      section.setAttribute('aria-busy', String(busy));
      merge(campaigns);
      // Cards that already stand are used again, so a new snapshot doesn't replace one that has
      // the focus.
      const shown = new Map(campaignCardsIn(grid).map((card) => [card.dataset.campaignId, card]));
      for (const [place, campaign] of campaigns.entries()) {
        const { campaignId } = campaign;
        const card =
          shown.get(campaignId) ??
          grid.appendChild(cards.create(entries.get(campaignId) ?? campaign, 'browse'));
        // What a search has found before its page came stands behind the pages until then.
        if (!query && grid.children[place] !== card) grid.insertBefore(card, grid.children[place]);
      }
      // An error keeps the button visible even when no further page is known, since it is also the
      // way to try again.
      more.hidden = !busy && !hasMore && !error;
      more.disabled = busy;
      more.textContent = translate(
        busy ? 'campaigns.loadingWorlds' : error ? 'worlds.retry' : 'campaigns.loadMore',
      );
      deps.onChange();
      void enrich(own, campaigns);
    };
    const own: Listing = {
      signal,
      enriched: new Set(),
      worlds: createPublicWorldsClient({
        fetch: deps.fetch,
        signal,
        apiUrl: `${deps.apiUrl()}/worlds/public`,
      }),
      pager: createPublicWorldsClient<PublicCampaign, 'campaigns'>({
        fetch: deps.fetch,
        signal,
        apiUrl: `${deps.apiUrl()}/campaigns/public`,
        idField: 'campaignId',
        collection: 'campaigns',
        singular: 'campaign',
        onChange: showPage,
      }),
    };
    // This must be set before the first search, because `showPage` ignores a snapshot whose
    // listing isn't the current one.
    listing = own;
    markPinnedBusy(true);
    more.addEventListener('click', () => void own.pager.loadMore());
    void own.pager.search('', { immediate: true });
    void loadPinned(own);
  }

  function arrangeGrid(gridId: string, order: readonly string[]): void {
    const grid = document.getElementById(gridId);
    if (!grid) return;
    const standing = new Map(campaignCardsIn(grid).map((card) => [card.dataset.campaignId ?? '', card]));
    // Cards that have left the list go first, so that the places counted below match the grid's
    // children.
    for (const [id, card] of standing) if (!order.includes(id)) card.remove();
    // Ids that have no entry yet are skipped without leaving a gap: with "pinned", "gone" and
    // "saga", where "gone" is unknown, "saga" takes place 1.
    const listed = order.flatMap((id) => entries.get(id) ?? []);
    for (const [place, entry] of listed.entries()) {
      const card = standing.get(entry.campaignId) ?? cards.create(entry, gridId);
      // A card that is moved loses the focus.
      if (grid.children[place] !== card) grid.insertBefore(card, grid.children[place] ?? null);
    }
  }

  return {
    mount,
    arrange() {
      arrangeGrid('online-favorite-campaigns-grid', favorites.order());
      arrangeGrid('online-recent-campaigns-grid', recents.order());
    },
    async open(_grid, card, campaign, { scores = false } = {}) {
      const own = listing;
      if (!campaign || !own) return;
      const opening = ++latestOpening;
      // An answer counts if no later opening has begun, the lists haven't been mounted anew or
      // their visit ended, and the card is still in the document.
      const isWanted = () => opening === latestOpening && isLive(own) && card.isConnected;
      card.setAttribute('aria-busy', 'true');
      try {
        const full = await own.pager.detail(campaign);
        if (!isWanted()) return;
        // The picture that `enrich` found is preferred, since the details may come without one.
        const creatorPicture = entries.get(campaign.campaignId)?.creatorPicture ?? full.creatorPicture;
        const page = { ...deps, coverUrl, createCard: cards.create, refreshRatings };
        showCommunityCampaignDetail(page, { ...full, creatorPicture }, card);
        // Whoever has gone elsewhere meanwhile stays there.
        if (scores && isMenuScreenInFront(document, 'online-open'))
          deps.openCommunityRankings(scoreIdOf(full), deps.localizedContentText(full.name));
      } catch {
        // An opening that has been overtaken or left behind ends without a notice.
        if (isWanted()) favorites.showNotice(translate('community.campaignUnavailable'));
      } finally {
        card.removeAttribute('aria-busy');
      }
    },
    get: (campaignId) => entries.get(campaignId),
    entries: () => [...entries.values()],
    search: (query) => void listing?.pager.search(query),
    toggleFavorite: (button) => favorites.toggle(button),
  };
}
