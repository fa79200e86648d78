import type { Texture } from 'three';
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import type { TextureSlot } from './block-texture-caches';

export interface IdlePainterDeps
  extends Pick<RuntimeEnvironment, 'window' | 'startTimeout' | 'cancelTimeout'> {
  /** What may be seen soon, in the order in which it is needed. The next level may bring more. */
  wanted(): readonly (TextureSlot | undefined)[];
}

export interface IdlePainter {
  /** For as long as there is a stage. May be repeated. */
  bind(): void;
  release(): void;
}

const NEXT_LOOK_MS = 1000;

/** Paints pictures ahead while the page has nothing to do: in the frame that first shows one, it would jerk. */
export function createIdlePainter({
  window,
  startTimeout,
  cancelTimeout,
  wanted,
}: IdlePainterDeps): IdlePainter {
  const painted = new WeakSet<Texture>();
  let idle = 0;
  let pause: TimerHandle | null = null;

  function release(): void {
    if (idle) window.cancelIdleCallback(idle);
    cancelTimeout(pause);
    idle = 0;
    pause = null;
  }

  function paintNext(): void {
    idle = 0;
    const texture = wanted().find((slot) => slot && !painted.has(slot));
    if (!texture) {
      pause = startTimeout(waitForIdle, NEXT_LOOK_MS);
      return;
    }
    painted.add(texture);
    // Reading it paints it.
    void texture.source.data;
    waitForIdle();
  }

  function waitForIdle(): void {
    pause = null;
    idle = window.requestIdleCallback(paintNext);
  }

  return {
    bind() {
      release();
      // Safari has no such moments; there, the frame that needs a picture paints it.
      if ('requestIdleCallback' in window) waitForIdle();
    },
    release,
  };
}
