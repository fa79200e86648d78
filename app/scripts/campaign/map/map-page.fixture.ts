/*
 * Builds the page for the map's tests, with layout, animation and time replaced by doubles.
 * `createMapPage` gives the elements fixed sizes and places. The inline `translateX` on the route
 * is the record of its position, which `moveTo` writes and `offset` and `computedStyle` read.
 * Animations started on the route are kept in `animations`, where a test can end them by hand.
 */
import { createStagePage, type PageElementDouble } from '../../game/stage/stage-page.fixture';
import { createCampaignSessionState } from '../campaign-session-state';

/** An animation that ends when the test says so. */
export class AnimationDouble extends EventTarget {
  running = true;
  constructor(
    readonly keyframes: Keyframe[],
    readonly timing: KeyframeAnimationOptions,
  ) {
    super();
  }
  /**
   * Sends the event alone: `running` stays true, so `getAnimations` lists the animation until it
   * is cancelled.
   */
  finish(): void {
    this.dispatchEvent(new Event('finish'));
  }
  cancel(): void {
    if (!this.running) return;
    this.running = false;
    this.dispatchEvent(new Event('cancel'));
  }
}

const OFFSET = /translateX\((.*)px\)/;

/**
 * An open map without a style sheet: 1000 px wide, in it a route of two worlds with two levels each, every
 * 400 px one thing, all 100 px wide. Time and frames are the test's fake timers.
 */
export function createMapPage() {
  // World 1 gets levels 1 and 2, world 2 gets 3 and 4.
  const world = (id: number) => {
    const step = (level: number) =>
      `<button class="campaign-level-dot" data-global-level="${level}" data-world-id="${id}"></button>`;
    return `<article class="campaign-world-card" data-world-id="${id}"></article>
      <div class="campaign-level-dots">${step(id * 2 - 1)}${step(id * 2)}</div>`;
  };
  const { document, find, body } = createStagePage(
    `<div id="start-screen" class="campaign-worlds-open"><section id="campaign-worlds-screen">
    <div id="campaign-world-map"><div class="campaign-route">${world(1)}${world(2)}</div></div></section></div>`,
  );
  const map = find('#campaign-world-map');
  const route = find('.campaign-route');
  const animations: AnimationDouble[] = [];
  Object.assign(map, {
    clientWidth: 1000,
    offsetWidth: 1000,
    contains: () => true,
    setPointerCapture() {},
    releasePointerCapture() {},
    // Half the layout width of 1000, as on a page drawn at a scale of 0.5.
    getBoundingClientRect: () => ({ width: 500 }),
  });
  Object.assign(route, {
    scrollWidth: 2400,
    getAnimations: () => animations.filter((animation) => animation.running),
    animate(keyframes: Keyframe[], timing: KeyframeAnimationOptions) {
      animations.push(new AnimationDouble(keyframes, timing));
      return animations.at(-1);
    },
  });
  const things = ['.campaign-world-card', '.campaign-level-dot'].flatMap((selector) =>
    (route.querySelectorAll as (selector: string) => PageElementDouble[])(selector),
  );
  // A world stands before its levels: 1, level 1, level 2, 2, level 3, level 4.
  for (const [index, place] of [0, 3, 1, 2, 4, 5].entries()) {
    // `things` holds the two cards and then the four levels, so world 2 (index 1) goes to place 3,
    // at 1200 px, and level 1 (index 2) to place 1, at 400 px.
    Object.assign(things[index]!, { offsetLeft: place * 400, offsetWidth: 100, offsetParent: route });
  }

  return {
    document,
    find,
    body,
    map: map as unknown as HTMLElement,
    route: route as unknown as HTMLElement,
    animations,
    session: createCampaignSessionState(),
    // Levels stand after the two cards: level 1 is at index 2.
    step: (level: number) => things[level + 1] as unknown as HTMLElement,
    card: (id: number) => things[id - 1] as unknown as HTMLElement,
    offset: () => Number(OFFSET.exec(route.style.transform)?.[1] ?? 0),
    moveTo(x: number) {
      route.style.transform = `translateX(${x}px)`;
    },
    time: {
      // `globalThis.setTimeout` is looked up at each call, so fake timers count even if they are
      // installed after the page was made.
      requestFrame: (run: (now: number) => void) =>
        globalThis.setTimeout(() => run(globalThis.performance.now()), 16) as unknown as number,
      cancelFrame: (frame: number) => globalThis.clearTimeout(frame),
      startTimeout: (run: () => void, ms?: number) => globalThis.setTimeout(run, ms) as unknown as number,
      cancelTimeout: (timer?: number | null) => globalThis.clearTimeout(timer ?? undefined),
      computedStyle: () => {
        const x = OFFSET.exec(route.style.transform)?.[1];
        // Browsers report a computed transform as a matrix: `translateX(-400px)` reads `matrix(1,
        // 0, 0, 1, -400, 0)`.
        return { transform: x ? `matrix(1, 0, 0, 1, ${x}, 0)` : 'none' } as CSSStyleDeclaration;
      },
    },
  };
}
