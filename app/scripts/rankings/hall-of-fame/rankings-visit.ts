import type { CommunityRankingWorld, RankedWorld, RankingsMode } from './hall-of-fame-types';

/** What the open screen shows. Its parts share this one record. */
export interface RankingsVisit {
  mode: RankingsMode;
  /** The community's board shows this world's; else the list of worlds. */
  communityWorld: RankedWorld | null;
  /** The way back from it leads to the list. */
  isFromGrid: boolean;
  grid: readonly CommunityRankingWorld[];
  isSwitching: boolean;
  isLoading: boolean;
}

export const createRankingsVisit = (): RankingsVisit => ({
  mode: 'scores',
  communityWorld: null,
  isFromGrid: false,
  grid: [],
  isSwitching: false,
  isLoading: false,
});

export const showsCommunityWorld = ({ mode, communityWorld }: RankingsVisit): boolean =>
  mode === 'community' && communityWorld !== null;
