/*
 * Remembers where the focus was and whether the page was fullscreen when a sign-in begins, and
 * brings both back afterwards. Call remember first, since restoreFocus and tryRestoreFullscreen
 * work from what it stored. Focus is tried several times on timers, and a generation counter
 * silences those of an earlier round. Fullscreen is a standing wish: a refused request arms
 * gesture listeners that try again until it is granted or dropped.
 */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

export interface AuthWindowControllerDeps
  extends Pick<RuntimeEnvironment, 'window' | 'document' | 'startTimeout'> {
  isDesktopApp: boolean;
  isFullscreenActive(): boolean;
  /** Answers with a promise where the browser does. */
  requestFullscreenRoot(): unknown;
}

/** Gives focus and fullscreen back after a sign-in outside the page. */
export interface AuthWindowController {
  remember(element?: Element | null): void;
  restoreFocus(element?: Element | null): void;
  tryRestoreFullscreen(): void;
  release(): void;
}

/** The other window takes a moment to go, and takes the focus with it until then. */
const FOCUS_TRIES_MS = [0, 80, 240];
const FALLBACK_TARGETS = ['settings-session-btn', 'user-chip', 'start-screen'];
const FULLSCREEN_CHECK_MS = 120;
const GESTURES = ['pointerdown', 'keydown', 'touchstart'] as const;

const isPromise = (value: unknown): value is PromiseLike<unknown> =>
  typeof (value as PromiseLike<unknown> | null | undefined)?.then === 'function';

export function createAuthWindowController(deps: AuthWindowControllerDeps): AuthWindowController {
  const { window, document, startTimeout, isDesktopApp, isFullscreenActive } = deps;
  let keptTarget: Element | null = null;
  /** Had the focus when the sign-in began. */
  let formerFocus: Element | null = null;
  // Rises with every remember, restoreFocus and release, so timers already started find another
  // number and do nothing.
  let focusGeneration = 0;
  let wantsFullscreen = false;
  let isArmed = false;

  // Being in the document isn't enough: an element under display: none measures 0 by 0 and can't
  // take the focus.
  function isUsable(element?: Element | null): element is HTMLElement {
    if (!element || !document.body.contains(element)) return false;
    const { width, height } = element.getBoundingClientRect();
    return width > 0 && height > 0;
  }

  function focus(target: Element | null | undefined): void {
    try {
      window.focus();
    } catch {
      // The page's own element can still have it.
    }
    if (!isUsable(target)) return;
    // An element that isn't focusable by itself gets a temporary tabindex, removed on blur so that
    // the markup ends as it was.
    if (target.tabIndex < 0 && !target.hasAttribute('tabindex')) {
      target.tabIndex = -1;
      target.addEventListener('blur', () => target.removeAttribute('tabindex'), { once: true });
    }
    target.focus({ preventScroll: true });
  }

  function dropWish(): void {
    wantsFullscreen = false;
    if (!isArmed) return;
    isArmed = false;
    // Removal works only with the same function and the same capture value as in waitForGesture.
    for (const type of GESTURES) document.removeEventListener(type, tryRestoreFullscreen, { capture: true });
  }

  /** Browsers grant fullscreen to a gesture only. */
  function waitForGesture(): void {
    // A refusal can arrive after release has dropped the wish; then nothing may be armed. When
    // already armed, the listeners simply stay for the next gesture.
    if (isArmed || !wantsFullscreen) return;
    isArmed = true;
    for (const type of GESTURES) {
      document.addEventListener(type, tryRestoreFullscreen, {
        capture: true,
        passive: type === 'touchstart',
      });
    }
  }

  function requestFullscreen(): void {
    try {
      const answer = deps.requestFullscreenRoot();
      // Without a promise there is no outcome to wait for, so the fullscreen state is checked
      // after 120 ms.
      if (isPromise(answer)) answer.then(dropWish, waitForGesture);
      else startTimeout(() => (isFullscreenActive() ? dropWish() : waitForGesture()), FULLSCREEN_CHECK_MS);
    } catch {
      waitForGesture();
    }
  }

  function tryRestoreFullscreen(): void {
    if (isDesktopApp || !wantsFullscreen || isFullscreenActive()) dropWish();
    else requestFullscreen();
  }

  return {
    remember(element) {
      focusGeneration += 1;
      wantsFullscreen = !isDesktopApp && isFullscreenActive();
      formerFocus = document.activeElement;
      keptTarget = isUsable(element) ? element : formerFocus;
    },
    restoreFocus(element) {
      const target =
        element ?? keptTarget ?? FALLBACK_TARGETS.map((id) => document.getElementById(id)).find(Boolean);
      const generation = ++focusGeneration;
      // Copied now because formerFocus is cleared below, before the timers run.
      const left = [formerFocus, document.body];
      for (const delayMs of FOCUS_TRIES_MS) {
        startTimeout(() => {
          if (generation !== focusGeneration) return;
          // What the player has turned to since the sign-in began keeps it.
          const { activeElement } = document;
          // If the focus was on button A and the player has since clicked into field B, B keeps it
          // and only the window is focused. If it is still on A or on the body, the target gets
          // it.
          const isTaken = !left.includes(activeElement) && isUsable(activeElement);
          focus(isTaken ? null : target);
        }, delayMs);
      }
      keptTarget = null;
      formerFocus = null;
    },
    tryRestoreFullscreen,
    release() {
      // The timers aren't cancelled; the new number makes them return early.
      focusGeneration += 1;
      keptTarget = null;
      formerFocus = null;
      dropWish();
    },
  };
}
