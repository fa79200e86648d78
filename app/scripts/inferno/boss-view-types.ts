import type { LogicalViewport } from '../runtime/logical-viewport';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import type { AttackCardPresentation } from '../versus/attacks/attack-card-presentation';

export type BossAnimation = 'idle' | 'attack' | 'summon' | 'damage' | 'ko';

/** What announces an attack on the player. */
export interface BossAttackCard extends AttackCardPresentation {
  /** From whom it comes. */
  attribution: string;
}

export interface InfernoBossViewDeps {
  document: Document;
  window: RuntimeWindow;
  rectToBodyRect: LogicalViewport['rectToBodyRect'];
  /** 1 is the normal look of the grid behind the board. */
  setBoardGridOpacity(factor: number): void;
}

/** The boss behind the board, its gem, its health bar and the cards of its attacks. */
export interface InfernoBossView {
  mount(): void;
  /** From its first frame. */
  play(animation: BossAnimation): void;
  tick(seconds: number): void;
  /** Shows one frame and stays on it. */
  holdFrame(animation: BossAnimation, index: number): void;
  /** From 0, far and blurred, to 1, close and sharp. */
  setFocus(progress: number): void;
  setFloating(enabled: boolean): void;
  /** Changes of focus ease instead of jumping. */
  setCinematic(enabled: boolean): void;
  /** No blur, whatever the focus. */
  setSharp(): void;
  update(state: { health: number; maxHealth: number }): void;
  /** Lets a piece behind the name and the health bar be seen. */
  setHealthClear(enabled: boolean): void;
  fadeHealth(): void;
  showAttackCard(card: BossAttackCard | null): void;
  clearAttackCard(): void;
  release(): void;
  image(): HTMLElement | null;
  gemCore(): HTMLElement | null;
  /** In seconds; 0 for an animation that it doesn't know. */
  animationDuration(animation: BossAnimation): number;
}

/** The board as it was when the portal tore it apart. */
export interface BoardBurst {
  rows: number;
  cols: number;
  /** `asset` is the picture of the block, empty when it has none. */
  cells: { row: number; col: number; asset: string }[];
}

export interface InfernoPortalFinaleViewDeps extends Omit<InfernoBossViewDeps, 'setBoardGridOpacity'> {
  bossImage: InfernoBossView['image'];
}

/** The portal that ends the encounter. */
export interface InfernoPortalFinaleView {
  /** A short flash, larger for three portals than for two. */
  tease(linkSize: number): void;
  prepareFinale(): void;
  open(): void;
  explodeBoard(burst: BoardBurst): void;
  /** Swallows the boss and closes. */
  engulf(complete: () => void): void;
  release(): void;
}
