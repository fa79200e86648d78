import type { RuntimeWindow } from '../../runtime/runtime-environment-types';

/** How a world's frame picture is cut, in its own pixels. */
export interface FrameSlice {
  w: number;
  h: number;
  /** From the outer to the inner edge of a side border. */
  innerX: number;
  /** Width of the left and the right slice. */
  outerW: number;
  topH: number;
  bottomH: number;
}

/** Every world's frame is drawn to these measures. */
export const FRAME_SLICE_SRC: Readonly<FrameSlice> = Object.freeze({
  w: 958,
  h: 1576,
  innerX: 145,
  outerW: 230,
  topH: 230,
  bottomH: 205,
});

/** The parts of a frame, each as the address of a picture. */
export interface FrameSlices {
  left: string;
  center: string;
  right: string;
}

/** Cuts frames into the parts that a board of any width can wear, and keeps the last ones. */
export interface FrameSlicer {
  /** Rejects when the picture doesn't load. Everyone who asks for the same frame shares one cut. */
  loadSlices(address: string): Promise<FrameSlices>;
  cacheSize(): number;
  release(): void;
}

const MAX_FRAMES = 2;

export function createFrameSlicer(deps: {
  document: Document;
  PageImage: RuntimeWindow['Image'];
}): FrameSlicer {
  const { w, h, innerX, outerW } = FRAME_SLICE_SRC;
  const cache = new Map<string, Promise<FrameSlices>>();

  function loadImage(address: string): Promise<HTMLImageElement> {
    return new Promise((resolve, reject) => {
      const image = new deps.PageImage();
      image.onload = () => resolve(image);
      image.onerror = () => reject(new Error(`World frame is missing: ${address}`));
      image.src = address;
    });
  }

  function cut(image: HTMLImageElement, x: number, width: number): string {
    const canvas = deps.document.createElement('canvas');
    canvas.width = width;
    canvas.height = h;
    canvas.getContext('2d')!.drawImage(image, x, 0, width, h, 0, 0, width, h);
    return canvas.toDataURL('image/png');
  }

  async function slice(address: string): Promise<FrameSlices> {
    const image = await loadImage(address);
    return {
      left: cut(image, 0, outerW),
      center: cut(image, innerX, w - 2 * innerX),
      right: cut(image, w - outerW, outerW),
    };
  }

  return {
    loadSlices(address) {
      const known = cache.get(address);
      if (known) return known;
      const slicing = slice(address);
      cache.set(address, slicing);
      for (const oldest of cache.keys()) {
        if (cache.size <= MAX_FRAMES) break;
        cache.delete(oldest);
      }
      slicing.catch(() => {
        // The next one who asks tries again.
        if (cache.get(address) === slicing) cache.delete(address);
      });
      return slicing;
    },
    cacheSize: () => cache.size,
    release: () => cache.clear(),
  };
}
