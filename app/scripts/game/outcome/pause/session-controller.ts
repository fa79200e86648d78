import type { PublishedLobby } from '../../../runtime/lobby-window';
import type { RunMode } from '../../engine/types';
import { isJackpotUnderWay, type JackpotRuntimeState } from '../../rewards/jackpot-runtime-state';
import type { LevelCompletionState } from '../types';
import type { PauseLevelTitle } from './level-title';
import type { PauseNavigation } from './navigation';
import type { PauseSuccessBadge } from './success-badge';
import { setPauseOverlayVisible } from './view';
import type { PauseViewController } from './view-controller';

export interface PauseOptions {
  /** Opens also over a completed level that waits for its confirmation. */
  force?: boolean;
  /** The player's only controller is gone. */
  gamepadDisconnected?: boolean;
  /** Who asks; only told. */
  source?: string;
  jackpot?: boolean;
}

export interface PauseSessionDeps {
  document: Document;
  runMode: RunMode;
  completion: Pick<LevelCompletionState, 'waitingForSpace'>;
  jackpot: Pick<JackpotRuntimeState, 'round' | 'sequence'>;
  editorMode: { readonly playtest: boolean };
  view: PauseViewController;
  navigation: PauseNavigation;
  badge: PauseSuccessBadge;
  titleParts(): PauseLevelTitle;
  renderActiveCards(): void;

  resetControllerRepeat(): void;
  /** Ends every held or buffered move of the piece. */
  stopGameplayInput(): void;
  pauseMusic(): void;
  resumeMusic(): void;
  /** The music was not paused by a lost focus. */
  clearFocusPause(): void;
  playDisconnectSound(): void;
  playReconnectSound(): void;

  /** False when the round's result is already on its way. */
  pauseJackpot(): boolean;
  resumeJackpot(): void;
  cancelJackpot(): void;
  /** The one way back into play: it first completes a level that is already won. */
  resumeGameplay(): void;

  saveSoloRun(): void;
  resetCampaignMap(): void;
  returnToEditor(): void;
  returnFromPractice(reason: string): void;
  /** To the solo game that waits for the match, or else where `goOn` leads. */
  leaveMatch(goOn: () => void): void;
  showStartScreen(options?: { playMusic?: boolean }): void;
  playMenuMusic(): void;
  openSettings(returnTarget: 'pause'): void;
  lobby(): PublishedLobby | null | undefined;
}

/** Opens, closes and runs the pause menu: over a stopped solo game, or beside a match that goes on. */
export interface PauseSessionController {
  show(options?: PauseOptions): void;
  hide(): void;
  /** Writes what the open menu says anew. */
  refill(): void;
  /** Runs the chosen entry. */
  activate(): void;
  hideGamepadDisconnect(options?: { sound?: boolean }): void;
  /** The side menu of an online match is open. */
  versusPauseOpen: boolean;
  /** The notice of a lost controller shows. */
  gamepadDisconnectOpen: boolean;
}

export function createPauseSessionController(deps: PauseSessionDeps): PauseSessionController {
  const { document, runMode, view, navigation, badge } = deps;
  let versusPauseOpen = false;
  let gamepadDisconnectOpen = false;

  const isOnline = () => runMode.versus || runMode.coop;
  const findOverlay = () => document.getElementById('pause-overlay');

  function showGamepadDisconnect(): void {
    if (!gamepadDisconnectOpen) deps.playDisconnectSound();
    gamepadDisconnectOpen = true;
    view.setGamepadDisconnected(true);
  }

  function hideGamepadDisconnect({ sound = false } = {}): void {
    if (sound && gamepadDisconnectOpen) deps.playReconnectSound();
    gamepadDisconnectOpen = false;
    view.setGamepadDisconnected(false);
  }

  /** True when the level's title was filled. */
  function fill(online: boolean): boolean {
    const titled = view.configure({
      online,
      coop: runMode.coop,
      title: deps.titleParts(),
      successLabel: badge.label,
    });
    deps.renderActiveCards();
    return titled;
  }

  /** Fills the menu and opens it on its first entry. True when the level's title was filled. */
  function open(overlay: HTMLElement, online: boolean): boolean {
    const titled = fill(online);
    navigation.setInputMode('keyboard');
    navigation.select(0);
    overlay.classList.add('active');
    overlay.classList.toggle('versus-live', online);
    setPauseOverlayVisible(overlay, document, true);
    return titled;
  }

  function showBesideMatch(overlay: HTMLElement): void {
    versusPauseOpen = true;
    navigation.resetCooldowns();
    deps.resetControllerRepeat();
    deps.stopGameplayInput();
    overlay.classList.remove('jackpot-pause');
    open(overlay, true);
    hideGamepadDisconnect();
  }

  function showSolo(overlay: HTMLElement, gamepadDisconnected: boolean): void {
    const jackpotRuns = deps.jackpot.round?.active === true;
    if (jackpotRuns && !deps.pauseJackpot()) return;
    runMode.running = false;
    runMode.paused = true;
    deps.pauseMusic();
    navigation.resetCooldowns();
    overlay.classList.toggle('jackpot-pause', jackpotRuns);
    if (open(overlay, false)) void badge.update();
    if (gamepadDisconnected) showGamepadDisconnect();
    else hideGamepadDisconnect();
  }

  function show({ force = false, gamepadDisconnected = false }: PauseOptions = {}): void {
    if (runMode.demo || (deps.completion.waitingForSpace && !force)) return;
    const online = isOnline();
    if (online && (gamepadDisconnected || versusPauseOpen)) return;
    const overlay = view.ensure();
    if (online) showBesideMatch(overlay);
    else showSolo(overlay, gamepadDisconnected);
  }

  function hide(): void {
    badge.cancel();
    if (versusPauseOpen || findOverlay()?.classList.contains('versus-live')) {
      versusPauseOpen = false;
      view.resetVisibility();
      deps.resetControllerRepeat();
      hideGamepadDisconnect();
      return;
    }
    const jackpotWaits = deps.jackpot.round?.paused === true;
    runMode.paused = false;
    runMode.running = false;
    view.deactivate();
    findOverlay()?.classList.remove('jackpot-pause');
    hideGamepadDisconnect();
    deps.clearFocusPause();
    deps.resumeMusic();
    if (jackpotWaits) deps.resumeJackpot();
    else deps.resumeGameplay();
  }

  function leaveMatch(): void {
    const wasCoop = runMode.coop;
    hide();
    const lobby = deps.lobby();
    const match = lobby?.challenges?.match;
    // The match then shows how it ends.
    if (match?.eliminate?.('abandon')) return;
    match?.leave({ cause: 'abandon' });
    deps.leaveMatch(() => {
      deps.showStartScreen();
      lobby?.open?.(wasCoop ? { mode: 'coop' } : undefined);
    });
  }

  function leaveSolo(): void {
    badge.cancel();
    deps.saveSoloRun();
    if (isJackpotUnderWay(deps.jackpot)) deps.cancelJackpot();
    runMode.paused = false;
    deps.resetCampaignMap();
    view.deactivate();
    if (deps.editorMode.playtest) deps.returnToEditor();
    else if (runMode.practice) deps.returnFromPractice('pause_quit');
    else {
      deps.showStartScreen({ playMusic: false });
      deps.playMenuMusic();
    }
  }

  function openSettings(): void {
    if (isOnline()) return;
    badge.cancel();
    runMode.paused = false;
    view.deactivate();
    deps.openSettings('pause');
  }

  return {
    show,
    hide,
    refill() {
      const online = isOnline();
      if (fill(online) && !online) void badge.update();
    },
    activate() {
      const action = navigation.visibleItems()[navigation.selectedIndex]?.dataset.pauseAction;
      if (action === 'continuar') hide();
      else if (action === 'menu-principal') (isOnline() ? leaveMatch : leaveSolo)();
      else if (action === 'ajustes') openSettings();
    },
    hideGamepadDisconnect,
    get versusPauseOpen() {
      return versusPauseOpen;
    },
    set versusPauseOpen(value) {
      versusPauseOpen = Boolean(value);
    },
    get gamepadDisconnectOpen() {
      return gamepadDisconnectOpen;
    },
    set gamepadDisconnectOpen(value) {
      gamepadDisconnectOpen = Boolean(value);
    },
  };
}
