import type { CardDefinition } from '../../game/cards/types';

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
  moveExperienceActionFocus(step: number): void;
  experienceKbIndex(): number;
  setExperienceKbIndex(index: number): void;
  experienceActionButtons(): readonly Element[];
  setExperienceActionFocus(name: string): void;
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
