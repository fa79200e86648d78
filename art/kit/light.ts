/**
 * The one light: from the upper left, for every picture. Each function returns a filter url for the sheet.
 *
 *   path(d, '#888', { filter: surface(sheet, { bevel: 6, grain: 0.3 }) })   a lit, rough body
 *   group(markup, { filter: dropShadow(sheet, { distance: 8 }) })
 *   group(markup, { filter: glow(sheet, '#ffcc44', 10) })
 *
 * `surface` is what all materials are made of: the shape's edge and a noise form a relief, the light falls
 * on it, and the fill keeps its colour where the surface is flat.
 */
import type { Point } from './place';
import type { Sheet } from './svg';

const LIGHT = { azimuth: 225, elevation: 52 };

const distant = `<feDistantLight azimuth="${LIGHT.azimuth}" elevation="${LIGHT.elevation}"/>`;
const flat = Math.sin((LIGHT.elevation * Math.PI) / 180);

export interface SurfaceOptions {
  /** Width in pixels over which the edge rounds off. */
  bevel?: number;
  /** How high the body stands (0 is flat, 1 usual, 2 strong). */
  height?: number;
  /** Relief of the noise, 0 to 1. */
  grain?: number;
  /** Of the noise, per pixel; two numbers make fibres. */
  frequency?: number | Point;
  octaves?: number;
  /** How much the colour wanders, 0 to 1. */
  mottle?: number;
  mottleFrequency?: number | string;
  /** Strength of the highlights, 0 to 1. */
  shine?: number;
  /** Their sharpness, 5 (soft) to 60 (glass). */
  gloss?: number;
  /** Their colour. */
  sheen?: string;
  /** Shadows turn red-brown, 0 to 1: gold would look green in grey ones. */
  warmth?: number;
  seed?: number;
  margin?: number;
}

export function surface(sheet: Sheet, options: SurfaceOptions = {}) {
  const { bevel = 5, height = 1, grain = 0, frequency = 0.05, octaves = 3, seed = 1, margin = 0.1 } = options;
  const {
    mottle = 0,
    mottleFrequency = 0.015,
    shine = 0,
    gloss = 18,
    sheen = '#ffffff',
    warmth = 0,
  } = options;
  const scale = sheet.oversample;
  const steps = [];
  const base = Array.isArray(frequency) ? frequency.join(' ') : frequency;
  // Equal grain looks equally rough whatever the frequency and the bevel: fine noise is steeper.
  const finest = Array.isArray(frequency) ? Math.max(...frequency) : frequency;
  const weight = Math.min(1, (0.05 / finest) ** 0.6) * 0.5 * Math.min(1.4, 7 / bevel);
  if (grain > 0) {
    steps.push(
      `<feTurbulence type="fractalNoise" baseFrequency="${base}" numOctaves="${octaves}" seed="${seed}" result="n"/>`,
      `<feColorMatrix in="n" values="0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 ${1.8 * grain} 0 0 0 ${0.5 - 0.9 * grain}" result="noise"/>`,
    );
  }
  // Blurred alpha falls to half at the edge: doubled and shifted, the relief starts at the rim.
  steps.push(
    `<feGaussianBlur in="SourceAlpha" stdDeviation="${bevel / 2}"/>`,
    `<feComponentTransfer result="edge"><feFuncA type="linear" slope="1.6" intercept="-0.6"/></feComponentTransfer>`,
  );
  if (grain > 0) {
    steps.push(
      `<feComposite in="edge" in2="noise" operator="arithmetic" k1="0" k2="0.62" k3="${weight.toFixed(3)}" k4="0" result="relief"/>`,
    );
  }
  const relief = grain > 0 ? 'relief' : 'edge';
  const surfaceScale = bevel * height * 0.75 * scale * (grain > 0 ? 1.5 : 1);
  steps.push(
    `<feDiffuseLighting in="${relief}" surfaceScale="${surfaceScale}" diffuseConstant="${0.5 / flat}" lighting-color="#fff" result="lit">${distant}</feDiffuseLighting>`,
  );
  // A smooth relief has so few steps that they would show.
  const soften = (name: string) =>
    grain > 0 ? '' : `<feGaussianBlur in="${name}" stdDeviation="${0.4 + bevel * 0.08}" result="${name}"/>`;
  steps.push(soften('lit'));
  if (warmth > 0) {
    steps.push(
      `<feColorMatrix in="lit" values="1 0 0 0 0 0 ${1 + warmth} 0 0 ${-warmth / 2} 0 0 1 0 0 0 0 0 1 0" result="lit"/>`,
    );
  }
  let ground = 'SourceGraphic';
  if (mottle > 0) {
    steps.push(
      `<feTurbulence type="fractalNoise" baseFrequency="${mottleFrequency}" numOctaves="3" seed="${seed + 11}"/>`,
      `<feColorMatrix values="${2.4 * mottle} 0 0 0 ${0.5 - 1.2 * mottle} ${2.4 * mottle} 0 0 0 ${0.5 - 1.2 * mottle} ${2.4 * mottle} 0 0 0 ${0.5 - 1.2 * mottle} 0 0 0 0 1" result="cloud"/>`,
      `<feComposite in="SourceGraphic" in2="cloud" operator="arithmetic" k1="2" k2="0" k3="0" k4="0" result="ground"/>`,
    );
    ground = 'ground';
  }
  steps.push(
    `<feComposite in="${ground}" in2="lit" operator="arithmetic" k1="1.6" k2="0.2" k3="0" k4="0" result="body"/>`,
  );
  if (shine > 0) {
    steps.push(
      `<feSpecularLighting in="${relief}" surfaceScale="${surfaceScale}" specularConstant="${shine}" specularExponent="${gloss}" lighting-color="${sheen}" result="spark">${distant}</feSpecularLighting>`,
      soften('spark'),
      `<feComposite in="body" in2="spark" operator="arithmetic" k1="0" k2="1" k3="1" k4="0" result="body"/>`,
    );
  }
  steps.push(`<feComposite in="body" in2="SourceAlpha" operator="in"/>`);
  return sheet.filter(steps.join(''), { margin });
}

/**
 * The shadow that a thing casts, away from the light. Never use it on a block's symbol: the game outlines
 * it.
 */
export function dropShadow(
  sheet: Sheet,
  {
    distance = 6,
    soft = distance * 0.7,
    opacity = 0.5,
    colour = '#0a0618',
    margin = 0.25,
  }: { distance?: number; soft?: number; opacity?: number; colour?: string; margin?: number } = {},
) {
  const d = Math.round(distance * Math.SQRT1_2 * 100) / 100;
  return sheet.filter(
    `<feDropShadow dx="${d}" dy="${d}" stdDeviation="${soft}" flood-color="${colour}" flood-opacity="${opacity}"/>`,
    { margin },
  );
}

/** Light that a thing gives off all around. */
export function glow(
  sheet: Sheet,
  colour: string,
  radius = 8,
  { strength = 1, margin = 0.5 }: { strength?: number; margin?: number } = {},
) {
  return sheet.filter(
    `<feGaussianBlur in="SourceAlpha" stdDeviation="${radius}" result="b"/><feFlood flood-color="${colour}" flood-opacity="${strength}"/><feComposite in2="b" operator="in" result="g"/><feMerge><feMergeNode in="g"/><feMergeNode in="g"/><feMergeNode in="SourceGraphic"/></feMerge>`,
    { margin },
  );
}

/**
 * A shadow inside the shape, along the sides that face away from the light (or, with a negative distance,
 * towards it): hollows, windows, recessed panels.
 */
export function innerShadow(
  sheet: Sheet,
  {
    distance = 6,
    soft = 5,
    colour = '#05030f',
    opacity = 0.7,
  }: { distance?: number; soft?: number; colour?: string; opacity?: number } = {},
) {
  const d = Math.round(-distance * Math.SQRT1_2 * 100) / 100;
  return sheet.filter(
    `<feFlood flood-color="${colour}" flood-opacity="${opacity}"/><feComposite in2="SourceAlpha" operator="out"/><feOffset dx="${d}" dy="${d}"/><feGaussianBlur stdDeviation="${soft}"/><feComposite in2="SourceAlpha" operator="in" result="s"/><feMerge><feMergeNode in="SourceGraphic"/><feMergeNode in="s"/></feMerge>`,
  );
}

export function blur(sheet: Sheet, radius: number) {
  return sheet.filter(`<feGaussianBlur stdDeviation="${radius}"/>`, { margin: 0.5 });
}

/** A firm dark line around everything in a group, like the one that the game draws around symbols. */
export function outline(sheet: Sheet, width = 5, colour = '#272b3a') {
  // Blurred and cut off low, the silhouette grows with round corners.
  return sheet.filter(
    `<feGaussianBlur in="SourceAlpha" stdDeviation="${width / 1.3}"/><feComponentTransfer result="wide"><feFuncA type="linear" slope="12" intercept="-0.9"/></feComponentTransfer><feFlood flood-color="${colour}"/><feComposite in2="wide" operator="in" result="line"/><feMerge><feMergeNode in="line"/><feMergeNode in="SourceGraphic"/></feMerge>`,
    { margin: 0.12 },
  );
}
