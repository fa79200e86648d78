/**
 * Draws drifting particles over a canvas, with a look that depends on the scene. Each call of
 * draw() clears the last picture, moves the particles by the elapsed seconds and the route's
 * shift, and paints them from a small sprite made once per scene. Positions, depths and phases sit
 * in arrays shared by all scenes, so a change of scene keeps the particles where they are and
 * changes their look and motion. Depth ties size, speed and parallax together.
 */
type Picture = 'spark' | 'flake' | 'bubble' | 'leaf' | 'streak' | 'puff' | 'star';

interface Weather {
  picture: Picture;
  color: string;
  count: number;
  /** In pixels. */
  size: readonly [smallest: number, largest: number];
  /** In pixels a second. */
  wind: number;
  /**
   * Positive values sink and negative ones rise: ice has 62, volcano -92.
   */
  fall: number;
  /**
   * The peak of a sideways speed that swings to and fro on top of the wind, not a distance.
   */
  sway: number;
  /** How much of its light a particle loses in its dark moments. */
  twinkle: number;
  /**
   * Opacity at the brightest moment and full strength.
   */
  alpha: number;
}

const weather = (
  picture: Picture,
  color: string,
  count: number,
  size: readonly [number, number],
  [wind, fall, sway]: readonly [number, number, number],
  [alpha, twinkle]: readonly [number, number],
): Weather => ({ picture, color, count, size, wind, fall, sway, alpha, twinkle });

/** What is in the air of each world. */
const WEATHER: Readonly<Record<string, Weather>> = {
  forest: weather('spark', '#FFE98A', 52, [14, 40], [6, -9, 26], [0.9, 0.95]),
  desert: weather('streak', '#FFE2AE', 54, [40, 150], [330, 12, 8], [0.32, 0.4]),
  ice: weather('flake', '#FFFFFF', 90, [4, 13], [-26, 62, 22], [0.85, 0.1]),
  ocean: weather('bubble', '#CFFBFF', 44, [7, 26], [4, -66, 14], [0.6, 0.1]),
  volcano: weather('spark', '#FF8A3A', 70, [9, 30], [30, -92, 34], [0.95, 0.6]),
  ruins: weather('leaf', '#C9D88A', 26, [12, 24], [-46, 44, 40], [0.75, 0]),
  machine: weather('puff', '#E8D3B4', 18, [140, 330], [22, -30, 18], [0.13, 0.3]),
  cosmic: weather('star', '#DCD6FF', 70, [8, 30], [-5, 2, 0], [0.95, 0.9]),
  inferno: weather('spark', '#FF5A2A', 90, [10, 36], [46, -140, 40], [0.95, 0.6]),
};

/** The particles are soft: fewer pixels than the surface has are enough for them. */
const SHARPNESS = 2 / 3;
/**
 * The shared arrays are sized for the densest weather, 90 particles; other scenes use the first
 * `count` entries.
 */
const MOST = Math.max(...Object.values(WEATHER).map(({ count }) => count));
/**
 * The painters below use fixed coordinates within this square, so they depend on its being 64.
 */
const SPRITE = 64;
/**
 * Must exceed half the largest particle, or it would vanish while still partly in view. The
 * largest is 330 pixels wide, so 165 reach past its centre.
 */
const MARGIN = 170;
/** The nearest particles go with the route by this much, the farthest hardly. */
const NEARNESS = 0.55;

type Brush = CanvasRenderingContext2D;

function round(brush: Brush, color: string, stops: readonly [at: number, alpha: number][]): void {
  const half = SPRITE / 2;
  const light = brush.createRadialGradient(half, half, 0, half, half, half);
  for (const [at, alpha] of stops) {
    // The alpha is appended as two hex digits, so the colour must have the form #RRGGBB. For 0.04
    // the product 10.2 rounds to 10, or "a", which needs padding to "0a".
    const hex = Math.round(alpha * 255).toString(16);
    light.addColorStop(at, `${color}${hex.padStart(2, '0')}`);
  }
  brush.fillStyle = light;
  brush.fillRect(0, 0, SPRITE, SPRITE);
}

const PAINT: Readonly<Record<Picture, (brush: Brush, color: string) => void>> = {
  spark(brush, color) {
    round(brush, color, [
      [0, 1],
      [0.16, 0.95],
      [0.3, 0.3],
      [1, 0],
    ]);
  },
  flake(brush, color) {
    round(brush, color, [
      [0, 1],
      [0.45, 0.9],
      [1, 0],
    ]);
  },
  puff(brush, color) {
    round(brush, color, [
      [0, 0.9],
      [0.5, 0.5],
      [1, 0],
    ]);
  },
  bubble(brush, color) {
    round(brush, color, [
      [0, 0.04],
      [0.7, 0.14],
      [0.86, 0.75],
      [0.95, 0],
    ]);
    brush.fillStyle = '#fff';
    brush.beginPath();
    // An end angle of 7 is more than a full turn, about 6.28, so the ellipse closes.
    brush.ellipse(22, 20, 6, 4, -0.7, 0, 7);
    brush.fill();
  },
  streak(brush, color) {
    const light = brush.createLinearGradient(0, 0, SPRITE, 0);
    // The ends keep the streak's own colour at zero alpha, so it fades without darkening.
    light.addColorStop(0, `${color}00`);
    light.addColorStop(0.7, color);
    light.addColorStop(1, `${color}00`);
    brush.fillStyle = light;
    brush.fillRect(0, 30, SPRITE, 3);
  },
  leaf(brush, color) {
    brush.fillStyle = color;
    brush.beginPath();
    brush.moveTo(6, 34);
    brush.quadraticCurveTo(26, 8, 58, 26);
    brush.quadraticCurveTo(36, 54, 6, 34);
    brush.fill();
  },
  star(brush, color) {
    round(brush, color, [
      [0, 1],
      [0.08, 0.8],
      [0.2, 0.12],
      [1, 0],
    ]);
    brush.fillStyle = color;
    brush.beginPath();
    // Tips alternate with points close to the centre, which gives four thin rays. The first lineTo
    // on an empty path only sets the start, and fill closes the outline.
    for (const [x, y] of [
      [32, 2],
      [34, 30],
      [62, 32],
      [34, 34],
      [32, 62],
      [30, 34],
      [2, 32],
      [30, 30],
    ] as const)
      brush.lineTo(x, y);
    brush.fill();
  },
};

export interface MapWeather {
  /** `strength` from 0 to 1; `shiftX` is how far the route has moved since the last frame. */
  draw(scene: string, strength: number, seconds: number, shiftX: number): void;
}

/** Snow, embers, bubbles: a thin veil of moving things before the land. */
export function createMapWeather(
  canvas: HTMLCanvasElement,
  width: number,
  height: number,
): MapWeather | null {
  canvas.width = width * SHARPNESS;
  canvas.height = height * SHARPNESS;
  const context = canvas.getContext('2d');
  if (!context) return null;
  // Lets all drawing use full-size coordinates on the smaller canvas. Setting the canvas size
  // resets the transform, so this has to follow it.
  const rest = () => context.setTransform(SHARPNESS, 0, 0, SHARPNESS, 0, 0);
  rest();
  const sprites = new Map<string, HTMLCanvasElement>();
  const x = new Float32Array(MOST);
  const y = new Float32Array(MOST);
  const depth = new Float32Array(MOST);
  const phase = new Float32Array(MOST);
  for (let index = 0; index < MOST; index++) {
    x[index] = Math.random() * width;
    y[index] = Math.random() * height;
    depth[index] = Math.random();
    phase[index] = Math.random() * 2 * Math.PI;
  }
  // Saves clearing an empty canvas frame after frame.
  let isClear = true;

  function spriteOf(scene: string, { picture, color }: Weather): HTMLCanvasElement {
    // Cached by scene rather than by picture, since several scenes use sparks in different
    // colours.
    let sprite = sprites.get(scene);
    if (!sprite) {
      sprite = canvas.ownerDocument.createElement('canvas');
      sprite.width = SPRITE;
      sprite.height = SPRITE;
      const brush = sprite.getContext('2d');
      if (brush) PAINT[picture](brush, color);
      sprites.set(scene, sprite);
    }
    return sprite;
  }

  const wrap = (value: number, length: number): number => {
    const span = length + 2 * MARGIN;
    // The second modulo is needed because % keeps the sign in JavaScript. With a length of 1000
    // the span is 1340, and -180 becomes 1160: what leaves on the left returns on the right.
    return ((((value + MARGIN) % span) + span) % span) - MARGIN;
  };

  return {
    draw(scene, strength, seconds, shiftX) {
      if (!isClear) context.clearRect(0, 0, width, height);
      const air = WEATHER[scene];
      // When the strength falls to zero, the last picture is cleared once and later calls draw
      // nothing. An unknown scene is treated the same way.
      isClear = !air || strength <= 0;
      if (!air || isClear) return;
      const sprite = spriteOf(scene, air);
      const [smallest, largest] = air.size;
      const flat = air.picture === 'streak';
      for (let index = 0; index < air.count; index++) {
        const near = depth[index]!;
        const turn = phase[index]! + seconds * 0.001;
        // Nearer particles turn faster, from about 0.5 to 1.5 radians a second. The same angle
        // drives sway, twinkle and the leaf's rotation.
        phase[index] = turn + seconds * (0.5 + near);
        // Distant particles move at 45% of full speed, so snow falls at about 28 to 62 pixels a
        // second.
        const speed = 0.45 + 0.55 * near;
        const sway = Math.sin(turn) * air.sway;
        // shiftX is already a distance for this frame, so it isn't multiplied by the seconds. At
        // depth 0.5 a shift of 10 moves the particle 2.75 pixels.
        x[index] = wrap(x[index]! + (air.wind * speed + sway) * seconds + shiftX * near * NEARNESS, width);
        y[index] = wrap(y[index]! + air.fall * speed * seconds, height);
        // Squaring the depth keeps most particles small: a forest spark at depth 0.5 measures 20.5
        // pixels, not 27.
        const size = smallest + (largest - smallest) * near * near;
        // Swings between full light and the share left by twinkle; a forest spark goes from 0.9
        // down to 0.045. The factor 1.7 keeps the flicker out of step with the sway.
        context.globalAlpha = strength * air.alpha * (1 - air.twinkle * (0.5 + 0.5 * Math.sin(turn * 1.7)));
        if (air.picture === 'leaf') {
          const cos = Math.cos(turn) * (size / SPRITE);
          const sin = Math.sin(turn) * (size / SPRITE);
          // Turns the leaf about its centre and flattens it to 70%. It multiplies the current
          // transform, so rest() must follow or the next leaf would inherit this one's turn.
          context.transform(cos, sin, -sin * 0.7, cos * 0.7, x[index]!, y[index]!);
          context.drawImage(sprite, -SPRITE / 2, -SPRITE / 2);
          rest();
        } else {
          context.drawImage(sprite, x[index]! - size / 2, y[index]! - size / 2, size, flat ? SPRITE : size);
        }
      }
      context.globalAlpha = 1;
    },
  };
}
