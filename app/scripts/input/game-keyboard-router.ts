import { isControllerKeyEvent, releasesHold } from '../runtime/gameplay-keys';
import { isStartScreenShown } from '../runtime/start-screen';
import { isForVersusNotice } from '../runtime/versus-notices';
import type { GameplayKeyActions } from './gameplay-key-actions';

type KeyTest = (event: KeyboardEvent) => boolean;

export interface GameKeyboardRouterDeps {
  document: Document;
  /** Keeps the key from the page and from every other listener. */
  consume(event: KeyboardEvent): void;
  isBackKey: KeyTest;
  /** Back or pause, also while typing. */
  isBackActionKey: KeyTest;
  isGameplayPauseKey: KeyTest;
  isAdminSilentPauseKey: KeyTest;
  isAdminBotGameplayKey: KeyTest;

  isRunning(): boolean;
  isPaused(): boolean;
  isDemo(): boolean;
  isCoop(): boolean;
  isEditorPlayMode(): boolean;
  isAdminBotMode(): boolean;
  isSpecialIntroActive(): boolean;

  /** Each answers whether it took the key. */
  handleFullscreenShortcut: KeyTest;
  crossDialogKeyboard: { handle: KeyTest };
  handleOpponentItemsKeyDown: KeyTest;
  handleOpponentItemsKeyUp: KeyTest;
  handleOpponentShortcut: KeyTest;
  handleQuickMessageKeyDown: KeyTest;
  handleQuickMessageKeyUp: KeyTest;

  unlockAudio(): void;
  pauseForAdmin(): void;
  resumeAfterAdmin(): void;
  stopDemo(): void;
  /** Ends a game that the start screen has left running. */
  stopSessionAtStartScreen(): void;

  /** The side menu of a match that goes on behind it. */
  isVersusPauseOpen(): boolean;
  isGamepadDisconnectDialogOpen(): boolean;
  hideGamepadDisconnectDialog(): void;
  showPauseMenu(): void;
  hidePauseMenu(): void;
  setPauseMenuInputMode(mode: 'keyboard'): void;
  canPauseKeyNavigate(direction: -1 | 1): boolean;
  pauseSelect(index: number): void;
  pauseSelectedIndex(): number;
  pauseCardKeyNavigate(event: KeyboardEvent, direction: -1 | 1): void;
  activatePauseItem(): void;

  hasPendingCoopLevelAdvanceKey(): boolean;
  /** Empty, or how far the tally of the level's bonus is. */
  bonusPhase(): string | null | undefined;
  isLevelCompleteWaitingForSpace(): boolean;
  handleLevelCompleteAdvanceInput(): void;

  gameplayKeyActions: GameplayKeyActions;
  stopHeldMove(): void;
  stopFastDropHold(): void;
  restorePhysicalKeyboardGameplayHolds(): void;
}

/** Gives every key of a game to exactly one owner. */
export interface GameKeyboardRouter {
  bindKeyDown(): void;
  bindKeyUp(): void;
  release(): void;
  handleKeyDown(event: KeyboardEvent): void;
  handleKeyUp(event: KeyboardEvent): void;
}

export function createGameKeyboardRouter(deps: GameKeyboardRouterDeps): GameKeyboardRouter {
  const { document } = deps;

  /** The demo ends at any key, except at those meant for an invitation or a result. */
  const isDemosOwnKey = (event: KeyboardEvent): boolean => deps.isDemo() && !isForVersusNotice(event);

  function takeSilentPauseKey(event: KeyboardEvent): boolean {
    if (!deps.isAdminSilentPauseKey(event)) return false;
    // Its repeats too: they would open the page's print dialog.
    deps.consume(event);
    if (event.repeat) return true;
    if (deps.isRunning()) deps.pauseForAdmin();
    else deps.resumeAfterAdmin();
    return true;
  }

  function takeDemoExitKey(event: KeyboardEvent): boolean {
    if (!deps.isDemo() || !deps.isBackActionKey(event)) return false;
    deps.consume(event);
    deps.stopDemo();
    return true;
  }

  const takeVersusKey = (event: KeyboardEvent): boolean =>
    deps.handleOpponentItemsKeyDown(event) ||
    deps.handleOpponentShortcut(event) ||
    deps.handleQuickMessageKeyDown(event);

  /** What a key does in either pause menu, null for a key that the menu doesn't know. */
  function pauseMenuAction(event: KeyboardEvent): (() => void) | null {
    const select = (direction: -1 | 1) => () => {
      if (deps.canPauseKeyNavigate(direction)) deps.pauseSelect(deps.pauseSelectedIndex() + direction);
    };
    if (deps.isBackKey(event) || deps.isGameplayPauseKey(event)) return deps.hidePauseMenu;
    switch (event.key) {
      case 'p':
      case 'P':
        return deps.hidePauseMenu;
      case 'ArrowDown':
        return select(1);
      case 'ArrowUp':
        return select(-1);
      case 'ArrowLeft':
        return () => deps.pauseCardKeyNavigate(event, -1);
      case 'ArrowRight':
        return () => deps.pauseCardKeyNavigate(event, 1);
      case 'Enter':
        return deps.activatePauseItem;
      default:
        return null;
    }
  }

  /** The match goes on: keys that the side menu doesn't know still play. */
  function takeSideMenuKey(event: KeyboardEvent): boolean {
    if (!deps.isVersusPauseOpen()) return false;
    if (event.ctrlKey || event.metaKey) return true;
    const action = pauseMenuAction(event);
    if (!action) return false;
    deps.consume(event);
    deps.setPauseMenuInputMode('keyboard');
    action();
    return true;
  }

  function takePauseKey(event: KeyboardEvent): boolean {
    if (!deps.isPaused()) return false;
    if (event.ctrlKey || event.metaKey) return true;
    deps.consume(event);
    if (deps.isGamepadDisconnectDialogOpen()) {
      deps.hideGamepadDisconnectDialog();
      return true;
    }
    deps.setPauseMenuInputMode('keyboard');
    const action = event.key === ' ' ? deps.activatePauseItem : pauseMenuAction(event);
    action?.();
    return true;
  }

  function isLevelCompleted(): boolean {
    const banner = () => document.getElementById('level-complete-banner');
    if (deps.isCoop() && deps.hasPendingCoopLevelAdvanceKey() && banner()?.classList.contains('show')) {
      return true;
    }
    const phase = deps.bonusPhase();
    return (Boolean(phase) && phase !== 'done') || deps.isLevelCompleteWaitingForSpace();
  }

  function takeLevelCompletionKey(event: KeyboardEvent): boolean {
    if (!isLevelCompleted()) return false;
    deps.consume(event);
    // A key still held from the last move is no answer.
    if (!event.repeat) deps.handleLevelCompleteAdvanceInput();
    return true;
  }

  /** Outside a game the key belongs to the page. */
  function leaveToMenus(): boolean {
    if (deps.isEditorPlayMode() || deps.isLevelCompleteWaitingForSpace()) return false;
    if (isStartScreenShown(document) && (deps.isRunning() || deps.isDemo())) {
      deps.stopSessionAtStartScreen();
      return true;
    }
    return !deps.isRunning() && !deps.isPaused();
  }

  function takeBotKey(event: KeyboardEvent): boolean {
    if (!deps.isAdminBotMode() || !deps.isRunning() || !deps.isAdminBotGameplayKey(event)) return false;
    deps.consume(event);
    return true;
  }

  function takeGamePauseKey(event: KeyboardEvent): boolean {
    const isBack = deps.isBackKey(event);
    if (!isBack && !deps.isGameplayPauseKey(event)) return false;
    deps.consume(event);
    if (isBack && deps.isDemo()) deps.stopDemo();
    else if (deps.isRunning()) deps.showPauseMenu();
    return true;
  }

  function handleKeyDown(event: KeyboardEvent): void {
    if (isDemosOwnKey(event) || deps.isSpecialIntroActive()) return;
    if (deps.handleFullscreenShortcut(event) || deps.crossDialogKeyboard.handle(event)) return;
    deps.unlockAudio();
    const isTaken =
      takeSilentPauseKey(event) ||
      takeDemoExitKey(event) ||
      takeVersusKey(event) ||
      takeSideMenuKey(event) ||
      takePauseKey(event) ||
      takeLevelCompletionKey(event) ||
      leaveToMenus() ||
      takeBotKey(event) ||
      takeGamePauseKey(event);
    if (!isTaken) deps.gameplayKeyActions(event);
  }

  function handleKeyUp(event: KeyboardEvent): void {
    deps.gameplayKeyActions.handleKeyUp(event);
    if (deps.handleOpponentItemsKeyUp(event) || deps.handleQuickMessageKeyUp(event) || takeBotKey(event)) {
      return;
    }
    const isMove = releasesHold(event, 'horizontal');
    const isDrop = releasesHold(event, 'drop');
    if ((isMove || isDrop) && (deps.isRunning() || deps.isEditorPlayMode())) deps.consume(event);
    if (isMove) {
      deps.stopHeldMove();
      // The other direction may still be down: a browser no longer repeats the older of two keys.
      if (!isControllerKeyEvent(event)) deps.restorePhysicalKeyboardGameplayHolds();
    }
    if (isDrop) deps.stopFastDropHold();
  }

  return {
    bindKeyDown: () => document.addEventListener('keydown', handleKeyDown, true),
    bindKeyUp: () => document.addEventListener('keyup', handleKeyUp, true),
    release() {
      document.removeEventListener('keydown', handleKeyDown, true);
      document.removeEventListener('keyup', handleKeyUp, true);
    },
    handleKeyDown,
    handleKeyUp,
  };
}
