import type { WorldArtRecord } from '../../game/render/world-asset-resolver';
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import type { ScoreRow } from '../record-types';

/** The boards of the Hall of Fame. */
export type RankingsMode = 'scores' | 'survival' | 'elo' | 'coop' | 'community' | 'classic';

/** A world whose board is shown by itself. */
export interface RankedWorld {
  worldId: string;
  name: string;
}

export interface OpenRankingsOptions {
  initialMode?: RankingsMode;
  /** Shows this world's board instead of the list of worlds. */
  communityWorld?: RankedWorld | null;
}

export interface SwitchRankingsOptions {
  /** The player's own wish, not the tour's. */
  manual?: boolean;
  /** The next one when absent. */
  mode?: RankingsMode | null;
}

/** The Hall of Fame. It can be asked at any time; its screen comes and goes. */
export interface RankingsScreen {
  readonly mode: RankingsMode;
  /** The boards are changing places. */
  readonly switching: boolean;
  readonly loading: boolean;
  /** The return to the menu after a record, while it is waited for. */
  readonly returnTimer: TimerHandle | null;
  /** Settles when the board has loaded. */
  openRankings(options?: OpenRankingsOptions): Promise<void>;
  /** False for a record that has no board. */
  openRankingsAfterRecord(recordMode?: string): boolean;
  closeRankings(): void;
  scheduleRankingsReturnToMenu(delay?: number): void;
  stopRankingsReturnTimer(): void;
  /** Leaves the board where it is. */
  stopRankingsAutoScroll(): void;
  /** True when the screen takes the frame's input. */
  handleGamepad(pad: Gamepad): boolean;
}

/** One of the best duellists. */
export interface EloPlayer {
  id?: string;
  name?: string;
  elo?: number;
  avatar?: string;
  provider?: string;
  avatarUrl?: string;
  avatarProvider?: string;
}

export interface EloCache {
  players: readonly EloPlayer[];
  /** 0 once the next reader has to load them anew. */
  cachedAt: number;
}

/** The players of the versus leaderboard. */
export interface EloRankingsStore {
  load(): Promise<readonly EloPlayer[]>;
  getCache(): EloCache | null;
  setCache(players: readonly EloPlayer[], cachedAt?: number): void;
  /** The players stay, to be shown until there are newer ones. */
  invalidate(): void;
  clear(): void;
}

/** The medal that the player's mouse wears. */
export interface RankingCursorController {
  update(): void;
  refresh(options?: { force?: boolean }): Promise<void>;
  setCampaignScores(scores: readonly ScoreRow[]): void;
  setModeScores(mode: string, scores: readonly ScoreRow[]): void;
  start(): void;
  release(): void;
}

/** A world or campaign of the community on whose board the player stands. */
export interface CommunityRankingWorld extends WorldArtRecord {
  isCommunityCampaign?: boolean;
  campaignId?: string;
  /** The path of its own picture. */
  coverKey?: string | null;
  /** The player's best place; absent for none. */
  rank?: number;
}

export interface RankingsRuntimeDomain {
  store: EloRankingsStore;
  cursor: RankingCursorController;
  renderer: {
    /** Fills the world scores' dialog; true when there were rows. */
    renderWorldScores(scores: readonly ScoreRow[]): boolean;
  };
  screen: RankingsScreen;
  refreshCursor: RankingCursorController['refresh'];
}
