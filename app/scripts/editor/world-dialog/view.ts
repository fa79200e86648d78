import { WORLD_MODAL_MARKUP } from './markup';

/** A dialog that is opened again this soon keeps its markup. */
const REMOVAL_DELAY_MS = 500;

interface ViewRecord {
  modal: HTMLElement;
  releaseTimer: number;
  pendingActions: number;
  releaseRequested: boolean;
}

const views = new WeakMap<Document, ViewRecord>();

function cancelRemoval(document: Document, view: ViewRecord): void {
  document.defaultView?.clearTimeout(view.releaseTimer);
  view.releaseTimer = 0;
}

/** A fresh dialog still has to be bound and translated. */
export function mountWorldModalView(document: Document): { modal: HTMLElement; fresh: boolean } {
  const view = views.get(document);
  if (view) {
    cancelRemoval(document, view);
    view.releaseRequested = false;
    view.modal.hidden = false;
    if (view.modal.isConnected) return { modal: view.modal, fresh: false };
  }
  const holder = document.createElement('div');
  holder.innerHTML = WORLD_MODAL_MARKUP;
  const modal = holder.firstElementChild as HTMLElement;
  const screen = document.getElementById('start-screen') ?? document.body;
  const fileBrowser = document.getElementById('controller-file-browser');
  screen.insertBefore(modal, fileBrowser?.parentNode === screen ? fileBrowser : null);
  views.set(document, { modal, releaseTimer: 0, pendingActions: 0, releaseRequested: false });
  return { modal, fresh: true };
}

export function releaseWorldModalView(document: Document): void {
  const view = views.get(document);
  if (!view) return;
  cancelRemoval(document, view);
  view.releaseRequested = true;
  // The editor's styles may go before its markup does.
  view.modal.hidden = true;
  if (view.pendingActions > 0) return;
  const remove = () => {
    view.releaseTimer = 0;
    if (views.get(document) !== view || view.modal.classList.contains('active')) return;
    view.modal.remove();
    views.delete(document);
  };
  view.releaseTimer = document.defaultView?.setTimeout(remove, REMOVAL_DELAY_MS) ?? 0;
}

/** Runs the action after the current handler; the markup stays until it has settled. */
export async function retainWorldModalWhile<T>(action: () => T | Promise<T>, document: Document): Promise<T> {
  const view = views.get(document);
  if (view) view.pendingActions++;
  try {
    return await Promise.resolve().then(action);
  } finally {
    if (view) view.pendingActions--;
    if (view?.releaseRequested) releaseWorldModalView(document);
  }
}
