/**
 * Adds a loading cover to the page's body and takes it off again. The element's id is the only
 * record of whether the cover is there, so both functions look it up and share no variable.
 */
const COVER_ID = 'gameplay-transition-loader';

const COVER_MARKUP = `
<div id="${COVER_ID}" role="status" aria-live="polite" aria-hidden="true">
  <div class="gameplay-transition-card">
    <div class="gameplay-transition-emblem" aria-hidden="true"><i></i></div>
    <div class="gameplay-transition-kicker">QUORRAVEL</div>
    <div id="gameplay-transition-title">PREPARING LEVEL</div>
    <div id="gameplay-transition-stage">PREPARING RESOURCES</div>
    <div class="gameplay-transition-track" aria-hidden="true"><i></i></div>
  </div>
</div>`;

/** The loading cover, unseen until it is made active. */
export function mountTransitionView(document: Document): HTMLElement {
  // A second call hands back the same element, so the ids inside stay unique.
  const present = document.getElementById(COVER_ID);
  if (present) return present;
  const holder = document.createElement('div');
  holder.innerHTML = COVER_MARKUP;
  const cover = holder.firstElementChild as HTMLElement;
  document.body.append(cover);
  return cover;
}

export function releaseTransitionView(document: Document): void {
  document.getElementById(COVER_ID)?.remove();
}
