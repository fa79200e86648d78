/*
 * Exercises the lethality rule, the death sequence, the potion counter and the shield retention of
 * skulls without a running game. Boards and cells are drawn from short strings, and the
 * dependencies are stubs that note their calls or the faces they set. The later expectations of a
 * test often rest on state that its earlier calls have left behind.
 */
import { Object3D } from 'three';
import { describe, expect, it, vi } from 'vitest';
import { drawnBoard, drawnCell } from '../board/board-drawing.fixture';
import type { BoardCell } from '../board/types';
import { createSkullDeathSequence, type SkullDeathSequenceDeps } from './skull/death-sequence';
import { isSkullLethalVictim } from './skull/lethality';
import { createSkullPotionProgress } from './skull/potion-progress';
import { createSkullShieldRetention } from './skull/shield-retention';

it.each([
  ['a', true],
  ['B', true],
  ['An', true],
  ['=', true],
  ['S>', true],
  ['S', false],
  ['Po', false],
  ['H1', false],
  ['C4', false],
  ['P', false],
  ['J', false],
])('%s on a skull: the game is over is %s', (drawing, isLethal) => {
  // The skull below is unturned, so S on S shares its rotation and is borne, while S> differs in
  // rotation and ends the game.
  expect(isSkullLethalVictim(drawnCell(drawing), drawnCell('S'))).toBe(isLethal);
});

describe('death on a skull', () => {
  function death(overrides: Partial<SkullDeathSequenceDeps> = {}) {
    // Holds the names of the called dependencies in order, so a test can check the sequence as
    // well as the fact of a call.
    const calls: string[] = [];
    const note = (name: string) => () => void calls.push(name);
    const sequence = createSkullDeathSequence({
      canStart: () => true,
      tryAutoPotionRescue: () => false,
      cancelDeathFlowForAutoPotion: note('cancel'),
      clearEarthquakeResolution: note('clear'),
      beginDefeat: note('defeat'),
      playDeathSound: note('sound'),
      showGameOver: note('game over'),
      ...overrides,
    });
    return { sequence, calls, skull: new Object3D() };
  }

  it('lets the skull swell for 0.6 s before the game is over', () => {
    const { sequence, calls, skull } = death();
    sequence.trigger(skull);
    // Half of 0.6 s is the peak: 1 + 0.25 * (1 - 0) = 1.25.
    sequence.update(0.3);
    expect(skull.scale.x).toBeCloseTo(1.25);
    expect(calls).toEqual(['clear', 'defeat', 'sound']);
    // The sum of 0.61 s passes the end and is capped at progress 1, which resets the scale and
    // drops the skull before the game over.
    sequence.update(0.31);
    expect([skull.scale.x, calls.at(-1), sequence.getObject()]).toEqual([1, 'game over', null]);
  });

  it('is over at once without a skull to show, and not at all when it may not start', () => {
    const unseen = death();
    unseen.sequence.trigger(null);
    expect(unseen.calls.at(-1)).toBe('game over');
    // The start check precedes every effect, so not even the clearing is noted.
    const refused = death({ canStart: () => false });
    refused.sequence.trigger(refused.skull);
    expect(refused.calls).toEqual([]);
  });

  it('can be turned by a potion, before it begins or while the skull swells', () => {
    const tryAutoPotionRescue = vi.fn(() => true);
    const early = death({ tryAutoPotionRescue });
    early.sequence.trigger(early.skull);
    // The clearing runs before the potion is tried, so it is noted although no defeat begins.
    expect([early.calls, early.sequence.getObject()]).toEqual([['clear'], null]);

    // Only the next attempt fails, which lets the first trigger start the pulse; the second
    // trigger then finds the potion and calls the cancel dependency.
    tryAutoPotionRescue.mockReturnValueOnce(false);
    const late = death({ tryAutoPotionRescue });
    late.sequence.trigger(late.skull);
    late.sequence.trigger(late.skull);
    expect(late.calls.at(-1)).toBe('cancel');
    // The stub for cancelling only takes a note, so the pulse must be ended by hand here before
    // the update can prove that nothing follows.
    late.sequence.cancel();
    late.sequence.update(1);
    expect(late.calls).not.toContain('game over');
  });
});

it('every third link of skulls brings a potion', () => {
  const progress = createSkullPotionProgress();
  const potionAt: number[] = [];
  for (let link = 1; link <= 9; link++) {
    // Each call counts a link, so it may stand only once per round. Link 3 meets target 3, then
    // the target moves to 6.
    if (progress.link() < progress.target) continue;
    potionAt.push(link);
    progress.advance();
  }
  expect(potionAt).toEqual([3, 6, 9]);
});

describe('a skull whose shield has ended', () => {
  function shields(drawing: string) {
    const grid = drawnBoard(drawing);
    const faces = new Map<BoardCell, string>();
    const retention = createSkullShieldRetention({
      grid: () => grid,
      setTexture: (skull, face) => void faces.set(skull, face),
      normalTexture: () => 'bare',
      shieldTexture: () => 'shield',
    });
    // The last line of a drawing lies in row 13, so the cover of this skull is in row 12.
    return { grid, faces, retention, skull: grid[13][0]! };
  }

  it('stays harmless under the very block that lay on it', () => {
    const { grid, faces, retention, skull } = shields('a . .\nS . S');
    retention.expire();
    expect([retention.isProtected(skull), retention.isProtectedObject(grid[13][2]!.obj)]).toEqual([
      true,
      false,
    ]);
    // Another block in the same slot is not the one remembered, so the query itself drops the
    // shield and sets the bare face checked below.
    grid[12][0] = drawnCell('b');
    expect(retention.isProtectedObject(skull.obj)).toBe(false);
    expect(faces.get(skull)).toBe('bare');
  });

  it('stays harmless after a turn of the board under any block, wherever it moves', () => {
    const { grid, retention, skull } = shields('a . .\nS . .');
    retention.retainCovered({ untilUncovered: true });
    grid[13][2] = skull;
    grid[13][0] = null;
    grid[12][2] = drawnCell('b');
    // The snapshot looks for the moved skull first, hence column 2 instead of 0.
    expect(retention.snapshot()).toEqual([{ row: 13, col: 2, untilUncovered: true }]);
    grid[12][2] = null;
    expect(retention.isProtected(skull)).toBe(false);
  });

  it('comes back from a saved game where a covered skull still lies', () => {
    const { retention, skull } = shields('a . b\nS S c');
    retention.restore([
      { row: 13, col: 0 },
      { row: 13, col: 1 },
      { row: 13, col: 2, untilUncovered: true },
      { row: 99, col: 0 },
    ]);
    // Only the first entry survives: column 1 has a skull without cover, column 2 holds no skull,
    // and row 99 is off the board.
    expect(retention.snapshot()).toEqual([{ row: 13, col: 0 }]);
    expect(retention.isProtected(skull)).toBe(true);
    retention.activate();
    expect(retention.snapshot()).toEqual([]);
  });
});
