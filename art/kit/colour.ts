/**
 * Colours, mixed in OKLCH so that shades keep their hue and shine.
 *
 *   shade('#E31B3D', -0.2)        darker by a fifth of the whole range; + is lighter
 *   mix('#E31B3D', '#fff', 0.3)   30 % towards white
 *   tones('#E31B3D')              { deep, dark, base, light, glow, pale }: all that a lit thing needs
 *   fade('#E31B3D', 0.4)          rgba()
 */
import type { Point } from './place';

export function rgb(hex: string): number[] {
  const h = hex.replace('#', '');
  const full = h.length === 3 ? [...h].map((c) => c + c).join('') : h;
  return [0, 2, 4].map((i) => Number.parseInt(full.slice(i, i + 2), 16) / 255);
}

const toLinear = (c: number) => (c <= 0.04045 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4);
const toGamma = (c: number) => (c <= 0.0031308 ? c * 12.92 : 1.055 * c ** (1 / 2.4) - 0.055);

/** @returns lightness 0 to 1, a, b */
export function lab(hex: string): number[] {
  const [r, g, b] = rgb(hex).map(toLinear);
  const l = Math.cbrt(0.4122214708 * r + 0.5363325363 * g + 0.0514459929 * b);
  const m = Math.cbrt(0.2119034982 * r + 0.6806995451 * g + 0.1073969566 * b);
  const s = Math.cbrt(0.0883024619 * r + 0.2817188376 * g + 0.6299787005 * b);
  return [
    0.2104542553 * l + 0.793617785 * m - 0.0040720468 * s,
    1.9779984951 * l - 2.428592205 * m + 0.4505937099 * s,
    0.0259040371 * l + 0.7827717662 * m - 0.808675766 * s,
  ];
}

function linearRgb(L: number, a: number, b: number) {
  const l = (L + 0.3963377774 * a + 0.2158037573 * b) ** 3;
  const m = (L - 0.1055613458 * a - 0.0638541728 * b) ** 3;
  const s = (L - 0.0894841775 * a - 1.291485548 * b) ** 3;
  return [
    4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s,
    -1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s,
    -0.0041960863 * l - 0.7034186147 * m + 1.707614701 * s,
  ];
}

/** Back to hex; a colour that the screen can't show loses chroma, not hue. */
function fromLab([L, a, b]: number[]) {
  const l = Math.min(1, Math.max(0, L));
  let chroma = 1;
  let out = linearRgb(l, a, b);
  while (chroma > 0.02 && out.some((c) => c < -0.002 || c > 1.002)) {
    chroma -= 0.04;
    out = linearRgb(l, a * chroma, b * chroma);
  }
  const byte = (c: number) => Math.round(toGamma(Math.min(1, Math.max(0, c))) * 255);
  return `#${out.map((c) => byte(c).toString(16).padStart(2, '0')).join('')}`;
}

/**
 * @param by -1 (black) to 1 (white)
 * @param chroma factor on the colourfulness
 */
export function shade(hex: string, by: number, chroma = 1) {
  const [l, a, b] = lab(hex);
  return fromLab([l + by, a * chroma, b * chroma]);
}

/** @param amount 0 to 1 */
export function mix(from: string, to: string, amount: number) {
  const a = lab(from);
  const b = lab(to);
  return fromLab(a.map((c, i) => c + (b[i] - c) * amount));
}

export function turnHue(hex: string, degrees: number) {
  const [l, a, b] = lab(hex);
  const t = (degrees * Math.PI) / 180;
  return fromLab([l, a * Math.cos(t) - b * Math.sin(t), a * Math.sin(t) + b * Math.cos(t)]);
}

export function fade(hex: string, alpha: number) {
  const [r, g, b] = rgb(hex).map((c) => Math.round(c * 255));
  return `rgba(${r},${g},${b},${alpha})`;
}

/**
 * How many degrees a colour turns in the light and in the shadow: [from hue, light, shadow]. Lit reds go towards
 * orange, not salmon; yellows in the shadow towards amber, not olive.
 */
const TURNS = [
  [0, 8, -8],
  [22, 14, -10],
  [60, 12, -18],
  [80, 4, -24],
  [118, -6, -20],
  [130, -12, 10],
  [200, -14, 8],
  [285, 14, -8],
  [330, 8, -8],
];

/** Degrees in OKLCH: red 25, yellow 105, green 145, blue 260; nothing for greys. */
export function hueOf(hex: string) {
  const [, a, b] = lab(hex);
  if (Math.hypot(a, b) < 0.04) return undefined;
  return ((Math.atan2(b, a) * 180) / Math.PI + 360) % 360;
}

function turns(hex: string): Point {
  const hue = hueOf(hex);
  if (hue === undefined) return [0, 0];
  const [, light, shadow] = TURNS.findLast(([from]) => hue >= from) as number[];
  return [light, shadow];
}

/** The same hue as light as it can be without growing pale. */
function vivid(hex: string, reach: number) {
  const [l, a, b] = lab(hex);
  for (let up = reach; up > 0.01; up -= 0.01) {
    if (linearRgb(l + up, a, b).every((c) => c > -0.01 && c < 1.01)) return fromLab([l + up, a, b]);
  }
  return hex;
}

/** The steps from shadow to light of one colour; `rich` is its brightest that isn't pale. */
export function tones(base: string) {
  const [l] = lab(base);
  const [light, shadow] = turns(base);
  return {
    deep: mix(turnHue(shade(base, -0.42 * l, 0.95), shadow * 1.2), '#120a3a', 0.12),
    dark: turnHue(shade(base, -0.2 * l, 1.08), shadow * 0.7),
    base,
    light: turnHue(shade(base, 0.26 * (1 - l) + 0.03, 1.12), light * 0.7),
    glow: turnHue(shade(base, 0.44 * (1 - l) + 0.03, 1.15), light * 1.3),
    rich: vivid(turnHue(base, light > 0 ? light * 1.5 : light * 0.4), 0.14),
    pale: mix(turnHue(base, light), '#ffffff', 0.82),
  };
}
