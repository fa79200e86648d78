/** What the boss is made of, and how large he is drawn. */

export const DEMON_SIZE = 1024;

export const HIDE = '#9462dc';
export const PLATE = '#584088';
export const HORN = '#ecd9b4';
export const EMBER = '#ff7a22';
export const HOT = '#ffd76a';
export const WHITE_HOT = '#fff8dc';
export const LINE = '#130a22';

/** One light of every world that he has devoured. */
export const STOLEN = [
  '#7dff6a',
  '#ffc83d',
  '#6fe3ff',
  '#ff6fb1',
  '#b48bff',
  '#ffffff',
  '#4fa8ff',
  '#ff9440',
];
