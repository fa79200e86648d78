/** The markup of the question whether a world was liked. A document holds it at most once. */
import { COMMUNITY_CAMPAIGN_PREFIX } from '../../rules/worlds/community-ids';
import type { PendingRating, Vote } from './rating-types';

const THUMB =
  '<svg viewBox="0 0 24 24" aria-hidden="true"><path d="M2.5 10.5h4v10.5h-4zM8.5 10.5l3.6-7.7c1.9-.3 3.1 1 2.7 3L14.2 9h5.3c1.5 0 2.4 1.3 2 2.7l-1.9 7.6c-.3 1-1 1.7-2.1 1.7h-9z"/></svg>';

/**
 * The click handler reads the vote from `data-vote`, and the focus goes to the answer by its id,
 * so both must keep this form.
 */
const choice = (vote: Vote, key: string): string =>
  `<button type="button" id="rating-choice-${vote}" class="rating-choice" data-vote="${vote}">${THUMB}<span data-i18n="${key}"></span></button>`;

/**
 * Holds fixed markup only. The names of worlds and creators are put in later as text nodes, never
 * as part of this string.
 */
const MARKUP = `
  <div id="rating-card" class="rating-card" role="dialog" aria-modal="true" aria-labelledby="rating-world-name" aria-describedby="rating-title">
    <img class="rating-frame-art" src="assets/stone_dialog.png" alt="" draggable="false">
    <div id="rating-stone-title" data-i18n="community.ratingHeading"></div>
    <div id="rating-label"></div>
    <h2 id="rating-world-name"></h2>
    <div id="rating-world-author"></div>
    <div id="rating-world-map-stage"><img id="rating-world-map" alt="" draggable="false" hidden></div>
    <p id="rating-title"></p>
    <div id="rating-choices">${choice('up', 'community.ratingUp')}${choice('down', 'community.ratingDown')}</div>
    <button type="button" id="btn-rating-skip" data-i18n="community.ratingSkip"></button>
  </div>`;

const pictureIn = (root: ParentNode) => root.querySelector<HTMLImageElement>('#rating-world-map');

/**
 * The handlers go first, so that a load which is still under way can't reveal the picture
 * afterwards.
 */
function dropPicture(picture: HTMLImageElement): void {
  Object.assign(picture, { onload: null, onerror: null, hidden: true });
  picture.removeAttribute('src');
}

function showPicture(picture: HTMLImageElement, address: string): void {
  if (!address) {
    dropPicture(picture);
    return;
  }
  // The same address, already loaded, is shown without a new load. The attribute is compared
  // because the `src` property gives the resolved address: "a.png" would never match. A broken
  // picture has a natural width of 0 and stays hidden.
  picture.hidden = !(picture.getAttribute('src') === address && picture.complete && picture.naturalWidth);
  if (!picture.hidden) return;
  // Both handlers are in place before `src` starts the load, and the picture stays hidden until it
  // has arrived.
  picture.onload = () => picture.toggleAttribute('hidden', false);
  picture.onerror = () => dropPicture(picture);
  picture.src = address;
}

/**
 * Returns the mounted modal if there is one, with its listeners, so the caller can tell by
 * identity whether it has to bind new ones.
 */
export function mountRatingView(document: Document): HTMLElement {
  const mounted = document.getElementById('rating-modal');
  if (mounted) return mounted;
  const modal = Object.assign(document.createElement('div'), { id: 'rating-modal', innerHTML: MARKUP });
  document.body.append(modal);
  return modal;
}

/**
 * Does nothing when no question is mounted.
 */
export function releaseRatingView(document: Document): void {
  const picture = pictureIn(document);
  if (picture) dropPicture(picture);
  document.getElementById('rating-modal')?.remove();
}

/** The fixed texts get their keys only: translate the page after this. */
export function fillRatingView(modal: HTMLElement, prompt: PendingRating, t: (key: string) => string): void {
  const part = (id: string) => modal.querySelector<HTMLElement>(`#${id}`);
  const isCampaign = prompt.worldId.startsWith(COMMUNITY_CAMPAIGN_PREFIX);
  const [label, question] = isCampaign
    ? ['community.campaign', 'community.ratingCampaignTitle']
    : ['community.ratingLabel', 'community.ratingTitle'];
  const creator = prompt.creatorName || t('community.anonymous');

  modal.classList.toggle('is-campaign', isCampaign);
  part('rating-label')?.setAttribute('data-i18n', label);
  part('rating-title')?.setAttribute('data-i18n', question);
  part('rating-world-name')?.replaceChildren(prompt.worldName);
  // The function inserts the name as it is. As a plain string, a creator called "$& Co" would come
  // out as "{name} Co".
  part('rating-world-author')?.replaceChildren(t('community.ratingBy').replace('{name}', () => creator));
  part('rating-card')?.style.setProperty('--rating-accent', prompt.accent);
  const picture = pictureIn(modal);
  if (picture) showPicture(picture, prompt.mapUrl);
}
