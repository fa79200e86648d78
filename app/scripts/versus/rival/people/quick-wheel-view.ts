/*
 * Builds the message wheel as page elements and shows its state through classes, texts and
 * `aria-hidden`. Nothing is remembered here: each call finds the wheel by its id, so the show
 * functions do nothing until it is mounted and after it is released.
 */
import { type QuickDirection, VERSUS_QUICK_DIRECTIONS } from '../../../rules/versus/quick-messages';

const WHEEL_ID = 'versus-quick-wheel';
const GLYPHS = { up: '↑', right: '→', down: '↓', left: '←' };

/**
 * `data-index` is read back by `showWheelTexts` and `data-direction` by `showWheelSelection`, so
 * both must stay in step with those functions.
 */
const OPTIONS = VERSUS_QUICK_DIRECTIONS.map(
  (direction, index) => `
  <div class="versus-quick-option" data-direction="${direction}" data-index="${index}" data-number="${index + 1}">
    <span class="versus-quick-key">${GLYPHS[direction]}</span><b></b>
  </div>`,
).join('');

const MARKUP = `<div class="versus-quick-wheel-glow"></div>${OPTIONS}
  <div class="versus-quick-center"><span>CTRL</span></div>`;

const wheelOf = (document: Document) => document.getElementById(WHEEL_ID);
const optionsOf = (document: Document) =>
  wheelOf(document)?.querySelectorAll<HTMLElement>('.versus-quick-option') ?? [];

/** `fresh` when this call put it on the stage. */
export function mountVersusQuickWheelView(document: Document): { wheel: HTMLElement; fresh: boolean } {
  const mounted = wheelOf(document);
  if (mounted) return { wheel: mounted, fresh: false };
  const wheel = document.createElement('div');
  wheel.id = WHEEL_ID;
  // Hidden from assistive technology from the start; `showWheelOpen` turns this round together
  // with the class.
  wheel.setAttribute('aria-hidden', 'true');
  wheel.innerHTML = MARKUP;
  // Without a game frame the reference is null, and `insertBefore` then appends the wheel at the
  // end of the stage.
  document.getElementById('stage')?.insertBefore(wheel, document.getElementById('game-frame'));
  return { wheel, fresh: true };
}

export function releaseVersusQuickWheelView(document: Document): void {
  wheelOf(document)?.remove();
}

export function showWheelOpen(document: Document, open: boolean): void {
  const wheel = wheelOf(document);
  wheel?.classList.toggle('is-open', open);
  wheel?.setAttribute('aria-hidden', String(!open));
}

/** The hub names the key or button that holds the wheel open. */
export function showWheelHub(document: Document, label: string): void {
  const hub = wheelOf(document)?.querySelector('.versus-quick-center > span');
  if (hub) hub.textContent = label;
}

export function showWheelTexts(document: Document, textOfSlot: (index: number) => string): void {
  for (const option of optionsOf(document)) {
    const text = textOfSlot(Number(option.dataset.index));
    // `replaceChildren` inserts a string as plain text, so a message with angle brackets appears
    // as typed. An empty text shows a dash.
    option.querySelector('b')?.replaceChildren(text || '—');
    option.classList.toggle('is-empty', !text);
  }
}

export function showWheelSelection(document: Document, direction: QuickDirection | null): void {
  for (const option of optionsOf(document)) {
    // A null direction equals no option's value, so it clears the whole selection.
    option.classList.toggle('is-selected', option.dataset.direction === direction);
  }
}
