/*
 * Draws the glow of a notch on a canvas, once per tone when it is first asked for, and lays it on
 * a plane as additive light. The texture and the plane geometry are shared between glows, while
 * each mesh gets its own material. Disposing of a single glow must therefore stop at its material.
 */
import { AdditiveBlending, Mesh, MeshBasicMaterial, type PlaneGeometry, type Texture } from 'three';
import { ORIENTATION_NOTCH_DEPTH, ORIENTATION_NOTCH_HALF_WIDTH } from '../render/orientation-notch';
import { type CanvasMaker, createTile } from '../render/textures/tile-canvas';

export type OrientationGlowTone = 'aligned' | 'mismatch';

const SIZE = 256;
const GLOW_Z = 0.032;
const GLOW_RENDER_ORDER = 81;

/**
 * Blur and width are fractions of the tile's side: a width of 0.052 gives 0.052 * 256 = 13.3 px.
 */
interface Stroke {
  blur: number;
  width: number;
  color: string;
}

interface Tone {
  shadow: string;
  /** Halo, body and core. */
  strokes: readonly Stroke[];
}

/**
 * The order runs from wide and faint to thin and bright. Strokes are painted in turn, so the core
 * has to come last to stay on top.
 */
const tone = (shadow: string, halo: string, body: string, core: string): Tone => ({
  shadow,
  strokes: [
    { blur: 0.07, width: 0.052, color: halo },
    { blur: 0.038, width: 0.024, color: body },
    { blur: 0.014, width: 0.008, color: core },
  ],
});

const TONES: Record<OrientationGlowTone, Tone> = {
  aligned: tone(
    'rgba(35,255,104,.99)',
    'rgba(35,255,104,.26)',
    'rgba(44,255,112,.94)',
    'rgba(218,255,226,.99)',
  ),
  mismatch: tone(
    'rgba(255,205,92,.98)',
    'rgba(255,205,92,.22)',
    'rgba(255,211,112,.78)',
    'rgba(255,249,218,.98)',
  ),
};

function drawNotchGlow(document: CanvasMaker, { shadow, strokes }: Tone): HTMLCanvasElement {
  const context = createTile(document, SIZE);
  context.lineCap = 'square';
  context.lineJoin = 'miter';
  context.shadowColor = shadow;
  for (const { blur, width, color } of strokes) {
    context.shadowBlur = blur * SIZE;
    context.lineWidth = width * SIZE;
    context.strokeStyle = color;
    context.beginPath();
    // The line enters from the tile's top edge, dips to the notch's depth in the middle and
    // returns to the edge. It uses the notch's own measures, so the light follows a change to
    // them.
    context.moveTo((0.5 - ORIENTATION_NOTCH_HALF_WIDTH) * SIZE, 0);
    context.lineTo(0.5 * SIZE, ORIENTATION_NOTCH_DEPTH * SIZE);
    context.lineTo((0.5 + ORIENTATION_NOTCH_HALF_WIDTH) * SIZE, 0);
    context.stroke();
  }
  return context.canvas;
}

export interface OrientationGlowDeps {
  document: CanvasMaker;
  planeGeometry: PlaneGeometry;
  textureFromCanvas(canvas: HTMLCanvasElement): Texture;
}

/** Makes the light that lies on a block's notch. All lights of a tone share one picture. */
export interface OrientationGlows {
  create(tone: OrientationGlowTone): Mesh<PlaneGeometry, MeshBasicMaterial>;
  textures(): Texture[];
}

export function createOrientationGlows(deps: OrientationGlowDeps): OrientationGlows {
  const textures = new Map<OrientationGlowTone, Texture>();

  function textureOf(tone: OrientationGlowTone): Texture {
    let texture = textures.get(tone);
    if (!texture) {
      texture = deps.textureFromCanvas(drawNotchGlow(deps.document, TONES[tone]));
      textures.set(tone, texture);
    }
    return texture;
  }

  return {
    create(tone) {
      // A material of its own lets one glow change opacity without touching the others.
      const material = new MeshBasicMaterial({
        map: textureOf(tone),
        transparent: true,
        opacity: 0.75,
        depthWrite: false,
        depthTest: true,
        blending: AdditiveBlending,
        toneMapped: false,
      });
      const glow = new Mesh(deps.planeGeometry, material);
      glow.position.z = GLOW_Z;
      // The render order settles only when the glow is drawn. The depth test stays on, so a nearer
      // surface already in the depth buffer still hides it.
      glow.renderOrder = GLOW_RENDER_ORDER;
      Object.assign(glow.userData, { isOrientationNotchGlow: true, orientationGlowTone: tone });
      return glow;
    },
    // Holds just the tones created so far, so it is empty before the first `create`.
    textures: () => [...textures.values()],
  };
}
