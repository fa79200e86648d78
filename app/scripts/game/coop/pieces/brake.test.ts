// @vitest-environment happy-dom
import { Vector3 } from 'three';
import { describe, expect, it } from 'vitest';
import type { FallingPiece } from '../../piece/types';
import { fallingPiece } from '../coop-player.fixture';
import { coopBrakeMultiplier, coopBrakeRemaining, spendCoopBrake } from './brake';
import { createCoopBrakeView } from './brake-view';

/** A braked frame at 2 cells a second, of which the piece falls the given share. */
function brake(piece: FallingPiece, delta: number, share = 1): number {
  // Kept before the move, because the payment is measured from the height lost.
  const fromY = piece.vy;
  const factor = coopBrakeMultiplier({ piece, active: true, held: true, normalSpeed: 2, delta });
  piece.vy -= 2 * factor * delta * share;
  spendCoopBrake(piece, fromY);
  return factor;
}

describe('the brake', () => {
  it('lasts for four cells of normal fall, in which the piece falls two', () => {
    const piece = fallingPiece({ vy: 6 });
    // 120 frames at 2 cells a second make 4 cells of normal fall, the whole reserve. At half speed
    // the piece falls 2 of them, from 6 to 4.
    for (let frame = 0; frame < 120; frame++) brake(piece, 1 / 60);
    expect(piece.vy).toBeCloseTo(4);
    // Items are evaluated in order, so the flag is read before the extra call, which finds no
    // reserve and answers the plain factor 1.
    expect([piece.coopBrakeRemaining, piece.coopBraking, brake(piece, 0.1)]).toEqual([0, false, 1]);
  });

  it.each([
    ['a fast drop', { fastDrop: true }, 0.5, 1, 1, 4],
    ['a query', {}, 0, 1, 0.5, 4],
    ['a piece at rest', {}, 0.5, 0, 0.5, 4],
    ['half the way', {}, 0.5, 0.5, 0.5, 3.5],
    ['a reserve that ends in the frame', { coopBrakeRemaining: 0.5 }, 0.5, 1, 0.75, 0],
  ])('charges %s rightly', (_name, fields, delta, share, factor, left) => {
    const piece = fallingPiece(fields);
    // For the reserve that ends early, 1 cell is wanted and 0.5 covered, so the factor is 1 - 0.5
    // * 0.5 = 0.75.
    expect([brake(piece, delta, share), coopBrakeRemaining(piece)]).toEqual([factor, left]);
  });

  it('shows one gauge, on the piece that is braked, until it has faded', () => {
    const view = createCoopBrakeView({ document });
    const [first, second] = [fallingPiece({ coopBrakeHeld: true }), fallingPiece({ coopBrakeHeld: true })];
    view.update(first, true, 0.075);
    const [gauge] = first.obj.children;
    expect(gauge).toMatchObject({ material: { opacity: 0.5 } });
    // The second piece starts again from opacity 0 and is full after two frames: 0.67, then 1.
    for (let frame = 0; frame < 2; frame++) view.update(second, true, 0.1);
    second.coopBrakeHeld = false;
    view.update(second, true, 0.1);
    expect(gauge.parent).toBe(second.obj);
    // The first released frame left about 0.33, so this one reaches 0 and detaches the sprite.
    view.update(second, true, 0.1);
    expect(gauge.parent).toBeNull();
  });

  it('keeps the gauge above a portal that spins', () => {
    const view = createCoopBrakeView({ document });
    const portal = fallingPiece({ coopBrakeHeld: true });
    for (const turns of [0.25, 0.5]) {
      portal.obj.rotation.z = turns * 2 * Math.PI;
      view.update(portal);
      // The offset is taken in world space, where the portal's turn and the gauge's counter-turn
      // must cancel out.
      const { x, y } = portal.obj.children[0].getWorldPosition(new Vector3()).sub(portal.obj.position);
      expect([x, y]).toEqual([expect.closeTo(0), expect.closeTo(0.78)]);
    }
  });
});
