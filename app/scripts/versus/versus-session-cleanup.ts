/**
 * Ends a match by running its cleanup steps in two separate lists, one for the state of play and
 * one for messages and views. Both lists go through `run`, which calls the steps in order and
 * catches what each one throws, so that the next still starts. Steps are called synchronously,
 * what they return is ignored, and no state is kept between calls.
 */
type Step = () => unknown;

export interface VersusSessionCleanupDeps {
  console: Pick<Console, 'error'>;
  releaseRandom: Step;
  releaseAttackState: Step;
  clearWall: Step;
  clearShrinkZone: Step;
  resetMess: Step;
  clearParasites: Step;
  clearInventoryExchange: Step;
  clearCardExchange: Step;
  clearWorldShift: Step;
  clearHallucinations: Step;
  clearPieceRain: Step;
  clearInvasion(options: { notify: boolean }): unknown;
  clearMessages: Step;
  releaseViews: Step;
}

/** Ends what a match leaves behind. One failure never keeps the rest of it alive. */
export interface VersusSessionCleanup {
  release(): void;
  releaseViews(): void;
}

export function createVersusSessionCleanup(deps: VersusSessionCleanupDeps): VersusSessionCleanup {
  // Most steps arrive as bare functions taken off `deps` and are called without a receiver, so
  // they can't rely on `this`.
  function run(steps: readonly (readonly [name: string, step: Step])[]): void {
    for (const [name, step] of steps) {
      try {
        step();
      } catch (error) {
        // The name serves the log alone: a throwing `clearWall` gives "Gameplay exit cleanup
        // failed: Versus wall".
        deps.console.error(`Gameplay exit cleanup failed: ${name}`, error);
      }
    }
  }

  return {
    release: () =>
      run([
        ['Versus random session', deps.releaseRandom],
        ['Versus attack state', deps.releaseAttackState],
        ['Versus wall', deps.clearWall],
        ['Versus shrink zone', deps.clearShrinkZone],
        ['Versus mess', deps.resetMess],
        ['Versus parasites', deps.clearParasites],
        ['Versus inventory exchange', deps.clearInventoryExchange],
        ['Versus card exchange', deps.clearCardExchange],
        ['Versus world shift', deps.clearWorldShift],
        ['Versus hallucinations', deps.clearHallucinations],
        ['Versus piece rain', deps.clearPieceRain],
        // The rival learns that an invasion under way is over.
        ['Versus invasion', () => deps.clearInvasion({ notify: true })],
      ]),
    releaseViews: () =>
      run([
        ['Versus messages', deps.clearMessages],
        ['Versus views', deps.releaseViews],
      ]),
  };
}
