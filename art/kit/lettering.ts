/**
 * Lettering as outlines, from the open fonts Cinzel, Cinzel Decorative and Nunito, so that words can be made
 * of any material:
 *
 *   const word = lettering('Quorravel', { font: 'cinzel-900', size: 160, x: 600, y: 300, align: 'middle' });
 *   sheet.add(metal(sheet, word.d, { colour: METALS.gold }));
 *   // word.width; word.letters: [{ d, x, width }] to treat each letter by itself
 *
 * `arch` bends the line upwards in the middle, by so many pixels. Fonts: see FONTS.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { inflateSync } from 'node:zlib';
import { round } from './svg';

const FONTS = {
  'cinzel-400': 'cinzel/files/cinzel-latin-400-normal.woff',
  'cinzel-700': 'cinzel/files/cinzel-latin-700-normal.woff',
  'cinzel-900': 'cinzel/files/cinzel-latin-900-normal.woff',
  'decorative-700': 'cinzel-decorative/files/cinzel-decorative-latin-700-normal.woff',
  'decorative-900': 'cinzel-decorative/files/cinzel-decorative-latin-900-normal.woff',
  'nunito-700': 'nunito/files/nunito-latin-700-normal.woff',
  'nunito-900': 'nunito/files/nunito-latin-900-normal.woff',
};

/** Pairs that the even spacing leaves too far apart, in thousandths of the size. */
const KERNING: Record<string, number> = {
  AV: -110,
  VE: -20,
  RA: -25,
  RR: -10,
  QU: -10,
  LA: 0,
  AT: -80,
  TA: -80,
  AY: -90,
  LT: -70,
  LY: -80,
  WA: -70,
  AW: -70,
  PA: -60,
  FA: -50,
};

/**
 * An ES module has no `require` of its own, and `font` needs `require.resolve` to find the font
 * files wherever the packages are installed.
 */
const require = createRequire(import.meta.url);
/**
 * Filled by `font` on first use, so that each face is read and unpacked once, however many words
 * are set in it.
 */
const fonts: Map<string, ReturnType<typeof readFont>> = new Map();

/** Reads the tables that outlines need from a WOFF file. */
function readFont(file: string) {
  const woff = readFileSync(file);
  const tables: Record<string, Buffer> = {};
  // The WOFF header takes 44 bytes, with the number of tables at byte 12. After it come entries of
  // 20 bytes: tag, offset, packed size, full size and checksum.
  for (let i = 0, at = 44; i < woff.readUInt16BE(12); i++, at += 20) {
    const [offset, packed, size] = [4, 8, 12].map((o) => woff.readUInt32BE(at + o));
    const data = woff.subarray(offset, offset + packed);
    // A table that compression would not shrink is stored as it is, with both sizes equal, and
    // inflating it would throw.
    tables[woff.toString('latin1', at, at + 4)] = packed < size ? inflateSync(data) : data;
  }
  const { head, hhea, hmtx, cmap, loca, glyf } = tables;
  const long = head.readInt16BE(50) === 1;
  // The short form of `loca` stores half the offset, hence the doubling.
  const offsetOf = (glyph: number) =>
    long ? loca.readUInt32BE(glyph * 4) : loca.readUInt16BE(glyph * 2) * 2;
  const metrics = hhea.readUInt16BE(34);
  // Glyphs past the last full record share its advance, so the index is capped there.
  const advance = (glyph: number) => hmtx.readUInt16BE(Math.min(glyph, metrics - 1) * 4);

  let map = 0;
  for (let i = 0; i < cmap.readUInt16BE(2); i++) {
    const offset = cmap.readUInt32BE(8 + i * 8);
    if (cmap.readUInt16BE(offset) === 4) map = offset;
  }
  const segments = cmap.readUInt16BE(map + 6) / 2;
  const glyphOf = (code: number) => {
    // Segments are sorted by their last code, so the first that reaches `code` is the only one
    // that can hold it. If it starts later, the code falls in a gap and gets glyph 0, the font's
    // "missing" sign.
    for (let i = 0; i < segments; i++) {
      const end = map + 14 + i * 2;
      if (cmap.readUInt16BE(end) < code) continue;
      const start = cmap.readUInt16BE(end + segments * 2 + 2);
      if (start > code) return 0;
      const delta = cmap.readUInt16BE(end + segments * 4 + 2);
      const rangeAt = end + segments * 6 + 2;
      const range = cmap.readUInt16BE(rangeAt);
      // The sum wraps at 65536, which lets a delta act as a negative number: code 65 with delta
      // 65475 gives 65540, so glyph 4.
      if (range === 0) return (code + delta) & 0xffff;
      // The range offset counts from the place where it is itself stored, not from the start of
      // the table.
      const glyph = cmap.readUInt16BE(rangeAt + range + (code - start) * 2);
      return glyph === 0 ? 0 : (glyph + delta) & 0xffff;
    }
    return 0;
  };

  const contours = (glyph: number): { x: number; y: number; on: boolean }[][] => {
    const from = offsetOf(glyph);
    // Two equal offsets mean a glyph without an outline, such as the space. Reading on would take
    // the next glyph's data for its own.
    if (offsetOf(glyph + 1) === from) return [];
    const count = glyf.readInt16BE(from);
    let at = from + 10;
    // A negative count marks a glyph put together from others, such as an accented letter. Each
    // part is read by recursion and its points are moved by the part's offset.
    if (count < 0) {
      const parts = [];
      for (let more = true; more; ) {
        const flags = glyf.readUInt16BE(at);
        const part = glyf.readUInt16BE(at + 2);
        const words = flags & 1;
        const dx = words ? glyf.readInt16BE(at + 4) : glyf.readInt8(at + 4);
        const dy = words ? glyf.readInt16BE(at + 6) : glyf.readInt8(at + 5);
        at += (words ? 8 : 6) + (flags & 8 ? 2 : flags & 0x40 ? 4 : flags & 0x80 ? 8 : 0);
        parts.push(...contours(part).map((c) => c.map((p) => ({ ...p, x: p.x + dx, y: p.y + dy }))));
        more = (flags & 0x20) !== 0;
      }
      return parts;
    }
    const ends = Array.from({ length: count }, (_, i) => glyf.readUInt16BE(at + i * 2));
    at += count * 2;
    // Steps over the hinting instructions, which are preceded by their length in bytes.
    at += 2 + glyf.readUInt16BE(at);
    const total = ends[count - 1] + 1;
    const flags: number[] = [];
    while (flags.length < total) {
      const flag = glyf[at++];
      flags.push(flag);
      // Bit 8 says that the next byte tells how many more times this flag applies.
      if (flag & 8) for (let n = glyf[at++]; n > 0; n--) flags.push(flag);
    }
    // Coordinates are stored as differences from the previous point. With the `short` bit set, one
    // byte follows and `same` gives its sign; without it, `same` means no change and no bytes,
    // otherwise a signed word follows. Both calls move `at`, so x must be read before y.
    const axis = (short: number, same: number) => {
      let value = 0;
      return flags.map((flag) => {
        if (flag & short) value += flag & same ? glyf[at++] : -glyf[at++];
        else if (!(flag & same)) {
          value += glyf.readInt16BE(at);
          at += 2;
        }
        return value;
      });
    };
    const xs = axis(2, 16);
    const ys = axis(4, 32);
    return ends.map((end, i) => {
      const start = i === 0 ? 0 : ends[i - 1] + 1;
      return flags
        .slice(start, end + 1)
        .map((flag, j) => ({ x: xs[start + j], y: ys[start + j], on: (flag & 1) === 1 }));
    });
  };
  return { unitsPerEm: head.readUInt16BE(18), advance, glyphOf, contours };
}

function font(name: keyof typeof FONTS) {
  let found = fonts.get(name);
  if (!found) {
    found = readFont(require.resolve(`@fontsource/${FONTS[name]}`));
    fonts.set(name, found);
  }
  return found;
}

/**
 * Turns one contour into a closed path of lines and quadratic curves. Points that are not `on` are
 * control points, and between two of them in a row lies an unstored point of the curve, halfway.
 */
function trace(points: { x: number; y: number; on: boolean }[], put: (x: number, y: number) => string) {
  const middle = (a: { x: number; y: number; on: boolean }, b: { x: number; y: number; on: boolean }) => ({
    x: (a.x + b.x) / 2,
    y: (a.y + b.y) / 2,
    on: true,
  });
  const first = points.findIndex((p) => p.on);
  // The path has to start on the curve. If no point lies there, the middle between the last and
  // the first serves as the start.
  const ordered =
    first < 0
      ? [middle(points[0], points[points.length - 1]), ...points]
      : [...points.slice(first), ...points.slice(0, first)];
  let d = `M${put(ordered[0].x, ordered[0].y)}`;
  // Runs one step past the end to come back to the start. A straight last side is left to `Z`.
  for (let i = 1; i <= ordered.length; i++) {
    const p = ordered[i % ordered.length];
    if (p.on) {
      if (i < ordered.length) d += `L${put(p.x, p.y)}`;
      continue;
    }
    const after = ordered[(i + 1) % ordered.length];
    const end = after.on ? after : middle(p, after);
    d += `Q${put(p.x, p.y)} ${put(end.x, end.y)}`;
    // The curve has already reached `after`, so the loop skips it.
    if (after.on) i++;
  }
  return `${d}Z`;
}

/**
 * @param options y is the baseline; tracking is extra room between letters in px; stretch makes letters
 * taller, not wider; sizes gives single letters a factor
 */
export function lettering(
  text: string,
  {
    font: name = 'cinzel-900',
    size = 100,
    x = 0,
    y = 0,
    align = 'start',
    tracking = 0,
    arch = 0,
    stretch = 1,
    sizes = () => 1,
  }: {
    font?: keyof typeof FONTS;
    size?: number;
    x?: number;
    y?: number;
    align?: 'start' | 'middle' | 'end';
    tracking?: number;
    arch?: number;
    stretch?: number;
    sizes?: (letter: string, index: number) => number;
  } = {},
) {
  const face = font(name);
  const glyphs = [...text].map((letter, i) => ({
    letter,
    glyph: face.glyphOf(letter.codePointAt(0) ?? 32),
    scale: (size * sizes(letter, i)) / face.unitsPerEm,
  }));
  let pen = 0;
  const places = glyphs.map(({ letter, glyph, scale }, i) => {
    const before = i > 0 ? glyphs[i - 1].letter : '';
    // The first letter has no partner, so its lookup finds nothing. For the others, AV at size 160
    // moves the V 17.6 px to the left.
    const kerning = name.startsWith('nunito') ? 0 : (KERNING[(before + letter).toUpperCase()] ?? 0);
    pen += (kerning / 1000) * size;
    const place = pen;
    pen += face.advance(glyph) * scale + tracking;
    return place;
  });
  // The room after the last letter doesn't count, or centred words would sit off the middle.
  const width = pen - tracking;
  const left = x - (align === 'middle' ? width / 2 : align === 'end' ? width : 0);
  const letters = glyphs.map(({ glyph, scale }, i) => {
    const put = (gx: number, gy: number) => {
      const px = places[i] + gx * scale;
      // `t` runs from -1 at the left end to 1 at the right. With width 400 and arch 40, a point at
      // 100 has t = -0.5 and rises by 30 px. Font y points up and SVG y down, hence the
      // subtraction.
      const t = (2 * px) / width - 1;
      return `${round(left + px)} ${round(y - gy * scale * stretch - arch * (1 - t * t))}`;
    };
    return {
      d: face
        .contours(glyph)
        .map((c) => trace(c, put))
        .join(''),
      x: left + places[i],
      width: face.advance(glyph) * scale,
    };
  });
  return { d: letters.map((l) => l.d).join(''), width, letters };
}
