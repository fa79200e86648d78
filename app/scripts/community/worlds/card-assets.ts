/** A card shows its loader until its background is there, and asks for that only when it comes near. */
import { cssUrl } from '../card-parts';
import type { CommunityCatalogDeps } from './catalog-ports';

const IMAGE_LIMIT_MS = 15000;
/**
 * Shorter than the general limit: prepare passes it explicitly, while other callers get
 * IMAGE_LIMIT_MS unless they name their own.
 */
const BACKGROUND_LIMIT_MS = 10000;
/**
 * Widens the observed area on each side, so loading begins up to 180 pixels before the card
 * scrolls into sight.
 */
const NEAR = '180px';

export interface CardAssets {
  /** Never fails. True when the image has loaded and shows something. */
  _waitForOnlineCardImage(
    image: HTMLImageElement,
    src?: string,
    timeoutMs?: number,
    signal?: AbortSignal,
  ): Promise<boolean>;
  /** False when the card has gone meanwhile. The avatar is never waited for. */
  _prepareOnlineWorldCardAssets(
    card: HTMLElement,
    bgDiv: HTMLElement | null,
    bgUrl: string,
    signal?: AbortSignal,
  ): Promise<boolean>;
  prepareWhenNear(card: HTMLElement, signal: AbortSignal): void;
}

export function createCardAssets(deps: CommunityCatalogDeps): CardAssets {
  const waitForImage: CardAssets['_waitForOnlineCardImage'] = (
    image,
    src,
    timeoutMs = IMAGE_LIMIT_MS,
    signal,
  ) =>
    new Promise((resolve) => {
      // An abort that has already happened sends no further event, so without this check the
      // promise would wait for the image or the timeout.
      if (signal?.aborted) return resolve(false);
      // One controller takes all three listeners off at once, also the one on the caller's signal,
      // which may outlive this image.
      const listeners = new AbortController();
      const settle = (isShown: boolean) => {
        deps.cancelTimeout(timer);
        listeners.abort();
        resolve(isShown);
      };
      // A load event alone isn't enough: an image without any width counts as not shown.
      const onLoad = () => settle(image.naturalWidth > 0);
      const giveUp = () => settle(false);
      const timer = deps.startTimeout(giveUp, timeoutMs);
      image.addEventListener('load', onLoad, { signal: listeners.signal });
      image.addEventListener('error', giveUp, { signal: listeners.signal });
      signal?.addEventListener('abort', giveUp, { signal: listeners.signal });
      if (src) image.src = src;
      // An image that had finished before the listeners were attached may send no load event.
      // Load, error, timeout and abort may then still compete, but only the first settles the
      // promise.
      if (image.complete) deps.enqueueMicrotask(onLoad);
    });

  const prepare: CardAssets['_prepareOnlineWorldCardAssets'] = async (
    card,
    bgDiv,
    bgUrl,
    signal = deps.screen.viewSignal,
  ) => {
    if (signal?.aborted) return false;
    // Asked again after each wait, since the card can leave the document or the view can end in
    // between.
    const isGone = () => signal?.aborted || !card.isConnected;
    const image = Object.assign(new deps.Image(), { decoding: 'async' });
    const isLoaded = await waitForImage(image, bgUrl, BACKGROUND_LIMIT_MS, signal);
    if (isGone()) return false;
    if (isLoaded) bgDiv?.style.setProperty('background-image', cssUrl(bgUrl));
    else card.classList.add('asset-fallback');
    // The loader goes in a later frame, after the background or the fallback class is set. The
    // returned promise resolves without waiting for it, so true doesn't yet mean that the card
    // carries assets-ready.
    deps.requestFrame(() => {
      if (isGone()) return;
      // Replaces only an existing is-loading; a card without that class doesn't gain assets-ready.
      card.classList.replace('is-loading', 'assets-ready');
      card.removeAttribute('aria-busy');
    });
    return true;
  };

  function prepareWhenNear(card: HTMLElement, signal: AbortSignal): void {
    const start = () => void prepare(card, card.querySelector('.owc-bg'), card.dataset.bgUrl ?? '', signal);
    const Observer = deps.window.IntersectionObserver;
    if (!Observer) {
      start();
      return;
    }
    const observer = new Observer(
      (sightings) => {
        if (!sightings.some(({ isIntersecting }) => isIntersecting)) return;
        // Disconnecting first makes sure that further sightings can't start the same card twice.
        observer.disconnect();
        start();
      },
      { root: deps.document.getElementById('online-body'), rootMargin: NEAR },
    );
    observer.observe(card);
    // A card that never came near must not begin loading after its list has been given up.
    signal.addEventListener('abort', () => observer.disconnect(), { once: true });
  }

  return { _waitForOnlineCardImage: waitForImage, _prepareOnlineWorldCardAssets: prepare, prepareWhenNear };
}
