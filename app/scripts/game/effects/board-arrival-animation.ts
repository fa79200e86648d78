import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { Grid, SceneObject } from '../board/types';

/** Delay between two occupied rows. */
export const BOARD_ARRIVAL_ROW_DELAY_MS = 55;
/** Fall time of one row. */
export const BOARD_ARRIVAL_FALL_MS = 360;

/** Height of an object that comes to rest at `y`, at progress 0 to 1 of its fall. */
export function boardArrivalY(y: number, rows: number, progress: number): number {
  return y + (rows + 2 - y) * (1 - progress) ** 3;
}

export interface BoardArrivalAnimationDeps extends Pick<RuntimeEnvironment, 'requestFrame' | 'cancelFrame'> {
  grid(): Grid;
  rows: number;
  now(): number;
}

/** Lets a new board fall in row by row, the lowest first, while the level intro shows. */
export interface BoardArrivalAnimation {
  /** Takes in the board's objects and hides them. */
  prepare(): void;
  play(): void;
  /** Puts everything in its place at once. */
  finish(): void;
}

interface Arrival {
  obj: SceneObject;
  y: number;
  visible: boolean;
  delay: number;
}

export function createBoardArrivalAnimation(deps: BoardArrivalAnimationDeps): BoardArrivalAnimation {
  let arrivals: Arrival[] = [];
  let frame: number | null = null;
  let startedAt = 0;

  function tick(time: number) {
    frame = null;
    const elapsed = time - startedAt;
    let falling = false;
    for (const { obj, y, visible, delay } of arrivals) {
      const progress = Math.min(1, Math.max(0, (elapsed - delay) / BOARD_ARRIVAL_FALL_MS));
      obj.visible = visible && progress > 0;
      obj.position.y = boardArrivalY(y, deps.rows, progress);
      falling ||= progress < 1;
    }
    if (falling) frame = deps.requestFrame(tick);
    else finish();
  }

  function finish() {
    if (frame !== null) deps.cancelFrame(frame);
    frame = null;
    for (const { obj, y, visible } of arrivals) {
      obj.position.y = y;
      obj.visible = visible;
    }
    arrivals = [];
  }

  return {
    prepare() {
      finish();
      const grid = deps.grid();
      let delay = 0;
      for (let row = deps.rows - 1; row >= 0; row--) {
        const before = arrivals.length;
        for (const cell of grid[row] ?? []) {
          if (!cell?.obj) continue;
          arrivals.push({ obj: cell.obj, y: cell.obj.position.y, visible: cell.obj.visible, delay });
          cell.obj.visible = false;
        }
        if (arrivals.length > before) delay += BOARD_ARRIVAL_ROW_DELAY_MS;
      }
    },
    play() {
      if (arrivals.length === 0 || frame !== null) return;
      startedAt = deps.now();
      frame = deps.requestFrame(tick);
    },
    finish,
  };
}
