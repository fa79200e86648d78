/*
 * Takes the worlds screen from a request to a focused list, and takes it all down again. Opening
 * checks access and terms, mounts the view with its listeners, loads the list and then places the
 * focus. Closing is refused while something is being saved or deleted; otherwise it stops work,
 * closes what is open, removes the screen and resets the modes, in that order. Both raise a shared
 * generation, by which an opening that was waiting finds out that it has been overtaken.
 */
import { followLanguage } from '../../i18n/follow-language';
import { setKeyedText } from '../../i18n/keyed-text';
import { isRecord } from '../../rules/is-record';
import type { EditorMode } from '../../runtime/editor-mode-state';
import { isMenuScreenInFront } from '../../runtime/start-screen';
import { focusMarkedControl, keepTabInDialog, pressMarkedAnswer } from '../controls/dialogs';
import { isWorldModalShown } from '../world-dialog/elements';
import type { EditorWorldsControllerSession } from './controller-session';
import type { EditorWorldsReturnFrame } from './return-frame';
import { elementHas, isWorldsScreenOpen, queryAll, SELECTED_MARK } from './screen-marks';
import { mountEditorWorldsView, type WorldsView } from './worlds-view';

type KeyHandler = (event: KeyboardEvent) => unknown;

export interface EditorWorldsLifecycleDeps {
  document: Document;
  /**
   * Adding is enough: listeners are removed through their abort signal.
   */
  window: Pick<Window, 'addEventListener'>;
  /**
   * The class and not an instance, because an aborted signal can't be used again and each round of
   * listening needs its own.
   */
  AbortSource: typeof AbortController;
  editorMode: EditorMode;
  /**
   * Its slots may be null, and are looked up at each use.
   */
  visit: Pick<
    EditorWorldsControllerSession,
    'screen' | 'navigation' | 'cardDrag' | 'orderSave' | 'deleteDialog' | 'publishDialog' | 'releaseView'
  >;
  returnFrame: EditorWorldsReturnFrame;
  translate(key: string): string;
  translateMountedViews(): void;
  usesController(): boolean;

  entry: {
    isNetworkAvailable(): boolean;
    access(): unknown;
    showBlocked(access: Record<string, unknown>): unknown;
    ensureTermsStatus(): Promise<unknown>;
    hasAcceptedTerms(): boolean;
    showTermsDialog(campaignMode: boolean): unknown;
  };
  keys: Record<'exitDialogBack' | 'worldDialogBack' | 'exitDialog' | 'deleteDialog', KeyHandler> & {
    /** Notes that the keys are in use. */
    useKeyboard(): void;
  };
  menu: {
    /** Stops its attract cycle and its music. */
    silence(): void;
    alignBackButton(): void;
    /** Mounts it, plays its music and schedules its attract cycle. */
    resume(): void;
  };
  editor: {
    resetMissionMode(): void;
    ensureDialogs(): unknown;
    bindView(view: WorldsView): void;
    placeWorldDialogOverlays(): void;
    stopRandomPreviews(): void;
    /** Ends a language chosen for editing the campaign, or refreshes its button. */
    settleCampaignLanguage(): void;
    isSaving(): boolean;
    hasOpenWorld(): boolean;
    /** Turns back a level that is being opened, aborts world and asset loads, and forgets where the controller stood. */
    stopPendingWork(): void;
    cancelPlaytestResize(): void;
    releaseSuccessBadges(): void;
    closeImportDialog(): void;
    closeExitDialog(): void;
    /** Without asking about unsaved changes. */
    closeLevelNow(): void;
    closeWorldDialog(): void;
    /** Those of the world dialog and of the level screen. */
    releaseViews(): void;
    releaseDialogsView(): void;
    forgetPlaytests(): void;
  };
}

export interface WorldsOpenOptions {
  /**
   * Stands for terms accepted a moment ago, so it also skips the check of the network.
   */
  skipTerms?: boolean;
  /** The screen stands; its list may still load. */
  onShown?(): void;
}

/**
 * Opening also completes with undefined when it was refused or overtaken. A caller who needs to
 * know looks at the marks on the start screen, as the launcher does.
 */
export interface EditorWorldsLifecycleController {
  /** Completes with "terms" when it stopped to ask for them. */
  open(campaignMode?: boolean, options?: WorldsOpenOptions): Promise<'terms' | undefined>;
  /** False when refused because something is being saved or deleted. */
  close(options?: { force?: boolean; silent?: boolean }): boolean;
}

export function createEditorWorldsLifecycleController(
  deps: EditorWorldsLifecycleDeps,
): EditorWorldsLifecycleController {
  const { document, window, editorMode, visit, returnFrame, entry, keys, menu, editor } = deps;
  let generation = 0;
  // Not null exactly while the listeners are attached.
  let listeners: AbortController | null = null;

  const startScreenMarks = () => document.getElementById('start-screen')?.classList;

  /** Whoever has just accepted the terms had an answer, even if the network still counts as lost after an earlier try. */
  function mayEnter(hasJustAccepted: boolean): boolean {
    if (!hasJustAccepted && !entry.isNetworkAvailable()) return false;
    const access = entry.access();
    // Only an explicit false blocks: an answer that isn't a record, or a record without the field,
    // lets the user in.
    if (!isRecord(access) || access.canAccessEditor !== false) return true;
    entry.showBlocked(access);
    return false;
  }

  function listen(): AbortController {
    const owner = new deps.AbortSource();
    const { signal } = owner;
    // In the capture phase the window comes before the document, whatever the order of the calls
    // below. A key thus meets the marked answers, the marked controls, the exit dialog and the
    // delete dialog first, then the three document handlers in their order. Moving a handler from
    // one target to the other changes who can stop whom.
    const first = { signal, capture: true };
    document.addEventListener('keydown', (event) => keys.exitDialogBack(event), first);
    document.addEventListener('keydown', (event) => visit.navigation?.handleKeyboard(event), first);
    document.addEventListener('keydown', (event) => keys.worldDialogBack(event), first);
    for (const takeOver of [pressMarkedAnswer, focusMarkedControl])
      window.addEventListener('keydown', (event) => takeOver(document, event, keys.useKeyboard), first);
    window.addEventListener('keydown', (event) => keys.exitDialog(event), first);
    window.addEventListener('keydown', (event) => keys.deleteDialog(event), first);
    // Last of all: some dialogs have a Tab of their own.
    window.addEventListener('keydown', (event) => keepTabInDialog(document, event), { signal });
    window.addEventListener('resize', () => editor.placeWorldDialogOverlays(), { signal });
    // The event can also arrive while the worlds screen isn't the one open; the list is then left
    // alone.
    const reload = () => isWorldsScreenOpen(document) && visit.screen?.loadAndRender();
    document.addEventListener('qv-admin-mode-changed', reload, { signal });
    // A new language rewords the list without loading it again.
    followLanguage(deps, () => visit.screen?.reword(), signal);
    return owner;
  }

  function show(campaignMode: boolean): HTMLElement {
    // An earlier close may have left a return frame scheduled.
    returnFrame.cancel();
    editorMode.campaign = campaignMode;
    editor.resetMissionMode();
    editor.ensureDialogs();
    const view = mountEditorWorldsView(document);
    // Opening again without a close keeps the listeners; a second set would handle each key twice.
    listeners ??= listen();
    // A view that was already there has its bindings, so only a new one is bound and translated.
    if (view.fresh) {
      editor.bindView(view);
      deps.translateMountedViews();
    }

    const titleKey = campaignMode ? 'start.campaignEditor' : 'start.levelEditor';
    setKeyedText(document.getElementById('editor-worlds-banner'), titleKey, deps.translate);
    // The attribute keeps the key beside the translated label set on the next line, which alone
    // wouldn't tell which text it came from.
    view.section.dataset.i18nAria = titleKey;
    view.section.setAttribute('aria-label', deps.translate(titleKey));

    menu.silence();
    editor.stopRandomPreviews();
    // The launcher takes editor-open as proof that the screen stands, and closes the visit if it
    // is missing after an opening.
    startScreenMarks()?.add('editor-open', 'worlds-open');
    startScreenMarks()?.remove('level-open');
    editor.settleCampaignLanguage();
    menu.alignBackButton();
    return view.section;
  }

  // A slot that is null counts as not busy.
  const isBusy = (): boolean =>
    Boolean(visit.deleteDialog?.isBusy() || visit.screen?.campaignBusy() || editor.isSaving());

  function stopWork(): void {
    // Comes first, so that an opening still waiting for terms or for the list gives up when it
    // resumes.
    generation += 1;
    editor.stopPendingWork();
    visit.screen?.invalidate();
    visit.orderSave?.invalidate();
    editor.cancelPlaytestResize();
    listeners?.abort();
    // Emptied so that the next show attaches new listeners.
    listeners = null;
  }

  function closeWhatIsOpen(): void {
    editor.releaseSuccessBadges();
    visit.publishDialog?.close(false);
    editor.closeImportDialog();
    editor.closeExitDialog();
    // Has no effect during a deletion, which a forced close can meet; the release in leaveScreen
    // ends the dialog in that case too.
    visit.deleteDialog?.close();
    // Either sign is enough: a world held by the editor, or the mark of the level screen.
    if (editor.hasOpenWorld() || elementHas(document, 'start-screen', 'level-open')) {
      editor.closeLevelNow();
      // Leaving a level reloads the list.
      visit.screen?.invalidate();
    }
    visit.cardDrag?.destroy();
    if (isWorldModalShown(document)) editor.closeWorldDialog();
  }

  function leaveScreen(): void {
    // Takes the focus off while the elements are still in the page, before their views are
    // released below.
    for (const focused of queryAll(document, '#editor-worlds-screen :focus, #editor-screen :focus'))
      focused.blur();
    for (const card of queryAll(document, '.world-card')) card.classList.remove(SELECTED_MARK);
    // Clears the marks of the level screen and of loading as well, whichever of them the visit had
    // reached.
    startScreenMarks()?.remove('editor-open', 'worlds-open', 'level-open', 'editor-loading');

    visit.releaseView(document);
    editor.releaseViews();
    visit.deleteDialog?.release();
    visit.publishDialog?.release();
    editor.releaseDialogsView();
  }

  // Leaves the controllers in their slots; the launcher empties those after a close that
  // succeeded.
  function forgetVisit(): void {
    visit.screen?.clear();
    editor.forgetPlaytests();
    editorMode.playtest = false;
    editorMode.playContext = null;
    editorMode.campaign = false;
    editor.settleCampaignLanguage();
  }

  return {
    async open(campaignMode = false, { skipTerms = false, onShown } = {}) {
      // The campaign goes in without this check. A refusal returns before the generation is
      // raised, so it doesn't disturb an opening already under way.
      if (!campaignMode && !mayEnter(skipTerms)) return;
      const startedIn = ++generation;
      if (!skipTerms) {
        await entry.ensureTermsStatus();
        // The user may have closed the screen or opened it again during the wait.
        if (startedIn !== generation) return;
        if (!entry.hasAcceptedTerms()) {
          entry.showTermsDialog(campaignMode);
          // Nothing has been mounted at this point. The launcher uses the answer to end the visit
          // and yet leave the terms dialog up.
          return 'terms';
        }
      }

      const screen = show(campaignMode);
      onShown?.();
      await visit.screen?.loadAndRender();
      // Besides the generation, the section itself must still be in the page, or the focus would
      // go to a screen that has been taken away.
      if (startedIn !== generation || !screen.isConnected) return;
      // A dialog or the lobby that has opened while the list loaded keeps the focus.
      if (!isMenuScreenInFront(document, 'worlds-open') || isWorldModalShown(document)) return;
      // A controller needs a marked starting point, so its focus is forced; otherwise a world card
      // gets the focus.
      if (deps.usesController()) visit.navigation?.ensureGamepadFocus({ forceCreate: true });
      else visit.navigation?.focusWorldCard();
    },

    close({ force = false, silent = false } = {}) {
      // Force skips this check and nothing else.
      if (!force && isBusy()) return false;
      stopWork();
      closeWhatIsOpen();
      leaveScreen();
      forgetVisit();
      // A silent close leaves the menu as it is. The launcher asks for one when it drops an
      // opening that has shown nothing yet.
      if (!silent) menu.resume();
      // Cancelling before scheduling leaves one return frame at most, and none after a silent
      // close.
      returnFrame.cancel();
      if (!silent) returnFrame.schedule();
      return true;
    },
  };
}
