import { Group } from 'three';
import { describe, expect, it, vi } from 'vitest';
import { createBoardSessionBench } from '../../../app/assemblies/board/board-session.fixture';
import type { AuthoredBoard } from '../../../campaign/campaign-data-types';
import { BLOCK_DEFS, BOARD_FLIP_TYPE, HOOK_TYPE } from '../../../rules/block-table';
import type { BoardExchangeSnapshot } from './board-exchange-model';

/** A player in a running match, with a piece falling. */
function player(cols: number, cells: AuthoredBoard) {
  const bench = createBoardSessionBench({ cells });
  // Handed over by reference, so a test can end the match later by changing `state` on this
  // object.
  const challenge = { state: 'started', match: {} };
  const gridVisuals = new Group();
  const returnCard = vi.fn();
  const parasite = new Group();
  const raindrop = new Group();
  // The flight skips objects without a parent, so both need one to be moved at all.
  new Group().add(parasite, raindrop);
  Object.assign(bench.ports, {
    _versusParasiteSession: { objects: () => [parasite] },
    _versusPieceRain: {
      forEachFallingVisual: (visit: (object: Group) => void) => visit(raindrop),
      stop: () => {},
    },
    window: { QuorravelActiveChallenge: challenge },
    gridVisuals,
    createGhostGroup: () => new Group(),
    // Tied to the live flag: once an exchange has frozen the game, this answers false as well.
    _versusWallAttackCanStart: () => bench.runMode.running,
    _boardFlipActive: () => false,
    _returnUnusedVersusAttackCard: returnCard,
  });
  bench.runMode.versus = true;
  // The width has to be set before the level starts, since the cells are laid out by it: column 0
  // stands at x = -3.5 with 8 columns and at -2 with 5.
  bench.dimensions.cols = cols;
  bench.startLevel();
  bench.spawn(2);
  // The cast hides a null, which `capture` may answer. Call it only while the board can be
  // captured.
  const capture = () => bench.session._versusBoardExchangeBoard.capture() as BoardExchangeSnapshot;
  return {
    ...bench,
    challenge,
    gridVisuals,
    returnCard,
    parasite,
    raindrop,
    capture,
    fly: bench.session.updateVersusBoardExchange,
  };
}

/**
 * Six cells of different sorts, all in the bottom row. The swap test counts these six, and other
 * tests address the statue at 13,1, the brick at 13,4 and the hole at 13,7 by place.
 */
const RICH: AuthoredBoard = {
  '13,0': 'lava',
  '13,1': 'cursed_statue',
  '13,2': { type: 'ice', hiddenReward: 'goldbag' },
  '13,3': 'steampunk_gear',
  '13,4': 'brick',
  '13,7': 'black_hole',
};

describe('board exchange', () => {
  it('swaps two boards of unlike width, cell for cell', () => {
    const ana = player(8, RICH);
    const ben = player(5, { '13,0': 'steel', '12,0': 'bomb' });
    const old = ana.session._versusBoardExchangeBoard.objects();

    // From here to the reply Ana is the waiting sender: play is frozen, but a frame of a whole
    // second moves nothing and answers false.
    const sent = ana.session._startVersusBoardExchangeSender('a1');
    expect([ana.fly(1), ana.runMode.running]).toEqual([false, false]);
    const { board } = ben.session._applyVersusBoardExchangeAttack('a1', sent) as {
      board: BoardExchangeSnapshot;
    };
    expect(ana.session._completeVersusBoardExchangeSender('a1', board)).toBe(true);
    // The first reply moved the phase from waiting to exit, so the same reply can't be taken
    // twice.
    expect(ana.session._completeVersusBoardExchangeSender('a1', board)).toBe(false);

    // 650 ms complete the exit, and the boards are swapped in that same frame. The new board
    // starts stretched to the old width, 8 / 5, and lies a full flight away: the wider board's 8
    // columns plus 5 cells of clearance make 13, to the right for a sender.
    ana.fly(0.65);
    expect(ana.gridVisuals.scale.x).toBeCloseTo(8 / 5);
    expect(ana.board.grid[13][0]?.obj.position.x).toBe(-2 + 13);
    ana.fly(0.82);
    ben.fly(0.65);
    ben.fly(0.82);

    // Compared with the snapshots that were sent, so each side must hold exactly what the other
    // gave away.
    expect(ana.capture().cells).toEqual(board.cells);
    expect(ben.capture().cells).toEqual(sent?.cells);
    expect(sent?.cells.flat().filter(Boolean)).toHaveLength(6);
    expect(ana.board.grid[13][0]?.obj.position.x).toBe(-2);
    expect([ana.dimensions.cols, ben.dimensions.cols]).toEqual([5, 8]);
    expect([ana.runMode.running, ben.runMode.running, ana.gridVisuals.scale.x]).toEqual([true, true, 1]);
    // An old object that still had a parent would stay in the scene under the new board.
    expect(old.filter((object) => object.parent)).toEqual([]);
  });

  it('takes a parasite along with its block, and the rain in the air', () => {
    const { session, board, fly, parasite, raindrop, capture } = player(8, RICH);
    const host = board.grid[13][4]!.obj;
    parasite.position.copy(host.position);
    session._applyVersusBoardExchangeAttack('a1', capture());
    // 400 of 650 ms is a progress of 0.615, cubed 0.233. Times 13 cells that is about 3 cells, to
    // the left for a receiver: the host goes from 0.5 to about -2.5.
    fly(0.4);
    expect(host.position.x).toBeLessThan(-1);
    expect(parasite.position.x).toBe(host.position.x);
    expect(raindrop.position.x).toBeLessThan(-1);
  });

  it('is seen only inside its frame while it flies, however narrow it is', () => {
    const { session, ports, capture, fly } = player(3, {});
    // 1450 px for a camera height of 14.5 makes 100 px per cell. Three columns take 300 of the
    // 1000 px and leave 350 on each side; five leave 250.
    const canvas = { clientWidth: 1000, clientHeight: 1450, style: { clipPath: '' } };
    Object.assign(ports, {
      CAM_H: 14.5,
      document: { getElementById: (id: string) => (id === 'game-canvas' ? canvas : null) },
    });
    const narrow = capture();
    // Two empty cells are added to every row, because the rows must be as long as `cols` says.
    const wide = { ...narrow, cols: 5, cells: narrow.cells.map((row) => [...row, null, null]) };
    // Reads the last inset of the clip path, and answers undefined when no such clip is set, as
    // after the landing.
    const sides = () => canvas.style.clipPath.match(/(\d+)px\)$/)?.[1];
    session._applyVersusBoardExchangeAttack('a1', wide);
    const seen = [sides()];
    for (const seconds of [0.65, 0.82]) {
      fly(seconds);
      seen.push(sides());
    }
    // A second exchange can start because the entry above has ended the first. It goes from five
    // columns to three, and the clip still leaves 250 at the swap, the inset of the wider board.
    session._applyVersusBoardExchangeAttack('a2', narrow);
    fly(0.65);
    expect([...seen, sides()]).toEqual(['350', '250', undefined, '250']);
  });

  it('breaks off a hook’s steal, whose loss would stay behind in the air', () => {
    const { session, board, ports } = player(8, { '12,0': 'hook', '13,0': 'lava' });
    const cancelled = vi.fn();
    Object.assign(ports, {
      _hookShieldView: { stageSteal: vi.fn() },
      _hudAwards: { stageHookSteal: cancelled },
    });
    const hook = board.grid[12][0]!;
    // Marks a steal in progress. Starting the exchange has to cancel it exactly once, for this
    // hook's object.
    hook._hookStealWaiting = true;
    session._startVersusBoardExchangeSender('a1');
    expect(cancelled).toHaveBeenCalledExactlyOnceWith('cancel', hook.obj, 0);
  });

  it('keeps a grown hole, and drops a fast fall, an invader’s marks and a hook’s wait for its loss', () => {
    const { session, board, capture } = player(8, RICH);
    const snapshot = capture();
    const core = snapshot.cells[13][7];
    // Used twice: at 12,7 with an owner, where it belongs to the hole, and at 12,0 without one,
    // where it must vanish.
    const segment = { kind: 'black_hole', fixed: true, _blackHoleSegment: true };
    Object.assign(snapshot.cells[12], { 7: { ...segment, _owner: [13, 7] }, 0: segment });
    const tied = { type: HOOK_TYPE, _versusInvasionOwnerId: 'eve', _hookStealWaiting: true };
    Object.assign(snapshot.cells[13], { 5: tied, 7: core });
    Object.assign(snapshot.holes[0], { size: 2, absorbed: 3, elapsedMs: 9000 });
    Object.assign(snapshot.current ?? {}, { fastDrop: true, vy: 3.25 });

    session._versusBoardExchangeBoard.replace(snapshot);
    expect(capture().holes).toEqual([{ owner: [13, 7], size: 2, absorbed: 3, elapsedMs: 9000 }]);
    // Identity matters here: the segment must point to the very block in the new grid, not to a
    // copy of the core.
    expect(board.grid[12][7]?._blackHoleOwner).toBe(board.grid[13][7]);
    expect(board.grid[12][0]).toBeNull();
    expect(capture().cells[13][5]).toEqual({ type: HOOK_TYPE });
    // The height comes back from `vy` as the object's y, while the fast fall is switched off.
    expect([board.current?.fastDrop, board.current?.obj.position.y]).toEqual([false, 3.25]);
  });

  it('shows the luck of the falling piece', () => {
    const { session, board, capture, ports } = player(6, {});
    const attachLuckyHalo = vi.fn();
    Object.assign(ports, { _blockVisuals: { attachLuckyHalo } });
    const snapshot = capture();
    Object.assign(snapshot.current ?? {}, { lucky: true });
    session._versusBoardExchangeBoard.replace(snapshot);
    expect(attachLuckyHalo).toHaveBeenCalledExactlyOnceWith(board.current?.obj);
  });

  it('shows a turned block turned', () => {
    const { session, board, capture, ports } = player(6, {});
    const turn = vi.fn();
    ports._setBlockVisualRotation = turn;
    const snapshot = capture();
    snapshot.cells[13][0] = { type: 1, _rotation: 180 };
    session._versusBoardExchangeBoard.replace(snapshot);
    // 180 degrees in the snapshot arrive as radians, hence `Math.PI`.
    expect(turn).toHaveBeenCalledExactlyOnceWith(board.grid[13][0]?.obj, expect.anything(), Math.PI);
  });

  it('keeps the clock of a flip block, lying or falling', () => {
    const { session, board, capture, ports } = player(6, {});
    // Gives each block group a clock function in its `userData`, for the lying block and the
    // falling one alike.
    ports.createBlockGroup = () => {
      const group = new Group();
      group.userData.updateBoardFlipClock = () => {};
      return group;
    };
    const time = { boardFlipIntervalMs: 90000, boardFlipRemainingMs: 1200 };
    const snapshot = capture();
    snapshot.cells[13][0] = { type: BOARD_FLIP_TYPE, ...time };
    Object.assign(snapshot.current ?? {}, { type: BOARD_FLIP_TYPE, ...time });
    session._versusBoardExchangeBoard.replace(snapshot);
    expect(board.grid[13][0]?.obj.userData).toMatchObject(time);
    // Captured once more, so the remaining time has to survive the way in and the way out.
    expect([capture().cells[13][0], capture().current]).toMatchObject([time, time]);
  });

  // Overwrites only the first cell of the top row and leaves the rest of the board valid, so the
  // refusal is due to that cell.
  const withCell = (cell: object) => (board: BoardExchangeSnapshot) => Object.assign(board.cells[0], [cell]);
  const fields = (count: number) => Object.fromEntries(Array.from({ length: count }, (_, i) => [`f${i}`, 1]));
  // Each entry spoils one thing. `type` and 32 more make 33 fields, while the last entry stays at
  // 31 per cell and fails by its sum. It fills columns 0 to 6 only, so the hole's core at 13,7
  // remains. `JSON.parse` is needed for `__proto__`: it makes an own field, where an object
  // literal would set the prototype.
  it.each<[string, (board: BoardExchangeSnapshot) => unknown]>([
    ['13 rows', (board) => Object.assign(board, { rows: 13 })],
    ['a short row', (board) => board.cells[3].pop()],
    ['an unknown type', withCell({ type: BLOCK_DEFS.length })],
    ['an anvil without a type', withCell({ kind: 'anvil' })],
    ['33 fields', withCell({ type: 1, ...fields(32) })],
    ['a prototype', withCell(JSON.parse('{"type":1,"__proto__":null}'))],
    ['a falling brick', (board) => Object.assign(board.current ?? {}, { type: -1 })],
    ['a hole that is none', (board) => Object.assign(board.holes[0], { owner: [13, 0] })],
    ['a late hole', (board) => Object.assign(board.holes[0], { elapsedMs: 30001 })],
    ['too much text', (board) => board.cells.map((row) => row.fill({ type: 1, ...fields(30) }, 0, 7))],
  ])('refuses a board with %s', (_, spoil) => {
    const { session, capture, runMode } = player(8, RICH);
    const board = capture();
    spoil(board);
    expect(session._applyVersusBoardExchangeAttack('a1', board)).toEqual({ busy: true });
    // The board is checked before play is frozen, so a refusal must not stop the game.
    expect(runMode.running).toBe(true);
  });

  it('waits until the board has turned and a curse has been cast', () => {
    const { session, board, ports } = player(8, RICH);
    const start = () => session._startVersusBoardExchangeSender('a1') !== null;
    ports._boardFlipActive = () => true;
    expect(start()).toBe(false);
    ports._boardFlipActive = () => false;
    const statue = board.grid[13][1]!;
    // Each flag is set alone and taken back, to show that either one is enough to block. The start
    // that succeeds has to come last, because it leaves an exchange open.
    for (const sign of ['_curseCasting', '_cursePending'] as const) {
      statue[sign] = true;
      expect(start()).toBe(false);
      statue[sign] = false;
    }
    expect(start()).toBe(true);
  });

  it.each([
    ['started', true],
    ['finished', false],
  ])('gives the card back once when nobody answers, in a %s match', (state, resumes) => {
    const { session, challenge, runMode, returnCard } = player(6, {});
    const board = session._startVersusBoardExchangeSender('a1');
    // While Ana waits for a reply she can't be a victim too: only one exchange fits at a time.
    expect(session._applyVersusBoardExchangeAttack('b1', board)).toEqual({ busy: true });
    challenge.state = state;
    session._restoreFailedVersusBoardExchange({ attackId: 'a1' });
    session._restoreFailedVersusBoardExchange({ attackId: 'a1' });
    // The second restore finds no exchange and returns no second card. The card comes back in a
    // finished match too, but play resumes only in one that is still on.
    expect([returnCard.mock.calls, runMode.running]).toEqual([[['vs_board_exchange']], resumes]);
  });
});
