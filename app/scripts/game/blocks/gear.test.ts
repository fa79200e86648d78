/*
 * Checks gears from the landing that they count to the finished turn of the block on them. Most
 * cases drop pieces into a far column through gearGame, then advance the animations by hand and
 * read counters, pending marks and angles. The falling piece has its own setup, with planted face
 * meshes whose rotation can be read. The last test pins the motion curves themselves.
 */
import { Mesh, Object3D } from 'three';
import { describe, expect, it } from 'vitest';
import { drawnCell, expectBoard } from '../board/board-drawing.fixture';
import type { BoardCell } from '../board/types';
import { blockLook } from '../render/block-look';
import { blockTurnOffset, gearTurnOffset, gearTwitch, turnLift } from './gear/motion';
import { type TurnsBenchOptions, turnsBench } from './turns.fixture';

const QUARTER = Math.PI / 2;
/**
 * Rounds to thousandths of a degree, so that floating-point noise does not break exact
 * comparisons.
 */
const degrees = (radians: number) => Math.round((radians * 180000) / Math.PI) / 1000;

/** A game in which blocks that link to nothing fall into the last column; the fifth may be another. */
function gearGame(drawing: string, fifth?: { type: number; col: number }, options: TurnsBenchOptions = {}) {
  const cols = drawing.split('\n')[0].split(' ').length;
  let pieces = 0;
  const game = turnsBench(drawing, {
    nextPiece() {
      pieces++;
      // Types 4 and 3 take turns, so neighbours in the last column differ and the stack does not
      // link.
      return pieces === 5 && fifth ? fifth : { type: 3 + (pieces % 2), col: cols - 1 };
    },
    ...options,
  });
  game.bench.spawnBlock();
  return {
    ...game,
    cellAt: (row: number, col: number) => game.grid()[row][col] as BoardCell,
    land(landings = 1) {
      for (let landing = 0; landing < landings; landing++) game.bench.dropPiece();
    },
  };
}

describe('a gear', () => {
  it('counts landings and turns what rests on it with the fifth', () => {
    const game = gearGame('a . .\n* . .');
    const gear = game.cellAt(13, 0);
    const modes = [1, 2, 3, 4, 5].map(() => {
      game.land();
      return [gear._gearTurnCount, game.gears.snapshot().map(({ mode, duration }) => [mode, duration])];
    });
    // Four landings twitch the gear, the fourth for longer; the fifth sets the count back to 0 and
    // starts the quarter turn.
    expect(modes).toEqual([
      [1, [['twitch', 0.26]]],
      [2, [['twitch', 0.26]]],
      [3, [['twitch', 0.26]]],
      [4, [['twitch', 0.34]]],
      [0, [['rotate', 0.62]]],
    ]);
    const block = game.cellAt(12, 0);
    const face = blockLook(block.obj).blockFrontMesh as Mesh;
    // Half of the 0.62 seconds: the block is lifted and marked as pending, but its orientation is
    // not yet changed.
    game.gears.update(0.31);
    expect([block._rotation, block._gearRotationPending]).toEqual([undefined, true]);
    expect(block.obj.position.y).toBeGreaterThan(-5.5);
    game.land();
    // A landing during the turn is not counted, so the count stays 0 until the turn is over.
    expect(gear._gearTurnCount).toBe(0);
    // Together 0.71 seconds, past the end: the angle is committed, the mark cleared and the block
    // back at its height.
    game.gears.update(0.4);
    expect([block._rotation, block._gearRotationPending, block.obj.position.y]).toEqual([
      90,
      undefined,
      -5.5,
    ]);
    expect(face.rotation.z).toBe(QUARTER);
    game.land();
    expect(gear._gearTurnCount).toBe(1);
  });

  it('starts anew with another block, and counts nothing under none', () => {
    const game = gearGame('a . .\n* * .');
    game.land(3);
    // Another block in the same slot restarts the count, so the fourth landing gives 1 and not 4.
    Object.assign(game.grid()[12], { 0: drawnCell('b') });
    game.land();
    expect([game.cellAt(13, 0)._gearTurnCount, game.cellAt(13, 1)._gearTurnCount]).toEqual([1, 0]);
  });

  it.each<[string, string, (game: ReturnType<typeof gearGame>) => void, number]>([
    ['turns no portal', 'P . .\n* . .', () => {}, 1],
    [
      'turns nothing while a card holds it',
      'a . .\n* . .',
      ({ bench }) => (bench.cardState.steampunkGearBlock = 1),
      0,
    ],
  ])('%s', (_, drawing, prepare, animations) => {
    const game = gearGame(drawing);
    prepare(game);
    game.land(4);
    // A whole second ends the twitches, so the list afterwards holds just what the fifth landing
    // started.
    game.gears.update(1);
    game.land();
    expect(game.gears.snapshot()).toHaveLength(animations);
    game.gears.update(1);
    expect([game.cellAt(12, 0)._rotation, game.cellAt(13, 0)._gearTurnCount]).toEqual([undefined, 0]);
  });

  it('leaves a block alone that the landing has just linked', () => {
    // The fifth piece lands on the block above the gear and links with it; the gear resets its
    // count but must not turn a block that is about to go.
    const game = gearGame('a . .\n* . .', { type: 0, col: 0 });
    game.land(5);
    expect(game.cellAt(13, 0)._gearTurnCount).toBe(0);
    expect(game.gears.snapshot().filter(({ mode }) => mode === 'rotate')).toEqual([]);
    expect(game.bench.score).toBe(0);
    // The link pays only as time passes, which is why the score was still 0 right after landing.
    game.play(1);
    expect(game.bench.score).toBeGreaterThan(0);
  });
});

describe('blocks turned by gears', () => {
  it.each([false, true])('link at their new angle once all have come to rest (headless: %s)', (headless) => {
    // The a on the left gear turns to 90 degrees and then matches the a above it, so it is
    // removed; the c turns beside it without a partner and stays.
    const game = gearGame('. a>- . .\n. a c .\n. * * .', undefined, { headless });
    const [left, right] = [game.cellAt(12, 1), game.cellAt(12, 2)];
    game.land(5);
    // Headless there is no motion to wait for, so no match is left pending; otherwise it waits for
    // the turns to end.
    const pending = headless ? 0 : 1;
    expect(game.bench.boardLevelState.pendingGearMatchResolutions.size).toBe(pending);
    if (!headless) expect(game.bench.score).toBe(0);
    game.play(0.7);
    expect(left._rotation).toBe(90);
    expect(game.bench.removed.has(left.obj)).toBe(true);
    expect(game.bench.removed.has(right.obj)).toBe(false);
  });

  it('link nothing in a game that has ended', () => {
    const game = gearGame('a> . .\n* . .');
    game.land(5);
    game.bench.runMode.running = false;
    // Read before the update, because the set is live and the finished turn empties it even though
    // the game is over.
    const { size } = game.bench.boardLevelState.pendingGearMatchResolutions;
    game.gears.update(1);
    expect([size, game.bench.boardLevelState.pendingGearMatchResolutions.size]).toEqual([1, 0]);
  });
});

describe('the turn of the falling piece', () => {
  function turningGame(drawing: string, piece = 'a') {
    const game = turnsBench(drawing, { piece, col: 2 });
    const falling = game.bench.gameBoard.current!;
    const face = new Mesh();
    // Planted so that the turn has a known mesh to move; the ghost gets one of its own below.
    blockLook(falling.obj).blockFrontMesh = face;
    const ghost = new Object3D();
    blockLook(ghost).blockFrontMesh = new Mesh();
    game.bench.gameBoard.ghostObj = ghost;
    return { ...game, falling, face, ghostFace: blockLook(ghost).blockFrontMesh as Mesh };
  }

  it.each([
    ['. . .', 'a', false],
    ['* . .', 'a', true],
    ['b> . .', 'a', true],
    ['P> . .', 'a', false],
    ['* . .', 'B', true],
    ['* . .', 'I', false],
  ])('on %s of %s: %s', (drawing, piece, allowed) => {
    const { policy } = turningGame(drawing, piece);
    expect([policy.canRotateCurrent(), policy.rotateCurrentClockwise()]).toEqual([allowed, allowed]);
  });

  it('counts at once, also for a drop before it is seen', () => {
    const game = turningGame('* . .');
    game.policy.rotateCurrentClockwise();
    game.policy.rotateCurrentClockwise();
    // Two presses add up to 180 degrees at once in the piece and its ghost, while the piece's own
    // face is still moving.
    expect([game.falling._rotation, game.ghostFace.rotation.z]).toEqual([180, 2 * QUARTER]);
    game.gears.update(0.1);
    expect(degrees(game.face.rotation.z)).toBeGreaterThan(90);
    // Dropped in mid-turn, the block lands with its final orientation and the face catches up
    // afterwards.
    game.bench.dropPiece();
    expectBoard(game.grid(), "* . av'");
    game.gears.update(0.3);
    expect(game.face.rotation.z).toBe(2 * QUARTER);
  });
});

it('gear and block swing past the quarter and come to rest on it', () => {
  const at = (t: number) => [gearTurnOffset(t), blockTurnOffset(t)].map(degrees);
  // The gear first swings back to -8 degrees and later overshoots to 95; the block has not moved
  // at 0.16 and overshoots to 93. Both end on exactly 90.
  expect([at(0.18)[0], at(0.8)[0], at(0.16)[1], at(0.84)[1], ...at(1)]).toEqual([-8, 95, 0, 93, 90, 90]);
  expect(turnLift(Math.PI / 4)).toBeCloseTo(0.14);
  // Twitches grow from landing to landing, which announces the coming turn.
  expect([1, 2, 3, 4].map((n) => degrees(gearTwitch(n).amplitude))).toEqual([4, 6.5, 9, 13]);
});
