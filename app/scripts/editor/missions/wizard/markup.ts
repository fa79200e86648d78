/*
 * Puts the fixed frame of the wizard into the page, takes it out again and looks up its elements
 * for the dialog code. The frame has to be mounted before the lookup, which throws for an absent
 * element. Dots, step label and step body start empty and are filled on each render.
 */
import { node } from '../../../runtime/node';

const ROOT_ID = 'mission-wizard';

/**
 * The ids and classes must match the selectors in `wizardParts`. The negative tabindex lets a
 * script focus the card when no button can take the focus.
 */
const WIZARD_MARKUP = `
<div class="mw-card ed-dialog" role="dialog" aria-modal="true" aria-labelledby="mw-title" tabindex="-1">
  <h2 id="mw-title" class="mw-title ed-dialog-title" data-i18n="wizard.title"></h2>
  <button id="mw-close" class="mw-close ed-dialog-close" type="button" data-i18n-aria="ui.close">✕</button>
  <div id="mw-anim-panel"></div>
  <div class="mw-steps">
    <div id="mw-dots" aria-hidden="true"></div>
    <h3 id="mw-step-label"></h3>
    <div id="mw-step-body" role="group" aria-labelledby="mw-step-label"></div>
  </div>
  <div class="mw-footer">
    <button id="mw-btn-back" class="ed-btn" type="button" data-i18n="wizard.back"></button>
    <button id="mw-btn-next" class="ed-btn primary" type="button" data-i18n="wizard.next"></button>
    <button id="mw-btn-confirm" class="ed-btn primary" type="button" data-i18n="wizard.confirm" hidden></button>
  </div>
</div>`;

export function mountMissionWizardView(document: Document): HTMLElement {
  const present = document.getElementById(ROOT_ID);
  // A second mount returns the same element, so ids stay unique and listeners bound to its parts
  // go on working.
  if (present) return present;
  const root = node(document, 'div', 'ed-backdrop');
  root.id = ROOT_ID;
  root.innerHTML = WIZARD_MARKUP;
  document.body.prepend(root);
  return root;
}

/**
 * Removes elements only. The key listener on the document stays until the dialog's `destroy`
 * aborts it.
 */
export function releaseMissionWizardView(document: Document): void {
  document.getElementById(ROOT_ID)?.remove();
}

/** The fixed parts of the mounted dialog. */
export function wizardParts(document: Document) {
  // `Part` is a promise to the type checker; at run time only the presence of the element is
  // tested.
  function find<Part extends HTMLElement>(selector: string): Part {
    const part = document.querySelector<Part>(selector);
    if (!part) throw new Error(`Missing part of the mission wizard: ${selector}`);
    return part;
  }
  return {
    root: find(`#${ROOT_ID}`),
    card: find('.mw-card'),
    title: find('#mw-title'),
    close: find('#mw-close'),
    animation: find('#mw-anim-panel'),
    dots: find('#mw-dots'),
    label: find('#mw-step-label'),
    body: find('#mw-step-body'),
    back: find('#mw-btn-back'),
    next: find<HTMLButtonElement>('#mw-btn-next'),
    confirm: find<HTMLButtonElement>('#mw-btn-confirm'),
  };
}
