import {
  AmbientLight,
  BoxGeometry,
  CanvasTexture,
  ClampToEdgeWrapping,
  DirectionalLight,
  EdgesGeometry,
  LinearFilter,
  PlaneGeometry,
  type Scene,
  SRGBColorSpace,
  type Texture,
} from 'three';

/** A cell is 1 wide; the rest is the gap between neighbours. */
const BLOCK_SIZE = 0.98;

/** The one way in which a 2D canvas becomes a picture of the board. */
export function createCanvasTexture(canvas: HTMLCanvasElement): CanvasTexture {
  return withTileSampling(new CanvasTexture(canvas));
}

/** Sets a texture up to show its picture as it was painted. */
export function withTileSampling<Picture extends Texture>(texture: Picture): Picture {
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearFilter;
  texture.generateMipmaps = false;
  texture.wrapS = ClampToEdgeWrapping;
  texture.wrapT = ClampToEdgeWrapping;
  texture.colorSpace = SRGBColorSpace;
  texture.needsUpdate = true;
  return texture;
}

/** Only lit materials see these: faces show their artwork as it was painted. */
export function installGameplayLights(scene: Scene): void {
  const sun = new DirectionalLight(0xffffff, 1.6);
  sun.position.set(4, 8, 8);
  const fill = new DirectionalLight(0x6688ff, 0.4);
  fill.position.set(-5, -4, 5);
  scene.add(new AmbientLight(0xffffff, 0.75), sun, fill);
}

/** Shared by every block, obstacle and most effects of one runtime instance. */
export interface BlockGeometries {
  box: BoxGeometry;
  edges: EdgesGeometry;
  plane: PlaneGeometry;
}

export function createBlockGeometries(): BlockGeometries {
  const box = new BoxGeometry(BLOCK_SIZE, BLOCK_SIZE, BLOCK_SIZE);
  return { box, edges: new EdgesGeometry(box), plane: new PlaneGeometry(BLOCK_SIZE, BLOCK_SIZE) };
}
