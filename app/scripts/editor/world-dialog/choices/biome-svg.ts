/**
 * Builds a landscape as SVG text from an accent colour and a seed. The accent is turned into HSL
 * and then into a set of darker or paler tones, while the seed starts a small number generator
 * that settles the count, place and size of the shapes. The generator's state advances with each
 * draw, so adding, removing or moving a draw changes what comes after it for existing seeds. The
 * strings are joined at the end, from the sky forward.
 */
const W = 1920;
const H = 1080;
const MOUNTAIN_FOOT = H * 0.75;

type Draw = () => number;

/** Hue in degrees; saturation and lightness in percent. */
function toHsl(hex: string): [hue: number, saturation: number, lightness: number] {
  // Reads the digit pairs after "#", so it needs the six-digit form: #A050FF gives 160, 80 and
  // 255, each divided by 255.
  const [r, g, b] = [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16) / 255);
  const max = Math.max(r, g, b);
  const min = Math.min(r, g, b);
  const range = max - min;
  const lightness = (max + min) / 2;
  // A grey has no hue, and the divisions below would divide by zero.
  if (!range) return [0, 0, lightness * 100];
  // Starts with the case of blue as the largest. For #A050FF that is 80 / 175 + 4 = 4.457, which
  // times 60 gives a hue of 267.
  let sixth = (r - g) / range + 4;
  if (max === r) sixth = (g - b) / range + (g < b ? 6 : 0);
  else if (max === g) sixth = (b - r) / range + 2;
  return [sixth * 60, (range / (lightness > 0.5 ? 2 - max - min : max + min)) * 100, lightness * 100];
}

function tonesOf(accent: string) {
  const [hue, s, l] = toHsl(accent);
  // Clamps before rounding, so that no factor in the tones can lead out of 0 to 100.
  const percent = (value: number) => `${Math.round(Math.max(0, Math.min(100, value)))}%`;
  const tone = (saturation: number, lightness: number) =>
    `hsl(${Math.round(hue)},${percent(saturation)},${percent(lightness)})`;
  return {
    skyTop: tone(s * 0.28, l * 0.1),
    skyBot: tone(s * 0.48, l * 0.26),
    farMtn: tone(s * 0.58, l * 0.36),
    midMtn: tone(s * 0.72, l * 0.46),
    ground: tone(s * 0.88, l * 0.58),
    fore: tone(s * 0.95, l * 0.2),
    hi: tone(s * 0.15, 88),
  };
}

function drawsFrom(seed: string): Draw {
  let state = 0;
  // `Math.imul` and `>>> 0` keep the state a whole number of 32 bits, where plain multiplication
  // would lose its low digits. "abc" goes 97, 3105, 96354.
  for (const character of seed) state = (Math.imul(31, state) + character.charCodeAt(0)) >>> 0;
  return () => {
    state = (Math.imul(1664525, state) + 1013904223) >>> 0;
    return state / 4294967295;
  };
}

/** Draws how many shapes there are, then each of them. */
function several(draw: Draw, least: number, choices: number, shape: (along: number) => string): string {
  // The count takes the first draw, before those of the shapes. With 5 and 3, a draw of 0.28 gives
  // 5 + 0. `along` runs from 0 for the first shape to 1 for the last, which needs a count of at
  // least 2.
  const count = least + Math.floor(draw() * choices);
  return Array.from({ length: count }, (_, i) => shape(i / (count - 1))).join('');
}

const mountain = (cx: number, peakY: number, half: number, paint: string): string =>
  `<polygon points="${cx - half},${MOUNTAIN_FOOT} ${cx},${peakY} ${cx + half},${MOUNTAIN_FOOT}" ${paint}/>`;

function hills(draw: Draw, fill: string): string {
  const y = H * (0.58 + draw() * 0.08);
  const first = `${W * (0.15 + draw() * 0.1)},${y - H * (0.08 + draw() * 0.12)}`;
  const second = `${W * (0.55 + draw() * 0.1)},${y - H * (0.06 + draw() * 0.1)}`;
  return `<path d="M0,${y} C${first} ${second} ${W},${H * 0.65} L${W},${H} L0,${H} Z" fill="${fill}" opacity="0.85"/>`;
}

/**
 * Two triangles share the trunk line at `x` and lean outwards to either side, which is why `half`
 * takes a signed width.
 */
function tree(draw: Draw, groundY: number, fill: string): string {
  const x = draw() * W;
  const top = groundY - H * (0.08 + draw() * 0.14);
  const width = W * (0.025 + draw() * 0.035);
  const half = (side: number) =>
    `<polygon points="${x},${groundY} ${x + side},${groundY} ${x + side / 2},${top}" fill="${fill}" opacity="0.82"/>`;
  return half(-width) + half(width);
}

const star = (draw: Draw, fill: string): string =>
  `<circle cx="${draw() * W}" cy="${draw() * H * 0.45}" r="${1.5 + draw() * 3}" fill="${fill}" opacity="${0.3 + draw() * 0.5}"/>`;

/** A landscape in the tones of an accent. The seed places its shapes, so the order of the draws is fixed. */
export function generateBiomeSvg(
  accentHex: string | null | undefined,
  seed?: string | number | null,
): string {
  // The pattern guards the slicing in `toHsl`. The text of the accent itself doesn't reach the
  // markup, only numbers computed from it.
  const tones = tonesOf(accentHex && /^#[0-9a-f]{6}$/i.test(accentHex) ? accentHex : '#A050FF');
  const seedText = String(seed ?? '');
  const draw = drawsFrom(seedText || 'x');

  const far = several(draw, 5, 3, (along) =>
    mountain(
      along * W * 1.1 - W * 0.05,
      H * (0.12 + draw() * 0.22),
      W * (0.08 + draw() * 0.12),
      `fill="${tones.farMtn}" opacity="0.7"`,
    ),
  );
  const middle = several(draw, 4, 3, (along) =>
    mountain(
      along * W * 1.15 - W * 0.07,
      H * (0.28 + draw() * 0.2),
      W * (0.07 + draw() * 0.1),
      `fill="${tones.midMtn}"`,
    ),
  );
  const near = hills(draw, tones.ground);
  const groundY = H * (0.72 + draw() * 0.06);
  const trees = several(draw, 3, 3, () => tree(draw, groundY, tones.fore));
  // Drawn last from the generator, but put behind the mountains in the markup below.
  const stars = several(draw, 10, 9, () => star(draw, tones.hi));

  // The seed is a world's id, which may come from a stranger's package.
  const sky = `bgsky${seedText.slice(-4).replace(/[^\p{L}\p{N}_-]/gu, '_') || '0'}`;
  // Later elements cover earlier ones: the ground hides the feet of the mountains, and the trees
  // stand before everything. The id takes up to four last characters of the seed, with others than
  // letters, digits, "_" and "-" replaced.
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${W} ${H}">`,
    `<defs><linearGradient id="${sky}" x1="0" y1="0" x2="0" y2="1">`,
    `<stop offset="0%" stop-color="${tones.skyTop}"/><stop offset="100%" stop-color="${tones.skyBot}"/>`,
    '</linearGradient></defs>',
    `<rect width="${W}" height="${H}" fill="url(#${sky})"/>`,
    stars,
    far,
    middle,
    near,
    `<rect x="0" y="${groundY}" width="${W}" height="${H - groundY}" fill="${tones.ground}"/>`,
    trees,
    '</svg>',
  ].join('');
}
