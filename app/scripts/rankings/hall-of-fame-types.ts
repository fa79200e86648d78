/** The boards of the Hall of Fame. */
export type RankingsMode = 'scores' | 'survival' | 'elo' | 'coop' | 'community' | 'classic';

export interface OpenRankingsOptions {
  initialMode?: RankingsMode;
  /** Shows this world's board instead of the list of worlds. */
  communityWorld?: { worldId: string; name: string } | null;
}

/** The Hall of Fame. It can be asked at any time; its screen comes and goes. */
export interface RankingsScreen {
  readonly mode: RankingsMode;
  /** The return to the menu after a record, while it is waited for. */
  readonly returnTimer: unknown;
  openRankings(options?: OpenRankingsOptions): Promise<void>;
  /** False for a record that has no board. */
  openRankingsAfterRecord(recordMode?: string): boolean;
  closeRankings(): void;
  scheduleRankingsReturnToMenu(delay?: number): void;
  stopRankingsReturnTimer(): void;
  stopRankingsAutoScroll(): void;
  /** True when the screen takes the frame's input. */
  handleGamepad(pad: Gamepad): boolean;
}

/** The players of the versus leaderboard. */
export interface EloRankingsStore {
  clear(): void;
}

/** The medal that the player's mouse wears. */
export interface RankingCursorController {
  update(): void;
  refresh(options?: { force?: boolean }): Promise<void>;
  release(): void;
}

export interface RankingsRuntimeDomain {
  store: EloRankingsStore;
  cursor: RankingCursorController;
  renderer: {
    /** Fills the world scores' dialog; true when there were rows. */
    renderWorldScores(scores: readonly unknown[]): boolean;
  };
  screen: RankingsScreen;
  refreshCursor: RankingCursorController['refresh'];
}
