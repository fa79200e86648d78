/*
 * Tests that the text drawings of boards can be written and read back without loss, and that
 * malformed drawings throw.
 */
import { describe, expect, it } from 'vitest';
import { BLOCK_DEFS } from '../../rules/block-table';
import { drawBoard, drawnBoard, drawnCell, expectBoard } from './board-drawing.fixture';

describe('board drawings', () => {
  it('reads back what it draws, marks included', () => {
    const drawing = `
      .   a>      ?(b)   I(Gb)  %(S)!'
      bv  #()     An'    Fl     @
      c-  ~(Ri)   W      &      *
      S'  Sa      C1     =      J<
    `;
    const grid = drawnBoard(drawing);
    expect(grid).toHaveLength(14);
    expectBoard(grid, drawing);
    expect(drawBoard(grid).split('\n')[1]?.split(/\s+/)).toEqual(['bv', '#()', "An'", 'Fl', '@']);
    // Four drawn lines fill rows 10 to 13, so this is the last token of the first line: a damaged
    // brick hiding a skull, which falls and was placed by the player.
    expect(grid[10]?.[4]).toMatchObject({
      kind: 'brick',
      resistance: 1,
      hiddenRewardType: 21,
      fixed: false,
      gravity: true,
      _dropped: true,
    });
  });

  it('has a symbol of its own for every block', () => {
    // Each block is drawn alone; the symbol must be unique and lead back to the same type.
    const symbols = BLOCK_DEFS.map((_, type) => drawBoard([[{ type, obj: drawnCell('a').obj }]]));
    expect(new Set(symbols).size).toBe(BLOCK_DEFS.length);
    expect(symbols.map((symbol) => drawnCell(symbol).type)).toEqual(BLOCK_DEFS.map((_, type) => type));
  });

  it('refuses unknown blocks and ragged rows', () => {
    expect(() => drawnBoard('a Zz')).toThrow('Zz');
    expect(() => drawnBoard('a a\na')).toThrow('equally long');
  });
});
