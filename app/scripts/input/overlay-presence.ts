/** Each dialog that keeps input from what lies behind it, with the class that it carries while it is open. */
const BLOCKING_OVERLAYS = [
  ['classic-editor-overlay', 'active'],
  ['classic-lore-overlay', 'active'],
  ['solo-resume-dialog', 'active'],
  // The same element shows the gem of an earlier victory, which blocks nothing.
  ['inferno-victory-overlay', 'inferno-victory-endgame'],
  ['audio-debug-dialog', 'audio-debug-overlay'],
  ['admin-shortcuts-overlay', 'open'],
  ['desktop-quit-dialog', 'open'],
  ['settings-signout-dialog', 'open'],
  ['settings-statistics-dialog', 'settings-statistics-overlay'],
  ['auth-modal', 'active'],
  ['rating-modal', 'active'],
  ['creator-level-hint-overlay', 'active'],
  ['hs-modal', 'active'],
  ['xp-modal', 'active'],
  ['world-scores-modal', 'active'],
  ['overlay-card', 'active-overlay'],
  ['gameover-img-overlay', 'active-overlay'],
  ['versus-match-result', 'is-visible'],
  ['controller-file-browser', 'active'],
  ['create-world-modal', 'active'],
  ['editor-campaign-dialog', 'active'],
  ['editor-exit-dialog', 'open'],
  ['editor-notice-dialog', 'open'],
  ['editor-delete-level-dialog', 'open'],
  ['editor-level-hint-dialog', 'open'],
  ['editor-publish-world-dialog', 'open'],
  ['image-moderation-dialog', 'open'],
  ['editor-terms-dialog', 'open'],
  ['mission-wizard', 'mw-active'],
  ['practice-upgrades-modal', 'active'],
  ['jackpot-overlay', 'active'],
  ['virtual-keyboard-overlay', 'active'],
] as const satisfies readonly (readonly [id: string, openClass: string])[];

export type BlockingOverlayId = (typeof BLOCKING_OVERLAYS)[number][0];

const OPEN_CLASSES: ReadonlyMap<string, string> = new Map(BLOCKING_OVERLAYS);

/** A dialog that isn't in the page is closed. */
export const isOverlayOpen = (document: Pick<Document, 'getElementById'>, id: BlockingOverlayId): boolean =>
  document.getElementById(id)?.classList.contains(OPEN_CLASSES.get(id)!) ?? false;

export interface OverlayPresenceDeps {
  document: Pick<Document, 'getElementById'>;
  controlsIntroActive(): boolean;
  specialIntroActive(): boolean;
  gamepadDisconnectDialogOpen(): boolean;
}

export interface OverlayPresence {
  /** Whether a dialog or an intro has the player's attention. */
  hasBlockingOverlayOpen(): boolean;
}

export const createOverlayPresence = (deps: OverlayPresenceDeps): OverlayPresence => ({
  hasBlockingOverlayOpen: () =>
    BLOCKING_OVERLAYS.some(([id]) => isOverlayOpen(deps.document, id)) ||
    deps.controlsIntroActive() ||
    deps.specialIntroActive() ||
    deps.gamepadDisconnectDialogOpen(),
});
