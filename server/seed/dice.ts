import { seededRandom } from '../../app/scripts/rules/seeded-random';

/** Whatever the seed makes lies before this moment, whenever it runs. */
export const SEED_EPOCH = Date.UTC(2026, 7, 15);
export const HOUR_MS = 60 * 60 * 1000;

export interface Dice {
  /** A whole number, both ends included. */
  between(least: number, most: number): number;
  pick<T>(choices: readonly T[]): T;
  uuid(): string;
  /** A moment of the month before the seed's epoch. */
  time(): number;
}

export function createDice(seed: number): Dice {
  const random = seededRandom(seed);
  const between: Dice['between'] = (least, most) => least + Math.floor(random() * (most - least + 1));
  return {
    between,
    pick: (choices) => choices[between(0, choices.length - 1)],
    uuid: () => 'xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx'.replace(/x/g, () => between(0, 15).toString(16)),
    time: () => SEED_EPOCH - between(HOUR_MS, 30 * 24 * HOUR_MS),
  };
}
