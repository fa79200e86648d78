/*
 * Plays bombs on small drawn boards and compares what is left, then checks blast reach, bomb
 * drought and earthquake queue directly. A drawing stands on the bottom of the board, with its
 * last line in row 13. Drought and queue get their thresholds and clock from the test, so no real
 * time passes.
 */
import { describe, expect, it } from 'vitest';
import { drawnBoard, expectBoard } from '../board/board-drawing.fixture';
import { bombBlastCellsForGroup } from './bomb/blast';
import { createBombDroughtSession } from './bomb/drought';
import { createBombEarthquakeQueue } from './bomb/earthquake-queue';
import { impactBench } from './impact.fixture';

/** What is left of a board when the bomb in its middle has gone off. */
function explode(drawing: string, cards: { reach?: number; power?: number } = {}) {
  const game = impactBench(drawing, cards);
  const rows = drawing.trim().split('\n').length;
  // Five lines fill rows 9 to 13, so the middle is 14 - 3 = 11; a single line gives row 13. Column
  // 2 is the middle of five.
  game.actions.detonateBombCellByAnvil(14 - Math.ceil(rows / 2), 2);
  return game;
}

describe('a bomb that goes off', () => {
  const FIELD = 'a b c d e\nf g h i j\nk l B m n\no p q r s\nt u a b c';
  // Each case gives the board before, the board after and the cards. Reach 0 strikes one slot
  // straight; reach 1 strikes two straight and one diagonally. Power only decides how much a brick
  // loses.
  it.each<[string, string, string, { reach?: number; power?: number }]>([
    ['takes its four neighbours', FIELD, 'a b c d e\nf g . i j\nk . . . n\no p . r s\nt u a b c', {}],
    [
      'reaches further with a card',
      FIELD,
      'a b . d e\nf . . . j\n. . . . .\no . . . s\nt u . b c',
      { reach: 1 },
    ],
    ['reaches over gaps', '. . B . a', '. . . . .', { reach: 1 }],
    ['cracks a brick, which shields what lies behind', 'a # B % b', 'a % . . b', { reach: 1 }],
    ['breaks a whole brick with a power card', 'a # B . .', 'a . . . .', { reach: 1, power: 1 }],
    ['leaves steel, anvils and black holes', 'a = B An b', 'a = . An b', { reach: 1 }],
    ['burns lava, crates, statues and gears', '& ~ B W *', '. . . . .', { reach: 1 }],
    ['sets other bombs off', 'a B B B b', '. . . . .', {}],
    ['uncovers what a crate hides', 'a W(Gb) B a a', 'a Gb . . a', {}],
  ])('%s', (_, before, after, cards) => {
    expectBoard(explode(before, cards).grid(), after);
  });

  // The first blast opens the crate and leaves its content marked as fresh. No settling happens
  // before the second bomb, so the mark still protects it.
  it('spares what it has just uncovered from the next blast', () => {
    const game = explode('. W(Gb) B . .');
    game.grid()[13][2] = drawnBoard('B')[13][0];
    game.actions.detonateBombCellByAnvil(13, 2);
    expectBoard(game.grid(), '. Gb . . .');
  });
});

it('counts every cell once when two bombs reach each other, and never those of the link', () => {
  // With a bonus of 2 each bomb reaches both ends of the row, yet both ends are listed once. The
  // order follows the first bomb's rays, left before right.
  const grid = drawnBoard('a B B a');
  const link = [
    { row: 13, col: 1 },
    { row: 13, col: 2 },
  ];
  expect(bombBlastCellsForGroup(link, { grid, cols: 4, radiusBonus: 2 })).toEqual([
    [13, 0],
    [13, 3],
  ]);
  // This cell is an ordinary block, and only bombs in the group cast rays.
  expect(bombBlastCellsForGroup([{ row: 13, col: 0 }], { grid, cols: 4 })).toEqual([]);
});

describe('a link of bombs', () => {
  it.each([
    ['three blast', 'B B . a\nb c = a', 0, []],
    ['four shake the board', 'B B . B\nb c = a', 0, ['resonance 1']],
    ['four shake it twice as much under a power card', 'B B . B\nb c = a', 1, ['resonance 2']],
  ])('%s', (_, board, power, resonance) => {
    // The dropped bomb lands on the steel in column 2 and closes the gap, making a link of three
    // in the first case and four in the others.
    const game = impactBench(board, { piece: 'B', col: 2, power });
    game.bench.dropPiece();
    expect(game.events.filter((event) => event.startsWith('resonance'))).toEqual(resonance);
    expect(game.earthquake.state !== null).toBe(resonance.length > 0);
    game.settle();
    // The turn must end exactly once, whether or not the board shook.
    expect(game.bench.turnEnds).toEqual(['next piece']);
  });
});

it('bombs become likelier after a long time without one', () => {
  const drought = createBombDroughtSession({ start: 12, strong: 18, bonus: 1.5, strongBonus: 3 });
  // The count only climbs here, so the numbers asked for must be in rising order.
  const bonusAfter = (pieces: number) => {
    while (drought.count < pieces) drought.recordGenerated(false, true);
    return drought.bonusPercent({ survival: true, survivalLevel: 4 });
  };
  expect([11, 12, 17, 18].map(bonusAfter)).toEqual([0, 1.5, 1.5, 3]);
  // The count still stands at 18, so the level alone takes the bonus away. Deathmatch below needs
  // no level.
  expect(drought.bonusPercent({ survival: true, survivalLevel: 3 })).toBe(0);
  expect(drought.bonusPercent({ deathmatch: true })).toBe(3);
  expect(drought.bonusPercent({})).toBe(0);
  drought.recordGenerated(true, true);
  expect(drought.count).toBe(0);
  drought.restore('nonsense');
  expect(drought.count).toBe(0);
});

describe('the earthquake queue', () => {
  function queueAt(time = { ms: 1000 }) {
    const started: number[] = [];
    const blocked = { value: false };
    // Queued at 1000, the quake becomes ready at 1600, the later of the two ends.
    const queue = createBombEarthquakeQueue({
      now: () => time.ms,
      explosionEnd: (at) => Math.max(at, 1600),
      blastEnd: (at) => Math.max(at, 1500),
      isBlocked: () => blocked.value,
      trigger: (steps) => void started.push(steps),
    });
    return { queue, time, started, blocked };
  }

  it('waits for the explosions to end', () => {
    const { queue, time, started, blocked } = queueAt();
    queue.queue({ resonanceSteps: 2 });
    expect(queue.startIfReady(1599)).toBe(false);
    blocked.value = true;
    time.ms = 1700;
    // Being blocked delays the quake without losing it: it starts once the block is lifted, and
    // then only once.
    expect(queue.startIfReady()).toBe(false);
    blocked.value = false;
    expect([queue.startIfReady(), queue.startIfReady()]).toEqual([true, false]);
    expect(started).toEqual([2]);
  });

  it('comes back from a saved game with the time that was left', () => {
    const saved = queueAt();
    saved.queue.queue();
    const loaded = queueAt({ ms: 50 });
    const { remainingMs, resonanceSteps } = saved.queue.snapshot();
    loaded.queue.restore(remainingMs, resonanceSteps);
    // At 1000 there were 600 ms left until 1600; on a clock that shows 50 this becomes 650.
    expect(loaded.queue.state()).toEqual({ readyAt: 650, resonanceSteps: 1 });
    loaded.queue.restore(null);
    expect(loaded.queue.snapshot()).toEqual({ remainingMs: null, resonanceSteps: 1 });
  });
});
