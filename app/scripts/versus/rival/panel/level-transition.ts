/*
 * Replaces a rival's board samples for a short while after a change of level. `begin` keeps the
 * old board and plans a delay for each resting piece of the new one; `sample` then turns each live
 * sample into a picture of the fade or of the drop, depending on the time elapsed. The single
 * transition held in the closure ends by itself when its time is up or when the live level is no
 * longer the one it was planned for. From then on samples pass through untouched.
 */
import {
  BOARD_ARRIVAL_FALL_MS,
  BOARD_ARRIVAL_ROW_DELAY_MS,
  boardArrivalY,
} from '../../../game/effects/board-arrival-animation';
import { clamp } from '../../../rules/numbers';
import {
  type BoardEntity,
  type BoardSample,
  type BoardStreamState,
  ENTITY,
  META,
  UNITS_PER_CELL,
} from '../../stream/board-frame';

export const OPPONENT_LEVEL_FADE_MS = 300;

/** A rival's step to another level: the old board fades, then the new one drops in from the bottom row up. */
export interface OpponentLevelTransition {
  begin(previous: BoardSample | null, next: BoardSample | null, now: number): void;
  /** What to draw of `current`: the sample itself while no transition runs. */
  sample(current: BoardSample | null, now: number): BoardSample | null;
  reset(): void;
}

interface Transition {
  startedAt: number;
  level: number;
  /**
   * The new board's row count, which the drop needs for its starting height.
   */
  rows: number;
  old: BoardStreamState;
  /** By entity id. */
  delays: ReadonlyMap<number, number>;
  /** Of the drop alone. */
  duration: number;
}

const isBurst = (entity: BoardEntity): boolean => entity[ENTITY.sprite].startsWith('match:');
const rests = (entity: BoardEntity): boolean => !entity[ENTITY.velocityX] && !entity[ENTITY.velocityY];

function planDrop({ entities, meta }: BoardStreamState): Pick<Transition, 'delays' | 'duration'> {
  // Turns a height measured from the board's middle into a row number that grows downwards. With
  // 20 rows, a piece 9.5 cells above the middle is in row 0, and one 9.5 cells below is in row 19.
  const rowOf = (entity: BoardEntity) =>
    Math.round(meta[META.rows] / 2 - 0.5 - entity[ENTITY.y] / UNITS_PER_CELL);
  const arrivals = [...entities.values()].filter((entity) => !isBurst(entity) && rests(entity));
  // Only occupied rows take a turn. Pieces in rows 19 and 17 get the indexes 0 and 1, so the empty
  // row between them costs no delay.
  const bottomUp = [...new Set(arrivals.map(rowOf))].sort((a, b) => b - a);
  const delayOf = (entity: BoardEntity) => bottomUp.indexOf(rowOf(entity)) * BOARD_ARRIVAL_ROW_DELAY_MS;
  // The duration covers one fall plus a delay for each further row: three rows take the fall and
  // two delays. Without resting pieces `&&` yields 0, and the transition ends with the fade.
  return {
    delays: new Map(arrivals.map((entity) => [entity[ENTITY.id], delayOf(entity)])),
    duration: bottomUp.length && BOARD_ARRIVAL_FALL_MS + (bottomUp.length - 1) * BOARD_ARRIVAL_ROW_DELAY_MS,
  };
}

/** Without velocity, or the painter would move it on like a falling piece. Null until its row's turn. */
function shownEntity(entity: BoardEntity, { delays, rows }: Transition, elapsed: number): BoardEntity | null {
  let [id, sprite, x, y, angle, scaleX, scaleY, opacity] = entity;
  const delay = delays.get(id);
  if (elapsed < OPPONENT_LEVEL_FADE_MS) {
    // Scales the piece's own opacity: 200 becomes 150 after 75 of the 300 ms.
    opacity = Math.round(opacity * (1 - elapsed / OPPONENT_LEVEL_FADE_MS));
  } else if (delay !== undefined) {
    // Pieces without a delay, those moving at the start or added since, skip this and appear at
    // their live position.
    const progress = clamp((elapsed - OPPONENT_LEVEL_FADE_MS - delay) / BOARD_ARRIVAL_FALL_MS, 0, 1);
    if (progress === 0) return null;
    // The animation works in cells, the entity in whole units, hence the division, the product and
    // the rounding.
    y = Math.round(boardArrivalY(y / UNITS_PER_CELL, rows, progress) * UNITS_PER_CELL);
  }
  return [id, sprite, x, y, angle, scaleX, scaleY, opacity, 0, 0];
}

function shownState(live: BoardStreamState, transition: Transition, elapsed: number): BoardStreamState {
  const source = elapsed < OPPONENT_LEVEL_FADE_MS ? transition.old : live;
  const entities = new Map<number, BoardEntity>();
  for (const [id, entity] of source.entities) {
    const shown = !isBurst(entity) && shownEntity(entity, transition, elapsed);
    if (shown) entities.set(id, shown);
  }
  // Meta is positional. Size and score stay with the board being drawn, while level and activity
  // always come from the live one, so the old board already carries the new level as it fades.
  const [cols, rows, , score, , ...rest] = source.meta;
  return {
    ...source,
    meta: [cols, rows, live.meta[META.level], score, live.meta[META.activity], ...rest],
    entities,
    entityTimes: new Map(),
  };
}

export function createOpponentLevelTransition(): OpponentLevelTransition {
  let transition: Transition | null = null;

  return {
    begin(previous, next, now) {
      // Cleared first, so a call that starts nothing still cancels a transition that is running.
      transition = null;
      if (!previous || !next) return;
      const [, rows, level] = next.current.meta;
      if (previous.current.meta[META.level] === level) return;
      transition = { startedAt: now, level, rows, old: previous.current, ...planDrop(next.current) };
    },
    sample(sample, now) {
      if (!transition || !sample) return sample;
      // A clock reading before the start counts as 0; a negative time would raise the opacity
      // above its own value.
      const elapsed = Math.max(0, now - transition.startedAt);
      const isOver = elapsed >= OPPONENT_LEVEL_FADE_MS + transition.duration;
      // Also covers a second change of level that comes without a new `begin`: the planned delays
      // would not fit that board.
      if (isOver || sample.current.meta[META.level] !== transition.level) {
        transition = null;
        return sample;
      }
      const current = { ...shownState(sample.current, transition, elapsed), time: now };
      return { previous: null, current, receivedAt: now };
    },
    reset() {
      transition = null;
    },
  };
}
