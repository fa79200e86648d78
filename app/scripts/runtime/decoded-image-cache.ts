/** Decoded pictures by their address, shared by everything that draws them; the oldest go first. */
export interface DecodedImageCache {
  /** The picture if it is cached, which makes it the most recently used one. */
  get(address: string): HTMLImageElement | null;
  /** The picture, or null when its file doesn't load. Calls at the same time share one load. */
  loadAssetImage(address: string, size?: number): Promise<HTMLImageElement | null>;
  /** Settles when every picture of the list has been tried. */
  preloadAssets(addresses: readonly unknown[], options?: PreloadOptions): Promise<void>;
  /** Forgets all card pictures, those still loading included. */
  releaseCards(): void;
  /** Forgets everything, pictures still loading included. */
  releaseGameplay(): void;
  size(): number;
}

export interface PreloadOptions {
  concurrency?: number;
  signal?: AbortSignal | null;
  onProgress?: ((done: number, total: number) => void) | null;
}

export interface DecodedImageCacheDeps {
  Image: new (width?: number, height?: number) => HTMLImageElement;
  maxEntries?: number;
}

const isCard = (address: string) => address.startsWith('assets/cards/');
const isReady = (image: HTMLImageElement) => image.complete && image.naturalWidth > 0;

export function createDecodedImageCache({
  Image,
  maxEntries = 96,
}: DecodedImageCacheDeps): DecodedImageCache {
  const images = new Map<string, HTMLImageElement>();
  const loads = new Map<string, Promise<HTMLImageElement | null>>();
  let cardGeneration = 0;
  let gameplayGeneration = 0;

  function get(address: string) {
    const image = images.get(address);
    if (!image) return null;
    images.delete(address);
    images.set(address, image);
    return image;
  }

  /** A store operation for a load that begins now: it keeps nothing that was released in the meantime. */
  function storeFor(address: string) {
    const cards = cardGeneration;
    const gameplay = gameplayGeneration;
    return (image: HTMLImageElement) => {
      if (gameplay !== gameplayGeneration || (isCard(address) && cards !== cardGeneration)) return;
      images.delete(address);
      images.set(address, image);
      while (images.size > maxEntries) images.delete(images.keys().next().value!);
    };
  }

  /** The decoded picture, or null when the file fails or the signal ends the load. */
  function fetchImage(address: string, size?: number, signal?: AbortSignal | null) {
    return new Promise<HTMLImageElement | null>((resolve) => {
      const image = size === undefined ? new Image() : new Image(size, size);
      const settle = (result: HTMLImageElement | null) => {
        image.onload = null;
        image.onerror = null;
        signal?.removeEventListener('abort', abort);
        resolve(result);
      };
      const abort = () => {
        settle(null);
        image.removeAttribute('src');
      };
      image.onload = async () => {
        image.onload = null;
        image.onerror = null;
        try {
          await image.decode?.();
        } catch {
          // Still usable: it is decoded when it is first drawn.
        }
        settle(image);
      };
      image.onerror = () => settle(null);
      signal?.addEventListener('abort', abort);
      image.src = address;
    });
  }

  async function preload(address: string, signal?: AbortSignal | null): Promise<boolean> {
    if (signal?.aborted) return false;
    const cached = images.get(address);
    if (cached && isReady(cached)) {
      get(address);
      return true;
    }
    const store = storeFor(address);
    const image = await fetchImage(address, undefined, signal);
    if (!image || signal?.aborted) return false;
    store(image);
    return true;
  }

  return {
    get,
    loadAssetImage(address, size = 256) {
      const cached = get(address);
      if (cached) return Promise.resolve(cached);
      const underWay = loads.get(address);
      if (underWay) return underWay;
      const store = storeFor(address);
      const load = fetchImage(address, size).then((image) => {
        loads.delete(address);
        if (image) store(image);
        return image;
      });
      loads.set(address, load);
      return load;
    },
    async preloadAssets(addresses, { concurrency = 8, signal = null, onProgress = null } = {}) {
      const list = [...new Set(addresses.map((address) => String(address ?? '').trim()).filter(Boolean))];
      if (list.length === 0) {
        onProgress?.(1, 1);
        return;
      }
      let next = 0;
      let done = 0;
      const worker = async () => {
        while (next < list.length && !signal?.aborted) {
          await preload(list[next++]!, signal);
          done += 1;
          onProgress?.(done, list.length);
        }
      };
      await Promise.all(Array.from({ length: Math.min(Math.max(1, concurrency), list.length) }, worker));
    },
    releaseCards() {
      cardGeneration += 1;
      for (const address of [...images.keys()]) if (isCard(address)) images.delete(address);
    },
    releaseGameplay() {
      gameplayGeneration += 1;
      images.clear();
    },
    size: () => images.size,
  };
}
