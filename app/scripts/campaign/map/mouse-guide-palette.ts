/** The colours of the path that shows where a click sends the piece. */
export interface MouseGuidePalette {
  /** The path's edge and its glow. */
  color: string;
  arrow: string;
  edge: string;
  /** The sheen that moves along the path, its head and the target ring. */
  arrowDark: string;
}

const palette = (color: string, arrow: string, edge: string, arrowDark: string): MouseGuidePalette =>
  Object.freeze({ color, arrow, edge, arrowDark });

/** For a colour that is nearly grey, or none. */
const DEFAULT_PALETTE = palette('#C58CFF', '#E0C5FF', '#AD63FF', '#6423B5');
const RED = palette('#FF707C', '#FFB0B7', '#FF4355', '#B91834');

/** By the hue below which they hold. Red lies on both sides of 0. */
const HUE_BANDS: readonly (readonly [below: number, MouseGuidePalette])[] = [
  [15, RED],
  [45, palette('#FF9F45', '#FFD09A', '#FF7A1F', '#B64B0D')],
  [70, palette('#FFD84D', '#FFF0A3', '#FFC928', '#946400')],
  [165, palette('#52E58A', '#A1F5BF', '#29CF69', '#087A3D')],
  [205, palette('#48DDEB', '#A0F2F8', '#20C5D8', '#087784')],
  [255, palette('#6EA8FF', '#B8D5FF', '#438CF7', '#1F57B5')],
  [295, palette('#B783FF', '#DCC1FF', '#9856F2', '#6423B5')],
  [345, palette('#F47CDA', '#FFBDEA', '#E854C8', '#A82086')],
  [360, RED],
];

const LEAST_SATURATION = 0.16;
const HEX_COLOR = /^#?([0-9a-f]{2})([0-9a-f]{2})([0-9a-f]{2})$/i;

function channelsOf(color: unknown): [red: number, green: number, blue: number] | null {
  const match = typeof color === 'string' && HEX_COLOR.exec(color);
  return match ? [parseInt(match[1]!, 16), parseInt(match[2]!, 16), parseInt(match[3]!, 16)] : null;
}

/** "#FFD166" as "255,209,102", for the style sheet to add a transparency. */
export const hexToRgbString = (color: unknown, fallback = '255,209,102'): string =>
  channelsOf(color)?.join() ?? fallback;

function hueOf([red, green, blue]: readonly [number, number, number], strongest: number, delta: number) {
  if (delta === 0) return 0;
  let sextant = 4 + (red - green) / delta;
  if (strongest === red) sextant = ((green - blue) / delta) % 6;
  else if (strongest === green) sextant = 2 + (blue - red) / delta;
  return (60 * sextant + 360) % 360;
}

/** A saturated, legible palette of the accent's family. */
export function mouseGuidePalette(accent: unknown): MouseGuidePalette {
  const channels = channelsOf(accent);
  if (!channels) return DEFAULT_PALETTE;
  const strongest = Math.max(...channels);
  const delta = strongest - Math.min(...channels);
  if (strongest === 0 || delta / strongest < LEAST_SATURATION) return DEFAULT_PALETTE;
  const hue = hueOf(channels, strongest, delta);
  return HUE_BANDS.find(([below]) => hue < below)?.[1] ?? RED;
}

export function applyMouseGuidePalette(accent: unknown, target: HTMLElement | null | undefined): void {
  if (!target) return;
  const { color, arrow, edge, arrowDark } = mouseGuidePalette(accent);
  const values = {
    color,
    rgb: hexToRgbString(color, '197,140,255'),
    arrow,
    edge,
    'arrow-dark': arrowDark,
    'arrow-dark-rgb': hexToRgbString(arrowDark, '100,35,181'),
  };
  for (const [name, value] of Object.entries(values))
    target.style.setProperty(`--mouse-guide-${name}`, value);
}
