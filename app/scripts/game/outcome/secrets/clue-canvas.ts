const SIZE = 128;
const MIDDLE = SIZE / 2;
const GLOW_RADIUS = 62;
/** Opacity of the glow by share of its radius. */
const GLOW = [
  [0, 0.8],
  [0.16, 0.28],
  [0.48, 0.055],
  [1, 0],
] as const;
/** Long tips to the left and right, shorter ones up and down. */
const STAR = [
  [64, 22],
  [67, 61],
  [124, 64],
  [67, 67],
  [64, 106],
  [61, 67],
  [4, 64],
  [61, 61],
] as const;

/** The glint that gives a cell of a secret away. */
export function createSecretClueCanvas(document: Document): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = SIZE;
  canvas.height = SIZE;
  const context = canvas.getContext('2d');
  if (!context) return canvas;

  const glow = context.createRadialGradient(MIDDLE, MIDDLE, 0, MIDDLE, MIDDLE, GLOW_RADIUS);
  for (const [share, opacity] of GLOW) glow.addColorStop(share, `rgba(255, 255, 255, ${opacity})`);
  context.fillStyle = glow;
  context.fillRect(0, 0, SIZE, SIZE);

  context.fillStyle = '#fff';
  context.beginPath();
  for (const [x, y] of STAR) context.lineTo(x, y);
  context.closePath();
  context.fill();
  return canvas;
}
