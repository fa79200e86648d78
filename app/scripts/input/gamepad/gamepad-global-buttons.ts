import type { RunMode } from '../../game/engine/types';
import type { LevelCompletionState } from '../../game/outcome/types';
import { type ButtonTest, PAD_BUTTON } from '../../runtime/gamepad-layout';

interface GameInPlay {
  runMode: Pick<RunMode, 'running' | 'paused' | 'demo'>;
  levelCompletion: Pick<LevelCompletionState, 'waitingForSpace'>;
}

/** Whether the player is in a game that can be paused now. */
export const isGameInPlay = ({ runMode, levelCompletion }: GameInPlay): boolean =>
  runMode.running && !runMode.paused && !runMode.demo && !levelCompletion.waitingForSpace;

export interface GamepadGlobalButtonActions {
  gameplayControlsActive(): boolean;
  buttonEdge: ButtonTest;
  showPauseMenu(): void;
  hidePauseMenu(): void;
  dispatchKey(key: string): void;
}

export interface GamepadGlobalButtonPorts extends GamepadGlobalButtonActions {
  isInPlay(): boolean;
  isPaused(): boolean;
}

export const createGamepadGlobalButtonPorts = ({
  state,
  actions,
}: {
  state: GameInPlay;
  actions: GamepadGlobalButtonActions;
}): GamepadGlobalButtonPorts => ({
  ...actions,
  isInPlay: () => isGameInPlay(state),
  isPaused: () => state.runMode.paused,
});

/** Start and B mean the same almost everywhere. True when one of them was pressed. */
export function handleGamepadGlobalButtons(pad: Gamepad, ports: GamepadGlobalButtonPorts): boolean {
  if (ports.buttonEdge(pad, PAD_BUTTON.start)) {
    if (ports.isInPlay()) ports.showPauseMenu();
    else if (ports.isPaused()) ports.hidePauseMenu();
    else ports.dispatchKey('Enter');
    return true;
  }
  // While the player plays, B belongs to the game.
  if (ports.gameplayControlsActive() || !ports.buttonEdge(pad, PAD_BUTTON.b)) return false;
  ports.dispatchKey('Escape');
  return true;
}
