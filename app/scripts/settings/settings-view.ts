import type { RuntimeEnvironment, TimerHandle } from '../runtime/runtime-environment-types';
import { SETTINGS_MARKUP } from './settings-markup';

type ViewTimers = Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'>;

interface MountedView {
  section: HTMLElement;
  removal: TimerHandle | null;
}

/** As long as the screen takes to fade out. */
export const SETTINGS_FADE_MS = 600;

/** At most one for each page; it outlives its visit by its fading. */
const views = new WeakMap<Document, MountedView>();

/** Puts the screen's section into the start screen. `fresh` is false when it is still there. */
export function mountSettingsView(
  document: Document,
  { cancelTimeout }: Pick<ViewTimers, 'cancelTimeout'>,
): { section: HTMLElement; fresh: boolean } {
  const mounted = views.get(document);
  if (mounted) {
    cancelTimeout(mounted.removal);
    mounted.removal = null;
    if (mounted.section.isConnected) return { section: mounted.section, fresh: false };
  }
  const section = document.createElement('section');
  section.id = 'settings-screen';
  section.setAttribute('data-i18n-aria', 'settings.title');
  section.innerHTML = SETTINGS_MARKUP;
  // The button says it in words as well.
  const credits = section.querySelector('#btn-settings-credits img');
  credits?.addEventListener('error', () => credits.remove());
  document.getElementById('start-screen')?.append(section);
  views.set(document, { section, removal: null });
  return { section, fresh: true };
}

export function releaseSettingsView(document: Document, { startTimeout, cancelTimeout }: ViewTimers): void {
  const view = views.get(document);
  if (!view) return;
  cancelTimeout(view.removal);
  view.removal = startTimeout(() => {
    if (views.get(document) !== view) return;
    view.section.remove();
    views.delete(document);
  }, SETTINGS_FADE_MS);
}
