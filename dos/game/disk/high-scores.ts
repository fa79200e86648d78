/** HISCORES.DAT: five lines of text, each with initials, score, portal and level. */
import { CLASSIC_MAX_SCORE, HIGH_SCORE_ROWS } from '../../../app/scripts/rules/classic/dos-formats.ts';
import { buffer, readFile, writeFile } from '../pc/files.ts';

const FILE = 'HISCORES.DAT';
/**
 * Goes through the same parser as the file, so it needs five full rows, best score first:
 * insertHighScore relies on that order, and readTable does not check it.
 */
const FIRST_TABLE = 'QRV 30000 2 4 ORO 15000 1 9 SKL 8000 1 6 ICE 3000 1 3 BRK 500 1 1';
const BLANK = 32;
const ZERO = 48;

export const INITIALS = 3;
export const SCORE = 0;
export const PORTAL = 1;
export const LEVEL = 2;
const FIGURES = 3;
export const NO_ROW = -1;

export const names = new Uint8Array(HIGH_SCORE_ROWS * INITIALS);
const figures = new Int32Array(HIGH_SCORE_ROWS * FIGURES);
/**
 * The place in the shared buffer, for reading and writing alike; readTable and saveHighScores each
 * set it back to 0.
 */
let cursor = 0;
/** The row that each player's last game has taken. */
export const takenRow = new Int32Array(2);

export function figureOf(row: number, which: number): number {
  return figures[row * FIGURES + which];
}

/** Moves to the next word before the end. Answers whether there is one. */
function findWord(end: number): boolean {
  // Every byte up to 32 parts words, so line ends count as mere blanks.
  while (cursor < end && buffer[cursor] <= BLANK) cursor++;
  return cursor < end;
}

function readName(row: number, end: number): void {
  // A short name keeps dots at its end: AB becomes AB. with one dot. A long one is cut, but the
  // cursor still passes the whole word, so that the next figure starts in the right place.
  for (let at = 0; at < INITIALS; at++) names[row * INITIALS + at] = '.'.charCodeAt(0);
  for (let at = 0; cursor < end && buffer[cursor] > BLANK; at++) {
    if (at < INITIALS) names[row * INITIALS + at] = buffer[cursor];
    cursor++;
  }
}

/** -1 for a word that is no number. */
function readFigure(end: number): number {
  if (!findWord(end)) return -1;
  let value = 0;
  for (; cursor < end && buffer[cursor] > BLANK; cursor++) {
    const digit = buffer[cursor] - ZERO;
    if (digit < 0 || digit > 9) return -1;
    // Capping after each digit keeps a very long number from overflowing.
    value = Math.min(CLASSIC_MAX_SCORE, value * 10 + digit);
  }
  return value;
}

/** Answers whether the buffer held a whole table. */
function readTable(end: number): boolean {
  cursor = 0;
  for (let row = 0; row < HIGH_SCORE_ROWS; row++) {
    if (!findWord(end)) return false;
    readName(row, end);
    for (let at = row * FIGURES; at < (row + 1) * FIGURES; at++) {
      figures[at] = readFigure(end);
      if (figures[at] < 0) return false;
    }
  }
  return true;
}

export function loadHighScores(): void {
  // A missing file gives 0 bytes and fails at the first word. The built-in table then overwrites
  // any rows already read from a bad file.
  if (readTable(readFile(FILE, 0, buffer, buffer.length))) return;
  for (let at = 0; at < FIRST_TABLE.length; at++) buffer[at] = FIRST_TABLE.charCodeAt(at);
  readTable(FIRST_TABLE.length);
}

function append(byte: number): void {
  buffer[cursor] = byte;
  cursor++;
}

function appendFigure(value: number): void {
  // The higher digits go first: 315 calls itself with 31 and then 3, and so appends 3, 1, 5.
  if (value > 9) appendFigure(Math.trunc(value / 10));
  append(ZERO + (value % 10));
}

export function saveHighScores(): void {
  cursor = 0;
  for (let row = 0; row < HIGH_SCORE_ROWS; row++) {
    for (let at = 0; at < INITIALS; at++) append(names[row * INITIALS + at]);
    for (let which = 0; which < FIGURES; which++) {
      append(BLANK);
      appendFigure(figureOf(row, which));
    }
    append(13);
    append(10);
  }
  writeFile(FILE, cursor);
}

export function forgetRows(): void {
  takenRow[0] = NO_ROW;
  takenRow[1] = NO_ROW;
}

/** Makes room for a score that is good enough, with the initials still to be typed. */
export function insertHighScore(player: number, score: number, portal: number, level: number): void {
  let row = HIGH_SCORE_ROWS;
  // Climbs from the bottom while the new score is strictly higher, so a tie stays below the older
  // score.
  while (row > 0 && score > figureOf(row - 1, SCORE)) row--;
  if (row === HIGH_SCORE_ROWS) return;
  takenRow[player] = row;
  const rival = 1 - player;
  // The rival's row slides down with the table. NO_ROW is below every row and so stays as it is.
  if (takenRow[rival] >= row) takenRow[rival]++;
  if (takenRow[rival] === HIGH_SCORE_ROWS) takenRow[rival] = NO_ROW;
  // Runs from the end backwards, so that each value is copied before it is overwritten. The last
  // row drops out.
  for (let at = names.length - 1; at >= (row + 1) * INITIALS; at--) names[at] = names[at - INITIALS];
  for (let at = figures.length - 1; at >= (row + 1) * FIGURES; at--) figures[at] = figures[at - FIGURES];
  // A row that is saved before it is signed thus still reads back as a whole one.
  for (let at = 0; at < INITIALS; at++) names[row * INITIALS + at] = 'A'.charCodeAt(0);
  figures[row * FIGURES + SCORE] = score;
  figures[row * FIGURES + PORTAL] = portal;
  figures[row * FIGURES + LEVEL] = level;
}
