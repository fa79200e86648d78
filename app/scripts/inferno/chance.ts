import type { RandomSource } from '../rules/seeded-random';

/** One draw from 0 to 1, whatever the source answers. */
export const drawShare = (random: RandomSource): number => Math.min(1, Math.max(0, Number(random()) || 0));

/** One of these, each as likely as the others. */
export function drawOne<T>(random: RandomSource, choices: readonly T[]): T | undefined {
  return choices[Math.min(choices.length - 1, Math.floor(drawShare(random) * choices.length))];
}
