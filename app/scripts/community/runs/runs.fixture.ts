/*
 * Supplies the campaign, the timers and the text function that the tests of community runs share.
 */
import type { PublicCampaign, PublicWorld } from '../catalog-types';

/** Its levels are l1, l2, …, and the first has a board. */
export const worldOf = (worldId: string, levelCount: number): PublicWorld => ({
  worldId,
  userId: 'maker',
  name: `World ${worldId}`,
  levels: Array.from({ length: levelCount }, (_, i) => ({ id: `l${i + 1}` })),
  cells: { l1: { '13,0': worldId } },
});

/**
 * Has 5 + 4 + 6 = 15 levels, so the third world begins at the tenth.
 */
export const CAMPAIGN = {
  campaignId: 'saga',
  name: 'Saga',
  worldIds: ['a', 'b', 'c'],
  worlds: [worldOf('a', 5), worldOf('b', 4), worldOf('c', 6)],
} satisfies PublicCampaign;

export const TIMERS = {
  startTimeout: (run: () => void, ms?: number) => Number(setTimeout(run, ms)),
  // Null becomes undefined, which clearTimeout ignores.
  cancelTimeout: (timer?: number | null) => clearTimeout(timer ?? undefined),
};

export const textOf = (value: unknown): string => String(value ?? '');
