/*
 * Shows the lore as a modal dialog over the stage and looks after it from opening to closing.
 * Opening builds the view, starts the slow scrolling and the following of the language, and
 * catches the window's keys; one abort signal is handed to these, so closing ends them together.
 * `reading` is the only state: it is null while the dialog is closed, so a second open or a second
 * close does nothing.
 */
import { followLanguage } from '../../i18n/follow-language';
import { onBackdropClick } from '../../runtime/backdrop-click';
import { isControllerKeyEvent } from '../../runtime/gameplay-keys';
import { isClassicBackKey } from '../frame-messages';
import type { ClassicPage } from '../stage/stage-types';
import { buildLoreView, type LoreView } from './lore-view';
import { startReadingMotion } from './reading-motion';

const LINE_PIXELS = 42;
const PAGE_SHARE = 0.75;

/** The game's history, told over the cabinet. */
export interface ClassicLore {
  /** The stage is inert meanwhile. */
  open(stage: HTMLElement, returnFocus: HTMLElement): void;
  close(options?: { restoreFocus?: boolean }): void;
  isOpen(): boolean;
}

export interface ClassicLoreDeps extends ClassicPage {
  translate(key: string): string;
  onOpen?(): void;
  onClose?(): void;
}

/** Where the key scrolls to, if it scrolls. */
function scrollTarget(
  key: string,
  { scrollTop, clientHeight, scrollHeight }: HTMLElement,
): number | undefined {
  // Less than the full height, so that some of the text just read stays in view: at a height of
  // 400 a page is 300 pixels.
  const page = clientHeight * PAGE_SHARE;
  // A target may lie outside the range, as -42 does for ArrowUp at the top; the browser clamps it
  // when scrollTop is set.
  const targets: Record<string, number> = {
    ArrowDown: scrollTop + LINE_PIXELS,
    ArrowUp: scrollTop - LINE_PIXELS,
    PageDown: scrollTop + page,
    ' ': scrollTop + page,
    PageUp: scrollTop - page,
    Home: 0,
    End: scrollHeight,
  };
  return targets[key];
}

export function createClassicLore(deps: ClassicLoreDeps): ClassicLore {
  const { window, document, translate, onOpen, onClose } = deps;
  let reading: {
    life: AbortController;
    root: HTMLElement;
    stage: HTMLElement;
    returnFocus: HTMLElement;
  } | null = null;

  function close({ restoreFocus = true } = {}): void {
    if (!reading) return;
    const { life, root, stage, returnFocus } = reading;
    // Cleared before the rest, so that a close called from the focus change or from onClose finds
    // nothing left to do.
    reading = null;
    life.abort();
    root.remove();
    // Has to come before the focus call, since nothing inside an inert element can take the focus.
    stage.inert = false;
    if (restoreFocus && returnFocus.isConnected) returnFocus.focus({ preventScroll: true });
    onClose?.();
  }

  /** Answers whether the key is one of the lore's. */
  function actOnKey(event: KeyboardEvent, { scroller, closeButton }: LoreView): boolean {
    const { key } = event;
    const isOnButton = document.activeElement === closeButton;
    // No key scrolls while the button has the focus, so a keyboard's own blank or Enter goes
    // unanswered here and the browser presses the button with it.
    const target = isOnButton ? undefined : scrollTarget(key, scroller);
    // A controller's keys press no button by themselves: A is the blank, Start is Enter.
    const isPress = isOnButton && (key === ' ' || key === 'Enter') && isControllerKeyEvent(event);
    // The order matters: closing is tried first, then Tab, which goes back and forth between the
    // scroller and the button, and scrolling comes last.
    if (key === 'Escape' || isClassicBackKey(event) || isPress) close();
    else if (key === 'Tab')
      (document.activeElement === scroller ? closeButton : scroller).focus({ preventScroll: true });
    else if (target !== undefined) scroller.scrollTop = target;
    else return false;
    return true;
  }

  function open(stage: HTMLElement, returnFocus: HTMLElement): void {
    if (reading) return;
    const life = new window.AbortController();
    const { signal } = life;
    const view = buildLoreView(document, translate);
    const { root } = view;
    reading = { life, root, stage, returnFocus };
    const pause = startReadingMotion(deps, view.scroller, signal);
    followLanguage(deps, view.writeTexts, signal);

    function onKey(event: KeyboardEvent): void {
      // Caught on the window in the capture phase, so neither keydown nor keyup gets to listeners
      // further in, even for keys that the lore has no use for.
      event.stopImmediatePropagation();
      if (event.type !== 'keydown') return;
      pause();
      if (actOnKey(event, view)) event.preventDefault();
    }

    window.addEventListener('keydown', onKey, { capture: true, signal });
    window.addEventListener('keyup', onKey, { capture: true, signal });
    view.closeButton.addEventListener('click', () => close(), { signal });
    onBackdropClick(root, close, signal);

    stage.inert = true;
    document.body.append(root);
    onOpen?.();
    // Comes after the append, because an element outside the document can't take the focus.
    view.scroller.focus({ preventScroll: true });
  }

  return { open, close, isOpen: () => reading !== null };
}
