import type { RandomSource } from '../../rules/seeded-random';
import type { Wobble } from '../blocks/earthquake/shake';

export interface EarthquakeBoardEffect {
  /** Seconds since the quake began. */
  elapsed: number;
  /** Made here when the quake has none of its own. */
  boardShake?: Wobble;
}

/** Shakes the board's canvas and its frame as one. The style sheet turns the properties into movement. */
export interface EarthquakeBoardView {
  /** On every frame of a quake, with its strength from 1 down to 0. */
  apply(effect: EarthquakeBoardEffect, envelope: number): void;
  clear(): void;
}

const BOARD_ELEMENT_IDS = ['game-canvas', 'game-frame'] as const;
const SWING_X_PX = 14;
const SWING_Y_PX = 7;
const SWING_DEGREES = 1.35;

export function createEarthquakeBoardView({
  document,
  random = Math.random,
}: {
  document: Pick<Document, 'getElementById'>;
  random?: RandomSource;
}): EarthquakeBoardView {
  const phase = () => random() * 2 * Math.PI;

  return {
    apply(effect, envelope) {
      effect.boardShake ??= { px: phase(), py: phase(), pr: phase(), fx: 31, fy: 27, fr: 23 };
      const { px, py, pr, fx, fy, fr } = effect.boardShake;
      const x = Math.sin(effect.elapsed * fx + px) * SWING_X_PX * envelope;
      const y = Math.sin(effect.elapsed * fy + py) * SWING_Y_PX * envelope;
      const rotation = Math.sin(effect.elapsed * fr + pr) * SWING_DEGREES * envelope;
      for (const id of BOARD_ELEMENT_IDS) {
        const style = document.getElementById(id)?.style;
        style?.setProperty('--earthquake-board-x', `${x.toFixed(2)}px`);
        style?.setProperty('--earthquake-board-y', `${y.toFixed(2)}px`);
        style?.setProperty('--earthquake-board-rotation', `${rotation.toFixed(3)}deg`);
      }
    },
    clear() {
      for (const id of BOARD_ELEMENT_IDS) {
        const style = document.getElementById(id)?.style;
        style?.removeProperty('--earthquake-board-x');
        style?.removeProperty('--earthquake-board-y');
        style?.removeProperty('--earthquake-board-rotation');
      }
    },
  };
}
