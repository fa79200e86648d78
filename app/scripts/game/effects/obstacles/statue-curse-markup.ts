/*
 * Builds the elements for two statue effects and starts their animations straight away; the caller
 * adds the returned element to the page and takes it off again. For the curse one curve is worked
 * out from source to target, and both the ray and the sparks follow it, so they stay together. The
 * sequence comes from animation delays alone, with no timers. Positions are stage pixels. The last
 * animation, a ring at the target, is over after 500 + 520 = 1020 ms, so the caller has to keep
 * the curse at least that long.
 */
import type { StagePoint } from '../../render/stage-projection';

/*
 * The curse as it crosses the stage: rings close in on the statue, a ray winds to its victim, sparks ride along it,
 * and cracks break out where it strikes. Everything is handed to the page's own animations at once.
 */

const SVG = 'http://www.w3.org/2000/svg';
const GLIDE = 'cubic-bezier(.22, .7, .25, 1)';

interface Timing {
  delay: number;
  duration: number;
  easing: string;
}

/** A game without a layout has no element animations. */
function animate(element: Element, frames: Keyframe[], timing: Timing): void {
  // Filling both ways holds the first frame during the delay and the last one afterwards. The
  // frames passed in begin and end at opacity 0, so a late starter stays hidden and a finished one
  // does not flash back.
  element.animate?.(frames, { ...timing, fill: 'both' });
}

/** A lone element over the stage that the pointer passes through. */
function createStageLayer(document: Document, style: Partial<CSSStyleDeclaration>): HTMLElement {
  const layer = document.createElement('div');
  Object.assign(layer.style, { position: 'absolute', pointerEvents: 'none', ...style });
  return layer;
}

function createDot(document: Document, size: number, style: Partial<CSSStyleDeclaration>): HTMLElement {
  // Opacity 0 keeps the dot unseen where nothing animates it. Border-box keeps a border inside
  // `size`, which the centring of the rings relies on. `style` comes last, so it can override
  // these defaults.
  return createStageLayer(document, {
    width: `${size}px`,
    height: `${size}px`,
    boxSizing: 'border-box',
    borderRadius: '50%',
    opacity: '0',
    ...style,
  });
}

const RING_SIZE = 60;

const SOURCE_RING = {
  duration: 600,
  frames: [
    { transform: 'scale(.35)', opacity: 0 },
    { transform: 'scale(.92)', opacity: 0.9, offset: 0.32 },
    { transform: 'scale(1.38)', opacity: 0.38, offset: 0.72 },
    { transform: 'scale(1.65)', opacity: 0 },
  ],
};
const TARGET_RING = {
  duration: 520,
  frames: [
    { transform: 'scale(.28)', opacity: 0 },
    { transform: 'scale(.72)', opacity: 0.95, offset: 0.34 },
    { transform: 'scale(1.32)', opacity: 0.72, offset: 0.72 },
    { transform: 'scale(1.58)', opacity: 0 },
  ],
};

/**
 * Delays are in milliseconds. At either end a dark ring follows a bright one, by 85 ms at the
 * source and 70 ms at the target, and the target pair waits until the ray has arrived.
 */
const RINGS = [
  { at: 'source', look: SOURCE_RING, delay: 0, color: 'rgba(255,48,38,.9)' },
  { at: 'source', look: SOURCE_RING, delay: 85, color: 'rgba(74,0,0,.95)' },
  { at: 'target', look: TARGET_RING, delay: 430, color: 'rgba(255,67,45,.95)' },
  { at: 'target', look: TARGET_RING, delay: 500, color: 'rgba(28,0,0,.95)' },
] as const;

function createRings(document: Document, source: StagePoint, target: StagePoint): HTMLElement[] {
  return RINGS.map(({ at, look, delay, color }) => {
    const { x, y } = at === 'source' ? source : target;
    const ring = createDot(document, RING_SIZE, {
      left: `${x - RING_SIZE / 2}px`,
      top: `${y - RING_SIZE / 2}px`,
      border: `3px solid ${color}`,
      boxShadow: `0 0 10px ${color}, inset 0 0 12px ${color}`,
    });
    const easing = 'cubic-bezier(.2, .75, .25, 1)';
    animate(ring, [...look.frames], { delay, duration: look.duration, easing });
    return ring;
  });
}

/** The winding way from the statue to its victim. */
interface CurseCurve {
  path: string;
  /** The point at `t` from 0 to 1, moved `aside` across the way. */
  point(t: number, aside: number): StagePoint;
}

function createCurseCurve(source: StagePoint, target: StagePoint): CurseCurve {
  const dx = target.x - source.x;
  const dy = target.y - source.y;
  // The floor of 1 avoids dividing by zero when both points coincide: the normal is then (0, 0)
  // and the curve shrinks to that one point.
  const distance = Math.max(1, Math.hypot(dx, dy));
  const [nx, ny] = [-dy / distance, dx / distance];
  const bend = (share: number, aside: number): StagePoint => ({
    x: source.x + share * dx + aside * nx,
    y: source.y + share * dy + aside * ny,
  });
  // The control points lie on opposite sides of the straight line, which gives the S shape. From
  // (0, 0) to (50, 0) the normal is (0, 1), so they are (16, 10) and (34, -10).
  const [first, second] = [bend(0.32, 10), bend(0.68, -10)];
  // The cubic Bézier formula for one axis. It has to use the same four points as `path`, or the
  // sparks would leave the ray. In the example above, t = 0.5 gives x = 6 + 12.75 + 6.25 = 25 and
  // y = 3.75 - 3.75 = 0.
  const along = (t: number, axis: 'x' | 'y'): number => {
    const u = 1 - t;
    return (
      u ** 3 * source[axis] +
      3 * u * u * t * first[axis] +
      3 * u * t * t * second[axis] +
      t ** 3 * target[axis]
    );
  };
  return {
    path: `M ${source.x} ${source.y} C ${first.x} ${first.y} ${second.x} ${second.y} ${target.x} ${target.y}`,
    point: (t, aside) => ({ x: along(t, 'x') + aside * nx, y: along(t, 'y') + aside * ny }),
  };
}

interface StrokeLook {
  color: string;
  width: number;
  filter?: string;
}

/** A line that is drawn and wiped by its one dash. Its length counts as 1, so nobody has to measure it. */
function createStroke(document: Document, path: string, { color, width, filter }: StrokeLook): SVGElement {
  const stroke = document.createElementNS(SVG, 'path');
  // A dash offset of 1 pushes the dash off the line, 0 covers the line, and a negative one wipes
  // it from its start: -0.16 clears the first 16 per cent.
  const attributes = {
    d: path,
    fill: 'none',
    stroke: color,
    'stroke-width': width,
    'stroke-linecap': 'round',
    pathLength: 1,
    'stroke-dasharray': 1,
    'stroke-dashoffset': 1,
    opacity: 0,
  };
  for (const [name, value] of Object.entries(attributes)) stroke.setAttribute(name, String(value));
  if (filter) stroke.style.filter = filter;
  return stroke;
}

/**
 * Painted in this order, so the wide dark layer has to come first and the thin bright core last.
 */
const RAY_LAYERS = [
  { color: '#130008', width: 13, opacity: 0.88, delay: 155, filter: 'blur(3px)' },
  { color: '#9b1018', width: 6, opacity: 0.96, delay: 175, filter: 'drop-shadow(0 0 7px #9b1018)' },
  { color: '#ff4a32', width: 2.4, opacity: 1, delay: 195, filter: 'drop-shadow(0 0 4px #ff4a32)' },
];

function createRay(document: Document, path: string): SVGElement[] {
  return RAY_LAYERS.map(({ opacity, delay, ...look }) => {
    const layer = createStroke(document, path, look);
    const frames = [
      { strokeDashoffset: 1, opacity: 0 },
      { strokeDashoffset: 0.82, opacity, offset: 0.12 },
      { strokeDashoffset: 0, opacity, offset: 0.72 },
      { strokeDashoffset: -0.16, opacity: 0 },
    ];
    // The easing covers the whole run, not the step between two frames, so offsets count eased
    // progress. With this fast start, offset 0.72 is reached well before 0.72 * 520 = 374 ms.
    animate(layer, frames, { delay, duration: 520, easing: GLIDE });
    return layer;
  });
}

const CRACK_ANGLES = [-2.7, -2.05, -1.35, -0.55, 0.15, 0.78, 1.5, 2.25];

function createCracks(document: Document, { x, y }: StagePoint): SVGElement {
  const group = document.createElementNS(SVG, 'g');
  group.style.filter = 'drop-shadow(0 0 4px #ff2a1c)';
  // Shape and colour come from the index, so the pattern is the same at every strike. Index 5
  // bends at 12 + 2 = 14 px, ends at 25 + 1 = 26 px and turns from 0.78 to 0.91 radians.
  CRACK_ANGLES.forEach((angle, index) => {
    const bend = 12 + (index % 3);
    const end = 25 + (index % 4);
    const endAngle = angle + (index % 2 === 1 ? 0.13 : -0.12);
    const path =
      `M ${x} ${y} L ${x + bend * Math.cos(angle)} ${y + bend * Math.sin(angle)} ` +
      `L ${x + end * Math.cos(endAngle)} ${y + end * Math.sin(endAngle)}`;
    const isBright = index % 3 === 0;
    const crack = createStroke(document, path, {
      color: isBright ? '#ff3d2e' : '#5d0509',
      width: isBright ? 1.4 : 2.2,
    });
    const frames = [
      { strokeDashoffset: 1, opacity: 0 },
      { strokeDashoffset: 0, opacity: 1, offset: 0.62 },
      { strokeDashoffset: 0, opacity: 0 },
    ];
    // The first crack starts with the first target ring at 430 ms; the last one is done at 430 +
    // 112 + 390 = 932 ms.
    animate(crack, frames, { delay: 430 + 16 * index, duration: 390, easing: 'ease-out' });
    group.append(crack);
  });
  return group;
}

const SPARKS = 18;
const SPARK_STOPS = [0, 0.2, 0.4, 0.6, 0.8, 1];

function sparkColor(index: number): string {
  // Tested first, so 5 and 15 get this colour although they are odd. The 18 sparks split into 4, 7
  // and 7.
  if (index % 5 === 0) return '#ffbe73';
  return index % 2 === 1 ? '#ff392d' : '#6d0710';
}

function createSparks(document: Document, curve: CurseCurve): HTMLElement[] {
  return Array.from({ length: SPARKS }, (_, index) => {
    const size = 3 + (index % 4);
    const color = sparkColor(index);
    const spark = createDot(document, size, {
      left: '0',
      top: '0',
      background: color,
      boxShadow: `0 0 ${size + 5}px ${color}`,
    });
    const frames = SPARK_STOPS.map((t, stop) => {
      // The sine stands in for a random wobble and keeps the offset within 4 px of the curve.
      const { x, y } = curve.point(t, 4 * Math.sin((index + 1) * (stop + 2)));
      // With left and top at 0 the translation alone is the stage position. It has to precede the
      // scale, or the last two stops would shrink the distance as well.
      return {
        transform: `translate(${x}px, ${y}px) scale(${stop < 4 ? 1 : 0.45})`,
        opacity: stop === 0 || stop === SPARK_STOPS.length - 1 ? 0 : 1,
      };
    });
    animate(spark, frames, {
      delay: 210 + 13 * index,
      duration: 330 + 28 * (index % 4),
      easing: 'cubic-bezier(.25, .65, .35, 1)',
    });
    return spark;
  });
}

export function createInfectionMarkup(
  document: Document,
  source: StagePoint,
  target: StagePoint,
): HTMLElement {
  const layer = createStageLayer(document, { inset: '0', zIndex: '31', overflow: 'visible' });
  layer.dataset.cursedInfectionFx = '1';
  const curve = createCurseCurve(source, target);
  // Without a viewBox one SVG unit is one CSS pixel, so stage points can go straight into the
  // paths.
  const lines = document.createElementNS(SVG, 'svg');
  Object.assign(lines.style, { position: 'absolute', inset: '0', width: '100%', height: '100%' });
  lines.style.overflow = 'visible';
  lines.append(...createRay(document, curve.path), createCracks(document, target));
  // Later children lie on top: rings, then ray and cracks, then sparks.
  layer.append(...createRings(document, source, target), lines, ...createSparks(document, curve));
  return layer;
}

const DUST_WIDTH = 76;
const DUST_HEIGHT = 32;

/** The dust that a new statue throws up. */
export function createDustMarkup(document: Document, { x, y }: StagePoint): HTMLElement {
  const dust = createStageLayer(document, {
    left: `${x - DUST_WIDTH / 2}px`,
    top: `${y - DUST_HEIGHT / 2}px`,
    width: `${DUST_WIDTH}px`,
    height: `${DUST_HEIGHT}px`,
    boxSizing: 'border-box',
    zIndex: '32',
    borderRadius: '50%',
    border: '5px solid rgba(184,146,91,.78)',
    boxShadow: '0 0 12px rgba(255,183,89,.38)',
    opacity: '0',
  });
  // The width grows to 2 * 76 = 152 px while the height ends near 30 px, so the dust spreads along
  // the ground instead of swelling evenly.
  const frames = [
    { transform: 'scale(.18, .28)', opacity: 0 },
    { transform: 'scale(.72, .5)', opacity: 0.92, offset: 0.22 },
    { transform: 'scale(1.45, .82)', opacity: 0.48, offset: 0.65 },
    { transform: 'scale(2, .95)', opacity: 0 },
  ];
  animate(dust, frames, { delay: 0, duration: 520, easing: 'cubic-bezier(.18, .7, .25, 1)' });
  return dust;
}
