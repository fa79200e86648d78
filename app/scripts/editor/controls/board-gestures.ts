import { PAD_AXIS, PAD_BUTTON } from '../../runtime/gamepad-layout';
import { isFilled } from '../grid/cells';
import { EDITOR_RECENT_HOLD_MS } from '../recents/runtime-ports';
import type { BoardCursor } from './board-cursor';
import type { EditorGamepadPanelDeps } from './ports';
import { takeTurn } from './steps';

const STICK_THRESHOLD = 0.42;

/** Which way an axis leans, if it leans far enough to count. */
export const leanOf = (value: number): number => (Math.abs(value) > STICK_THRESHOLD ? Math.sign(value) : 0);

/** A button that went down on the board. */
interface Hold {
  startedAt: number;
  cell: HTMLElement | null;
  /** A direction was given meanwhile. */
  moved: boolean;
  hadSelection: boolean;
}

interface HoldOfA extends Hold {
  /** It has opened the recent blocks. */
  opened: boolean;
  /** There is something in the cell to carry. */
  grabbable: boolean;
}

/** What A and X did between the last frame and this one. */
export interface FaceButtons {
  aPressed: boolean;
  aReleased: boolean;
  xReleased: boolean;
}

/** Taps and holds of A and X on the board, and the right stick. */
export interface BoardGestures {
  startXHold(now: number): void;
  openRecentBlocks(cell: HTMLElement | null): boolean;
  /** True when nothing else is to happen in this frame. */
  handle(pad: Gamepad, now: number, buttons: FaceButtons): boolean;
  /** Whether a step takes the block under the cursor along. */
  isCarrying(pad: Gamepad): boolean;
  dropHolds(): void;
  /** Drops the holds, and puts down the block that one of them carries. */
  letGo(): void;
}

export function createBoardGestures(deps: EditorGamepadPanelDeps, cursor: BoardCursor): BoardGestures {
  let boardAHold: HoldOfA | null = null;
  let boardXHold: Hold | null = null;

  const holdsA = (pad: Gamepad) => deps._gamepadButtonPressed(pad, PAD_BUTTON.a);
  const holdsX = (pad: Gamepad) => deps._gamepadButtonPressed(pad, PAD_BUTTON.x);
  const isLong = (hold: Hold, now: number) => now - hold.startedAt >= EDITOR_RECENT_HOLD_MS;
  const openRecentBlocks = (cell: HTMLElement | null) =>
    cell !== null && deps._editorOpenRecentPopup(cell, { source: 'gamepad' });

  const newHold = (startedAt: number): Hold => ({
    startedAt,
    cell: cursor.focusedCell(),
    moved: false,
    hadSelection: cursor.hasSelection(),
  });

  function startAHold(now: number): void {
    const hold = newHold(now);
    const { cell } = hold;
    const grabbable = cell !== null && (isFilled(cell) || Boolean(cell.dataset.blackHoleOwner));
    boardAHold = { ...hold, opened: false, grabbable };
  }

  function dropHolds(): void {
    boardAHold = null;
    boardXHold = null;
  }

  function extendByRightStick(pad: Gamepad, now: number): boolean {
    const x = pad.axes[PAD_AXIS.rightX] ?? 0;
    const y = pad.axes[PAD_AXIS.rightY] ?? 0;
    const [dx, dy] = [leanOf(x), leanOf(y)];
    if (!dx && !dy) return false;
    dropHolds();
    if (takeTurn(deps, `select:${dx},${dy}`, now)) {
      cursor.move(Math.abs(x) >= Math.abs(y) ? { dx, dy: 0 } : { dx: 0, dy }, { extend: true });
    }
    return true;
  }

  function noteDirection(pad: Gamepad): void {
    const { dx, dy } = deps._gamepadPrimaryAxis(pad);
    const hold = holdsX(pad) ? boardXHold : holdsA(pad) && boardAHold;
    if (hold && (dx || dy)) hold.moved = true;
  }

  /** A selection that only served to carry a block ends with the hold. */
  function putDown(hold: Hold): void {
    if (!hold.hadSelection) deps.gridView()?.clearSelection();
  }

  function letGo(): void {
    for (const hold of [boardAHold, boardXHold]) if (hold?.moved) putDown(hold);
    dropHolds();
  }

  function releaseX(hold: Hold, now: number): void {
    boardXHold = null;
    if (hold.moved) putDown(hold);
    else if (!isLong(hold, now)) cursor.remove(hold.cell);
  }

  function releaseA(hold: HoldOfA): void {
    boardAHold = null;
    if (hold.moved) putDown(hold);
    else if (!hold.opened) cursor.activate(hold.cell);
  }

  function openFromHold(hold: HoldOfA): void {
    hold.opened = openRecentBlocks(hold.cell);
    if (hold.opened) deps.recentController()?.setGamepadAwaitRelease(true);
  }

  return {
    openRecentBlocks,
    dropHolds,
    letGo,
    isCarrying: (pad) => (boardAHold !== null && holdsA(pad)) || (boardXHold !== null && holdsX(pad)),

    startXHold(now) {
      boardXHold = newHold(now);
    },

    handle(pad, now, { aPressed, aReleased, xReleased }) {
      // The controller was unplugged in the middle, or a popup had it when the button came up.
      const isLost = (boardAHold?.moved && (aPressed || !holdsA(pad))) || (boardXHold?.moved && !holdsX(pad));
      if (isLost && !aReleased && !xReleased) letGo();
      if (aPressed) startAHold(now);
      if (extendByRightStick(pad, now)) return true;
      noteDirection(pad);
      if (boardXHold && xReleased) releaseX(boardXHold, now);
      else if (
        boardAHold &&
        holdsA(pad) &&
        !boardAHold.opened &&
        !boardAHold.moved &&
        !boardAHold.grabbable &&
        isLong(boardAHold, now)
      )
        openFromHold(boardAHold);
      else if (boardAHold && aReleased) releaseA(boardAHold);
      else return false;
      return true;
    },
  };
}
