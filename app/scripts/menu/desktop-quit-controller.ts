/*
 * Shows the question before quitting and holds the menu's background still meanwhile. Opening
 * records what was going on, pauses it and captures the keys; closing undoes this in turn and
 * gives the focus back to the menu. The record of the background also serves as the mark that the
 * dialog is open. Keys and clicks both end in either quitting or closing, and quitting by itself
 * doesn't close the dialog.
 */
import { onBackdropClick } from '../runtime/backdrop-click';
import { consumeKey, isConfirmKey } from '../runtime/dialog-keys';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { mountDesktopQuitView, releaseDesktopQuitView } from './desktop-quit-view';

export interface DesktopQuitControllerDeps extends Pick<RuntimeEnvironment, 'document' | 'requestFrame'> {
  /** The desktop game runs, and its bare main menu is in front. */
  isEligible(): boolean;
  isAttractorEligible(): boolean;
  stopAttractor(): void;
  scheduleAttractor(delay: number, callback: () => void): void;
  attractorIdleMs: number;
  attractorTick(): void;
  /** The main theme is about to start. */
  hasMusicTimer(): boolean;
  clearMainMenuMusicTimer(): void;
  playMainMenuMusic(): void;
  isAppAudioActive(): boolean;
  getAudioCtx(): unknown;
  pauseMusic(): void;
  resumeMusic(): void;
  applyI18n(): void;
  isEscapeBackKey(event: KeyboardEvent): boolean;
  quitApp(): unknown;
  focusMenuAfterReturn(): void;
}

/** Asks before the desktop game ends. */
export interface DesktopQuitController {
  /** False where nobody is asked. */
  open(): boolean;
  /** False when it wasn't open. */
  close(): boolean;
}

/** What goes on behind the dialog once it closes. */
interface Background {
  attractor: boolean;
  music: boolean;
  /** The theme hadn't begun: it begins anew. */
  isMusicPending: boolean;
}

const STEPS: ReadonlyMap<string, number> = new Map([
  ['ArrowLeft', -1],
  ['ArrowUp', -1],
  ['ArrowRight', 1],
  ['ArrowDown', 1],
]);

const CANCEL = 'btn-desktop-quit-cancel';
const QUIT = 'btn-desktop-quit-confirm';

export function createDesktopQuitController(deps: DesktopQuitControllerDeps): DesktopQuitController {
  const { document } = deps;
  // Null exactly while the dialog is closed.
  let background: Background | null = null;

  const buttons = (): HTMLElement[] =>
    [CANCEL, QUIT].map((id) => document.getElementById(id)).filter((button) => button !== null);
  // When no button is marked the search gives -1, which is raised to 0, the cancel button.
  const selectedIndex = (): number =>
    Math.max(
      0,
      buttons().findIndex((button) => button.classList.contains('kb-selected')),
    );

  function select(index: number): void {
    const all = buttons();
    // The index is held within the ends and doesn't wrap: a step right from the second button asks
    // for 2 and stays at 1.
    const selected = all[Math.max(0, Math.min(index, all.length - 1))];
    for (const button of all) button.classList.toggle('kb-selected', button === selected);
    deps.requestFrame(() => {
      // Another step may have moved the mark before the frame comes, and then this button must not
      // take the focus.
      if (selected?.classList.contains('kb-selected')) selected.focus({ preventScroll: true });
    });
  }

  /** The dialog stays: the desktop shell ends the game, or nothing happens. */
  async function quit(): Promise<void> {
    try {
      // Awaited inside the block, so that a rejected promise is caught as well as a direct error.
      await deps.quitApp();
    } catch {}
  }

  function takeKey(event: KeyboardEvent): void {
    // Every key is consumed, even one that does nothing here, so none reaches the menu behind the
    // dialog.
    consumeKey(event);
    const step = STEPS.get(event.key);
    // Arrow keys come before the check for repeats, so holding one goes on moving the selection.
    if (step) select(selectedIndex() + step);
    // The key that opened the dialog may still be held.
    else if (event.repeat) return;
    else if (deps.isEscapeBackKey(event)) close();
    else if (isConfirmKey(event)) {
      // With no button found, confirming closes the dialog rather than quitting.
      if (buttons()[selectedIndex()]?.id === QUIT) void quit();
      else close();
    }
  }

  function takeClick(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    // The click may land on an element inside a button. One beside the buttons finds none and does
    // nothing here.
    const button = (event.target as Element).closest('button');
    if (button?.id === QUIT) void quit();
    else if (button) close();
  }

  function pauseBackground(): Background {
    // Asked before anything is stopped, since stopping the attractor or the timer could change the
    // answers.
    const now: Background = {
      attractor: deps.isAttractorEligible(),
      music: deps.isAppAudioActive(),
      isMusicPending: deps.hasMusicTimer(),
    };
    deps.stopAttractor();
    deps.clearMainMenuMusicTimer();
    try {
      deps.pauseMusic();
    } catch {} // It plays on behind the dialog.
    return now;
  }

  function resumeBackground({ attractor, music, isMusicPending }: Background): void {
    // Both have to hold: sound was on at the opening and still is, so music that was silent before
    // stays silent.
    if (music && deps.isAppAudioActive()) {
      deps.getAudioCtx();
      if (isMusicPending) deps.playMainMenuMusic();
      else deps.resumeMusic();
    }
    // The idle wait starts over in full, and only if the menu still allows it.
    if (attractor && deps.isAttractorEligible()) {
      deps.scheduleAttractor(deps.attractorIdleMs, deps.attractorTick);
    }
  }

  function close(): boolean {
    if (!background) return false;
    const paused = background;
    // Cleared before the rest, so that a close called from within the steps below returns at once
    // and resumes nothing twice.
    background = null;
    document.removeEventListener('keydown', takeKey, true);
    releaseDesktopQuitView(document);
    resumeBackground(paused);
    deps.requestFrame(() => deps.focusMenuAfterReturn());
    return true;
  }

  return {
    open() {
      if (!deps.isEligible()) return false;
      const { dialog, fresh } = mountDesktopQuitView(document);
      // A dialog that was already there has its listeners; adding the backdrop's again could close
      // it twice.
      if (fresh) {
        dialog.addEventListener('click', takeClick);
        onBackdropClick(dialog, close);
        deps.applyI18n();
      }
      // Opening twice keeps the first record. A second one would note the paused state as the one
      // to return to.
      background ??= pauseBackground();
      dialog.classList.add('open');
      // The same listener twice counts once.
      document.addEventListener('keydown', takeKey, true);
      // Cancel is selected first, so confirming straight away keeps the game running.
      select(0);
      return true;
    },
    close,
  };
}
