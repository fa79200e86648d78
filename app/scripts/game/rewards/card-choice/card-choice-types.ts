import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { CardDefinition, CardStateFields, OfferedCard } from '../../cards/types';
import type { ExperienceFlowSession } from '../experience/experience-flow-session';
import type { ExperienceState } from '../experience/experience-state';
import type { XpStateFields } from '../types';

/** The button that has the focus; empty while a card has it. */
export type ChoiceFocus = XpStateFields['actionFocus'];

/** What a player does in a choice that both players of a co-op game see. */
export type CardChoiceAction =
  | { op: 'focus'; index: number }
  | { op: 'focusAction'; action: ChoiceFocus }
  | { op: 'select'; index: number }
  | { op: 'skip' };

export interface SharedCardChoice {
  /** This player watches the partner choose. */
  spectator: boolean;
  /** Those of the player who chooses. */
  rerolls: number;
  /** The card that each player points at, by player index. */
  pointers: [number, number];
  /** Called once, when the cards lie on this player's table. */
  onReady(): void;
}

/** The choice between the cards of a hand. */
export interface CardChoiceDialog {
  /** Draws a hand itself when it is given none. True when the dialog is there. */
  open(preparedRoll?: readonly OfferedCard[] | null, sharedOptions?: SharedCardChoice | null): boolean;
  /** The player takes none of the cards. */
  close(): void;
  select(index: number, card: CardDefinition | null | undefined): void;
  /** Beyond either end it goes on at the other. */
  setKeyboardIndex(index: number): void;
  setActionFocus(action?: ChoiceFocus): void;
  moveActionFocus(direction: -1 | 1): void;
  /** The buttons that can be pressed now, in their order. */
  actionButtons(): HTMLButtonElement[];
  /** Writes the buttons and what stands about the partner in the current language. */
  reword(): void;
  /** While they are, nothing can be chosen, skipped or drawn anew. */
  setActionsDisabled(disabled: boolean): void;
  /** Does what a player of the shared choice has done. A suggestion only moves the pointer. */
  applyShared(action: CardChoiceAction | null, sender: number, suggestion?: boolean): void;
  releaseShared(): void;
  resetSharedPointers(index?: number): void;
}

export interface CardChoiceDialogDeps extends Pick<RuntimeEnvironment, 'document'> {
  /** The dialog's root, in the page. */
  mountView(document: Document): HTMLElement | null;
  applyI18n(): void;
  resetDialogDom(): void;
  flowSession: ExperienceFlowSession;
  state: ExperienceState;
  cardState: Pick<CardStateFields, 'pendingCardRoll'>;
  setRunning(running: boolean): void;
  /** Buttons that are held now count as no new press. */
  resetGameplayInput(): void;
  clearAdminForcedLegendaryCard(): void;
  clearAdminForcedLegendaryCardUnlessSelected(card: CardDefinition): void;
  activeRerollCount(): number;
  renderActionFocus(document: Document, action: ChoiceFocus, selectedIndex: number): void;
  /** True when there is no button to press. */
  renderRerollButton(document: Document, available: number, disabled: boolean, label: string): boolean;
  rerollLabel(): string;
  updateInfo(card: CardDefinition | null | undefined): void;
  rollCards(): OfferedCard[];
  renderCards(hand: OfferedCard[]): void;
  playOpenSound(): void;
  playSelectSound(): void;
  /** Saves a creature to the player's profile. */
  captureSelectedCollectible(card: CardDefinition): boolean | Promise<boolean>;
  /** False when the card can't be had. */
  applyCard(card: CardDefinition): boolean | Promise<boolean>;
  /** False when there is no such card on the table. */
  animateChoice(index: number): boolean;
  recoverRewardFlow(): void;
  finishDialogAndContinue(): boolean;
  sharedAction(action: CardChoiceAction, options?: { suggestion?: boolean }): unknown;
  sharedComplete(): unknown;
  sharedRecover(): void;
  sharedPointers(...indexes: number[]): void;
  selectCard(index: number, card: CardDefinition): void;
  closeDialog(): void;
  rerollCards(): unknown;
  startVersusSkipCountdown(dialogCycle: number): void;
  cancelVersusSkipCountdown(): void;
  pendingLevelAdvance(): unknown;
  levelCompletePendingCascade(): boolean;
  resumeGameplayIfNotPaused(): void;
  trailerCaptureMode(): boolean;
  trailerUpgradeShowcaseArmed(): boolean;
  clearTrailerUpgradeShowcaseArmed(): void;
  trailerSceneTimeout(callback: () => void, delayMs: number): unknown;
}
