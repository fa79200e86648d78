import type { ControlsIntroController, ControlsIntroDeps } from '../input/controls-intro-types';

/** Stands in for the guide to the controls until it is built: it never opens, so every start goes on at once. */
export const createControlsIntroController = (deps: ControlsIntroDeps): ControlsIntroController => ({
  show: async () => false,
  close() {},
  setSelected() {},
  moveSelection() {},
  activateSelected() {},
  setCycleFrame() {},
  helperKey: () => deps.CONTROLS_INTRO_HELPER_KEY,
  helperVersion: () => deps.CONTROLS_INTRO_HELPER_VERSION,
  active: () => false,
  mode: () => 'campaign',
  selectedIndex: () => 0,
  handleGamepad: () => false,
});
