/** A campaign's card: a world's card, with its cover for a background and its route for a size. */
import '../../../styles/community/campaign.css';
import { node } from '../../runtime/node';
import {
  creatorMarkup,
  cssUrl,
  favoriteButtonMarkup,
  levelCountText,
  rankingChipMarkup,
  watchAvatar,
} from '../card-parts';
import type { PublicCampaign } from '../catalog-types';
import type { CommunityFavorites } from '../favorites/favorites';
import { onlineWorldRatingMarkup, type RatingSummary } from '../rating-badge';
import { escapeMarkup as esc } from '../social-markup';
import type { CommunityRuntimePorts } from '../visit-ports';

/** Every campaign has the same colour: for its glow, for text on it, and for the rating's dialog. */
export const CAMPAIGN_ACCENT = { glow: '177,85,255', text: '198,135,255', hex: '#B155FF' } as const;

export interface CampaignCardsDeps
  extends Pick<CommunityRuntimePorts, 'document' | 'translate' | 'localizedContentText'> {
  /**
   * The list is read while a card is being created, to decide whether its heart is filled.
   * `refresh` doesn't touch the heart.
   */
  favorites: Pick<CommunityFavorites, 'order'>;
  coverUrl(campaign: PublicCampaign): string;
  /**
   * Undefined is a normal answer: the card then shows the text for no rankings and its chip gets
   * `is-empty`.
   */
  ratingOf(campaignId: string): RatingSummary | undefined;
}

export interface CampaignCards {
  /** `context` tells the cards of one campaign apart: "browse", "detail" or a grid's id. */
  create(campaign: PublicCampaign, context: string): HTMLElement;
  /** Rewrites size, champion and rating on all its cards, and the creator's picture when asked to. */
  refresh(campaign: PublicCampaign, options?: { avatar?: boolean }): void;
}

/**
 * The root may be the whole document or one grid. The result is an array, so callers can use `map`
 * on it.
 */
export const campaignCardsIn = (root: ParentNode): HTMLElement[] => [
  ...root.querySelectorAll<HTMLElement>('.online-campaign-card'),
];

/**
 * Undefined means that the worlds themselves are not known, which differs from 0 for an empty
 * route. A world without `levels` adds nothing, so worlds with 5, 5 and 5 levels give 15.
 */
export const routeLevelCount = ({ worlds }: PublicCampaign): number | undefined =>
  worlds?.flatMap(({ levels = [] }) => levels).length;

export function createCampaignCards(deps: CampaignCardsDeps): CampaignCards {
  const { document, translate } = deps;

  function sizeText(campaign: PublicCampaign): string {
    // A summary has `worldIds` but no `worlds`, so the ids are counted first. Three ids and a
    // `levelCount` of 15 read "3 Worlds · 15 levels"; while the level count is unknown, the text
    // stops after the worlds.
    const worlds = `${(campaign.worldIds ?? campaign.worlds ?? []).length} ${translate('community.worlds')}`;
    const levels = campaign.levelCount ?? routeLevelCount(campaign);
    return levels === undefined ? worlds : `${worlds} · ${levelCountText(translate, levels)}`;
  }

  /** The chip stays the same element: it may have the focus. */
  function showSummary(card: HTMLElement, campaign: PublicCampaign): void {
    const rating = deps.ratingOf(campaign.campaignId);
    // A champion whose name is blank after trimming counts as none, and " Bo " is shown as "Bo".
    const champion = rating?.champion?.name?.trim();
    card.querySelector('.owc-levels')?.replaceChildren(sizeText(campaign));
    card.querySelector('.owc-ranking-chip')?.classList.toggle('is-empty', !champion);
    card
      .querySelector('.owc-ranking-chip-name')
      ?.replaceChildren(champion || translate('community.noRankings'));
    // The old rating goes before the new one is added, so repeated refreshes don't pile up ratings
    // in the row.
    card.querySelector('.owc-rating')?.remove();
    card.querySelector('.owc-ranking-row')?.insertAdjacentHTML('beforeend', onlineWorldRatingMarkup(rating));
  }

  function showAvatar(card: HTMLElement, { creatorPicture, creatorName = '' }: PublicCampaign): void {
    const avatar = card.querySelector<HTMLElement>('.owc-creator-av');
    if (!avatar) return;
    // Spreading the name splits it by code points, so a character outside the basic plane isn't
    // cut in half. "ana maria" gives "an", and an empty name gives "?".
    avatar.dataset.initials = [...creatorName].slice(0, 2).join('') || '?';
    const look = { loading: 'lazy', alt: '', draggable: false, src: creatorPicture };
    avatar.replaceChildren(Object.assign(node(document, 'img'), look));
    // The picture is a new element, so the watching set up in `create` doesn't cover it.
    watchAvatar(card);
  }

  return {
    create(campaign, context) {
      const { campaignId, creatorPicture: picture, creatorCountry: country } = campaign;
      const name = deps.localizedContentText(campaign.name);
      const creator = campaign.creatorName || translate('community.anonymous');
      const card = node(document, 'div', 'online-world-card online-campaign-card assets-ready');
      card.setAttribute('role', 'button');
      card.setAttribute('aria-label', name);
      card.tabIndex = -1;
      Object.assign(card.dataset, {
        campaignId,
        instanceId: `campaign:${campaignId}:${context}`,
        searchText: `${name} ${creator}`,
      });
      card.style.setProperty('--wc', CAMPAIGN_ACCENT.glow);
      card.style.setProperty('--wc-ui', CAMPAIGN_ACCENT.text);
      card.innerHTML = `<div class="owc-bg"></div><div class="owc-glow"></div>
        ${favoriteButtonMarkup(translate, { campaignId }, deps.favorites.order().includes(campaignId))}
        ${creatorMarkup(translate, { name: creator, picture, country })}
        <div class="owc-body">
          <div class="owc-levels"></div>
          <div class="owc-name">${esc(name)}</div>
          <div class="owc-ranking-row">${rankingChipMarkup(translate)}</div>
        </div>`;
      // The cover is set through the style object once the markup stands, so its address never has
      // to be escaped for an attribute.
      card
        .querySelector<HTMLElement>('.owc-bg')
        ?.style.setProperty('background-image', cssUrl(deps.coverUrl(campaign)));
      watchAvatar(card);
      // This fills the level line and the chip's name, which the markup above leaves for it, so it
      // must come after `innerHTML`.
      showSummary(card, campaign);
      return card;
    },
    refresh(campaign, { avatar = false } = {}) {
      // One campaign may have cards in several grids and on its page, so the whole document is
      // searched. A card that isn't in the document keeps its old values.
      for (const card of campaignCardsIn(document)) {
        if (card.dataset.campaignId !== campaign.campaignId) continue;
        showSummary(card, campaign);
        if (avatar) showAvatar(card, campaign);
      }
    },
  };
}
