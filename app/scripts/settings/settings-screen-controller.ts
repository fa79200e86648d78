/*
 * Opens and closes the settings screen and remembers whether it leads back to the menu or to a
 * paused game. Opening mounts the view, binds navigation and controls to it, fills in texts and
 * settings, shows the screen and settles the selected row a frame later. Closing takes these down
 * and, for a paused game, ends by handing over to the pause menu. Whether the screen is open is
 * read from a class on the start screen, not from a variable.
 */
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { SettingsControls } from './settings-controls';
import type { SettingsNavigation } from './settings-navigation';
import { mountSettingsView, releaseSettingsView } from './settings-view';

/** Where the screen was opened from, and where it leads back to. */
export type SettingsReturnTarget = 'menu' | 'pause';

export interface SettingsScreenControllerDeps
  extends Pick<
    RuntimeEnvironment,
    'document' | 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'
  > {
  navigation: SettingsNavigation;
  controls: SettingsControls;
  applyI18n(): void;
  applySettings(): void;
  updateSessionPanel(): void;
  syncVersionLabels(): void;
  releaseSplashPrompt(document: Document): void;
  closeInventory(): void;
  closeCommunity(): void;
  closeSignoutDialog(options: { returnFocus: boolean }): void;
  isPublicNameEditing(): boolean;
  cancelPublicNameEdit(): void;
  /** Ends what else belongs to the visit. */
  onClosed(): void;
  returnToPause(startScreen: HTMLElement | null): void;
}

export interface SettingsScreenController {
  readonly returnTarget: SettingsReturnTarget;
  open(target?: SettingsReturnTarget): void;
  close(): void;
  /** The game behind the pause menu has ended. */
  forceMenuReturn(): void;
}

const OPEN_MARK = 'settings-open';

export function createSettingsScreenController(deps: SettingsScreenControllerDeps): SettingsScreenController {
  const { document, navigation, controls } = deps;
  let returnTarget: SettingsReturnTarget = 'menu';
  let focusFrame: number | null = null;

  const startScreen = () => document.getElementById('start-screen');
  const isOpen = () => startScreen()?.classList.contains(OPEN_MARK) ?? false;

  // Does nothing when no frame is pending, so both opening and closing can call it freely.
  function cancelFocusFrame(): void {
    if (focusFrame !== null) deps.cancelFrame(focusFrame);
    focusFrame = null;
  }

  function showScreen(): void {
    const screen = startScreen();
    // Without a start screen nothing is shown and none of the other panels is closed.
    if (!screen) return;
    screen.classList.remove('splash');
    deps.releaseSplashPrompt(document);
    deps.closeInventory();
    // A paused game that was started in the community still leads back there.
    if (returnTarget === 'menu' && screen.classList.contains('online-open')) deps.closeCommunity();
    screen.classList.remove('rankings-open');
    screen.classList.add(OPEN_MARK);
    screen.style.display = 'flex';
  }

  return {
    get returnTarget() {
      return returnTarget;
    },

    open(target = 'menu') {
      // A frame left from an earlier opening would otherwise run beside the new one, and its
      // number would be lost.
      cancelFocusFrame();
      const { section } = mountSettingsView(document, deps);
      navigation.mount();
      controls.bind(section);
      // Has to follow the mounting, since the texts go into elements that the markup brings.
      deps.applyI18n();
      // Has to precede `showScreen`, which closes the community only when the target is the menu.
      returnTarget = target;
      navigation.resetSliderHold();
      deps.applySettings();
      deps.updateSessionPanel();
      deps.syncVersionLabels();
      showScreen();
      navigation.reset();
      // The number is cleared first, so a later cancel doesn't aim at a frame that has already
      // run. The check covers a start screen that is missing or no longer marked as open.
      focusFrame = deps.requestFrame(() => {
        focusFrame = null;
        if (isOpen()) navigation.moveRow(0, { focus: false });
      });
    },

    close() {
      // An unfinished name edit is dropped, not saved, while its view is still mounted.
      if (deps.isPublicNameEditing()) deps.cancelPublicNameEdit();
      deps.closeSignoutDialog({ returnFocus: false });
      navigation.unmount();
      controls.release();
      cancelFocusFrame();
      const screen = startScreen();
      screen?.classList.remove(OPEN_MARK);
      releaseSettingsView(document, deps);
      // The target is copied and reset before the callbacks run. Opened with 'pause', the visit
      // ends with `returnTarget` at 'menu' while the copy still sends the player to the pause menu
      // as the last step.
      const target = returnTarget;
      returnTarget = 'menu';
      deps.onClosed();
      if (target === 'pause') deps.returnToPause(screen);
    },

    // Leaves the screen open; only the later `close` is affected, which then skips the pause menu.
    forceMenuReturn() {
      returnTarget = 'menu';
    },
  };
}
