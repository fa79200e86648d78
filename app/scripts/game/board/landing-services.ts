/*
 * Declares, as types only, what a landing reads and calls while it turns the falling piece into a
 * board cell. One LandingState serves the whole landing, which writes cells straight into its grid
 * and asks LandingServices for most other effects. The order of calls matters: slot, placing,
 * gears, mystery reveals, removal of the piece, skull contact, then matches. GearTurnOptions
 * carries two lists out of the gear step into the matching that follows.
 */
import type { FallingPiece } from '../piece/types';
import type { SkullContactDeps } from './contacts/skull';
import type { MatchWaveOptions } from './matching/match-wave';
import type {
  BlockType,
  BoardCell,
  CascadeState,
  GravityBlocker,
  Grid,
  GridPosition,
  SceneObject,
  ScenePoint,
  SecretMatch,
} from './types';

/** The state of the game as a piece lands. */
export interface LandingState {
  current: FallingPiece | null;
  ghostObj: SceneObject | null;
  grid: Grid;
  cols: number;
  coopMode: boolean;
  coopLocalPieceId: string;
  /** 0 host, 1 guest. */
  coopPlayerIndex: number;
  cursedStatueShield: number;
  /**
   * Above 0, gears get rotationBlocked for this landing; at 0 they may turn.
   */
  steampunkGearBlock: number;
  skullShieldCount: number;
  iceAsyncResolution: boolean;
  /**
   * While this is set, a block dropped through a portal ends no turn when it lands, because the
   * running cascade will end it.
   */
  resolvingCombo: CascadeState | null;
}

export interface GearTurnOptions {
  grid: Grid;
  rows: number;
  cols: number;
  turnsPerRotation: number;
  portalType: BlockType;
  /**
   * Gathered before any gear turns, from the landing's own match and its secret matches, so that a
   * turn can't break a match already found.
   */
  protectedMatchCells: ReadonlySet<BoardCell>;
  rotationBlocked: boolean;
  isRotationActive(gear: BoardCell, above: BoardCell): boolean;
  twitch(gear: BoardCell, above: BoardCell, count: number): void;
  /** Without a cell the gear turns alone. Answers the animation, if there is one. */
  rotate(
    row: number,
    col: number,
    cell: BoardCell | null,
    gear: BoardCell,
    finalRotation: number | null,
  ): unknown;
  /**
   * The landing passes in its own empty list and later runs a wave from these cells, so entries
   * must be added to this same array. If it stays empty, no gear wave runs.
   */
  rotatedAnchors: GridPosition[];
  rotationAnimations: unknown[];
}

/** A mystery reveal under way; the landing changes what follows it. */
export interface RunningReveal {
  /**
   * Replaced by a copy that keeps the earlier fields and adds the gravity blockers and the order
   * to defer matches until the piece has landed.
   */
  context?: object;
}

export interface LandingServices {
  /**
   * Read once per landing, yet resolvingCombo is looked at again right after setResolvingCombo.
   * The result has to show such changes, or a first cascade would still read as null there.
   */
  readState(): LandingState;

  // The piece and its turn.
  clearFallingPiece(): void;
  detachLuckyHalo(obj: SceneObject): void;
  _clearCurrentPushBlockedTilt(): void;
  cellPos(row: number, col: number): ScenePoint;
  applyPosTilt(obj: SceneObject): void;
  removeSceneObject(obj: SceneObject): void;
  setLastPlacedCol(col: number): void;
  finishTurnWithLavaHeatOrSpawn(): void;
  triggerGameOver(): void;
  _tickDeathmatchCardTurns(): void;
  _rollSurvivalHazardForTurn(): void;

  // The slot and what lies in it.
  _collectBoardItemAt(row: number, col: number): boolean;
  /**
   * On false the landing lifts the piece to the nearest free row above, or ends the game if there
   * is none.
   */
  _tryStartCurrentPortalApproach(): boolean;
  _markBoardGravityLanding(cell: BoardCell, row: number, col: number): void;
  _markBoardGravityMotion(): void;
  createFixedObstacleCell(type: BlockType, obj: SceneObject, details: Record<string, unknown>): BoardCell;
  syncBrickRewardOverlay(cell: BoardCell): void;
  _killBlockEffect(obj: SceneObject): void;
  isSupportedByLava(row: number, col: number): boolean;
  _isSkullLethalVictim: SkullContactDeps['isSkullLethalVictim'];
  _resolveSettledVersusInvaderSkullDeath: SkullContactDeps['resolveVersusInvaderSkullDeath'];
  isSkullShieldRetained: SkullContactDeps['isSkullShieldRetained'];
  triggerSkullGameOver: SkullContactDeps['triggerSkullGameOver'];
  _cursedStatueCanWake(row: number, col: number, above: BoardCell): boolean;
  _cursedStatueRefreshTexture(statue: BoardCell): void;

  // Co-op.
  _coopEnsureBoardCellIds(): void;
  _setCoopOwnershipHalo(obj: SceneObject, owner: number, options: { falling: boolean }): void;
  _coopSend(kind: string, payload: Record<string, unknown>): void;
  _tagCoopCascadeState(cascade: CascadeState, pieceId: string): CascadeState;

  // Gears.
  _normalizedBlockRotation(cell: Pick<BoardCell, '_rotation'>): number;
  _isGearOrientableCell(cell: BoardCell): boolean;
  advanceSteampunkGearsOnLanding(options: GearTurnOptions): unknown;
  _isGearRotationActiveFor: GearTurnOptions['isRotationActive'];
  _triggerGearTwitchAnim: GearTurnOptions['twitch'];
  _triggerGearRotationAnim: GearTurnOptions['rotate'];
  _updateGearIndicators(): void;
  /** True when animations still run: their matches follow once all have ended. */
  _deferMatchesUntilGearAnimationsFinish(options: {
    animations: readonly unknown[];
    cascadeState: CascadeState | null;
  }): boolean;

  // Blocks that take the turn over.
  mysteryReveals(): readonly RunningReveal[];
  /**
   * Needs the piece still in play, so it runs before clearFallingPiece.
   */
  revealMysteriesNearCurrent(): unknown;
  /**
   * Read and cleared together before the landing's wave; true makes that wave search the whole
   * board instead of starting at the landed cell.
   */
  pendingMysteryRevealMatch(): boolean;
  setPendingMysteryRevealMatch(value: boolean): void;
  /** The type that a joker there copies, negative when there is none. */
  chooseJokerTargetType(row: number, col: number): BlockType;
  startJokerTransform(row: number, col: number, target: BlockType, obj: SceneObject): void;
  nextPortalSeq(): number;
  resolveSandMetalLandingEffect(
    row: number,
    col: number,
    type: BlockType,
    obj: SceneObject,
    options: { pushedDuringFall: boolean; spawnOnDone: boolean },
  ): void;

  // Matches.
  _checkLevelSecretPattern(): void;
  _landingMatchCellsBeforeGearTurn(row: number, col: number): ReadonlySet<BoardCell>;
  findSecretMatchesForAnchors(anchors: readonly GridPosition[]): SecretMatch[];
  /**
   * Gives the points gained. Whether anything matched is asked separately through
   * _cascadeWaveHadMatches.
   */
  processMatchWave(options: MatchWaveOptions): number;
  /** Lets this cell link although a gear turn of it is pending. */
  setLandingMatchBypassCell(cell: BoardCell | null): void;
  _pushedGravityHoldBlockers(): readonly GravityBlocker[];
  _newCascadeState(gained?: number): CascadeState;
  _cascadeWaveHadMatches(cascade: CascadeState, gained: number): boolean;
  _addCascadeWaveScore(cascade: CascadeState, gained: number): void;
  setResolvingCombo(cascade: CascadeState): void;
  triggerOrientationMismatchFeedback(row: number, col: number): unknown;

  playMatchSound(): void;
  playLandSound(): void;
  playPortalLandSound(): void;
  playHookLandSound(): void;
}
