/*
 * Checks the order of a board reset and what it leaves in the scene. A proxy stands in for the
 * owners and notes their calls, while a few real members supply the grid, the scene and the
 * pieces.
 */
import { Object3D } from 'three';
import { describe, expect, it } from 'vitest';
import { drawnBoard, drawnCell } from './board-drawing.fixture';
import { type BoardResetDeps, createBoardResetController } from './board-reset';

/** Stands for every owner: calls are noted by their path, such as `attacks.wall`. */
function recorder(calls: string[], path: string[] = []): unknown {
  // The target is a function so that the proxy can be called as well as read; each property read
  // extends the path.
  return new Proxy(() => {}, {
    get: (_, name) => recorder(calls, [...path, String(name)]),
    apply: () => {
      calls.push(path.join('.'));
    },
  });
}

describe('board reset', () => {
  it('leaves only the pieces in play on the scene, after every owner has let go', () => {
    const calls: string[] = [];
    const scene = new Object3D();
    const grid = drawnBoard('a # Gb');
    for (const cell of grid[13] ?? []) if (cell) scene.add(cell.obj);
    const [piece, ghost, peer, orphan] = ['a', 'b', 'c', 'd'].map(
      (token) => drawnCell(token).obj,
    ) as Object3D[];
    const scenery = new Object3D();
    // `scenery` has no block type in its user data, which is why it stays although nobody retains
    // it.
    scene.add(piece as Object3D, ghost as Object3D, orphan as Object3D, peer as Object3D, scenery);
    const owners = recorder(calls) as BoardResetDeps;
    const own: Partial<BoardResetDeps> = {
      document: { getElementById: () => null },
      grid: () => grid,
      scene: () => scene,
      current: () => ({ obj: piece as Object3D }),
      ghost: () => ghost,
      peer: () => ({ obj: peer as Object3D }),
      removeSceneObject: (object) => {
        calls.push('removed');
        object.removeFromParent();
      },
    };
    // Members of `own` come first; the rest fall through to the recorder.
    const deps = new Proxy(owners, {
      get: (target, name) => own[name as keyof BoardResetDeps] ?? target[name as keyof BoardResetDeps],
    });
    createBoardResetController(deps).reset();

    expect(scene.children).toEqual([piece, ghost, peer, scenery]);
    const firstRemoval = calls.indexOf('removed');
    // Four removals: the three cells of the drawing and the orphan.
    expect(calls.slice(firstRemoval)).toEqual([
      ...new Array(4).fill('removed'),
      'replaceGrid',
      'environmentTextures.release',
    ]);
    expect(calls[firstRemoval - 1]).toBe('hudAwards.clearHookStealState');
  });
});
