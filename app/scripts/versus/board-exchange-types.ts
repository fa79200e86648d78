import type { GamePorts } from '../app/ports/game-ports';

/** A whole board as it travels to the rival. */
export type BoardExchangeSnapshot = object;

export interface VersusBoardExchangeBoard {
  /** Null while the board can't be sent. */
  capture(): BoardExchangeSnapshot | null;
  /** The snapshot that came from outside, null when it isn't valid. */
  normalize(raw: unknown): BoardExchangeSnapshot | null;
}

export interface VersusBoardExchangeSession {
  /** The exchange under way, or null. */
  state(): object | null;
  /** Freezes play and answers the player's own board; null when no exchange can start. */
  startSender(attackId: string): BoardExchangeSnapshot | null;
  /** Hands over the rival's board. False when nobody waits for it. */
  completeSender(attackId: string, board: unknown): boolean;
  cancelSender(attackId: string): boolean;
  /** Once per frame. True while the boards fly. */
  update(deltaSeconds: number): boolean;
}

/** Two players swap their boards. */
export interface VersusBoardExchangeRuntime {
  readonly board: VersusBoardExchangeBoard;
  readonly session: VersusBoardExchangeSession;
  /** The rival's attack: answers the player's own board when the swap begins. */
  applyAttack(attackId: string, board: unknown): { board: BoardExchangeSnapshot } | { busy: true };
  /** Takes back an exchange that the rival didn't answer. False when there is none. */
  restoreFailed(pending: { attackId: string }): boolean;
  /** Ends everything without resuming play. */
  clearState(): void;
}

/** What a swap freezes, takes apart and builds anew; read live. */
export type VersusBoardExchangePorts = Pick<
  GamePorts,
  | '_blackHoleField'
  | '_blackHoleVisuals'
  | '_boardDimensions'
  | '_boardGravitySession'
  | '_boardGravityView'
  | '_boardLevelState'
  | '_clearAllLavaHeatVisuals'
  | '_clearVersusParasiteState'
  | '_cursedStatueRefreshTexture'
  | '_gameBoard'
  | '_gearAnimations'
  | '_invalidateAdminBotPlanAfterBoardChange'
  | '_markBoardGravityMotion'
  | '_mysteryRevealSession'
  | '_resetGameplayInputState'
  | '_returnUnusedVersusAttackCard'
  | '_runMode'
  | '_startNextVersusMessAttack'
  | '_startNextVersusShrinkZoneAttack'
  | '_startNextVersusWallAttack'
  | '_updateGearIndicators'
  | '_versusPendingAttacks'
  | '_versusPieceRain'
  | '_versusWallAttackCanStart'
  | 'applyPosTilt'
  | 'buildGridVisuals'
  | 'cellPos'
  | 'clearCurrent'
  | 'createBlockGroup'
  | 'createFixedObstacleGroup'
  | 'createGhostGroup'
  | 'document'
  | 'gridVisuals'
  | 'isHiddenRewardContainerCell'
  | 'isMysteryCell'
  | 'onResize'
  | 'removeSceneObject'
  | 'scene'
  | 'syncBrickRewardOverlay'
  | 'window'
>;
