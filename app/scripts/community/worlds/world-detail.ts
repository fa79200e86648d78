/** A world's page while it is open: its actions, and the figures that arrive one by one. */
import type { CommunityDetailState, PublicCampaign, PublicWorld } from '../catalog-types';
import { showDetailPage, showRateEligibility } from '../detail-parts';
import { mountCommunityMultiplayerActions } from '../match-content';
import { onlineWorldRatingMarkup } from '../rating-badge';
import type { LevelStatsById } from '../stats';
import type { CommunityCatalogDeps } from './catalog-ports';
import { _setupOnlineLevelAutoScroll } from './level-auto-scroll';
import { createCommunityLevelPractice } from './level-practice';
import { onlineLevelSketchMarkup } from './level-preview';
import { accentOf, translateWorldCard, worldNameOf } from './world-card';
import { createWorldPage, levelRowsMarkup } from './world-detail-view';

/** The page stands when this returns; the promise is that of its first statistics. */
export function showWorldDetail(
  deps: CommunityCatalogDeps,
  world: PublicWorld,
  card: HTMLElement,
  campaign?: PublicCampaign,
): Promise<void> {
  const { document, translate, screen, navigation, stats, levelProgress } = deps;
  const { worldId } = world;
  const name = worldNameOf(deps, world);
  // Within a campaign, what is unlocked is read from the campaign's progress; otherwise from the
  // general one.
  const progress = campaign ? levelProgress.forCampaign(campaign) : levelProgress;
  const rateLabels = {
    open: translate('community.rateWorld'),
    locked: translate('community.rateWorldLocked'),
  };
  // Empty at first, so the rows can be drawn at once with zero plays and drawn again when the
  // figures come.
  let levelStats: LevelStatsById = {};

  // Runs while the screen still holds the previous page's state, which is replaced only at the end
  // of this function.
  screen.closeDetail({ restore: false });
  const page = createWorldPage(deps, world, card);
  const list = page.querySelector<HTMLElement>('.online-level-list');
  const autoScroll = _setupOnlineLevelAutoScroll(list, deps);
  // Compares identity, not world ids: opening the same world again makes a new state, and late
  // answers for the old page are dropped. It can't be called before the state below is
  // initialised, and is false until the screen holds that state.
  const isCurrent = (): boolean => screen.detailState === state;

  const practice = createCommunityLevelPractice({
    document,
    window: deps.window,
    console: deps.console,
    detail: page,
    world,
    progress,
    translate,
    levelName: deps.levelDisplayName,
    localizedText: deps.localizedContentText,
    sketchMarkup: (...sketched) => onlineLevelSketchMarkup(deps, ...sketched),
    rectToBodyRect: deps.rectToBodyRect,
    // Marks the trip before launching, so that the next refresh of the rows gives focus back even
    // if no practice button has it by then.
    startWorld(_world, worldName, level, options) {
      state.practiceReturning = true;
      return campaign
        ? deps.startCampaignPractice(campaign, world, level, options)
        : deps.worldLauncher.start(world, worldName, level, options);
    },
    showUpgrades: deps.showPracticeUpgrades,
    cancelUpgrades: deps.cancelPracticeUpgrades,
    cancelLaunch: deps.cancelGameplayTransition,
    playConfirm: deps.playConfirm,
    autoScroll,
    isCurrent,
  });

  const state: CommunityDetailState = {
    worldId,
    selectedLevel: 1,
    // The card is translated first, because the new page is built from a copy of it.
    redraw() {
      translateWorldCard(deps, card, world);
      void showWorldDetail(deps, world, card);
    },
    refreshStats,
    refreshRatingEligibility,
    refreshRatingSummary,
    handlePracticeKey: practice.handleKey,
    giveWay: practice.giveWay,
    // What the auto-scroll setup returned is itself the function that stops it.
    stopLevelAutoScroll() {
      practice.release();
      autoScroll();
    },
  };

  // Replacing the rows can lose the scroll position, so it is read before and put back after.
  // Unlocked levels are asked for on each run, which is how a newly reached level trades its
  // padlock for a button.
  function renderRows(): void {
    if (!list) return;
    const { scrollTop } = list;
    list.innerHTML = levelRowsMarkup(deps, world, levelStats, progress.unlockedIds(world));
    list.scrollTop = scrollTop;
  }

  // The focused button has to be noted before rendering: its element is thrown away with the old
  // rows, and only its level number leads to the new one.
  function refreshRows(): void {
    const focused = document.activeElement?.closest<HTMLElement>('.online-level-practice');
    renderRows();
    practice.afterRender({ restoreFocus: Boolean(focused || state.practiceReturning) });
    // The keys may have moved on since the last popover, or never have opened one.
    if (focused) practice.buttonOf(Number(focused.dataset.practiceLevel))?.focus({ preventScroll: true });
    // Cleared once it has been used, so that later refreshes don't take the focus from elsewhere.
    state.practiceReturning = false;
    navigation.syncDetailAction();
  }

  // Figures for a page that has been left are stored but not drawn. A failure isn't caught here
  // and reaches whoever holds the promise.
  async function refreshStats(): Promise<void> {
    levelStats = await stats.fetchLevelStats(world);
    if (isCurrent()) refreshRows();
  }

  async function refreshRatingEligibility(): Promise<void> {
    const asked = deps.fetchCommunityRatingEligibility(worldId, { signal: screen.viewSignal });
    // A failed request counts as "may not rate", and replaces the answer shown when the page
    // opened.
    const mayRate = await asked.catch(() => false);
    if (!isCurrent()) return;
    showRateEligibility(page, mayRate, rateLabels);
    navigation.syncDetailAction();
  }

  async function refreshRatingSummary(): Promise<void> {
    const ratings = await stats.fetchWorldRatings([worldId]).catch(() => null);
    // Null stands for a failed request and leaves the old badge. An answer that lacks this world
    // still goes on, and draws the badge for no rating.
    if (!ratings || !isCurrent()) return;
    const markup = onlineWorldRatingMarkup(ratings[worldId]);
    // Stored on the screen as well as on the page, so that the markup outlives this page.
    screen.ratingHtmlById.set(worldId, markup);
    const badge = page.querySelector('.owc-rating');
    if (badge) badge.outerHTML = markup;
  }

  /** Levels reached on another machine show in the player's high scores. */
  async function recoverReachedLevel(): Promise<void> {
    // The owner is noted before the wait. If another player has taken over by the time the answer
    // comes, the level is not credited to them.
    const owner = progress.ownerKey();
    const sub = deps.user()?.sub;
    const level = await (campaign
      ? stats.fetchReachedCampaignLevel(campaign, sub)
      : stats.fetchReachedLevel(world, sub));
    // A level of zero or less means there is nothing to remember, so the rows stay as they are.
    if (!isCurrent() || progress.ownerKey() !== owner || level <= 0) return;
    if (campaign) levelProgress.rememberCampaignReached(campaign, level, owner);
    else progress.rememberReached(world, level, owner);
    refreshRows();
  }

  function rate(button: HTMLButtonElement): void {
    if (button.disabled) return;
    const creator = world.creatorName || translate('community.anonymous');
    // The world is saved before the modal opens, since the modal is handed only a callback and no
    // world.
    deps.savePendingRating(worldId, name, creator, deps.communityMapUrl(world), accentOf(world));
    deps.openRatingModal(() => {
      if (!isCurrent()) return;
      navigation.syncDetailAction();
      button.focus({ preventScroll: true });
    });
  }

  // The action's name is the end of the button's class, so "play" finds .online-detail-play. An
  // action without a button on this page is skipped.
  function onAction(action: string, run: (button: HTMLButtonElement) => unknown): void {
    const button = page.querySelector<HTMLButtonElement>(`.online-detail-${action}`);
    button?.addEventListener('click', () => run(button));
  }

  // Draws without the focus handling of a refresh, as the page is not in the document yet.
  renderRows();
  // What is known locally decides until the service's answer arrives.
  showRateEligibility(page, deps.hasPlayedCommunityWorld(worldId), rateLabels);
  mountCommunityMultiplayerActions({
    document,
    container: page,
    translate,
    openCooperative: (button, mode = 'coop') => deps.openCooperative('world', world, button, mode),
  });
  onAction('play', () => deps.worldLauncher.start(world, card.dataset.worldName ?? name, 1));
  onAction('scores', () => deps.openCommunityRankings(worldId, name));
  onAction('favorite', deps.favorites.toggle);
  onAction('rate', rate);

  showDetailPage(document, page);
  // From here on the page is current. This has to come before the navigation is synced and before
  // the requests below are answered, or their results would be dropped.
  screen.detailState = state;
  navigation.detailActionIndex = 0;
  navigation.syncDetailAction();
  // These two run unattended; only the promise of the statistics is returned.
  void refreshRatingEligibility();
  void recoverReachedLevel();
  return refreshStats();
}
