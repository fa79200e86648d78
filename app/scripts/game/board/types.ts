import type { Object3D } from 'three';

/** A block type: an index into `BLOCK_DEFS`, or a negative id of a fixed obstacle. */
export type BlockType = number;

export type SceneObject = Object3D;

export interface GridPosition {
  row: number;
  col: number;
}

export interface ScenePoint {
  x: number;
  y: number;
  z?: number;
}

export type ObstacleKind =
  'brick' | 'steel' | 'lava' | 'woodencrate' | 'cursed_statue' | 'steampunk_gear' | 'black_hole';

export type CellKind = 'block' | 'anvil' | ObstacleKind;

/**
 * What lies in one slot of the board. A cell keeps its identity while it moves from slot to slot.
 * Fields that begin with an underscore are working state of the rule that sets them.
 */
export interface BoardCell {
  /** Absent on fixed obstacles: their type follows from `kind` and `resistance`. */
  type?: BlockType;
  kind?: CellKind;
  obj: SceneObject;
  /** Holds its place: gravity never moves it and it never links. */
  fixed?: boolean;
  /** Absent counts as true. */
  gravity?: boolean;
  /** Bricks: hits left, 2 whole, 1 damaged. */
  resistance?: number;
  brickColor?: string;
  /** Containers: what is hidden inside, null for nothing. Final once set. */
  hiddenRewardType?: BlockType | null;
  suppressAutomaticHiddenReward?: boolean;
  mysteryTargetType?: BlockType;
  anvilStrength?: number;
  portalSeq?: number;
  portalClosing?: boolean;
  revealing?: boolean;
  /** Degrees, a multiple of 90. Only equally turned cells link. */
  _rotation?: number;

  _authoredLevelCell?: boolean;
  _editorStructuralObstacle?: boolean;
  _blackHoleInitialSize?: number;
  _dropped?: boolean;

  _coopCellId?: string;
  _coopOwnerIndex?: number;

  _gearOrientationMarked?: boolean;
  _gearRotationPending?: boolean;
  _gearTurnCount?: number;
  _gearLoadedObj?: SceneObject | null;
  _gearActive?: boolean;

  _curseActive?: boolean;
  _curseElapsedMs?: number;
  _cursePending?: boolean;
  _curseCasting?: boolean;

  _lavaHeat?: number;
  _lavaHeatVisual?: number;
  _lavaHeatRow?: number;
  _lavaHeatCol?: number;
  _lavaHeatPulseOffset?: number;

  /** Null once the hook is ready. */
  _hookStealCooldownMs?: number | null;
  _hookStealWaiting?: boolean;
  _hookStealCycle?: import('../blocks/hook-steal').HookStealCycle;
  _hookStealEpoch?: number;
  _hookShieldElapsedMs?: number;

  _anvilSettledOn?: BoardCell | SceneObject | string | null;
  _anvilVisualFallCellsPerSecond?: number;
  _anvilImpactFxActive?: boolean;
  _anvilActivateBelowRow?: number | null;

  _blackHoleSegment?: boolean;
  _blackHoleOwner?: BoardCell | null;

  _landedByBoardGravity?: boolean;
  _landedOnSkullByGravity?: boolean;
  _boardGravityLandingChecked?: boolean;
  _boardIceDir?: number;
  _boardIceFrostActive?: boolean;
  _watchPushedLanding?: boolean;
  _pushedLandSoundPending?: boolean;
  _pushedFastFall?: boolean;
  _pushDir?: number;
  _pushFromX?: number;
  _pushHadBlockSupport?: boolean;
  _pushReleaseDistance?: number;
  _pickupSupportLost?: boolean;
  _boardFlipFall?: unknown;

  _secretRewardFallCellsPerSecond?: number;
  _secretRewardPlayerSample?: unknown;
  _deathmatchTripleReward?: boolean;
  _infernoCardId?: string;

  _freshHiddenReward?: boolean;
  _survivalNoSkillReward?: boolean;
  _survivalTimeClaimed?: boolean;
  _mysteryRevealInteractionType?: BlockType;
  _versusInvasionOwnerId?: string;
  _versusInvasionPortalId?: string;
  _versusInvasionPieceId?: string;
  _versusInvasionSkullResolved?: boolean;

  _brickTexture?: unknown;
  _brickTextureMesh?: unknown;
  _skullAwakenedOpacity?: number;
  _curseAwakenedOpacity?: number;
}

export type GridSlot = BoardCell | null;
export type Grid = GridSlot[][];

/** The board record. `grid` is replaced whole, so read it afresh at the moment of use. */
export interface GameBoard {
  grid: Grid;
  current: import('../piece/types').FallingPiece | null;
  ghostObj: SceneObject | null;
}

export interface BoardDimensions {
  cols: number;
  /** Always `cols` / 2. */
  readonly halfWidth: number;
}

/** A slot that gravity treats as solid ground. */
export interface GravityBlocker {
  row: number;
  col: number;
}

/** One link: the cross's centre first, then its straight runs up, down, left and right. */
export type MatchGroup = GridPosition[];

/** A diamond of four like blocks around a block of another type. */
export interface SecretMatch {
  center: GridPosition;
  /** Above, to the right of, below and to the left of the centre. */
  ring: GridPosition[];
  /** The centre, then the ring. */
  cells: GridPosition[];
  centerType: BlockType;
  ringType: BlockType;
  /** The centre block's points, many times over. */
  points: number;
}

export interface SecretReward {
  col: number;
  type: BlockType;
  value?: unknown;
  [detail: string]: unknown;
}

export interface LevelSecretState {
  unlocked: boolean;
  pendingRewards: SecretReward[];
}

export interface JackpotTarget {
  targetType: BlockType;
  heldLinkScore: number;
}

/** One player's chain of links, from a landing until its points are credited. */
export interface CascadeState {
  /** All the chains that resolve together, this one among them. Absent while it is alone. */
  chains?: CascadeState[];
  /** The cells that its links have let fall: what these link goes on with the chain. */
  movedCells?: Set<BoardCell>;
  comboCount: number;
  comboMissionRegistered: boolean;
  score: number;
  /** What its end has brought. A partner's chain may go on after that: his messages come late. */
  credited?: { comboPoints: number; earned: number };
  jackpotTargets: (JackpotTarget | BlockType)[];
  jackpotBonus: number;
  secretMatchBonus: number;
  infernoSkullPenalty: number;
  infernoSecretSkullPenalty: number;
  scoreFlightPoints: number;
  xpFlightOrigin: ScenePoint | null;
  lastWaveHadMatches: boolean;
  coopOwnerIndexes: Set<number>;
  infernoMissionComboCount?: number;
  infernoSkullOrigin?: ScenePoint | null;
  infernoMissionBasePoints?: Map<number, number>;
  infernoComboMissionUid?: number;
  endgameComboRecorded?: boolean;
  versusInvasionPieceId?: string;
  versusInvasionPortalId?: string;
  suppressJackpot?: boolean;
  versusInvasionAwards?: Map<string, { ownerId: string; portalId: string; points: number }>;
  _coopResolutionId?: string;
  _coopWaveIndex?: number;
  _coopTriggerOwnerIndex?: number;
  _coopRemoteOrigin?: boolean;
  /** What the partner's game has counted in his chain. This board may have seen less of it, or more. */
  _coopTold?: Pick<CascadeState, 'comboCount' | 'score' | 'secretMatchBonus'>;
}

/** Per-level counters and pending work of the board. */
export interface BoardLevelState {
  portalSeq: number;
  /** The cell that has just landed: it may link although a gear turn of it is pending. */
  gearLandingMatchBypassCell: BoardCell | null;
  /** 0 to 4999 ms: kept modulo the lava heat interval. */
  lavaHeatElapsedMs: number;
  secretState: LevelSecretState;
  readonly pendingDeathmatchTripleRewards: SecretReward[];
  iceAsyncResolution: boolean;
  iceBootActive: boolean;
  hookShieldActive: boolean;
  /** −1 before the first placement of the level. */
  lastPlacedCol: number;
  resolvingCombo: CascadeState | null;
  readonly pendingGearMatchResolutions: Set<unknown>;
  nextPortalSeq(): number;
  reset(): void;
}
