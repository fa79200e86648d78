/** What the cards of worlds and of campaigns are made of. Every value is escaped here. */
import '../../styles/community/card.css';
import { avatarInitials } from '../rankings/hall-of-fame/ranking-avatars';
import { escapeMarkup as esc } from './social-markup';

/**
 * Takes a text's key and gives the text in the language in use. Its result is plain text and still
 * has to be escaped before it goes into markup.
 */
type Translate = (key: string) => string;

/**
 * Path data drawn for the 24 by 24 box that `iconMarkup` sets as its viewBox. The keys type its
 * `name`, so a new entry here is enough for a new icon.
 */
const ICONS = {
  heart: 'M12 20.5C6 16.2 3 12.8 3 9a4.8 4.8 0 0 1 9-2.3A4.8 4.8 0 0 1 21 9c0 3.8-3 7.2-9 11.5z',
  trophy:
    'M7 4h10v5a5 5 0 0 1-10 0zM7 6H4v1.5A3.5 3.5 0 0 0 7.4 11M17 6h3v1.5a3.5 3.5 0 0 1-3.4 3.5M12 14v6m-4 0h8',
  play: 'M7 4v16l13-8z',
  thumb: 'M3 10h4v10H3zM7 11l4-8c2 0 3 1.5 2.5 3.5L13 9h6a2 2 0 0 1 2 2.4l-1.4 7a2 2 0 0 1-2 1.6H7',
  target: 'M4 12a8 8 0 1 0 16 0 8 8 0 1 0-16 0M10 12a2 2 0 1 0 4 0 2 2 0 1 0-4 0M12 2v4m0 12v4M2 12h4m12 0h4',
  padlock: 'M5 11h14v10H5zM8 11V7a4 4 0 0 1 8 0v4M12 15v2',
};
/**
 * The Unicode symbol for A. Those for B to Z follow it in order, so `flagMarkup` can add a
 * letter's distance from A.
 */
const REGIONAL_INDICATOR_A = 0x1f1e6;

export const iconMarkup = (name: keyof typeof ICONS): string =>
  `<svg class="online-line-icon" viewBox="0 0 24 24" aria-hidden="true"><path d="${ICONS[name]}"/></svg>`;

/** No address can break out of it. */
export const cssUrl = (address: string): string =>
  `url("${address.replace(/["\\\s]/g, encodeURIComponent)}")`;

/**
 * Only a count of exactly 1 takes the singular text, so 0 reads like a plural. A singular text
 * without `{n}` stays as it is.
 */
export const levelCountText = (translate: Translate, count: number): string =>
  translate(count === 1 ? 'community.levelOne' : 'community.levelOther').replace('{n}', String(count));

/** As a page's heading and its rows have it, in capitals. Not every language has a word of its own for one. */
export function levelTotalText(translate: Translate, count: number): string {
  // The same text under both keys means that the language has no separate singular. A count of 1
  // then falls through to the number with the general label, as 0 or 5 do.
  const hasOwnWord = translate('community.levelOne') !== translate('community.levelOther');
  return count === 1 && hasOwnWord
    ? levelCountText(translate, count).toUpperCase()
    : `${count} ${translate('community.levelsLabel')}`;
}

/**
 * Names what a press will do, not the present state: a favourite gets the text for removing it.
 */
export const favoriteLabel = (translate: Translate, isFavorite: boolean): string =>
  translate(isFavorite ? 'community.favoriteRemove' : 'community.favoriteAdd');

/** Whose heart a button is. */
export type FavoriteTarget = { worldId: string } | { campaignId: string };

/**
 * Worlds and campaigns get different attributes, so equal ids of the two kinds never share a
 * heart's state. `createFavoriteButtons` finds its buttons by such an attribute.
 */
export const favoriteIdAttribute = (target: FavoriteTarget): string =>
  'campaignId' in target
    ? `data-campaign-id="${esc(String(target.campaignId))}"`
    : `data-world-id="${esc(String(target.worldId))}"`;

function flagMarkup(country: string): string {
  // Anything but two capitals gives no flag. `creatorMarkup` raises the case first, so "de" passes
  // and a missing country arrives as an empty string.
  if (!/^[A-Z]{2}$/.test(country)) return '';
  // For "DE", D lies 3 after A and E lies 4 after it, which gives 0x1f1e9 and 0x1f1ea. Fonts that
  // have flags draw such a pair as one.
  const symbols = [...country].map(
    (letter) => REGIONAL_INDICATOR_A + letter.charCodeAt(0) - 'A'.charCodeAt(0),
  );
  return `<span class="owc-creator-flag">${String.fromCodePoint(...symbols)}</span>`;
}

/** Once it stands in a card, call `watchAvatar`. */
export function creatorMarkup(
  translate: Translate,
  creator: { name?: string; picture?: string; country?: string },
): string {
  // Escaped once for both uses: as the text when there is no picture, and in `data-initials`, from
  // which `watchAvatar` takes them later.
  const initials = esc(avatarInitials(creator.name));
  const avatar = creator.picture
    ? `<img loading="lazy" decoding="async" alt="" draggable="false" src="${esc(creator.picture)}">`
    : initials;
  // Only the part before the first space is shown. `||` also catches an empty part, so a name that
  // begins with a space counts as anonymous.
  const firstName = creator.name?.split(' ')[0] || translate('community.anonymous');
  return `<div class="owc-creator"><span class="owc-creator-av" data-initials="${initials}">${avatar}</span>
<span class="owc-creator-name">${esc(firstName)}</span>${flagMarkup(creator.country?.toUpperCase() ?? '')}</div>`;
}

/** The initials take the place of a picture that can't be had. */
export function watchAvatar(card: Element, signal?: AbortSignal): void {
  const avatar = card.querySelector<HTMLElement>('.owc-creator-av');
  // The string goes in as a text node, so initials that the attribute gives back unescaped are not
  // read as markup.
  const showInitials = () => avatar?.replaceChildren(avatar.dataset.initials ?? '');
  avatar?.querySelector('img')?.addEventListener('error', showInitials, { once: true, signal });
}

export function favoriteButtonMarkup(
  translate: Translate,
  target: FavoriteTarget,
  isFavorite: boolean,
): string {
  const label = esc(favoriteLabel(translate, isFavorite));
  return `<button type="button" class="owc-favorite-btn${isFavorite ? ' is-favorite' : ''}" data-action="favorite"
  ${favoriteIdAttribute(target)} data-tooltip="${label}" aria-label="${label}" aria-pressed="${isFavorite}">${iconMarkup('heart')}</button>`;
}

export function rankingChipMarkup(translate: Translate, championName?: string): string {
  // A name of spaces alone counts as no champion: the chip gets `is-empty` and the text for no
  // rankings.
  const champion = championName?.trim();
  const label = esc(translate('rankings.viewScores'));
  const name = esc(champion || translate('community.noRankings'));
  return `<button type="button" class="owc-ranking-chip${champion ? '' : ' is-empty'}" data-action="scores"
  data-tooltip="${label}" aria-label="${label}">${iconMarkup('trophy')}<span class="owc-ranking-chip-name">${name}</span></button>`;
}
