/*
 * Keeps the editor button, the test bar and the test levels in step with the administrator's
 * rights. Changes of those rights arrive by an event or a class on the document element, and both
 * lead to the same sync. The test play itself lives in the shared visit state, which the run code
 * reads when it starts a frame.
 */
import type { Stage, TestPlay, VisitState } from './stage-types';
import { watchAttribute } from './suspension-watch';
import { createTestBar } from './test-bar';

/** What only administrators have in the cabinet: the editor's control and its test play. */
export interface VisitAdmin {
  syncAdmin(): void;
  /** Restarts with these levels; with none, the test play ends and the real campaign starts. */
  restartWith(test: TestPlay | null): void;
}

/**
 * Stopping the click here keeps it from the root's own click listener, which would move the focus
 * to the game.
 */
function swallow(event: Event): void {
  event.preventDefault();
  event.stopPropagation();
}

export function installVisitAdmin(stage: Stage, visit: VisitState, reset: () => unknown): VisitAdmin {
  const { editor, editorTexts, isAdmin } = stage;
  const { window, document } = stage.deps;
  const { view, signal } = visit;
  let testBar: HTMLElement | null = null;

  // False until the configuration has arrived, as `visit.game` is null before that.
  const mayEdit = () => isAdmin() && visit.game?.supportsExternalLevels === true;

  function syncTestBar(): void {
    testBar?.remove();
    if (!visit.customPlay) return;
    testBar = createTestBar(document, editorTexts, visit.customPlay.start, (event) => {
      swallow(event);
      if (isAdmin() && visit.customPlay) reset();
    });
    view.root.append(testBar);
  }

  function restartWith(test: TestPlay | null): void {
    // Must be set before the reset, because the new run reads it to choose between test levels and
    // the campaign.
    visit.customPlay = test;
    syncTestBar();
    reset();
  }

  function syncAdmin(): void {
    view.editorButton.hidden = !mayEdit();
    if (isAdmin()) return;
    void editor.close({ force: true, restoreFocus: false });
    // `restartWith(null)` clears `customPlay`, so further syncs without rights don't restart the
    // game again.
    if (visit.customPlay) restartWith(null);
  }

  function openEditor(event: Event): void {
    swallow(event);
    if (mayEdit() && !visit.resetting) void editor.open(view.root);
  }

  view.editorButton.addEventListener('click', openEditor, { signal });
  document.addEventListener('qv-admin-mode-changed', syncAdmin, { signal });
  watchAttribute({ window, document, signal }, document.documentElement, 'class', syncAdmin);
  return { syncAdmin, restartWith };
}
