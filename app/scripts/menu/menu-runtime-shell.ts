/*
 * Mounts the main menu and takes it down again, calling the parts handed in through deps in a
 * fixed order. Showing first ends what a finished game left pending, then makes sure the menu is
 * mounted, and only then displays the start screen. Hiding stops timers and pending openings
 * before it releases the parts that work on the menu's elements.
 */
import type { StartCarousel } from './title/start-carousel-types';

/** How the main menu comes back from a game. */
export interface ShowMenuOptions {
  /** True unless told otherwise. */
  playMusic?: boolean;
}

export interface MenuRuntimeShellDeps<Shown> {
  document: Document;
  mountView(document: Document): unknown;
  releaseView(document: Document): void;
  bindActions(): void;
  releaseActions(): void;
  carousel(): Pick<StartCarousel, 'bind' | 'rebuild' | 'release'>;
  applyI18n(): void;
  updateUserChip(): void;
  syncNotificationBadges(): void;
  errorLog(): { mount(): void; release(): void };
  resumeStartCubes(): void;
  releaseStartCubes(): void;
  cancelPostGameRanking(): void;
  releaseHighscorePrompt(): void;
  /** Releases what is left of a game and displays the start screen. */
  showGameSessionMenu(options?: ShowMenuOptions): Shown;
  stopAttractor(): void;
  cancelPendingCommunityOpen(): void;
  resetCampaignWorldsScreenState(): void;
  clearItemAvailability(): void;
  releaseUserChipView(): void;
}

/** Puts the main menu on the screen, and takes it off with everything that it holds. */
export interface MenuRuntimeShell<Shown> {
  show(options?: ShowMenuOptions): Shown;
  hide(): void;
  ensureMounted(): void;
}

export function createMenuRuntimeShell<Shown>(deps: MenuRuntimeShellDeps<Shown>): MenuRuntimeShell<Shown> {
  const { document } = deps;

  function ensureMounted(): void {
    // The element itself tells whether the menu is mounted, so a repeated call doesn't bind
    // actions and carousel twice. The error log and the cubes below are resumed on each call.
    if (!document.getElementById('start-menu')) {
      deps.mountView(document);
      deps.bindActions();
      deps.carousel().bind();
      deps.applyI18n();
      deps.updateUserChip();
      deps.syncNotificationBadges();
      deps.carousel().rebuild();
    }
    deps.errorLog().mount();
    deps.resumeStartCubes();
  }

  return {
    ensureMounted,

    show(options) {
      deps.cancelPostGameRanking();
      deps.releaseHighscorePrompt();
      ensureMounted();
      return deps.showGameSessionMenu(options);
    },

    hide() {
      deps.stopAttractor();
      deps.cancelPendingCommunityOpen();
      deps.resetCampaignWorldsScreenState();
      const startScreen = document.getElementById('start-screen');
      const focused = document.activeElement as HTMLElement | null;
      // Focus is given up before the screen disappears, so that no hidden control keeps it. Focus
      // elsewhere on the page stays untouched.
      if (startScreen?.contains(focused)) focused?.blur();
      if (startScreen) startScreen.style.display = 'none';
      deps.releaseStartCubes();
      deps.carousel().release();
      deps.clearItemAvailability();
      deps.releaseActions();
      // The view goes after the carousel, the items' pending timers and the actions, which were
      // all set up on its elements.
      deps.releaseView(document);
      deps.errorLog().release();
      deps.releaseUserChipView();
    },
  };
}
