/*
 * Tells whether a solo game is at a moment that can be recorded and played on from later. The
 * factory keeps references to the live game records and returns one predicate that reads them
 * afresh at each call and writes to none of them itself. A free falling piece is needed first,
 * then quiet in level end, board work, rewards, hazards and intro overlays, and last a grid whose
 * blocks stand at their slots. One busy answer makes the whole false, so the caller has to ask
 * again later.
 */
import { BOARD_ROWS } from '../../../rules/board-tuning';
import type { AnvilChainSession } from '../../blocks/anvil/chains';
import type { EarthquakeSession } from '../../blocks/earthquake/session';
import type { GearAnimationController } from '../../blocks/gear/animation-controller';
import type { JokerTransformSession } from '../../blocks/joker/transform';
import type { MysteryRevealSession } from '../../blocks/mystery/reveal';
import type { PortalCloseView } from '../../blocks/portal/close-view';
import type { PotionLevelCompletion } from '../../blocks/potion-level-completion';
import type { BoardClearSession } from '../../board/board-clear';
import type { BoardGravitySession } from '../../board/gravity/session';
import type { PushedBoardState } from '../../board/pushed-board';
import type { BoardCell, BoardDimensions, BoardLevelState, GameBoard, ScenePoint } from '../../board/types';
import type { MaterialConversionFx } from '../../effects/specials/sand-metal-view';
import type { RunMode } from '../../engine/types';
import type { LevelIntroTimeBonus } from '../../launch/intros/level-intro-time-bonus';
import type { HudAwardsSession } from '../../rewards/hud/hud-awards';
import type { JackpotRuntimeState } from '../../rewards/jackpot-runtime-state';
import type { XpStateFields } from '../../rewards/types';
import type { LevelCompletionState } from '../types';
import type { ParasiteEntry } from './effects';
import { boardFlipCheckpointReady } from './validation';

/** What can be under way on a board. */
export interface SoloResumeGateDeps {
  document: Pick<Document, 'getElementById'>;
  runMode: Pick<RunMode, 'running' | 'paused'>;
  board: GameBoard;
  dimensions: Pick<BoardDimensions, 'cols'>;
  boardFlipActive(): boolean;
  /**
   * The place in the scene where a block of this cell rests, which cellRests compares with the
   * block's drawn position.
   */
  cellPos(row: number, col: number): ScenePoint;

  boardLevel: BoardLevelState;
  completion: LevelCompletionState;
  xp: Pick<XpStateFields, 'dialogOpen' | 'rewardQueued' | 'rewardDeferred' | 'pendingValue'>;
  jackpot: JackpotRuntimeState;
  potion: Pick<PotionLevelCompletion<never>, 'usePending'>;
  earthquake: Pick<EarthquakeSession, 'state'>;
  dyingBlocks: readonly unknown[];
  boardClear: Pick<BoardClearSession, 'state'>;
  portalClose: Pick<PortalCloseView, 'hasDeferredRemoval'>;
  gravity: Pick<BoardGravitySession, 'remaining'>;
  joker: Pick<JokerTransformSession, 'transforms'>;
  mystery: Pick<MysteryRevealSession, 'reveals' | 'pendingForceGravity'>;
  anvils: Pick<AnvilChainSession, 'activeCount'>;
  gearAnimations: Pick<GearAnimationController, 'snapshot'>;
  pushed: PushedBoardState;
  conversion: Pick<MaterialConversionFx, 'hasPour'>;
  hudAwards: Pick<
    HudAwardsSession,
    'activeFlights' | 'pendingXPFlightAwards' | 'pendingHookStealPoints' | 'hookScoreAnim'
  >;
  introBonus: Pick<LevelIntroTimeBonus, 'active'>;
  /**
   * Typed as unknown because presence alone counts here: a value that is set blocks the record,
   * whatever it holds.
   */
  attacks: { readonly wallRise?: unknown; readonly shrinkZone?: unknown; readonly mess?: unknown };
  parasites: { readonly entries: readonly ParasiteEntry[] };
}

/**
 * An overlay of this list blocks while it carries the class 'active'. An id that isn't in the page
 * counts as not shown.
 */
const INTROS = [
  'level-intro-overlay',
  'controls-intro-overlay',
  'special-intro-overlay',
  'creator-level-hint-overlay',
] as const;

/** How far from its slot, in scene units, a resting block may be seen. */
const REST_TOLERANCE = 0.02;

/** Whether the game rests between two moves, so that a record of it can be played on. */
export function createSoloResumeGate(deps: SoloResumeGateDeps): () => boolean {
  // A paused run passes like a running one, so a game can be recorded during a pause. Without a
  // current piece the answer is false, and so it is while the piece carries one of the four marks
  // of a special movement or impact.
  function pieceFallsFreely(): boolean {
    const { running, paused } = deps.runMode;
    const piece = deps.board.current;
    if (!piece || !(running || paused)) return false;
    return !piece.portalAnim && !piece.iceSlide && !piece.portalSourceCell && !piece._anvilResistanceImpactFx;
  }

  // Lists and counters count as work while they aren't empty or zero, held objects while they are
  // set. One entry in dyingBlocks is enough for true, even with gravity.remaining() at 0.
  function boardWorks(): boolean {
    const { boardLevel, pushed, mystery } = deps;
    return (
      Boolean(boardLevel.resolvingCombo) ||
      boardLevel.iceAsyncResolution ||
      boardLevel.pendingGearMatchResolutions.size > 0 ||
      Boolean(boardLevel.gearLandingMatchBypassCell) ||
      Boolean(deps.earthquake.state) ||
      deps.dyingBlocks.length > 0 ||
      Boolean(deps.boardClear.state()) ||
      deps.portalClose.hasDeferredRemoval() ||
      deps.gravity.remaining() > 0 ||
      deps.joker.transforms.length > 0 ||
      mystery.reveals.length > 0 ||
      mystery.pendingForceGravity ||
      deps.anvils.activeCount > 0 ||
      deps.gearAnimations.snapshot().length > 0 ||
      pushed.pendingBoardMatch ||
      Boolean(pushed.cascade) ||
      pushed.pendingSkullCells.length > 0 ||
      pushed.gravityHoldCells.length > 0 ||
      deps.conversion.hasPour()
    );
  }

  // A reward blocks from its flight until nothing of it is queued, deferred or pending: a
  // pendingValue of 5 holds the record back even with no dialog open.
  function rewardsArrive(): boolean {
    const { hudAwards, xp, jackpot } = deps;
    return (
      hudAwards.activeFlights > 0 ||
      hudAwards.pendingXPFlightAwards > 0 ||
      hudAwards.pendingHookStealPoints > 0 ||
      Boolean(hudAwards.hookScoreAnim) ||
      deps.introBonus.active ||
      xp.dialogOpen ||
      xp.rewardQueued ||
      xp.rewardDeferred ||
      xp.pendingValue > 0 ||
      Boolean(jackpot.round || jackpot.sequence) ||
      deps.potion.usePending
    );
  }

  // Here pendingAdvance blocks by being set at all, whether or not it completes the game.
  function levelEnds(): boolean {
    const gates = deps.completion;
    return (
      Boolean(gates.pendingAdvance) ||
      gates.pendingCascade ||
      gates.waitingForSpace ||
      gates.waitingForXPReward ||
      gates.transitionStarted
    );
  }

  function hazardActs(): boolean {
    const { wallRise, shrinkZone, mess } = deps.attacks;
    if (wallRise || shrinkZone || mess) return true;
    // Parasites may stay on a recorded board while attached or draining. A single entry in another
    // phase blocks, and an empty list doesn't.
    return deps.parasites.entries.some(({ phase }) => phase !== 'attached' && phase !== 'draining');
  }

  const introShows = () =>
    INTROS.some((id) => deps.document.getElementById(id)?.classList.contains('active') === true);

  // A cell without a scene object has no position to compare, so it isn't at rest.
  function cellRests(cell: BoardCell, row: number, col: number): boolean {
    const { portalAnim, iceSlide } = cell as BoardCell & { portalAnim?: unknown; iceSlide?: unknown };
    if (!cell.obj || cell._curseCasting || cell._cursePending || cell._gearRotationPending) return false;
    if (portalAnim || iceSlide) return false;
    const { x, y } = deps.cellPos(row, col);
    const { position } = cell.obj;
    // Each axis is measured by itself: with a slot at x 3, a block at 3.01 rests and one at 3.05
    // is still moving.
    return Math.abs(position.x - x) <= REST_TOLERANCE && Math.abs(position.y - y) <= REST_TOLERANCE;
  }

  // The size is checked along with the cells: with cols at 10, a row of 9 fails. Empty cells count
  // as resting.
  function gridRests(): boolean {
    const { grid } = deps.board;
    if (grid.length !== BOARD_ROWS) return false;
    return grid.every(
      (cells, row) =>
        cells.length === deps.dimensions.cols &&
        cells.every((cell, col) => !cell || cellRests(cell, row, col)),
    );
  }

  // The chain stops at the first check that fails. The walk over the whole grid stands last, so a
  // busy game is mostly turned down before it.
  return () =>
    pieceFallsFreely() &&
    boardFlipCheckpointReady(deps.boardFlipActive(), deps.board.grid) &&
    !levelEnds() &&
    !boardWorks() &&
    !rewardsArrive() &&
    !hazardActs() &&
    !introShows() &&
    gridRests();
}
