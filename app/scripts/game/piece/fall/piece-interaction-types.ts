import type { GamePorts } from '../../../app/ports/game-ports';
import type { JokerTargeting } from '../../blocks/joker/targeting';
import type { JokerTransformSession } from '../../blocks/joker/transform';
import type { MysteryRevealSession } from '../../blocks/mystery/reveal';
import type { PortalCloseView } from '../../blocks/portal/close-view';
import type { PortalTravelerSession } from '../../blocks/portal/traveler';
import type { FallingIceContactSession } from '../../board/contacts/ice';
import type { LandingResolver } from '../../board/landing-resolver';
import type { LandingServices } from '../../board/landing-services';
import type { BoardMatchRules } from '../../board/matching/match-rules';
import type { TransformResolutionSession } from '../../board/transform-resolution';
import type { BlockType, BoardCell, Grid, GridSlot, SceneObject, ScenePoint } from '../../board/types';
import type { MaterialConversionFx } from '../../effects/specials/sand-metal-view';
import type { PieceMovementComposition } from '../steering/piece-movement-types';
import type { FallingPiece } from '../types';
import type { FallingPieceServices } from './falling-piece-services';
import type { FallingPieceUpdater } from './falling-piece-updater';

/** The steps of a hook's theft, as its views are told of them. */
export type HookStealStage = 'begin' | 'light' | 'unlight' | 'drain' | 'finish' | 'cancel';

/** One step of every hook on the board. `delta` in seconds. */
export interface HookStealStep {
  grid: Grid;
  rows: number;
  cols: number;
  delta: number;
  /** False stops all hook time. */
  active: boolean;
  hookType: BlockType;
  chargeMs: number;
  drainMs: number;
  cooldownMs: number;
  protectedFromHooks: boolean;
  /** What no other theft has taken yet. */
  availableScore(): number;
  pointsForCell(cell: BoardCell): number;
  cellPos(row: number, col: number): ScenePoint;
  pulseShield(hook: SceneObject): void;
  stage(kind: HookStealStage, hook: SceneObject, target: SceneObject | undefined, points: number): void;
  /** Flies the loss to the score; empty when there was nothing to take. */
  steal(points: number, x: number, y: number, hook: SceneObject, done: () => void): unknown;
}

/** The ring over a braked piece that shows what is left of its brake. */
export interface CoopBrakeView {
  update(piece: FallingPiece, enabled: boolean, delta: number): void;
  clear(): void;
}

/** The brake that a co-op player can put on the falling piece. */
export interface PieceInteractionParts {
  createCoopBrakeView(page: Pick<GamePorts, 'document'>): CoopBrakeView;
  /** Pays for the braked way since the height `fromY`; answers what that cost, in cells. */
  spendCoopBrake(piece: FallingPiece, fromY: number): number;
  /** Cells of normal fall that the brake can still slow. */
  coopBrakeRemaining(piece: FallingPiece): number;
}

/** What the fall asks for and what this composition answers itself. */
export type OwnFallServices =
  | 'isResolvingCombo'
  | 'current'
  | 'ghostObj'
  | 'grid'
  | 'cols'
  | 'earthquakeActive'
  | 'invasionPiece'
  | 'wallRising'
  | 'tryStartIceSlide'
  | '_startPortalApproach'
  | '_updatePortalAnim'
  | 'hasSlot';

export type OwnLandingServices =
  | 'readState'
  | 'clearFallingPiece'
  | 'setLastPlacedCol'
  | 'triggerGameOver'
  | 'isSkullShieldRetained'
  | 'advanceSteampunkGearsOnLanding'
  | 'mysteryReveals'
  | 'revealMysteriesNearCurrent'
  | 'pendingMysteryRevealMatch'
  | 'setPendingMysteryRevealMatch'
  | 'chooseJokerTargetType'
  | 'startJokerTransform'
  | 'nextPortalSeq'
  | 'resolveSandMetalLandingEffect'
  | '_landingMatchCellsBeforeGearTurn'
  | 'setLandingMatchBypassCell'
  | 'setResolvingCombo';

/** What the interaction takes from the rest of the game; the names that fall and landing use are their own. */
export type PieceInteractionPorts = Omit<FallingPieceServices, OwnFallServices> &
  Omit<LandingServices, OwnLandingServices> &
  Pick<
    PieceMovementComposition,
    | '_currentGravityBlockers'
    | '_horizontalMotionState'
    | '_pushedBoardState'
    | 'blockRowsAtY'
    | 'boardGravityCellsPerSecond'
    | 'currentFallCellsPerSecond'
    | 'currentTouchedCols'
    | 'currentTouchedRows'
    | 'spawnBlock'
  > &
  Pick<
    GamePorts,
    | 'document'
    | '_boardDimensions'
    | '_boardLevelState'
    | '_bombEarthquakeQueue'
    | '_cardState'
    | '_clearLavaHeatBeforeCellRemoval'
    | '_coopMissionProgressSnapshot'
    | '_coopSessionState'
    | '_earthquakeSession'
    | '_gameBoard'
    | '_gamepadGameplay'
    | '_gearIndicatorFrontMesh'
    | '_hudAwards'
    | '_latestPhysicalKeyboardGameplayHold'
    | '_levelCompletionState'
    | '_runMode'
    | '_runProgress'
    | '_secretGogglesAvailableForActiveLevel'
    | '_setBlockVisualRotation'
    | '_skullShieldRetention'
    | '_versusAttackState'
    | '_versusInvasionState'
    | 'activeTypeCount'
    | 'applyGravity'
    | 'boardGravitySettledReady'
    | 'createBlockGroup'
    | 'createBrickCell'
    | 'createFixedBrickDamagedGroup'
    | 'createFixedBrickGroup'
    | 'createFixedSteelGroup'
    | 'crypto'
    | 'playCoopBrakeSound'
    | 'playJokerSuctionSound'
    | 'playJokerTransformSound'
    | 'playMetalPourConvertSound'
    | 'playPortalEntrySound'
    | 'playPortalExitSound'
    | 'playSandConvertSound'
    | 'randomConfiguredStandardType'
    | 'randomMysteryRevealType'
    | 'revealBrickHiddenReward'
    | 'scene'
    | 'setObjOpacity'
    | 'triggerGameOver'
  > & {
    _boardMatchRules: BoardMatchRules;
    _fallingIceContact: FallingIceContactSession;
    _pulseHookShield(hook: SceneObject): void;
    _stageHookSteal: HookStealStep['stage'];
  };

/** Everything that happens between the falling piece and the board. */
export interface PieceInteractionComposition {
  /** One frame of the falling piece; `delta` in seconds. */
  updateFall: FallingPieceUpdater['updateFall'];
  /** One step of every hook; true when one handed its loss to the score. */
  _updateHookStealTimers(delta?: number): boolean;
  /** Opens the mystery blocks around the falling piece. True when there was one. */
  revealMysteriesNearCurrent(): boolean;
  /** The mystery step of a board that has come to rest. */
  resolveMysteryRevealsIfSettled(): boolean;
  updateMysteryReveals: MysteryRevealSession['update'];
  updateJokerTransforms: JokerTransformSession['update'];
  updateClosingPortals: PortalCloseView['update'];
  updateMaterialConversionFx: MaterialConversionFx['update'];
  _clearMaterialConversionFx: MaterialConversionFx['clear'];
  _animatePortalClose: PortalCloseView['start'];
  _setPortalTravelerForeground: PortalTravelerSession['setForeground'];
  /** Counts the held loss numbers on; the clock's time in ms. */
  _tickHookScoreAnim(now: number): void;
  chooseJokerTargetType: JokerTargeting['chooseTargetType'];
  isJokerCopiableCell: JokerTargeting['isCopiableCell'];
  isMysteryCell(cell: GridSlot | undefined): boolean;

  _jokerTransformSession: JokerTransformSession;
  _mysteryRevealSession: MysteryRevealSession;
  _portalTravelerSession: PortalTravelerSession;
  _portalCloseView: PortalCloseView;
  _transformResolution: TransformResolutionSession;
  _landingResolver: LandingResolver;
  _materialConversionView: MaterialConversionFx;
}
