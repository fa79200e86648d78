import { describe, expect, it, vi } from 'vitest';
import { drawnBoard } from './board-drawing.fixture';
import type { MatchWaveOptions } from './matching/match-wave';
import { createTransformResolutionSession, type TransformResolutionDeps } from './transform-resolution';
import type { CascadeState } from './types';

function session(drawing: string, deps: Partial<TransformResolutionDeps> = {}) {
  const waves: MatchWaveOptions['anchors'][] = [];
  const spawnBlock = vi.fn();
  const setResolvingCombo = vi.fn();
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
    newCascadeState: () => ({}) as CascadeState,
    processMatchWave({ anchors }) {
      waves.push(anchors);
      return 0;
    },
    cascadeWaveHadMatches: () => false,
    addCascadeWaveScore: nothing,
    applyGravity: () => false,
    playMatchSound: nothing,
    playLandSound: nothing,
    spawnBlock,
    ...deps,
  });
  return { transforms, waves, spawnBlock, setResolvingCombo };
}

describe('a joker that has changed', () => {
  it.each([
    ['the player', {}, 1],
    ['the board', { fromBoardResolution: true }, 0],
    ['the board at the end of a turn', { fromBoardResolution: true, spawnAfter: true }, 1],
  ])('without a match, started by %s', (_by, context, spawned) => {
    const { transforms, waves, spawnBlock } = session('a');
    transforms.completeJokerTransform({ row: 13, col: 0, context });
    expect(waves).toEqual([[{ row: 13, col: 0 }]]);
    expect(spawnBlock).toHaveBeenCalledTimes(spawned);
  });

  it('leaves the match to a reveal that still runs, which then covers the whole board', () => {
    const reveals = [{}];
    const { transforms, waves } = session('a', { mysteryReveals: () => reveals });
    transforms.completeJokerTransform({ row: 13, col: 0 });
    expect(waves).toEqual([]);
    reveals.pop();
    transforms.finishMysteryRevealContext({}, [{ row: 13, col: 0 }]);
    expect([waves, transforms.pendingFullBoardMatch]).toEqual([[null], false]);
  });

  it('starts a cascade when it matches', () => {
    const { transforms, setResolvingCombo, spawnBlock } = session('a', { cascadeWaveHadMatches: () => true });
    transforms.completeJokerTransform({ row: 13, col: 0 });
    expect([setResolvingCombo.mock.calls.length, spawnBlock.mock.calls.length]).toEqual([1, 0]);
  });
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
  expect(addCascadeWaveScore.mock.calls.map(([cascade]) => cascade === resolving)).toEqual([true, true]);
  expect(setResolvingCombo).not.toHaveBeenCalled();
});

describe('mystery blocks that have opened', () => {
  it('match where they were, or everywhere when nothing is left there', () => {
    const { transforms, waves } = session('a ? .');
    const cells = [0, 1, 2].map((col) => ({ row: 13, col }));
    transforms.finishMysteryRevealContext({}, cells);
    transforms.finishMysteryRevealContext({}, cells.slice(1));
    expect(waves).toEqual([[{ row: 13, col: 0 }], null]);
  });

  it('end the turn through an empty cascade when the board has to settle first', () => {
    const { transforms, setResolvingCombo, spawnBlock } = session('a');
    transforms.finishMysteryRevealContext({}, [], { forceGravity: true });
    expect([setResolvingCombo.mock.calls.length, spawnBlock.mock.calls.length]).toEqual([1, 0]);
    transforms.finishMysteryRevealContext();
    expect(spawnBlock).toHaveBeenCalledOnce();
  });
});
