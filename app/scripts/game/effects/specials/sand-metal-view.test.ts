/*
 * Drives the conversion effects through their public interface on a bare scene graph, without a
 * renderer. setup supplies the scene, a list of removed objects, and play, which steps update in
 * fixed frames. The checks look at object poses, removals and callbacks at chosen moments of a
 * pour or burst.
 */
import { Mesh, MeshBasicMaterial, Object3D, PlaneGeometry } from 'three';
import { describe, expect, it, vi } from 'vitest';
import { createMaterialConversionFx } from './sand-metal-view';

const FRAME = 1 / 60;

function setup() {
  const scene = new Object3D();
  const removed: Object3D[] = [];
  const fx = createMaterialConversionFx({
    scene: () => scene,
    cellPos: (row, col) => ({ x: col, y: -row }),
    removeSceneObject(obj) {
      obj.removeFromParent();
      removed.push(obj);
    },
  });
  // All blocks use this one geometry, so a cut made in place would show up in the others too.
  const sharedFace = new PlaneGeometry(0.98, 0.98);
  const block = (y: number) => {
    const obj = new Object3D();
    obj.add(new Mesh(sharedFace, new MeshBasicMaterial()));
    obj.position.set(0, y, 0);
    scene.add(obj);
    return obj;
  };
  const play = (seconds: number) => {
    // Rounds up to whole frames, so it may run up to one frame longer than asked.
    for (let left = seconds; left > 0; left -= FRAME) fx.update(FRAME);
  };
  return { scene, removed, fx, sharedFace, block, play };
}

describe('a pour', () => {
  it.each(['spawnSand', 'spawnMetal'] as const)('%s sinks the piece and raises the obstacle', (spawn) => {
    const { scene, removed, fx, sharedFace, block, play } = setup();
    const [piece, covered, obstacle] = [block(0), block(-1), block(-1)];
    const onComplete = vi.fn();
    expect(fx[spawn](0, 1, 0, piece, obstacle, { coveredObj: covered, onComplete })).toBe(true);
    // The first pose is set by the spawn itself, before any update: a share of 0.02 lowers the
    // obstacle by 0.49 * 0.98.
    expect([obstacle.scale.y, obstacle.position.y]).toEqual([0.02, -1 - 0.49 * 0.98]);

    play(0.4);
    const face = piece.children[0] as Mesh;
    // Positions are packed as x, y, z, so a remainder of 1 picks the heights.
    const heights = Array.from(face.geometry.attributes.position.array).filter((_, at) => at % 3 === 1);
    // The cut stays on the bottom edge of the piece's own slot.
    expect(piece.position.y + Math.min(...heights)).toBeCloseTo(-0.49);
    // Vertex 2 is a lower corner of the plane; its old height proves that the shared geometry
    // wasn't cut.
    expect(sharedFace.attributes.position.getY(2)).toBeCloseTo(-0.49);
    expect([fx.hasPour(), removed]).toEqual([true, []]);

    // At 0.8 s the progress is about 0.68: past the sinking and the filling, but before the end.
    play(0.4);
    expect([removed, piece.visible]).toEqual([[covered], false]);
    play(0.5);
    // The order matters here: the covered block goes during the pour, the piece only when it ends.
    expect(removed).toEqual([covered, piece]);
    expect([obstacle.scale.y, obstacle.position.y]).toEqual([1, -1]);
    expect([fx.hasPour(), fx.active(), onComplete.mock.calls.length]).toEqual([false, false, 1]);
    expect(scene.children).toEqual([obstacle]);
  });

  it('ends at once on clear, without its callback', () => {
    const { scene, fx, block, play } = setup();
    const [piece, covered, obstacle] = [block(0), block(-1), block(-1)];
    const onComplete = vi.fn();
    fx.spawnSand(0, 1, 0, piece, obstacle, { coveredObj: covered, onComplete });
    play(0.2);
    fx.clear();
    expect([scene.children, obstacle.scale.y, obstacle.position.y]).toEqual([[obstacle], 1, -1]);
    expect([fx.active(), onComplete.mock.calls.length]).toEqual([false, 0]);
  });

  it('starts nowhere but in a slot', () => {
    const { scene, fx } = setup();
    expect(fx.spawnSand(0.5, 1, 0)).toBe(false);
    expect([scene.children.length, fx.active()]).toEqual([0, false]);
  });

  it('goes on after it was set aside', () => {
    const { fx, play } = setup();
    fx.spawnMetal(0, 0, 0);
    // The snapshot is the live array. detach starts a new one instead of emptying it, so the
    // parked effect survives.
    const parked = fx.snapshot();
    fx.detach();
    expect(fx.hasPour()).toBe(false);
    fx.restore(parked);
    play(1.2);
    expect(fx.active()).toBe(false);
  });
});

it('bursts shortly over a cell, and its block stands at full size again', () => {
  const { scene, fx, block, play } = setup();
  const target = block(0);
  for (const [kind, converted, seconds] of [
    ['sand', true, 0.68],
    ['metal', true, 0.76],
    ['sand', false, 0.46],
  ] as const) {
    fx.spawnLegacy(0, 0, kind, target, { converted });
    expect([fx.active(), fx.hasPour()]).toEqual([true, false]);
    // Stops shortly before the expected duration and then passes it, which pins the length to
    // within a few frames.
    play(seconds - 0.05);
    expect(fx.active()).toBe(true);
    play(0.1);
    expect([scene.children, target.scale.y]).toEqual([[target], 1]);
  }
});
