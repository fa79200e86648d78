/*
 * Turns what the game offers into the ports that the settings screen takes. Much of it passes
 * through under its own name; the rest is renamed, grouped for the gamepad and the session panel,
 * or wrapped in functions that look a value up at the moment of the call. The run mode and the
 * controller's repeat state are the game's own objects, held by reference, so what is written to
 * them here is seen by whoever else holds them.
 */
import type { AuthIdentityState } from '../auth/auth-identity-state';
import type { RunMode } from '../game/engine/types';
import type { PauseViewController } from '../game/outcome/pause/view-controller';
import type { LevelCompletionState } from '../game/outcome/types';
import type { ControllerInputState } from '../input/gamepad/controller-input-state';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { SettingsDisplayControls } from './display-controls';
import type { PublicNameController } from './public-name-controller';
import type { SettingsGamepad } from './settings-navigation';
import type { SettingsRuntimePorts } from './settings-runtime-domain';

/** What the navigation binds the screen to. */
export interface SettingsRuntimePortsDeps
  extends Pick<
      RuntimeEnvironment,
      'window' | 'document' | 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'
    >,
    Pick<
      SettingsRuntimePorts,
      | 'playMoveSound'
      | 'savePublicNameEdit'
      | 'cancelPublicNameEdit'
      | 'playRuleSelectionSound'
      | 'setDisplayMode'
      | 'setOnlineVisibility'
      | 'setTipsEnabled'
      | 'setLanguage'
      | 'openCredits'
      | 'resetSeenHelpers'
      | 'bindSessionView'
      | 'applyI18n'
      | 'applySettings'
      | 'syncVersionLabels'
      | 'releaseSplashPrompt'
      | 'closeInventory'
      | 'closeCommunity'
      | 'closeSignoutDialog'
      | 'onClose'
      | 'statistics'
    >,
    Pick<SettingsGamepad, 'buttonEdge' | 'buttonPressed' | 'axisDir'> {
  /**
   * A getter rather than the controller itself, so that each question goes to the controller of
   * that moment.
   */
  getPublicNameController(): Pick<PublicNameController, 'isEditing'>;
  controllerInputState: Pick<ControllerInputState, 'menuDirKey' | 'menuRepeatAt'>;
  /**
   * Must be the live object: `returnToPause` writes to it, and a copy would leave the game's own
   * flags unchanged.
   */
  runMode: Pick<RunMode, 'running' | 'paused' | 'demo'>;
  levelCompletionState: Pick<LevelCompletionState, 'waitingForSpace'>;
  showPauseMenu(options: { source: string }): unknown;
  displayControls: SettingsDisplayControls;
  translate(key: string): string;
  getIdentity(): Pick<AuthIdentityState, 'googleUser'>;
  isCredentialUsable(): boolean;
  isSteamSessionActive(): boolean;
  currentPublicName(): string;
  currentAvatarUrl(): string;
  pauseSelect(index: number): unknown;
  getPauseViewController(): Pick<PauseViewController, 'showFromSettings'>;
}

/** Everything that the settings screen needs, whenever it opens. */
export function createSettingsRuntimePorts(deps: SettingsRuntimePortsDeps): SettingsRuntimePorts {
  const { runMode, controllerInputState, displayControls } = deps;
  // The screen and the session panel share this one function, so they can't disagree on whether a
  // name is being edited.
  const isPublicNameEditing = () => deps.getPublicNameController().isEditing();

  // The spread copies own properties only, so methods inherited from a class would be lost. It
  // also fixes the functions as they are now: replacing one on `deps` later doesn't change the
  // port of that name.
  return {
    ...deps,
    isPublicNameEditing,
    updateMusicVolume: displayControls.updateMusicVolumeFromSlider,
    updateEffectsVolume: displayControls.updateEffectsVolumeFromSlider,
    setInvitationPolicy: displayControls.setInvitationPolicy,
    gamepad: {
      buttonEdge: deps.buttonEdge,
      buttonPressed: deps.buttonPressed,
      axisDir: deps.axisDir,
      // Builds a new object on each call from the shared state; changing the result changes
      // nothing, which is what `setRepeat` is for.
      getRepeat: () => ({
        dirKey: controllerInputState.menuDirKey,
        repeatAt: controllerInputState.menuRepeatAt,
      }),
      // Writes both fields into the existing object instead of replacing it, so other holders of
      // the state see the new direction and time together.
      setRepeat(dirKey, repeatAt) {
        Object.assign(controllerInputState, { menuDirKey: dirKey, menuRepeatAt: repeatAt });
      },
      onHome() {
        // Home opens the pause menu only over a game in progress. With running true and paused and
        // demo false it does, unless a completed level is waiting for the space key; a game that
        // is already paused gets no second menu.
        const isPlayed = runMode.running && !runMode.paused && !runMode.demo;
        if (isPlayed && !deps.levelCompletionState.waitingForSpace) {
          deps.showPauseMenu({ source: 'controller_home' });
        }
      },
    },
    sessionPanelDeps: {
      translate: deps.translate,
      // The identity is asked for anew each time, so signing in or out during the visit shows at
      // the panel's next reading.
      getGoogleUser: () => deps.getIdentity().googleUser,
      isCredentialUsable: deps.isCredentialUsable,
      isSteamSessionActive: deps.isSteamSessionActive,
      currentPublicName: deps.currentPublicName,
      isPublicNameEditing,
      currentAvatarUrl: deps.currentAvatarUrl,
    },
    // The flags change before the pause menu is touched, so code that it calls finds the game
    // paused already. The first entry is selected before the view appears. With running false,
    // `onHome` does nothing from here on.
    returnToPause(startScreen) {
      runMode.running = false;
      runMode.paused = true;
      deps.pauseSelect(0);
      deps.getPauseViewController().showFromSettings(startScreen);
    },
  };
}
