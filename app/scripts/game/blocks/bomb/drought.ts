/** Pieces without a bomb after which bombs become likelier, and by how many percentage points. */
export const SURVIVAL_BOMB_DROUGHT_START = 12;
export const SURVIVAL_BOMB_DROUGHT_BONUS = 1.5;
/**
 * From here on the strong bonus replaces the smaller one: 18 pieces give 3 points, not 4.5.
 */
export const SURVIVAL_BOMB_DROUGHT_STRONG = 18;
export const SURVIVAL_BOMB_DROUGHT_STRONG_BONUS = 3;

const FIRST_SURVIVAL_LEVEL = 4;

export interface BombDroughtOptions {
  start: number;
  strong: number;
  bonus: number;
  strongBonus: number;
}

export interface BombDroughtContext {
  survival?: boolean;
  deathmatch?: boolean;
  survivalLevel?: number;
  /** The running count when left out. */
  count?: number;
}

export interface BombDroughtSession {
  /** Pieces made since the last bomb. */
  readonly count: number;
  /**
   * While not active, the count stays as it is, even when the piece is a bomb.
   */
  recordGenerated(isBomb: boolean, active: boolean): void;
  /** Percentage points that the bomb's chance gains. */
  bonusPercent(context: BombDroughtContext): number;
  reset(): void;
  restore(value: unknown): void;
}

/**
 * Makes a count of anything: 7.9 becomes 7, while negative numbers and text that is no number
 * become 0.
 */
const wholeCount = (value: unknown): number => {
  const count = Math.trunc(Number(value));
  return Number.isFinite(count) ? Math.max(0, count) : 0;
};

export function createBombDroughtSession({
  start,
  strong,
  bonus,
  strongBonus,
}: BombDroughtOptions): Readonly<BombDroughtSession> {
  let current = 0;
  return Object.freeze<BombDroughtSession>({
    get count() {
      return current;
    },
    recordGenerated(isBomb, active) {
      if (active) current = isBomb ? 0 : current + 1;
    },
    bonusPercent({ survival = false, deathmatch = false, survivalLevel, count = current }) {
      if (!survival && !deathmatch) return 0;
      // A missing level counts as 0, so survival without a level gets no bonus. This holds even
      // when deathmatch is set as well.
      if (survival && wholeCount(survivalLevel) < FIRST_SURVIVAL_LEVEL) return 0;
      const pieces = wholeCount(count);
      // The higher threshold has to be tested first, as such a count passes the lower one, too.
      if (pieces >= strong) return strongBonus;
      return pieces >= start ? bonus : 0;
    },
    reset() {
      current = 0;
    },
    restore(value) {
      current = wholeCount(value);
    },
  });
}
