import type { BlockType } from '../board/types';
import type { FallingPiece } from '../piece/types';
import type { BotMovementSession, BotStep } from './automated-play-types';
import type { BotSkill } from './bot-skills';
import { routeMoves } from './landing-routes';
import type { BotChoice, NoLandingChoice } from './target-choice';

export interface BotMovementDeps {
  current(): FallingPiece | null;
  typeAt(row: number, col: number): BlockType | undefined;
  /** The bot plays; the demo moves pieces without. */
  active(): boolean;
  running(): boolean;
  iceInputLocked(): boolean;
  blockingOverlay(): boolean;
  skill(): BotSkill;
  chooseTarget(): BotChoice | NoLandingChoice | null;
  fastDropStartRow(choice: BotChoice | NoLandingChoice | null): number;
  trailerCapture(): boolean;
  random(): number;
  /** From 0 to 1. */
  opponentPressure(): number;
  /** An attack has swapped left and right. */
  controlsReversed(): boolean;
  /** The row in which the piece is seen. */
  visualCurrentRow(): number;
  /** How often a held key moves a piece. */
  horizontalRepeatMs(): number;
  moveLeft(): void;
  moveRight(): void;
  startFastDrop(): void;
}

interface MovementPlan {
  /** The piece that it was made for. */
  piece: FallingPiece | null;
  targetCol: number | null;
  route: readonly BotStep[];
  routeIndex: number;
  /** Seconds until the next sideways step. */
  moveCd: number;
  /** Seconds until the piece may fall fast. */
  dropDelay: number;
  fastDropRow: number;
}

/** Seconds: the least, and what chance adds. */
const DROP_DELAY = { least: 0.24, spread: 0.18 } as const;
const TRAILER_DROP_DELAY = { least: 0.12, spread: 0.08 } as const;
/** Pressed players hesitate less. */
const PRESSURE_SHARE = 0.32;
const MIN_AGE_TO_DROP = 0.24;

const NO_PLAN: Readonly<MovementPlan> = {
  piece: null,
  targetCol: null,
  route: [],
  routeIndex: 0,
  moveCd: 0,
  dropDelay: 0,
  fastDropRow: Infinity,
};

export function createAdminBotMovementSession(deps: BotMovementDeps): BotMovementSession {
  const plan: MovementPlan = { ...NO_PLAN };
  /** The block on which the piece is to land, as it was when the bot chose it, and where the piece was then. */
  let footing: { row: number; col: number; type: BlockType | undefined; seenFromRow: number } | null = null;

  /** The piece that reversed controls have sent the wrong way: once for each, then the bot has understood. */
  let misled: FallingPiece | null = null;

  function drawDropDelay(): number {
    const { least, spread } = deps.trailerCapture() ? TRAILER_DROP_DELAY : DROP_DELAY;
    const haste = deps.trailerCapture() ? 1 : 1 - PRESSURE_SHARE * deps.opponentPressure();
    return (least + spread * deps.random()) * haste * deps.skill().decisionDelayScale;
  }

  function planPiece(piece: FallingPiece): void {
    const choice = deps.chooseTarget();
    Object.assign(plan, {
      piece,
      targetCol: choice?.col ?? piece.col,
      route: routeMoves(choice?.landing),
      routeIndex: 0,
      moveCd: 0,
      dropDelay: drawDropDelay(),
      fastDropRow: deps.fastDropStartRow(choice),
    } satisfies MovementPlan);
    footing = null;
    if (choice?.row === undefined || !deps.skill().wary) return;
    const row = choice.row + 1;
    footing = { row, col: choice.col, type: deps.typeAt(row, choice.col), seenFromRow: piece.row };
  }

  /** The footing has changed, or the piece has fallen past a turn that it can no longer take. */
  function hasPlanFailed(piece: FallingPiece): boolean {
    if (!footing || piece.forceDrop) return false;
    if (deps.typeAt(footing.row, footing.col) !== footing.type) return true;
    const step = plan.route[plan.routeIndex];
    if (!step || piece.row <= Math.max(step.row, footing.seenFromRow)) return false;
    return piece.row >= footing.row || deps.typeAt(piece.row, step.col) !== undefined;
  }

  function stepToward(col: number, piece: FallingPiece): void {
    const isMisled = deps.controlsReversed() && misled !== piece;
    if (isMisled) misled = piece;
    if (piece.col < col !== isMisled) deps.moveRight();
    else deps.moveLeft();
    plan.moveCd = (deps.horizontalRepeatMs() / 1000) * deps.skill().moveIntervalScale;
  }

  function dropPlan(): void {
    Object.assign(plan, NO_PLAN);
  }

  return Object.freeze<BotMovementSession>({
    reset({ initialDropDelay = 0, initialFastDropRow = Infinity } = {}) {
      dropPlan();
      plan.dropDelay = initialDropDelay;
      plan.fastDropRow = initialFastDropRow;
    },
    invalidatePiece() {
      plan.piece = null;
    },
    setPlan({
      current = null,
      col = null,
      initialFastDropRow = Infinity,
      initialDropDelay = 0,
      path = [],
    } = {}) {
      footing = null;
      Object.assign(plan, {
        piece: current,
        targetCol: col,
        route: path,
        routeIndex: 0,
        moveCd: 0,
        dropDelay: initialDropDelay,
        fastDropRow: initialFastDropRow,
      } satisfies MovementPlan);
    },
    invalidateAfterBoardChange() {
      const piece = deps.current();
      if (!deps.active() || !piece) return false;
      dropPlan();
      if (!piece.forceDrop) piece.fastDrop = false;
      return true;
    },

    update(delta) {
      const piece = deps.current();
      if (!deps.running() || !piece || piece.iceSlide || piece.portalAnim) return;
      if (deps.iceInputLocked() || deps.blockingOverlay()) return;
      if (piece !== plan.piece) planPiece(piece);
      else if (hasPlanFailed(piece)) {
        piece.fastDrop = false;
        planPiece(piece);
      }
      plan.dropDelay = Math.max(0, plan.dropDelay - delta);
      plan.moveCd -= delta;
      while (plan.route[plan.routeIndex]?.col === piece.col) plan.routeIndex++;

      const step = plan.route[plan.routeIndex];
      if (step) {
        // A row early: the move waits in the buffer until the piece fits.
        const isDue = deps.visualCurrentRow() >= Math.max(0, step.row - 1);
        if (isDue && plan.moveCd <= 0) stepToward(step.col, piece);
        return;
      }
      const targetCol = plan.targetCol ?? piece.col;
      if (piece.col !== targetCol) {
        if (plan.moveCd <= 0) stepToward(targetCol, piece);
        return;
      }
      if (plan.dropDelay > 0 || piece.spawnAge <= MIN_AGE_TO_DROP || piece.row < plan.fastDropRow) return;
      deps.startFastDrop();
    },

    snapshot: () => ({ ...plan, route: [...plan.route] }),
  });
}
