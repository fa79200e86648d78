/** The cabinet over the start screen. It holds one visit at a time, and what outlasts a visit. */
import { findSteamAchievements } from '../achievements/steam-achievements';
import type { ClassicScreen } from '../menu/title/start-carousel-types';
import { createClassicEditor } from './editor/classic-editor';
import { classicEditorCopy } from './editor/editor-copy';
import { createClassicIntroHistory } from './intro-history';
import { createClassicLevelStore } from './level-store';
import { createClassicLore } from './lore/classic-lore';
import { createClassicLoreMusic } from './lore/lore-music';
import { createStageSwitches } from './stage/stage-switches';
import type { ClassicStageDeps, Stage } from './stage/stage-types';
import { type ClassicVisit, openClassicVisit } from './stage/visit';

export function createClassicScreen(deps: ClassicStageDeps): ClassicScreen {
  const { window, document, translate, apiBase, fetchAuthenticated, isAdmin = () => false } = deps;
  // Null between visits. The callbacks below read it when they are called, so those of the lore
  // and the editor reach the present visit, or nobody.
  let visit: ClassicVisit | null = null;

  const switches = createStageSwitches(window);
  const levelStore = createClassicLevelStore({ window, apiBase, fetchAuthenticated });
  const loreMusic = createClassicLoreMusic({ window, document });
  const stage: Stage = {
    deps,
    isAdmin,
    switches,
    levelStore,
    // Looked up at each call, so achievements that appear after the cabinet was built are still
    // found.
    portalAchievements: () => deps.achievements ?? findSteamAchievements(window),
    introHistory: createClassicIntroHistory({
      // A getter, because reading localStorage can itself throw where storage is blocked; it is
      // touched only when the history asks.
      get persistentStore() {
        return window.localStorage;
      },
    }),
    editorTexts: classicEditorCopy(window),
    lore: createClassicLore({
      document,
      window,
      translate,
      onOpen() {
        visit?.syncSound();
        loreMusic.start({ enabled: switches.soundOn });
      },
      onClose() {
        loreMusic.stop();
        visit?.onLoreClosed();
      },
    }),
    editor: createClassicEditor({
      document,
      window,
      isAdmin,
      levelStore,
      onOpen: () => visit?.onEditorOpened(),
      onClose: ({ restoreFocus }) => visit?.onEditorClosed(restoreFocus),
      onPlay: (levels, start) => visit?.startTestPlay({ levels, start }),
    }),
  };

  // The visit is cleared first, so isOpen() is already false when the music and the focus go back
  // to the menu.
  function returnToMenu(): void {
    visit = null;
    deps.resumeMusic();
    deps.returnFocus();
  }

  return Object.freeze<ClassicScreen>({
    open() {
      // A second call while open would lay another visit over the first and lose hold of it.
      if (visit) return;
      deps.stopAttractor();
      deps.pauseMusic();
      visit = openClassicVisit(stage, returnToMenu);
    },
    // Resolves at once when nothing is open. Otherwise `visit` stays set until the visit calls
    // returnToMenu.
    close: async () => visit?.close(),
    isOpen: () => visit !== null,
  });
}
