/*
 * Gives each keydown to the dialog that is open, before the game behind it can react. A capturing
 * listener on the document asks in a fixed order: the solo resume view, the audio catalogue, the
 * administrators' shortcuts, then the table of dialogs, where the first open entry wins. A key
 * picked by a shortcut or a dialog is consumed before its handler runs, so even one that the
 * dialog has no use for goes no further. What is open is looked up anew at each key, and no state
 * is kept here between keys.
 */
import type { RunMode } from '../game/engine/types';
import { handleSoloResumeKey } from '../game/outcome/solo-save/solo-resume-view';
import { consumeKey, digitOfKey, isConfirmKey, isShortcutLetter, isSpaceKey } from '../runtime/dialog-keys';
import { isControllerKeyEvent } from '../runtime/gameplay-keys';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { isLevelScreenShown } from '../runtime/start-screen';
import type { EditorGamepadModal } from './gamepad/editor-controller-types';
import type { KeyboardGuards } from './keyboard-guards';
import { isOverlayOpen, type OverlayPresence } from './overlay-presence';

export interface GlobalDialogKeyboardDeps
  extends Pick<RuntimeEnvironment, 'document' | 'window'>,
    Pick<KeyboardGuards, 'isTypingTarget' | 'isBackActionKey'> {
  /**
   * Read at each key, so this has to be the live object and not a copy.
   */
  runMode: Pick<RunMode, 'adminBot' | 'paused'>;
  overlayPresence: OverlayPresence;
  specialIntroActive(): boolean;
  setControlInputMode(mode: 'keyboard'): unknown;

  canUseTestingShortcuts(): boolean;
  getAdminShortcuts(): { audioOpen(): boolean; openAudio(): unknown; closeAudio(): unknown };
  isAdminModeToggleEvent(event: KeyboardEvent): boolean;
  /** True when the player may, and it did. */
  toggleAdminAccessMode(): boolean;
  closeAdminShortcutsOverlay(): unknown;
  cycleAdminBotMode(): unknown;
  cycleAdminLanguage(): unknown;

  controllerFileBrowserBack(): unknown;
  getEditorGamepadModal(): Pick<EditorGamepadModal, 'candidates' | 'move' | 'activate' | 'focusedElement'>;
  editorGamepadModalSetFocus: EditorGamepadModal['setFocus'];

  /** The side menu of a match that goes on behind it. */
  isVersusPauseOpen(): boolean;
  /** The round under way. */
  jackpotState(): { paused?: boolean } | null | undefined;
  /** True when it took the outcome. */
  adminForceJackpotOutcome(digit: number): boolean;
  jackpotStopNextReel(): unknown;
  showPauseMenu(options: { jackpot: true }): unknown;

  continueCreatorLevelHint(): unknown;

  closeSettingsSignOutDialog(): unknown;
  getSettingsSignOutDialogSelection(): number;
  /**
   * Gets the selection plus or minus one without any limit, so −1 and the number of buttons can
   * both arrive here.
   */
  setSettingsSignOutDialogSelection(index: number): unknown;
  settingsSignOutDialogButtons(): ArrayLike<HTMLElement>;
}

/** The keys of the dialogs that have no key handling of their own. */
export interface GlobalDialogKeyboard {
  install(): void;
  release(): void;
  handleKeydown(event: KeyboardEvent): void;
}

/**
 * Steps for moving the focus, with y growing downwards. The creator's hint uses the keys alone, to
 * recognise a stick.
 */
const ARROWS: ReadonlyMap<string, readonly [dx: number, dy: number]> = new Map([
  ['ArrowLeft', [-1, 0]],
  ['ArrowRight', [1, 0]],
  ['ArrowUp', [0, -1]],
  ['ArrowDown', [0, 1]],
]);
const PAUSE_KEYS: ReadonlySet<string> = new Set(['p', 'P', 'Escape', 'Esc', 'Backspace']);
/**
 * Higher digits are never offered as an outcome and do nothing in the jackpot.
 */
const HIGHEST_FORCED_OUTCOME = 7;
/**
 * In the order in which Tab walks through them.
 */
const RATING_BUTTONS = ['rating-choice-up', 'rating-choice-down', 'btn-rating-skip'];

/** Ctrl+M switches the administrators' mode. */
export const isAdminModeToggleEvent = (event: KeyboardEvent): boolean =>
  (event.key === 'm' || event.key === 'M') &&
  event.ctrlKey &&
  !event.metaKey &&
  !event.altKey &&
  !event.repeat;

export function createGlobalDialogKeyboard(deps: GlobalDialogKeyboardDeps): GlobalDialogKeyboard {
  // Both are called without their object, so neither may rely on "this".
  const { document, isBackActionKey, isTypingTarget } = deps;

  const click = (id: string): void => document.getElementById(id)?.click();
  const focus = (id: string): void => document.getElementById(id)?.focus({ preventScroll: true });

  /** It takes every key, but its fields still get what is typed. */
  function takeAudioCatalogueKey(event: KeyboardEvent): boolean {
    const shortcuts = deps.getAdminShortcuts();
    if (!shortcuts.audioOpen()) return false;
    const isEscape = event.key === 'Escape' || event.key === 'Esc';
    // Escape closes it even from within a field. The other back keys do so only outside of one,
    // where they can't be meant for the text.
    if (isEscape || (isBackActionKey(event) && !isTypingTarget(event.target))) {
      event.preventDefault();
      shortcuts.closeAudio();
    }
    // Stops other listeners but not the browser's own action, which is what lets typing through.
    event.stopImmediatePropagation();
    return true;
  }

  /** What works over every other dialog. */
  function adminShortcut(event: KeyboardEvent): (() => unknown) | null {
    const opensAudio =
      isShortcutLetter(event, 's') &&
      deps.canUseTestingShortcuts() &&
      !isTypingTarget(event.target) &&
      // On the editor's level screen, the letter switches the secret layout.
      !isLevelScreenShown(document) &&
      !deps.overlayPresence.hasBlockingOverlayOpen();
    // The action is returned rather than run, so that handleKeydown can consume the key first.
    if (opensAudio) return () => deps.getAdminShortcuts().openAudio();
    // The switch has already happened inside the condition; the empty function only gets the key
    // consumed. If the switch is refused, the key goes on to the checks below.
    if (deps.isAdminModeToggleEvent(event) && deps.toggleAdminAccessMode()) return () => {};
    if (deps.runMode.adminBot && isShortcutLetter(event, 'b')) return deps.cycleAdminBotMode;
    return null;
  }

  function pressFileBrowserKey(event: KeyboardEvent): void {
    if (isBackActionKey(event)) {
      deps.controllerFileBrowserBack();
      return;
    }
    // Present, because the table calls this handler only while that overlay is open.
    const browser = document.getElementById('controller-file-browser')!;
    const navigation = deps.getEditorGamepadModal();
    const candidates = navigation.candidates(browser);
    if (candidates.length === 0) return;
    const focused = candidates.indexOf(document.activeElement as HTMLElement);
    const arrow = ARROWS.get(event.key);
    if (event.key === 'Tab') {
      // Focus outside the list counts as the first entry. With four candidates, Tab on the last
      // gives 4, which wraps to 0, and Shift+Tab on the first gives −1, which wraps to 3.
      const next = Math.max(0, focused) + (event.shiftKey ? -1 : 1);
      deps.editorGamepadModalSetFocus(candidates[(next + candidates.length) % candidates.length]);
    } else if (arrow) navigation.move(browser, ...arrow);
    else if (isConfirmKey(event)) {
      // With the focus elsewhere the index is −1 and finds nothing, so the navigation's own focus
      // is tried, then the first candidate.
      navigation.activate(candidates[focused] ?? navigation.focusedElement() ?? candidates[0]);
    }
  }

  /** In a match the reels go on beside the side menu, which has every key but the one that stops them. */
  const isJackpotPlayed = (event: KeyboardEvent): boolean =>
    isOverlayOpen(document, 'jackpot-overlay') &&
    !deps.specialIntroActive() &&
    !deps.runMode.paused &&
    !deps.jackpotState()?.paused &&
    (isSpaceKey(event) || !deps.isVersusPauseOpen());

  function pressJackpotKey(event: KeyboardEvent): void {
    // One press stops one reel, however long Space is held.
    if (event.repeat) return;
    const digit = digitOfKey(event);
    // If the outcome isn't taken, the digit falls through and matches nothing below.
    if (digit !== null && digit <= HIGHEST_FORCED_OUTCOME && deps.adminForceJackpotOutcome(digit)) return;
    if (PAUSE_KEYS.has(event.key)) deps.showPauseMenu({ jackpot: true });
    else if (isSpaceKey(event)) deps.jackpotStopNextReel();
  }

  function pressCreatorHintKey(event: KeyboardEvent): void {
    // A stick that is still held from the game is no answer.
    const isStick = isControllerKeyEvent(event) && ARROWS.has(event.key);
    if (!event.repeat && !isStick) deps.continueCreatorLevelHint();
  }

  function pressShortcutSheetKey(event: KeyboardEvent): void {
    const switchesLanguage =
      isShortcutLetter(event, 'i') && deps.canUseTestingShortcuts() && !isTypingTarget(event.target);
    // Comes before the closing keys, so switching the language leaves the sheet open.
    if (switchesLanguage) deps.cycleAdminLanguage();
    else if (isConfirmKey(event) || isBackActionKey(event)) deps.closeAdminShortcutsOverlay();
  }

  function pressSignInKey(event: KeyboardEvent): void {
    if (isBackActionKey(event)) click('auth-cancel-btn');
  }

  function pressSignOutKey(event: KeyboardEvent): void {
    const selected = deps.getSettingsSignOutDialogSelection();
    if (isBackActionKey(event)) deps.closeSettingsSignOutDialog();
    else if (event.key === 'ArrowLeft' || event.key === 'ArrowUp') {
      deps.setSettingsSignOutDialogSelection(selected - 1);
    } else if (event.key === 'ArrowRight' || event.key === 'ArrowDown' || event.key === 'Tab') {
      deps.setSettingsSignOutDialogSelection(selected + 1);
    } else if (isConfirmKey(event) && !event.repeat) deps.settingsSignOutDialogButtons()[selected]?.click();
  }

  function pressRatingKey(event: KeyboardEvent): void {
    if (isBackActionKey(event)) click('btn-rating-skip');
    else if (event.key === 'Tab') {
      // Focus elsewhere gives −1, so Tab starts at the first button. From the last, 3 % 3 wraps to
      // 0. Shift+Tab on the first gives −1, which the remainder keeps and "at" reads as the last
      // button.
      const next = RATING_BUTTONS.indexOf(document.activeElement?.id ?? '') + (event.shiftKey ? -1 : 1);
      focus(RATING_BUTTONS.at(next % RATING_BUTTONS.length) ?? '');
    } else if (['ArrowLeft', 'ArrowUp', 'a', 'A'].includes(event.key)) focus('rating-choice-up');
    else if (['ArrowRight', 'd', 'D'].includes(event.key)) focus('rating-choice-down');
    else if (event.key === 'ArrowDown') focus('btn-rating-skip');
    else if (isConfirmKey(event) && !event.repeat) {
      // The focus may lie on something inside a button, so the search goes upwards. With no button
      // around it, confirming picks the upper rating.
      const focused = document.activeElement?.closest<HTMLElement>('.rating-choice, #btn-rating-skip');
      if (focused) focused.click();
      else click('rating-choice-up');
    }
  }

  /** The first open one gets the key, whatever it does with it. */
  const dialogs: readonly [
    isOpen: (event: KeyboardEvent) => boolean,
    press: (event: KeyboardEvent) => void,
  ][] = [
    [() => isOverlayOpen(document, 'controller-file-browser'), pressFileBrowserKey],
    [isJackpotPlayed, pressJackpotKey],
    [() => isOverlayOpen(document, 'creator-level-hint-overlay'), pressCreatorHintKey],
    [() => isOverlayOpen(document, 'admin-shortcuts-overlay'), pressShortcutSheetKey],
    [() => isOverlayOpen(document, 'auth-modal'), pressSignInKey],
    [() => isOverlayOpen(document, 'settings-signout-dialog'), pressSignOutKey],
    [() => isOverlayOpen(document, 'rating-modal'), pressRatingKey],
  ];

  function handleKeydown(event: KeyboardEvent): void {
    // Both handle the event themselves, so it isn't consumed again here.
    if (handleSoloResumeKey(event, document) || takeAudioCatalogueKey(event)) return;
    const shortcut = adminShortcut(event);
    if (shortcut) {
      consumeKey(event);
      shortcut();
      return;
    }
    // The jackpot's test depends on the key as well: while it is paused, or the side menu wants
    // the key, the search goes on to the later dialogs.
    const press = dialogs.find(([isOpen]) => isOpen(event))?.[1];
    if (!press) return;
    consumeKey(event);
    // Keys that a controller produces mustn't turn the page's hints over to the keyboard.
    if (!isControllerKeyEvent(event)) deps.setControlInputMode('keyboard');
    press(event);
  }

  return {
    // The same listener twice counts once.
    install: () => document.addEventListener('keydown', handleKeydown, true),
    // Has to name the same function and the same capture flag as install, or the listener would
    // stay.
    release: () => document.removeEventListener('keydown', handleKeydown, true),
    handleKeydown,
  };
}
