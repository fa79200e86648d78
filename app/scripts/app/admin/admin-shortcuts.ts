/*
 * Handles the testing letters, opens the browser of sounds, and freezes or thaws the game without
 * showing a pause menu. A key press goes through takeKey, which finds the letter in a table,
 * checks that nothing stands in the way, and only then consumes the event and acts. The audio
 * browser is loaded when first opened and gets the freeze and thaw functions as callbacks. Whether
 * the game is frozen is not stored here but read from the running and paused flags behind deps. No
 * key works before bind, and release undoes it.
 */
import type { AudioDebugBrowser } from '../../audio/browser/audio-debug-browser';
import type { MusicEngine } from '../../audio/music-engine';
import { setPauseOverlayVisible } from '../../game/outcome/pause/view';
import { isOverlayOpen } from '../../input/overlay-presence';
import { consumeKey, isShortcutLetter } from '../../runtime/dialog-keys';
import { isInTextField } from '../../runtime/gameplay-keys';
import { createLazyRuntimeResource } from '../../runtime/lazy-runtime-resource';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { isLevelScreenShown } from '../../runtime/start-screen';

export interface AdminShortcutsDeps extends Pick<RuntimeEnvironment, 'window' | 'document' | 'fetch'> {
  music: MusicEngine;
  loadSettings(): { musicVol: number; fxVol: number };
  /** Takes the player's setting, 0 to 100. */
  setMusicOutputVolume(value: number): void;
  language(): string;
  unlockAppAudio(): unknown;

  canUseTestingShortcuts(): boolean;
  hasBlockingOverlayOpen(): boolean;
  isMainMenuScreenActive(): boolean;

  openEndgamePreview(): unknown;
  cycleLanguage(): unknown;
  startTrailerCapture(): unknown;
  activateAllLegendaryAdminPreview(): void;
  refreshLegendaryInventory(): void;
  renderCampaignWorldMap(): unknown;

  /**
   * A frozen game has running false and paused true. Both are asked, because running alone does
   * not tell a pause from a game that is not going on.
   */
  isRunning(): boolean;
  isPaused(): boolean;
  setRunning(value: boolean): void;
  setPaused(value: boolean): void;
  setVersusPauseMenuOpen(value: boolean): void;
  stopHeldMove(): void;
  stopFastDropHold(): void;
  stopMouseFastDrop(): void;
  finishTouchGameplayGesture(): void;
  clearBufferedMove(): void;
  hideGamepadDisconnectDialog(): void;
  pauseMusic(): void;
  resumeMusic(): void;
  resumeGameplayIfNotPaused(): void;
}

/** The administrators' keys that work on every screen, and the pause that shows nothing. */
export interface AdminShortcuts {
  bind(): void;
  release(): void;
  /** The board simply stands still. True when it froze a running game. */
  pauseGameplayLoop(): boolean;
  /** True when it let the frozen game run again. */
  resumeGameplayLoop(): boolean;
  openAudio(): void;
  closeAudio(): void;
  audioOpen(): boolean;
  /** True when the list of sounds is open: the controller is for it alone. */
  handleAudioGamepad(pad: Gamepad, now: number): boolean;
}

interface Shortcut {
  /** Without it the key is left to others. */
  isPossible?: () => boolean;
  /**
   * The result is ignored, and a promise is not waited for.
   */
  act: () => unknown;
}

/**
 * All of these come off when the game is frozen. The first, active, is also how resumeGameplayLoop
 * recognises that a pause menu is on the screen.
 */
const PAUSE_MENU_CLASSES = ['active', 'versus-live', 'jackpot-pause', 'gamepad-disconnected'];

export function createAdminShortcuts(deps: AdminShortcutsDeps): AdminShortcuts {
  const { document } = deps;
  const isOnStartScreen = (name: string): boolean =>
    document.getElementById('start-screen')?.classList.contains(name) ?? false;
  const isUncovered = (): boolean => !deps.hasBlockingOverlayOpen();

  const audio = createLazyRuntimeResource({
    loadModule: () => import('../../audio/browser/audio-debug-browser'),
    // The freeze and thaw functions stand further down; being function declarations, they can
    // already be named here.
    create: ({ createAudioDebugBrowser }): AudioDebugBrowser =>
      createAudioDebugBrowser({
        window: deps.window,
        document,
        music: deps.music,
        fetch: deps.fetch,
        loadSettings: deps.loadSettings,
        setMusicOutputVolume: deps.setMusicOutputVolume,
        unlockAppAudio: deps.unlockAppAudio,
        pauseGameplay: pauseGameplayLoop,
        resumeGameplay: resumeGameplayLoop,
        language: deps.language,
      }),
  });

  async function openAudio(): Promise<void> {
    const browser = await audio.load();
    // Much can have opened while it was loading.
    if (browser && deps.canUseTestingShortcuts() && isUncovered()) browser.open();
  }

  // Turns the preview on whatever screen is shown, then redraws the inventory or the campaign map
  // only if it is open.
  function showAllLegendaryCards(): void {
    deps.activateAllLegendaryAdminPreview();
    if (isOnStartScreen('inventory-open')) deps.refreshLegendaryInventory();
    if (isOnStartScreen('campaign-worlds-open')) deps.renderCampaignWorldMap();
  }

  const shortcuts: Readonly<Record<string, Shortcut>> = {
    f: { isPossible: isUncovered, act: deps.openEndgamePreview },
    i: { isPossible: isUncovered, act: deps.cycleLanguage },
    v: { isPossible: deps.isMainMenuScreenActive, act: deps.startTrailerCapture },
    // On the editor's level screen, the letter saves the world.
    g: { isPossible: () => !isLevelScreenShown(document), act: showAllLegendaryCards },
  };

  function takeKey(event: KeyboardEvent): void {
    const letter = Object.keys(shortcuts).find((key) => isShortcutLetter(event, key));
    // The sheet of keys blocks every letter of the table, even g, whose own condition does not
    // look at overlays.
    if (!letter || isOverlayOpen(document, 'admin-shortcuts-overlay')) return;
    // Letters typed into a text field must stay text.
    if (isInTextField(document.activeElement) || !deps.canUseTestingShortcuts()) return;
    const { isPossible, act } = shortcuts[letter]!;
    // Leaving before consumeKey lets the event travel on: v outside the main menu is not
    // swallowed.
    if (isPossible && !isPossible()) return;
    // Has to come after all the checks, since a consumed key is lost to the others.
    consumeKey(event);
    act();
  }

  function hidePauseMenu(): void {
    const overlay = document.getElementById('pause-overlay');
    // The overlay may be null here, while the class removal below is skipped in that case.
    setPauseOverlayVisible(overlay, document, false);
    overlay?.classList.remove(...PAUSE_MENU_CLASSES);
    deps.hideGamepadDisconnectDialog();
  }

  function pauseGameplayLoop(): boolean {
    // Refuses a game that already stands still, so a second call returns false and the caller can
    // tell that this freeze was not its own.
    if (!deps.canUseTestingShortcuts() || !deps.isRunning() || deps.isPaused()) return false;
    deps.setVersusPauseMenuOpen(false);
    // Held moves, fast drops, touch gestures and buffered moves are ended before the game stops. A
    // key let go during the freeze could otherwise still count as held when the game goes on.
    deps.stopHeldMove();
    deps.stopFastDropHold();
    deps.stopMouseFastDrop();
    deps.finishTouchGameplayGesture();
    deps.clearBufferedMove();
    deps.setRunning(false);
    deps.setPaused(true);
    deps.pauseMusic();
    // Takes off any pause menu, so that the frozen board stays in view and resumeGameplayLoop does
    // not find the active class in its way.
    hidePauseMenu();
    return true;
  }

  function resumeGameplayLoop(): boolean {
    // Undefined when the page has no pause overlay, which counts as no menu.
    const isMenuShown = document.getElementById('pause-overlay')?.classList.contains('active');
    // A visible pause menu means that the pause is not the silent one made here, so it is left as
    // it is.
    if (!deps.canUseTestingShortcuts() || deps.isRunning() || !deps.isPaused() || isMenuShown) return false;
    deps.setPaused(false);
    // Running stays off at this point; the start itself is left to resumeGameplayIfNotPaused,
    // which is called once paused is false.
    deps.setRunning(false);
    deps.resumeMusic();
    deps.resumeGameplayIfNotPaused();
    return true;
  }

  return {
    // The same listener twice counts once.
    bind: () => document.addEventListener('keydown', takeKey, true),
    release() {
      // Comes before the reset, while current() can still reach the browser. If it was never
      // loaded, there is nothing to close.
      audio.current()?.close();
      audio.reset();
      // The true must match the one in bind: a capturing listener is removed only when the same
      // flag is given.
      document.removeEventListener('keydown', takeKey, true);
    },
    pauseGameplayLoop,
    resumeGameplayLoop,
    // Returns before the browser has opened, so ask audioOpen to learn whether it has.
    openAudio: () => void openAudio(),
    closeAudio: () => audio.current()?.close(),
    // False as long as the browser has not been loaded; asking does not load it.
    audioOpen: () => audio.current()?.isOpen() ?? false,
    // Without a loaded browser the answer is false, and the controller is left to the rest of the
    // game.
    handleAudioGamepad: (pad, now) => audio.current()?.handleGamepad(pad, now) ?? false,
  };
}
