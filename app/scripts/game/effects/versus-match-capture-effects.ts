import type { Object3D } from 'three';

/** A break as the board stream sends it to rivals. */
export interface CapturedBreak {
  readonly group: Object3D;
  /** In milliseconds of the performance clock. */
  readonly startMs: number;
  readonly duration: number;
  /** The name of its picture in the stream. */
  readonly versusSprite: string;
}

/**
 * Keeps the breaks of a versus match for the board stream, so that rivals still see a break that a level
 * change has already taken off this player's board.
 */
export interface VersusMatchCaptureEffects {
  /** At the start of every game. */
  begin(run: { versus: boolean; continuation?: boolean }): void;
  /** True when the break was kept. */
  add(effect: CapturedBreak): boolean;
  /** Calls back with every running break, the newest first, and its opacity from 0 to 255. */
  forEachActive(now: number, render: (effect: CapturedBreak, opacity: number) => void): void;
  clear(): void;
  size(): number;
}

export function createVersusMatchCaptureEffects(): VersusMatchCaptureEffects {
  const effects: CapturedBreak[] = [];
  let active = false;

  return {
    begin({ versus, continuation = false }) {
      if (!versus || !continuation) effects.length = 0;
      active = versus;
    },
    add(effect) {
      if (active) effects.push(effect);
      return active;
    },
    forEachActive(now, render) {
      if (!active) effects.length = 0;
      for (let index = effects.length - 1; index >= 0; index--) {
        const effect = effects[index];
        const progress = Math.min(1, Math.max(0, (now - effect.startMs) / effect.duration));
        if (progress === 1) effects.splice(index, 1);
        else render(effect, Math.round(255 * (1 - progress ** 1.35)));
      }
    },
    clear() {
      active = false;
      effects.length = 0;
    },
    size: () => effects.length,
  };
}
