/*
 * Runs the life of the upgrade dialog, from the request to the promised list of ids. show() mounts
 * the view, waits for the pictures, fills in the selection, and only then makes the dialog visible
 * and binds its input. close() undoes whatever stage has been reached, and confirm() and cancel()
 * lead to it. The class "active" on the modal tells a visible dialog from one that is still
 * loading, and the two are closed differently.
 */
import { followLanguage } from '../../../i18n/follow-language';
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import { isStartScreenShown } from '../../../runtime/start-screen';
import type { OfferedCard } from '../../cards/types';
import type { UpgradeCarousel } from './upgrade-carousel';
import type { UpgradeDialogOptions } from './upgrade-dialog-texts';
import type { UpgradeDialogView } from './upgrade-dialog-view';
import type { UpgradeInput } from './upgrade-input';
import type { UpgradeSelection } from './upgrade-selection';

const CLOSED_AFTER_MS = 120;
const CENTRED_AFTER_MS = 80;

export interface UpgradeDialogSessionDeps
  extends Pick<RuntimeEnvironment, 'document' | 'window' | 'startTimeout' | 'cancelTimeout'> {
  AbortSource: new () => AbortController;
  view: UpgradeDialogView;
  carousel: UpgradeCarousel;
  selection: UpgradeSelection;
  input: UpgradeInput;
  translate(key: string): string;
  /** Writes the mounted markup in the player's language. */
  translateView(): void;
  /** Buttons that are held now count as no new press. */
  resetInput(): void;
  cardPool(level: unknown, options: UpgradeDialogOptions): OfferedCard[];
  /** Settles when every picture has been tried. */
  warmAssets(cards: readonly OfferedCard[], signal: AbortSignal): Promise<unknown>;
  rememberedSelection(level: unknown): readonly string[];
  updateHelp(): void;
  updateConfirm(level: unknown, options: UpgradeDialogOptions): void;
  clearPracticePopover(): void;
  releaseImages(): void;
  initializeAudio(): void;
  playOpenSound(): void;
  /** Somebody still has to look up what was offered once the dialog is closed. */
  keepAdminOffers(): boolean;
  hasBlockingOverlayOpen(): boolean;
}

export interface UpgradeDialogSession {
  /**
   * Settles with the chosen ids, one for each copy, or with null when nothing was to be chosen after all. Until the
   * pictures are there the player may go on to something else, and is not called back.
   */
  show(level?: unknown, options?: UpgradeDialogOptions): Promise<string[] | null>;
  close(result?: string[] | null): void;
  confirm(): void;
  cancel(): void;
  isClosing(): boolean;
}

export function createPracticeUpgradeDialogSession(deps: UpgradeDialogSessionDeps): UpgradeDialogSession {
  const { document, window, view, carousel, selection, input } = deps;
  // Settles the promise of the visible dialog. Null while the pictures load, when show() itself
  // still gives the answer.
  let complete: ((result: string[] | null) => void) | null = null;
  // Set only while pictures load. Aborting it makes the waiting show() answer null.
  let load: AbortController | null = null;
  let unbind: (() => void) | null = null;
  let isClosing = false;
  let focusTimer: TimerHandle | null = null;
  let closeTimer: TimerHandle | null = null;

  const findModal = () => document.getElementById('practice-upgrades-modal');
  const isShown = () => Boolean(findModal()?.classList.contains('active'));
  // The order matters: an overlay above the start screen counts as a dialog, not as the menu.
  const whatIsInFront = () =>
    deps.hasBlockingOverlayOpen() ? 'dialog' : isStartScreenShown(document) ? 'menu' : 'game';
  const cursorCard = () =>
    document.getElementById('practice-upgrades-grid')?.querySelector<HTMLElement>('.xp-card.kb-selected');

  function enableButtons(enabled: boolean): void {
    for (const id of ['confirm', 'close']) {
      const button = document.getElementById(`practice-upgrades-${id}`) as HTMLButtonElement | null;
      if (button) button.disabled = !enabled;
    }
  }

  // Everything bound here is undone by the one function in `unbind`. The keydown listener runs in
  // the capture phase, and removing it needs the same flag.
  function bindInput(reword: () => void): void {
    const language = new deps.AbortSource();
    followLanguage(deps, reword, language.signal);
    const onResize = () => carousel.scheduleArrows();
    window.addEventListener('keydown', input.handleKeydown, true);
    window.addEventListener('resize', onResize);
    unbind = () => {
      language.abort();
      window.removeEventListener('keydown', input.handleKeydown, true);
      window.removeEventListener('resize', onResize);
    };
  }

  function playOpening(): void {
    try {
      deps.initializeAudio();
      deps.playOpenSound();
    } catch {
      // It opens without a sound, too.
    }
  }

  function close(result: string[] | null = null): void {
    deps.cancelTimeout(focusTimer);
    // Drops the selection, so the caller must have read the chosen ids before. The definitions
    // stay while the administrator's flow still needs them.
    selection.release({ keepDefs: deps.keepAdminOffers() });
    load?.abort();
    load = null;
    // Not visible yet, or no longer: there is no input to unbind and no promise to settle, only
    // the view and its pictures to let go.
    if (!isShown()) {
      view.unmount();
      deps.releaseImages();
      return;
    }
    if (isClosing) return;
    isClosing = true;
    unbind?.();
    unbind = null;
    carousel.release();
    deps.resetInput();
    enableButtons(false);
    findModal()?.classList.remove('active');
    view.unmount();
    deps.releaseImages();
    // For these 120 ms confirm() and cancel() do nothing, so a second press can't act on the
    // dialog that is going away.
    closeTimer = deps.startTimeout(() => {
      enableButtons(true);
      isClosing = false;
    }, CLOSED_AFTER_MS);
    const settle = complete;
    // Cleared before the call, so no later close() can reach the old promise.
    complete = null;
    settle?.(result);
  }

  /** False when the opening was given up meanwhile. */
  async function loadPictures(cards: readonly OfferedCard[]): Promise<boolean> {
    // Kept in a local as well, because a newer show() may have replaced `load` by the time this
    // one goes on.
    const own = new deps.AbortSource();
    load = own;
    try {
      await deps.warmAssets(cards, own.signal);
    } catch (error) {
      // A failure after an abort is expected and means no more than giving up. Any other failure
      // cleans up and reaches the caller.
      if (own.signal.aborted) return false;
      close();
      throw error;
    }
    // The preload may also settle normally although it was aborted, so the signal decides here,
    // too.
    if (own.signal.aborted) return false;
    load = null;
    return true;
  }

  async function show(level?: unknown, options: UpgradeDialogOptions = {}): Promise<string[] | null> {
    // A new request replaces the old one, whose caller gets null whether it was loading or
    // visible.
    if (load || isShown()) close();
    const { modal, fresh } = view.mount();
    // Markup that is still mounted keeps its listeners; binding again would handle each event
    // twice.
    if (fresh) {
      input.bindView();
      deps.translateView();
    }
    isClosing = false;
    // The timer of an earlier close would otherwise enable the buttons while the new pictures
    // still load.
    deps.cancelTimeout(closeTimer);
    deps.resetInput();

    const cards = deps.cardPool(level, options);
    const askedFrom = whatIsInFront();
    if (!(await loadPictures(cards))) return null;
    // The wait may have been long. If the player has gone from the menu into a game, say, the
    // dialog must not pop up there.
    if (!modal.isConnected || whatIsInFront() !== askedFrom) {
      close();
      return null;
    }
    const { initialSelectedIds } = options;
    // An empty array is a choice of its own and starts with nothing selected; only without an
    // array is the remembered selection used.
    selection.render(
      Array.isArray(initialSelectedIds) ? initialSelectedIds : deps.rememberedSelection(level),
      cards,
    );
    const writeTexts = () => {
      deps.updateHelp();
      deps.updateConfirm(level, options);
    };
    writeTexts();
    enableButtons(true);
    deps.clearPracticePopover();

    // From here on isShown() is true, and close() takes the path that settles the promise. No
    // await follows, so `complete` is set before other code can close the dialog.
    modal.classList.add('active');
    bindInput(() => {
      selection.reword();
      writeTexts();
    });
    // The focus must not scroll the strip, as the carousel centres the card itself a little later.
    cursorCard()?.focus({ preventScroll: true });
    playOpening();
    focusTimer = deps.startTimeout(() => {
      // Looked up again, since the cursor may have moved or the dialog may have closed in the
      // meantime.
      const card = cursorCard();
      if (card && modal.isConnected && isShown()) carousel.scrollCardIntoView(card, 'auto');
    }, CENTRED_AFTER_MS);
    return new Promise((settle) => {
      complete = settle;
    });
  }

  return {
    show,
    close,
    confirm() {
      // The ids are read as the argument, before close() releases the selection.
      if (!isClosing) close(selection.selectedIds());
    },
    cancel() {
      if (!isClosing) close();
    },
    isClosing: () => isClosing,
  };
}
