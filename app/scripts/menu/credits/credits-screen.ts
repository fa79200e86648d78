/*
 * Opens and closes the credits over the start screen and ties the slides, the logo cycle and the
 * ring of pieces to one view. Opening mounts or reuses the view, takes over the back key and
 * starts the slides, which then keep themselves going by timer. Closing stops all that at once but
 * leaves the view in the page for its fade, after which a second timer removes it. A new opening
 * has to cancel that timer first.
 */
import { consumeKey } from '../../runtime/dialog-keys';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { isMenuScreenInFront } from '../../runtime/start-screen';
import { findStartScreen } from '../child-screens';
import { createCreditsLogoCycle } from './credits-logo-cycle';
import { type CreditsPieceRingDeps, fillCreditsPieceRing } from './credits-piece-ring';
import { creditsFallbackText, creditsReadingMs, creditsSlides } from './credits-slides';
import { type CreditsView, mountCreditsView } from './credits-view';

export interface CreditsBridge extends CreditsPieceRingDeps {
  window: RuntimeWindow;
  language(): string;
  attractorStop(): void;
  syncVersionLabels(): void;
  isBackActionKey(event: KeyboardEvent): boolean;
}

/** The credits. Their opening and closing stand on the game's window, too. */
export interface CreditsScreen {
  openCredits(): void;
  closeCredits(): void;
  /** True while a back key closes them. */
  readonly keyboardActive: boolean;
  release(): void;
}

/** From the end of a slide to the next one. */
const FADE_OUT = 140;
/** The styles take the screen away in that time. */
const REMOVAL_MS = 360;

export function installCredits(bridge: CreditsBridge): CreditsScreen {
  const { window, document, language, translate } = bridge;
  const logos = createCreditsLogoCycle(window);
  // Outlives the closing until the removal timer has run, so it doesn't tell whether the credits
  // are open.
  let view: CreditsView | null = null;
  let isOpen = false;
  let keyboardActive = false;
  // Holds either the reading time or the pause after it, never both, so clearing this one timer
  // ends the chain of slides.
  let slideTimer = 0;
  let removalTimer = 0;

  function showSlide(index: number): void {
    if (!isOpen || !view) return;
    const { slide } = view;
    // Read anew for each slide, so a change of language shows from the next one on.
    const slides = creditsSlides(language());
    let shown = slides[index % slides.length]!;
    try {
      slide.innerHTML = shown;
    } catch (error) {
      window.console.error('Credits text render failed', error);
      shown = creditsFallbackText(language());
      slide.textContent = shown;
    }
    slide.classList.add('credits-visible');
    slideTimer = window.setTimeout(() => {
      slide.classList.remove('credits-visible');
      // The index grows without end and is wrapped above: with four slides, index 4 shows the
      // first again.
      slideTimer = window.setTimeout(() => showSlide(index + 1), FADE_OUT);
    }, creditsReadingMs(shown));
  }

  function fillPieceFrame({ pieceFrame }: CreditsView): void {
    // The mark is set only after success. Reopening the same view keeps its ring, while a failed
    // one is tried again.
    if (pieceFrame.dataset.ready) return;
    try {
      fillCreditsPieceRing(pieceFrame, bridge);
      pieceFrame.dataset.ready = 'true';
    } catch (error) {
      window.console.error('Credits piece frame failed', error);
    }
  }

  /** The settings stay open beneath, where keys would change what nobody sees. Those that fade stay shut off. */
  function shutSettings(isShut: boolean): void {
    // Matches only while the start screen has the settings open; otherwise nothing is toggled.
    const settings = document.querySelector('#start-screen.settings-open > #settings-screen');
    settings?.toggleAttribute('inert', isShut);
  }

  /** The menu takes the focus back once it is in front again. */
  function goBack(): void {
    closeCredits();
    // Waits a frame, so the menu takes the focus after the classes have changed.
    window.requestAnimationFrame(() => window._focusMainMenuAfterReturn?.());
  }

  function takeKey(event: KeyboardEvent): void {
    // A match may have begun before them.
    if (!isOpen || !isMenuScreenInFront(document, 'credits-open') || !bridge.isBackActionKey(event)) return;
    consumeKey(event);
    goBack();
  }

  function ensureView(startScreen: HTMLElement): CreditsView {
    // A view that is still fading out is used again, along with its click listener.
    if (view?.screen.isConnected) return view;
    const mounted = mountCreditsView(startScreen, translate);
    mounted.backHint.addEventListener('click', (event) => {
      event.stopPropagation();
      if (isOpen) goBack();
    });
    view = mounted;
    return mounted;
  }

  function removeView(): void {
    view?.screen.remove();
    view = null;
  }

  function openCredits(): void {
    const startScreen = findStartScreen(document);
    if (!startScreen) return;
    // A removal left over from the last closing would otherwise take the reopened view off the
    // page.
    window.clearTimeout(removalTimer);
    const opened = ensureView(startScreen);
    logos.start(opened.logos);
    isOpen = true;
    // On the window, before the settings beneath hear of it. The same listener twice counts once.
    window.addEventListener('keydown', takeKey, true);
    keyboardActive = true;
    // Opening credits that are already open begins again at the first slide; without this a second
    // chain of slides would run beside the first.
    window.clearTimeout(slideTimer);
    bridge.attractorStop();
    startScreen.classList.remove('splash');
    startScreen.classList.add('credits-open');
    shutSettings(true);
    bridge.syncVersionLabels();
    showSlide(0);
    fillPieceFrame(opened);
  }

  function closeCredits(): void {
    // Only credits that were open lift the lock. A further close would otherwise free settings
    // that a dialog of their own has shut off.
    if (isOpen) shutSettings(false);
    isOpen = false;
    logos.stop();
    window.clearTimeout(slideTimer);
    window.removeEventListener('keydown', takeKey, true);
    keyboardActive = false;
    findStartScreen(document)?.classList.remove('credits-open');
    // Without a view there is nothing to empty or to remove later.
    if (!view) return;
    view.slide.replaceChildren();
    view.slide.classList.remove('credits-visible');
    window.clearTimeout(removalTimer);
    removalTimer = window.setTimeout(removeView, REMOVAL_MS);
  }

  window.openCredits = openCredits;
  window.closeCredits = closeCredits;

  return {
    openCredits,
    closeCredits,
    get keyboardActive() {
      return keyboardActive;
    },
    release() {
      // This schedules a removal, which is then cancelled and done at once, so no timer outlives
      // the release.
      closeCredits();
      window.clearTimeout(removalTimer);
      removeView();
      delete window.openCredits;
      delete window.closeCredits;
    },
  };
}
