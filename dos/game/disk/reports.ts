/** The files by which the page learns what happens in here. A test play reports only that the menu is up. */
import {
  FINISH_CHECK_MASK,
  FINISH_V3_BYTES,
  FINISH_V3_MAGIC,
  RECORD_CHECK_MASK,
  RECORD_V2_BYTES,
  RECORD_V2_MAGIC,
} from '../../../app/scripts/rules/classic/dos-formats.ts';
import { appendToFile, biosTicks, buffer, checkWord, putNumber, readFile, writeFile } from '../pc/files.ts';
import { score } from '../rules/play.ts';
import {
  forgetRows,
  INITIALS,
  insertHighScore,
  NO_ROW,
  names,
  saveHighScores,
  takenRow,
} from './high-scores.ts';

const INITIALS_AT = 16;
const INITIALS_BYTES = 12;
const LAST_SEQUENCE = 0xffff;
const NO_INITIALS = -1;

export let isTestPlay = false;
/** Where each player's game ended, counted from 1, and why and when. */
const endPortal = new Int32Array(2);
const endLevel = new Int32Array(2);
const endCause = new Int32Array(2);
const endTicks = new Int32Array(2);
let startTicks = 0;
let records = 0;
/** The sequence number of each player's record. */
const recordOf = new Int32Array(2);
let finishes = 0;

export function detectTestPlay(): void {
  isTestPlay = readFile('QVTEST.DAT', 0, buffer, 1) === 1 && buffer[0] === 1;
}

function writeMarker(name: string): void {
  buffer[0] = 1;
  writeFile(name, 1);
}

export function reportMenu(): void {
  writeMarker('QVINTRO.DAT');
}

export function reportPortal(world: number): void {
  if (isTestPlay) return;
  if (world === 0) writeMarker('QVPORT1.DAT');
  else if (world === 1) writeMarker('QVPORT2.DAT');
  else if (world === 2) writeMarker('QVPORT3.DAT');
  else writeMarker('QVPORT4.DAT');
}

export function noteGameStart(): void {
  startTicks = biosTicks();
  forgetRows();
}

function putResult(at: number, player: number): void {
  putNumber(at, 4, score[player]);
  putNumber(at + 4, 2, endPortal[player]);
  putNumber(at + 6, 2, endLevel[player]);
}

/** Both kinds of event end alike: cause, start, end and check word. */
function appendEvent(file: string, size: number, mask: number, player: number): void {
  putNumber(size - 12, 2, endCause[player]);
  putNumber(size - 10, 4, startTicks);
  putNumber(size - 6, 4, endTicks[player]);
  putNumber(size - 2, 2, checkWord(0, size - 2, mask));
  if (!isTestPlay) appendToFile(file, size);
}

/**
 * Whoever leaves before his score is signed has it all the same: in the table, and in a file of its own, which the page
 * reads only then.
 */
function enterTable(player: number): void {
  insertHighScore(player, score[player], endPortal[player], endLevel[player]);
  if (takenRow[player] === NO_ROW) return;
  // The rival may have lost the last row to this score.
  writeFile('QVOPEN.DAT', 0);
  for (let each = 0; each < 2; each++)
    if (takenRow[each] !== NO_ROW) appendRecord('QVOPEN.DAT', each, NO_INITIALS);
  saveHighScores();
}

/** A finish names no player, so only the first one's is written. */
export function reportGameEnd(player: number, world: number, level: number, cause: number): void {
  endPortal[player] = world + 1;
  endLevel[player] = level + 1;
  endCause[player] = cause;
  endTicks[player] = biosTicks();
  records = (records % LAST_SEQUENCE) + 1;
  recordOf[player] = records;
  if (!isTestPlay) enterTable(player);
  if (player !== 0) return;
  finishes = (finishes % LAST_SEQUENCE) + 1;
  putNumber(0, 4, FINISH_V3_MAGIC);
  putNumber(4, 2, finishes);
  putResult(6, player);
  appendEvent('QVFIN.DAT', FINISH_V3_BYTES, FINISH_CHECK_MASK, player);
}

function appendRecord(file: string, player: number, initialsAt: number): void {
  putNumber(0, 4, RECORD_V2_MAGIC);
  putNumber(4, 2, recordOf[player]);
  putNumber(6, 2, player + 1);
  putResult(8, player);
  for (let at = 0; at < INITIALS_BYTES; at++)
    buffer[INITIALS_AT + at] = initialsAt >= 0 && at < INITIALS ? names[initialsAt + at] : 0;
  appendEvent(file, RECORD_V2_BYTES, RECORD_CHECK_MASK, player);
}

/** The player's score, under the initials in his row of the table. */
export function reportRecord(player: number): void {
  appendRecord('QVRECS.DAT', player, takenRow[player] * INITIALS);
}
