/*
 * Decides when contacts between resting cells may take effect, and lists what the board must
 * supply for them. The ice and landing sessions share these dependencies and ask the same gate
 * before they act on a settled board.
 */
import type { GravityOptions } from '../gravity/runtime';
import type {
  BoardCell,
  BoardDimensions,
  BoardLevelState,
  CascadeState,
  GameBoard,
  GravityBlocker,
  SceneObject,
  ScenePoint,
} from '../types';

export interface BoardContactDeps {
  gameBoard: GameBoard;
  runMode: { readonly running: boolean };
  boardDimensions: BoardDimensions;
  boardLevelState: BoardLevelState;
  cardState: { readonly skullShieldCount: number; readonly cursedStatueShield: number };
  earthquakeActive(): boolean;
  mysteryRevealCount(): number;
  jokerTransformCount(): number;
  gravitySettledReady(): boolean;
  /**
   * Asked both when a landing is marked and when its contact is resolved, so the answer may differ
   * between the two.
   */
  isSkullLethalVictim(cell: BoardCell, skull: BoardCell): boolean;
  isSkullShieldRetained(skull: BoardCell): boolean;
  resolveVersusInvaderSkullDeath(cell: BoardCell, skull: BoardCell): boolean;
  triggerSkullGameOver(skull: SceneObject): void;
  cursedStatueCanWake(row: number, col: number, above: BoardCell): boolean;
  refreshCursedStatueTexture(statue: BoardCell): void;
  cellPos(row: number, col: number): ScenePoint;
  spawnIceFrostContact(x: number, y: number): void;
  beginIceFrostTrail(owner: BoardCell, obj: SceneObject): void;
  playIceSlideSound(seconds: number): void;
  /** The player's last sideways direction: -1, 0 or 1. */
  lastDirection(): number;
  random(): number;
  /** Slots that the falling piece covers. */
  gravityBlockers(): readonly GravityBlocker[];
  /**
   * Cells must not fall into the slots given as `blockers`.
   */
  applyGravity(options: GravityOptions): boolean;
  newCascadeState(gained?: number): CascadeState;
  spawnBlock(): void;
}

/** Whether the board rests and no effect is about to change it. */
export function contactsMayResolve(deps: BoardContactDeps): boolean {
  // One failing condition is enough to hold contacts back. Callers then return false without
  // touching the marks on the cells, so a later call can still resolve them.
  return (
    deps.runMode.running &&
    !deps.earthquakeActive() &&
    deps.mysteryRevealCount() === 0 &&
    deps.jokerTransformCount() === 0 &&
    deps.gravitySettledReady()
  );
}
