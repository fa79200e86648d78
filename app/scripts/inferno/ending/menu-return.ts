import type { RunMode } from '../../game/engine/types';
import type { InfernoEncounter } from '../encounter-types';
import type { InfernoIntroDialogue, InfernoVictoryView } from './story-view-types';
import type { InfernoVictoryFlow } from './victory-types';

export interface InfernoMenuReturnDeps<Options, Result> {
  runMode: Pick<RunMode, 'inferno'>;
  /** These are asked for only when a fight has to end. */
  inferno(): Pick<InfernoEncounter, 'stop'>;
  victoryView(): Pick<InfernoVictoryView, 'release'>;
  victoryFlow(): Pick<InfernoVictoryFlow, 'reset'>;
  intro(): Pick<InfernoIntroDialogue, 'cancel'>;
  showMainMenu(options?: Options): Result;
}

/** The way back to the main menu for every mode. Whoever leaves a fight ends it first. */
export const createInfernoMenuReturnRuntime =
  <Options, Result>(deps: InfernoMenuReturnDeps<Options, Result>) =>
  (options?: Options): Result => {
    if (deps.runMode.inferno) {
      deps.victoryView().release();
      deps.victoryFlow().reset();
      deps.runMode.inferno = false;
      deps.inferno().stop();
      deps.intro().cancel();
    }
    return deps.showMainMenu(options);
  };
