import type { UserChipIdentity, UserChipView } from './user-chip-view';

export interface UserChipControllerDeps {
  refreshRankingCursor(): unknown;
  syncLobbySession(): unknown;
  refreshCommunity(): void;
  updateVersusButton(): void;
  createView(): UserChipView;
  identity(): UserChipIdentity;
  updatePracticeButton(): void;
  updateCampaignEditorButton(): void;
  refreshModerationBadge(): Promise<unknown>;
  setModerationBadge(count: number): void;
  clearEditorAccess(): void;
  resetEditorTerms(): void;
  syncEditorAccessUi(): void;
  updateSettingsSessionPanel(): void;
}

/** Brings everything on the menu that depends on the player up to date. */
export interface UserChipController {
  /** For every change of identity, profile or language, and for a menu that has just been mounted. */
  update(): void;
  release(): void;
}

export function createUserChipController(deps: UserChipControllerDeps): UserChipController {
  let view: UserChipView | null = null;

  return {
    update() {
      deps.refreshRankingCursor();
      deps.syncLobbySession();
      deps.refreshCommunity();
      deps.updateVersusButton();
      // The settings open from a paused game, too, when no menu is mounted.
      deps.updateSettingsSessionPanel();
      view ??= deps.createView();
      const isSignedIn = view.render(deps.identity());
      if (isSignedIn === null) return;
      deps.updatePracticeButton();
      deps.updateCampaignEditorButton();
      if (isSignedIn) {
        void deps.refreshModerationBadge().catch(() => {});
      } else {
        deps.setModerationBadge(0);
        deps.clearEditorAccess();
        deps.resetEditorTerms();
      }
      deps.syncEditorAccessUi();
    },
    release() {
      view = null;
    },
  };
}
