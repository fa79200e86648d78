/*
 * Translates pointer events on the canvas into calls on the mouse session, which holds the hover,
 * the fast drop and the touch gesture, and into turns and pauses of the game. A press starts a
 * drop or a move, later moves steer it, and the end of the pointer stops it. Between events, the
 * frame loop calls follow, which uses the last recorded position to notice that the board has
 * shifted. Binding a canvas first releases the one before.
 */
import { consumeKey } from '../../runtime/dialog-keys';
import { capturePointer, type MouseGameplaySession } from './mouse-gameplay';

export interface GameplayCanvasPointerDeps {
  mouse: MouseGameplaySession;
  isRunning(): boolean;
  isDemoMode(): boolean;
  isAdminBot(): boolean;
  cols(): number;
  clientToBodyPoint(x: number, y: number): { x: number };
  /** The column nearest to the pointer, −1 while there is no board. */
  colFromClientX(clientX: number): number;
  /** The column that the player means by it, −1 outside the board. */
  horizontalTargetCol(col: number): number;
  canRotateCurrentBlock(): boolean;
  rotateCurrentBlockClockwise(): void;
  setPointerInputActive(): void;
  showPauseMenu(): void;
}

/** Turns what pointers do on the game's canvas into play. */
export interface GameplayCanvasPointerController {
  bind(canvas: HTMLElement | null): void;
  /** Once per frame: the board may have changed under a pointer that lies still. */
  follow(): void;
  release(): void;
}

/**
 * As a button number. In the buttons bit mask the right button happens to be 2 as well, but the
 * left one is 0 here and 1 there.
 */
const RIGHT_BUTTON = 2;

/** Pens play like fingers, but only fingers pause. */
export const isTouchPointer = ({ pointerType }: Pick<PointerEvent, 'pointerType'>): boolean =>
  pointerType === 'touch' || pointerType === 'pen';

export function createGameplayCanvasPointerController(
  deps: GameplayCanvasPointerDeps,
): GameplayCanvasPointerController {
  const { mouse } = deps;
  let bound: HTMLElement | null = null;
  /** The last pointer over the board, and how the board lay under it. */
  let last: { pointerId: number; clientX: number; board: string } | null = null;

  // The admin bot is not covered by this; presses and moves ask about it separately, and before
  // this.
  const isPlaying = (): boolean => deps.isRunning() && !deps.isDemoMode();
  const colAt = (clientX: number): number => deps.horizontalTargetCol(deps.colFromClientX(clientX));
  /** Changes with the window, the board's width and reversed controls, but not while the board shakes. */
  const boardUnder = (clientX: number): string =>
    `${deps.clientToBodyPoint(clientX, 0).x} ${deps.cols()} ${deps.horizontalTargetCol(0)}`;

  // Records the position even when the column turns out to be −1, so that follow compares against
  // where the pointer really is.
  function colOf({ pointerId, clientX }: PointerEvent): number {
    last = { pointerId, clientX, board: boardUnder(clientX) };
    return colAt(clientX);
  }

  /** A press that is held takes the piece along. */
  function drag(pointerId: number, col: number): void {
    // Only the pointer that started the fast drop may steer it, and moves within the same column
    // cause no sync.
    if (pointerId !== mouse.fastDropPointerId || col === mouse.fastDropCol) return;
    mouse.fastDropCol = col;
    mouse.syncFastDropForCurrent();
  }

  function follow(): void {
    if (!last || mouse.hoverCol < 0 || !isPlaying()) return;
    const board = boardUnder(last.clientX);
    if (board === last.board) return;
    // Stored before the column is checked: if the pointer is now outside the board, the same
    // change isn't worked out again every frame.
    last.board = board;
    const col = colAt(last.clientX);
    if (col < 0) return;
    mouse.hoverCol = col;
    drag(last.pointerId, col);
  }

  /** While one button of a mouse is down, the browser tells of the others by moves. */
  function onOtherButton(event: PointerEvent): void {
    // With left held, pressing right gives buttons 3, and 3 & 2 is set, so it counts as a press.
    // Letting right go leaves 1, and 1 & 2 is 0, so nothing happens. Letting left go while right
    // is held leaves 2, and 2 & 1 is 0, which ends the fast drop.
    const isPressed = (event.buttons & (event.button === RIGHT_BUTTON ? 2 : 1)) !== 0;
    if (isPressed) onDown(event);
    else if (event.button === 0) mouse.stopFastDrop(event);
  }

  function onMove(event: PointerEvent): void {
    // An ordinary move has button −1 and falls through to the code below.
    if (event.pointerType === 'mouse' && (event.button === 0 || event.button === RIGHT_BUTTON)) {
      onOtherButton(event);
      return;
    }
    if (deps.isAdminBot()) {
      mouse.cancelForAdminBot();
      return;
    }
    if (!isPlaying()) return;
    const isTouch = isTouchPointer(event);
    if (isTouch) {
      // Other fingers, and a finger whose gesture is over, must not steer the piece.
      if (event.pointerId !== mouse.touchGesturePointerId) return;
      event.preventDefault();
    }
    const col = colOf(event);
    // Off the board, the last column stays hovered.
    mouse.hover(col < 0 ? mouse.hoverCol : col);
    // A hard drop that was taken ends the matter; dragging afterwards would act on the same move
    // twice.
    if (col < 0 || (isTouch && mouse.tryTouchHardDrop(event, col))) return;
    drag(event.pointerId, col);
  }

  function onLeave(event: PointerEvent): void {
    // A finger in the middle of its gesture keeps its hover although it slides off the canvas.
    if (isTouchPointer(event) && event.pointerId === mouse.touchGesturePointerId) return;
    mouse.clearHover();
  }

  function pauseByTwoFingers(event: PointerEvent): void {
    consumeKey(event);
    capturePointer(event);
    // Whatever the first finger began is ended before the menu shows, so no move or drop goes on
    // behind it.
    mouse.stopClickMove();
    mouse.stopFastDrop();
    mouse.finishTouchGesture();
    deps.showPauseMenu();
  }

  function turnPiece(event: PointerEvent): void {
    // When no turn is possible, the event passes on untouched and a running move or drop
    // continues.
    if (!deps.canRotateCurrentBlock()) return;
    deps.setPointerInputActive();
    mouse.stopClickMove();
    mouse.stopFastDrop();
    deps.rotateCurrentBlockClockwise();
    consumeKey(event);
  }

  function sendPiece(event: PointerEvent): void {
    const col = colOf(event);
    if (col < 0 || col >= deps.cols()) return;
    deps.setPointerInputActive();
    if (isTouchPointer(event)) mouse.startTouchGesture(event);
    mouse.aimPortalAt(col);
    // The click move is the fallback for when the session declines a fast drop.
    if (!mouse.startFastDrop(event, col)) mouse.startClickMove(col);
    mouse.hover(col);
    event.preventDefault();
  }

  function onDown(event: PointerEvent): void {
    if (deps.isAdminBot()) {
      mouse.cancelForAdminBot();
      consumeKey(event);
      return;
    }
    if (!isPlaying()) return;
    if (event.pointerType === 'touch') {
      mouse.touchPointerIds.add(event.pointerId);
      // This has to come before the isPrimary check below, which would discard the second finger.
      // The first finger makes the size 1 and plays on; the second makes it 2 and pauses.
      if (mouse.touchPointerIds.size > 1) {
        pauseByTwoFingers(event);
        return;
      }
    }
    const isTouch = isTouchPointer(event);
    if (isTouch && !event.isPrimary) return;
    if (event.button === 0) sendPiece(event);
    else if (event.button === RIGHT_BUTTON && !isTouch) turnPiece(event);
  }

  // One press can end up here twice, as pointerup is followed by lostpointercapture when the
  // pointer was captured. It doesn't ask whether a game is on, so a drop also ends after play has
  // stopped.
  function onEnd(event: PointerEvent): void {
    mouse.stopFastDrop(event);
    if (isTouchPointer(event)) mouse.finishTouchGesture(event);
  }

  function onContextMenu(event: Event): void {
    if (isPlaying()) event.preventDefault();
  }

  // Binding and releasing walk the same table, so each removal names exactly the function that was
  // added.
  const listeners = [
    ['pointermove', onMove],
    ['pointerleave', onLeave],
    ['pointerdown', onDown],
    ['pointerup', onEnd],
    ['pointercancel', onEnd],
    ['lostpointercapture', onEnd],
    ['contextmenu', onContextMenu],
  ] as const;

  function release(): void {
    for (const [type, listener] of listeners) bound?.removeEventListener(type, listener);
    bound = null;
    mouse.release();
  }

  return {
    bind(canvas) {
      // Without a canvas, an earlier binding stays as it is, because this returns before the
      // release.
      if (!canvas) return;
      release();
      bound = canvas;
      for (const [type, listener] of listeners) canvas.addEventListener(type, listener);
    },
    follow,
    release,
  };
}
