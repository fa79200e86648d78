/*
 * Builds a modal card for each question and hands the answer back through a promise. ask() first
 * closes whatever is open, waits for the stylesheet, then has open() build and mount the card. A
 * choice, the close button, the backdrop, a key and close() all end in the open question's
 * settle(), which removes the listeners and the card, restores the owner and the focus, and
 * resolves the promise. Two variables are shared by these steps: settleOpen marks the question on
 * screen, and generation tells a question still waiting for its sheet that it has been overtaken.
 */
import sheetAddress from '../../../styles/editor/session-dialogs.css?url';
import { onBackdropClick } from '../../runtime/backdrop-click';
import { consumeKey, isConfirmKey } from '../../runtime/dialog-keys';
import { buildElement } from '../build-element';
import { focusedElement, focusInPlace, isDismissKey, stepFocus } from './focus';

export interface EditorActionChoice<Value> {
  value: Value;
  label: string;
  primary?: boolean;
  danger?: boolean;
}

export interface EditorActionQuestion<Value> {
  title: string;
  message: string;
  choices: readonly EditorActionChoice<Value>[];
  closeLabel: string;
  /** The screen that asks; it is inert meanwhile. */
  owner?: HTMLElement | null;
  /** The index of the choice that starts with the focus. */
  focus?: number;
}

/** A modal card that asks one question at a time. */
export interface EditorActionDialog<Value> {
  /** Null when the question was dismissed, or gave way to another. */
  ask(question: EditorActionQuestion<Value>): Promise<Value | null>;
  close(value?: Value | null, options?: { restoreFocus?: boolean }): void;
  isOpen(): boolean;
}

export interface EditorActionDialogDeps {
  document: Document;
  window: Pick<Window, 'addEventListener' | 'removeEventListener'>;
}

/**
 * No entry is 0, so the plain truth test in onKey is enough to tell an arrow from other keys.
 */
const ARROW_STEPS = new Map([
  ['ArrowLeft', -1],
  ['ArrowUp', -1],
  ['ArrowRight', 1],
  ['ArrowDown', 1],
]);

/**
 * Keyed by the link element, so a question asked while the sheet is still loading waits for that
 * same load.
 */
const sheetLoads = new WeakMap<Element, Promise<unknown>>();

/** Completes when the sheet has loaded or failed: a plain dialog is better than none. */
function ensureSheet(document: Document): Promise<unknown> | undefined {
  // Matches any sheet link with this name in its address. One that was not added here has no
  // recorded load, and the caller goes on without waiting.
  const present = document.querySelector('link[rel="stylesheet"][href*="session-dialogs"]');
  if (present) return sheetLoads.get(present);
  const link = buildElement(document, 'link', { rel: 'stylesheet', href: sheetAddress });
  const load = new Promise((resolve) => {
    // Both outcomes resolve, so a sheet that fails cannot make ask() reject.
    link.addEventListener('load', resolve);
    link.addEventListener('error', resolve);
  });
  sheetLoads.set(link, load);
  document.head.append(link);
  return load;
}

function buildDialog<Value>(
  document: Document,
  { title, message, choices, closeLabel }: EditorActionQuestion<Value>,
  answer: (value: Value | null) => void,
) {
  const closeButton = buildElement(
    document,
    'button',
    { id: 'btn-editor-action-close', class: 'editor-exit-close', type: 'button', 'aria-label': closeLabel },
    '×',
  );
  closeButton.addEventListener('click', () => answer(null));
  const buttons = choices.map(({ value, label, primary, danger }) => {
    // With both flags set, primary wins over danger; with neither, the button looks like a cancel.
    const look = primary ? 'primary' : danger ? 'danger' : 'cancel';
    // Only the attribute holds the value as a string. The click answers with the value itself, so
    // true stays a boolean.
    const attributes = { class: `editor-action-${look}`, type: 'button', 'data-choice': String(value) };
    const button = buildElement(document, 'button', attributes, label);
    button.addEventListener('click', () => answer(value));
    return button;
  });
  const dialog = buildElement(
    document,
    'div',
    {
      id: 'editor-action-dialog',
      class: 'editor-action-dialog open',
      role: 'alertdialog',
      'aria-modal': 'true',
      'aria-labelledby': 'editor-action-title',
      'aria-describedby': 'editor-action-body',
    },
    buildElement(
      document,
      'div',
      { class: 'editor-exit-card editor-delete-level-card' },
      closeButton,
      buildElement(document, 'h2', { id: 'editor-action-title' }, title),
      buildElement(document, 'p', { id: 'editor-action-body' }, message),
      buildElement(document, 'div', { class: 'editor-exit-btns' }, ...buttons),
    ),
  );
  onBackdropClick(dialog, () => answer(null));
  return { dialog, closeButton, buttons };
}

export function createEditorActionDialog<Value = string | boolean>({
  document,
  window,
}: EditorActionDialogDeps): EditorActionDialog<Value> {
  // The settle function of the mounted question, null when there is none. It serves both as the
  // open flag and as the identity that settle() checks.
  let settleOpen: ((value: Value | null, restoreFocus: boolean) => void) | null = null;
  let generation = 0;

  function close(value: Value | null = null, { restoreFocus = true } = {}): void {
    // Counts even when nothing is mounted: that is how a question still waiting for its sheet is
    // called off. It then answers null, whatever value was passed here.
    generation += 1;
    settleOpen?.(value, restoreFocus);
  }

  function open(question: EditorActionQuestion<Value>, resolve: (value: Value | null) => void): void {
    const { owner, focus = 0 } = question;
    const focusBefore = focusedElement(document);
    // An owner that was inert before the question stays inert after it.
    const wasInert = owner?.inert ?? false;
    const { dialog, closeButton, buttons } = buildDialog(document, question, settle);

    // Tab goes round the close button and the choices, arrows round the choices alone. A held
    // confirm key is ignored, so the press that opened the card cannot answer it.
    function onKey(event: KeyboardEvent): void {
      consumeKey(event);
      const arrowStep = ARROW_STEPS.get(event.key);
      if (isDismissKey(event)) settle(null);
      else if (event.key === 'Tab') stepFocus(document, [closeButton, ...buttons], event.shiftKey ? -1 : 1);
      else if (arrowStep) stepFocus(document, buttons, arrowStep);
      else if (isConfirmKey(event) && !event.repeat) focusedElement(document)?.click();
    }

    function settle(value: Value | null, restoreFocus = true): void {
      // A second answer finds settleOpen already cleared and does nothing, so the clean-up runs
      // once.
      if (settleOpen !== settle) return;
      settleOpen = null;
      window.removeEventListener('keydown', onKey, true);
      window.removeEventListener('keyup', consumeKey, true);
      dialog.remove();
      // Comes before the focus goes back, because nothing inside an inert owner can take it.
      if (owner) owner.inert = wasInert;
      if (restoreFocus) focusInPlace(focusBefore);
      resolve(value);
    }

    // Listens in the capture phase on the window, ahead of handlers deeper in the page. Removal
    // has to pass the same true.
    window.addEventListener('keydown', onKey, true);
    window.addEventListener('keyup', consumeKey, true);
    if (owner) owner.inert = true;
    document.body.append(dialog);
    settleOpen = settle;
    // An index outside the choices gives undefined, which focusInPlace passes over.
    focusInPlace(buttons[focus]);
  }

  return {
    close,
    isOpen: () => settleOpen !== null,

    async ask(question) {
      close();
      // Taken after close() has raised the number. Of two quick questions the first holds 1 and
      // the second 2; when the first resumes it sees 2 and answers null.
      const asked = generation;
      await ensureSheet(document);
      // An owner that left the page during the wait also drops the question. Without an owner the
      // comparison is undefined against false, and the question goes ahead.
      if (asked !== generation || question.owner?.isConnected === false) return null;
      return new Promise((resolve) => open(question, resolve));
    },
  };
}
