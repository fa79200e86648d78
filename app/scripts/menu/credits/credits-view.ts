/*
 * Builds the credits section from fixed markup, appends it to the start screen and hands out the
 * parts that its caller fills. It attaches no listeners and keeps no state, and each call adds
 * another section, so the caller has to reuse or remove the one it has.
 */
import type { LogoPair } from './credits-logo-cycle';

const LOGO_IMAGE = '<img class="credits-logo-image" alt="" aria-hidden="true" draggable="false">';

/**
 * The block and the frame start out empty. The selectors below rely on these ids and classes.
 */
const MARKUP = `
<div class="credits-logo" role="img" aria-label="Quorravel">${LOGO_IMAGE}${LOGO_IMAGE}</div>
<div id="credits-piece-frame" aria-hidden="true"></div>
<div id="credits-block" class="credits-block"></div>
<div id="credits-version" data-version-label></div>
<div class="rankings-esc-hint" data-i18n-html="nav.esc"></div>`;

/** The screen with its parts. */
export interface CreditsView {
  screen: HTMLElement;
  logos: LogoPair;
  pieceFrame: HTMLElement;
  slide: HTMLElement;
  backHint: HTMLElement;
}

/** Puts the screen over the main menu, in the language that `translate` speaks. */
export function mountCreditsView(startScreen: HTMLElement, translate: (key: string) => string): CreditsView {
  const screen = startScreen.ownerDocument.createElement('section');
  screen.id = 'credits-screen';
  screen.className = 'credits-screen';
  screen.dataset.i18nAria = 'start.credits';
  screen.setAttribute('aria-label', translate('start.credits'));
  screen.innerHTML = MARKUP;
  startScreen.append(screen);

  // The result is never checked for null, so a selector must match something in the markup above.
  const part = <Part extends HTMLElement>(selector: string): Part => screen.querySelector<Part>(selector)!;
  const backHint = part('.rankings-esc-hint');
  // Set as HTML, so the translation may hold tags.
  backHint.innerHTML = translate('nav.esc');
  const [first, second] = screen.querySelectorAll<HTMLImageElement>('.credits-logo-image');
  return {
    screen,
    logos: [first!, second!],
    pieceFrame: part('#credits-piece-frame'),
    slide: part('#credits-block'),
    backHint,
  };
}
