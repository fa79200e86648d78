import type { InventoryCalls } from '../../../inventory/gameplay-composition-types';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { PlayerSessionAssemblyPorts } from '../../ports/player-session';

export type SessionStatePorts = PlayerSessionAssemblyPorts & InventoryCalls;

export type ScoreMode = 'campaign' | 'survival';

export interface GameplayLeaderboard {
  /** False, and nothing happens, for another board than the one held. */
  applyScores(values: readonly unknown[], mode?: ScoreMode): boolean;
  markFresh(mode: ScoreMode): void;
  reset(nextMode?: ScoreMode): void;
  load(options?: { mode?: ScoreMode; force?: boolean; preferCache?: boolean }): Promise<unknown>;
  computeRank(score: number, options?: { durationSeconds?: number }): number | null;
}

export interface RankedRun {
  playerId: string | undefined;
  versusMode: boolean;
  practiceMode: boolean;
  survivalMode: boolean;
  editorPlayMode: boolean;
  deathmatchMode: boolean;
  level: number;
  score: number;
  health: number;
}

export interface GameplayRankDeps extends Pick<RuntimeEnvironment, 'document'> {
  translate: PlayerSessionAssemblyPorts['t'];
  localeForLang: PlayerSessionAssemblyPorts['localeForLang'];
  readCache(mode: ScoreMode): unknown;
  fetchTop(mode: ScoreMode, count: number): Promise<unknown>;
  state(): RankedRun;
  durationSeconds(): number;
  /** The online match being played; absent outside one. */
  challenge(): unknown;
  liveRanks(): PlayerSessionAssemblyPorts['_versusLiveRankByPlayer'];
  syncOpponentBadges(): void;
}

/** Where the running game would stand on the board of records. */
export interface GameplayRankSession {
  leaderboard: GameplayLeaderboard;
  /** Absent outside versus. */
  livePlacement(playerId?: string): { place: number; count: number } | null;
  updateDisplay(): void;
  /** Never fails. */
  refresh(): Promise<void>;
}

/** What the session's state takes from other subsystems. */
export interface SessionStateParts {
  createGameplayRankSession(deps: GameplayRankDeps): GameplayRankSession;
}
