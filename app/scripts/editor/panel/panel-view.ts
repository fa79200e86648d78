import { LEVEL_SCREEN_MARKUP } from './panel-markup';

/** Outlasts the screen's fade. */
const REMOVAL_DELAY_MS = 600;

interface MountedView {
  section: HTMLElement;
  releaseTimer?: number;
}

const views = new WeakMap<Document, MountedView>();

/** Answers the document's level screen, and whether it was built just now. */
export function mountEditorPanelView(document: Document): { section: HTMLElement; fresh: boolean } {
  const view = views.get(document);
  document.defaultView?.clearTimeout(view?.releaseTimer);
  if (view?.section.isConnected) return { section: view.section, fresh: false };

  const section = document.createElement('section');
  section.id = 'editor-screen';
  section.setAttribute('data-i18n-aria', 'start.levelEditor');
  section.innerHTML = LEVEL_SCREEN_MARKUP;
  document.getElementById('start-screen')?.append(section);
  views.set(document, { section });
  return { section, fresh: true };
}

/** Removes the screen once it has faded, unless it is mounted again before. */
export function releaseEditorPanelView(onReleased: (() => void) | undefined, document: Document): void {
  const view = views.get(document);
  if (!view) return;
  document.defaultView?.clearTimeout(view.releaseTimer);
  view.releaseTimer = document.defaultView?.setTimeout(() => {
    if (views.get(document) !== view) return;
    view.section.remove();
    views.delete(document);
    onReleased?.();
  }, REMOVAL_DELAY_MS);
}
