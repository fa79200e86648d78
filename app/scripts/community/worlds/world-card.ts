/*
 * Builds the card of a published world as a detached element, and renews its texts when the
 * language changes. Name and accent pass through small helpers that supply fallbacks, so the
 * visible text, the style properties and the data attributes agree. The renewal builds a second
 * card and copies from it, which keeps the wording in one place.
 */
import { accentChannels } from '../../game/stage/hud/gameplay-hud-controller';
import { creatorMarkup, favoriteButtonMarkup, levelCountText, rankingChipMarkup } from '../card-parts';
import type { PublicWorld } from '../catalog-types';
import { onlineWorldRatingMarkup, type RatingSummary } from '../rating-badge';
import { escapeMarkup as esc } from '../social-markup';
import type { CommunityRuntimePorts } from '../visit-ports';
import { _accessibleOnlineUiAccent, DEFAULT_ACCENT } from './readable-accent';

export const worldNameOf = (
  deps: Pick<CommunityRuntimePorts, 'translate' | 'localizedContentText'>,
  world: PublicWorld,
): string => deps.localizedContentText(world.name) || deps.translate('community.unnamed');

/**
 * Accepts six hex digits only; a short form such as #fff gets the default.
 */
export const accentOf = ({ accent = '' }: PublicWorld): string =>
  /^#[0-9a-f]{6}$/i.test(accent) ? accent : DEFAULT_ACCENT;

export interface WorldCardFacts {
  /** Tells the cards of one world apart. */
  placement: string | number;
  rating: RatingSummary | undefined;
  isFavorite: boolean;
}

/** Says again, in the language that is spoken now, what the card says of its world. */
export function translateWorldCard(
  deps: Parameters<typeof createWorldCard>[0],
  card: HTMLElement,
  world: PublicWorld,
): void {
  // A throwaway card. Placement, rating and favourite are dummies, because only its name and level
  // texts are read.
  const fresh = createWorldCard(deps, world, { placement: '', rating: undefined, isFavorite: false });
  card.dataset.worldName = fresh.dataset.worldName;
  // Copied as text and not as markup, so a name with angle brackets stays a name. These selectors
  // must match the classes in createWorldCard.
  for (const part of ['.owc-levels', '.owc-name'])
    card.querySelector(part)?.replaceChildren(fresh.querySelector(part)?.textContent ?? '');
}

/** Still loading, and in no grid. */
export function createWorldCard(
  deps: Pick<
    CommunityRuntimePorts,
    'document' | 'translate' | 'localizedContentText' | 'communityBackgroundUrl'
  >,
  world: PublicWorld,
  { placement, rating, isFavorite }: WorldCardFacts,
): HTMLElement {
  const { translate } = deps;
  const { worldId } = world;
  const worldName = worldNameOf(deps, world);
  // A stated count of 0 stands; the list is counted only when there is no stated count.
  const levelCount = world.levelCount ?? world.levels?.length ?? 0;
  const accent = accentOf(world);
  const accentRgb = String(accentChannels(accent));

  const card = deps.document.createElement('div');
  card.className = 'online-world-card is-loading';
  // Scripts can focus the card, but Tab skips it.
  card.tabIndex = -1;
  card.setAttribute('aria-busy', 'true');
  card.style.setProperty('--wc', accentRgb);
  card.style.setProperty('--wc-ui', _accessibleOnlineUiAccent(accentRgb));
  // Data attributes hold strings, so a levelCount of 12 is read back as '12'.
  Object.assign(card.dataset, {
    worldId,
    worldName,
    instanceId: `${worldId}:${placement}`,
    bgUrl: deps.communityBackgroundUrl(world),
    accent,
    accentRgb,
    levelCount,
    searchText: `${deps.localizedContentText(world.name)} ${world.creatorName ?? ''}`,
  });
  const creator = {
    name: world.creatorName,
    picture: world.creatorPicture,
    country: world.creatorCountry?.slice(0, 2),
  };
  // The string is parsed as HTML, so the texts written directly into it are escaped first; a '<'
  // in a world's name would otherwise open a tag.
  card.innerHTML = `<div class="owc-bg"></div>
<div class="owc-card-loader" aria-hidden="true"><i></i><span>${esc(translate('boot.loading'))}</span></div>
<div class="owc-glow"></div>
${favoriteButtonMarkup(translate, { worldId }, isFavorite)}
${creatorMarkup(translate, creator)}
<div class="owc-body">
  <div class="owc-levels">${esc(levelCountText(translate, levelCount))}</div>
  <div class="owc-name">${esc(worldName)}</div>
  <div class="owc-ranking-row">${rankingChipMarkup(translate, rating?.champion?.name)}${onlineWorldRatingMarkup(rating)}</div>
</div>`;
  return card;
}
