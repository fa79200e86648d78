import { isOverlayOpen } from '../../input/overlay-presence';
import { isInTextField } from '../../runtime/gameplay-keys';

export interface AdminAccessControllerDeps {
  document: Document;
  /** Whether whoever is signed in may use the mode. */
  isRealAdmin(): boolean;
  isAdminActive(): boolean;
  toggleDisabled(): void;
  onActivated(): void;

  adminUpgradeOpen(): boolean;
  /** Closes the choice of upgrades; none is applied. */
  closeUpgrade(): void;
  disableAdminBot(): void;
  clearGrantedCards(): void;
  clearUnlockPreview(): void;
  clearLegendaryPreview(): void;
  /** The legendary card that was put into the choice of cards; asking takes the mark off. */
  takeForcedLegendaryOffer(): unknown;
  /** The choice of experience cards is open and still waits for an answer. */
  experienceDialogOpen(): boolean;
  rerollExperienceCards(): void;
  trailerCaptureActive(): boolean;
  stopTrailerCapture(): void;
  cancelTrailerCapture(): void;
  stopVideoRecording(): void;
  renderCampaignMap(): void;
  focusCampaignRoute(): void;
  /** Shows the cards that the player really owns. */
  refreshInventory(): void;

  stopAttractor(): void;
  resetAttractor(): void;
  showView(language: string, close: () => void): void;
  releaseView(): void;
  language(): string;
  mainMenuActive(): boolean;
  focusMainMenu(): void;
  updateCampaignEditorButton(): void;
  updateUserChip(): void;
  updateSettingsPanel(): void;
}

/** Switches the administrators' mode, and shows its keys. */
export interface AdminAccessController {
  /** True when the player may, and it did. */
  toggle(): boolean;
  /** Shows the keys, or shows them anew in the language of now. */
  show(): void;
  close(): void;
  release(): void;
}

export function createAdminAccessController(deps: AdminAccessControllerDeps): AdminAccessController {
  const { document } = deps;

  /** Takes back all that the tools have left in the game. */
  function cleanUp(): void {
    if (deps.adminUpgradeOpen()) deps.closeUpgrade();
    deps.disableAdminBot();
    deps.clearGrantedCards();
    deps.clearUnlockPreview();
    deps.clearLegendaryPreview();
    if (deps.takeForcedLegendaryOffer() && deps.experienceDialogOpen()) deps.rerollExperienceCards();
    if (deps.trailerCaptureActive()) deps.stopTrailerCapture();
    else deps.cancelTrailerCapture();
    deps.stopVideoRecording();
    const screens = document.getElementById('start-screen')?.classList;
    if (screens?.contains('inventory-open')) deps.refreshInventory();
    if (screens?.contains('campaign-worlds-open')) {
      deps.renderCampaignMap();
      deps.focusCampaignRoute();
    }
  }

  function show(): void {
    deps.stopAttractor();
    deps.showView(deps.language(), close);
  }

  function close(): void {
    deps.releaseView();
    if (deps.mainMenuActive()) deps.focusMainMenu();
    deps.resetAttractor();
  }

  return {
    toggle() {
      if (!deps.isRealAdmin() || isInTextField(document.activeElement)) return false;
      deps.toggleDisabled();
      const isActive = deps.isAdminActive();
      if (isActive) deps.onActivated();
      else cleanUp();
      document.documentElement.classList.toggle('admin-mode-active', isActive);
      document.dispatchEvent(new Event('qv-admin-mode-changed'));
      deps.updateCampaignEditorButton();
      deps.updateUserChip();
      deps.updateSettingsPanel();
      if (isActive) show();
      else if (isOverlayOpen(document, 'admin-shortcuts-overlay')) close();
      return true;
    },
    show,
    close,
    release: () => deps.releaseView(),
  };
}
