/** What the game knows of the controller that plays it, shared by every screen that a controller reaches. */
export interface ControllerInputState {
  /** A controller is there and its input counts. */
  connected: boolean;
  /** The direction held in a menu, empty when none is. One for all screens, so that one press repeats once. */
  menuDirKey: string;
  /** When that direction acts again, in ms of the frame clock. */
  menuRepeatAt: number;
  /** The controller was the last device that played. */
  gameplayInUse: boolean;
  /** The slot of a controller that was lost, until another one has played in its place. */
  replacedIndex: number | null;
  /** The player plays with the present controller. */
  markPlaying(): void;
  resetRepeat(): void;
  release(): void;
}

export function createControllerInputState(): ControllerInputState {
  const state: ControllerInputState = {
    connected: false,
    menuDirKey: '',
    menuRepeatAt: 0,
    gameplayInUse: false,
    replacedIndex: null,
    markPlaying() {
      state.gameplayInUse = true;
      state.replacedIndex = null;
    },
    resetRepeat() {
      state.menuDirKey = '';
      state.menuRepeatAt = 0;
    },
    release() {
      state.connected = false;
      state.gameplayInUse = false;
      state.replacedIndex = null;
      state.resetRepeat();
    },
  };
  return state;
}
