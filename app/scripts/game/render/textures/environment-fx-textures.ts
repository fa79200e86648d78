/*
 * Paints small effect pictures on canvases and hands them out as three.js textures. A request
 * first looks in a map of finished textures; on a miss, the table `PICTURES` gives the size and
 * the function that paints a new tile, and `textureFromCanvas` turns that into a texture. The map
 * belongs to one call of `createEnvironmentFxTextures`, so two callers share no textures. Plain
 * glows scale with their size, while cracks, flame and snowflake use pixel coordinates that fit
 * the size in their entry.
 */
import type { Texture } from 'three';
import { type CanvasMaker, createTile } from './tile-canvas';

export type EnvironmentFxName =
  'lavaHeatHalo' | 'lavaSizzle' | 'lavaCrack' | 'lavaFlame' | 'iceFrostTrail' | 'lavaSmoke';

export interface EnvironmentFxTexturesDeps {
  document: CanvasMaker;
  textureFromCanvas(canvas: HTMLCanvasElement): Texture;
}

/** The small pictures of lava and ice effects, each drawn when first asked for and shared from then on. */
export interface EnvironmentFxTextures {
  get(name: EnvironmentFxName): Texture;
  /** Disposes every picture. Whoever shows one must be gone by then. */
  release(): void;
  /** How many pictures exist at the moment. */
  readonly size: number;
}

type Context = CanvasRenderingContext2D;
type Point = readonly [x: number, y: number];
type Stops = readonly (readonly [offset: number, color: string])[];

interface Picture {
  size: number;
  draw(context: Context, size: number): void;
}

function addStops(gradient: CanvasGradient, stops: Stops): CanvasGradient {
  for (const [offset, color] of stops) gradient.addColorStop(offset, color);
  return gradient;
}

/** Fills the canvas with rings around its centre, from the inner to the outer radius in pixels. */
function fillGlow(context: Context, size: number, inner: number, outer: number, stops: Stops): void {
  // Inside the inner circle the first stop's colour holds, and beyond the outer one the last. Each
  // list of stops used here ends at opacity 0, so the corners of the square stay see-through.
  const middle = size / 2;
  context.fillStyle = addStops(
    context.createRadialGradient(middle, middle, inner, middle, middle, outer),
    stops,
  );
  context.fillRect(0, 0, size, size);
}

/** The radii are fractions of the size. */
const glow = (size: number, inner: number, outer: number, stops: Stops): Picture => ({
  size,
  draw: (context) => fillGlow(context, size, inner * size, outer * size, stops),
});

/**
 * Adds an open line to the current path and leaves `beginPath` and `stroke` to the caller, so that
 * several lines can share one stroke.
 */
function traceLine(context: Context, points: readonly Point[]): void {
  points.forEach(([x, y], index) => {
    if (index === 0) context.moveTo(x, y);
    else context.lineTo(x, y);
  });
}

/**
 * Pixels on a tile of 192. Each branch starts at a corner of a line listed before it, such as [91,
 * 151], so the cracks join.
 */
const CRACKS: readonly (readonly Point[])[] = [
  [
    [96, 184],
    [91, 151],
    [104, 128],
    [96, 99],
    [111, 73],
  ],
  [
    [91, 151],
    [67, 136],
    [55, 112],
  ],
  [
    [104, 128],
    [132, 112],
    [143, 87],
  ],
  [
    [96, 99],
    [77, 82],
    [69, 61],
  ],
  [
    [132, 112],
    [158, 119],
    [174, 104],
  ],
  [
    [67, 136],
    [43, 151],
    [25, 144],
  ],
];

/** Width, colour, glow and its blur: scorched rim, embers, white heat. */
const CRACK_PASSES = [
  [12, 'rgba(92,12,0,0.58)', 'rgba(255,48,0,0.9)', 10],
  [5.5, 'rgba(255,65,4,0.88)', 'rgba(255,48,0,0.9)', 10],
  [2.2, 'rgba(255,238,133,0.98)', 'rgba(255,228,92,1)', 5],
] as const;

function drawCracks(context: Context): void {
  context.lineCap = 'round';
  context.lineJoin = 'round';
  // The passes go from wide to narrow, so each leaves a border of the one below: 5.5 on top of 12
  // leaves 3.25 pixels on either side.
  for (const [width, color, glowColor, blur] of CRACK_PASSES) {
    context.lineWidth = width;
    context.strokeStyle = color;
    context.shadowColor = glowColor;
    context.shadowBlur = blur;
    // All cracks go into one path: stroked one by one, the half-transparent colours would add up
    // where branches meet.
    context.beginPath();
    for (const crack of CRACKS) traceLine(context, crack);
    context.stroke();
  }
}

function drawFlame(context: Context, size: number): void {
  // The gradient runs upwards, from y = 128 at offset 0 to y = 10 at offset 1. The flame's foot at
  // 116 is at 12 / 118 = 0.10, close to full colour, and its tip at 5 lies past the end, where the
  // fill is transparent.
  context.fillStyle = addStops(context.createLinearGradient(0, size, 0, 10), [
    [0, 'rgba(255,36,0,0)'],
    [0.12, 'rgba(255,42,0,0.90)'],
    [0.52, 'rgba(255,132,18,0.92)'],
    [0.82, 'rgba(255,226,105,0.78)'],
    [1, 'rgba(255,250,218,0)'],
  ]);
  context.shadowColor = 'rgba(255,62,0,0.95)';
  context.shadowBlur = 14;
  context.beginPath();
  context.moveTo(18, 116);
  context.bezierCurveTo(2, 84, 31, 69, 27, 39);
  context.bezierCurveTo(47, 51, 48, 17, 66, 5);
  context.bezierCurveTo(68, 38, 103, 42, 93, 73);
  context.bezierCurveTo(120, 63, 127, 97, 108, 116);
  context.closePath();
  context.fill();
}

const FROST_ARMS = 6;

/** The lines of one arm of the snowflake, along x from the centre: the spoke and two pairs of barbs. */
const FROST_ARM: readonly (readonly Point[])[] = [
  [
    [5, 0],
    [47, 0],
  ],
  [
    [17, -7],
    [25, 0],
    [17, 7],
  ],
  [
    [29, -8],
    [38, 0],
    [29, 8],
  ],
];

function drawFrost(context: Context, size: number): void {
  // Must come before the translation, since `fillGlow` counts from the tile's corner, and before
  // the shadow is set, or the glow would cast one too.
  fillGlow(context, size, 2, 0.46 * size, [
    [0, 'rgba(238,253,255,0.62)'],
    [0.32, 'rgba(133,229,255,0.30)'],
    [1, 'rgba(73,182,235,0)'],
  ]);
  context.translate(size / 2, size / 2);
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.strokeStyle = 'rgba(228,252,255,0.96)';
  context.shadowColor = 'rgba(90,218,255,0.9)';
  context.shadowBlur = 8;
  for (let arm = 0; arm < FROST_ARMS; arm++) {
    context.lineWidth = arm % 2 === 0 ? 2.8 : 2.2;
    context.beginPath();
    for (const line of FROST_ARM) traceLine(context, line);
    context.stroke();
    // Each turn adds to the last, so the same points serve all the arms, 60 degrees apart.
    context.rotate((2 * Math.PI) / FROST_ARMS);
  }
  context.fillStyle = 'rgba(255,255,255,0.98)';
  context.beginPath();
  context.arc(0, 0, 5, 0, 2 * Math.PI);
  context.fill();
}

const PICTURES: ReadonlyMap<string, Picture> = new Map<EnvironmentFxName, Picture>([
  [
    'lavaHeatHalo',
    glow(256, 0.16, 0.5, [
      [0, 'rgba(255,210,90,0.65)'],
      [0.42, 'rgba(255,70,18,0.34)'],
      [1, 'rgba(255,30,0,0)'],
    ]),
  ],
  [
    'lavaSizzle',
    glow(96, 0.05, 0.46, [
      [0, 'rgba(255,238,160,0.88)'],
      [0.26, 'rgba(255,130,42,0.55)'],
      [0.72, 'rgba(255,50,0,0.18)'],
      [1, 'rgba(255,40,0,0)'],
    ]),
  ],
  ['lavaCrack', { size: 192, draw: drawCracks }],
  ['lavaFlame', { size: 128, draw: drawFlame }],
  ['iceFrostTrail', { size: 128, draw: drawFrost }],
  [
    'lavaSmoke',
    glow(96, 0.08, 0.48, [
      [0, 'rgba(242,232,216,0.64)'],
      [0.36, 'rgba(190,176,158,0.42)'],
      [1, 'rgba(95,82,72,0)'],
    ]),
  ],
]);

export function createEnvironmentFxTextures(deps: EnvironmentFxTexturesDeps): EnvironmentFxTextures {
  const textures = new Map<EnvironmentFxName, Texture>();

  function draw(name: EnvironmentFxName): Texture {
    const picture = PICTURES.get(name);
    if (!picture) throw new Error(`Unknown environment effect texture: ${name}`);
    const context = createTile(deps.document, picture.size);
    picture.draw(context, picture.size);
    return deps.textureFromCanvas(context.canvas);
  }

  return {
    get(name) {
      let texture = textures.get(name);
      if (!texture) {
        texture = draw(name);
        // Kept only once drawing has succeeded, so a name whose drawing throws is tried again at
        // the next call.
        textures.set(name, texture);
      }
      return texture;
    },
    release() {
      for (const texture of textures.values()) texture.dispose();
      // Without this, `get` would go on handing out the disposed textures; now the next request
      // draws anew.
      textures.clear();
    },
    get size() {
      return textures.size;
    },
  };
}
