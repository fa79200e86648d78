/*
 * Paints the flat dark cards behind block faces and frees what a block leaves behind when it goes.
 * Cards used by many blocks are built once and entered in a set of shared materials. Removal walks
 * through an object's parts and disposes each material that isn't in that set, so a card used by
 * several blocks must be in it, or the first block removed would take it from the others.
 */
import type { Material, MeshBasicMaterial, Object3D, Texture } from 'three';
import { createArtworkMaterial } from './artwork-material';
import { eachMaterial } from './scene-materials';

export interface BlockMaterialsDeps {
  document: Pick<Document, 'createElement'>;
  textureFromCanvas(canvas: HTMLCanvasElement): Texture;
  /**
   * Must return a colour as `#rrggbb`, since the card painter reads its digits by position.
   */
  brickDepthColorFor(color: unknown, damaged?: boolean): string;
}

/** The dark planes behind the faces, and the one way in which objects leave the board. */
export interface BlockMaterials {
  /**
   * Makes a new material at each call and leaves it out of `sharedMaterials`, so it is disposed
   * along with the object that wears it.
   */
  makeDepthCardMaterial(topColor?: string, bottomColor?: string): MeshBasicMaterial;
  readonly depthCardMaterial: MeshBasicMaterial;
  readonly brickDepthCardMaterial: MeshBasicMaterial;
  readonly damagedBrickDepthCardMaterial: MeshBasicMaterial;
  readonly steelDepthCardMaterial: MeshBasicMaterial;
  readonly woodenCrateDepthCardMaterial: MeshBasicMaterial;
  readonly cursedStatueDepthCardMaterial: MeshBasicMaterial;
  brickDepthCardMaterialFor(brickColor: unknown, damaged?: boolean): MeshBasicMaterial;
  /** Every depth card material that blocks share: removing a block never disposes these. */
  readonly sharedMaterials: ReadonlySet<Material>;
  /** Disposes the materials under the object, and the pictures that they own. Geometries are shared. */
  disposeObjectResources(root: Object3D | null | undefined): void;
  /** Takes the object out of the scene for good. */
  removeSceneObject(root: Object3D | null | undefined): void;
}

const CARD_SIZE = 128;
const CARD_CORNER_RADIUS = Math.round(CARD_SIZE * 0.12);
const STANDARD_TOP = '#505a65';
const STANDARD_BOTTOM = '#1a2028';

/** The card is flat: a little nearer to the bottom colour than to the top one. */
function blendDepthColors(top: string, bottom: string): string {
  const channel = (color: string, at: number) => Number.parseInt(color.slice(at, at + 2), 16);
  // The standard colours give 80 and 26 for red: 80 × 0.45 + 26 × 0.55 = 50.3, so 50, and the
  // whole card becomes rgb(50,58,67). Two equal colours come out unchanged.
  const mixed = [1, 3, 5].map((at) => Math.round(channel(top, at) * 0.45 + channel(bottom, at) * 0.55));
  return `rgb(${mixed.join(',')})`;
}

export function createBlockMaterials(deps: BlockMaterialsDeps): BlockMaterials {
  const sharedMaterials = new Set<Material>();
  const brickMaterials = new Map<string, MeshBasicMaterial>();

  function makeDepthCardMaterial(topColor = STANDARD_TOP, bottomColor = STANDARD_BOTTOM): MeshBasicMaterial {
    const canvas = deps.document.createElement('canvas');
    canvas.width = CARD_SIZE;
    canvas.height = CARD_SIZE;
    const context = canvas.getContext('2d');
    // Without a 2D context the card stays blank, but the caller still gets a usable material.
    if (context) {
      context.fillStyle = blendDepthColors(topColor, bottomColor);
      context.beginPath();
      context.roundRect(0, 0, CARD_SIZE, CARD_SIZE, CARD_CORNER_RADIUS);
      context.fill();
    }
    // The alpha test drops the empty corners outside the rounded shape instead of letting them
    // write depth.
    return createArtworkMaterial(deps.textureFromCanvas(canvas), { transparent: true, alphaTest: 0.5 });
  }

  function shared(color?: string): MeshBasicMaterial {
    // With no colour given, both arguments are undefined and the standard pair applies.
    const material = makeDepthCardMaterial(color, color);
    sharedMaterials.add(material);
    return material;
  }

  function brickDepthCardMaterialFor(brickColor: unknown, damaged = false): MeshBasicMaterial {
    const depthColor = deps.brickDepthColorFor(brickColor, damaged);
    // The key holds the depth colour, not the brick's own, so brick colours that darken to the
    // same tone share one material.
    const key = `${damaged ? 'damaged' : 'normal'}:${depthColor}`;
    let material = brickMaterials.get(key);
    if (!material) {
      material = shared(depthColor);
      brickMaterials.set(key, material);
    }
    return material;
  }

  function disposeObjectResources(root: Object3D | null | undefined): void {
    if (typeof root?.traverse !== 'function') return;
    // Parts of one object may wear the same material; each is disposed once.
    const seen = new Set<Material>();
    root.traverse((part) => {
      eachMaterial(part, (material) => {
        if (seen.has(material) || sharedMaterials.has(material)) return;
        seen.add(material);
        // A picture may serve other materials too, so it goes only when this one is marked as its
        // owner.
        if (material.userData.quorravelOwnsMap) (material as MeshBasicMaterial).map?.dispose();
        material.dispose();
      });
    });
  }

  // The fixed cards are painted here, as the object is created. The two brick ones pass through
  // the cache, so a later request for the default colour gets the same material.
  return {
    makeDepthCardMaterial,
    depthCardMaterial: shared(),
    brickDepthCardMaterial: brickDepthCardMaterialFor('default'),
    damagedBrickDepthCardMaterial: brickDepthCardMaterialFor('default', true),
    steelDepthCardMaterial: shared('#34404d'),
    woodenCrateDepthCardMaterial: shared('#4b2a14'),
    cursedStatueDepthCardMaterial: shared('#433522'),
    brickDepthCardMaterialFor,
    sharedMaterials,
    disposeObjectResources,
    removeSceneObject(root) {
      if (!root) return;
      // Detached before disposal, since a renderer that still drew the object would set up its
      // freed materials again.
      root.removeFromParent?.();
      disposeObjectResources(root);
    },
  };
}
