/*
 * Scrolls the lists of the side panel, either smoothly over several frames or at once. Each
 * container remembers its latest animation, and an older one stops by itself when it finds that it
 * was replaced. After each animated move the callback lets the owner place the ring again.
 */
import { edgesWithin } from '../edges';
import type { EditorTutorialStep } from './steps';

const SCROLL_MS = 300;
/** Stays free above a section that is scrolled to. */
const HEADROOM = 8;
const CONTAINERS = ['editor-palette', 'cfg-scroll'];

export interface TutorialScrollingDeps {
  document: Document;
  nextFrame(run: () => void): void;
  now(): number;
  onScrolled(): void;
}

/** Moves the side panel's lists to what a step speaks of. */
export interface TutorialScrolling {
  toStep(step: EditorTutorialStep): void;
  toTop(options: { immediate: boolean }): void;
}

export function createTutorialScrolling(deps: TutorialScrollingDeps): TutorialScrolling {
  /** The one animation that may move each container. */
  const running = new WeakMap<HTMLElement, () => void>();
  const byId = (id: string | undefined) => (id ? deps.document.getElementById(id) : null);

  function animate(container: HTMLElement, wanted: number): void {
    const start = container.scrollTop;
    // Limited to what the container can reach: with a content height of 1200 and a visible height
    // of 400, a wish for 1200 ends at 800.
    const distance = Math.max(0, Math.min(wanted, container.scrollHeight - container.clientHeight)) - start;
    const startedAt = deps.now();
    // Less than a pixel to go finishes in one synchronous call, which still reports the scroll.
    const isJump = Math.abs(distance) < 1;

    function advance(): void {
      if (running.get(container) !== advance) return;
      const progress = isJump ? 1 : Math.min(1, (deps.now() - startedAt) / SCROLL_MS);
      // Fast at first, then slowing: after 150 of 300 ms, 87.5 percent of the way is done.
      container.scrollTop = start + distance * (1 - (1 - progress) ** 3);
      deps.onScrolled();
      if (progress < 1) deps.nextFrame(advance);
    }

    running.set(container, advance);
    if (isJump) advance();
    else deps.nextFrame(advance);
  }

  return {
    toStep({ scrollContainer, scrollTarget, scrollToEnd, maxScrollDelta = Number.POSITIVE_INFINITY }) {
      const container = byId(scrollContainer);
      const target = byId(scrollTarget);
      if (!container) return;
      if (scrollToEnd) animate(container, container.scrollHeight);
      else if (target) {
        const move = edgesWithin(container, target.getBoundingClientRect()).top - HEADROOM;
        // The limit holds in both directions: a section 340 pixels down asks for 332, but with a
        // limit of 100 the list moves only 100.
        animate(container, container.scrollTop + Math.max(-maxScrollDelta, Math.min(move, maxScrollDelta)));
      }
    },

    toTop({ immediate }) {
      for (const container of CONTAINERS.map(byId)) {
        if (!container) continue;
        // Without this, an animation still running would overwrite the jump to the top in its next
        // frame.
        running.delete(container);
        if (immediate) container.scrollTop = 0;
        else animate(container, 0);
      }
    },
  };
}
