/** A visit's screen, search, navigation and catalogue, joined as in the game, before a backend of a few worlds. */
import { onTestFinished, vi } from 'vitest';
import type { PublicWorld } from '../catalog-types';
import { createCommunityNavigation } from '../screen/navigation';
import { createCommunityScreenController } from '../screen/screen-controller';
import { mountCommunityView } from '../screen/screen-view';
import { createCommunitySearch } from '../screen/search';
import { createCommunityStats } from '../stats';
import { createCommunityCatalogController } from './catalog-controller';
import type { CommunityCatalogDeps } from './catalog-ports';

/**
 * The cast hides that the result is null when nothing matches, so a test can compare with null or
 * wait on it.
 */
export const find = (selector: string) => document.querySelector(selector) as HTMLButtonElement;
export const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
export const texts = (selector: string) => all(selector).map(({ textContent }) => textContent);
/**
 * Polls every 2 ms until the element exists, and fails the test after 4 seconds.
 */
export const until = (selector: string) => vi.waitUntil(() => find(selector), { interval: 2, timeout: 4000 });

/**
 * The focused element is looked up for each key, so a key that moves the focus sends the next one
 * to the new place.
 */
export function press(...keys: string[]): void {
  for (const key of keys)
    document.activeElement?.dispatchEvent(
      new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
    );
}

/**
 * Anything in the second argument replaces the default, the levels included. Worlds share the
 * level ids a, b and c unless told otherwise.
 */
export const world = (worldId: string, more: Partial<PublicWorld> = {}): PublicWorld => ({
  worldId,
  name: worldId,
  userId: 'maker',
  levels: [{ id: 'a' }, { id: 'b' }, { id: 'c' }],
  ...more,
});

/**
 * Read anew at each request, so a test can change the worlds or the favorites while the screen is
 * open.
 */
export interface Backend {
  worlds: PublicWorld[];
  pageSize?: number;
  favoriteIds?: string[];
  /** Runs before each answer: may wait, or throw. */
  before?(url: URL): unknown;
}

/**
 * Chooses the answer by path first, then by query: a single world, a list of ids, or else a page
 * of the catalogue.
 */
function answer({ worlds, pageSize = 25 }: Backend, { pathname, searchParams: query }: URL): object {
  // No search text means an empty string, which each name contains. Upper and lower case matter.
  const found = worlds.filter(({ name }) => String(name).includes(query.get('q') ?? ''));
  // Lists carry only the number of levels; the levels themselves come when one world is asked for
  // by its id.
  const summaries = found.map(({ levels, ...rest }) => ({
    ...rest,
    levelCount: levels?.length,
    isSummary: true,
  }));
  // The first default level has one play more than the others, so that figures put on the wrong
  // row show up.
  if (pathname === '/stats') return { timesPlayed: query.get('levelKey')?.endsWith(':a') ? 10 : 9 };
  // Whatever ids are asked for, only w0 has votes; other worlds are unrated.
  if (pathname === '/highscores/ratings') return { ratings: { w0: { count: 11, positivePct: 66.5 } } };
  // The player here is ana, who reached level 2. The higher score is another player's and must not
  // count as hers.
  if (pathname === '/highscores/top')
    return {
      scores: [
        { userSub: 'ana', level: 2 },
        { userSub: 'ben', level: 3 },
      ],
    };
  // An unknown id gives undefined, which JSON leaves out, so the answer then has no world at all.
  if (query.has('worldId')) return { world: worlds.find(({ worldId }) => worldId === query.get('worldId')) };
  if (query.has('ids'))
    return { worlds: summaries.filter(({ worldId }) => query.get('ids')?.split(',').includes(worldId)) };
  // The cursor is the index of the next world; a missing one counts as 0. With three worlds and
  // pages of two, the first answer holds worlds 0 and 1 with cursor "2", the second holds world 2
  // and null.
  const end = Number(query.get('cursor')) + pageSize;
  return {
    worlds: summaries.slice(end - pageSize, end),
    nextCursor: end < found.length ? String(end) : null,
  };
}

/**
 * Builds the parts in the order they need each other, opens the screen and returns the spies with
 * it. Has to be called inside a running test, because closing is left to the test's end.
 */
export function openCatalog(backend: Backend) {
  document.body.innerHTML =
    '<style>.online-grid { grid-template-columns: 1fr 1fr 1fr }</style><div id="start-screen"></div>';
  const nothing = () => {};
  // One set behind all of levelProgress below: remembering a level changes what is unlocked from
  // then on.
  const reached = new Set<string>();
  const spies = {
    console: { warn: vi.fn(), error: vi.fn() },
    worldLauncher: { start: vi.fn() },
    favorites: {
      order: () => backend.favoriteIds ?? [],
      toggle: vi.fn(),
      queueOrderSave: vi.fn(),
      refresh: nothing,
      release: nothing,
    },
    showPracticeUpgrades: vi.fn<CommunityCatalogDeps['showPracticeUpgrades']>(),
    cancelPracticeUpgrades: vi.fn(),
    openCommunityRankings: vi.fn(),
  };
  const ports = {
    ...spies,
    document,
    window: Object.assign(window, { IntersectionObserver: undefined }),
    Image: class {
      /**
       * Each picture counts as loaded from the start, and no load event will ever come.
       */
      complete = true;
      addEventListener = nothing;
    },
    startTimeout: setTimeout,
    cancelTimeout: clearTimeout,
    requestFrame: requestAnimationFrame,
    cancelFrame: cancelAnimationFrame,
    enqueueMicrotask: queueMicrotask,
    // A throw or rejection in before makes the request itself fail, and a promise it returns holds
    // the answer back.
    async fetch(address: string) {
      const url = new URL(address);
      await backend.before?.(url);
      return new Response(JSON.stringify({ ok: true, ...answer(backend, url) }));
    },
    // The services share one host, so only the path tells their requests apart.
    editorApi: () => 'https://api.test',
    ratingsApi: () => 'https://api.test',
    statsApi: () => 'https://api.test/stats',
    // Texts come out as their keys, so tests look for keys and not for wording.
    translate: (key: string) => key,
    localizedContentText: (text: unknown) => String(text ?? ''),
    levelDisplayName: (_level: unknown, index: number) => `Level ${index + 1}`,
    levelSketchMarkup: () => '',
    clampEditorCols: Number,
    communityBackgroundUrl: () => 'background.jpg',
    // Every button is in sight.
    rectToBodyRect: () => ({ left: 0, right: 100, top: 300, bottom: 600 }),
    user: () => ({ sub: 'ana' }),
    loadUserStateFromServer: nothing,
    loadPublicProfileMap: async () => new Map(),
    hasPlayedCommunityWorld: () => false,
    fetchCommunityRatingEligibility: async () => false,
    playConfirm: nothing,
    playAdvance: nothing,
    onActivity: nothing,
    favoriteDrag: { bindCard: nothing, cancelActive: nothing },
    recentWorlds: { order: () => [] },
    campaigns: { mount: nothing },
    levelProgress: {
      ownerKey: () => 'ana',
      unlockedIds: () => reached,
      // Counting is enough because levels are remembered from the first one up: with a and b
      // reached the size is 2, so level 2 may be practised and level 3 not.
      canPractice: (_world: unknown, level: number) => level <= reached.size,
      rememberReached({ levels = [] }: PublicWorld, level: number) {
        // Reaching level 2 adds the ids of levels 1 and 2. Ids are not kept per world, so worlds
        // with the same level ids share them.
        for (const { id } of levels.slice(0, level)) reached.add(`${id}`);
      },
    },
  };
  // Navigation, screen, search and catalogue need each other. What is created later is reached
  // through arrow functions, since reading those constants right here would throw.
  const navigation = createCommunityNavigation({
    ...ports,
    window,
    getDetailState: () => screen.detailState,
    getWorldEntries: () => screen.worldEntries,
    getRatingHtml: () => '',
    openDetail: (...detail) => catalog._openOnlineDetail(...detail),
  });
  const screen = createCommunityScreenController({
    ...ports,
    navigation,
    mountView: mountCommunityView,
    releaseView: nothing,
    isOnlineAvailable: () => true,
    stopAttractor: nothing,
    scheduleAttractor: nothing,
    idleMs: () => 0,
    attractorTick: nothing,
    closeInventory: nothing,
    alignBack: nothing,
    onClose: nothing,
    applyI18n: nothing,
    releaseSplashPrompt: nothing,
    loadWorlds: () => catalog.loadOnlineWorlds(),
  });
  // Takes two of navigation's functions directly, so navigation has to exist by now.
  const search = createCommunitySearch({
    ...ports,
    setSelection: navigation.setSelection,
    keepSelection: navigation.keepSelection,
    favoriteOrder: spies.favorites.order,
    createFavoriteCard: (id) => catalog.createFavoriteCard(id),
    viewSignal: () => screen.viewSignal,
    remoteAvailable: () => true,
    hasMore: () => catalog.hasMore(),
    arrangeCampaigns: nothing,
    onCategoryChange: nothing,
    onSearchChange: (text) => catalog.searchWorlds(text),
  });
  // The signal is asked for at each use, as it belongs to the screen's current view.
  const stats = createCommunityStats({ ...ports, getSignal: () => screen.viewSignal });
  // Typed as unknown first, because these ports cover only a part of what the type demands.
  const deps: unknown = { ...ports, screen, navigation, search, stats };
  const catalog = createCommunityCatalogController(deps as CommunityCatalogDeps);
  // Opening comes last: it may call back into the catalogue, which has to exist by then.
  screen.open();
  onTestFinished(screen.close);
  return { ...spies, screen, catalog };
}
