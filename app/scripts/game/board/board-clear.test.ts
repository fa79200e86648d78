/*
 * Checks that a board clear removes blocks the player has placed, one row after another, on a
 * clock that the test moves. `clearing` builds the session around a mutable `state` and `world`,
 * so a test can pause the game, swap the grid or make work pending between passes. `start` takes
 * the first row with targets at once; each later row here needs another 300 ms of `update`, and
 * the session then lives on until the last break is over.
 */
import { describe, expect, it } from 'vitest';
import { type BoardClearGameState, createBoardClearRuntime } from './board-clear';
import { drawnBoard, drawnCell, expectBoard } from './board-drawing.fixture';
import { isRuntimeStructuralObstacleCell } from './cell-type';

const IDLE: Omit<BoardClearGameState, 'grid'> = {
  running: true,
  paused: false,
  pendingAdvance: null,
  waitingForSpace: false,
  pendingCascade: false,
  xpDialogOpen: false,
  xpRewardQueued: false,
  xpDialogClosing: false,
  jackpotRoundActive: false,
  jackpotSequenceActive: null,
  potionUsePending: null,
  inventoryExchangeActive: false,
  messActive: false,
  currentIceSlide: undefined,
  currentPortalAnim: undefined,
  materialConversionActive: false,
};

function clearing(drawing: string) {
  const state = { ...IDLE, grid: drawnBoard(drawing) };
  const world = { nowMs: 0, pending: false, sounds: 0 };
  const reported: string[][] = [];
  const { session } = createBoardClearRuntime({
    readState: () => state,
    isStructuralObstacleCell: isRuntimeStructuralObstacleCell,
    hasPendingBoardResolution: () => world.pending,
    removeJokerForObject: () => {},
    removeMysteryForObject: () => {},
    clearLavaHeatBeforeRemoval: () => {},
    killBlockEffect: () => {},
    coopCellChanges: { removing: (cells) => reported.push(cells.map(({ row, col }) => `${row},${col}`)) },
    playSound: () => {
      world.sounds++;
    },
    now: () => world.nowMs,
    breakDurationMs: 620,
  });
  // Moves the clock and the session by the same span, once in milliseconds and once in seconds.
  const pass = (ms: number) => {
    world.nowMs += ms;
    return session.update(ms / 1000);
  };
  return { state, world, session, pass, reported };
}

describe('board clear', () => {
  it('reports each row to a co-op partner', () => {
    const { state, session, pass, reported } = clearing('a . .\nb . c');
    // Drawn without the `'` mark, these cells would not be targets; `_dropped` makes them the
    // player's.
    for (const cell of state.grid.flat()) if (cell) cell._dropped = true;
    session.start();
    pass(300);
    expect(reported).toEqual([['12,0'], ['13,0', '13,2']]);
  });

  it('takes what the player has placed, a row at a time', () => {
    const { state, world, session, pass } = clearing(`
      a'  b'  .   #!'
      c   S'  I'  @
      d'  d'  An' ~
    `);
    expect(session.start()).toBe(true);
    expect(session.start()).toBe(false);
    expectBoard(
      state.grid,
      `
      .   .   .   #!'
      c   S'  I'  @
      d'  d'  An' ~
    `,
    );
    // The next row is due at exactly 300 ms: it still stands after 299 and is gone one later.
    expect(pass(299)).toBe(true);
    expect(state.grid[12]?.[1]).not.toBeNull();
    pass(1);
    expect(state.grid[12]?.[1]).toBeNull();
    // A piece that lands below the cleared row meanwhile goes with its row.
    const slots = state.grid[13];
    if (slots) slots[3] = drawnCell("e'");
    pass(300);
    expectBoard(
      state.grid,
      `
      . . .  #!'
      c . I' @
      . . .  .
    `,
    );
    expect(world.sounds).toBe(3);
    // The last break lasts 620 ms. The pass that reaches 620 still answers true, and the one after
    // it reports the end.
    expect([pass(619), pass(1), pass(1)]).toEqual([true, true, false]);
  });

  it('does not start without a target, nor while anything is under way', () => {
    expect(clearing("a b # I'").session.start()).toBe(false);
    const obstructions = Object.keys(IDLE).filter((flag) => flag !== 'running');
    for (const flag of obstructions) {
      const { state, session } = clearing("a'");
      // Nullable fields are set to true as well, since being set is what blocks the start.
      Object.assign(state, { [flag]: true });
      expect(session.start(), flag).toBe(false);
    }
    const { state, world, session } = clearing("a'");
    world.pending = true;
    expect(session.start()).toBe(false);
    world.pending = false;
    state.running = false;
    expect(session.start()).toBe(false);
  });

  it('waits through a pause and ends with its board', () => {
    const { state, session, pass } = clearing("a'\nb'");
    session.start();
    state.paused = true;
    expect(pass(5000)).toBe(false);
    state.paused = false;
    // The frame after the pause counts for its own length only.
    pass(100);
    // Had the 5000 ms of the pause counted, the 300 ms for the second row would be over and `b'`
    // gone.
    expectBoard(state.grid, "b'");
    const saved = session.state();
    // A replaced grid ends the session: the next pass leaves the new board untouched and drops the
    // state.
    state.grid = drawnBoard("c'");
    expect(pass(300)).toBe(false);
    expectBoard(state.grid, "c'");
    expect(session.state()).toBeNull();
    session.restore(saved);
    expect(session.state()).toBe(saved);
  });
});
