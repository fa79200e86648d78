import type { RunMode } from '../../engine/types';
import type { UpgradeDialogSession } from './upgrade-dialog-session';
import type { UpgradeSelection } from './upgrade-selection';

export interface AdminUpgradeFlowDeps extends Pick<UpgradeSelection, 'selectedOffers'> {
  canOpen(): boolean;
  runMode: Pick<RunMode, 'running'>;
  resetInput(): void;
  level(): number;
  showDialog: UpgradeDialogSession['show'];
  isAdminMode(): boolean;
  applyCards(cards: ReturnType<UpgradeSelection['selectedOffers']>, context: { admin: true }): void;
  updateUI(options: { preserveScore: true }): void;
  /** True when there was a hint to show; `onClose` follows it. */
  showPendingHint(onClose: () => void): boolean;
  canResume(): boolean;
  resume(): void;
  /** Forgets what was offered. */
  releaseSelection(): void;
}

/** An administrator gives cards to the running game. */
export interface AdminUpgradeFlow {
  /** Settles when the game goes on. Does nothing where no cards may be given. */
  show(): Promise<void>;
  isOpen(): boolean;
}

export function createAdminUpgradeFlow(deps: AdminUpgradeFlowDeps): AdminUpgradeFlow {
  let isOpen = false;

  function resume(): void {
    if (deps.canResume()) deps.resume();
  }

  return {
    isOpen: () => isOpen,
    async show() {
      if (isOpen || !deps.canOpen() || !deps.runMode.running) return;
      isOpen = true;
      deps.runMode.running = false;
      deps.resetInput();
      let isHintOpen = false;
      try {
        const ids = await deps.showDialog(deps.level(), { mode: 'admin', initialSelectedIds: [] });
        if (!ids || !deps.isAdminMode()) return;
        deps.applyCards(deps.selectedOffers(ids), { admin: true });
        deps.updateUI({ preserveScore: true });
        isHintOpen = deps.showPendingHint(resume);
      } finally {
        isOpen = false;
        deps.releaseSelection();
        if (!isHintOpen) resume();
      }
    },
  };
}
