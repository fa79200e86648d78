/*
 * Attaches the panel's and the document's listeners under two separate abort controllers, because
 * they end at different times. Leaving a visit aborts the panel's controller alone, and the next
 * `bind` attaches to the markup then present. The document's listeners are bound with the first
 * panel and stay until `releaseGlobal`, which ends both. A shared flag tells them whether a
 * special tile is being dragged.
 */
import type { DesignMode } from '../document/types';
import { enclosing } from '../events';
import { SPECIAL_ZONE } from './specials/tiles';

const MODE_BY_KEY = new Map<string, DesignMode>([
  ['ArrowLeft', 'single'],
  ['ArrowRight', 'coop'],
]);

export interface EditorConfigListenersDeps {
  document: Document;
  isReadOnly(): boolean;
  setMissionMode(mode: DesignMode): void;
  bindSliders(signal: AbortSignal): void;
  bindActions(signal: AbortSignal): void;
}

export interface EditorConfigListeners {
  /** Binds the mounted panel, once. */
  bind(): void;
  /** Unbinds the panel, so that the next visit can bind it, whether its markup is new or reused. */
  releasePanel(): void;
  /** Unbinds the panel and the document. */
  releaseGlobal(): void;
  /** Whether a special tile is being dragged. */
  setDragActive(active: boolean): void;
  /** Fires with `releaseGlobal`. */
  signal(): AbortSignal | undefined;
}

export function createEditorConfigListeners(deps: EditorConfigListenersDeps): EditorConfigListeners {
  const { document } = deps;
  let onPanel: AbortController | null = null;
  let onDocument: AbortController | null = null;
  let dragActive = false;

  function bindMissionModeTabs(signal: AbortSignal): void {
    const tabs = [...document.querySelectorAll<HTMLElement>('#cfg-mission-mode-tabs [data-mission-mode]')];
    // Any value other than `coop` counts as single.
    const modeOf = (tab: HTMLElement): DesignMode => (tab.dataset.missionMode === 'coop' ? 'coop' : 'single');

    function onKey(event: KeyboardEvent): void {
      // The key names the mode directly, so there is no stepping or wrapping: ArrowRight on the
      // co-op tab chooses co-op again. Other keys pass through untouched.
      const mode = MODE_BY_KEY.get(event.key);
      if (!mode) return;
      event.preventDefault();
      event.stopPropagation();
      deps.setMissionMode(mode);
      tabs.find((tab) => modeOf(tab) === mode)?.focus({ preventScroll: true });
    }

    for (const tab of tabs) {
      tab.addEventListener('click', () => deps.setMissionMode(modeOf(tab)), { signal });
      tab.addEventListener('keydown', onKey, { signal });
    }
  }

  function refuseDropOutsideZones({ target, dataTransfer }: DragEvent): void {
    // Drags of anything else, such as files or text, keep the browser's own behaviour.
    if (!dragActive || deps.isReadOnly() || enclosing(target, SPECIAL_ZONE)) return;
    if (dataTransfer) dataTransfer.dropEffect = 'none';
  }

  function setDragActive(active: boolean): void {
    dragActive = active;
  }

  function bindDocument(): void {
    onDocument = new AbortController();
    const { signal } = onDocument;
    document.addEventListener('dragover', refuseDropOutsideZones, { signal });
    // Capture sees the drop even if a zone's own handler stops it from bubbling, so the flag does
    // not stay set.
    document.addEventListener('drop', () => setDragActive(false), { capture: true, signal });
  }

  function releasePanel(): void {
    onPanel?.abort();
    onPanel = null;
  }

  return {
    bind() {
      // A second call during the same visit would otherwise attach every listener twice.
      if (onPanel) return;
      onPanel = new AbortController();
      bindMissionModeTabs(onPanel.signal);
      // Skipped on later visits, where the document's listeners are still active.
      if (!onDocument) bindDocument();
      deps.bindSliders(onPanel.signal);
      deps.bindActions(onPanel.signal);
    },
    releasePanel,
    releaseGlobal() {
      onDocument?.abort();
      onDocument = null;
      setDragActive(false);
      releasePanel();
    },
    setDragActive,
    // Undefined before the first `bind` and after `releaseGlobal`, so a caller has to ask again
    // after a new binding.
    signal: () => onDocument?.signal,
  };
}
