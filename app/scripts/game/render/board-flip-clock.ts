/*
 * Draws a two-digit countdown in the style of a segment display and lays it over a board flip
 * block. Each block gets its own canvas, texture and mesh, and the `blockLook` record receives the
 * remaining time and a function that redraws the clock. That function repaints only when the shown
 * second or the colour band changes, so it can be called with every new time. If the digit font is
 * not loaded yet, the canvas stays blank until it is, and then the time in the record is drawn.
 */
import {
  CanvasTexture,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  type PlaneGeometry,
  SRGBColorSpace,
} from 'three';
import { blockLook } from './block-look';

export const BOARD_FLIP_DIGIT_FONT = '70px QuorravelDigits';
export const BOARD_FLIP_FULL_MS = 30000;

const FACE_SIZE = 256;
const BASELINE = 146;
/** Where the ink of the tens and of the units ends. */
export const DIGIT_RIGHT_EDGES = [125, 160] as const;
const UNLIT_OPACITY = 0.09;

/**
 * The limits belong to the calmer band: 10000 ms gives 0, 9999 and 5000 give 1, 4999 gives 2. The
 * result is also the index into `URGENCY_COLORS`.
 */
const urgency = (remainingMs: number): 0 | 1 | 2 => {
  if (remainingMs < 5000) return 2;
  return remainingMs < 10000 ? 1 : 0;
};

const URGENCY_COLORS = ['#c778ff', '#ff9d35', '#ff5268'] as const;

export const boardFlipClockColor = (remainingMs: number): string => URGENCY_COLORS[urgency(remainingMs)];

/** Two digits, from "00" to "99". */
export function boardFlipClockText(seconds: number): string {
  // Anything that is not a number counts as 0. So 7.9 gives "07", 120 gives "99" and -3 gives
  // "00".
  const whole = Math.min(99, Math.max(0, Math.floor(Number(seconds) || 0)));
  return String(whole).padStart(2, '0');
}

/** Draws the two digits on a cleared 256 × 256 canvas. */
export function drawBoardFlipClock(context: CanvasRenderingContext2D, seconds: number, color: string): void {
  const drawDigit = (digit: string, slot: number) => {
    // Measures with the context's present font and alignment, so both must be set before the first
    // digit is drawn. With ink 31 wide a digit in the tens starts at 94, with ink 9 wide at 116;
    // both end at 125.
    const { actualBoundingBoxRight, width } = context.measureText(digit);
    // Aligned by the ink, so that a narrow 1 keeps its segments where the other digits have theirs.
    const ink = Number.isFinite(actualBoundingBoxRight) ? actualBoundingBoxRight : width;
    context.fillText(digit, DIGIT_RIGHT_EDGES[slot]! - ink, BASELINE);
  };

  context.save();
  context.font = BOARD_FLIP_DIGIT_FONT;
  context.textAlign = 'left';
  context.textBaseline = 'alphabetic';
  context.fillStyle = color;

  // An 8 uses all segments, so two faint ones stand for the unlit display under the real digits.
  context.globalAlpha = UNLIT_OPACITY;
  context.shadowBlur = 0;
  drawDigit('8', 0);
  drawDigit('8', 1);

  context.shadowColor = color;
  [...boardFlipClockText(seconds)].forEach((digit, slot) => {
    // Two passes: a wide, weaker glow first, then the sharp digit at full strength on top.
    context.shadowBlur = 17;
    context.globalAlpha = 0.75;
    drawDigit(digit, slot);
    context.shadowBlur = 5;
    context.globalAlpha = 1;
    drawDigit(digit, slot);
  });
  context.restore();
}

export interface BoardFlipClockDeps {
  document: Pick<Document, 'createElement'> & Partial<Pick<Document, 'fonts'>>;
  planeGeometry: PlaneGeometry;
}

/** Puts the countdown on a board flip block; it goes with the block. */
export function attachBoardFlipClock(
  group: Object3D,
  scale: number,
  { document, planeGeometry }: BoardFlipClockDeps,
): void {
  const look = blockLook(group);
  const canvas = document.createElement('canvas');
  canvas.width = FACE_SIZE;
  canvas.height = FACE_SIZE;
  const context = canvas.getContext('2d');
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  const material = new MeshBasicMaterial({
    map: texture,
    transparent: true,
    depthWrite: false,
    depthTest: false,
  });
  // The texture is made for this one clock and shared with no other material.
  material.userData.quorravelOwnsMap = true;
  const face = new Mesh(planeGeometry, material);
  face.scale.set(scale, scale, 1);
  face.position.z = 0.012;
  group.add(face);

  let fontReady = document.fonts?.check?.(BOARD_FLIP_DIGIT_FONT) ?? true;
  // No real second or band is -1, so the first call always paints.
  let drawnSeconds = -1;
  let drawnUrgency = -1;

  function redraw(remainingMs: number): void {
    // Rounded up, so 30000 and 29001 both show 30, and "00" appears only once no time is left.
    const seconds = Math.max(0, Math.ceil(remainingMs / 1000));
    const band = urgency(remainingMs);
    // The second alone is not enough: 10000 and 9999 ms both show "10", but the colour changes
    // between them.
    if (seconds === drawnSeconds && band === drawnUrgency) return;
    drawnSeconds = seconds;
    drawnUrgency = band;
    if (!context) return;
    context.clearRect(0, 0, FACE_SIZE, FACE_SIZE);
    if (fontReady) drawBoardFlipClock(context, seconds, boardFlipClockColor(remainingMs));
    texture.needsUpdate = true;
  }

  look.boardFlipRemainingMs = BOARD_FLIP_FULL_MS;
  // `redraw` does not store the time it is given. Whoever counts down must also keep
  // `boardFlipRemainingMs` current, because a font that arrives late is drawn from that value.
  look.updateBoardFlipClock = redraw;
  redraw(BOARD_FLIP_FULL_MS);
  if (fontReady) return;
  document.fonts?.load?.(BOARD_FLIP_DIGIT_FONT).then(
    () => {
      fontReady = true;
      // This second was already marked as drawn while the canvas was blank; without the reset
      // `redraw` would return early.
      drawnSeconds = -1;
      redraw(look.boardFlipRemainingMs ?? BOARD_FLIP_FULL_MS);
    },
    // Without its digits the block still works; its clock stays dark.
    () => {},
  );
}
