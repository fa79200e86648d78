/*
 * Lets obstacles fall into free columns at drawn intervals and hands each landed one to the board.
 * start() sets how many are to come; tick() releases them, moves those in flight and lands those
 * whose time is up. Columns are chosen at release, but the landing looks at the grid again, so a
 * block can come to rest higher than planned or be lost. The visuals belong to the rain until
 * landVisual() or removeVisual() is called for them. capture() and restore() carry the state
 * without visuals, which are created anew.
 */
import type { BlockType, Grid, SceneObject } from '../game/board/types';
import type { ObstacleRain, ObstacleRainSettings } from '../game/piece/obstacle-rain-types';
import type { RandomSource } from '../rules/seeded-random';
import { drawOne, drawShare } from './chance';

const FALL_SECONDS = 0.55;
/**
 * Keeps a restored duration above 0, since the elapsed time is divided by it.
 */
const SHORTEST_FALL_SECONDS = 0.01;
/** Blocks appear this far above the board. */
const START_ROW = -2;
/**
 * Repeated subtraction can leave a tiny rest of a pause; up to this much counts as over.
 */
const EPSILON_SECONDS = 1e-9;

interface Flight {
  object: SceneObject;
  type: BlockType;
  col: number;
  /** Where it would land if nothing changed below it. */
  row: number;
  elapsed: number;
  duration: number;
}

/**
 * Negative numbers and whatever is not a number become 0, so a broken record or time step cannot
 * run backwards.
 */
const atLeastZero = (value: unknown): number => Math.max(0, Number(value) || 0);
const clamp = (value: unknown, highest: number): number => Math.min(highest, atLeastZero(value));

/** The lowest free slot that a block reaches from above, −1 when the column is full. */
function landingRow(grid: Grid, rows: number, col: number): number {
  // The first filled cell from the top decides: filled at row 3 gives 2, filled at row 0 gives −1.
  // Gaps further down are not reached.
  for (let row = 0; row < rows; row++) if (grid[row]?.[col]) return row - 1;
  return rows - 1;
}

/** Blocks that fall one after another into safe columns and become part of the board. */
export function createInfernoObstacleRain(settings: ObstacleRainSettings): ObstacleRain {
  const {
    random = Math.random as RandomSource,
    rows,
    minCount = 3,
    maxCount = 6,
    intervalMinSeconds = 0.2,
    intervalMaxSeconds = 0.4,
    reserveInFlightColumns = true,
  } = settings;

  let remaining = 0;
  let untilNext = 0;
  let flights: Flight[] = [];

  function holdsSkull(grid: Grid, col: number): boolean {
    for (let row = 0; row < rows; row++) if (grid[row]?.[col]?.type === settings.skullType) return true;
    return false;
  }

  const canTake = (grid: Grid, col: number): boolean =>
    landingRow(grid, rows, col) >= 0 && !holdsSkull(grid, col);

  function safeColumns(): number[] {
    const grid = settings.grid();
    const blocked = settings.blockedCols();
    const safe: number[] = [];
    for (let col = 0; col < settings.cols(); col++) {
      if (blocked.includes(col)) continue;
      // With a flight on its way the column is left out, so two blocks do not head for the same
      // slot.
      if (reserveInFlightColumns && flights.some((flight) => flight.col === col)) continue;
      if (canTake(grid, col)) safe.push(col);
    }
    return safe;
  }

  function placeFlight({ object, col, row, elapsed, duration }: Flight): void {
    const from = settings.cellPos(START_ROW, col);
    const to = settings.cellPos(row, col);
    // Squared, so the block speeds up as it falls: after half the time it has covered a quarter of
    // the way.
    const fallen = Math.min(1, elapsed / duration) ** 2;
    object.position.set(
      from.x + (to.x - from.x) * fallen,
      from.y + (to.y - from.y) * fallen,
      (from.z ?? 0) + ((to.z ?? 0) - (from.z ?? 0)) * fallen,
    );
    settings.applyPosTilt(object);
  }

  function addFlight(flight: Omit<Flight, 'object'>): void {
    const added: Flight = { object: settings.createVisual(flight.type), ...flight };
    placeFlight(added);
    flights.push(added);
  }

  function release(): void {
    const columns = safeColumns();
    const types = settings.obstacleTypes();
    // Nothing is released, but tick() still counts the block as sent, so it is lost and does not
    // wait for a free column.
    if (columns.length === 0 || types.length === 0) return;
    const col = drawOne(random, columns)!;
    const type = drawOne(random, types)!;
    addFlight({
      type,
      col,
      row: landingRow(settings.grid(), rows, col),
      elapsed: 0,
      duration: FALL_SECONDS,
    });
  }

  /** The board may have changed during the fall: what counts is how it stands now. */
  function land(flight: Flight): void {
    const { object, type, col } = flight;
    const grid = settings.grid();
    if (col >= settings.cols() || !canTake(grid, col)) {
      settings.removeVisual(object);
      return;
    }
    const row = landingRow(grid, rows, col);
    // The time is up, so the fraction is 1 and this puts the visual exactly on the row found now,
    // which may differ from the planned one.
    placeFlight({ ...flight, row });
    settings.landVisual(type, object, row, col);
  }

  function advanceFlights(seconds: number): void {
    if (flights.length === 0) return;
    const landed: Flight[] = [];
    for (const flight of flights) {
      flight.elapsed += seconds;
      if (flight.elapsed >= flight.duration) landed.push(flight);
      else placeFlight(flight);
    }
    if (landed.length === 0) return;
    // Landed flights leave the list before the callbacks run, so their columns are no longer
    // reserved when the board hears of them.
    flights = flights.filter((flight) => !landed.includes(flight));
    for (const flight of landed) land(flight);
  }

  function stop(): void {
    remaining = 0;
    untilNext = 0;
    const dropped = flights;
    flights = [];
    for (const { object } of dropped) settings.removeVisual(object);
  }

  return {
    get pending() {
      return remaining;
    },
    get falling() {
      return flights.length;
    },
    canStart: () => safeColumns().length > 0,

    start({ append = false, count } = {}) {
      // A fresh start drops the flights and the count of the old rain even if no column is free
      // and false is returned.
      if (!append) stop();
      if (safeColumns().length === 0) return false;
      const wasIdle = remaining === 0;
      // Without a count the draw is even between the limits: with 3 and 6, a share of 0.5 gives 3
      // + floor(2) = 5. A given count is cut to a whole number from 1 to the maximum. The limit
      // holds for each call, not for the sum after appending.
      remaining +=
        count === undefined
          ? Math.min(maxCount, minCount + Math.floor(drawShare(random) * (maxCount - minCount + 1)))
          : Math.min(maxCount, Math.max(1, Math.floor(Number(count) || 0)));
      // An idle rain releases its first block with the next tick; a running one keeps the pause it
      // is in.
      if (wasIdle) untilNext = 0;
      return true;
    },

    tick(seconds) {
      let left = atLeastZero(seconds);
      while (left > 0) {
        if (remaining > 0 && untilNext <= EPSILON_SECONDS) {
          release();
          remaining--;
          untilNext = intervalMinSeconds + drawShare(random) * (intervalMaxSeconds - intervalMinSeconds);
        }
        // A long tick is split at each release, so a late frame has the same rhythm as many short
        // ones. With pauses of 0.2 s and three blocks waiting, 0.5 s becomes steps of 0.2, 0.2 and
        // 0.1, and each block falls only for the time after its own release.
        const step = remaining > 0 ? Math.min(left, untilNext) : left;
        untilNext = Math.max(0, untilNext - step);
        left -= step;
        advanceFlights(step);
      }
    },

    shiftColumns(offset, slide) {
      const [kept, lost]: [Flight[], Flight[]] = [[], []];
      for (const flight of flights) {
        flight.col += offset;
        // Measured against the width that cols() gives now, so the board must have its new width
        // before this call.
        (flight.col >= 0 && flight.col < settings.cols() ? kept : lost).push(flight);
      }
      flights = kept;
      for (const { object } of lost) settings.removeVisual(object);
      for (const { object, row, col } of kept) slide(object, row, col);
    },

    stop,

    capture: () => ({
      remaining,
      untilNext,
      falling: flights.map(({ type, col, row, elapsed, duration }) => ({
        type,
        col,
        row,
        elapsed,
        duration,
      })),
    }),

    restore(saved) {
      // Runs before the record is looked at, so restoring nothing leaves an empty rain.
      stop();
      if (!saved) return;
      remaining = Math.floor(clamp(saved.remaining, maxCount));
      untilNext = remaining > 0 ? clamp(saved.untilNext, intervalMaxSeconds) : 0;
      const types = settings.obstacleTypes();
      const inside = (at: number, end: number): boolean => Number.isInteger(at) && at >= 0 && at < end;
      for (const { type, col, row, elapsed, duration: savedDuration } of saved.falling ?? []) {
        if (!types.includes(type) || !inside(col, settings.cols()) || !inside(row, rows)) continue;
        // A missing or zero duration becomes 0.55 s, a negative one 0.01 s. The elapsed time is
        // then capped at it, so an overdue flight lands with the next tick that moves time on.
        const duration = Math.max(SHORTEST_FALL_SECONDS, Number(savedDuration) || FALL_SECONDS);
        addFlight({ type, col, row, duration, elapsed: clamp(elapsed, duration) });
      }
    },

    forEachFallingVisual(visitor) {
      for (const { object, type, col, row, elapsed, duration } of flights) {
        const height = settings.cellPos(row, col).y - settings.cellPos(START_ROW, col).y;
        // The speed that belongs to the squared fall: twice the height times the elapsed time,
        // divided by the duration squared. It is 0 at the start and greatest at the landing.
        visitor(object, type, (2 * height * Math.min(1, elapsed / duration)) / duration);
      }
    },
  };
}
