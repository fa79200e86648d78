export type Vote = 'up' | 'down';

/** A question that waits for its moment. */
export interface PendingRating {
  worldId: string;
  worldName: string;
  creatorName: string;
  mapUrl: string;
  accent: string;
  /** Asked by the game, not by the player. */
  automatic: boolean;
}

/** Asks whether the player liked a world that someone else has made. */
export interface CommunityRating {
  readonly pending: PendingRating | null;
  clear(): void;
  hasPlayed(worldId: string): boolean;
  hasRated(worldId: string): boolean;
  isCurrentWorld(): boolean;
  /** Tells the server; false when that failed. */
  markPlayed(worldId: string): Promise<boolean>;
  fetchEligibility(worldId: string, options?: { force?: boolean; signal?: AbortSignal }): Promise<boolean>;
  savePending(
    worldId: string,
    worldName: string,
    creatorName?: string,
    mapUrl?: string,
    accent?: string,
    options?: { automatic?: boolean },
  ): void;
  /** True when the run's world may be asked about; `pending` tells at once. */
  prepareAutomatic(): boolean;
  /** `next` follows the question, or comes at once when there is none. */
  open(next?: () => void): void;
  close(): void;
  /** The open question, in the current language. */
  reword(): void;
  submit(vote: Vote): Promise<void>;
}
