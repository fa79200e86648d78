/** A creator may pick any colour; text, borders and icons need one that shows on the dark screen. */

export const DEFAULT_ACCENT = '#A050FF';
/**
 * The same colour as DEFAULT_ACCENT, in decimal channels; change both together.
 */
export const DEFAULT_ACCENT_RGB = '160,80,255';

/**
 * Below either value a colour counts as grey or black, and its hue is not worth keeping.
 */
const HAS_HUE = { saturation: 0.12, brightest: 0.075 };
const SATURATION = { least: 0.68, most: 0.94 };
const LIGHTNESS = { least: 0.56, most: 0.76, step: 0.02 };
const READABLE_LUMINANCE = 0.3;

/**
 * From 0 to 1 here; the text form uses 0 to 255.
 */
type Channels = [red: number, green: number, blue: number];

/** `sector` is the hue, from 0 to 6. */
function fromHsl(sector: number, saturation: number, lightness: number): Channels {
  const chroma = (1 - Math.abs(2 * lightness - 1)) * saturation;
  const lift = lightness - chroma / 2;
  const high = chroma + lift;
  const middle = chroma * (1 - Math.abs((sector % 2) - 1)) + lift;
  if (sector < 1) return [high, middle, lift];
  if (sector < 2) return [middle, high, lift];
  if (sector < 3) return [lift, high, middle];
  if (sector < 4) return [lift, middle, high];
  return sector < 5 ? [middle, lift, high] : [high, lift, middle];
}

/**
 * Undoes the sRGB curve, since luminance has to be summed from linear light.
 */
const linear = (value: number) => (value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4);
const luminance = ([r, g, b]: Channels) => 0.2126 * linear(r) + 0.7152 * linear(g) + 0.0722 * linear(b);

/** Takes and gives channels as in "160,80,255". */
export function _accessibleOnlineUiAccent(rgbValue: string): string {
  // Takes digits only, so 'rgb(', signs and a fourth number for alpha drop out.
  const numbers = (rgbValue.match(/\d+(?:\.\d+)?/g) ?? []).slice(0, 3).map(Number);
  if (numbers.length < 3 || !numbers.every(Number.isFinite)) return DEFAULT_ACCENT_RGB;
  const [r = 0, g = 0, b = 0] = numbers.map((channel) => Math.min(255, channel) / 255);
  const max = Math.max(r, g, b);
  const min = Math.min(r, g, b);
  const delta = max - min;
  const ownLightness = (max + min) / 2;
  // Equal channels give 0 without dividing; for white or black the divisor would be 0 as well.
  const ownSaturation = delta && delta / (1 - Math.abs(2 * ownLightness - 1));
  if (ownSaturation < HAS_HUE.saturation || max < HAS_HUE.brightest) return DEFAULT_ACCENT_RGB;

  let sector = (r - g) / delta + 4;
  // With more blue than green the quotient is negative: -0.5 becomes 5.5, between magenta and red.
  if (max === r) sector = ((g - b) / delta + 6) % 6;
  else if (max === g) sector = (b - r) / delta + 2;
  const saturation = Math.min(SATURATION.most, Math.max(SATURATION.least, ownSaturation));
  let lightness = Math.max(LIGHTNESS.least, ownLightness);
  // Blue adds little luminance, so 0,0,255 climbs from 0.56 to the limit of 0.76 and becomes
  // 136,136,251. The limit also ends the loop for a hue that never reaches the goal.
  while (luminance(fromHsl(sector, saturation, lightness)) < READABLE_LUMINANCE && lightness < LIGHTNESS.most)
    lightness += LIGHTNESS.step;
  return fromHsl(sector, saturation, lightness)
    .map((channel) => Math.round(channel * 255))
    .join(',');
}
