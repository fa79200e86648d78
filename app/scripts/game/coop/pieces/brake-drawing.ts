/**
 * Paints a round gauge on a 2D canvas from back to front: glass and rim, dark track, charge arc,
 * chevrons and a highlight. One accent colour, mixed from the warning level, tints the arc, the
 * chevrons and the glow. drawBrakeGauge sets the shadow colour and line caps once for its helpers,
 * and those that raise shadowBlur put it back to 0 so that later strokes carry no glow.
 */
export const BRAKE_GAUGE_SIZE = 256;

const CENTRE = BRAKE_GAUGE_SIZE / 2;
const FULL_TURN = 2 * Math.PI;
const TOP = -Math.PI / 2;
const GLASS_RADIUS = 99;
const TRACK_RADIUS = 80;
const TRACK_WIDTH = 14;
const CALM = [86, 224, 244];
const ALARM = [255, 82, 99];

type Pen = CanvasRenderingContext2D;

/**
 * Blends channel by channel: a warning of 0.5 gives rgb(171, 153, 172).
 */
const accentColor = (warning: number): string =>
  `rgb(${CALM.map((calm, at) => Math.round(calm + (ALARM[at] - calm) * warning)).join(', ')})`;

function strokeArc(
  pen: Pen,
  radius: number,
  width: number,
  style: Pen['strokeStyle'],
  from = 0,
  to = FULL_TURN,
) {
  pen.beginPath();
  pen.arc(CENTRE, CENTRE, radius, from, to);
  pen.lineWidth = width;
  pen.strokeStyle = style;
  pen.stroke();
}

function fillDisc(pen: Pen, x: number, y: number, radius: number, style: Pen['fillStyle']): void {
  pen.beginPath();
  pen.arc(x, y, radius, 0, FULL_TURN);
  pen.fillStyle = style;
  pen.fill();
}

function drawGlass(pen: Pen): void {
  const glass = pen.createRadialGradient(105, 90, 10, CENTRE, CENTRE, 100);
  glass.addColorStop(0, '#292944');
  glass.addColorStop(1, '#090c1b');
  pen.shadowBlur = 20;
  fillDisc(pen, CENTRE, CENTRE, GLASS_RADIUS, glass);
  pen.shadowBlur = 0;

  const rim = pen.createLinearGradient(0, 28, 0, 228);
  rim.addColorStop(0, '#d0d9e9');
  rim.addColorStop(0.5, '#716a83');
  rim.addColorStop(1, '#292238');
  strokeArc(pen, GLASS_RADIUS, 4, rim);
}

function drawCharge(pen: Pen, charge: number, accent: string): void {
  // Canvas angles grow clockwise from three o'clock, so a charge of 0.25 ends at angle 0, on the
  // right.
  const end = TOP + charge * FULL_TURN;
  pen.shadowBlur = 13;
  strokeArc(pen, TRACK_RADIUS, TRACK_WIDTH, accent, TOP, end);
  pen.shadowBlur = 0;
  fillDisc(pen, CENTRE + TRACK_RADIUS * Math.cos(end), CENTRE + TRACK_RADIUS * Math.sin(end), 4, '#f0ffff');
}

/** Two chevrons that press on the middle. */
function drawPressureMarks(pen: Pen, accent: string): void {
  pen.beginPath();
  // Side -1 runs through x 101, 115, 101 and side 1 mirrors it, so both tips point at the centre.
  for (const side of [-1, 1]) {
    pen.moveTo(CENTRE + 27 * side, CENTRE - 21);
    pen.lineTo(CENTRE + 13 * side, CENTRE);
    pen.lineTo(CENTRE + 27 * side, CENTRE + 21);
  }
  pen.lineWidth = 8;
  pen.strokeStyle = accent;
  pen.stroke();
}

/** `charge` and `warning` run from 0 to 1. */
export function drawBrakeGauge(pen: Pen, charge: number, warning: number): void {
  const accent = accentColor(warning);
  pen.clearRect(0, 0, BRAKE_GAUGE_SIZE, BRAKE_GAUGE_SIZE);
  pen.shadowColor = accent;
  pen.lineCap = 'round';
  pen.lineJoin = 'round';
  drawGlass(pen);
  strokeArc(pen, TRACK_RADIUS, TRACK_WIDTH, '#303347');
  // Without this test an empty reserve would still leave its end dot at the top.
  if (charge > 0.001) drawCharge(pen, charge, accent);
  drawPressureMarks(pen, accent);
  strokeArc(pen, 94, 2, 'rgba(255, 255, 255, 0.4)', -2.7, -1.3);
}
