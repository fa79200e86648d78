/** A campaign's page: its card and what can be done with it, beside the route of its worlds. */
import { communityCampaignScoreId } from '../../rules/worlds/community-ids';
import { node } from '../../runtime/node';
import { returnFocus } from '../../runtime/start-screen';
import type { OpenCampaignWorld } from '../campaign-world-opener';
import { levelTotalText } from '../card-parts';
import type { CommunityDetailState, PublicCampaign, PublicWorld } from '../catalog-types';
import { detailActionsMarkup, showDetailPage, showRateEligibility } from '../detail-parts';
import type { CommunityFavorites } from '../favorites/favorites';
import { mountCommunityMultiplayerActions } from '../match-content';
import type { CommunityCampaignLauncher } from '../runs/launchers';
import type { CommunityRecentWorlds } from '../runs/recent-worlds';
import { escapeMarkup as esc } from '../social-markup';
import type { CommunityRuntimePorts } from '../visit-ports';
import { CAMPAIGN_ACCENT, type CampaignCards, routeLevelCount } from './campaign-card';

export interface CampaignPagePorts
  extends Pick<
    CommunityRuntimePorts,
    | 'document'
    | 'translate'
    | 'localizedContentText'
    | 'hasPlayedCommunityWorld'
    | 'fetchCommunityRatingEligibility'
    | 'savePendingRating'
    | 'openRatingModal'
    | 'openCommunityRankings'
    | 'openCooperative'
    | 'playConfirm'
    | 'reportError'
    | 'alignBack'
  > {
  closeDetail(options: { restore: boolean }): void;
  setDetailState(state: CommunityDetailState): void;
  getDetailState(): CommunityDetailState | null;
  /** Marks the action that the keys have selected. */
  syncNavigation(): void;
  favorites: Pick<CommunityFavorites, 'order' | 'toggle'>;
  recents: Pick<CommunityRecentWorlds, 'remember'>;
  openWorld: OpenCampaignWorld;
  start: CommunityCampaignLauncher['start'];
  mapUrl(world: PublicWorld): string;
  /**
   * This is asked for at each request, not kept, so a request gets the signal that holds at that
   * moment.
   */
  getSignal(): AbortSignal | undefined;
}

export interface CampaignDetailDeps extends CampaignPagePorts {
  coverUrl(campaign: PublicCampaign): string;
  createCard: CampaignCards['create'];
  refreshRatings(campaign: PublicCampaign): Promise<void>;
}

function stopMarkup(deps: CampaignDetailDeps, world: PublicWorld, stop: number): string {
  // The name is escaped once here and used twice below, in an attribute and as text.
  const name = esc(deps.localizedContentText(world.name));
  // `stop` counts from 1 and is both the number shown and the value of `data-practice-level`.
  return `<div class="online-level-row">
    <button type="button" class="online-level-practice online-campaign-world" data-practice-level="${stop}" aria-label="${name}">
      <span class="online-campaign-stop">${stop}</span>
      <img class="online-campaign-map" loading="lazy" alt="" draggable="false" src="${esc(deps.mapUrl(world))}">
      <span class="online-campaign-world-copy">
        <strong>${name}</strong>
        <span>${esc(levelTotalText(deps.translate, world.levels?.length ?? 0))}</span>
      </span>
      <span class="online-campaign-arrow" aria-hidden="true"></span>
    </button>
  </div>`;
}

function pageMarkup(deps: CampaignDetailDeps, campaign: PublicCampaign): string {
  const { translate } = deps;
  // A campaign without `worlds` still gets a page, with an empty route and both totals at 0.
  const { campaignId, worlds = [] } = campaign;
  const text = (key: string) => esc(translate(key));
  const actions = detailActionsMarkup({
    translate,
    playLabel: translate('community.startCampaign'),
    rateLabel: translate('community.rateCampaign'),
    favorite: { campaignId },
    isFavorite: deps.favorites.order().includes(campaignId),
  });
  return `<div class="online-detail-left">
    <div class="online-detail-card-slot"></div>
    ${actions}
    <p class="online-campaign-error" role="alert" hidden></p>
  </div>
  <div class="online-detail-separator"></div>
  <div class="online-detail-right">
    <div class="online-campaign-eyebrow">${text('community.campaign')}</div>
    <h2 class="online-detail-world">${esc(deps.localizedContentText(campaign.name))}</h2>
    <p class="online-detail-desc">${esc(deps.localizedContentText(campaign.description).trim())}</p>
    <div class="online-campaign-totals">
      <span><strong>${worlds.length}</strong> ${text('community.worlds')}</span>
      <span><strong>${routeLevelCount(campaign) ?? 0}</strong> ${text('community.levelsLabel')}</span>
    </div>
    <h3 class="online-levels-header">${text('community.campaignRoute')}</h3>
    <div class="online-level-list online-campaign-route">${worlds.map((world, i) => stopMarkup(deps, world, i + 1)).join('')}</div>
  </div>`;
}

/** On the page, the card is only to be looked at. */
function displayCopy(card: HTMLElement): HTMLElement {
  // The given card itself is changed, so callers must pass one made for the page and not one that
  // stands in a grid.
  card.removeAttribute('tabindex');
  card.removeAttribute('role');
  // The row that held the chip stays, so a later refresh can still put the rating there; for the
  // missing chip it does nothing.
  for (const button of card.querySelectorAll('.owc-favorite-btn, .owc-ranking-chip')) button.remove();
  return card;
}

/** `card` is the one from which the page was opened. */
export function showCommunityCampaignDetail(
  deps: CampaignDetailDeps,
  campaign: PublicCampaign,
  card: HTMLElement,
): HTMLElement {
  const { document, translate } = deps;
  const { campaignId, worlds = [] } = campaign;
  const scoreId = communityCampaignScoreId(campaignId);
  const name = deps.localizedContentText(campaign.name);
  const rateLabels = {
    open: translate('community.rateCampaign'),
    locked: translate('community.rateCampaignLocked'),
  };
  const page = node(document, 'section', 'online-detail online-campaign-detail');
  // Each showing makes its own state object, and `isCurrent` compares by identity. Late answers
  // for an earlier page are thus told apart even when both pages show the same campaign.
  const state: CommunityDetailState = {
    campaignId,
    worldId: scoreId,
    instanceId: card.dataset.instanceId,
    // Drawing again builds a whole new page and state from the same campaign and card.
    redraw: () => void showCommunityCampaignDetail(deps, campaign, card),
    refreshRatingEligibility,
    refreshRatingSummary,
  };
  const isCurrent = () => deps.getDetailState() === state;
  const focusAction = (action: string) =>
    returnFocus(page.querySelector<HTMLElement>(`.online-detail-${action}`));

  // The buttons are looked up when this is called, so the page's markup must already be there.
  // `index` is the button's place among the matches, counted from 0, and a disabled button does
  // nothing.
  function onClick(selector: string, act: (button: HTMLButtonElement, index: number) => unknown): void {
    for (const [index, button] of [...page.querySelectorAll<HTMLButtonElement>(selector)].entries())
      button.addEventListener('click', () => button.disabled || act(button, index));
  }

  async function refreshRatingEligibility(): Promise<void> {
    const mayRate = await deps.fetchCommunityRatingEligibility(scoreId, { signal: deps.getSignal() });
    // The page may have been closed or replaced while the answer was on its way.
    if (!isCurrent()) return;
    showRateEligibility(page, mayRate, rateLabels);
    deps.syncNavigation();
  }

  function refreshRatingSummary(): Promise<void> {
    // A failure is swallowed here, and the card keeps the rating it has.
    return deps.refreshRatings(campaign).catch(() => {});
  }

  function rate(): void {
    deps.savePendingRating(scoreId, name, campaign.creatorName, deps.coverUrl(campaign), CAMPAIGN_ACCENT.hex);
    // The focus goes back to the rating button if this page is still the one shown; otherwise it
    // is left where it is.
    deps.openRatingModal(() => {
      if (!isCurrent()) return;
      focusAction('rate');
      deps.syncNavigation();
    });
  }

  function showStartError(hasFailed: boolean): void {
    const line = page.querySelector('.online-campaign-error');
    line?.toggleAttribute('hidden', !hasFailed);
    // The line is emptied when a new attempt starts, so the same message is a change again for the
    // alert role after a second failure.
    line?.replaceChildren(hasFailed ? translate('community.campaignUnavailable') : '');
  }

  // The launcher gets this as the way back. It doesn't build the page again, but opens the screen
  // that holds it and selects the play button.
  function returnFromMap(): void {
    document.getElementById('start-screen')?.classList.add('online-open');
    deps.alignBack();
    focusAction('play');
  }

  async function start(button: HTMLButtonElement): Promise<void> {
    let hasFailed = false;
    // The button is disabled before the first `await`, so a second click can't launch the campaign
    // twice.
    button.disabled = true;
    button.setAttribute('aria-busy', 'true');
    showStartError(false);
    deps.playConfirm();
    try {
      await deps.start(campaign, returnFromMap);
      // A campaign joins the recent ones after its launch has succeeded; a failed one leaves the
      // list as it was.
      deps.recents.remember(campaignId);
    } catch (error) {
      hasFailed = true;
      deps.reportError('Community campaign launch failed', error);
    }
    // A failure has been reported by now in any case, but the button and the error line matter
    // only while this page is shown.
    if (!isCurrent()) return;
    button.disabled = false;
    button.removeAttribute('aria-busy');
    showStartError(hasFailed);
    // While it was disabled it couldn't take the focus back.
    if (hasFailed) focusAction('play');
  }

  // This runs while the previous page's state is still the registered one; the new state is set
  // further down.
  deps.closeDetail({ restore: false });
  page.style.setProperty('--wc', CAMPAIGN_ACCENT.glow);
  page.style.setProperty('--wc-action', CAMPAIGN_ACCENT.text);
  page.innerHTML = pageMarkup(deps, campaign);
  // What is known locally decides how the button looks at first, so it needn't wait. The answer
  // fetched by `refreshRatingEligibility` then replaces it.
  showRateEligibility(page, deps.hasPlayedCommunityWorld(scoreId), rateLabels);
  showDetailPage(document, page);
  mountCommunityMultiplayerActions({
    document,
    container: page,
    translate,
    openCooperative: (button, mode) => deps.openCooperative('campaign', campaign, button, mode),
  });
  // The card is made for this place with the context "detail". It must be in the document before
  // the ratings come, because `refresh` looks for cards there.
  page.querySelector('.online-detail-card-slot')?.append(displayCopy(deps.createCard(campaign, 'detail')));
  // Until this call `isCurrent` is false, so the answers to the two requests below would be
  // dropped.
  deps.setDetailState(state);
  void refreshRatingEligibility();
  void refreshRatingSummary();

  onClick('.online-detail-play', start);
  onClick('.online-detail-scores', () => deps.openCommunityRankings(scoreId, name));
  onClick('.online-detail-favorite', (button) => deps.favorites.toggle(button));
  onClick('.online-detail-rate', rate);
  onClick('.online-campaign-world', (_button, index) => {
    // The position is read at the click, since the way back builds a new page whose route starts
    // at the top.
    const scrollTop = page.querySelector('.online-campaign-route')?.scrollTop ?? 0;
    const comeBack = () => {
      const shown = showCommunityCampaignDetail(deps, campaign, card);
      shown.querySelector('.online-campaign-route')?.scrollTo({ top: scrollTop });
      // `index` is the same for the route's worlds and its buttons: the second stop opens
      // `worlds[1]`, and coming back selects the second button. This comes after the new page has
      // put the focus on play, and so takes it over.
      returnFocus(shown.querySelectorAll<HTMLElement>('.online-campaign-world')[index]);
    };
    return deps.openWorld(worlds[index], comeBack, campaign);
  });
  deps.syncNavigation();
  // The focus is set last, once the page stands in the document and its buttons have their
  // handlers.
  focusAction('play');
  return page;
}
