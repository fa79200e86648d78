import { sum } from '../numbers';
import type { BoardProfile } from './board-profile';
import type { EstimatedLevel } from './input';
import type { SpawnProfile } from './spawn-profile';

/** What missions cost, in turns: one turn is one falling piece. */
export interface Work {
  mean: number;
  variance: number;
  minimum: number;
  /** Not turns, but the match waves that hold play meanwhile. */
  waves: number;
}

export interface ProfiledLevel extends EstimatedLevel {
  spawn: SpawnProfile;
  board: BoardProfile;
}

export const LINK_SIZE = { simple: 2, air: 2, double: 3, triple: 4 } as const;

export const NO_WORK: Readonly<Work> = { mean: 0, variance: 0, minimum: 0, waves: 0 };

export const slowedBy = (work: Work, factor: number): Work => ({
  ...work,
  mean: work.mean * factor,
  variance: work.variance * factor ** 2,
});

export function mergeSerial(parts: readonly Work[]): Work {
  const total = (field: keyof Work): number => sum(parts.map((part) => part[field]));
  return {
    mean: total('mean'),
    variance: total('variance'),
    minimum: total('minimum'),
    waves: total('waves'),
  };
}

/** The smaller work is mostly done on the way: only its share `overlap` comes on top. */
export function mergeOverlapping(a: Work, b: Work, overlap: number): Work {
  if (a.mean === 0) return b;
  if (b.mean === 0) return a;
  const [larger, other] = a.mean >= b.mean ? [a, b] : [b, a];
  return {
    mean: larger.mean + overlap * other.mean,
    variance: larger.variance + overlap ** 2 * other.variance,
    minimum: Math.max(a.minimum, b.minimum),
    waves: Math.max(a.waves, b.waves) + overlap * Math.min(a.waves, b.waves),
  };
}
