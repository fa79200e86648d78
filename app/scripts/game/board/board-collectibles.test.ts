/*
 * Tests the pickup of board items with a one-column board and stubs that write each call down as
 * text. Comparing that list checks both which reward is given and that the item leaves the board
 * before it.
 */
import { Object3D } from 'three';
import { describe, expect, it } from 'vitest';
import { createBoardCollectibleController } from './board-collectibles';
import { drawnBoard } from './board-drawing.fixture';

/**
 * The single token lands in the lowest row, 13 of 0 to 13, at x 0 and y 7 - 13 - 0.5 = -6.5. That
 * is the source the awards below expect.
 */
function pickup(token: string, cellFields = {}, { goggles = false, pieceY = null as number | null } = {}) {
  const grid = drawnBoard(token);
  Object.assign(grid[13]?.[0] ?? {}, cellFields);
  const calls: string[] = [];
  const log =
    (name: string) =>
    (...args: unknown[]) => {
      calls.push(
        [name, ...args.map((arg) => (typeof arg === 'object' ? JSON.stringify(arg) : arg))].join(' '),
      );
    };
  const controller = createBoardCollectibleController({
    grid: () => grid,
    // The piece stays at x 0, so `pieceY` alone decides whether it touches the item; null means no
    // piece at all.
    current: () => (pieceY === null ? null : { obj: new Object3D() }),
    currentY: () => pieceY ?? 0,
    secretRewardSweptContact: (reward, _, player) =>
      Math.abs(reward.x - player.x) < 0.98 && Math.abs(reward.y - player.y) < 0.98,
    secretGogglesAvailable: () => goggles,
    // Drops the scene object, which would otherwise be written out as JSON in the list.
    removeSceneObject: () => log('remove')(),
    markBoardItemCollected: log('mark'),
    releaseSupport: log('release'),
    awardIceBoot: log('iceBoot'),
    awardPotion: log('potion'),
    awardEarthquake: log('earthquake'),
    awardBoardClear: log('boardClear'),
    awardSecretGoggles: log('goggles'),
    awardUpgradeCard: log('upgrade'),
    awardGoldBag: log('goldBag'),
    awardTreasureChest: log('chest'),
    awardHourglass: log('hourglass'),
    // Passes the type on without the source point, which keeps the expected text short.
    showTreasurePickup: (type) => log('pickup')(type),
    applyInfernoCard: log('inferno'),
  });
  return { controller, grid, calls };
}

describe('collecting an item', () => {
  it.each([
    ['Ib', ['iceBoot {"source":{"x":0,"y":-6.5}}']],
    ['Po', ['potion {"source":{"x":0,"y":-6.5}}']],
    ['Cu', ['upgrade {"source":{"x":0,"y":-6.5}}']],
    ['Gb', ['goldBag 13 0', 'pickup 27']],
    ['C3', ['chest 30 13 0', 'pickup 30']],
    ['H2', ['hourglass 42 13 0', 'pickup 42']],
  ])('awards %s after letting go of what stood on it', (token, awards) => {
    const { controller, grid, calls } = pickup(token);
    expect(controller.collect(13, 0)).toBe(true);
    expect(grid[13]?.[0]).toBeNull();
    expect(calls).toEqual(['remove', 'mark', 'release 13 0', ...awards]);
  });

  it('applies the card that a boss reward carries', () => {
    const { controller, calls } = pickup('Cu', { _infernoCardId: 'luck_1' });
    controller.collect(13, 0);
    expect(calls.at(-1)).toBe('inferno luck_1');
  });

  // The goggles stay because `goggles` is false by default, and the brick because its gold bag is
  // hidden inside. Row 20 lies outside the board.
  it.each(['a', 'S', '#(Gb)', 'Gg', '.'])('leaves %s', (token) => {
    const { controller, calls } = pickup(token);
    expect(controller.collect(13, 0)).toBe(false);
    expect(controller.collect(20, 3)).toBe(false);
    expect(calls).toEqual([]);
  });

  // With the item at -6.5, a piece at 2 is 8.5 away and misses; one at -5.9 is 0.6 away, under the
  // 0.98 limit. A confirmed touch needs no piece.
  it('takes a falling reward only where it touches the piece', () => {
    const falling = { _secretRewardFallCellsPerSecond: 3 };
    expect(pickup('Gb', falling).controller.collect(13, 0)).toBe(false);
    expect(pickup('Gb', falling, { pieceY: 2 }).controller.collect(13, 0)).toBe(false);
    expect(pickup('Gb', falling, { pieceY: -5.9 }).controller.collect(13, 0)).toBe(true);
    expect(pickup('Gb', falling).controller.collect(13, 0, { touchConfirmed: true })).toBe(true);
  });
});
