export const CATEGORIES = ['explore', 'campaigns', 'favorites', 'recent'] as const;

export type CommunityCategory = (typeof CATEGORIES)[number];

interface CategoryLayout {
  labelKey: string;
  /** What is said when it has no cards, and nothing is searched for. */
  emptyKey: string;
  /** The id of the element whose cards are counted and filtered. */
  part: string;
}

export const CATEGORY_LAYOUTS: Readonly<Record<CommunityCategory, CategoryLayout>> = {
  explore: { labelKey: 'community.worlds', emptyKey: 'community.noPublished', part: 'online-explore-grid' },
  campaigns: {
    labelKey: 'community.campaigns',
    emptyKey: 'community.noCampaigns',
    part: 'online-campaigns-grid',
  },
  favorites: {
    labelKey: 'community.favorites',
    emptyKey: 'community.noFavorites',
    part: 'online-favorites-section',
  },
  recent: { labelKey: 'community.recent', emptyKey: 'community.noRecent', part: 'online-recent-section' },
};

export const sectionId = (category: CommunityCategory): string => `online-${category}-section`;
