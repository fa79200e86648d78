/*
 * Runs one dialog of the page for every question about a deletion, finding its elements by id.
 * Opening stores the request and selects Cancel; showDeleting then locks the buttons and hands out
 * a token, which finishDeleting or showWorldError must bring back. Opening again or releasing
 * raises the generation, so the answer to an earlier deletion changes nothing. The pending
 * request, the lock and the selection are shared by these steps and start over together.
 */
import { setKeyedText } from '../../i18n/keyed-text';
import { consumeKey, isConfirmKey } from '../../runtime/dialog-keys';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { returnFocus } from '../../runtime/start-screen';
import { focusedElement } from '../dialogs/focus';
import type { EditorLevelSelection } from '../document/types';
import { buttonById } from '../persistence/buttons';

export interface EditorDeleteDialogDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame'> {
  translate(key: string): string;
  /**
   * Called first in open, before the elements are looked up by id.
   */
  ensureDialogs(): unknown;
}

export interface PendingWorldDeletion {
  worldId: string;
  userId?: string | null;
}

/**
 * Each missing key falls back to the text for a level, so a request about a world has to bring all
 * three.
 */
export interface DeleteRequest {
  titleKey?: string;
  bodyKey?: string;
  confirmKey?: string;
  level?: EditorLevelSelection | null;
  world?: PendingWorldDeletion | null;
}

/** Asks before a level or a world is deleted, and stays up while the service deletes a world. */
export interface EditorDeleteDialog {
  open(request: DeleteRequest): void;
  /** Refused while busy. */
  close(): void;
  /**
   * Works even while busy, makes the current token stale and gives no focus back.
   */
  release(): void;
  /** 0 is Cancel, 1 the confirm button. */
  setFocus(index: number, options?: { focus?: boolean }): void;
  /** Locks the dialog; answers the token of this deletion. */
  showDeleting(): number;
  /** False for a token that is no longer current. */
  finishDeleting(token: number): boolean;
  /**
   * Keeps the dialog open and its pending world in place, so that confirming can try again.
   */
  showWorldError(token: number, errorKey?: string): void;
  handleKeydown(event: KeyboardEvent): void;
  pendingLevel(): EditorLevelSelection | null;
  pendingWorld(): PendingWorldDeletion | null;
  isBusy(): boolean;
  isCurrent(token: number): boolean;
}

/**
 * These numbers are also the places in choices(), so the order there must match.
 */
const CANCEL = 0;
const CONFIRM = 1;
const TOGGLE_LETTERS = ['a', 'A', 'd', 'D'];

export function createEditorDeleteDialogController(deps: EditorDeleteDialogDeps): EditorDeleteDialog {
  const { document, translate } = deps;
  let pending: DeleteRequest = {};
  let busy = false;
  let selected = CANCEL;
  let focusFrame: number | null = null;
  /** It gets the focus back from a question that changes nothing. */
  let opener: HTMLElement | null = null;
  // Raised in startOver and nowhere else. Token 3 stays good through an error and another try,
  // until an open or a release makes it 4.
  let generation = 0;

  const dialog = () => document.getElementById('editor-delete-level-dialog');
  const body = () => document.getElementById('editor-delete-dialog-body');
  const button = (name: string) => buttonById(document, `btn-delete-level-${name}`);
  const choices = () => [button('cancel'), button('confirm')];
  const isOpen = () => dialog()?.classList.contains('open') ?? false;

  /** Without its key, so that a change of language doesn't bring the question back. */
  function setPassingText(element: HTMLElement | null, key: string): void {
    element?.removeAttribute('data-i18n');
    element?.replaceChildren(translate(key));
  }

  function setBusy(value: boolean): void {
    busy = value;
    for (const name of ['close', 'cancel', 'confirm']) button(name)?.toggleAttribute('disabled', busy);
  }

  function setFocus(index: number, { focus = false } = {}): void {
    // Brings any number into range: 5 becomes 1 and -2 becomes 0.
    selected = index >= CONFIRM ? CONFIRM : CANCEL;
    for (const [place, choice] of choices().entries())
      choice?.classList.toggle('editor-exit-kb-selected', place === selected);
    if (focus) choices()[selected]?.focus({ preventScroll: true });
  }

  function startOver(request: DeleteRequest): void {
    generation += 1;
    // Otherwise a dialog opened twice within a frame would have two callbacks waiting to move the
    // focus.
    if (focusFrame !== null) deps.cancelFrame(focusFrame);
    focusFrame = null;
    pending = request;
    const title = document.getElementById('editor-delete-dialog-title');
    // Sets keyed texts again, since a passing text may have taken the key off the body or the
    // confirm button.
    setKeyedText(title, request.titleKey ?? 'editor.deleteLevelDialogTitle', translate);
    setKeyedText(body(), request.bodyKey ?? 'editor.deleteLevelDialogBody', translate);
    setKeyedText(button('confirm'), request.confirmKey ?? 'editor.deleteLevelConfirm', translate);
    setBusy(false);
    // A hasty Enter then lands on Cancel.
    setFocus(CANCEL);
  }

  function release(): void {
    opener = null;
    dialog()?.classList.remove('open');
    startOver({});
  }

  return {
    setFocus,
    release,

    open(request) {
      deps.ensureDialogs();
      // When one question replaces another, the focus is already inside the dialog; noting it then
      // would lose the real opener.
      if (!isOpen()) opener = focusedElement(document);
      startOver(request);
      dialog()?.classList.add('open');
      focusFrame = deps.requestFrame(() => {
        focusFrame = null;
        if (!isOpen()) return;
        dialog()?.focus({ preventScroll: true });
        // Reads the selection when the frame runs, so a choice made in the meantime is kept.
        setFocus(selected, { focus: true });
      });
    },

    close() {
      if (busy) return;
      // Copied first because release forgets the opener.
      const before = opener;
      release();
      returnFocus(before);
    },

    showDeleting() {
      setBusy(true);
      setPassingText(button('confirm'), 'editor.deletingWorld');
      return generation;
    },

    finishDeleting(token) {
      if (token !== generation) return false;
      // Lowers the flag alone, so the close that follows isn't refused. The buttons stay disabled
      // until startOver enables them, and no focus returns to the opener.
      busy = false;
      opener = null;
      return true;
    },

    showWorldError(token, errorKey = 'editor.deleteWorldError') {
      if (token !== generation) return;
      // Must come before the focus below, as a disabled button can't take it.
      setBusy(false);
      setPassingText(body(), errorKey);
      setKeyedText(button('confirm'), 'editor.deleteWorldConfirm', translate);
      setFocus(CANCEL, { focus: true });
    },

    handleKeydown(event) {
      if (!isOpen()) return;
      // While busy, arrows, Tab and the confirm keys are still consumed but do nothing, whereas
      // the letters pass through. Other keys, such as Escape, are left alone in either state.
      const toggles = /^(Arrow|Tab$)/.test(event.key) || (!busy && TOGGLE_LETTERS.includes(event.key));
      if (!toggles && !isConfirmKey(event)) return;
      consumeKey(event);
      if (busy) return;
      // With two choices the direction doesn't matter: each of these keys goes to the other one.
      if (toggles) setFocus(selected === CANCEL ? CONFIRM : CANCEL, { focus: true });
      else choices()[selected]?.click();
    },

    pendingLevel: () => pending.level ?? null,
    pendingWorld: () => pending.world ?? null,
    isBusy: () => busy,
    isCurrent: (token) => token === generation,
  };
}
