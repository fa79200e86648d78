/*
 * Asks the player a yes or no question in one shared dialog and answers with a promise. Opening
 * fills in the texts, shows the dialog and keeps the promise's resolver; closing hides it, gives
 * the focus back and settles the promise. At most one question waits at a time, because opening
 * closes the one before. The three ready-made questions differ only in their text keys and in
 * whether they are marked as destructive.
 */
import { setKeyedText } from '../../i18n/keyed-text';
import { returnFocus } from '../../runtime/start-screen';
import { focusedElement } from '../dialogs/focus';

export interface EditorPublishDialogDeps {
  document: Document;
  translate(key: string): string;
  /** Mounts the editor's session dialogs. */
  ensureDialogs(): unknown;
  requestFrame(callback: () => void): number;
  cancelFrame(handle: number): void;
}

export interface PublishQuestion {
  titleKey: string;
  bodyKey: string;
  confirmKey: string;
  /** Something is lost with it. */
  destructive?: boolean;
}

export interface EditorPublishDialogController {
  /** Completes with the player's choice; a question that still waits counts as declined. */
  open(question: PublishQuestion): Promise<boolean>;
  close(result?: boolean): void;
  release(): void;
  confirmPublish(): Promise<boolean>;
  confirmWithdraw(): Promise<boolean>;
  /** Of what was saved in another window. */
  confirmOverwrite(): Promise<boolean>;
}

export function createEditorPublishDialogController(
  deps: EditorPublishDialogDeps,
): EditorPublishDialogController {
  let answer: ((confirmed: boolean) => void) | null = null;
  let focusFrame: number | null = null;
  /** It gets the focus back once the question is answered. */
  let opener: HTMLElement | null = null;

  const byId = (id: string) => deps.document.getElementById(id);
  const dialogElement = () => byId('editor-publish-world-dialog');

  function close(result = false): void {
    const before = opener;
    opener = null;
    // A dialog closed before its frame came must not take the focus afterwards.
    if (focusFrame !== null) deps.cancelFrame(focusFrame);
    focusFrame = null;
    dialogElement()?.classList.remove('open', 'is-withdraw');
    returnFocus(before);
    // Anything but a plain true declines, so an event object passed on by a listener would not
    // confirm.
    answer?.(result === true);
    answer = null;
  }

  function open({ titleKey, bodyKey, confirmKey, destructive = false }: PublishQuestion): Promise<boolean> {
    // The earlier question is declined first. This also hands the focus back before the opener of
    // the new question is read below.
    close(false);
    deps.ensureDialogs();
    const dialog = dialogElement();
    // No resolver is stored yet, so a missing dialog declines at once and leaves nothing waiting.
    if (!dialog) return Promise.resolve(false);

    setKeyedText(byId('world-confirm-dialog-title'), titleKey, deps.translate);
    setKeyedText(byId('world-confirm-dialog-body'), bodyKey, deps.translate);
    setKeyedText(byId('btn-publish-world-confirm'), confirmKey, deps.translate);
    dialog.classList.toggle('is-withdraw', destructive);
    dialog.classList.add('open');
    // Read before the frame below moves the focus into the dialog; afterwards it would name the
    // dialog itself.
    opener = focusedElement(deps.document);
    focusFrame = deps.requestFrame(() => {
      focusFrame = null;
      if (dialog.isConnected && dialog.classList.contains('open')) dialog.focus({ preventScroll: true });
    });
    return new Promise((resolve) => {
      answer = resolve;
    });
  }

  return {
    open,
    close,
    release() {
      // Forgotten first, so that closing has no element to give the focus back to. A waiting
      // question is still declined.
      opener = null;
      close();
    },
    confirmPublish: () =>
      open({
        titleKey: 'worlds.publishDialogTitle',
        bodyKey: 'worlds.publishDialogBody',
        confirmKey: 'editor.accept',
      }),
    confirmWithdraw: () =>
      open({
        titleKey: 'worlds.withdrawDialogTitle',
        bodyKey: 'worlds.withdrawDialogBody',
        confirmKey: 'worlds.hide',
        destructive: true,
      }),
    confirmOverwrite: () =>
      open({
        titleKey: 'worlds.changedDialogTitle',
        bodyKey: 'worlds.changedDialogBody',
        confirmKey: 'worlds.overwrite',
        destructive: true,
      }),
  };
}
