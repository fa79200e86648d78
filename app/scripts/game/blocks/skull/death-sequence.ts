import type { SceneObject } from '../../board/types';

const SKULL_PULSE_SECONDS = 0.6;
const PULSE_GROWTH = 0.25;

export interface SkullDeathSequenceDeps {
  /** False while a potion or the level's completion is already deciding the game. */
  canStart(): boolean;
  /** True when a potion completes the level instead. */
  tryAutoPotionRescue(): boolean;
  cancelDeathFlowForAutoPotion(): void;
  clearEarthquakeResolution(): void;
  beginDefeat(): void;
  playDeathSound(): void;
  showGameOver(): void;
}

export interface SkullDeathSequence {
  /** Without an object the game is over at once. */
  trigger(skullObj?: SceneObject | null): void;
  /** Once per frame; `delta` in seconds. */
  update(delta: number): void;
  /** No game over follows. */
  cancel(): void;
  /** The skull that pulses now. */
  getObject(): SceneObject | null;
}

/** Swells to its peak at half time and returns. */
const pulseScale = (progress: number): number => 1 + PULSE_GROWTH * (1 - (1 - 2 * progress) ** 2);

export function createSkullDeathSequence(deps: SkullDeathSequenceDeps): SkullDeathSequence {
  let pulse: { obj: SceneObject; elapsed: number } | null = null;

  function endPulse(): void {
    pulse?.obj.scale.setScalar(1);
    pulse = null;
  }

  return {
    trigger(skullObj = null) {
      if (!deps.canStart()) return;
      if (pulse) {
        if (deps.tryAutoPotionRescue()) deps.cancelDeathFlowForAutoPotion();
        return;
      }
      deps.clearEarthquakeResolution();
      if (deps.tryAutoPotionRescue()) return;
      deps.beginDefeat();
      deps.playDeathSound();
      if (skullObj) pulse = { obj: skullObj, elapsed: 0 };
      else deps.showGameOver();
    },
    update(delta) {
      if (!pulse) return;
      pulse.elapsed += delta;
      const progress = Math.min(1, pulse.elapsed / SKULL_PULSE_SECONDS);
      pulse.obj.scale.setScalar(pulseScale(progress));
      if (progress < 1) return;
      endPulse();
      deps.showGameOver();
    },
    cancel: endPulse,
    getObject: () => pulse?.obj ?? null,
  };
}
