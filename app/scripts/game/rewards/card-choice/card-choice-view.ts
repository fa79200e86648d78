/** Sparks fly up when the cards land. The same ones every time: nobody can tell. */
const SPARKS = Array.from({ length: 44 }, (_, spark) => {
  // Steps of 137 around a range of 200 scatter the sparks from -100 to 99 without repeating a
  // place: spark 0 gets -100, spark 1 gets 37, spark 2 gets -26.
  const x = ((spark * 137) % 200) - 100;
  // Spark 1, with x at 37, gets --x 259px, --drift 77px, --rise -606px, --size 10px and --after
  // 110ms.
  const style = [
    `--x:${x * 7}px`,
    `--drift:${x * 2 + ((spark * 53) % 100) - 50}px`,
    `--rise:${-180 - ((spark * 71) % 100) * 6}px`,
    `--size:${5 + ((spark * 29) % 8)}px`,
    `--after:${((spark * 37) % 26) * 10}ms`,
  ];
  return `<i style="${style.join(';')}"></i>`;
}).join('');

/**
 * The number in data-card is what the focus is compared with, so it must match the index in the
 * hand. The fourth slot stays hidden until a hand has a fourth card.
 */
const SLOTS = [0, 1, 2, 3]
  .map(
    (slot) =>
      `<div class="xp-card" data-card="${slot}"${slot === 3 ? ' hidden' : ''}><div class="xp-card-inner"></div></div>`,
  )
  .join('');

const MARKUP = `
<div class="xp-dialog-light" aria-hidden="true">
  <div class="xp-dialog-rays"></div>
  <div class="xp-dialog-flash"></div>
  <div class="xp-dialog-sparks">${SPARKS}</div>
</div>
<h2 class="xp-dialog-title" data-i18n="xp.title">Choose an advantage</h2>
<div class="xp-cards">${SLOTS}</div>
<div class="xp-card-info">
  <span id="xp-info-label"></span>
  <span id="xp-info-duration"></span>
  <p id="xp-info-desc"></p>
</div>
<div class="xp-actions">
  <button type="button" class="xp-reroll" tabindex="-1" data-i18n="xp.reroll" hidden>Reroll</button>
  <button type="button" class="xp-skip" tabindex="-1" data-i18n="xp.skip">Skip</button>
</div>`;

/** Everything that a dialog under way may have styled. */
const STYLED =
  '.xp-card, .xp-actions, .xp-reroll, .xp-skip, .xp-card-info, .xp-dialog-title, .xp-card-meta, .xp-dialog-light';

/**
 * Weak keys let a document that is no longer used go, together with its dialog.
 */
const mounted = new WeakMap<Document, HTMLElement>();

const rootOf = (document: Document): HTMLElement | null => {
  const root = mounted.get(document);
  // A root that was taken out of the page counts as none, so the next mount builds a new one.
  return root?.isConnected ? root : null;
};

/**
 * Can be called before each opening: a dialog that is still in the page is returned as it is, with
 * its current state.
 */
export function mountExperienceDialogView(document: Document): HTMLElement {
  const present = rootOf(document);
  if (present) return present;
  const root = document.createElement('div');
  root.id = 'xp-modal';
  root.setAttribute('role', 'dialog');
  root.setAttribute('aria-modal', 'true');
  root.innerHTML = MARKUP;
  document.body.append(root);
  mounted.set(document, root);
  return root;
}

export function releaseExperienceDialogView(document: Document): void {
  // Works without a mounted dialog too. Afterwards a reset answers false until the next mount.
  mounted.get(document)?.remove();
  mounted.delete(document);
}

/** Closes the dialog and makes it as good as new. False when there is none. */
export function resetExperienceDialogView(document: Document): boolean {
  const root = rootOf(document);
  if (!root) return false;
  root.classList.remove('active', 'coop-shared-choice', 'is-chosen');
  for (const guest of root.querySelectorAll('.coop-choice-pointer, .coop-choice-status')) guest.remove();
  for (const slot of root.querySelectorAll('.xp-card')) {
    // The call is optional because a page may lack animations. Cancelling matters: an animation
    // that keeps its last frame would override the styles cleared below.
    for (const animation of slot.getAnimations?.() ?? []) animation.cancel();
    slot.classList.remove('is-chosen');
  }
  // The root needs its own line, as querySelectorAll finds only what lies inside it.
  root.removeAttribute('style');
  for (const element of root.querySelectorAll(STYLED)) element.removeAttribute('style');
  for (const element of root.querySelectorAll('.kb-selected')) element.classList.remove('kb-selected');
  for (const button of root.querySelectorAll<HTMLButtonElement>('.xp-actions button')) {
    button.disabled = false;
    // Hidden as in the fresh markup, until renderExperienceRerollButton finds that a reroll is
    // available.
    if (button.classList.contains('xp-reroll')) button.hidden = true;
  }
  return true;
}
