/** Builds the objects of one visit of the community's screen and joins them. Nothing runs before the screen opens. */
import { _worldCardTargetIndex } from '../menu/card-drag-target';
import { releaseSplashPromptView } from '../menu/title/splash-prompt-view';
import { extendPorts } from '../runtime/extend-ports';
import { pageStore } from '../runtime/page-store';
import { createCampaignWorldOpener } from './campaign-world-opener';
import { type CommunityCampaignCatalog, createCommunityCampaignCatalog } from './campaigns/campaign-catalog';
import { createFavoriteCardDrag, type FavoriteCardDrag } from './favorites/card-drag';
import { type CommunityFavorites, createCommunityFavorites } from './favorites/favorites';
import {
  type CommunityWorldLauncher,
  createCommunityCampaignLauncher,
  createCommunityWorldLauncher,
} from './runs/launchers';
import { createCommunityLevelProgress } from './runs/level-progress';
import { createCommunityRecentWorlds } from './runs/recent-worlds';
import { type CommunityNavigation, createCommunityNavigation } from './screen/navigation';
import { type CommunityScreenController, createCommunityScreenController } from './screen/screen-controller';
import { mountCommunityView, releaseCommunityView } from './screen/screen-view';
import { type CommunitySearch, createCommunitySearch } from './screen/search';
import { type CommunityStats, createCommunityStats } from './stats';
import type { CommunityRuntimePorts } from './visit-ports';
import {
  type CommunityCatalogController,
  createCommunityCatalogController,
} from './worlds/catalog-controller';

/** The slot uses only the screen and the navigation. */
export interface CommunityRuntimeDomain {
  stats: CommunityStats;
  worldLauncher: CommunityWorldLauncher;
  favorites: CommunityFavorites;
  search: CommunitySearch;
  favoriteDrag: FavoriteCardDrag;
  navigation: CommunityNavigation;
  screen: CommunityScreenController;
  catalog: CommunityCatalogController;
}

/**
 * The order of construction matters. What is passed as a finished value, such as favorites.order
 * or screen.closeDetail, must come from an object built further up; what is built further down is
 * reached through arrow functions that look it up when called. Replacing such an arrow with the
 * bare method would read a const before its initialisation, which throws a ReferenceError.
 */
export function createCommunityRuntimeDomain(ports: CommunityRuntimePorts): CommunityRuntimeDomain {
  const { window, document, translate, user: getUser } = ports;
  // screen is declared much further down, so this must not be called while the parts above it are
  // still being built.
  const getSignal = () => screen.viewSignal;
  const getDetailState = () => screen.detailState;
  const arrangeCards = () => search.arrangeOnlineWorldCards();

  const stats = createCommunityStats({ ...ports, getSignal });
  // The recent lists and the level progress share this storage and getUser, so they follow the
  // same player.
  const player = { storage: pageStore(window, 'localStorage'), getUser };
  const recentWorlds = createCommunityRecentWorlds(player);
  // Both objects work on the same stored lists, and the flag selects which one is read. A
  // campaign's score id remembered through recentWorlds ends up in this list.
  const recentCampaigns = createCommunityRecentWorlds({ ...player, campaigns: true });
  const levelProgress = createCommunityLevelProgress({ ...player, getProfileState: ports.getProfileState });
  const worldLauncher = createCommunityWorldLauncher({ ...ports, mapUrl: ports.communityMapUrl });
  const campaignLauncher = createCommunityCampaignLauncher({
    ...ports,
    openMap: ports.openCampaignMap,
    localizedText: ports.localizedContentText,
    assetUrl: ports.communityAssetUrl,
  });
  const favorites = createCommunityFavorites({ ...ports, t: translate, arrangeCards });
  const campaignFavorites = createCommunityFavorites({
    ...ports,
    t: translate,
    arrangeCards,
    campaigns: true,
  });

  const search: CommunitySearch = createCommunitySearch({
    document,
    translate,
    setSelection: (index, options) => navigation.setSelection(index, options),
    keepSelection: () => navigation.keepSelection(),
    favoriteOrder: favorites.order,
    createFavoriteCard: (worldId) => catalog.createFavoriteCard(worldId),
    viewSignal: getSignal,
    remoteAvailable: () => catalog.isPaged(),
    hasMore: () => catalog.hasMore(),
    arrangeCampaigns: () => campaigns.arrange(),
    onCategoryChange: ports.playAdvance,
    // Two categories pass the query on to a catalog; for favorites and recent nothing is loaded
    // here.
    onSearchChange(query, category) {
      if (category === 'explore') catalog.searchWorlds(query);
      if (category === 'campaigns') campaigns.search(query);
    },
  });
  const favoriteDrag = createFavoriteCardDrag({
    ...ports,
    findTargetIndex: _worldCardTargetIndex,
    saveOrder: favorites.queueOrderSave,
  });
  const navigation: CommunityNavigation = createCommunityNavigation({
    ...ports,
    getDetailState,
    // The navigation looks a selected card up in this list, by campaignId or worldId, so a
    // campaign left out of it could not be opened by key.
    getWorldEntries: () => [...screen.worldEntries, ...campaigns.entries()],
    getRatingHtml: (worldId) => screen.ratingHtmlById.get(worldId) ?? '',
    openDetail: (...detail) => catalog._openOnlineDetail(...detail),
  });
  const screen: CommunityScreenController = createCommunityScreenController({
    ...ports,
    mountView: mountCommunityView,
    releaseView: releaseCommunityView,
    navigation,
    favoriteDrag,
    favorites: {
      // The screen knows a single favorites object, so both calls have to reach the worlds' and
      // the campaigns' favorites.
      refresh() {
        favorites.refresh();
        campaignFavorites.refresh();
      },
      release() {
        favorites.release();
        campaignFavorites.release();
      },
    },
    releaseSplashPrompt: releaseSplashPromptView,
    loadWorlds: () => catalog.loadOnlineWorlds(),
  });

  // Stands after screen and navigation because closeDetail and syncDetailAction are read from them
  // right here. The closures above may mention campaigns already, as they run later.
  const campaigns: CommunityCampaignCatalog = createCommunityCampaignCatalog({
    ...ports,
    apiUrl: ports.editorApi,
    assetUrl: ports.communityAssetUrl,
    mapUrl: ports.communityMapUrl,
    favorites: campaignFavorites,
    recents: recentCampaigns,
    onChange: arrangeCards,
    closeDetail: screen.closeDetail,
    // The index goes back to 0 with the state; a position left from the former page could
    // otherwise select an unrelated action of the new one.
    setDetailState(state) {
      screen.detailState = state;
      navigation.detailActionIndex = 0;
    },
    getDetailState,
    syncNavigation: navigation.syncDetailAction,
    start: campaignLauncher.start,
    fetchRatings: stats.fetchWorldRatings,
    getSignal,
    openWorld: createCampaignWorldOpener({
      ...ports,
      getDetailState,
      openDetail: (...detail) => catalog._openOnlineDetail(...detail),
    }),
  });
  // Comes last because it receives the other parts as finished objects, while they reach it
  // through the arrows above.
  const catalog: CommunityCatalogController = createCommunityCatalogController(
    extendPorts(ports, {
      screen,
      navigation,
      search,
      favorites,
      favoriteDrag,
      recentWorlds,
      stats,
      worldLauncher,
      campaigns,
      levelProgress,
      startCampaignPractice: campaignLauncher.startPractice,
    }),
  );

  // The campaign catalog, the recent lists and the level progress are not handed out; the objects
  // that were given them keep them alive.
  return { stats, worldLauncher, favorites, search, favoriteDrag, navigation, screen, catalog };
}
