/*
 * Asks for confirmation before signing the player out, and checks again at the answer that signing
 * out is still possible. Opening mounts the dialog, binds a newly made one and selects cancel;
 * confirming, cancelling or clicking beside it takes it down. The selection lives in a class on
 * the buttons, so it is read from the page and vanishes with the dialog. The only state held here
 * is the pending frame that gives focus back.
 */
import type { PlayerRecord } from '../auth/identity-types';
import { onBackdropClick } from '../runtime/backdrop-click';
import { onPointed } from '../runtime/hidden-pointer';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { mountSignoutView, releaseSignoutView } from './signout-view';

export interface SignoutControllerDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame'> {
  isSteamSessionActive(): boolean;
  getGoogleUser(): PlayerRecord | null;
  isGoogleCredentialUsable(): boolean;
  applyI18n(): void;
  signOutUser(): unknown;
}

/** Asks before the player signs out. The keys arrive through the page's dialog keyboard. */
export interface SignoutController {
  /**
   * In page order, confirm before cancel; empty while no dialog is mounted.
   */
  buttons(): HTMLElement[];
  getSelection(): number;
  /** Goes round. */
  setSelection(index: number, options?: { focus?: boolean }): void;
  /** False for somebody who can't sign out. */
  open(): boolean;
  close(options?: { returnFocus?: boolean }): void;
  /** False when nobody is signed in any more. */
  confirm(): boolean;
  release(): void;
}

const DIALOG_ID = 'settings-signout-dialog';
const SELECTED_MARK = 'editor-exit-kb-selected';
/** The careful choice, which every opening starts with. */
const CANCEL = 1;

export function createSignoutController(deps: SignoutControllerDeps): SignoutController {
  const { document } = deps;
  let focusFrame: number | null = null;

  const findDialog = () => document.getElementById(DIALOG_ID);
  const buttons = () => [...(findDialog()?.querySelectorAll<HTMLElement>('button') ?? [])];
  // Asked at opening and again at confirming, since the session may change while the dialog is up.
  const canSignOut = () =>
    deps.getGoogleUser() !== null && deps.isGoogleCredentialUsable() && !deps.isSteamSessionActive();

  function cancelFocusReturn(): void {
    if (focusFrame !== null) deps.cancelFrame(focusFrame);
    focusFrame = null;
  }

  function setSelection(index: number, { focus = true } = {}): void {
    const all = buttons();
    if (all.length === 0) return;
    // The second remainder brings negative indexes into range. With two buttons, -1 gives -1, then
    // 1, then 1, the last button; 2 gives 0, the first.
    const selected = all[((index % all.length) + all.length) % all.length]!;
    for (const button of all) button.classList.toggle(SELECTED_MARK, button === selected);
    if (focus) selected.focus({ preventScroll: true });
  }

  function close({ returnFocus = true } = {}): void {
    // Comes before the check for an open dialog, so that `release` also stops a focus return left
    // by an earlier closing.
    cancelFocusReturn();
    if (!findDialog()?.classList.contains('open')) return;
    releaseSignoutView(document);
    if (!returnFocus) return;
    // The button is looked up when the frame runs, not now, as it may have gone by then.
    focusFrame = deps.requestFrame(() => {
      focusFrame = null;
      document.getElementById('settings-signout-btn')?.focus({ preventScroll: true });
    });
  }

  function confirm(): boolean {
    // The dialog goes even if signing out turns out to be impossible, and false then tells the
    // caller that nothing was done.
    close({ returnFocus: false });
    if (!canSignOut()) return false;
    deps.signOutUser();
    return true;
  }

  function bind(dialog: HTMLElement): void {
    dialog.querySelector('#btn-settings-signout-confirm')?.addEventListener('click', () => confirm());
    dialog.querySelector('#btn-settings-signout-cancel')?.addEventListener('click', () => close());
    onBackdropClick(dialog, () => close());
    for (const [index, button] of buttons().entries()) {
      // Pointing at a button marks it without taking focus, and a button that receives focus needs
      // no second call for it.
      const select = () => setSelection(index, { focus: false });
      onPointed(button, select);
      button.addEventListener('focus', select);
    }
    deps.applyI18n();
  }

  return {
    buttons,
    getSelection() {
      const all = buttons();
      const selected = all.findIndex((button) => button.classList.contains(SELECTED_MARK));
      // With no button marked the answer is cancel, kept within the list: two buttons give 1, none
      // give 0.
      return selected >= 0 ? selected : Math.min(CANCEL, Math.max(0, all.length - 1));
    },
    setSelection,

    open() {
      if (!canSignOut()) return false;
      cancelFocusReturn();
      const { dialog, fresh } = mountSignoutView(document);
      // A dialog that is still mounted has its listeners; binding again would make one click
      // confirm twice.
      if (fresh) bind(dialog);
      dialog.classList.add('open');
      setSelection(CANCEL);
      return true;
    },

    close,
    confirm,
    release: () => close({ returnFocus: false }),
  };
}
