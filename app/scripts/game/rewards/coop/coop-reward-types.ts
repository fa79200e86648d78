import type { BlockDef } from '../../../rules/block-data';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { CascadeState, GameBoard } from '../../board/types';
import type { CardDefinition, CardOfferDetails, OfferedCard } from '../../cards/types';
import type { CardChoiceAction, CardChoiceDialog } from '../card-choice/card-choice-types';
import type { CardReroll } from '../card-choice/card-reroll';
import type { ExperienceFlowSession } from '../experience/experience-flow-session';
import type { ExperienceState } from '../experience/experience-state';
import type { JackpotRound } from '../jackpot/jackpot-types';
import type { JackpotRuntimeState } from '../jackpot-runtime-state';

/** A card of a hand as it travels between the players. */
export type CoopHandEntry = { id: string } & CardOfferDetails;

export interface CoopCardsPayload {
  roll: CoopHandEntry[];
  rerolls: number;
  /** The choice was earned between two levels. */
  deferred: boolean;
}

export type CoopCardsAction = CardChoiceAction | { op: 'reroll'; roll: CoopHandEntry[] };

/** A dialog that both players see. Its payload comes from the other machine unless this player owns it. */
export interface SharedDialogEntry {
  id: string;
  type: 'cards' | 'jackpot';
  /** The player who has earned it, and acts in it. */
  owner: number;
  payload: unknown;
}

/** Puts the shared dialogs of both players into one order. */
export interface SharedDialogs {
  /** False outside co-op. `continuation` runs here when both players are through. */
  request(type: SharedDialogEntry['type'], payload: unknown, continuation: () => void, key?: string): boolean;
  action(action: unknown, options?: { suggestion?: boolean }): boolean;
  /** This player's side has ended. */
  complete(): boolean;
  readonly active: SharedDialogEntry | null;
}

/** What the shared dialogs look like on this player's screen. */
export interface CoopRewardView {
  /** True when the choice is on its way to both players, or there already. */
  requestCards(roll?: OfferedCard[] | null): boolean;
  /** Settles when this screen is ready. */
  open(entry: SharedDialogEntry, spectator: boolean): Promise<void>;
  /** Both screens are ready. */
  start(entry: SharedDialogEntry): void;
  action(entry: SharedDialogEntry, action: unknown, sender: number, suggestion?: boolean): void;
  pointers(...indexes: number[]): void;
  finish(entry: SharedDialogEntry, spectator: boolean): void;
  /** The choice of cards has failed on this screen. */
  recoverCards(): void;
  /** No shared dialog is left. */
  resume(): void;
  reset(): void;
}

export interface CoopRewardViewDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout'>,
    Pick<CardChoiceDialog, 'open' | 'applyShared' | 'releaseShared' | 'resetSharedPointers'> {
  modal: SharedDialogs;
  playerIndex(): number;
  level(): number;
  randomId(): string;
  xpState: ExperienceState;
  flowSession: ExperienceFlowSession;
  reroll: CardReroll['reroll'];
  activeRerollCount(): number;
  rollXPCards(): OfferedCard[];
  board(): Pick<GameBoard, 'current' | 'grid'>;
  cardDefs(): readonly CardDefinition[];
  drainXPQueue(): boolean;
  flushDeferredXPReward(): boolean;
  finishDialogAndContinue(): boolean;
  resetDialogDom(): void;
  releaseDialogView(document: Document): void;
  renderPointers(owner: number, indexes: readonly number[]): void;
  setRunning(running: boolean): void;
  /** Buttons that are held now count as no new press. */
  resetGameplayInput(): void;
  /** The menu beside the match would hide a card, and hear none of the keys. */
  closeSideMenu(): void;
  isModalBlocked(): boolean;
  resumeGameplayIfNotPaused(): void;

  /** By the shared jackpots that this player has asked for, the cascade that won them. */
  jackpotContexts: Map<string, { cascade: CascadeState }>;
  /** This player's choices that failed and are to be offered again. */
  failedCards: Set<string>;
  jackpotState: Pick<JackpotRuntimeState, 'round' | 'sequence'>;
  blockDefs: readonly BlockDef[];
  prepareJackpotRound(): void;
  activateJackpotMotion(round: JackpotRound): void;
  applyRemoteJackpotStop(action: unknown): boolean;
  newCascadeState(gained: number): CascadeState;
}
