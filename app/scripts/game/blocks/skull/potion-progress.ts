const LINKS_PER_POTION = 3;

/** Counts the run's links of four skulls or more; every third of them brings a potion. */
export interface SkullPotionProgress {
  count: number;
  /** The count at which the next potion is due. */
  target: number;
  /** Counts one link and answers the new count. */
  link(): number;
  advance(): void;
  reset(): void;
}

export function createSkullPotionProgress(): SkullPotionProgress {
  const progress: SkullPotionProgress = {
    count: 0,
    target: LINKS_PER_POTION,
    link: () => ++progress.count,
    advance() {
      progress.target += LINKS_PER_POTION;
    },
    reset() {
      progress.count = 0;
      progress.target = LINKS_PER_POTION;
    },
  };
  return progress;
}
