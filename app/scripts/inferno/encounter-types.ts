import type { BlockType } from '../game/board/types';
import type { Mission } from '../game/outcome/types';
import type {
  ObstacleRain,
  ObstacleRainSettings,
  ObstacleRainSnapshot,
} from '../game/piece/obstacle-rain-types';
import type { RandomSource } from '../rules/seeded-random';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { InfernoAttackPhase, InfernoAttackSnapshot } from './attack-session';
import type { InfernoAttackKind } from './attack-table';
import type { InfernoBossSnapshot } from './boss-session';
import type {
  BoardBurst,
  BossAnimation,
  BossAttackCard,
  InfernoBossView,
  InfernoPortalFinaleView,
} from './boss-view-types';
import type { InfernoVariety } from './variety';

/** `half` is the pause at half health, `ko_dialog` the moment before a knocked-out boss can be beaten. */
export type InfernoPhase = 'normal' | 'half' | 'enraged' | 'ko_dialog' | 'ko' | 'finale';

export type InfernoStoryName = 'half' | 'ko' | 'finale';

export interface InfernoEncounterSnapshot extends InfernoBossSnapshot {
  phase: InfernoPhase;
  halfShown: boolean;
  regenElapsed: number;
  /** The gem was already taken. */
  victoryBegun: boolean;
  /** The question for a record was already answered. */
  victoryRecorded: boolean;
  attacks: InfernoAttackSnapshot;
  rain: ObstacleRainSnapshot;
}

export interface InfernoEncounterDeps extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  bossView: InfernoBossView;
  finaleView: InfernoPortalFinaleView;
  random?: RandomSource;
  nextUid(): number;
  getEligibleBlockTypes(): readonly BlockType[];
  getMissions(): readonly Mission[];
  setMissions(missions: Mission[]): void;
  onMissionsChanged(): void;
  /** Milliseconds per cell. */
  setDropMs(fallMs: number): void;
  skullType: BlockType;
  portalType: BlockType;
  showSkullHeal?(amount: number): void;
  playSkullHealLaugh?(): void;
  playDamageSound?(): void;
  playFinaleNo?(): void;
  /** The board's side of the obstacle rain. */
  obstacleRain: ObstacleRainSettings;
  availableAttack(kind: InfernoAttackKind): boolean;
  applyAttack(kind: InfernoAttackKind): unknown;
  clearAttackEffects(): void;
  attackPresentation(kind: InfernoAttackKind): BossAttackCard | null;
  /** True when the player has turned the attack against the boss. */
  interceptAttack?(kind: InfernoAttackKind): boolean;
  applyVariety(variety: InfernoVariety): void;
  isPieceBehindHealth(): boolean;
  /** Halts play, and lets it go on after every scene but the last. */
  showStory(scene: InfernoStoryName, complete: () => void): void;
  cancelStory?(): void;
  freezeGameplay(): void;
  /** Empties the board and answers what was on it. */
  clearBoard(): BoardBurst;
  /** Another game starts: nothing is left of an earlier victory. */
  resetVictory(): void;
  onVictory(gem: HTMLElement | null, progress: InfernoVictoryProgress): void;
}

/** How far the victory had come when an online match interrupted it. */
export interface InfernoVictoryProgress {
  /** The player already has the reward. */
  resumed: boolean;
  /** The question for a record was already answered. */
  recorded: boolean;
  /** To be told once it is. */
  onRecorded(): void;
}

/** The boss encounter. */
export interface InfernoEncounter {
  start(): void;
  /** Phase and health stay readable. */
  stop(): void;
  /** Once per frame while the game runs. */
  tick(deltaSeconds: number): void;
  /** Keeps what it rains over its columns. */
  shiftRain: ObstacleRain['shiftColumns'];
  /** An ordinary link of a wave. */
  onMatch(size: number, blockType: BlockType, airborne: boolean): void;
  /** What the cascade's skulls have cost the player heals the boss. */
  applyLinkScore(amounts: { skullHeal: number }): void;
  creditMissionDamage(uid: number, points: number): void;
  /** Lets finished and expired missions strike, and replaces them. */
  syncMissions(): void;
  makeMissions(): Mission[];
  capture(): InfernoEncounterSnapshot;
  restore(saved: Partial<InfernoEncounterSnapshot> | null | undefined): void;
  /** Answers the health afterwards. */
  damage(amount: number): number;
  play(animation: BossAnimation): void;
  readonly active: boolean;
  readonly health: number;
  readonly phase: InfernoPhase;
  readonly attackPhase: InfernoAttackPhase;
  /** Seconds until the next attack. */
  readonly attackRemaining: number;
  readonly attackKind: InfernoAttackKind | null;
}
