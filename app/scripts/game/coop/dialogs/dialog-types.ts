import type { CoopPacket } from '../wire/packets';

/** A dialog that both players see: one plays it, the other watches. */
export interface CoopDialogEntry {
  id: string;
  type: 'cards' | 'jackpot';
  /** Player index. */
  owner: number;
  payload: unknown;
}

/** Dialogs that hold both games; the host puts them in order. */
export interface CoopModalSession {
  /** Both players see the dialog. */
  readonly started: boolean;
  readonly introActive: boolean;
  readonly active: CoopDialogEntry | null;
  /** The dialog is this player's to play. */
  readonly isOwner: boolean;
  /** False outside co-op. `goOn` runs when both players are done. */
  request(type: CoopDialogEntry['type'], payload: unknown, goOn?: () => void, key?: string): boolean;
  action(action: object, options?: { suggestion?: boolean }): boolean;
  /** This player's view is done. */
  complete(): boolean;
  receive(packet: CoopPacket): boolean;
  /** Introduces missions to both players, and then lets the level start. */
  startIntro(keys: readonly string[], goOn: () => void): void;
  reset(): void;
}

/** Neither player gets to the next level without the other. */
export interface CoopLevelAdvance {
  /** The advance that one of them has asked for; empty for none. */
  readonly continueKey: string;
  pendingKey(): string;
  tryComplete(): boolean;
  /** Once a frame: a level won here alone, by a potion, ends for the partner at once. The last level too. */
  tellWin(): void;
  markReady(): boolean;
  requestContinue(): boolean;
  receivePacket(packet: CoopPacket): boolean;
  reset(): void;
}
