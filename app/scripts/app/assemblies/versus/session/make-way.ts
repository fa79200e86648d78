import { cancelDeathAnnouncement } from '../../../../game/outcome/game-over/death-announcement';
import type { GameOverlayCloses } from '../../../../input/overlay-presence';
import type { VersusSessionAssemblyPorts } from '../../../ports/versus-session';
import { openScreenAgain } from './open-screen';

const nothing = () => {};

const silentCloses = (api: VersusSessionAssemblyPorts): GameOverlayCloses => ({
  // The cabinet closes them when it hears of the match.
  'classic-editor-overlay': nothing,
  'classic-lore-overlay': nothing,
  'solo-resume-dialog': () => api._closeSoloResumeDialog(),
  'inferno-victory-overlay': () => api._infernoVictoryView.release(),
  'audio-debug-dialog': () => api._adminShortcuts.closeAudio(),
  'admin-shortcuts-overlay': () => api._closeAdminShortcutsOverlay(),
  'desktop-quit-dialog': () => api._closeDesktopQuitDialog(),
  'settings-signout-dialog': () => api._closeSettingsSignOutDialog({ returnFocus: false }),
  'settings-statistics-dialog': () => api._settingsSlot.current?.statistics.close({ returnFocus: false }),
  'auth-modal'() {
    api._authModal.close();
    api._authModal.settle(false);
  },
  'rating-modal': () => api._communityRating.close(),
  'creator-level-hint-overlay': () => api._hideCreatorLevelHint(false, { synchronized: true }),
  // Put aside before all others, with its record.
  'hs-modal': nothing,
  'xp-modal': () => api._abortExperienceRewardFlowForMatchEnd(),
  'world-scores-modal': () => api.closeWorldScoresModal(),
  'overlay-card': () => api.hideOverlay(),
  'gameover-img-overlay': () => api.hideGameoverImg(),
  // The result of the last match goes when the next one's first news comes.
  'versus-match-result': nothing,
  'controller-file-browser': () => api._closeControllerFileBrowser({ restoreFocus: false }),
  'practice-upgrades-modal': () => api._closePracticeUpgradeDialog(null),
  'jackpot-overlay': () => api._cancelJackpotSequenceForExit(),
  'virtual-keyboard-overlay': () => api._closeVirtualKeyboard({ accept: false }),
  controlsIntroActive: () => api._closeControlsIntro({ synchronized: true }),
  specialIntroActive: () => api._abortSpecialIntroForMatchEnd(),
  gamepadDisconnectDialogOpen: () => api._hideGamepadDisconnectDialog(),
});

/**
 * Clears the screen for a match that begins: it may do so at any moment, whatever the player is about. `keep` gets
 * what opens again in the menu after the match. The lobby, which a friend's card opens at any moment as well, waits
 * behind a dialog of the editor's that holds a text.
 */
export function createMakeWay(
  api: VersusSessionAssemblyPorts,
  keep: (open: (() => unknown) | null) => void,
  { forLobby = false } = {},
): () => void {
  const closes = silentCloses(api);
  return () => {
    keep(openScreenAgain(api));
    // A match brings the end of a game back, the lobby doesn't.
    if (forLobby) api._goOnToRecord();
    keep(api._putRecordAside());
    // The service may still be asked whether to ask, and its answer would lead on to the rankings.
    api._postGameRankingTransition.cancel();
    api._communityRating.clear();
    cancelDeathAnnouncement(api.document);
    api.hideLevelCompleteBanner();
    const settings = api._settingsSlot.current?.screen;
    // Opened over a paused game, they would bring its menu back, and the credits over them would stay.
    if (settings?.returnTarget === 'pause') api.closeCredits();
    settings?.forceMenuReturn();
    api.closeSettings();
    // First the starts that are under way: a dialog that closes may be what one of them waits for.
    api._cancelGameplayTransition();
    api.cancelCampaignDeparture();
    api.resetCampaignWorldsScreenState();
    api._levelActivation.cancel();
    api._cancelLevelIntro();
    api._cancelPendingCommunityOpen();
    api._worldsScreenLauncher.invalidate();
    api._editorLevelEntry.invalidate();
    api._interruptEditor({ keepsText: forLobby });
    api._globalDialogRuntime.overlayPresence.closeInSilence(closes);
    api._adminEndgamePreview.abandon();
  };
}
