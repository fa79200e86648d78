import { type CanvasMaker, createTile } from '../../render/textures/tile-canvas';

/** Side of the picture in cells, for a hole of size 1. */
export const BLACK_HOLE_ART_SIZE = 1.9;

export const BLACK_HOLE_LAYERS = ['halo', 'core', 'orbit'] as const;
export type BlackHoleLayer = (typeof BLACK_HOLE_LAYERS)[number];

/** The black hole's picture in three layers, for the board and, as image addresses, for the page. */
export interface BlackHoleArt {
  layers: Readonly<Record<BlackHoleLayer, HTMLCanvasElement>>;
  urls: Readonly<Record<BlackHoleLayer, string>>;
}

type Stops = readonly (readonly [offset: number, color: string])[];

const SIZE = 512;
const MIDDLE = SIZE / 2;
/** From the centre to a corner: the gradients are measured by it. */
const REACH = MIDDLE * Math.SQRT2;
const TAU = 2 * Math.PI;

const HALO: Stops = [
  [0, 'rgba(255,118,12,0)'],
  [0.43, 'rgba(255,118,12,0)'],
  [0.52, 'rgba(255,139,22,0.23)'],
  [0.66, 'rgba(255,83,6,0.09)'],
  [0.73, 'rgba(255,76,0,0)'],
];
/** The event horizon, the ring of light around it and its glow. */
const CORE: Stops = [
  [0, '#000000'],
  [0.36, '#000000'],
  [0.39, '#160500'],
  [0.43, '#ff7807'],
  [0.46, '#fff0a8'],
  [0.49, '#f46204'],
  [0.56, 'rgba(255,98,7,0.38)'],
  [0.73, 'rgba(255,98,7,0)'],
];
const HORIZON = 0.36;
/** Both ends of the stream of light, in radians. */
const ORBIT_HEAD = -1.05;
const ORBIT_TAIL = 1.05;

function addStops(gradient: CanvasGradient, stops: Stops): CanvasGradient {
  for (const [offset, color] of stops) gradient.addColorStop(offset, color);
  return gradient;
}

function fillRings(context: CanvasRenderingContext2D, stops: Stops): void {
  context.fillStyle = addStops(context.createRadialGradient(MIDDLE, MIDDLE, 0, MIDDLE, MIDDLE, REACH), stops);
  context.fillRect(0, 0, SIZE, SIZE);
}

function drawCore(context: CanvasRenderingContext2D): void {
  fillRings(context, CORE);
  context.fillStyle = '#000000';
  context.beginPath();
  context.arc(MIDDLE, MIDDLE, HORIZON * REACH, 0, TAU);
  context.fill();
}

/** A stream of light along a third of the disc; turning, it makes the whole hole spin. */
function drawOrbit(context: CanvasRenderingContext2D): void {
  context.translate(MIDDLE, MIDDLE);
  context.scale(1, 0.78);
  context.strokeStyle = addStops(context.createLinearGradient(110, -155, 200, 155), [
    [0, 'rgba(255,240,171,0.92)'],
    [1, 'rgba(255,117,15,0.72)'],
  ]);
  context.lineWidth = 9;
  context.shadowColor = '#ff790f';
  context.shadowBlur = 8;
  context.beginPath();
  context.arc(0, 0, 184, ORBIT_HEAD, ORBIT_TAIL);
  context.stroke();

  // The layer turns towards the head; behind it the light trails off.
  context.shadowColor = 'transparent';
  context.globalCompositeOperation = 'destination-in';
  context.fillStyle = addStops(context.createConicGradient(ORBIT_HEAD - 0.15, 0, 0), [
    [0, 'rgba(0,0,0,0)'],
    [0.04, 'rgba(0,0,0,1)'],
    [0.12, 'rgba(0,0,0,1)'],
    [(ORBIT_TAIL - ORBIT_HEAD + 0.15) / TAU, 'rgba(0,0,0,0)'],
    [1, 'rgba(0,0,0,0)'],
  ]);
  context.fillRect(-SIZE, -SIZE, 2 * SIZE, 2 * SIZE);
}

const PAINTERS: Readonly<Record<BlackHoleLayer, (context: CanvasRenderingContext2D) => void>> = {
  halo: (context) => fillRings(context, HALO),
  core: drawCore,
  orbit: drawOrbit,
};

const drawn = new WeakMap<object, BlackHoleArt>();

/** Draws the picture once for each document. */
export function getBlackHoleArt(document: CanvasMaker): BlackHoleArt {
  const known = drawn.get(document);
  if (known) return known;
  const draw = (layer: BlackHoleLayer): HTMLCanvasElement => {
    const context = createTile(document, SIZE);
    PAINTERS[layer](context);
    return context.canvas;
  };
  const layers = { halo: draw('halo'), core: draw('core'), orbit: draw('orbit') };
  const art = {
    layers,
    urls: {
      halo: layers.halo.toDataURL('image/png'),
      core: layers.core.toDataURL('image/png'),
      orbit: layers.orbit.toDataURL('image/png'),
    },
  };
  drawn.set(document, art);
  return art;
}
