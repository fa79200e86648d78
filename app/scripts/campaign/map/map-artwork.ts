import { arrivesWithin } from '../../game/stage/arrival';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { routeIn } from './map-hooks';

export interface MapArtworkPage extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  window: { Image: new () => HTMLImageElement };
}

const ARTWORK_LIMIT_MS = 20_000;

/** Settles when the picture can be drawn without a pause, or never will be. */
async function pictureReady(image: HTMLImageElement): Promise<void> {
  if (image.decode) return image.decode().catch(() => {});
  if (image.complete) return;
  await new Promise<void>((resolve) => {
    image.addEventListener('load', () => resolve(), { once: true });
    image.addEventListener('error', () => resolve(), { once: true });
  });
}

/** The pictures that a world shows only once the pawn has reached it. */
function hiddenPictures(route: HTMLElement, worldId: number): string[] {
  const holders = [...route.querySelectorAll<HTMLElement>('[data-revealed-src]')].filter(
    (element) => element.closest<HTMLElement>('[data-world-id]')?.dataset.worldId === String(worldId),
  );
  return holders.map((element) => new URL(element.dataset.revealedSrc!, element.baseURI).href);
}

/** Settles when the map can be shown whole, with what the pawn is about to reveal; in time in any case. */
export async function waitForMapArtwork(
  page: MapArtworkPage,
  screen: HTMLElement | null,
  targetWorldId?: number | null,
): Promise<void> {
  const route = routeIn(screen);
  if (!route) return;
  const shown = [...route.querySelectorAll('img')].filter((image) => image.getAttribute('src'));
  const addresses = new Set(targetWorldId == null ? [] : hiddenPictures(route, targetWorldId));
  for (const image of shown) addresses.delete(image.src);
  const ahead = [...addresses].map((address) => {
    const image = new page.window.Image();
    image.src = address;
    return image;
  });
  await arrivesWithin(Promise.all([...shown, ...ahead].map(pictureReady)), ARTWORK_LIMIT_MS, page);
}
