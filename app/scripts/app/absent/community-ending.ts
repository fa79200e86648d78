import type {
  CommunityEndgameDeps,
  CommunityEndgameFlow,
  CommunityPostGameRankingDeps,
  CommunityPostGameRankingFlow,
} from '../../community/ending-types';

/** Stands in for the endings of the community's worlds until they are built: each leads on to what follows it. */
export const createCommunityEndgameFlow = (_: CommunityEndgameDeps): CommunityEndgameFlow => ({
  show: (_world, goOn) => goOn(),
  preview: (_world, goOn) => goOn(),
});

export const createCommunityPostGameRankingFlow = (
  deps: CommunityPostGameRankingDeps,
): CommunityPostGameRankingFlow => ({ continueAfterVictory: () => deps.showStartScreen() });
