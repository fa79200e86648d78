/*
 * Builds the ports object that the inventory screen runs on, by handing the late sources and a set
 * of further members to `extendPorts`. Browser access, translation and the button readers pass
 * straight through, while the advance sound, the repeat clock and the boss card's visibility get
 * small wrappers. The wrappers ask the input state, the actions and the campaign session when they
 * are called, so the screen gets current values and not those from when its ports were built.
 */
import type { ControllerInputState } from '../../input/gamepad/controller-input-state';
import { extendPorts } from '../../runtime/extend-ports';
import type { InventoryRuntimePorts, InventorySources, MenuGamepad } from './types';

export interface InventoryRuntimePortsDeps
  extends Pick<
    InventoryRuntimePorts,
    'document' | 'window' | 'performance' | 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'
  > {
  inputState(): Pick<ControllerInputState, 'menuDirKey' | 'menuRepeatAt'>;
  campaignSession: { readonly unlockAllPreview: boolean };
  actions: Pick<MenuGamepad, 'buttonEdge' | 'buttonPressed' | 'axisDir'> & {
    playAdvance(): void;
    /** The player may look at what isn't unlocked yet. */
    canUseUnlockPreview(): boolean;
    translate(key: string): string;
    infernoUnlocked(): boolean;
    ownsZiraroz(): boolean;
  };
  /** Read whenever the screen needs them. */
  sources: InventorySources;
}

/** Everything that the INVENTORY screen needs, whenever it opens. */
export function createInventoryRuntimePorts(deps: InventoryRuntimePortsDeps): InventoryRuntimePorts {
  const { actions, campaignSession, inputState } = deps;
  return extendPorts(deps.sources, {
    document: deps.document,
    window: deps.window,
    performance: deps.performance,
    requestFrame: deps.requestFrame,
    cancelFrame: deps.cancelFrame,
    startTimeout: deps.startTimeout,
    cancelTimeout: deps.cancelTimeout,
    translate: actions.translate,
    playAdvance() {
      try {
        actions.playAdvance();
      } catch {
        // The step was taken; its sound is not worth an error.
      }
    },
    gamepad: {
      buttonEdge: actions.buttonEdge,
      buttonPressed: actions.buttonPressed,
      axisDir: actions.axisDir,
      getRepeat() {
        const { menuDirKey, menuRepeatAt } = inputState();
        return { key: menuDirKey, at: menuRepeatAt };
      },
      setRepeat(key: string, at: number) {
        // Writes into the very object that `inputState()` hands out, so that has to be the live
        // state: in a copy the new repeat time would be lost.
        Object.assign(inputState(), { menuDirKey: key, menuRepeatAt: at });
      },
    },
    // The preview needs both the session's flag and the player's permission; with the flag off,
    // the permission isn't asked for.
    zirarozVisibility: () => ({
      reachedInferno: actions.infernoUnlocked(),
      ownedZiraroz: actions.ownsZiraroz(),
      adminUnlockPreview: campaignSession.unlockAllPreview && actions.canUseUnlockPreview(),
    }),
  });
}
