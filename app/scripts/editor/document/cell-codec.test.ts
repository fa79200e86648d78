/*
 * Pins the saved form of cells as exact JSON text, so the order of keys counts as well, and checks
 * that a secret grid survives being split into pattern and rewards and joined again.
 */
import { expect, it } from 'vitest';
import { secretFromGridCells, secretGridCells, valueForSave } from './cell-codec';

// Fields that the type cannot carry are dropped, as is gravity given as text. An interval of 45000
// becomes "random", while "60000" is accepted and turned into a number. The last two rows are
// unknown types, which pass through with everything they hold.
it.each([
  ['0', '"circle"'],
  ['{"type":"bomb","gravity":true}', '"bomb"'],
  ['{"type":"brick","brickColor":"plaid","gravity":"true"}', '"brick"'],
  [
    '{"gravity":true,"brickColor":"red","reward":"potion","type":"brick"}',
    '{"type":"brick","hiddenReward":"potion","brickColor":"red","gravity":true}',
  ],
  ['{"type":"woodencrate","hiddenReward":"circle"}', '"woodencrate"'],
  ['{"type":"mistery","mysteryTarget":"board_flip"}', '"mistery"'],
  ['{"type":"mistery","mysteryTarget":"steel","gravity":true}', '{"type":"mistery","mysteryTarget":"steel"}'],
  [
    '{"type":"board_flip","boardFlipIntervalMs":45000}',
    '{"type":"board_flip","boardFlipIntervalMs":"random"}',
  ],
  [
    '{"type":"board_flip","boardFlipIntervalMs":"60000"}',
    '{"type":"board_flip","boardFlipIntervalMs":60000}',
  ],
  ['{"type":"black_hole","blackHoleSize":3.9,"gravity":true}', '{"type":"black_hole","blackHoleSize":3}'],
  ['"black_hole"', '{"type":"black_hole","blackHoleSize":1}'],
  ['{"type":"constructor","glow":2}', '{"type":"constructor","glow":2}'],
  ['77', '77'],
])('saves %s as %s', (cell, saved) => {
  expect(JSON.stringify(valueForSave(JSON.parse(cell)))).toBe(saved);
});

it('paints the rewards of a secret on the top row', () => {
  const grid = { '13,1': 'circle', '0,3': 'bomb' };
  expect(secretFromGridCells(grid)).toEqual({ pattern: { '13,1': 'circle' }, rewards: { 3: 'bomb' } });
  expect(secretGridCells(secretFromGridCells(grid))).toEqual(grid);
  expect(secretFromGridCells({})).toBeNull();
});
