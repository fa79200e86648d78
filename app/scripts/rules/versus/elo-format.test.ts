/*
 * Checks how ratings and their changes are rounded and written.
 */
import { expect, test } from 'vitest';
import { formatElo, formatEloDelta } from './elo-format';

test.each([
  [null, '300'],
  ['x', '300'],
  ['', '0'],
  [1499.5, '1,500'],
  [-2.5, '-3'],
])('the rating %s reads %s', (value, text) => {
  expect(formatElo(value, 'fr')).toBe(text);
});

test.each([
  [12.4, '+12'],
  [-7.5, '−8'],
  [undefined, '0'],
])('the change %s reads %s', (value, text) => {
  // The minus expected here is the typographic one, not the hyphen of a negative rating.
  expect(formatEloDelta(value)).toBe(text);
});
