import {
  createFrameRuntimeComposition,
  type FrameRuntimeComposition,
} from '../../../game/engine/frame-runtime';
import {
  createPauseRuntimeComposition,
  type PauseRuntimeComposition,
} from '../../../game/outcome/pause/composition';
import { createGrowingPorts } from '../../../runtime/growing-ports';
import { pickMembers } from '../../../runtime/pick-members';
import {
  controlCallsNames,
  type GameplayControlAssembly,
  type GameplayControlAssemblyPorts,
} from '../../ports/gameplay-control';
import {
  createInputRuntimeComposition,
  type InputRuntimeComposition,
} from '../input/input-runtime-composition';

/** The rest of the game, and what the three parts of the control give each other. */
export type GameplayControlPorts = GameplayControlAssemblyPorts &
  FrameRuntimeComposition &
  PauseRuntimeComposition &
  InputRuntimeComposition;

const RECORDS = [
  'MENU_KEY_NAV_COOLDOWN_MS',
  '_appFocusListeners',
  '_appFocusSession',
  '_appFrameScheduler',
  '_gameKeyboardRouter',
  '_gameplayCanvasPointer',
  '_gameplayFrameSlot',
  '_gameplayModeViews',
  '_heldGameplayInput',
  '_pauseNavigation',
  '_pauseSessionController',
  '_pauseViewController',
  '_versusOpponentPointer',
] as const satisfies readonly (keyof GameplayControlAssembly)[];

/** The frame, the pause menu and the player's hands. Each calls the later ones only when it runs. */
export function createGameplayControlAssembly(api: GameplayControlAssemblyPorts): GameplayControlAssembly {
  const { ports, add } = createGrowingPorts<GameplayControlPorts>(api);
  add(createFrameRuntimeComposition(ports));
  add(createPauseRuntimeComposition(ports));
  // The fullscreen shortcut sees a key before every dialog and before the game.
  api._keyboardGuards.bind();
  add(createInputRuntimeComposition(ports));
  return pickMembers(ports, [...controlCallsNames, ...RECORDS]);
}
