/**
 * A backdrop is described, not drawn: a sky, one light, and layers from back to front. `paint.ts` turns that into
 * pixels. Places and lengths are those of the 1920 × 1080 stage. Frame and panels leave two strips free, x 280 to 600
 * and 1320 to 1490: that is where a scene's subject stands. Play blurs it a little, the maps show it as it is.
 */
import type { Point } from '../place';
import type { Sheet } from '../svg';

export const STAGE = { width: 1920, height: 1080 };

export interface Light {
  x: number;
  y: number;
  colour: string;
  /** How far it brightens the air. */
  reach: number;
  /** The radius of the sun or moon, where one is seen. */
  disc?: number;
}

/** How far away a layer is. */
export interface Distance {
  /** 0 keeps its colours, 1 is lost in the air. */
  depth: number;
  /** Mist thickens from the first height down to the second. */
  mist?: Point;
}

/** Land in relief, with its own shadows. */
export interface Massif extends Distance {
  kind: 'massif';
  form: 'peaks' | 'volcano' | 'mesas' | 'dunes' | 'hills';
  foot: number;
  /** Of each: x, height, half its width. */
  summits: Point[];
  lit: string;
  shade: string;
  /** Snow or grass, on what is flat enough. */
  cover?: string;
  seed?: number;
}

/** SVG markup, which gets relief, grain and a rim of light. */
export interface Things extends Distance {
  kind: 'things';
  markup: string;
  /** How far the outline frays. */
  rough?: number;
  /** The width over which edges round off. */
  bevel?: number;
  grain?: number;
  /** Above 1, the grain runs upright like bark; below, it lies like strata. */
  fibre?: number;
  rim?: number;
}

/** Drawings in full colour, as frames and islands have them. They lose their ink and are modelled instead. */
export interface Figures extends Distance {
  kind: 'figures';
  markup: string;
  /** How full their forms are; 1 suits what is 300 high. */
  size?: number;
  /** Where they stand on the ground, which then takes their shadows. */
  foot?: number;
  /** 0 stands in the light, 1 is a silhouette. */
  gloom?: number;
  /** How much their brightest colours shine by themselves, as windows and lamps do at night. */
  embers?: number;
}

/** SVG markup that shines by itself. */
export interface Glow {
  kind: 'glow';
  markup: string;
  halo?: number;
  rough?: number;
}

/** Cloud, smoke or steam. Without a shade it shines, as a nebula does. */
export interface Vapour {
  kind: 'vapour';
  /** Of each: x, y and the two radii. */
  banks: Point[];
  lit: string;
  shade?: string;
  /** The size of its billows. */
  size?: number;
  /** Above 1 they are drawn out sideways. */
  stretch?: number;
  opacity?: number;
  seed?: number;
}

/** A level surface from `y` down. Water mirrors what is painted so far; lava glows between its crusts. */
export interface Plain {
  kind: 'water' | 'lava';
  y: number;
  colour: string;
}

/** The light streams past everything painted so far. */
export interface Rays {
  kind: 'rays';
  strength: number;
}

export type Layer = Massif | Things | Figures | Glow | Vapour | Plain | Rays;

export interface Scene {
  /** The air from the top of the stage to its bottom; whatever is far takes its colour. */
  sky: string[];
  light: Light;
  /** What corners and the middle darken to. */
  dusk: string;
  layers: Layer[];
}

export type Backdrop = (sheet: Sheet) => Scene;

type Rest<T, Given extends keyof T> = Omit<T, Given | 'kind'>;
type Markup = string | string[];

const joined = (markup: Markup) => [markup].flat().join('');

export const massif = (form: Massif['form'], rest: Rest<Massif, 'form'>): Massif => ({
  kind: 'massif',
  form,
  ...rest,
});

export const things = (look: Rest<Things, 'markup'>, ...markup: Markup[]): Things => ({
  kind: 'things',
  markup: joined(markup.flat()),
  ...look,
});

export const figures = (look: Rest<Figures, 'markup'>, ...markup: Markup[]): Figures => ({
  kind: 'figures',
  markup: joined(markup.flat()),
  ...look,
});

export const glow = (markup: Markup, halo = 1, rough = 0): Glow => ({
  kind: 'glow',
  markup: joined(markup),
  halo,
  rough,
});

export const vapour = (look: Rest<Vapour, 'banks'>, ...banks: Point[]): Vapour => ({
  kind: 'vapour',
  banks,
  ...look,
});

export const water = (y: number, colour: string): Plain => ({ kind: 'water', y, colour });

export const lava = (y: number, crust: string): Plain => ({ kind: 'lava', y, colour: crust });

export const rays = (strength: number): Rays => ({ kind: 'rays', strength });
