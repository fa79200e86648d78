/*
 * Builds the five pieces behind the recent blocks, keeps them on one session object and lets go of
 * them together. The factories arrive as arguments of `mount` and are imported here as types
 * alone, so loading this module pulls in none of their code. Readers share the session object
 * itself: a piece read through it is null before `mount` and after `release`, while a reference
 * copied out earlier stays as it was.
 */
import type {
  createEditorRecentCellReplacement,
  EditorRecentCellReplacement,
  EditorRecentCellReplacementDeps,
} from './cell-replacement';
import type {
  createEditorRecentBlockHistory,
  EditorRecentBlockHistory,
  EditorRecentHistoryDeps,
} from './history';
import type {
  createEditorRecentPointerHold,
  EditorRecentPointerHold,
  EditorRecentPointerHoldDeps,
} from './pointer-hold';
import type {
  createEditorRecentPopupController,
  EditorRecentControllerDeps,
  EditorRecentPopupController,
} from './popup-controller';
import type {
  createEditorRecentPopupView,
  EditorRecentPopupView,
  EditorRecentPopupViewDeps,
} from './popup-view';

export interface EditorRecentModules {
  history: { createEditorRecentBlockHistory: typeof createEditorRecentBlockHistory };
  cell: { createEditorRecentCellReplacement: typeof createEditorRecentCellReplacement };
  view: { createEditorRecentPopupView: typeof createEditorRecentPopupView };
  controller: { createEditorRecentPopupController: typeof createEditorRecentPopupController };
  hold: { createEditorRecentPointerHold: typeof createEditorRecentPointerHold };
}

export interface EditorRecentDeps {
  history: EditorRecentHistoryDeps;
  cell: EditorRecentCellReplacementDeps;
  view: EditorRecentPopupViewDeps;
  controller: EditorRecentControllerDeps;
  hold: EditorRecentPointerHoldDeps;
}

/** Null while no level screen is open. */
export interface EditorRecentPieces {
  history: EditorRecentBlockHistory | null;
  cellReplacement: EditorRecentCellReplacement | null;
  view: EditorRecentPopupView | null;
  controller: EditorRecentPopupController | null;
  pointerHold: EditorRecentPointerHold | null;
}

/** Holds the pieces of the recent blocks for one visit of the level screen. */
export interface EditorRecentBlockSession extends Readonly<EditorRecentPieces> {
  /** Makes what is missing. */
  mount(modules: EditorRecentModules, deps: EditorRecentDeps): void;
  /**
   * With `alreadyReleased` the pieces are just forgotten, and none of their own `release` or
   * `reset` methods runs.
   */
  release(options?: { alreadyReleased?: boolean }): void;
}

const NO_PIECES = { history: null, cellReplacement: null, view: null, controller: null, pointerHold: null };

export function createEditorRecentBlockSession(): EditorRecentBlockSession {
  const session: EditorRecentPieces & Pick<EditorRecentBlockSession, 'mount' | 'release'> = {
    ...NO_PIECES,

    mount(modules, deps) {
      // `??=` runs a factory only for a piece that is null, so a second `mount` without a
      // `release` keeps the old pieces and ignores the new deps.
      session.history ??= modules.history.createEditorRecentBlockHistory(deps.history);
      session.cellReplacement ??= modules.cell.createEditorRecentCellReplacement(deps.cell);
      session.view ??= modules.view.createEditorRecentPopupView(deps.view);
      // The view has to exist by now, because the controller works on that same instance. It
      // stands after the spread so that it wins over a `view` in the deps.
      session.controller ??= modules.controller.createEditorRecentPopupController({
        ...deps.controller,
        view: session.view,
      });
      session.pointerHold ??= modules.hold.createEditorRecentPointerHold(deps.hold);
    },

    release({ alreadyReleased = false } = {}) {
      if (!alreadyReleased) {
        session.pointerHold?.release();
        session.controller?.release();
        session.history?.reset();
      }
      // Writes into the same object instead of replacing it, so holders of the session see the
      // nulls and the next `mount` builds anew.
      Object.assign(session, NO_PIECES);
    },
  };
  return session;
}
