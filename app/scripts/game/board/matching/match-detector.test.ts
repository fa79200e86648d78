/*
 * Checks the match detector together with the real match rules on small boards drawn as text.
 * matchesOn builds both around one grid, and the tests compare the returned positions as strings
 * such as "2:1 1:1", whose order counts as much as their content. The first suite covers crosses
 * of like symbols and which cells may link; the second covers diamonds around another symbol.
 */
import { describe, expect, it } from 'vitest';
import { BLOCK_DEFS } from '../../../rules/block-table';
import { seededRandom } from '../../../rules/seeded-random';
import { drawnBoard } from '../board-drawing.fixture';
import type { BoardCell, GridPosition, MatchGroup } from '../types';
import { createMatchDetector } from './match-detector';
import { createBoardMatchRules } from './match-rules';

/** Rows count from the first line of the drawing, so that a test reads like the drawing. */
function matchesOn(drawing: string) {
  const lines = drawing.trim().split('\n').length;
  const grid = drawnBoard(drawing, lines);
  let bypass: BoardCell | null = null;
  // Rules and detector need each other. The arrow function looks up detector only when it is
  // called, by which time the constant below is set; passing the method directly would fail here.
  const rules = createBoardMatchRules({
    getGrid: () => grid,
    getGearLandingBypassCell: () => bypass,
    cellPos: (row, col) => ({ x: col, y: -row }),
    findMatchGroups: (anchor) => detector.findMatchGroups(anchor),
  });
  const detector = createMatchDetector({
    getGrid: () => grid,
    rows: lines,
    getCols: () => grid[0]?.length ?? 0,
    isMatchableCell: rules.isMatchableCell,
    normalizedRotation: (cell) => cell._rotation ?? 0,
    blockPoints: (type) => BLOCK_DEFS[type]?.points,
  });
  // Names the cell that may link despite a pending gear turn. The rules compare by identity, so it
  // must be the grid's own object.
  const hold = (cell: BoardCell | null | undefined) => {
    bypass = cell ?? null;
  };
  return { grid, rules, detector, hold };
}

const at = (row: number, col: number): GridPosition => ({ row, col });
const keys = (group: readonly GridPosition[] | null | undefined) =>
  group?.map(({ row, col }) => `${row}:${col}`).join(' ');
const all = (groups: readonly MatchGroup[]) => groups.map(keys);

describe('match detection', () => {
  it('links a cross from its centre: up, down, left, right, nearest first', () => {
    const { detector } = matchesOn(`
      . a .
      . a .
      a a a
      b a b
    `);
    expect(keys(detector.anchoredMatchGroup(2, 1))).toBe('2:1 1:1 0:1 3:1 2:0 2:2');
    // This b has no like neighbour, and a cell alone is no group.
    expect(detector.anchoredMatchGroup(3, 0)).toBeNull();
  });

  it.each([
    ['a gap', 'a a . a'],
    ['a brick', 'a a # a'],
    ['ice', 'a a I a'],
    ['another symbol', 'a a b a'],
    ['a turned one', 'a a a> a'],
  ])('ends a run at %s', (_, drawing) => {
    // The pair is found from both of its cells, but the second cross overlaps the first and is
    // dropped. The last a stands alone and gives nothing.
    expect(all(matchesOn(drawing).detector.findMatchGroups())).toEqual(['0:0 0:1']);
  });

  it('leaves the fourth cell of a square', () => {
    const { detector } = matchesOn('a a\na a');
    // Each corner reaches two neighbours, so four crosses of three cells compete. The one centred
    // on 0:0 comes first in reading order and blocks the others, which all share cells with it.
    expect(all(detector.findMatchGroups())).toEqual(['0:0 1:0 0:1']);
  });

  it('takes the largest cross that holds the landing, wherever its centre is', () => {
    const { detector } = matchesOn(`
      a . .
      a . .
      a a a
    `);
    // From 0:0 the run down its own column has only three cells, while the cross centred on the
    // corner 2:0 has five and holds all these landings.
    for (const end of [at(0, 0), at(2, 2), at(2, 0)]) {
      expect(all(detector.findMatchGroups(end))).toEqual(['2:0 1:0 0:0 2:1 2:2']);
    }
    expect(detector.findMatchGroups(at(0, 2))).toEqual([]);
  });

  it("looks for a landing's link only around it, and misses none", () => {
    // The fixed seed gives the same boards in every run, so a failure can be repeated.
    const random = seededRandom(7);
    for (let board = 0; board < 50; board++) {
      // The a is listed twice to make links more frequent.
      const line = () => Array.from({ length: 6 }, () => 'aab.#'[Math.floor(random() * 5)]).join(' ');
      const { detector } = matchesOn(Array.from({ length: 6 }, line).join('\n'));
      const anchor = at(Math.floor(random() * 6), Math.floor(random() * 6));
      // The slow way as a yardstick: crosses from every centre of the board, filtered for those
      // that hold the anchor. The detector itself tries only the anchor's row and column.
      const holding = detector
        .collectAnchoredMatchGroups()
        .filter((group) => group.some(({ row, col }) => row === anchor.row && col === anchor.col));
      const largest = Math.max(0, ...holding.map((group) => group.length));
      // Among equally large crosses the first in reading order must win, and an anchor without a
      // link must give an empty list.
      expect(detector.findMatchGroups(anchor)).toEqual(
        holding.filter((group) => group.length === largest).slice(0, 1),
      );
    }
  });

  it('takes separate links largest first, then in reading order', () => {
    const { detector } = matchesOn(`
      a a . b b
      . . . . .
      c c c . .
    `);
    expect(all(detector.findMatchGroups())).toEqual(['2:0 2:1 2:2', '0:0 0:1', '0:3 0:4']);
    // The order of the anchors doesn't matter, size and then reading order do. Both b anchors lead
    // to the same pair, which is listed once, and the a pair is missing because no anchor touches
    // it.
    expect(all(detector.findMatchGroupsForAnchors([at(0, 4), at(0, 3), at(2, 0)]))).toEqual([
      '2:0 2:1 2:2',
      '0:3 0:4',
    ]);
  });

  it('tells which cells would link if they were turned alike', () => {
    const { detector } = matchesOn('a a> b b');
    expect(detector.anchoredMatchGroup(0, 0)).toBeNull();
    expect(keys(detector.theoreticalOrientationMatchGroup(0, 0))).toBe('0:0 0:1');
    // The two b are turned alike already, so there is no link that turning would add.
    expect(detector.theoreticalOrientationMatchGroup(0, 2)).toBeNull();
  });

  it('lets standard symbols, skulls, bombs, portals, hooks and flip clocks link, and nothing else', () => {
    const linking = BLOCK_DEFS.map((_, type) => type).filter((type) => {
      const { grid, rules } = matchesOn('a');
      // Only the type is replaced on an otherwise ordinary cell, so this part tests the type rule
      // alone. The drawing below brings cells with their other properties.
      (grid[0]?.[0] as BoardCell).type = type;
      return rules.isMatchableCell(0, 0);
    });
    expect(linking).toEqual([...Array.from({ length: 21 }, (_, type) => type), 21, 22, 37, 39, 45]);
    const { rules } = matchesOn('# = ~ W & * @ #! %! An .');
    expect(Array.from({ length: 12 }, (_, col) => rules.isMatchableCell(0, col))).not.toContain(true);
  });

  it('keeps a cell that a gear still turns out of links, unless it has just landed', () => {
    const { grid, detector, rules, hold } = matchesOn('a a');
    (grid[0]?.[0] as BoardCell)._gearRotationPending = true;
    // The free cell finds no partner either, as the pending one ends its run.
    expect(detector.findMatchGroups()).toEqual([]);
    hold(grid[0]?.[0]);
    expect(detector.findMatchGroups()).toHaveLength(1);
    // The answer holds the grid's cell objects, not positions; here the link fills the whole row.
    expect(rules.landingMatchCellsBeforeGearTurn(0, 0)).toEqual(new Set(grid[0]));
    expect(rules.groupCenter([at(0, 0), at(0, 1)])).toEqual({ x: 0.5, y: 0 });
  });
});

describe('secret matches', () => {
  it('finds a diamond around another symbol, turned or not, from any of its cells', () => {
    const { detector } = matchesOn(`
      . S  . .
      S b> S .
      . Sv . .
    `);
    // No anchors and an empty list both mean the whole board. The others are the four ring cells
    // and the centre, each of which must lead back to the centre 1:1.
    for (const anchors of [null, [], [at(0, 1)], [at(1, 2)], [at(2, 1)], [at(1, 0)], [at(1, 1)]]) {
      expect(detector.findSecretMatchesForAnchors(anchors)).toEqual([
        {
          center: at(1, 1),
          ring: [at(0, 1), at(1, 2), at(2, 1), at(1, 0)],
          cells: [at(1, 1), at(0, 1), at(1, 2), at(2, 1), at(1, 0)],
          centerType: 1,
          ringType: 21,
          points: 1250,
        },
      ]);
    }
    // Neither this cell nor any neighbour of it can be a centre, since a centre needs a cell on
    // all four sides.
    expect(detector.findSecretMatchesForAnchors([at(2, 3)])).toEqual([]);
  });

  it.each([
    ['a centre without points', '. a .\na Fl a\n. a .'],
    ['a centre of the same symbol', '. a .\na a a\n. a .'],
    ['a ring with a stranger', '. a .\na b a\n. c .'],
    ['a ring of ice', '. I .\nI b I\n. I .'],
    ['a centre on the edge', 'a b a\n. a .\n. . .'],
  ])('refuses %s', (_, drawing) => {
    // In the last drawing the b lies in the top row, which is never tried as a centre.
    expect(matchesOn(drawing).detector.findSecretMatchesForAnchors()).toEqual([]);
  });

  it('accepts only the first of two diamonds that share a cell', () => {
    const { detector } = matchesOn(`
      . a . a .
      a b a b a
      . a . a .
    `);
    // Both diamonds need the cell 1:2, and the left centre is tried first.
    expect(detector.findSecretMatchesForAnchors().map((match) => match.center)).toEqual([at(1, 1)]);
    // Only the anchor and its direct neighbours are tried as centres, so 1:1 doesn't compete and
    // the right diamond is accepted.
    expect(detector.findSecretMatchesForAnchors([at(1, 3)]).map((match) => match.center)).toEqual([at(1, 3)]);
  });
});
