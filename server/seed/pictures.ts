// Folded paper in any colour: enough to tell uploads apart, and it needs none of the game's art.
import sharp from 'sharp';

/**
 * Callers add to the hue, so it may pass 360: 330 + 180 becomes 150.
 */
const shade = (hue: number, light: number) => `hsl(${hue % 360},65%,${light}%)`;

/**
 * Later facets cover earlier ones, and the differing light makes one hue look folded.
 */
function crane(hue: number): string {
  const facets: [points: string, light: number][] = [
    ['50,58 66,14 72,60', 58],
    ['10,40 22,28 25,40', 52],
    ['22,28 42,60 36,74', 66],
    ['92,36 68,76 60,62', 62],
    ['36,74 50,52 68,76 52,82', 48],
    ['42,62 44,10 64,66', 80],
  ];
  return facets
    .map(([points, light]) => `<polygon points="${points}" fill="${shade(hue, light)}"/>`)
    .join('');
}

function hills(hue: number): string {
  // Two triangles share the ridge from the peak down, the left one lighter by 8.
  const hill = (x: number, top: number, light: number) =>
    `<polygon points="${x - 45},100 ${x},${top} ${x + 8},100" fill="${shade(hue, light + 8)}"/>` +
    `<polygon points="${x + 8},100 ${x},${top} ${x + 45},100" fill="${shade(hue, light)}"/>`;
  return `<rect width="178" height="100" fill="${shade(hue + 30, 78)}"/>${hill(60, 30, 50)}${hill(125, 22, 46)}${hill(12, 48, 34)}${hill(95, 62, 30)}${hill(168, 52, 26)}`;
}

/**
 * The drawing is always 100 units high and its width follows the picture: 1280 by 720 gives about
 * 177.8, which the 178 wide sky of `hills` covers.
 */
const draw = (width: number, height: number, shapes: string) =>
  sharp(
    Buffer.from(
      `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${(100 * width) / height} 100">${shapes}</svg>`,
    ),
  );

/**
 * The dark ground has the opposite hue, and JPEG could not keep an empty one.
 */
export const drawAvatar = (hue: number): Promise<Buffer> =>
  draw(96, 96, `<rect width="100" height="100" fill="${shade(hue + 180, 22)}"/>${crane(hue)}`)
    .jpeg()
    .toBuffer();

/**
 * Has no ground, so the PNG stays transparent around the crane.
 */
export const drawMap = (hue: number): Promise<Buffer> => draw(600, 600, crane(hue)).png().toBuffer();

/** Serves as a background and as a cover. */
export const drawLandscape = (hue: number): Promise<Buffer> => draw(1280, 720, hills(hue)).jpeg().toBuffer();
