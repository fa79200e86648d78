import type {
  InfernoIntroDialogue,
  InfernoStoryViewDeps,
  InfernoVictoryView,
  InfernoVictoryViewDeps,
} from '../../inferno/story-view-types';

/** The boss encounter isn't offered: its story is over as soon as it begins. */
export const createInfernoIntroDialogue = (_: InfernoStoryViewDeps): InfernoIntroDialogue => ({
  show: (complete) => complete(),
  cancel() {},
  advance: () => false,
  handleGamepad: () => false,
  active: false,
});

export const createInfernoVictoryView = (_: InfernoVictoryViewDeps): InfernoVictoryView => ({
  captureGem: () => false,
  flyGemToReward() {},
  showGem: (goOn) => goOn(),
  showEndgame: (goOn) => goOn(),
  release() {},
  handleGamepad: () => false,
  active: false,
});
