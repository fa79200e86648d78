/*
 * Freezes the game or menu, shows an ending over it and puts the earlier state back when the
 * ending closes. The variable `restore` is both the undo step and the sign that a preview is open.
 * Opening remembers the scene before quieting it, because quieting overwrites the very values to
 * be kept.
 */
import type { AdminEndgamePreview, AdminEndgamePreviewDeps } from './admin-endgame-preview-types';

export function createAdminEndgamePreview(deps: AdminEndgamePreviewDeps): AdminEndgamePreview {
  const { music, menuMusic, runMode } = deps;
  /** Puts back what the open preview has interrupted. */
  let restore: (() => void) | null = null;

  function rememberScene(): () => void {
    const track = music.getCurrentTrack();
    const isMusicPaused = music.isPaused();
    const isThemePending = menuMusic.hasTimer();
    const isMainMenu = deps.isMainMenuActive();
    const { running, paused } = runMode;

    function restoreMusic(): void {
      // A track that was current wins over a pending theme. It is started before it is paused, so
      // a paused track comes back paused.
      if (track) {
        music.play(track);
        if (isMusicPaused) music.pause();
      } else if (isThemePending && isMainMenu) deps.playMainMenuMusic();
      else music.stop();
    }

    return function restoreScene() {
      // Only the latest opening may restore. After `abandon`, a second close or a newer opening
      // the comparison fails, and a late callback changes nothing.
      if (restore !== restoreScene) return;
      // First: the menu's music is refused while a preview is open.
      restore = null;
      runMode.paused = paused;
      runMode.running = running;
      restoreMusic();
      if (isMainMenu) deps.resetAttractor();
    };
  }

  function quietScene(): void {
    menuMusic.clear();
    deps.stopAttractor();
    for (const stop of deps.stopRankings) stop();
    for (const stop of deps.stopInput) stop();
    runMode.running = false;
    runMode.paused = true;
    // After the freeze: the time that the preview takes isn't played.
    const now = deps.now();
    deps.rankingDuration.accumulate(now);
    deps.gameplayStats.accumulate(now);
  }

  return {
    open() {
      if (restore) return false;
      const useLiveData = deps.useLiveData();
      const restoreScene = rememberScene();
      quietScene();
      // Set before the preview starts, because `restoreScene` does nothing unless it is the
      // current one. The catch below relies on that too.
      restore = restoreScene;
      try {
        deps.unlockAudio();
        if (useLiveData && deps.communityCampaign()) deps.communityPreview(restoreScene);
        else deps.preview(restoreScene, { useLiveData });
      } catch (error) {
        restoreScene();
        throw error;
      }
      return true;
    },
    active: () => restore !== null,
    // Forgets the undo step without running it, so the match keeps its own flags and music.
    abandon() {
      restore = null;
    },
  };
}
