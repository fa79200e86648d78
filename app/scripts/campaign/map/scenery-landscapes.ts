/*
 * Produces the background of a world as SVG strings, together with its colours. A world key picks
 * three land descriptions, and each becomes one layer: things standing on a ridge, the ridge
 * itself, and mist over both. The drawing functions share one signature and return finished
 * markup, so a land can list them as data with counts and sizes. One random source, seeded from
 * the key, runs through the three layers in turn. The number and order of its draws are therefore
 * part of the picture: one more draw early on changes what follows it.
 */
import { type RandomSource, seededRandom } from '../../rules/seeded-random';
import { WORLD_DEFS, type WorldDefinition } from '../../rules/world-defs';

/*
 * The land behind the map: for every world three layers of silhouettes, the farthest first. The style sheet
 * gives them their colours: `body` is the land, `lit` what faces the light, `glow` what shines by itself.
 */

export type SceneColors = Pick<WorldDefinition, 'sky' | 'far' | 'mid' | 'near' | 'ground' | 'accent'>;

export interface Scene {
  /**
   * The land really used, which is the fallback when the requested key has none.
   */
  key: string;
  colors: SceneColors;
  /** SVG content, LAYER_WIDTH × LAYER_HEIGHT. */
  layers(): string[];
}

/** Wide enough for the way that the farthest and the nearest layer move behind one world. */
export const LAYER_WIDTH = 2880;
/**
 * The bottom edge of ridge and mist. Since y grows downwards, a `ground` of 560 leaves 60 units of
 * land beneath it.
 */
export const LAYER_HEIGHT = 620;

/**
 * `x` and `y` give the foot of the thing in layer units, and `size` scales its parts. A function
 * that takes numbers from `random` moves the sequence on for whatever is drawn after it.
 */
type Draw = (x: number, y: number, size: number, random: RandomSource) => string;

interface Land {
  /** Where the ground lies, from the layer's top, and how far it rises above that. */
  ground: number;
  /**
   * Tops lie between `ground - rise` and `ground`: 300 and 130 put them between y 170 and y 300.
   */
  rise: number;
  /** Distance of the peaks. */
  pitch: number;
  /**
   * Joins the tops by straight edges instead of curves. `heightAt` and the ridge path both have to
   * follow it, or things would stand beside the ground.
   */
  sharp?: boolean;
  /** What stands on it. */
  things?: readonly [draw: Draw, count: number, smallest: number, largest: number][];
}

/**
 * Whole units keep the markup short. A width under half a unit would become 0; the fire on a
 * volcano of size 130 is 2.86 wide and becomes 3.
 */
const round = (value: number): number => Math.round(value);
const shape = (part: 'body' | 'lit' | 'glow', path: string): string => `<path class="${part}" d="${path}"/>`;
const line = (part: 'body' | 'lit' | 'glow', path: string, width: number): string =>
  `<path class="${part} line" stroke-width="${round(width)}" d="${path}"/>`;

/** A polygon from points given in parts of its size, y upwards. */
const polygon = (
  x: number,
  y: number,
  size: number,
  points: readonly (readonly [number, number])[],
): string => `M${points.map(([px, py]) => `${round(x + px * size)} ${round(y - py * size)}`).join('L')}Z`;

/**
 * Two half circles, because an SVG arc that ends where it starts draws nothing. A radius of 20.3
 * is written as 20 while the way across is 41; SVG enlarges a radius that is too short to reach,
 * so the halves still meet.
 */
const disc = (x: number, y: number, r: number): string =>
  `M${round(x - r)} ${round(y)}a${round(r)} ${round(r)} 0 1 0 ${round(2 * r)} 0a${round(r)} ${round(r)} 0 1 0 ${round(-2 * r)} 0Z`;

/**
 * Each tier begins below the top of the one before it, so the three overlap without a gap: at size
 * 100 the first ends 62 above the foot and the second begins at 32.
 */
const conifer: Draw = (x, y, size) => {
  const tier = (base: number, top: number, half: number) =>
    polygon(x, y, size, [
      [-half, base],
      [0, top],
      [half, base],
    ]);
  return shape('body', tier(0.08, 0.62, 0.27) + tier(0.32, 0.84, 0.2) + tier(0.56, 1.05, 0.14));
};

/**
 * Takes two random numbers for each of the seven crown discs.
 */
const roundTree: Draw = (x, y, size, random) => {
  const crown = Array.from({ length: 7 }, (_, index) => {
    // The even distance between discs is about 0.9 radians and the random turn is up to 1, so
    // neighbours can bunch together. The larger disc in the middle holds the crown together.
    const angle = (index / 7) * 2 * Math.PI + random();
    const reach = size * (0.17 + random() * 0.08);
    return disc(x + Math.cos(angle) * reach * 1.3, y - size * 0.72 + Math.sin(angle) * reach, size * 0.17);
  });
  return (
    line('body', `M${round(x)} ${round(y + 10)}V${round(y - size * 0.6)}`, size * 0.07) +
    shape('body', crown.join('') + disc(x, y - size * 0.72, size * 0.24))
  );
};

/**
 * The lit side shares the left edge and the apex with the body. It has to come second, since SVG
 * paints in document order.
 */
const pyramid: Draw = (x, y, size) =>
  shape(
    'body',
    polygon(x, y, size, [
      [-0.75, -0.1],
      [0, 0.7],
      [0.75, -0.1],
    ]),
  ) +
  shape(
    'lit',
    polygon(x, y, size, [
      [-0.75, -0.1],
      [0, 0.7],
      [-0.16, -0.1],
    ]),
  );

/**
 * One stroke in three pieces: the trunk, a right arm that leaves at 0.36 and rises to 0.66, and a
 * left arm from 0.24 to 0.5. `at` converts as `polygon` does, in parts of the size with y upwards.
 */
const cactus: Draw = (x, y, size) => {
  const at = (px: number, py: number) => `${round(x + px * size)} ${round(y - py * size)}`;
  return line(
    'body',
    `M${at(0, -0.1)}L${at(0, 0.9)}M${at(0, 0.36)}H${round(x + size * 0.24)}V${round(y - size * 0.66)}M${at(0, 0.24)}H${round(x - size * 0.22)}V${round(y - size * 0.5)}`,
    size * 0.14,
  );
};

/**
 * `lean` lies between -0.1 and 0.1. It moves the summit fully and the lower edge of the lit cap by
 * half, so the cap tilts with the mountain. The flanks go 0.6 of the size below the foot, where
 * the land drawn afterwards covers them.
 */
const peak: Draw = (x, y, size, random) => {
  const lean = (random() - 0.5) * 0.2;
  return (
    shape(
      'body',
      polygon(x, y, size, [
        [-0.84, -0.6],
        [-0.3, 0.42],
        [lean - 0.05, 1],
        [lean + 0.07, 0.97],
        [0.34, 0.36],
        [0.9, -0.6],
      ]),
    ) +
    shape(
      'lit',
      polygon(x, y, size, [
        [lean - 0.05, 1],
        [lean + 0.07, 0.97],
        [0.17 + lean / 2, 0.7],
        [0.04 + lean / 2, 0.76],
        [-0.05 + lean / 2, 0.6],
        [-0.16 + lean / 2, 0.74],
      ]),
    )
  );
};

/** A crater, and fire that runs down from it. */
const volcano: Draw = (x, y, size, random) => {
  // A stream starts just under the rim and spreads outwards: one from -0.09 ends at -0.234, at a
  // height between 0.2 and 0.56. It takes three random numbers, the end first and then the two
  // bends.
  const stream = (from: number) => {
    const bend = () => (random() - 0.5) * 0.12;
    const at = (px: number, py: number) => `${round(x + px * size)} ${round(y - py * size)}`;
    const end = 0.2 + random() * 0.36;
    return `M${at(from, 0.8)}C${at(from * 1.2 + bend(), 0.64)} ${at(from * 2.2 + bend(), 0.56)} ${at(from * 2.6, end)}`;
  };
  return (
    shape(
      'body',
      polygon(x, y, size, [
        [-1.13, -0.6],
        [-0.34, 0.36],
        [-0.15, 0.82],
        [0.15, 0.82],
        [0.32, 0.38],
        [1.13, -0.6],
      ]),
    ) +
    line('glow', stream(-0.09) + stream(0.03) + stream(0.11), size * 0.022) +
    `<ellipse class="glow" cx="${round(x)}" cy="${round(y - size * 0.82)}" rx="${round(size * 0.15)}" ry="${round(size * 0.035)}"/>`
  );
};

/**
 * `lean` shifts the three upper points by up to a quarter of the size while the foot stays in
 * place. The lit face reuses the left edge and the tip, so both shapes tilt alike.
 */
const crystal: Draw = (x, y, size, random) => {
  const lean = (random() - 0.5) * 0.5;
  return (
    shape(
      'body',
      polygon(x, y, size, [
        [-0.15, -0.1],
        [lean - 0.17, 0.75],
        [lean, 1],
        [lean + 0.15, 0.72],
        [0.14, -0.1],
      ]),
    ) +
    shape(
      'lit',
      polygon(x, y, size, [
        [-0.15, -0.1],
        [lean - 0.17, 0.75],
        [lean, 1],
        [-0.02, -0.1],
      ]),
    )
  );
};

/**
 * The branches fan out from one foot: the middle one reaches 0.95 of the size, the outermost 0.63.
 * The control point has just a fifth of the lean, so a branch leaves almost upright and bends
 * outwards higher up.
 */
const coral: Draw = (x, y, size, random) => {
  const branches = Array.from({ length: 5 }, (_, index) => {
    const lean = (index - 2) * 0.2 + (random() - 0.5) * 0.1;
    const top = 0.95 - Math.abs(index - 2) * 0.16;
    return `M${round(x)} ${round(y + 12)}Q${round(x + lean * size * 0.2)} ${round(y - size * 0.4)} ${round(x + lean * size)} ${round(y - size * top)}`;
  });
  return line('body', branches.join(''), size * 0.09);
};

/**
 * `t` mirrors the control point of the curve before it, which turns the two pieces into an S about
 * 1.05 sizes high.
 */
const kelp: Draw = (x, y, size) =>
  line(
    'body',
    `M${round(x)} ${round(y + 14)}q${round(size * 0.16)} ${round(-size * 0.3)} 0 ${round(-size * 0.55)}t0 ${round(-size * 0.5)}`,
    size * 0.07,
  );

/**
 * Heights run from 0.55 to 1, and a column above 0.8 gets a capital. A draw of 0.5 gives 0.775 and
 * a bare, uneven top; 0.6 gives 0.82 and a capital. The uneven point is drawn in both cases, so
 * both take two random numbers.
 */
const column: Draw = (x, y, size, random) => {
  const height = 0.55 + random() * 0.45;
  const shaft = [
    [-0.1, -0.1],
    [-0.1, height],
    [0.02, height + (random() - 0.5) * 0.12],
    [0.1, height],
    [0.1, -0.1],
  ] as const;
  const whole = height > 0.8;
  const capital = [
    [-0.17, height],
    [-0.17, height + 0.08],
    [0.17, height + 0.08],
    [0.17, height],
  ] as const;
  return (
    shape('body', polygon(x, y, size, shaft) + (whole ? polygon(x, y, size, capital) : '')) +
    line('lit', `M${round(x - size * 0.06)} ${round(y)}V${round(y - size * (height - 0.04))}`, size * 0.03)
  );
};

/**
 * The arc spans 0.72 of the size with a radius of 0.36, exactly a half circle, so it runs into the
 * two posts without a corner.
 */
const arch: Draw = (x, y, size) =>
  line(
    'body',
    `M${round(x - size * 0.36)} ${round(y + 12)}V${round(y - size * 0.5)}a${round(size * 0.36)} ${round(size * 0.36)} 0 0 1 ${round(size * 0.72)} 0V${round(y + 12)}`,
    size * 0.15,
  );

/**
 * The centre is 0.1 to 0.4 of the size above the foot and the wheel's radius is 0.4, so its lower
 * rim is at the foot or beneath it and the gear looks sunk into the ground.
 */
const gear: Draw = (x, y, size, random) => {
  const centre = y - size * (0.1 + random() * 0.3);
  const teeth = Array.from({ length: 10 }, (_, index) => {
    const angle = (index / 10) * 2 * Math.PI;
    return `M${round(x)} ${round(centre)}l${round(Math.cos(angle) * size * 0.5)} ${round(Math.sin(angle) * size * 0.5)}`;
  });
  return (
    line('body', teeth.join(''), size * 0.13) +
    shape('body', disc(x, centre, size * 0.4)) +
    `<circle class="lit line" stroke-width="${round(size * 0.045)}" cx="${round(x)}" cy="${round(centre)}" r="${round(size * 0.27)}"/>`
  );
};

const chimney: Draw = (x, y, size) =>
  shape(
    'body',
    polygon(x, y, size, [
      [-0.13, -0.1],
      [-0.08, 0.92],
      [-0.12, 0.92],
      [-0.12, 1],
      [0.12, 1],
      [0.12, 0.92],
      [0.08, 0.92],
      [0.13, -0.1],
    ]),
  ) + shape('glow', disc(x, y - size * 0.5, size * 0.025) + disc(x, y - size * 0.64, size * 0.025));

/**
 * Doesn't stand on the land: the centre is 1.5 sizes above the foot, so at size 200 the lower edge
 * floats 216 units up. The ring is rotated about that same centre, otherwise the tilt would carry
 * it off the disc.
 */
const planet: Draw = (x, y, size) =>
  shape('body', disc(x, y - size * 1.5, size * 0.42)) +
  shape('lit', disc(x - size * 0.1, y - size * 1.6, size * 0.26)) +
  `<ellipse class="lit line" stroke-width="${round(size * 0.04)}" cx="${round(x)}" cy="${round(y - size * 1.5)}" rx="${round(size * 0.72)}" ry="${round(size * 0.15)}" transform="rotate(-16 ${round(x)} ${round(y - size * 1.5)})"/>`;

/** Lies in the valleys. Its name is the page's, where other scenes have theirs. */
const mist = (name: string, top: number): string =>
  `<linearGradient id="${name}" x2="0" y2="1"><stop stop-opacity="0"/><stop offset="1" stop-opacity="0.5"/></linearGradient><path fill="url(#${name})" d="M0 ${top}H${LAYER_WIDTH}V${LAYER_HEIGHT}H0Z"/>`;

/** One layer: its ground as a row of hills or crags, and what stands on it. */
function drawLand(land: Land, name: string, random: RandomSource): string {
  const { ground, rise, pitch, sharp = false, things = [] } = land;
  const tops: number[] = [];
  // Running one pitch past the width puts the last top beyond the right edge, so `heightAt` finds
  // a right neighbour for each x within the layer. A pitch of 360 gives ten tops, from 0 to 3240.
  for (let x = 0; x <= LAYER_WIDTH + pitch; x += pitch) tops.push(ground - random() * rise);
  const heightAt = (x: number): number => {
    const index = Math.floor(x / pitch);
    const part = x / pitch - index;
    // Easing follows the curved ridge closely. Between tops at 200 and 100, a quarter of the way
    // gives 0.156 and a height of about 184, where a straight edge would give 175.
    const eased = sharp ? part : part * part * (3 - 2 * part);
    return tops[index]! + (tops[index + 1]! - tops[index]!) * eased;
  };
  const ridge = tops.map((top, index) => {
    const x = index * pitch;
    if (index === 0) return `M0 ${LAYER_HEIGHT}V${round(top)}`;
    // Both control points lie halfway across, each level with its own top. The curve is therefore
    // flat at the tops, and neighbouring hills join without a kink.
    const middle = round(x - pitch / 2);
    return sharp
      ? `L${x} ${round(top)}`
      : `C${middle} ${round(tops[index - 1]!)} ${middle} ${round(top)} ${x} ${round(top)}`;
  });
  const standing = things.flatMap(([draw, count, smallest, largest]) =>
    Array.from({ length: count }, (_, index) => {
      // Each thing has a strip of its own and stays within 0.15 to 0.85 of it, which spreads them
      // without a visible grid. With six things a strip is 480 wide, and the first stands between
      // 72 and 408.
      const x = ((index + 0.15 + random() * 0.7) / count) * LAYER_WIDTH;
      // The foot is sunk 6 units below the ridge. The position is drawn first, then the size, then
      // what the shape itself takes.
      return draw(x, heightAt(x) + 6, smallest + random() * (largest - smallest), random);
    }),
  );
  // Paint order matters: the ground comes after the things and hides their feet, and the mist lies
  // over both.
  return standing.join('') + shape('body', `${ridge.join('')}V${LAYER_HEIGHT}Z`) + mist(name, ground - rise);
}

/**
 * In each triple `ground` grows from layer to layer, so a nearer ridge lies lower and leaves the
 * farther ones in view. Within `things`, later entries are painted over earlier ones. Changing a
 * count also shifts the random numbers of the layers after it.
 */
const LANDS: Readonly<Record<string, readonly [Land, Land, Land]>> = {
  forest: [
    { ground: 300, rise: 130, pitch: 360, things: [[conifer, 60, 50, 100]] },
    { ground: 400, rise: 90, pitch: 300, things: [[conifer, 34, 120, 210]] },
    {
      ground: 540,
      rise: 50,
      pitch: 240,
      things: [
        [roundTree, 9, 170, 260],
        [conifer, 12, 150, 280],
      ],
    },
  ],
  desert: [
    { ground: 330, rise: 60, pitch: 480, things: [[pyramid, 6, 160, 330]] },
    { ground: 430, rise: 110, pitch: 420 },
    { ground: 560, rise: 80, pitch: 360, things: [[cactus, 9, 90, 170]] },
  ],
  ice: [
    { ground: 360, rise: 60, pitch: 180, sharp: true, things: [[peak, 11, 190, 360]] },
    { ground: 450, rise: 70, pitch: 220, sharp: true, things: [[peak, 9, 110, 220]] },
    { ground: 560, rise: 50, pitch: 320, things: [[crystal, 12, 70, 150]] },
  ],
  ocean: [
    { ground: 360, rise: 140, pitch: 260, things: [[coral, 14, 70, 130]] },
    { ground: 460, rise: 90, pitch: 240, things: [[coral, 14, 130, 220]] },
    {
      ground: 560,
      rise: 60,
      pitch: 260,
      things: [
        [kelp, 26, 160, 330],
        [coral, 8, 90, 150],
      ],
    },
  ],
  volcano: [
    { ground: 380, rise: 70, pitch: 150, sharp: true, things: [[volcano, 6, 240, 430]] },
    { ground: 460, rise: 90, pitch: 130, sharp: true, things: [[volcano, 5, 130, 210]] },
    { ground: 570, rise: 80, pitch: 90, sharp: true },
  ],
  ruins: [
    { ground: 340, rise: 120, pitch: 340, things: [[arch, 7, 120, 190]] },
    {
      ground: 450,
      rise: 70,
      pitch: 320,
      things: [
        [column, 22, 150, 260],
        [arch, 4, 190, 260],
      ],
    },
    {
      ground: 560,
      rise: 50,
      pitch: 260,
      things: [
        [column, 9, 130, 250],
        [roundTree, 6, 130, 200],
      ],
    },
  ],
  machine: [
    { ground: 360, rise: 60, pitch: 120, sharp: true, things: [[chimney, 18, 140, 310]] },
    {
      ground: 460,
      rise: 50,
      pitch: 200,
      sharp: true,
      things: [
        [gear, 9, 180, 330],
        [chimney, 7, 180, 300],
      ],
    },
    { ground: 570, rise: 30, pitch: 160, sharp: true, things: [[gear, 11, 120, 240]] },
  ],
  cosmic: [
    {
      ground: 400,
      rise: 90,
      pitch: 200,
      sharp: true,
      things: [
        [planet, 3, 110, 210],
        [crystal, 20, 110, 230],
      ],
    },
    { ground: 470, rise: 70, pitch: 220, sharp: true, things: [[crystal, 24, 120, 270]] },
    { ground: 570, rise: 50, pitch: 260, sharp: true, things: [[crystal, 22, 70, 190]] },
  ],
  inferno: [
    { ground: 370, rise: 120, pitch: 110, sharp: true, things: [[volcano, 9, 260, 470]] },
    { ground: 460, rise: 130, pitch: 90, sharp: true, things: [[crystal, 16, 130, 260]] },
    { ground: 570, rise: 110, pitch: 70, sharp: true },
  ],
};

/**
 * Used for a land whose key has no entry in `WORLD_DEFS`.
 */
const INFERNO_COLORS: SceneColors = {
  sky: '#1A0508',
  far: '#26070C',
  mid: '#7A1710',
  near: '#E84B29',
  ground: '#120306',
  accent: '#FFB03A',
};

/** Worlds that players made float before the stars. */
const OPEN_SKY = 'cosmic';

/**
 * An undefined, empty or unknown key gets the open sky, in its land as well as its colours.
 */
export function sceneOf(worldKey: string | undefined): Scene {
  const key = worldKey && worldKey in LANDS ? worldKey : OPEN_SKY;
  return {
    key,
    colors: WORLD_DEFS.find((world) => world.key === key) ?? INFERNO_COLORS,
    layers() {
      // Created inside the call, so asking for the layers again starts the sequence anew. For
      // `ice` the seed is 3 × 7919 + 99 = 23856.
      const random = seededRandom(key.length * 7919 + key.charCodeAt(1));
      // Key and index keep the gradient names of different layers apart. Two scenes with one key
      // repeat the names, but their gradients are identical.
      return LANDS[key]!.map((land, index) => drawLand(land, `campaign-mist-${key}-${index}`, random));
    },
  };
}
