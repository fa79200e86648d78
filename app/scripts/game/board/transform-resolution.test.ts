/*
 * Checks what follows once a joker has changed or mystery blocks have opened: which cells are
 * matched, whether a cascade starts or is joined, and who ends the turn. Each test builds a
 * session on a small drawn board, overrides the few dependencies it is about, and then reads the
 * recorded calls. The session keeps its pending full-board flag between calls, so in tests with
 * several calls their order is part of the case.
 */
import { describe, expect, it, vi } from 'vitest';
import type { FallingPiece } from '../piece/types';
import { drawnBoard } from './board-drawing.fixture';
import type { MatchWaveOptions } from './matching/match-wave';
import {
  createTransformResolutionSession,
  type JokerTransformContext,
  type TransformResolutionDeps,
} from './transform-resolution';
import type { CascadeState } from './types';

/**
 * By default the game runs with no falling piece, nothing else is transforming, no cascade
 * resolves, no wave matches and gravity moves nothing. Entries in `deps` replace these defaults
 * because they are spread last.
 */
function session(drawing: string, deps: Partial<TransformResolutionDeps> = {}) {
  // One entry for each wave: its anchor cells, or null when the wave covered the whole board.
  const waves: MatchWaveOptions['anchors'][] = [];
  const finishTurn = vi.fn();
  const setResolvingCombo = vi.fn();
  const setBoardIceAsyncResolution = vi.fn();
  const grid = drawnBoard(drawing);
  const nothing = () => {};
  const transforms = createTransformResolutionSession({
    grid: () => grid,
    current: () => null,
    running: () => true,
    mysteryReveals: () => [],
    jokerTransforms: () => [],
    pushedBoardCascade: () => null,
    setPushedBoardCascade: nothing,
    resolvingCombo: () => null,
    setResolvingCombo,
    setBoardIceAsyncResolution,
    newCascadeState: () => ({}) as CascadeState,
    // The gain of 0 doesn't decide whether a wave matched: that is up to `cascadeWaveHadMatches`,
    // which a test overrides to get a match.
    processMatchWave({ anchors }) {
      waves.push(anchors);
      return 0;
    },
    cascadeWaveHadMatches: () => false,
    addCascadeWaveScore: nothing,
    applyGravity: () => false,
    playMatchSound: nothing,
    playLandSound: nothing,
    finishTurnWithLavaHeatOrSpawn: finishTurn,
    ...deps,
  });
  return { transforms, waves, finishTurn, setResolvingCombo, setBoardIceAsyncResolution };
}

describe('a joker that has changed', () => {
  // The columns are who started the change, its context, how many times the turn must end, and a
  // cascade that already resolves. In the last row the player's own change would end the turn, but
  // the resolving cascade brings the next piece, so the count is 0.
  it.each<[string, JokerTransformContext, number, (CascadeState | null)?]>([
    ['the player', {}, 1],
    ['the board', { fromBoardResolution: true }, 0],
    ['the board at the end of a turn', { fromBoardResolution: true, spawnAfter: true }, 1],
    ['the player, beside a cascade that brings the next piece', {}, 0, {} as CascadeState],
  ])('without a match, started by %s', (_by, context, spawned, cascade = null) => {
    const { transforms, waves, finishTurn } = session('a', { resolvingCombo: () => cascade });
    transforms.completeJokerTransform({ row: 13, col: 0, context });
    expect(waves).toEqual([[{ row: 13, col: 0 }]]);
    expect(finishTurn).toHaveBeenCalledTimes(spawned);
  });

  it('leaves the match to a reveal that still runs, which then covers the whole board', () => {
    // The session asks for this array at each completion, so emptying it later counts as the end
    // of the reveal.
    const reveals = [{}];
    const { transforms, waves } = session('a', { mysteryReveals: () => reveals });
    transforms.completeJokerTransform({ row: 13, col: 0 });
    expect(waves).toEqual([]);
    reveals.pop();
    // The flag left by the joker outweighs the anchor given here, so the wave gets null. That same
    // wave clears the flag, hence the false.
    transforms.finishMysteryRevealContext({}, [{ row: 13, col: 0 }]);
    expect([waves, transforms.pendingFullBoardMatch]).toEqual([[null], false]);
  });

  it('starts a cascade when it matches', () => {
    const { transforms, setResolvingCombo, finishTurn } = session('a', { cascadeWaveHadMatches: () => true });
    transforms.completeJokerTransform({ row: 13, col: 0 });
    expect([setResolvingCombo.mock.calls.length, finishTurn.mock.calls.length]).toEqual([1, 0]);
  });
});

// `resolvingCombo` stays null because the setter is a mock, so both completions start a cascade of
// their own. With a falling piece each one switches the async resolution on, which gives two
// calls; without a piece there are none.
it.each([null, {} as FallingPiece])('a cascade goes on whether a piece falls or not: %o', (piece) => {
  const { transforms, setBoardIceAsyncResolution } = session('a', {
    current: () => piece,
    cascadeWaveHadMatches: () => true,
  });
  transforms.finishMysteryRevealContext({}, [{ row: 13, col: 0 }]);
  transforms.completeJokerTransform({ row: 13, col: 0 });
  expect(setBoardIceAsyncResolution.mock.calls).toEqual(piece ? [[true], [true]] : []);
});

it('what has changed joins the cascade that still resolves', () => {
  const resolving = {} as CascadeState;
  const addCascadeWaveScore = vi.fn();
  const { transforms, setResolvingCombo } = session('a', {
    resolvingCombo: () => resolving,
    cascadeWaveHadMatches: () => true,
    addCascadeWaveScore,
  });
  transforms.completeJokerTransform({ row: 13, col: 0 });
  transforms.finishMysteryRevealContext({}, [{ row: 13, col: 0 }]);
  // Compares by identity: a fresh cascade with equal contents would not do, as its points would
  // miss the chain that still resolves.
  expect(addCascadeWaveScore.mock.calls.map(([cascade]) => cascade === resolving)).toEqual([true, true]);
  expect(setResolvingCombo).not.toHaveBeenCalled();
});

describe('mystery blocks that have opened', () => {
  it('match where they were, or everywhere when nothing is left there', () => {
    const { transforms, waves } = session('a ? .');
    const cells = [0, 1, 2].map((col) => ({ row: 13, col }));
    // Of the three cells, column 1 is still a mystery block and column 2 is empty, so only column
    // 0 remains as an anchor. The second call leaves out column 0, nothing remains, and the wave
    // falls back to the whole board.
    transforms.finishMysteryRevealContext({}, cells);
    transforms.finishMysteryRevealContext({}, cells.slice(1));
    expect(waves).toEqual([[{ row: 13, col: 0 }], null]);
  });

  it('leave what has fallen beside a piece to its landing', () => {
    const { transforms } = session('a', { current: () => ({}) as FallingPiece, applyGravity: () => true });
    // Without `forceGravity` no gravity is applied, so nothing falls and the flag stays down. The
    // second call makes cells fall beside the piece and raises it after its own wave has found
    // nothing.
    transforms.finishMysteryRevealContext();
    expect(transforms.pendingFullBoardMatch).toBe(false);
    transforms.finishMysteryRevealContext({}, [], { forceGravity: true });
    expect(transforms.pendingFullBoardMatch).toBe(true);
  });

  it('end the turn through an empty cascade when the board has to settle first', () => {
    const { transforms, setResolvingCombo, finishTurn } = session('a');
    // With forced gravity the turn isn't ended directly: an empty cascade is set instead. The
    // second call needs no settling, and as the mocked setter left no cascade behind, it ends the
    // turn at once.
    transforms.finishMysteryRevealContext({}, [], { forceGravity: true });
    expect([setResolvingCombo.mock.calls.length, finishTurn.mock.calls.length]).toEqual([1, 0]);
    transforms.finishMysteryRevealContext();
    expect(finishTurn).toHaveBeenCalledOnce();
  });
});
