import type { CardDefinition } from '../game/cards/types';
import { consumeKey, isConfirmKey, isSpaceKey } from '../runtime/dialog-keys';
import { isControllerKeyEvent, isInTextField } from '../runtime/gameplay-keys';
import { isStartScreenShown } from '../runtime/start-screen';
import { isOverlayOpen } from './overlay-presence';

export interface CrossDialogKeyboardDeps {
  document: Document;
  isBackActionKey(event: KeyboardEvent, options?: { allowEmptyTypingTarget?: boolean }): boolean;
  isPublicNameEditing(): boolean;
  cancelPublicNameEdit(): void;
  closeSettings(): void;
  closeWorldScores(): void;
  /** True when it gave a new offer. */
  adminRerollXp(): boolean;
  rerollXp(): void;
  /** The action button that has the focus, empty while a card has it. */
  actionFocus(): string;
  moveExperienceActionFocus(step: -1 | 1): void;
  experienceKbIndex(): number;
  setExperienceKbIndex(index: number): void;
  experienceActionButtons(): readonly Element[];
  setExperienceActionFocus(name: 'xp-reroll' | 'xp-skip'): void;
  pendingCard(index: number): CardDefinition | null;
  selectXpCard(index: number, card: CardDefinition | null): void;
  closeExperienceDialog(): void;
  closeHighscore(reason: 'skipped'): void;
  /** What the open result offers to do. */
  overlayAction(): (() => void) | null | undefined;
  secondaryOverlayAction(): (() => void) | null | undefined;
}

/** The keys of the dialogs that end a game, and of the settings' way back. */
export interface CrossDialogKeyboardRouter {
  /** True when the key belongs to one of them, whatever it did. */
  handle(event: KeyboardEvent): boolean;
}

/** Space alone is no answer to a result, but a controller's A comes as one. */
const isAnswer = (event: KeyboardEvent): boolean =>
  event.key === 'Enter' || (isControllerKeyEvent(event) && isSpaceKey(event));

/** By how many pixels each arrow moves a message that is longer than its card: about two lines. */
const SCROLL_STEPS = new Map([
  ['ArrowUp', -90],
  ['ArrowDown', 90],
]);

export function createCrossDialogKeyboardRouter(deps: CrossDialogKeyboardDeps): CrossDialogKeyboardRouter {
  const { document, isBackActionKey } = deps;

  function takeStartScreenKey(event: KeyboardEvent): boolean {
    const screen = document.getElementById('start-screen');
    if (!screen || screen.hidden || !isStartScreenShown(document)) return false;
    // The title listens for itself.
    if (screen.classList.contains('splash')) return true;
    if (!screen.classList.contains('settings-open') || !isBackActionKey(event)) return false;
    consumeKey(event);
    if (deps.isPublicNameEditing()) deps.cancelPublicNameEdit();
    else deps.closeSettings();
    return true;
  }

  function pressWorldScoresKey(event: KeyboardEvent): void {
    consumeKey(event);
    if (isBackActionKey(event)) deps.closeWorldScores();
  }

  function confirmExperienceChoice(): void {
    const action = deps.actionFocus();
    if (action) {
      const buttons = document.getElementById('xp-modal')?.getElementsByClassName(action);
      (buttons?.[0] as HTMLElement | undefined)?.click();
      return;
    }
    const index = deps.experienceKbIndex();
    deps.selectXpCard(index, deps.pendingCard(index));
  }

  function moveAlongExperience(step: -1 | 1): void {
    if (deps.actionFocus()) deps.moveExperienceActionFocus(step);
    else deps.setExperienceKbIndex(deps.experienceKbIndex() + step);
  }

  function focusExperienceActions(): void {
    const first = deps.experienceActionButtons()[0];
    if (first) deps.setExperienceActionFocus(first.classList.contains('xp-reroll') ? 'xp-reroll' : 'xp-skip');
  }

  function pressExperienceKey(event: KeyboardEvent): void {
    consumeKey(event);
    if (event.key === 'r' || event.key === 'R') {
      if (!deps.adminRerollXp()) deps.rerollXp();
    } else if (event.key === 'ArrowLeft') moveAlongExperience(-1);
    else if (event.key === 'ArrowRight') moveAlongExperience(1);
    else if (event.key === 'ArrowDown') focusExperienceActions();
    // Selecting a card takes the focus from the buttons.
    else if (event.key === 'ArrowUp') deps.setExperienceKbIndex(deps.experienceKbIndex());
    else if (isConfirmKey(event)) {
      if (!event.repeat) confirmExperienceChoice();
    } else if (isBackActionKey(event)) deps.closeExperienceDialog();
  }

  function pressRecordNameKey(event: KeyboardEvent): void {
    // Enter and Escape still belong to the word that is being composed.
    if (event.isComposing) return;
    const isComingIn = document.getElementById('hs-modal')?.getAttribute('aria-busy') === 'true';
    if (isComingIn) consumeKey(event);
    else if (isBackActionKey(event, { allowEmptyTypingTarget: true })) {
      consumeKey(event);
      deps.closeHighscore('skipped');
    } else if (isAnswer(event)) {
      consumeKey(event);
      if (!event.repeat) document.getElementById('hs-submit-btn')?.click();
    } else if (event.key === 'Tab') {
      // The name needs the letters; both buttons have keys of their own.
      consumeKey(event);
      document.getElementById('hs-name-input')?.focus({ preventScroll: true });
    } else if (!isInTextField(event.target)) consumeKey(event);
  }

  function pressGameOverKey(event: KeyboardEvent): void {
    consumeKey(event);
    // A key still held from the game is no answer.
    if (!event.repeat) deps.overlayAction()?.();
  }

  function pressResultKey(event: KeyboardEvent): void {
    consumeKey(event);
    const message = document.getElementById('overlay-msg');
    if (message) message.scrollTop += SCROLL_STEPS.get(event.key) ?? 0;
    if (event.repeat) return;
    if (isAnswer(event)) deps.overlayAction()?.();
    else if (isBackActionKey(event)) (deps.secondaryOverlayAction() ?? deps.overlayAction())?.();
  }

  const dialogs = [
    ['world-scores-modal', pressWorldScoresKey],
    ['xp-modal', pressExperienceKey],
    ['hs-modal', pressRecordNameKey],
    ['gameover-img-overlay', pressGameOverKey],
    ['overlay-card', pressResultKey],
  ] as const;

  return {
    handle(event) {
      if (takeStartScreenKey(event)) return true;
      const press = dialogs.find(([id]) => isOverlayOpen(document, id))?.[1];
      press?.(event);
      return press !== undefined;
    },
  };
}
