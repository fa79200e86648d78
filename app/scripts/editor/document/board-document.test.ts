// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { openDocument } from './document.fixture';

it.each([
  [true, 'all', true, true],
  [true, 'coop', false, true],
  [false, 'coop', true, false],
] as const)('campaign %s, scope %s: writes single %s, co-op %s', (campaign, scope, single, coop) => {
  const { screen, boards, session, levels } = openDocument();
  Object.assign(screen, { campaign, scope });
  // With campaign off, the third row still writes the single board alone, whatever the scope says.
  expect(boards.boardCells()).toEqual({ '13,0': 'circle' });
  // A co-op view without its own configuration shows the single board's circle, and reading it
  // creates nothing.
  expect(levels()[0].coopConfig).toBeUndefined();
  boards.writeCell('a', '13,1', 'bomb');
  expect('13,1' in session.cells.a).toBe(single);
  // The first co-op write starts from the cells that were shown, so the circle at 13,0 comes along
  // with the new bomb.
  expect(levels()[0].coopConfig).toEqual(
    coop ? { cols: 8, cells: { '13,0': 'circle', '13,1': 'bomb' } } : undefined,
  );
});

it('lets only obstacles that stand on obstacles fall', () => {
  const { boards } = openDocument();
  const resting = { '13,0': 'steel', '13,1': 'circle', '11,0': 'bomb' };
  // The -1 stands on steel and becomes a falling brick. The ice stands on a circle, so it loses
  // its flag and shrinks to a plain id. The bomb is no obstacle and stays as it is.
  boards.replaceCells({ ...resting, '12,0': -1, '12,1': { type: 'ice', gravity: true } });
  boards.recomputeObstacleGravity();
  expect(boards.boardCells()).toEqual({
    ...resting,
    '12,0': { type: 'brick', gravity: true },
    '12,1': 'ice',
  });
});

it('prunes each variant to its own width', () => {
  const { screen, boards, levels } = openDocument();
  screen.campaign = true;
  const secret = { pattern: { '13,4': 'circle', '13,6': 'cross' }, rewards: { 7: 'bomb' } };
  // At width 6, column 4 stays, while column 6 and the reward of column 7 go.
  Object.assign(levels()[0], { cols: 6, secret, coopConfig: { cols: 4 } });
  boards.writeCell('a', '13,6', 'bomb');
  boards.pruneToLevelCols();
  expect(boards.boardCells()).toEqual({ '13,0': 'circle' });
  expect(levels()[0].secret).toEqual({ pattern: { '13,4': 'circle' }, rewards: {} });
  expect(levels()[0].coopConfig).toEqual({ cols: 4 });
});

// Plain objects inherit these names, so a careless lookup would find a prototype member instead of
// no board.
it.each(['constructor', '__proto__'])('keeps the board of a level called %s', (id) => {
  const { boards, session } = openDocument({ levels: [{ id }] });
  expect(boards.boardCells(id)).toEqual({});
  boards.writeCell(id, '13,0', 'bomb');
  session.restore(session.capture());
  // The text lists own keys only, which shows that the board was stored and not set as a
  // prototype.
  expect(JSON.stringify(session.cells)).toBe(`{"${id}":{"13,0":"bomb"}}`);
});
