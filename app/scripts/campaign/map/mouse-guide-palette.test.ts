/*
 * Pins which path colour an accent leads to, and the exact custom properties a palette writes on
 * an element.
 */
import { expect, it } from 'vitest';
import { applyMouseGuidePalette, hexToRgbString, mouseGuidePalette } from './mouse-guide-palette';

const DEFAULT = '#C58CFF';

// The pairs around a band's limit matter most: #FFBF00 has a hue of about 44.9 and stays orange,
// while #FFC000 has about 45.2 and turns yellow.
it.each([
  ['#FFD166', '#FF9F45'],
  ['#00D2D3', '#48DDEB'],
  ['#00B894', '#48DDEB'],
  ['#A29BFE', '#6EA8FF'],
  ['a29bfe', '#6EA8FF'],
  ['#54A0FF', '#6EA8FF'],
  ['#FF6B81', '#FF707C'],
  ['#e84b29', '#FF707C'],
  ['#A050FF', '#B783FF'],
  ['#FFBF00', '#FF9F45'],
  ['#FFC000', '#FFD84D'],
  ['#808080', DEFAULT],
  ['#000000', DEFAULT],
  ['red', DEFAULT],
  ['#FFF', DEFAULT],
  [undefined, DEFAULT],
])('guides through a world of %s in %s', (accent, color) => {
  expect(mouseGuidePalette(accent).color).toBe(color);
});

it('writes a colour’s channels for the style sheet', () => {
  expect([hexToRgbString('#A050FF'), hexToRgbString('oops'), hexToRgbString(null, '1,2,3')]).toEqual([
    '160,80,255',
    '255,209,102',
    '1,2,3',
  ]);
  // A Map records the setProperty calls, so no DOM is needed and an extra or missing property
  // fails the comparison.
  const style = new Map<string, string>();
  applyMouseGuidePalette('#FFD166', {
    style: { setProperty: (name: string, value: string) => void style.set(name, value) },
  } as unknown as HTMLElement);
  expect(Object.fromEntries(style)).toEqual({
    '--mouse-guide-color': '#FF9F45',
    '--mouse-guide-rgb': '255,159,69',
    '--mouse-guide-arrow': '#FFD09A',
    '--mouse-guide-edge': '#FF7A1F',
    '--mouse-guide-arrow-dark': '#B64B0D',
    '--mouse-guide-arrow-dark-rgb': '182,75,13',
  });
});
