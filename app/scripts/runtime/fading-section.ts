import type { RuntimeEnvironment, TimerHandle } from './runtime-environment-types';

type Timers = Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'>;

/** A screen's section: at most one for each page, which outlives its visit by its fading. */
export interface FadingSection {
  /** `fresh` when it had to be built; else it was still there, and now stays. */
  mount(document: Document, timers: Pick<Timers, 'cancelTimeout'>): { section: HTMLElement; fresh: boolean };
  /** Takes the section away once it has faded, unless it is mounted again before. */
  release(document: Document, timers: Timers): void;
}

/** `build` makes the section and puts it into the page. */
export function createFadingSection(
  build: (document: Document) => HTMLElement,
  fadeMs: number,
): FadingSection {
  const views = new WeakMap<Document, { section: HTMLElement; removal: TimerHandle | null }>();
  return {
    mount(document, { cancelTimeout }) {
      const mounted = views.get(document);
      if (mounted) {
        cancelTimeout(mounted.removal);
        mounted.removal = null;
        if (mounted.section.isConnected) return { section: mounted.section, fresh: false };
      }
      const section = build(document);
      views.set(document, { section, removal: null });
      return { section, fresh: true };
    },
    release(document, { startTimeout, cancelTimeout }) {
      const view = views.get(document);
      if (!view) return;
      cancelTimeout(view.removal);
      view.removal = startTimeout(() => {
        if (views.get(document) !== view) return;
        view.section.remove();
        views.delete(document);
      }, fadeMs);
    },
  };
}
