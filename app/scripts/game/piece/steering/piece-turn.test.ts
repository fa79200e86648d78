/*
 * Checks how a falling piece comes into play and what happens between its landing and the next
 * one. Each test draws a board as text, whose last line is the floor at row 13, and replaces
 * single ports of the bench where it needs a certain answer. The spawn tests fill in the next
 * choice, call `spawnBlock` and read the piece, the forecast and the recorded calls. The turn
 * tests call the turn end directly or let time pass until the piece locks, then compare the grid.
 * The last test clears a board that holds a spawned piece.
 */
import { Object3D } from 'three';
import { describe, expect, it } from 'vitest';
import {
  ANVIL_TYPE,
  BOARD_FLIP_TYPE,
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  MISTERY_TYPE,
} from '../../../rules/block-table';
import { slotX, slotY } from '../../../rules/slot-center';
import { drawnCell, expectBoard } from '../../board/board-drawing.fixture';
import { createActivePieceLifecycle } from '../active-piece-lifecycle';
import { pieceBench } from '../piece.fixture';

const EMPTY = '. . . . .';

describe('a new piece', () => {
  it('enters small at the top of the middle column, with its preview hidden', () => {
    const bench = pieceBench(EMPTY);
    Object.assign(bench.next, { type: 3, lucky: true });
    expect(bench.spawnBlock()).toBe(true);
    const { piece } = bench;
    expect(piece).toMatchObject({ type: 3, lucky: true, row: 0, col: 2, vy: slotY(0), spawnAge: 0 });
    expect(piece.obj.position.toArray()).toEqual([slotX(2, 5), slotY(0), 0]);
    expect(piece.obj.scale.x).toBe(0.18);
    const ghost = bench.rules.gameBoard.ghostObj;
    // Both objects must be in the scene, the piece before its preview, and nothing else: the
    // hidden preview is added at spawn, not when it is first shown.
    expect([ghost?.visible, [...bench.scene]]).toEqual([false, [piece.obj, ghost]]);
  });

  it.each([true, false])('shows its luck: %s', (lucky) => {
    const bench = pieceBench(EMPTY);
    Object.assign(bench.next, { type: 3, lucky });
    bench.spawnBlock();
    expect(Boolean(bench.piece.obj.userData.luckyGlow)).toBe(lucky);
  });

  // The fields are what the spawn adds to the choice. A whole brick takes two hits and a damaged
  // one starts at 1, with or without a reward inside. A mystery piece without a target gets 6,
  // while a target that came with the choice, here 2, is kept.
  it.each([
    [ANVIL_TYPE, {}, { anvilStrength: 1 }],
    [BRICK_BLOCK_TYPE, { hiddenRewardType: null }, { kind: 'brick', resistance: 2 }],
    [BRICK_DAMAGED_BLOCK_TYPE, { hiddenRewardType: 27 }, { kind: 'brick', resistance: 1 }],
    [MISTERY_TYPE, {}, { mysteryTargetType: 6 }],
    [MISTERY_TYPE, { mysteryTargetType: 2 }, { mysteryTargetType: 2 }],
  ])('of type %d with %j carries %j', (type, details, fields) => {
    const bench = pieceBench(EMPTY);
    Object.assign(bench.next, { type, details });
    bench.spawnBlock();
    expect(bench.piece).toMatchObject({ type, ...details, ...fields });
  });

  it('has the colour of its bricks all over, and so has its preview', () => {
    // The stub writes the brick colour into the object's name, so the test can read which colour
    // each of the two builders was given. A missing colour would leave the name empty.
    const paint = (_type: number, { brickColor = '' }: { brickColor?: string | null } = {}) =>
      Object.assign(new Object3D(), { name: brickColor });
    const bench = pieceBench(EMPTY, { ports: { createBlockGroup: paint, createGhostGroup: paint } });
    Object.assign(bench.next, { type: BRICK_BLOCK_TYPE, details: { brickColor: 'navy' } });
    bench.spawnBlock();
    expect([bench.piece.obj.name, bench.rules.gameBoard.ghostObj?.name]).toEqual(['navy', 'navy']);
  });

  // 60000 is an allowed interval and passes unchanged. 45000 is none of the three allowed ones and
  // ends as 30000.
  it.each([
    [60000, 60000],
    [45000, 30000],
  ])('that turns the board each %d ms gets a clock of %d ms', (boardFlipIntervalMs, clock) => {
    const bench = pieceBench(EMPTY);
    Object.assign(bench.next, { type: BOARD_FLIP_TYPE, details: { boardFlipIntervalMs } });
    bench.spawnBlock();
    expect(bench.piece.obj.userData.boardFlipIntervalMs).toBe(clock);
  });

  // The board already holds a flip block, so the choice is replaced as a whole: neither its luck
  // nor its interval may stick to the ordinary piece.
  it('is an ordinary one instead of a second that turns the board', () => {
    const bench = pieceBench('Fl . . . .');
    Object.assign(bench.next, {
      type: BOARD_FLIP_TYPE,
      lucky: true,
      details: { boardFlipIntervalMs: 30000 },
    });
    bench.spawnBlock();
    expect(bench.piece).toMatchObject({ type: 5, lucky: false });
    expect(bench.piece.boardFlipIntervalMs).toBeUndefined();
  });

  // The forecast is 1, then 2 and 3. Spawning uses up 1, makes the lucky 2 the next choice and
  // refills the far end with the generated 9, which leaves 3 and 9. Types and details sit in two
  // parallel queues, so both must shift together; the 3 has an empty record to hold its place.
  it('moves the forecast on by one', () => {
    const bench = pieceBench(EMPTY, { generated: [{ type: 9, lucky: false, brickColor: 'red' }] });
    bench.next.type = 1;
    bench.next.pushLookaheadChoice({ type: 2, lucky: true });
    bench.next.pushLookaheadChoice({ type: 3, lucky: false });
    bench.spawnBlock();
    expect([bench.piece.type, bench.next.type, bench.next.lucky]).toEqual([1, 2, true]);
    expect(bench.cards.lookaheadQueue).toEqual([3, 9]);
    expect(bench.cards.lookaheadDetailsQueue).toEqual([{}, { brickColor: 'red' }]);
  });

  // A direction held through the spawn moves the piece at once, from column 2 to 1.
  it('obeys the keys that are still held, and remembers no blocked move from them', () => {
    const free = pieceBench(EMPTY);
    free.held.direction = -1;
    free.spawnBlock();
    expect([free.piece.col, free.calls.includes('hold -1')]).toEqual([1, true]);

    const blocked = pieceBench('. . . . .');
    // Column 1 is filled over all 14 rows, so the held move fails in the spawn row. It must not
    // stay buffered, or the piece would slip left later without a fresh press.
    for (let row = 0; row < 14; row++) blocked.rules.gameBoard.grid[row][1] = drawnCell('a');
    blocked.held.direction = -1;
    blocked.spawnBlock();
    expect([blocked.piece.col, blocked._horizontalMotionState.bufferedDir]).toEqual([2, 0]);
  });

  // A refused spawn reports the completion and returns false before anything else is recorded. The
  // demo ignores the won level and gets its piece.
  it('does not come once the level is won, except in the demo', () => {
    const bench = pieceBench(EMPTY, { ports: { missionsComplete: () => true } });
    expect(bench.spawnBlock()).toBe(false);
    expect(bench.calls).toEqual(['complete spawn']);
    bench.modes.demo = true;
    expect(bench.spawnBlock()).toBe(true);
  });

  // Fourteen lines of one cell make a board with a single full column. The spawn fails, yet the
  // choice was already used up: `next` holds the generated 8 when the game over is reported.
  it('ends the game when its column is full to the top; the next choice has moved on by then', () => {
    const bench = pieceBench(Array(14).fill('a').join('\n'), { generated: [{ type: 8, lucky: false }] });
    expect(bench.spawnBlock()).toBe(false);
    expect([bench.calls, bench.next.type]).toEqual([['game over'], 8]);
  });
});

describe('the end of a turn', () => {
  // The cell hangs in row 12 over an empty floor. The first call spends the turn on letting it
  // fall to row 13 and clears the flag; without that reset the second call could not go on to
  // bring a piece.
  it('lets the board fall first when the piece took an item', () => {
    const bench = pieceBench('a . .\n. . .');
    bench._pieceTurnController.markBoardItemCollected();
    bench.finishTurnWithLavaHeatOrSpawn();
    const { gameBoard, boardLevelState } = bench.rules;
    expect([gameBoard.current, gameBoard.grid[13][0]?.type]).toEqual([null, 0]);
    expect(boardLevelState.resolvingCombo).toBeTruthy();
    expect(bench._pieceTurnController.boardItemCollectedThisTurn).toBe(false);
    bench.finishTurnWithLavaHeatOrSpawn();
    expect(bench.piece.row).toBe(0);
  });

  // 0.29 and 0.02 seconds add up to 0.31, just past the 0.3 at which a resting piece lands. The
  // sideways step therefore doesn't restart the timer, and the cell that lay on the piece has to
  // come down in the same landing.
  it('lets down what lay on a piece that slipped out below and landed at once', () => {
    const bench = pieceBench('a . .\n. . .', { piece: 'b', row: 13 });
    bench.fallFor(0.29);
    bench.moveRight();
    bench.fallFor(0.02);
    const { gameBoard, boardLevelState } = bench.rules;
    expectBoard(gameBoard.grid, "a b' .");
    expect(gameBoard.current).toBeNull();
    expect(boardLevelState.resolvingCombo).toBeTruthy();
  });

  // No item is marked as taken here. In co-op the ground can vanish without this player's doing,
  // so the turn end still has to look for hanging cells.
  it('lets down what a co-op player has cleared the ground from under', () => {
    const bench = pieceBench('a . .\n. . .');
    bench.modes.coop = true;
    bench.finishTurnWithLavaHeatOrSpawn();
    expectBoard(bench.rules.gameBoard.grid, 'a . .');
  });

  // While the piece stands under the upper cell it counts as support, and the first refresh
  // changes nothing. Setting the column to 2 takes that support away, so the next refresh drops
  // the cell beside its equal. After the piece has landed, the pair is gone and the piece alone is
  // left.
  it('links what has followed the piece down since its support went away', () => {
    const bench = pieceBench('a . .\n. a .', { piece: 'b', row: 13 });
    const { rules, piece, _refreshPushGravity } = bench;
    const { grid } = rules.gameBoard;
    _refreshPushGravity();
    expectBoard(grid, 'a . .\n. a .');
    piece.col = 2;
    _refreshPushGravity();
    expectBoard(grid, 'a a .');
    for (let frames = 0; frames < 60; frames++) rules.frame();
    bench.fallFor(0.31);
    for (let frames = 0; frames < 60; frames++) rules.frame();
    expectBoard(grid, ". . b'");
  });

  // The cell in row 12 rests on a piece still in play. Were it counted as unfinished business, the
  // false here would be true and the turn end would keep waiting; it is taken up when the piece
  // lands after 0.31 seconds.
  it('leaves what a piece in play carries to its landing, so that a cascade beside it can end', () => {
    const bench = pieceBench('a . .\n. . .', { piece: 'b', row: 13 });
    bench._refreshPushGravity();
    expect(bench._resolveTurnEndBoardEffects()).toBe(false);
    bench.fallFor(0.31);
    expect(bench.rules.gameBoard.current).toBeNull();
    expect(bench.rules.boardLevelState.resolvingCombo).toBeTruthy();
  });

  // True means that the board is still busy. Before it settles, the pending reward makes the turn
  // wait but isn't released. Once settled, it is released once, and the answer stays true because
  // the release itself gives the board new work.
  it('waits with rewards until the board has come to rest', () => {
    let settled = false;
    let released = 0;
    const bench = pieceBench(EMPTY, {
      ports: {
        boardGravitySettledReady: () => settled,
        _releasePendingSecretRewards: () => ++released > 0,
        _secretRewardsNeedResolution: () => true,
      },
    });
    bench.rules.boardLevelState.secretState.pendingRewards.push({ col: 1, type: 27 });
    expect([bench._resolveTurnEndBoardEffects(), released]).toEqual([true, 0]);
    settled = true;
    expect([bench._resolveTurnEndBoardEffects(), released]).toEqual([true, 1]);
  });

  // A stopped game answers undefined, neither busy nor done. A hazard that reports true takes over
  // the turn, so the spawn is skipped although the game runs.
  it('brings no piece when the game has stopped or a hazard owns it', () => {
    const stopped = pieceBench(EMPTY);
    stopped.modes.running = false;
    stopped.finishTurnWithLavaHeatOrSpawn();
    expect(stopped._resolveTurnEndBoardEffects()).toBeUndefined();
    const struck = pieceBench(EMPTY, { ports: { _applyPendingSurvivalHazard: () => true } });
    struck.finishTurnWithLavaHeatOrSpawn();
    expect([stopped.rules.gameBoard.current, struck.rules.gameBoard.current]).toEqual([null, null]);
  });
});

// `removeObject` merely records here, so the scene still lists the piece and its preview for
// comparison. The second `clear` finds both references null and removes nothing twice, but it
// releases the blast overlay again, hence the count of 2.
it('leaves nothing of the piece when a game is cleared', () => {
  const bench = pieceBench(EMPTY);
  bench.spawnBlock();
  let released = 0;
  const removed: unknown[] = [];
  const { clear } = createActivePieceLifecycle({
    board: bench.rules.gameBoard,
    gearFrontMesh: () => null,
    cancelGearAnimations: () => {},
    removeObject: (obj) => void removed.push(obj),
    bombBlastOverlay: { release: () => void released++ },
  });
  clear();
  clear();
  expect(removed).toEqual([...bench.scene]);
  expect([bench.rules.gameBoard.current, bench.rules.gameBoard.ghostObj, released]).toEqual([null, null, 2]);
});
