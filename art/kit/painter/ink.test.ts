/*
 * Checks which strokes `withoutInk` leaves in drawn markup, by comparing the colours that survive,
 * in order.
 */
import { expect, it } from 'vitest';
import { path } from '../svg';
import { withoutInk } from './ink';

/**
 * Has no fill, so its stroke counts as ink only through a neighbour on the same course.
 */
const line = (d: string, stroke: string, opacity = 1) => path(d, 'none', { stroke, opacity });

it.each([
  ['the outline of a shape goes', path('M0 0h9v9Z', 'red', { stroke: 'black' }), []],
  ['a line by itself stays', line('M0 0h9', 'black') + line('M0 5h9', 'red'), ['black', 'red']],
  [
    'a wire loses only its edge',
    ['black', 'red', 'white'].map((colour) => line('M0 0h9', colour)).join(''),
    ['red', 'white'],
  ],
  ['a light keeps its halo', line('M0 0h9', 'pink', 0.3) + line('M0 0h9', 'white'), ['pink', 'white']],
])('without ink, %s', (_, markup, strokes) => {
  expect([...withoutInk(markup).matchAll(/ stroke="(\w+)"/g)].map(([, colour]) => colour)).toEqual(strokes);
});
