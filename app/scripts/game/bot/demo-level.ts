import type { CampaignMapWorld } from '../../campaign/campaign-map-worlds';

export type DemoWorld = Pick<Partial<CampaignMapWorld>, 'levelCount' | 'finalEncounter' | 'key'>;

/** The number of a random campaign level, counted through all worlds. The boss is never given away. */
export function randomDemoCampaignLevel(
  worlds: readonly DemoWorld[],
  random: () => number = Math.random,
): number | null {
  const levels: number[] = [];
  let last = 0;
  for (const { levelCount, finalEncounter, key } of worlds) {
    const first = last + 1;
    last += Math.max(0, Math.trunc(Number(levelCount) || 0));
    if (finalEncounter || key === 'inferno') continue;
    for (let level = first; level <= last; level++) levels.push(level);
  }
  const index = Math.floor((random() || 0) * levels.length);
  return levels[Math.max(0, Math.min(levels.length - 1, index))] ?? null;
}
