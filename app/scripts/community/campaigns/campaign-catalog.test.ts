// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { CommunityDetailState, PublicCampaign } from '../catalog-types';
import { createFavoriteButtons } from '../favorites/favorite-buttons';
import { CAMPAIGN, textOf } from '../runs/runs.fixture';
import { createCommunitySearch } from '../screen/search';
import { createCommunityCampaignCatalog } from './campaign-catalog';

/**
 * A key that isn't listed here is shown as itself, which is why the tests below expect texts such
 * as `worlds.retry`.
 */
const TEXTS: Record<string, string> = { 'community.worlds': 'Worlds', 'community.levelOther': '{n} levels' };
/**
 * The name holds tags so that a test can see it come out as plain text. There is no `levelCount`,
 * so the total has to come from the worlds.
 */
const summary = (campaignId: string): PublicCampaign => ({
  campaignId,
  name: `<i>${campaignId}</i>`,
  creatorName: 'ana maria',
  worldIds: CAMPAIGN.worldIds,
  isSummary: true,
});
const all = (selector: string) => [...document.querySelectorAll<HTMLButtonElement>(selector)];
const one = (selector: string) => all(selector)[0];
const idsIn = (grid: string) => all(`#${grid} > *`).map((card) => card.dataset.campaignId);

function bench({ failing = false } = {}) {
  document.body.innerHTML = `<div id="start-screen" class="online-open"><section id="online-screen">
    <div id="online-body"><p id="online-favorites-notice"></p>
    <section id="online-favorites-section"><div id="online-favorite-campaigns-grid"></div></section>
    <section id="online-campaigns-section"><div id="online-campaigns-grid"></div></section></div></section></div>`;
  // The object is read anew for each request, so a test can make the service fail, or recover,
  // after the catalogue has been mounted.
  const service = { failing, pages: [['saga', 'tale']] };
  // "pinned" is on no page and has to be asked for by its id. "gone" is left out of the service's
  // answer, so it must not get a card.
  const favorites = ['pinned', 'gone', 'saga'];
  const visit = new AbortController();
  let detail: CommunityDetailState | null = null;

  function answer({ pathname, searchParams: query }: URL): object {
    const campaignId = query.get('campaignId');
    // The path is looked at first, so a request for worlds can't fall into the branches below,
    // which answer with campaigns.
    if (pathname === '/worlds/public') return { worlds: CAMPAIGN.worlds };
    if (campaignId) return { campaign: { ...CAMPAIGN, campaignId } };
    const ids = query.get('ids')?.split(',');
    if (ids) return { campaigns: ids.filter((id) => id !== 'gone').map(summary) };
    const text = query.get('q');
    if (text) return { campaigns: [summary(text)] };
    // Without a cursor, `Number(null)` is 0, so `next` is 1 and the first page is sent. Its cursor
    // "1" is added if there is a second page; asking with "1" then brings `pages[1]`.
    const next = Number(query.get('cursor')) + 1;
    return { campaigns: service.pages[next - 1].map(summary), nextCursor: service.pages[next] && `${next}` };
  }

  const calls = {
    start: vi.fn(),
    openWorld: vi.fn(),
    reportError: vi.fn(),
    remember: vi.fn(),
    openCommunityRankings: vi.fn(() => true),
  };
  // Timeouts are collected here and don't run by themselves; a test runs them when it wants their
  // time to be up.
  const timers: (() => void)[] = [];
  const hearts = createFavoriteButtons(
    { document, t: String, startTimeout: (run) => timers.push(run as () => void), cancelTimeout() {} },
    'data-campaign-id',
  );
  // `catalog` is declared after this function, which is fine as long as nothing calls it before
  // the catalogue has been created.
  const onChange = vi.fn(() => catalog.arrange());
  const catalog = createCommunityCampaignCatalog({
    ...calls,
    document,
    translate: (key) => TEXTS[key] ?? key,
    localizedContentText: textOf,
    apiUrl: () => 'http://service',
    assetUrl: textOf,
    mapUrl: () => 'map.png',
    // A failure is told by `ok` in the body, while the HTTP status stays 200.
    fetch: async (url) =>
      new Response(JSON.stringify({ ok: !service.failing, ...answer(new URL(String(url))) })),
    favorites: { order: () => favorites, toggle: async () => {}, showNotice: hearts.showLimit },
    recents: { order: () => [], remember: calls.remember },
    onChange,
    // Only "saga" has a rating, and the spaces around its champion's name check the trimming.
    fetchRatings: async () => ({
      'community-campaign:saga': { count: 2, positivePct: 50, champion: { name: ' Bo ' } },
    }),
    // Profiles fail in every test, so ratings and level totals must reach the cards without them.
    loadPublicProfileMap: () => Promise.reject(new Error('no profiles')),
    hasPlayedCommunityWorld: () => false,
    fetchCommunityRatingEligibility: async () => true,
    savePendingRating() {},
    openRatingModal() {},
    openCooperative() {},
    playConfirm() {},
    closeDetail() {},
    setDetailState(state) {
      detail = state;
    },
    getDetailState: () => detail,
    syncNavigation() {},
    alignBack() {},
    getSignal: () => visit.signal,
  });
  catalog.mount(visit.signal);
  // One rating in the grid means that the first enrichment is over, because ratings, worlds and
  // profiles are waited for together before any card is refreshed.
  const listed = () => vi.waitFor(() => expect(all('#online-campaigns-grid .owc-rating')).toHaveLength(1));
  const open = (id: string) =>
    catalog.open(null, one(`[data-instance-id="campaign:${id}:browse"]`), catalog.get(id));
  return {
    ...calls,
    timers,
    onChange,
    catalog,
    service,
    favorites,
    visit,
    listed,
    open,
    detail: () => detail,
  };
}

// The pair at the end of each row is the number of times the board was opened and whether the play
// button has the focus. An empty mark falls back to `online-open`, which the start screen already
// has, so the first row changes nothing.
test.each([
  ['the player who waited', '', [1, true]],
  ['one who has followed a friend to the lobby', 'versus-lobby-open', [0, false]],
])("a campaign's page and board arrive late for %s", async (_, mark, seen) => {
  const { catalog, listed, openCommunityRankings } = bench();
  await listed();
  const card = one('[data-instance-id="campaign:saga:browse"]');
  // The opening isn't awaited yet, so the class below changes while the campaign's details are
  // still on their way.
  const opening = catalog.open(null, card, catalog.get('saga'), { scores: true });
  document.getElementById('start-screen')?.classList.toggle(mark || 'online-open', true);
  await opening;
  const hasFocus = document.activeElement === one('.online-detail-play');
  expect([openCommunityRankings.mock.calls.length, hasFocus]).toEqual(seen);
});

test('lists and enriches the cards, and keeps the favourites in their order', async () => {
  const { catalog, favorites, listed } = bench();
  await listed();
  expect(idsIn('online-campaigns-grid')).toEqual(['saga', 'tale']);
  const parts = ['name', 'levels', 'creator-av', 'creator-name', 'ranking-chip-name'];
  expect(parts.map((part) => one(`#online-campaigns-grid .owc-${part}`).textContent)).toEqual([
    '<i>saga</i>',
    '3 Worlds · 15 levels',
    'AM',
    'ana',
    'Bo',
  ]);
  // The pinned campaigns come with a request of their own, which may end after the first page,
  // hence the second wait.
  await vi.waitFor(() => expect(idsIn('online-favorite-campaigns-grid')).toEqual(['pinned', 'saga']));
  // The array is changed in place because the bench's `order` returns this same one. "tale" is
  // already known from the page, so `arrange` can place it at once, without a request.
  favorites.splice(0, 3, 'tale', 'saga');
  catalog.arrange();
  expect(idsIn('online-favorite-campaigns-grid')).toEqual(['tale', 'saga']);
});

test('a campaign that was found by a search comes in its place with its page', async () => {
  const { catalog, service, listed } = bench();
  service.pages = [
    ['saga', 'tale'],
    ['new', 'old'],
  ];
  await listed();
  const shown = () => idsIn('online-campaigns-grid');
  catalog.search('old');
  // "old" is on the second page, which hasn't been loaded, so the search puts its card behind the
  // cards of the first page.
  await vi.waitFor(() => expect(shown()).toEqual(['saga', 'tale', 'old']));
  catalog.search('');
  // The click is repeated with each attempt, since a click on the button does nothing while a
  // request keeps it disabled. When the second page comes, "new" has to move in front of the card
  // that the search had left there.
  await vi.waitFor(() => {
    one('.online-load-more').click();
    expect(shown()).toEqual(['saga', 'tale', 'new', 'old']);
  });
});

test("the favourites' search text waits for their campaigns to come back", async () => {
  const { catalog, favorites, visit, onChange, listed } = bench();
  await listed();
  one('#online-body').insertAdjacentHTML(
    'beforebegin',
    `<div class="online-search"><input id="online-search-input"></div><div class="online-mode-tabs">
    <button class="online-mode-tab" data-online-category="favorites"></button></div>`,
  );
  one('#online-body').insertAdjacentHTML(
    'beforeend',
    '<div id="online-explore-grid"></div><div id="online-favorites-grid"></div>',
  );
  const search = createCommunitySearch({
    document,
    translate: (key) => key,
    setSelection() {},
    keepSelection() {},
    favoriteOrder: () => [],
    createFavoriteCard: () => null,
    viewSignal: () => visit.signal,
    remoteAvailable: () => true,
    hasMore: () => false,
    arrangeCampaigns: catalog.arrange,
    onCategoryChange() {},
    onSearchChange() {},
  });
  // From here on a change runs the search's arranging, which calls `catalog.arrange` and also
  // hides what doesn't match.
  onChange.mockImplementation(search.arrangeOnlineWorldCards);
  search.bindOnlineWorldSearch();
  search.setCategory('favorites');
  // Spreading the string gives seven ids, "a" to "g", in place of the three favourites.
  favorites.splice(0, 3, ...'abcdefg');
  const cards = () => all('#online-favorite-campaigns-grid > :not([hidden])');
  // Emptying the grid and mounting again makes every favourite's card come back from a new
  // request.
  const reload = () => {
    one('#online-favorite-campaigns-grid').replaceChildren();
    catalog.mount(visit.signal);
  };
  reload();
  await vi.waitFor(() => expect(cards()).toHaveLength(7));
  const input = one('#online-search-input') as unknown as HTMLInputElement;
  // All seven share the creator's name, but only the campaign "c" has a "c" in its search text.
  input.value = 'c ana';
  input.dispatchEvent(new Event('input'));
  reload();
  // All seven cards must be back in the grid, hidden or not, before the visible ones are counted;
  // otherwise the check could pass too early.
  await vi.waitFor(() => expect(idsIn('online-favorite-campaigns-grid')).toHaveLength(7));
  expect([input.value, cards().map((card) => card.dataset.campaignId)]).toEqual(['c ana', ['c']]);
});

test('a failing service offers another try, and says when a page is not to be had', async () => {
  const { service, timers, listed, open } = bench({ failing: true });
  await vi.waitFor(() => expect(one('.online-load-more').textContent).toBe('worlds.retry'));
  service.failing = false;
  one('.online-load-more').click();
  await listed();
  // The service fails again after the list has come, so it is the request for the page that goes
  // wrong this time.
  service.failing = true;
  await open('saga');
  expect(one('#online-favorites-notice.is-visible').textContent).toBe('community.campaignUnavailable');
  // Running the collected timeouts takes the notice away again.
  for (const run of timers) run();
  expect(one('#online-favorites-notice.is-visible')).toBeUndefined();
});

test('only the latest opening shows, and none after the visit', async () => {
  const ended = bench();
  await ended.listed();
  const late = ended.open('saga');
  // The visit ends while the details are still being fetched, so their answer must not set a
  // detail state.
  ended.visit.abort();
  await late;
  expect(ended.detail()).toBeNull();

  const { listed, open, detail } = bench();
  await listed();
  // Both openings are under way at once. "saga" was asked for first, so its answer is dropped in
  // favour of "tale".
  await Promise.all([open('saga'), open('tale')]);
  expect(detail()?.worldId).toBe('community-campaign:tale');
});

test('the page starts once, tells of a failure, and comes back from a world of its route', async () => {
  const { listed, open, start, remember, openWorld } = bench();
  await listed();
  await open('saga');
  // The button is locked at first, because `hasPlayedCommunityWorld` says no, and opens when the
  // fetched eligibility says yes.
  await vi.waitFor(() => expect(one('.online-detail-rate').disabled).toBe(false));

  start.mockRejectedValueOnce(new Error('no map'));
  one('.online-detail-play').click();
  // The first click has disabled the button, so this one must not launch again. The check below
  // therefore finds one call, and nothing remembered because that launch failed.
  one('.online-detail-play').click();
  await vi.waitFor(() => expect(one('.online-campaign-error').hidden).toBe(false));
  expect([start.mock.calls.length, remember.mock.calls]).toEqual([1, []]);
  one('.online-detail-play').click();
  await vi.waitFor(() => expect(remember).toHaveBeenCalledWith('saga'));

  // Stops count from 1, so this is the second world of the route, "b".
  one('[data-practice-level="2"]').click();
  const [world, back] = openWorld.mock.calls[0];
  // With the page gone, `back` has to build a new one and find the same stop on it for the focus.
  one('#online-body').replaceChildren();
  back();
  expect(document.activeElement).toBe(one('[data-practice-level="2"]'));
  expect([world.worldId, all('.online-campaign-totals strong').map((total) => total.textContent)]).toEqual([
    'b',
    ['3', '15'],
  ]);
});
