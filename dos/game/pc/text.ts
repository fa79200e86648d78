/** Writing: a pen is set, and moves on with each character. */
import {
  FIRST_GLYPH,
  GLYPH_HEIGHT,
  GLYPH_WIDTH,
  GLYPHS,
  LARGE_FONT_AT,
  SMALL_FONT_AT,
} from '../art-layout.ts';
import { drawTinted } from './video.ts';

/** Added to a ramp, to write twice the size. */
export const LARGE = 0x100;
export const MIDDLE = 160;

let penX = 0;
let penY = 0;
let penStyle = 0;

function scaleOf(style: number): number {
  return style & LARGE ? 2 : 1;
}

export function setPen(x: number, y: number, style: number): void {
  penX = x;
  penY = y;
  penStyle = style;
}

/** So that this many characters stand centred on x. */
export function centrePen(x: number, y: number, characters: number, style: number): void {
  // The pen starts half the text's width left of x, so a large style moves it twice as far.
  setPen(x - ((characters * GLYPH_WIDTH * scaleOf(style)) >> 1), y, style);
}

export function writeCharacter(code: number): void {
  const width = GLYPH_WIDTH * scaleOf(penStyle);
  const height = GLYPH_HEIGHT * scaleOf(penStyle);
  const font = penStyle & LARGE ? LARGE_FONT_AT : SMALL_FONT_AT;
  const glyph = code - FIRST_GLYPH;
  // Codes outside the font, and FIRST_GLYPH itself, draw nothing, but the pen still moves on, so
  // they leave a gap one character wide.
  if (glyph > 0 && glyph < GLYPHS)
    drawTinted(penX, penY, font + glyph * width * height, width, height, penStyle);
  penX += width;
}

export function write(text: string): void {
  for (let at = 0; at < text.length; at++) writeCharacter(text.charCodeAt(at));
}

export function digitsOf(value: number): number {
  return value < 10 ? 1 : 1 + digitsOf(Math.trunc(value / 10));
}

/** With zeros in front, up to this many digits. */
export function writeNumber(value: number, digits: number): void {
  // The higher digits are written first, by the call to itself: 7 with 3 digits goes through 0 and
  // 0 and comes out as 007. A value longer than that is still written whole.
  if (value > 9 || digits > 1) writeNumber(Math.trunc(value / 10), digits - 1);
  writeCharacter('0'.charCodeAt(0) + (value % 10));
}

export function writeAt(x: number, y: number, text: string, style: number): void {
  setPen(x, y, style);
  write(text);
}

export function writeCentred(x: number, y: number, text: string, style: number): void {
  centrePen(x, y, text.length, style);
  write(text);
}

export function writeCentredNumber(x: number, y: number, value: number, digits: number, style: number): void {
  // writeNumber pads short values and never cuts long ones, so the larger count is the number of
  // characters that will stand there: 3 for 7 in 3 digits, 4 for 1234 in 3.
  centrePen(x, y, Math.max(digits, digitsOf(value)), style);
  writeNumber(value, digits);
}
