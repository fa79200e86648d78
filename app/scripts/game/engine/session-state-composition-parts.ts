import type { PlayerSessionAssembly, PlayerSessionAssemblyPorts } from '../../app/ports/player-session';
import type { RuntimeEnvironment } from '../../app/runtime-environment-types';
import type { InventoryCalls } from '../../inventory/gameplay-composition-types';
import type { BombDroughtSession } from '../blocks/bomb-drought';
import type { BlockType } from '../board/types';
import type { CardDefinition } from '../cards/types';
import type { SurvivalEffects } from '../survival/survival-effects';
import type { GameplayTiming, RunMode, RunProgress } from './types';

export type SessionStatePorts = PlayerSessionAssemblyPorts & InventoryCalls;

export interface SurvivalRuntimeDeps {
  runMode: RunMode;
  runProgress: RunProgress;
  timing: GameplayTiming;
  boardDimensions: { readonly cols: number };
  attackState: PlayerSessionAssemblyPorts['_versusAttackState'];
  attackSession: PlayerSessionAssemblyPorts['_versusAttackSession'];
  effects: SurvivalEffects;
  specialConfiguration: PlayerSessionAssemblyPorts['_survivalSpecialConfiguration'];
  fallMs: PlayerSessionAssemblyPorts['_survivalFallMs'];
  updateUI(options?: { preserveScore?: boolean }): void;
  refreshNext(): void;
  playLevelSound(): void;
  showNotice: PlayerSessionAssemblyPorts['showFloatingText'];
  translate: PlayerSessionAssemblyPorts['t'];
  cardDefinitions(): readonly CardDefinition[];
  /** Empty for a card without a name. */
  cardLabel(card: CardDefinition | undefined): string;
  steamAchievement(id: string): void;
  /** After every new level, once it is in force. */
  onLevelAdvanced(level: number): void;

  /** Whether no other owner of the board is busy. */
  canStartBoardHazard(): boolean;
  /** Spends a Magic Mirror; false when the player holds none. */
  consumeMirror(): boolean;
  playMirrorSound(): void;
  showMirrorReflection(): void;
  newId(): string;
  /** What a Rising Wall card would raise now. */
  wallRows(): readonly (readonly string[])[];
  startWall(): boolean;
  startShrinkZone(): boolean;
  startMess(): boolean;
  applyParasiteSwarm(id: string, source: string): void;
  playHideNextSound(): void;
}

/** A survival run: its levels, its hazards, and how long it has been without a bomb. */
export interface SurvivalRuntime {
  run: PlayerSessionAssembly['_survivalRun'];
  progress: PlayerSessionAssembly['_survivalProgress'];
  hazards: PlayerSessionAssembly['_survivalHazards'];
  bombDrought: BombDroughtSession;
}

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

/** What the session's state is built from and can't import yet. */
export interface SessionStateParts {
  createSurvivalRuntime(deps: SurvivalRuntimeDeps): SurvivalRuntime;
  createGameplayRankSession(deps: GameplayRankDeps): GameplayRankSession;
}
