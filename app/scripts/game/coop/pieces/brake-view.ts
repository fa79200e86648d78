/*
 * Moves a single gauge sprite to whichever piece is passed in, fading it in while the brake is
 * held and out after release. An update adopts a piece it wasn't showing, eases opacity, charge
 * and warning, then shows the sprite or detaches it. The drawing surface is made at the first
 * show, so a view that is never needed costs no canvas.
 */
import { CanvasTexture, MathUtils, Sprite, SpriteMaterial, SRGBColorSpace, Vector3 } from 'three';
import type { FallingPiece } from '../../piece/types';
import { COOP_BRAKE_CAPACITY, coopBrakeRemaining } from './brake';
import { BRAKE_GAUGE_SIZE, drawBrakeGauge } from './brake-drawing';

/** The own piece, or the partner's. */
export type BrakedPiece = Pick<FallingPiece, 'obj' | 'coopBrakeHeld' | 'coopBrakeRemaining'>;

export interface CoopBrakeViewDeps {
  document: Pick<Document, 'createElement'>;
}

/** The glass gauge that floats over a piece while its brake is held. */
export interface CoopBrakeGauge {
  update(piece: BrakedPiece | null, enabled?: boolean, delta?: number): void;
  /** Takes it off its piece; canvas, texture and sprite stay for the next. */
  clear(): void;
}

const FADE_SECONDS = 0.15;
const MAX_STEP_SECONDS = 0.1;
const CHARGE_EASE = 18;
const WARNING_EASE = 12;
const WARNING_SNAP = 0.005;
const WARNING_FRACTION = 0.25;
const PLACE = new Vector3(0, 0.78, 0.6);
const FACE_AXIS = new Vector3(0, 0, 1);

function createSurface({ document }: CoopBrakeViewDeps) {
  const canvas = document.createElement('canvas');
  canvas.width = BRAKE_GAUGE_SIZE;
  canvas.height = BRAKE_GAUGE_SIZE;
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  const sprite = new Sprite(
    new SpriteMaterial({ map: texture, transparent: true, depthTest: false, depthWrite: false }),
  );
  sprite.userData.coopBrakeMeter = true;
  sprite.renderOrder = 15;
  sprite.scale.set(0.46, 0.46, 1);
  return { pen: canvas.getContext('2d'), texture, sprite };
}

export function createCoopBrakeView(deps: CoopBrakeViewDeps): CoopBrakeGauge {
  let surface: ReturnType<typeof createSurface> | null = null;
  let shownOn: BrakedPiece | null = null;
  let opacity = 0;
  let charge = 1;
  let warning = 0;
  let drawnKey = '';

  function clear(): void {
    surface?.sprite.removeFromParent();
    opacity = 0;
    shownOn = null;
  }

  // Takes the new piece's charge as it stands, so that the ring doesn't sweep over from the last
  // piece's level.
  function adopt(piece: BrakedPiece, fraction: number): void {
    clear();
    shownOn = piece;
    charge = fraction;
    warning = 0;
    drawnKey = '';
  }

  function ease(held: boolean, fraction: number, seconds: number): void {
    // Opacity moves in a straight line: 0.075 seconds of holding adds 0.075 / 0.15 = 0.5.
    opacity = MathUtils.clamp(opacity + (held ? seconds : -seconds) / FADE_SECONDS, 0, 1);
    charge = MathUtils.damp(charge, fraction, CHARGE_EASE, seconds);
    const alarm = fraction <= WARNING_FRACTION ? 1 : 0;
    warning = MathUtils.damp(warning, alarm, WARNING_EASE, seconds);
    // Damping only creeps towards its target, so the last bit is closed here and the redraw key
    // can settle.
    if (Math.abs(alarm - warning) < WARNING_SNAP) warning = alarm;
  }

  function show({ obj }: BrakedPiece): void {
    surface ??= createSurface(deps);
    const { pen, texture, sprite } = surface;
    if (sprite.parent !== obj) obj.add(sprite);
    // A portal spins under its gauge.
    sprite.position.copy(PLACE).applyAxisAngle(FACE_AXIS, -obj.rotation.z);
    sprite.material.opacity = opacity;
    // Repaints and uploads only when charge moves by a 512th or warning by a 128th; place and
    // opacity are already set above.
    const key = `${Math.round(charge * 512)}:${Math.round(warning * 128)}`;
    if (!pen || key === drawnKey) return;
    drawnKey = key;
    drawBrakeGauge(pen, charge, warning);
    texture.needsUpdate = true;
  }

  return {
    update(piece, enabled = true, delta = 1 / 60) {
      if (!enabled || !piece?.obj) {
        clear();
        return;
      }
      const held = Boolean(piece.coopBrakeHeld);
      // Nothing is left to fade, so no surface is made for a piece that doesn't brake.
      if (!held && opacity === 0) return;
      const fraction = coopBrakeRemaining(piece) / COOP_BRAKE_CAPACITY;
      // Must precede the easing, since adopting resets opacity to 0. A new piece that isn't held
      // therefore stays at 0 and is cleared below.
      if (piece !== shownOn) adopt(piece, fraction);
      ease(held, fraction, MathUtils.clamp(delta, 0, MAX_STEP_SECONDS));
      if (!held && opacity === 0) clear();
      else show(piece);
    },
    clear,
  };
}
