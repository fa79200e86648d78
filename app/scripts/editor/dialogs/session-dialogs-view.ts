/*
 * Mounts the session dialogs once for a document, turns their clicks and keys into handler calls,
 * and runs the save notice. Mounting comes first: binding looks up parts by id and skips those it
 * does not find. A dialog is open while it has the class "open", which the back key handling reads
 * to pick one. The root and the open notice are remembered for each document, and releasing the
 * view clears both.
 */
import '../../../styles/editor/session-dialogs.css';
import { onBackdropClick } from '../../runtime/backdrop-click';
import { consumeKey, isConfirmKey } from '../../runtime/dialog-keys';
import { onPointed } from '../../runtime/hidden-pointer';
import { enclosing } from '../events';
import { focusedElement, focusInPlace, isDismissKey } from './focus';
import { SESSION_DIALOGS_MARKUP } from './session-dialogs-markup';

export interface EditorSessionDialogHandlers {
  discardExit(): unknown;
  saveExit(): unknown;
  closeExit(): unknown;
  closeDelete(): unknown;
  /** 0 is Cancel, 1 the confirm button. */
  focusDelete(index: number): unknown;
  confirmDelete(): unknown;
  closePublish(result: boolean): unknown;
  isBackKey(event: KeyboardEvent): boolean;
}

/**
 * The part of the handlers that the back key needs, so a caller can pass less than the full set.
 */
export type EditorSessionDialogBackHandlers = Pick<
  EditorSessionDialogHandlers,
  'isBackKey' | 'closePublish' | 'closeDelete' | 'closeExit'
>;

/**
 * What it takes to undo an open notice: its key listener and the element that had the focus before
 * the first one.
 */
interface OpenNotice {
  dialog: Element;
  stopListening(): void;
  focusBefore: HTMLElement | null;
}

/**
 * Weak keys: a document that is gone does not stay in memory through its dialogs.
 */
const roots = new WeakMap<Document, HTMLElement>();
const notices = new WeakMap<Document, OpenNotice>();

const part = (root: ParentNode, id: string) => root.querySelector<HTMLElement>(`#${id}`);
const isOpen = (dialog: Element | null) => dialog?.classList.contains('open') ?? false;

/**
 * Ids that are not found are skipped, and run gets no click event.
 */
function onClick(root: ParentNode, ids: string[], run: () => unknown): void {
  for (const id of ids) part(root, id)?.addEventListener('click', () => run());
}

/** Answers the root of the visit's dialogs, and whether it was built just now. */
export function mountEditorSessionDialogsView(document: Document): { root: HTMLElement; fresh: boolean } {
  const mounted = roots.get(document);
  // A root that something else took off the page does not count; a new one is built in its place.
  if (mounted?.isConnected) return { root: mounted, fresh: false };

  const root = document.createElement('div');
  root.id = 'editor-session-dialogs';
  root.innerHTML = SESSION_DIALOGS_MARKUP;
  document.body.append(root);
  // Needs none of the visit's handlers, so the notice can be closed as soon as the root exists.
  onClick(root, ['btn-editor-notice-close', 'btn-editor-notice-ok'], () => closeEditorNotice(document));
  roots.set(document, root);
  return { root, fresh: true };
}

export function releaseEditorSessionDialogsView(document: Document): void {
  // Closed first, because its key listener sits on the window and would outlive the removed root,
  // swallowing every key.
  closeEditorNotice(document, { restoreFocus: false });
  roots.get(document)?.remove();
  roots.delete(document);
}

export function bindEditorSessionDialogsView(view: ParentNode, handlers: EditorSessionDialogHandlers): void {
  onClick(view, ['btn-exit-discard'], () => handlers.discardExit());
  onClick(view, ['btn-exit-save'], () => handlers.saveExit());
  onClick(view, ['btn-exit-close'], () => handlers.closeExit());

  onClick(view, ['btn-delete-level-close', 'btn-delete-level-cancel'], () => handlers.closeDelete());
  onClick(view, ['btn-delete-level-confirm'], () => handlers.confirmDelete());
  // The position in the list is the index passed on: 0 for cancel, 1 for confirm. Focus and
  // pointing report it alike.
  for (const [index, id] of ['btn-delete-level-cancel', 'btn-delete-level-confirm'].entries()) {
    const answer = part(view, id);
    answer?.addEventListener('focus', () => handlers.focusDelete(index));
    if (answer) onPointed(answer, () => handlers.focusDelete(index));
  }

  onClick(view, ['btn-publish-world-close', 'btn-publish-world-cancel'], () => handlers.closePublish(false));
  onClick(view, ['btn-publish-world-confirm'], () => handlers.closePublish(true));
  const publish = part(view, 'editor-publish-world-dialog');
  if (publish) onBackdropClick(publish, () => handlers.closePublish(false));
  publish?.addEventListener('keydown', (event) => {
    if (!isOpen(publish)) return;
    // Holds back the browser's own click for Enter on a button, so the branch below clicks that
    // button itself and the answer is given once.
    event.preventDefault();
    event.stopPropagation();
    if (handlers.isBackKey(event)) handlers.closePublish(false);
    // The press that opened the question may still be held.
    else if (event.key === 'Enter' && !event.repeat) {
      // A controller leaves the focus on an answer.
      const answer = enclosing(event.target, 'button');
      if (answer) answer.click();
      else handlers.closePublish(true);
    }
  });
}

/** A back key closes the topmost open dialog. True when the key was taken. */
export function handleEditorSessionDialogBack(
  document: Document,
  event: KeyboardEvent,
  handlers: EditorSessionDialogBackHandlers,
): boolean {
  const root = roots.get(document);
  if (!handlers.isBackKey(event) || !root?.isConnected) return false;
  // The order of the list is the order of precedence: with publish and exit both open, only
  // publish closes.
  const topmost = [
    { id: 'editor-publish-world-dialog', close: () => handlers.closePublish(false) },
    { id: 'editor-delete-level-dialog', close: () => handlers.closeDelete() },
    { id: 'editor-exit-dialog', close: () => handlers.closeExit() },
  ].find(({ id }) => isOpen(part(root, id)));
  if (!topmost) return false;
  // Taken before the dialog closes, and only once one was found; otherwise the key is left for
  // others.
  consumeKey(event);
  topmost.close();
  return true;
}

/** Reports a failed save. The notice takes every key until it is closed. */
export function showEditorNotice(document: Document, message: string): void {
  const { root } = mountEditorSessionDialogsView(document);
  const dialog = part(root, 'editor-notice-dialog');
  if (!dialog) return;
  // Read before the old notice is closed, as closing deletes its entry. A second notice keeps the
  // first one's element, or the focus would return to a button in the notice itself.
  const focusBefore = notices.get(document)?.focusBefore ?? focusedElement(document);
  closeEditorNotice(document, { restoreFocus: false });
  // A string given to replaceChildren becomes a text node, so markup in the message shows as plain
  // characters.
  part(root, 'editor-notice-body')?.replaceChildren(message);
  dialog.classList.add('open');

  const ok = part(root, 'btn-editor-notice-ok');
  const onKey = (event: KeyboardEvent) => {
    consumeKey(event);
    // With two stops the direction makes no difference, so Shift+Tab does the same. From anywhere
    // else the focus goes to OK.
    if (event.key === 'Tab')
      focusInPlace(document.activeElement === ok ? part(root, 'btn-editor-notice-close') : ok);
    else if (!event.repeat && (isConfirmKey(event) || isDismissKey(event))) closeEditorNotice(document);
  };
  // The window hears the key before anything in the page does; a document without one listens on
  // itself.
  const keys: GlobalEventHandlers = document.defaultView ?? document;
  keys.addEventListener('keydown', onKey, true);
  const stopListening = () => keys.removeEventListener('keydown', onKey, true);
  notices.set(document, { dialog, focusBefore, stopListening });
  focusInPlace(ok);
}

export function closeEditorNotice(document: Document, { restoreFocus = true } = {}): void {
  const notice = notices.get(document);
  if (!notice) return;
  // Without this the listener would go on taking keys after the notice has gone from view.
  notice.stopListening();
  notice.dialog.classList.remove('open');
  notices.delete(document);
  if (restoreFocus) focusInPlace(notice.focusBefore);
}
