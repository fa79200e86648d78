/*
 * Turns the table of dots into shaded glyphs, at single or double size. Each character becomes a
 * test that says whether a position is set, and the double size wraps that test in another, so one
 * drawing routine serves both. The glyphs come out in the order of their character codes, which is
 * how an index finds its character.
 */
import { FIRST_GLYPH, GLYPH_HEIGHT, GLYPH_WIDTH, GLYPHS } from '../../dos/game/art-layout';
import { type Bitmap, createBitmap } from './bitmap';

/** Seven rows of five dots; each row is a digit in base 32. "@" is a heart. */
const DOTS: Record<string, string | undefined> = {
  A: 'ehhvhhh',
  B: 'uhhuhhu',
  C: 'ehggghe',
  D: 'uhhhhhu',
  E: 'vgguggv',
  F: 'vgguggg',
  G: 'ehgnhhf',
  H: 'hhhvhhh',
  I: 'e44444e',
  J: '72222ic',
  K: 'hikokih',
  L: 'ggggggv',
  M: 'hrllhhh',
  N: 'hppljjh',
  O: 'ehhhhhe',
  P: 'uhhuggg',
  Q: 'ehhhlid',
  R: 'uhhukih',
  S: 'fgge11u',
  T: 'v444444',
  U: 'hhhhhhe',
  V: 'hhhhha4',
  W: 'hhhllrh',
  X: 'hha4ahh',
  Y: 'hha4444',
  Z: 'v1248gv',
  0: 'ehjlphe',
  1: '4c4444e',
  2: 'eh168gv',
  3: 'u11e11u',
  4: '26aiv22',
  5: 'vgu11he',
  6: 'egguhhe',
  7: 'v124888',
  8: 'ehhehhe',
  9: 'ehhf11e',
  '!': '4444404',
  '"': 'aa00000',
  "'": '4480000',
  '(': '2488842',
  ')': '8422248',
  ',': '0000448',
  '-': '000e000',
  '.': '00000cc',
  '/': '11248gg',
  ':': '0cc0cc0',
  '<': '26eue62',
  '=': '00v0v00',
  '>': '8cefec8',
  '?': 'eh16404',
  '@': '0avve40',
};

type Dots = (x: number, y: number) => boolean;

/**
 * The highest of the five bits is the left dot: "h" is 17, or 10001, which sets columns 0 and 4.
 * Unknown characters and rows outside the seven read as 0, so the shadow test may look past the
 * edge.
 */
const dotsOf =
  (character: string): Dots =>
  (x, y) =>
    x >= 0 && x < 5 && (Number.parseInt(DOTS[character]?.[y] ?? '0', 32) & (16 >> x)) !== 0;

/** Twice the size, with the steps of the diagonals filled in. */
const doubled =
  (dots: Dots): Dots =>
  (x, y) => {
    const [column, row] = [x >> 1, y >> 1];
    // The neighbours on the side of the dot where this quarter lies.
    const [besideX, besideY] = [column + (x & 1 ? 1 : -1), row + (y & 1 ? 1 : -1)];
    // A quarter is filled between two dots that touch only at a corner; if the cell beyond it is
    // set too, it stays empty.
    return dots(column, row) || (dots(besideX, row) && dots(column, besideY) && !dots(besideX, besideY));
  };

/** Shades without a ramp, light above and with a shadow: the program adds the colour. */
function drawGlyph(character: string, scale: 1 | 2): Bitmap {
  const dots = scale === 1 ? dotsOf(character) : doubled(dotsOf(character));
  const glyph = createBitmap(GLYPH_WIDTH * scale, GLYPH_HEIGHT * scale);
  for (let y = 0; y < glyph.height; y++) {
    for (let x = 0; x < glyph.width; x++) {
      // At single size the shade falls from 14 in the top row to 10 in the seventh.
      if (dots(x, y)) glyph.plot(x, y, 0, Math.round(scale === 1 ? 14 - y * 0.6 : 15 - y * 0.55));
      else if (dots(x - 1, y - 1) || dots(x, y - 1)) glyph.plot(x, y, 0, 1);
    }
  }
  return glyph;
}

/**
 * A character without dots still gets an empty glyph, which keeps the later ones in their places.
 */
export const drawFont = (scale: 1 | 2): Bitmap[] =>
  Array.from({ length: GLYPHS }, (_, index) => drawGlyph(String.fromCharCode(FIRST_GLYPH + index), scale));
