/*
 * Loads the terms and moderation dialogs on demand and keeps the controller of each while it is
 * active. Showing either one notes a generation number, waits for the modules and for the moment
 * the editor may speak, and gives up if the number has changed by then. Closing raises that
 * number, so it also calls off a dialog that is still loading. The terms are closed and built anew
 * for each request, while an open moderation dialog is reused.
 */
import { extendPorts } from '../../runtime/extend-ports';
import type {
  ModerationDialogController,
  ModerationDialogDeps,
} from '../access/moderation-dialog-controller';
import type { EditorTermsDialogController, EditorTermsDialogDeps } from '../terms/dialog-controller';

/**
 * Ports the session fills in itself: two come from the view module, which is loaded late, and
 * onClosed keeps the session's references right.
 */
type AddedBySession = 'mount' | 'release' | 'onClosed';

export interface EditorGlobalDialogSessionDeps {
  readonly termsDeps: Omit<EditorTermsDialogDeps, AddedBySession>;
  readonly moderationDeps: Omit<ModerationDialogDeps, AddedBySession>;
  applyAccess(payload: unknown): unknown;
  /** Advances whenever the worlds screen opens or closes. */
  worldsGeneration(): number;
  /** Completes once no game, match or lobby is in front. */
  untilMaySpeak(): Promise<void>;
}

/** The two dialogs that also show outside a visit. One that loads too late to be wanted never shows. */
export interface EditorGlobalDialogSession {
  showTerms(campaignMode?: boolean): Promise<void>;
  closeTerms(): void;
  showModeration(payload?: unknown, options?: { blockedOnly?: boolean }): Promise<void>;
  closeModeration(): void;
  termsLoaded(): boolean;
  termsActive(): boolean;
  moderationActive(): boolean;
  moderationRetained(): boolean;
  dispose(): void;
}

export function createEditorGlobalDialogSession(
  deps: EditorGlobalDialogSessionDeps,
): EditorGlobalDialogSession {
  let terms: EditorTermsDialogController | null = null;
  let termsGeneration = 0;
  let moderation: ModerationDialogController | null = null;
  let moderationGeneration = 0;

  function closeTerms(): void {
    // Raised even when no dialog is up, which stops a showTerms() that is still waiting.
    termsGeneration += 1;
    terms?.close({ force: true });
    terms = null;
  }

  function closeModeration(): void {
    moderationGeneration += 1;
    // The reference is left for onClosed to clear, whereas closeTerms() drops its own.
    moderation?.close();
  }

  return {
    closeTerms,
    closeModeration,

    async showTerms(campaignMode = false) {
      closeTerms();
      // Read after closeTerms() has raised it, so only a later request or close makes it differ.
      const asked = termsGeneration;
      const askedInWorlds = deps.worldsGeneration();
      // Imported on the first request, not with the session; the imports at the top bring in types
      // alone.
      const [{ createEditorTermsDialogController }, view] = await Promise.all([
        import('../terms/dialog-controller'),
        import('../terms/dialog-view'),
      ]);
      await deps.untilMaySpeak();
      // Checked after both waits, since the worlds screen or a newer request may change things
      // during either.
      if (asked !== termsGeneration || askedInWorlds !== deps.worldsGeneration()) return;
      const dialog: EditorTermsDialogController = createEditorTermsDialogController(
        extendPorts(deps.termsDeps, {
          mount: view.mountEditorTermsView,
          release: view.releaseEditorTermsView,
          // The comparison keeps an old dialog that closes late from clearing the reference to its
          // successor.
          onClosed() {
            if (terms === dialog) terms = null;
          },
        }),
      );
      // Set before show(), so that the dialog counts as current if it closes during that call. The
      // line after show() then drops one that did not become active.
      terms = dialog;
      dialog.show(campaignMode);
      terms = dialog.active ? dialog : null;
    },

    async showModeration(payload = {}, options = {}) {
      // Applied before any wait, so a payload takes effect even when its notice is overtaken and
      // never shows.
      deps.applyAccess(payload);
      // Two quick calls hold 1 and 2; after the wait the first finds 2 and leaves the showing to
      // the second.
      const asked = ++moderationGeneration;
      const [{ createModerationDialogController }, view] = await Promise.all([
        import('../access/moderation-dialog-controller'),
        import('../access/moderation-dialog-view'),
      ]);
      await deps.untilMaySpeak();
      if (asked !== moderationGeneration) return;
      // A notice that is still up is shown again with the new payload instead of getting a second
      // controller.
      const dialog: ModerationDialogController =
        moderation ??
        createModerationDialogController(
          extendPorts(deps.moderationDeps, {
            mount: view.mountModerationDialogView,
            release: view.releaseModerationDialogView,
            onClosed() {
              if (moderation === dialog) moderation = null;
            },
          }),
        );
      dialog.show(payload, options);
      // Kept only while active, so moderationRetained() is false after a show() that put nothing
      // up.
      moderation = dialog.active ? dialog : null;
    },

    termsLoaded: () => terms !== null,
    termsActive: () => terms?.active ?? false,
    moderationActive: () => moderation?.active ?? false,
    moderationRetained: () => moderation !== null,

    dispose() {
      closeTerms();
      closeModeration();
    },
  };
}
