import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

export interface EffectResizeSession {
  readonly active: boolean;
  /** Lays the effects out again whenever the window changes its size. */
  bind(): void;
  release(): void;
}

/** Keeps what floats over the stage in its place while the window changes, for as long as there is a stage. */
export function createGameplayEffectResizeSession({
  window,
  layout,
}: Pick<RuntimeEnvironment, 'window'> & { layout(): void }): EffectResizeSession {
  const onResize = () => layout();
  let active = false;

  return Object.freeze<EffectResizeSession>({
    get active() {
      return active;
    },
    bind() {
      active = true;
      // Bound twice, it is still called once.
      window.addEventListener('resize', onResize);
    },
    release() {
      active = false;
      window.removeEventListener('resize', onResize);
    },
  });
}
