/*
 * Puts the picker's modal into a page and takes it out after a fade. The mounted dialog is kept
 * per document at module level, so views created separately for one document share it. Mounting
 * calls off a pending removal and reuses the element if it is still in the page; unmounting
 * schedules the removal.
 */
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';

const FADE_MS = 160;

const MARKUP = `
<div class="practice-upgrades-card">
  <button type="button" id="practice-upgrades-close" data-i18n-aria="ui.close" aria-label="Close">×</button>
  <h2 id="practice-upgrades-title" data-i18n="practiceUpgrades.title">Choose upgrades</h2>
  <p id="practice-upgrades-help"></p>
  <div class="practice-upgrades-strip">
    <button type="button" id="practice-upgrades-left" class="pause-active-arrow practice-upgrades-arrow left" tabindex="-1" data-i18n-aria="pause.scrollLeft" aria-label="Scroll active upgrades left"></button>
    <div id="practice-upgrades-grid"></div>
    <button type="button" id="practice-upgrades-right" class="pause-active-arrow practice-upgrades-arrow right" tabindex="-1" data-i18n-aria="pause.scrollRight" aria-label="Scroll active upgrades right"></button>
  </div>
  <div class="practice-upgrades-target">
    <span id="practice-upgrades-world-label" hidden></span>
    <button type="button" id="practice-upgrades-confirm" data-i18n="practiceUpgrades.play">Play</button>
  </div>
</div>`;

interface MountedDialog {
  modal: HTMLElement;
  removal: TimerHandle | null;
}

export interface UpgradeDialogView {
  /** `fresh` when the dialog was made for this. */
  mount(): { modal: HTMLElement; fresh: boolean };
  /** The dialog leaves the page once it has faded. Mounted before that, it stays. */
  unmount(): void;
}

/**
 * Keyed weakly, so an entry does not keep its document alive.
 */
const mounted = new WeakMap<Document, MountedDialog>();

export function createUpgradeDialogView({
  document,
  startTimeout,
  cancelTimeout,
}: Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'>): UpgradeDialogView {
  // Also runs when no removal is pending; cancelTimeout then gets null.
  function keep(view: MountedDialog): void {
    cancelTimeout(view.removal);
    view.removal = null;
  }

  return {
    mount() {
      const present = mounted.get(document);
      if (present) keep(present);
      // An entry can outlast its element if something else took the modal out of the page. A new
      // modal is then built and replaces the entry.
      if (present?.modal.isConnected) return { modal: present.modal, fresh: false };
      const modal = document.createElement('div');
      modal.id = 'practice-upgrades-modal';
      modal.setAttribute('role', 'dialog');
      modal.setAttribute('aria-modal', 'true');
      modal.setAttribute('aria-labelledby', 'practice-upgrades-title');
      modal.innerHTML = MARKUP;
      document.body.append(modal);
      mounted.set(document, { modal, removal: null });
      return { modal, fresh: true };
    },
    unmount() {
      const view = mounted.get(document);
      if (!view) return;
      // A second unmount restarts the delay instead of leaving two timers for one dialog.
      keep(view);
      view.removal = startTimeout(() => {
        view.modal.remove();
        // The entry goes only if it is still this dialog's, so a newer one is not forgotten.
        if (mounted.get(document) === view) mounted.delete(document);
      }, FADE_MS);
    },
  };
}
