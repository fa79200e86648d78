/*
 * Draws the dialog's two picture previews, their refusal messages, the description counter and the
 * drop labels. A picture and its placeholder take turns: drawing one hides the other, and an empty
 * source brings the placeholder back. A refusal borrows the placeholder for a few seconds, and a
 * timer for each picture then restores its usual text. Elements are looked up at each call, so a
 * missing one is skipped.
 */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { WorldImageKind } from '../persistence/world-images';
import { fieldById, PICKER_IDS } from './elements';

export interface WorldModalPreviewViewDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  translate(key: string): string;
}

export interface WorldModalPreviewView {
  /** Forgets the refusals that wait to be taken back. */
  resetTransient(): void;
  clearImages(): void;
  descriptionCount(): void;
  assetHoverLabels(): void;
  background(src: string | null | undefined, alt?: string): void;
  map(src: string): void;
  /** Shows a refusal in the picture's placeholder for a few seconds. */
  error(kind: WorldImageKind, message: string, options?: { large?: boolean }): void;
}

const TEXT_KEYS = {
  background: { placeholder: 'createWorld.bgPh', error: 'createWorld.bgProcessError' },
  map: { placeholder: 'createWorld.mapPh', error: 'createWorld.mapErrProcess' },
};
/**
 * Used only when the caller asks for a large error; the other style stays 200 ms longer.
 */
const LARGE_ERROR = { color: '#ff6b6b', ms: 3000 };
const ERROR = { color: '#ff9a4d', ms: 3200 };

export function createWorldModalPreviewView(deps: WorldModalPreviewViewDeps): WorldModalPreviewView {
  const { document, translate } = deps;
  // Holds at most one pending restore for each picture, so a refused map does not disturb the
  // background's message.
  const restoreTimers = new Map<WorldImageKind, number>();
  const placeholderOf = (kind: WorldImageKind) => document.getElementById(PICKER_IDS[kind].placeholder);

  function cancelRestore(kind: WorldImageKind): void {
    const timer = restoreTimers.get(kind);
    if (timer !== undefined) deps.cancelTimeout(timer);
    restoreTimers.delete(kind);
  }

  // Leaving out the color clears the inline one, which removes the tint of an earlier refusal.
  function showPlaceholder(placeholder: HTMLElement | null, shown: boolean, color = ''): void {
    if (placeholder) Object.assign(placeholder.style, { display: shown ? '' : 'none', color });
  }

  function showPicture(kind: WorldImageKind, src: string | null | undefined, alt: string): void {
    // An empty list makes replaceChildren just clear the container, so the same call covers both
    // showing and removing.
    const pictures = src
      ? [Object.assign(document.createElement('img'), { src, alt, draggable: false })]
      : [];
    document.getElementById(PICKER_IDS[kind].content)?.replaceChildren(...pictures);
    showPlaceholder(placeholderOf(kind), !src);
  }

  return {
    resetTransient() {
      // Each call deletes the entry being visited, which a Map allows during iteration without
      // skipping the others.
      for (const kind of restoreTimers.keys()) cancelRestore(kind);
    },
    clearImages() {
      for (const ids of Object.values(PICKER_IDS)) {
        document.getElementById(ids.content)?.replaceChildren();
        const input = fieldById(document, ids.input);
        // Browsers fire no change event when the same file is picked twice in a row; emptying the
        // value makes that choice count again.
        if (input) input.value = '';
      }
    },
    descriptionCount() {
      const counter = document.getElementById('cw-description-count');
      // The field is a textarea, but it has the same value property. Length counts UTF-16 units,
      // so an emoji such as a simple smiley adds 2.
      if (counter) counter.textContent = String(fieldById(document, 'cw-description')?.value.length ?? 0);
    },
    assetHoverLabels() {
      for (const layer of document.querySelectorAll<HTMLElement>('#create-world-modal .cw-asset-hover')) {
        layer.dataset.dropLabel = translate('createWorld.dropToChange');
      }
    },
    background: (src, alt = 'preview') => showPicture('background', src, alt),
    map: (src) => showPicture('map', src, translate('createWorld.mapPreviewAlt')),
    // Without a placeholder there is nowhere to write, so no timer starts either. An empty message
    // is replaced by the kind's general error text.
    error(kind, message, { large = false } = {}) {
      const placeholder = placeholderOf(kind);
      if (!placeholder) return;
      const { color, ms } = large ? LARGE_ERROR : ERROR;
      // A second refusal would otherwise be wiped by the first one's timer: after refusals at 0
      // and 2000 ms, the old timer would clear the newer text at 3200 ms instead of 5200.
      cancelRestore(kind);
      placeholder.textContent = message || translate(TEXT_KEYS[kind].error);
      showPlaceholder(placeholder, true, color);
      const restore = () => {
        // The timer has fired, so its entry goes first and nothing later tries to cancel a spent
        // id.
        restoreTimers.delete(kind);
        // The dialog may have left the document during the wait.
        if (!placeholder.isConnected) return;
        placeholder.textContent = translate(TEXT_KEYS[kind].placeholder);
        // A picture that was taken meanwhile has hidden it.
        showPlaceholder(placeholder, kind === 'background' && placeholder.style.display !== 'none');
      };
      restoreTimers.set(kind, deps.startTimeout(restore, ms));
    },
  };
}
