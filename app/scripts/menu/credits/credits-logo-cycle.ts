/*
 * Builds the list of logo paths and runs a slideshow on two image elements that swap roles: one
 * shows while the other loads the next source. A timer leads to a check, which crossfades if the
 * next image is decoded and otherwise waits another period. Each run keeps its state in its own
 * closure, and a new start ends the run before it.
 */
import { COMMUNITY_ASSET_PACKS } from '../../game/render/community-asset-packs';
import { WORLD_DEFS } from '../../rules/worlds/world-defs';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';

const CAMPAIGN_WORLDS = [...WORLD_DEFS.map(({ key }) => key), 'inferno'];

/**
 * Sorts a copy, so the lists passed in keep their order and 'inferno' needs no fixed place.
 */
const logosIn = (group: string, folders: readonly string[]): string[] =>
  [...folders].sort().map((folder) => `assets/levels/${group}/${folder}/logo.png`);

/** The logos of every world and art pack, in the order in which they show. */
export const LEVEL_LOGO_SOURCES: readonly string[] = Object.freeze([
  ...logosIn('campaign', CAMPAIGN_WORLDS),
  ...logosIn('community', COMMUNITY_ASSET_PACKS),
]);

const GAME_LOGO = 'assets/logo.png';
const PERIOD_MS = 2000;
const FADE: KeyframeAnimationOptions = { duration: 300, easing: 'ease-in-out', fill: 'forwards' };

export type LogoPair = readonly [HTMLImageElement, HTMLImageElement];

/** Lets the game's logo turn into those of its worlds, one after the other. */
export interface CreditsLogoCycle {
  /** Begins anew with the game's logo. */
  start(images: LogoPair): void;
  stop(): void;
}

export function createCreditsLogoCycle(
  window: Pick<RuntimeWindow, 'setTimeout' | 'clearTimeout' | 'performance'>,
  sources: readonly string[] = LEVEL_LOGO_SOURCES,
): CreditsLogoCycle {
  let stopRun = (): void => {};

  function run([first, second]: LogoPair): () => void {
    let shown = first;
    let next = second;
    let position = 0;
    let state: 'loading' | 'ready' | 'failed' = 'loading';
    let isRunning = true;
    let timer = 0;
    let fades: Animation[] = [];

    for (const image of [first, second]) image.classList.remove('is-incoming');
    second.classList.remove('is-current');
    first.classList.add('is-current');
    first.src = GAME_LOGO;

    const checkIn = (delay: number): void => {
      timer = window.setTimeout(check, delay);
    };

    async function prepare(): Promise<void> {
      state = 'loading';
      // The position only grows; the remainder wraps it, so after the last source the first comes
      // again.
      next.src = sources[position % sources.length]!;
      position += 1;
      try {
        // Waits until the image can be drawn, so that no fade begins towards an empty picture.
        await next.decode();
        state = 'ready';
      } catch {
        state = 'failed';
      }
    }

    async function crossfade(): Promise<void> {
      const startedAt = window.performance.now();
      next.classList.add('is-incoming');
      fades = [next.animate({ opacity: [0, 1] }, FADE), shown.animate({ opacity: [1, 0] }, FADE)];
      await Promise.all(fades.map((fade) => fade.finished));
      // A stop may fall between the end of the fades and this line, and the images may then belong
      // to a new run.
      if (!isRunning) return;
      shown.classList.remove('is-current');
      next.classList.replace('is-incoming', 'is-current');
      // The fades fill forwards and would go on overriding the styles. The classes change first,
      // so that letting go shows no jump.
      for (const fade of fades) fade.cancel();
      [shown, next] = [next, shown];
      void prepare();
      // The fade counts towards the period: after one of 300 ms the next check comes in 1700 ms.
      checkIn(Math.max(0, startedAt + PERIOD_MS - window.performance.now()));
    }

    function check(): void {
      if (state === 'ready') {
        // Only a stop ends it early.
        crossfade().catch(() => {});
        return;
      }
      // The position has already moved on, so a logo that fails is passed over for the one after
      // it.
      if (state === 'failed') void prepare();
      checkIn(PERIOD_MS);
    }

    if (sources.length > 0) {
      void prepare();
      checkIn(PERIOD_MS);
    }
    return () => {
      isRunning = false;
      window.clearTimeout(timer);
      // Cancelling a fade that still runs rejects its promise, which ends the crossfade waiting
      // for it.
      for (const fade of fades) fade.cancel();
    };
  }

  return {
    start(images) {
      stopRun();
      stopRun = run(images);
    },
    stop: () => stopRun(),
  };
}
