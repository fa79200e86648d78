/**
 * Draws the seven-segment digits of the board flip block's clock as a font:
 *
 *   node --import tsx art/digits-font.ts          writes app/styles/fonts/quorravel-digits.ttf
 *
 * At 70 pixels a digit is 30 × 50 pixels, which fills the clock's window in the block's picture. Its ink ends
 * 31 pixels from its origin, that of the narrow 1 after 9: the clock aligns its digits by that.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Point } from './kit/place';

/**
 * One closed contour of [x, y] points in font units, joined by straight lines, with y growing
 * upwards from the baseline.
 */
export type Outline = number[][];

// Ten units are a pixel at 70 pixels.
const UNITS_PER_EM = 700;
const INK_END = 310;
/**
 * Digit 1 has only the two right-hand bars, 226 to 300 in the common box. Ending its ink here
 * moves them to 16 to 90, so it takes up 130 units with the spacing where the others take 350.
 */
const INK_END_OF_ONE = 90;
/** From the end of a digit to the next one. */
const SPACING = 40;
const SPACE = INK_END + SPACING;
const WIDTH = 300;
const HEIGHT = 500;
const THICK = 74;
const GAP = 8;
const MIDDLE = HEIGHT / 2;

/**
 * A single flip reverses the direction in which a contour runs. That does no harm as long as the
 * segments don't overlap: the non-zero fill rule paints a lone contour either way round.
 */
const mirrorX = (outline: Outline): Outline => outline.map(([x, y]) => [WIDTH - x, y]);
const mirrorY = (outline: Outline): Outline => outline.map(([x, y]) => [x, HEIGHT - y]);

const top: Outline = [
  [GAP, HEIGHT],
  [WIDTH - GAP, HEIGHT],
  [WIDTH - GAP - THICK, HEIGHT - THICK],
  [GAP + THICK, HEIGHT - THICK],
];
/**
 * Its slanted top runs parallel to the left end of the top bar (x + y is 492 here and 508 there),
 * which leaves an even slit between them. A change to GAP or THICK keeps the slits even only if
 * the outlines go on using both.
 */
const upperLeft: Outline = [
  [0, HEIGHT - GAP],
  [THICK, HEIGHT - GAP - THICK],
  [THICK, MIDDLE + GAP + THICK / 2],
  [THICK / 2, MIDDLE + GAP],
  [0, MIDDLE + GAP],
];
const middle: Outline = [
  [THICK / 2 + GAP, MIDDLE],
  [THICK + GAP, MIDDLE + THICK / 2],
  [WIDTH - THICK - GAP, MIDDLE + THICK / 2],
  [WIDTH - THICK / 2 - GAP, MIDDLE],
  [WIDTH - THICK - GAP, MIDDLE - THICK / 2],
  [THICK + GAP, MIDDLE - THICK / 2],
];

/** By the usual letters: clockwise from the top, then the middle. */
const SEGMENTS: Record<string, Outline> = {
  a: top,
  b: mirrorX(upperLeft),
  c: mirrorX(mirrorY(upperLeft)),
  d: mirrorY(top),
  e: mirrorY(upperLeft),
  f: upperLeft,
  g: middle,
};
/**
 * The index is the digit. The order of letters within a string only sets the order of the
 * contours.
 */
const DIGITS = ['abcdef', 'bc', 'abged', 'abgcd', 'fgbc', 'afgcd', 'afgedc', 'abc', 'abcdefg', 'abcdfg'];

/** Fields as [bytes, value]; negative values wrap. */
function record(...fields: Point[]) {
  // Big-endian, as the font format wants it. Rounding down before the mask gives two's complement:
  // [2, -31] becomes 255, 225.
  const bytes = fields.flatMap(([size, value]) =>
    Array.from({ length: size }, (_, i) => Math.floor(value / 256 ** (size - 1 - i)) & 255),
  );
  return Buffer.from(bytes);
}
const shorts = (...values: number[]) => record(...values.map((value) => [2, value]));
/**
 * The outer remainder keeps data of fitting length as it is: 5 bytes grow to 8, but 8 stay 8.
 */
const padded = (data: Buffer, to: number) =>
  Buffer.concat([data, Buffer.alloc((to - (data.length % to)) % to)]);

function glyph(outlines: Outline[]) {
  // A glyph without outlines has no data at all, and its two neighbouring offsets are then equal.
  // Going on would write the infinite bounds of an empty list.
  if (outlines.length === 0) return Buffer.alloc(0);
  const points = outlines.flat();
  const xs = points.map(([x]) => x);
  const ys = points.map(([, y]) => y);
  // Coordinates are stored as differences from the previous point, across contours too. The x
  // values 18, 302, 228, 92 become 18, 284, -74, -136. The flag 1 of each point means on the
  // curve, with two-byte steps.
  const steps = (values: number[]) => shorts(...values.map((v, i) => v - (values[i - 1] ?? 0)));
  let last = -1;
  // The index of the last point of each contour, counted through the glyph: the 7, with 4, 5 and 5
  // points, gives 3, 8, 13.
  const ends = outlines.map((outline) => (last += outline.length));
  const data = [
    shorts(outlines.length, Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys), ...ends, 0),
    Buffer.alloc(points.length, 1),
    steps(xs),
    steps(ys),
  ];
  return padded(Buffer.concat(data), 4);
}

function tables() {
  // The first glyph stands for every missing character; the second is the space.
  const drawn = DIGITS.map((segments, digit) => {
    const shift = (digit === 1 ? INK_END_OF_ONE : INK_END) - WIDTH;
    return [...segments].map((name) => SEGMENTS[name].map(([x, y]) => [x + shift, y]));
  });
  // The position here is the glyph number, so digit d is glyph d + 2. The deltas in the character
  // map below rely on it.
  const outlines = [[], [], ...drawn];
  const glyphs = outlines.map(glyph);
  // One more offset than there are glyphs, as a glyph's length is the difference to the next
  // offset.
  const offsets = [0];
  for (const data of glyphs) offsets.push(offsets[offsets.length - 1] + data.length);
  const metrics = outlines.map((glyphOutlines) => {
    const xs = glyphOutlines.flat().map(([x]) => x);
    return xs.length > 0 ? shorts(Math.max(...xs) + SPACING, Math.min(...xs)) : shorts(SPACE, 0);
  });
  const count = glyphs.length;
  const maxPoints = Math.max(...outlines.map((o) => o.flat().length));
  const maxContours = Math.max(...outlines.map((o) => o.length));

  // Names for the Windows platform are UTF-16 with the high byte first, hence the swap. The same
  // text serves as the PostScript name, which may not contain spaces.
  const family = Buffer.from('QuorravelDigits', 'utf16le').swap16();
  const style = Buffer.from('Regular', 'utf16le').swap16();
  const names = [
    [1, family],
    [2, style],
    [4, family],
    [6, family],
  ];
  let at = 0;
  const nameRecords = names.map(([id, text]) => {
    // Offsets count from the start of the texts: 0, 30, 44 and 74 here. The texts must therefore
    // be joined in this same order.
    const entry = shorts(3, 1, 0x409, id as number, (text as Buffer).length, at);
    at += (text as Buffer).length;
    return entry;
  });

  // Characters to glyphs: the space, the digits, and the closing entry that the format asks for.
  const cmap = Buffer.concat([
    shorts(0, 1, 3, 1),
    record([4, 12]),
    shorts(4, 16 + 3 * 8, 0, 6, 4, 1, 2, 0x20, 0x39, 0xffff, 0, 0x20, 0x30, 0xffff),
    shorts(1 - 0x20, 2 - 0x30, 1, 0, 0, 0),
  ]);

  // The keys stand in the byte order of their tags, capitals first. The table directory has to be
  // sorted so, and it is written in the order of these keys.
  return {
    'OS/2': Buffer.concat([
      shorts(3, SPACE, 400, 5, 0, 350, 350, 0, 0, 350, 350, 0, 0, 50, 250, 0),
      Buffer.alloc(10 + 16),
      Buffer.from('QRVL'),
      shorts(0x40, 0x20, 0x39, HEIGHT, 0, 0, HEIGHT + 50, 50),
      Buffer.alloc(8),
      shorts(HEIGHT, HEIGHT, 0, 0x20, 1),
    ]),
    cmap,
    glyf: Buffer.concat(glyphs),
    head: Buffer.concat([
      record([4, 0x10000], [4, 0x10000], [4, 0], [4, 0x5f0f3cf5]),
      shorts(3, UNITS_PER_EM),
      Buffer.alloc(16),
      shorts(0, 0, INK_END, HEIGHT, 0, 8, 2, 1, 0),
    ]),
    hhea: Buffer.concat([
      record([4, 0x10000]),
      shorts(HEIGHT + 50, -50, 0, SPACE, 0, 0, INK_END, 1, 0, 0, 0, 0, 0, 0, 0, count),
    ]),
    hmtx: Buffer.concat(metrics),
    loca: record(...offsets.map((offset) => [4, offset])),
    maxp: Buffer.concat([
      record([4, 0x10000]),
      shorts(count, maxPoints, maxContours, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0),
    ]),
    name: Buffer.concat([
      shorts(0, names.length, 6 + 12 * names.length),
      ...nameRecords,
      ...names.map(([, text]) => text as Buffer),
    ]),
    post: Buffer.concat([record([4, 0x30000], [4, 0]), shorts(-50, 20), Buffer.alloc(20)]),
  };
}

function checksum(data: Buffer) {
  const whole = padded(data, 4);
  let sum = 0;
  for (let i = 0; i < whole.length; i += 4) sum = (sum + whole.readUInt32BE(i)) >>> 0;
  return sum;
}

export function digitsFont() {
  const entries = Object.entries(tables());
  // The largest power of two that fits, for the directory's search fields: ten tables give 8, and
  // so 128, 3 and 32.
  const power = 2 ** Math.floor(Math.log2(entries.length));
  const header = [
    record([4, 0x10000]),
    shorts(entries.length, power * 16, Math.log2(power), (entries.length - power) * 16),
  ];
  let offset = 12 + 16 * entries.length;
  let headOffset = 0;
  const bodies = [];
  for (const [tag, data] of entries) {
    if (tag === 'head') headOffset = offset;
    // The directory holds the length without padding, while the offset moves on by the padded
    // length.
    header.push(Buffer.from(tag), record([4, checksum(data)], [4, offset], [4, data.length]));
    const body = padded(data, 4);
    bodies.push(body);
    offset += body.length;
  }
  const font = Buffer.concat([...header, ...bodies]);
  // This field must still be zero while both the table's checksum and the whole font's are taken.
  // The value then brings the sum of the file to the constant.
  font.writeUInt32BE((0xb1b0afba - checksum(font)) >>> 0, headOffset + 8);
  return font;
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const file = join(
    dirname(fileURLToPath(import.meta.url)),
    '..',
    'app',
    'styles',
    'fonts',
    'quorravel-digits.ttf',
  );
  await mkdir(dirname(file), { recursive: true });
  await writeFile(file, digitsFont());
}
