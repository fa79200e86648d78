import type { RuntimeEnvironment, TimerHandle } from './runtime-environment-types';

type Timers = Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'>;

/** A screen's section: at most one for each page, which outlives its visit by its fading. */
export interface FadingSection {
  /** `fresh` when it had to be built; else it was still there, and now stays. */
  mount(document: Document, timers: Pick<Timers, 'cancelTimeout'>): { section: HTMLElement; fresh: boolean };
  /** Takes the section away once it has faded, unless it is mounted again before. */
  release(document: Document, timers: Timers): void;
}

/** For a section that fades: the next key and click belong to whatever stands behind it. */
export function silenceSection(section: HTMLElement): void {
  const focused = section.ownerDocument.activeElement as HTMLElement | null;
  if (focused && section.contains(focused)) focused.blur();
  section.inert = true;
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
        mounted.section.inert = false;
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
      const { section } = view;
      silenceSection(section);
      view.removal = startTimeout(() => {
        if (views.get(document) !== view) return;
        section.remove();
        views.delete(document);
      }, fadeMs);
    },
  };
}
