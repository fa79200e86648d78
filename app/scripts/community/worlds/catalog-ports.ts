/** What the lists of worlds and a world's page use of the visit's other objects. */
import type { CommunityCampaignCatalog } from '../campaigns/campaign-catalog';
import type { FavoriteCardDrag } from '../favorites/card-drag';
import type { CommunityFavorites } from '../favorites/favorites';
import type { CommunityCampaignLauncher, CommunityWorldLauncher } from '../runs/launchers';
import type { CommunityLevelProgress } from '../runs/level-progress';
import type { CommunityRecentWorlds } from '../runs/recent-worlds';
import type { CommunityNavigation } from '../screen/navigation';
import type { CommunityScreenController } from '../screen/screen-controller';
import type { CommunitySearch } from '../screen/search';
import type { CommunityStats } from '../stats';
import type { CommunityRuntimePorts } from '../visit-ports';

/**
 * The literal true sets these options apart from an ordinary run. The cards are required too, so
 * practice without upgrades needs an empty list.
 */
export interface PracticeOptions {
  practice: true;
  practiceCards: string[];
}

export interface CommunityCatalogDeps extends CommunityRuntimePorts {
  /**
   * State shared with the screen, to be read through this object each time: a load raises
   * loadToken and clears detailState, and an opened world replaces worldEntries. A copy taken
   * early would miss that.
   */
  screen: Pick<
    CommunityScreenController,
    'viewSignal' | 'loadToken' | 'worldEntries' | 'ratingHtmlById' | 'detailState' | 'closeDetail'
  >;
  /**
   * The index is written as well as read; each load puts it back to 0.
   */
  navigation: Pick<CommunityNavigation, 'detailActionIndex' | 'syncSelectionFromCard' | 'syncDetailAction'>;
  search: Pick<CommunitySearch, 'bindOnlineWorldSearch' | 'arrangeOnlineWorldCards'>;
  /**
   * For queueOrderSave the new order comes first and the one it was derived from second, as
   * pruneFavorites does it.
   */
  favorites: Pick<CommunityFavorites, 'order' | 'toggle' | 'queueOrderSave'>;
  favoriteDrag: Pick<FavoriteCardDrag, 'bindCard'>;
  stats: CommunityStats;
  recentWorlds: Pick<CommunityRecentWorlds, 'order'>;
  worldLauncher: CommunityWorldLauncher;
  startCampaignPractice: CommunityCampaignLauncher['startPractice'];
  levelProgress: CommunityLevelProgress;
  campaigns: Pick<CommunityCampaignCatalog, 'mount' | 'open' | 'get' | 'toggleFavorite'>;
}
