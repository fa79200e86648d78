import type { AuthRuntimeParts } from '../assemblies/identity/auth-runtime-parts';

/** Stands in for what other modes remember of a player until they are built. Nothing is seen, reached or beaten. */
export const ABSENT_PLAYER_RECORDS: Pick<
  AuthRuntimeParts,
  'createClassicIntroHistory' | 'createCommunityLevelProgress' | 'createCommunityRecentWorlds'
> = {
  createClassicIntroHistory: () => ({ hasSeen: () => false, markSeen() {}, reset() {} }),
  createCommunityLevelProgress: () => ({ rememberRunReached() {} }),
  createCommunityRecentWorlds: () => ({ remember() {} }),
};
