/*
 * Checks the level thumbnail by turning its markup back into rows of characters, so that an
 * expectation reads like a picture.
 */
import { expect, it, test } from 'vitest';
import { createLevelSketchView, type LevelSketchOptions } from './level-sketch-view';

/**
 * The second colour isn't a hex value: the view has to turn it down and leave the cell empty.
 */
const COLORS: Record<string, string> = { lava: '#FF5A24', evil: '"><script>' };

/** The sketch as text: "." empty, "#" a block, a blank outside the level. */
function sketch(options: LevelSketchOptions): string[] {
  const { markup } = createLevelSketchView({
    rows: 14,
    clampCols: (cols) => Number(cols),
    cellColor: (cell) => COLORS[String(cell)],
  });
  return markup(options)
    .split('online-level-sketch-row')
    .slice(1)
    .map((row) =>
      [...row.matchAll(/sketch-cell( [\w-]+)?/g)]
        .map(([, kind]) => (kind === ' has-block' ? '#' : kind ? ' ' : '.'))
        .join(''),
    );
}

test.each([
  [3, '    ...     '],
  [8, '  ........  '],
  [9, ' .........  '],
  [11, '........... '],
  [12, '............'],
])('a level of %i columns stands in the middle', (cols, row) => {
  // Twelve rows come out at any width. An odd remainder goes to the right: 9 columns leave 3 over,
  // 1 before and 2 behind.
  expect(sketch({ cols })).toEqual(Array(12).fill(row));
});

it('leaves out the two top rows and what has no colour', () => {
  const cells = { '13,0': 'lava', '0,0': 'lava', '1,0': 'lava', '12,0': 'black_hole', '11,0': 'evil' };
  // Of 14 rows the first 14 - 12 = 2 are hidden, so row 13 is the last one drawn. No width is
  // given, hence the default of 8 columns; trimEnd takes the two blanks behind them.
  expect(sketch({ cells }).join('\n').trimEnd()).toBe(`${'  ........  \n'.repeat(11)}  #.......`);
  expect(sketch({ cells, fitColumns: true }).at(-1)).toBe('#.......');
});
