/*
 * Decides whether the bytes of a high-score table or a settings file are whole and well formed, by
 * size, layout and value ranges.
 */
import {
  HIGH_SCORE_ROWS,
  HIGH_SCORES_MAX_BYTES,
  SETTINGS_BYTES,
  SETTINGS_CHECK_MASK,
  SETTINGS_MAGIC,
} from '../../rules/classic/dos-formats';
import { hasCheckWord, textOf, viewOf } from './dos-bytes';

// Not \s: the byte 0xA0 is a letter in DOS.
const BLANK_ROW = /^[ \t]*$/;
/**
 * A name without blanks, then exactly three numbers. A zero byte fits neither.
 */
const SCORE_ROW = /^[ \t]*[^ \t\0]+(?:[ \t]+\d+){3}[ \t]*$/;
/** The setting words whose high byte is free. */
const WIDE_WORDS = [0, 3];

export function isValidClassicHighScores(bytes: Uint8Array): boolean {
  if (bytes.length > HIGH_SCORES_MAX_BYTES) return false;
  const rows = textOf(bytes)
    .split(/[\r\n]+/)
    .filter((row) => !BLANK_ROW.test(row));
  return rows.length === HIGH_SCORE_ROWS && rows.every((row) => SCORE_ROW.test(row));
}

export function isValidClassicSettings(bytes: Uint8Array): boolean {
  const view = viewOf(bytes);
  if (bytes.length !== SETTINGS_BYTES || view.getUint32(0, true) !== SETTINGS_MAGIC) return false;
  // Of the first seven words, each needs a low byte of at least 1: 0x4b01 passes as word 0, 0x4b00
  // doesn't.
  const words = Array.from({ length: 8 }, (_, index) => view.getUint16(4 + 2 * index, true));
  return (
    words
      .slice(0, 7)
      .every((word, index) => (word & 0xff) >= 1 && (word <= 0xff || WIDE_WORDS.includes(index))) &&
    words[7] <= 1 &&
    hasCheckWord(bytes.subarray(4), SETTINGS_CHECK_MASK)
  );
}
