/** What the page of a world and that of a campaign have in common. */
import '../../styles/community/detail.css';
import { type FavoriteTarget, favoriteIdAttribute, favoriteLabel, iconMarkup } from './card-parts';
import { escapeMarkup as esc } from './social-markup';

/**
 * The labels are plain text and are escaped when the markup is built. Escaping them beforehand
 * would show the escapes to the player.
 */
export interface DetailActionsOptions {
  translate(key: string): string;
  playLabel: string;
  rateLabel: string;
  favorite: FavoriteTarget;
  isFavorite: boolean;
}

/**
 * `mark` goes into the tag as it stands, because it is an attribute and not a value. Pass only
 * fixed text there; `label` is the part that gets escaped.
 */
const content = (icon: Parameters<typeof iconMarkup>[0], label: string, mark = ''): string =>
  `<span class="online-detail-action-content"><span class="online-detail-action-icon">${iconMarkup(icon)}</span><span class="online-detail-action-label" ${mark}>${esc(label)}</span></span>`;

/** The rate button is locked until `showRateEligibility` says otherwise. */
export function detailActionsMarkup(options: DetailActionsOptions): string {
  const { translate, isFavorite } = options;
  // Kept unescaped because it goes two ways: `content` escapes it for the visible label, and the
  // `aria-label` below escapes it for itself.
  const label = favoriteLabel(translate, isFavorite);
  // Other code relies on the names in here. `createFavoriteButtons` changes the heart's text
  // through `data-favorite-label` and writes its messages into `online-favorites-notice`, while
  // `showRateEligibility` finds its button by class and puts the tooltip on that button's parent.
  return `<div class="online-detail-actions">
  <button type="button" class="online-detail-play">${content('play', options.playLabel)}</button>
  <button type="button" class="online-detail-secondary online-detail-scores">${content('trophy', translate('community.topScores'))}</button>
  <button type="button" class="online-detail-secondary online-detail-favorite${isFavorite ? ' is-favorite' : ''}"
    ${favoriteIdAttribute(options.favorite)} aria-label="${esc(label)}" aria-pressed="${isFavorite}">${content('heart', label, 'data-favorite-label')}</button>
  <div class="online-detail-rate-wrap">
    <button type="button" class="online-detail-secondary online-detail-rate" disabled>${content('thumb', options.rateLabel)}</button>
  </div>
  <div id="online-favorites-notice" class="online-detail-favorites-notice" role="status"></div>
</div>`;
}

/**
 * May be called again whenever the answer changes: each call sets the lock, the label and the
 * tooltip afresh, in either direction.
 */
export function showRateEligibility(
  page: Element,
  mayRate: boolean,
  labels: { open: string; locked: string },
): void {
  const button = page.querySelector<HTMLButtonElement>('.online-detail-rate');
  if (!button) return;
  button.disabled = !mayRate;
  button.setAttribute('aria-label', mayRate ? labels.open : labels.locked);
  // The reason for the lock hangs on the wrapper, since a disabled button is no dependable source
  // of mouse events. It has to go once rating is allowed, or the open button would still be
  // explained as locked.
  if (mayRate) button.parentElement?.removeAttribute('data-tooltip');
  else button.parentElement?.setAttribute('data-tooltip', labels.locked);
}

/** Puts the page in the place of the lists. */
export function showDetailPage(document: Document, page: HTMLElement): void {
  // The search and the tabs belong to the lists, so they are only hidden and keep their state.
  // Nothing here shows them again; whoever leads back to the lists has to do that.
  for (const control of document.querySelectorAll('.online-search, .online-mode-tabs'))
    control.classList.add('is-hidden');
  const body = document.getElementById('online-body');
  body?.classList.add('detail-mode');
  // Takes the former content out of the document, whether that was a list or another page.
  body?.replaceChildren(page);
}
