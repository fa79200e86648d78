const FLIGHTS = {
  out: { duration: 470, easing: 'cubic-bezier(.62, 0, 1, .55)', staggerMs: 42 },
  in: { duration: 610, easing: 'cubic-bezier(.16, 1, .28, 1)', staggerMs: 48 },
} as const;

type Direction = keyof typeof FLIGHTS;

const REST: Keyframe = {
  transform: 'translate(0, 0) rotateY(0deg) rotateZ(0deg) scale(1)',
  opacity: 1,
};

/** Beyond the edge of the surface: to the right for 1, to the left for -1. */
const away = (side: 1 | -1): Keyframe => ({
  transform: `translate(calc(var(--qv-vw, 1vw) * ${72 * side}), ${-18 * side}px) rotateY(${540 * side}deg) rotateZ(${22 * side}deg) scale(0.78)`,
  opacity: 0,
});

const FRAMES: Record<Direction, Keyframe[]> = { out: [REST, away(1)], in: [away(-1), REST] };

/** Cards spin off the table to the right, and new ones onto it from the left. */
export interface CardRerollAnimation {
  /** Both answer whether they came to their end without a release. */
  out(cards: readonly HTMLElement[], reducedMotion: boolean): Promise<boolean>;
  in(cards: readonly HTMLElement[], reducedMotion: boolean): Promise<boolean>;
  release(): void;
  activeCount(): number;
}

export function createExperienceRerollAnimation(): CardRerollAnimation {
  const running = new Set<Animation>();
  /** Of the running ones, those that are over and keep the old cards out of sight. */
  const held = new Set<Animation>();
  let generation = 0;

  function drop(animations: Iterable<Animation>): void {
    for (const animation of [...animations]) {
      running.delete(animation);
      held.delete(animation);
      animation.cancel();
    }
  }

  async function animate(cards: readonly HTMLElement[], direction: Direction, reducedMotion: boolean) {
    const own = generation;
    const oldPoses = direction === 'in' ? [...held] : [];
    if (reducedMotion || cards.some((card) => typeof card.animate !== 'function')) {
      drop(oldPoses);
      return true;
    }
    const { duration, easing, staggerMs } = FLIGHTS[direction];
    const batch = cards.map((card, index) => {
      // The cards at the right are in nobody's way: the last to leave and the first to come.
      const turn = direction === 'out' ? index : cards.length - 1 - index;
      return card.animate(FRAMES[direction], { duration, easing, delay: turn * staggerMs, fill: 'both' });
    });
    for (const animation of batch) running.add(animation);
    drop(oldPoses);
    await Promise.allSettled(batch.map(({ finished }) => finished));

    const isUndisturbed = own === generation;
    if (direction === 'out' && isUndisturbed) for (const animation of batch) held.add(animation);
    else drop(batch);
    return isUndisturbed;
  }

  return {
    out: (cards, reducedMotion) => animate(cards, 'out', reducedMotion),
    in: (cards, reducedMotion) => animate(cards, 'in', reducedMotion),
    release() {
      generation++;
      drop(running);
    },
    activeCount: () => running.size,
  };
}
