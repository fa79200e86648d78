import type { CommunityPlayTime, CommunityRating } from '../../community/rating-types';

/** Nobody plays the worlds of others yet, so there is nothing to rate. */
export const createCommunityRating = (_: object): CommunityRating => ({
  pending: null,
  clear() {},
  hasPlayed: () => false,
  hasRated: () => false,
  isCurrentWorld: () => false,
  markPlayed: async () => false,
  fetchEligibility: async () => false,
  savePending() {},
  prepareAutomatic: () => false,
  open: (next) => next?.(),
  close() {},
  submit() {},
});

export const createCommunityPlayTime = (_: object): CommunityPlayTime => ({
  accumulate() {},
  totalSeconds: () => 0,
  save() {},
  flush() {},
});
