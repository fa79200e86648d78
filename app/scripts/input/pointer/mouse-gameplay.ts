import type { FallingPiece, MoveDirection } from '../../game/piece/types';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import type { MouseAimRoute } from './mouse-aim-route';

/** How far down a finger has to swipe for a hard drop, in px of the window, and how long it may take. */
export const TOUCH_HARD_DROP_MIN_DISTANCE_PX = 64;
export const TOUCH_HARD_DROP_MAX_DURATION_MS = 560;
/** How much steeper than wide a swipe has to be. */
const SWIPE_STEEPNESS = 1.15;

/** On the page's body while the pointer aims at the board. */
export const POINTER_AIMS_CLASS = 'gameplay-mouse-active';

export interface MouseGameplayDeps extends Pick<RuntimeEnvironment, 'startInterval' | 'cancelInterval'> {
  document: Document;
  cols(): number;
  /** Time between two steps towards the column that was pressed, in ms. */
  clickMoveIntervalMs: number;
  now(): number;
  current(): FallingPiece | null;
  isRunning(): boolean;
  isAdminBot(): boolean;
  /** Whether a key or a controller holds the drop. */
  downHeld(): boolean;
  startFastDrop(): void;
  hardDrop(): void;
  moveLeft(): void;
  moveRight(): void;
  setPortalSlideDirFromInput(direction: MoveDirection): void;
  predictMouseAimRoute(targetCol: number): Pick<MouseAimRoute, 'finalCol'> | null;
  setMouseAimGuideVisible(visible: boolean): void;
}

type PointerId = Pick<PointerEvent, 'pointerId'>;
type PointerPlace = Pick<PointerEvent, 'pointerId' | 'clientX' | 'clientY'>;

/** Sends the falling piece to the column that the player points at. */
export interface MouseGameplaySession {
  /** Fingers on the canvas. */
  readonly touchPointerIds: Set<number>;
  /** The pointer whose press asks for a fast drop. */
  readonly fastDropPointerId: number | null;
  /** The column in which that press wants it, −1 for none. */
  fastDropCol: number;
  /** The column under the pointer, −1 for none. */
  hoverCol: number;
  readonly touchGesturePointerId: number | null;
  startClickMove(targetCol: number, options?: { hardDropAtTarget?: boolean }): void;
  doClickMoveStep(): void;
  stopClickMove(): void;
  /** True when the piece was already there and falls fast now. */
  startFastDrop(event: PointerEvent, col: number): boolean;
  /** Lets the press that is still down act on a new piece, or in another column. */
  syncFastDropForCurrent(): void;
  /** Of this pointer, or of any. */
  stopFastDrop(event?: PointerId): void;
  startTouchGesture(event: PointerPlace): void;
  /** True when the finger has just swiped the piece down. */
  tryTouchHardDrop(event: PointerPlace, col: number): boolean;
  /** Of this pointer, or of all. */
  finishTouchGesture(event?: PointerId): void;
  /** Lets the press choose the side on which a piece leaves its portal. */
  aimPortalAt(col: number): void;
  /** The pointer is over this column; the guide may show. */
  hover(col: number): void;
  /** Forgets the hovered column and hides the guide. */
  clearHover(): void;
  /** Ends whatever a pointer has begun. */
  release(): void;
  cancelForAdminBot(): void;
}

interface TouchGesture {
  pointerId: number;
  startX: number;
  startY: number;
  startedAt: number;
  hardDropTriggered: boolean;
}

/** The canvas hears of the pointer's release wherever that happens. */
export function capturePointer({ currentTarget, pointerId }: PointerEvent): void {
  try {
    (currentTarget as Partial<Element> | null)?.setPointerCapture?.(pointerId);
  } catch {
    // The pointer is already gone.
  }
}

export function createMouseGameplaySession(deps: MouseGameplayDeps): MouseGameplaySession {
  const touchPointerIds = new Set<number>();
  let targetCol = -1;
  let hardDropAtTarget = false;
  let stepTimer: TimerHandle | null = null;
  let fastDropPointerId: number | null = null;
  let gesture: TouchGesture | null = null;

  const insideBoard = (col: number): number => Math.min(deps.cols() - 1, Math.max(0, col));

  function aimPortalAt(col: number): void {
    const piece = deps.current();
    if (piece) deps.setPortalSlideDirFromInput(Math.sign(col - piece.col) as MoveDirection);
  }

  function stopClickMove(): void {
    targetCol = -1;
    hardDropAtTarget = false;
    if (stepTimer !== null) deps.cancelInterval(stepTimer);
    stepTimer = null;
  }

  function completeClickMove(piece: FallingPiece): void {
    const dropsHard = hardDropAtTarget;
    stopClickMove();
    if (dropsHard) deps.hardDrop();
    else if (fastDropPointerId !== null && piece.col === session.fastDropCol) deps.startFastDrop();
  }

  function doClickMoveStep(): void {
    const piece = deps.current();
    if (deps.isAdminBot() || !deps.isRunning() || !piece || targetCol < 0) {
      stopClickMove();
      return;
    }
    if (piece.col < targetCol) deps.moveRight();
    else if (piece.col > targetCol) deps.moveLeft();
    // The step may have ended the game, or taken the piece to a rival.
    if (deps.current() === piece && deps.isRunning() && piece.col === targetCol) completeClickMove(piece);
  }

  function startClickMove(col: number, options: { hardDropAtTarget?: boolean } = {}): void {
    stopClickMove();
    if (deps.isAdminBot()) return;
    targetCol = col;
    hardDropAtTarget = options.hardDropAtTarget ?? false;
    doClickMoveStep();
    if (targetCol < 0) return;
    stepTimer = deps.startInterval(doClickMoveStep, deps.clickMoveIntervalMs);
  }

  function stopFastDrop(event?: PointerId): void {
    if (fastDropPointerId === null || (event && event.pointerId !== fastDropPointerId)) return;
    fastDropPointerId = null;
    session.fastDropCol = -1;
    const piece = deps.current();
    if (piece && !deps.downHeld()) piece.fastDrop = false;
  }

  function clearHover(): void {
    session.hoverCol = -1;
    deps.document.body.classList.remove(POINTER_AIMS_CLASS);
    deps.setMouseAimGuideVisible(false);
  }

  function finishTouchGesture(event?: PointerId): void {
    if (event) touchPointerIds.delete(event.pointerId);
    else touchPointerIds.clear();
    if (!gesture || (event && event.pointerId !== gesture.pointerId)) return;
    gesture = null;
    clearHover();
  }

  function isSwipeDown({ startX, startY, startedAt }: TouchGesture, event: PointerPlace): boolean {
    const down = event.clientY - startY;
    const aside = Math.abs(event.clientX - startX);
    return (
      down >= TOUCH_HARD_DROP_MIN_DISTANCE_PX &&
      down >= SWIPE_STEEPNESS * aside &&
      deps.now() - startedAt <= TOUCH_HARD_DROP_MAX_DURATION_MS
    );
  }

  function release(): void {
    stopClickMove();
    stopFastDrop();
    finishTouchGesture();
    clearHover();
  }

  const session: MouseGameplaySession = {
    touchPointerIds,
    get fastDropPointerId() {
      return fastDropPointerId;
    },
    fastDropCol: -1,
    hoverCol: -1,
    get touchGesturePointerId() {
      return gesture?.pointerId ?? null;
    },
    startClickMove,
    doClickMoveStep,
    stopClickMove,
    startFastDrop(event, col) {
      const piece = deps.current();
      if (deps.isAdminBot() || !piece) return false;
      fastDropPointerId = event.pointerId;
      session.fastDropCol = col;
      capturePointer(event);
      if (piece.col !== col) return false;
      deps.startFastDrop();
      return true;
    },
    syncFastDropForCurrent() {
      if (deps.isAdminBot()) {
        stopFastDrop();
        stopClickMove();
        return;
      }
      if (fastDropPointerId === null) {
        // A click and a swipe end with the piece that they were meant for.
        stopClickMove();
        return;
      }
      const piece = deps.current();
      if (!deps.isRunning() || !piece || session.fastDropCol < 0) return;
      const col = insideBoard(session.fastDropCol);
      aimPortalAt(col);
      if (piece.col === col) {
        stopClickMove();
        deps.startFastDrop();
      } else {
        piece.fastDrop = false;
        startClickMove(col);
      }
    },
    stopFastDrop,
    startTouchGesture({ pointerId, clientX, clientY }) {
      gesture = {
        pointerId,
        startX: clientX,
        startY: clientY,
        startedAt: deps.now(),
        hardDropTriggered: false,
      };
    },
    tryTouchHardDrop(event, col) {
      if (deps.isAdminBot() || !gesture || gesture.hardDropTriggered) return false;
      if (event.pointerId !== gesture.pointerId || !isSwipeDown(gesture, event)) return false;
      gesture.hardDropTriggered = true;
      stopClickMove();
      stopFastDrop();
      const aimedCol = insideBoard(col);
      aimPortalAt(aimedCol);
      const reachableCol = deps.predictMouseAimRoute(aimedCol)?.finalCol ?? aimedCol;
      startClickMove(reachableCol, { hardDropAtTarget: true });
      return true;
    },
    finishTouchGesture,
    aimPortalAt,
    hover(col) {
      session.hoverCol = col;
      deps.document.body.classList.add(POINTER_AIMS_CLASS);
    },
    clearHover,
    release,
    cancelForAdminBot: release,
  };
  return session;
}
