import type { CommunitySlot } from '../../community/community-slot-types';

/** Stands in for the worlds of other players until their screen is built: it never opens. */
export const createCommunityRuntimeSlot = (_: object): CommunitySlot => ({
  detailState: null,
  open: async () => {},
  close() {},
  cancelPending() {},
  closeDetail() {},
  refreshDetail() {},
});
