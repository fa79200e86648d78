/*
 * Builds one frozen list of score rows when the module loads, by joining parallel tables on the
 * row number. SCORES and PLACES must stay as long as NAMES, 26 entries each now, because the
 * lookups assert that an entry exists and a shorter table would put undefined into the rows. The
 * causes are fewer and repeat.
 */
import type { ScoreRow } from '../record-types';

const NAMES = [
  'Amara',
  'Tobias',
  'Yuki',
  'Elena',
  'Mateo',
  'Ingrid',
  'Kofi',
  'Priya',
  'Lucas',
  'Noor',
  'Hugo',
  'Mei',
  'Sofia',
  'Anders',
  'Zara',
  'Diego',
  'Freya',
  'Omar',
  'Clara',
  'Ravi',
  'Nadia',
  'Felix',
  'Luna',
  'Pavel',
  'Iris',
  'Bruno',
];
const SCORES = [
  194_850, 187_320, 179_460, 171_980, 164_240, 157_610, 149_870, 142_330, 135_180, 127_940, 120_560, 113_720,
  106_490, 99_830, 92_760, 85_940, 79_310, 72_680, 65_970, 59_240, 52_810, 45_690, 38_520, 31_460, 23_980,
  16_420,
];
/** World and level of each row. */
const PLACES = [
  ...[10, 9, 8, 7, 6, 5, 4, 3, 2, 1].map((level) => [5, level]),
  ...[10, 9, 8, 7, 6, 5].map((level) => [4, level]),
  ...[8, 7, 6, 5].map((level) => [3, level]),
  ...[8, 6, 4].map((level) => [2, level]),
  ...[10, 8, 6].map((level) => [1, level]),
] as [world: number, level: number][];
/**
 * Used in rotation: row 7 starts again at the first entry, as 7 % 7 is 0.
 */
const CAUSES = ['skull', 'timeout', 'overflow', 'overflow', 'skull', 'overflow', 'timeout'];
/**
 * Noon UTC keeps the calendar day the same in time zones less than twelve hours away. Row 0 gets
 * this moment, row 25 one 25 days earlier.
 */
const FIRST_DAY = Date.UTC(2026, 6, 28, 12);
const DAY_MS = 86_400_000;

/** A board for films of the game: no player's name is shown in them. */
export const VIDEO_RECORDING_RANKINGS: readonly ScoreRow[] = Object.freeze(
  NAMES.map((name, index) => {
    const [world, level] = PLACES[index]!;
    return Object.freeze({
      id: `video-record-${index + 1}`,
      name,
      score: SCORES[index]!,
      world,
      level,
      cause: CAUSES[index % CAUSES.length]!,
      createdAt: FIRST_DAY - index * DAY_MS,
    });
  }),
);
