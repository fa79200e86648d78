/*
 * Joins the community's worlds, the Hall of Fame and the credits, and makes opening the rankings
 * call off a community or worlds screen that is still loading. The Hall of Fame and the credits
 * are set up at once, while the community's code is imported through its slot. From a world's page
 * the player can go to its rankings and back: openCommunityRankings hides the page without closing
 * it, and returnToCommunity shows it again if the same world is still open. The result is one flat
 * object, from which the navigation assembly takes what it publishes.
 */
import { createCommunityRecentWorlds } from '../../../community/runs/recent-worlds';
import { type CommunityRuntimeSlot, createCommunityRuntimeSlot } from '../../../community/runtime-slot';
import { escapeMarkup, LOADING_BAR_MARKUP } from '../../../community/social-markup';
import { createSharedBackHeaderAlignment } from '../../../menu/back-header-alignment';
import { findStartScreen } from '../../../menu/child-screens';
import { installCredits } from '../../../menu/credits/credits-screen';
import { markOutOfReach } from '../../../menu/menu-network-view';
import {
  createHallOfFame,
  type HallOfFamePorts,
} from '../../../rankings/hall-of-fame/hall-of-fame-composition';
import type { RankingsScreen } from '../../../rankings/hall-of-fame/hall-of-fame-types';
import { BLOCK_DEFS, configuredStandardTypes, NORMAL_BLOCK_COUNT } from '../../../rules/block-table';
import { pageStore } from '../../../runtime/page-store';
import type { GamePorts } from '../../ports/game-ports';
import type { NavigationRuntimeAssembly } from '../../ports/navigation-runtime';
import type { CommunityVisitApi } from './community-visit-ports';

/** Idle time on the main menu before it shows something by itself. */
export const ATTRACTOR_MAIN_IDLE_MS = 5000;
/** How long it then shows the Hall of Fame. */
export const ATTRACTOR_RANKINGS_MS = 10_000;
/** How long it plays a demo. */
export const ATTRACTOR_DEMO_MS = 30_000;

/**
 * The attractor's stop and showStartScreen are supplied by the navigation assembly, which adds
 * them to its own ports before it calls this code. Both lead to things that are set later, so they
 * may be kept here but not called during the build.
 */
export type SocialRuntimePorts = HallOfFamePorts &
  CommunityVisitApi &
  Pick<
    GamePorts,
    | 'window'
    | 'document'
    | 'requestFrame'
    | 'cancelFrame'
    | 'rectToBodyRect'
    | 't'
    | 'tLabel'
    | '_languagePreferences'
    | '_attractorStop'
    | '_beginGameplayTransition'
    | '_finishGameplayTransition'
    | '_worldsScreenLauncher'
    | '_isBackActionKey'
    | 'syncVersionLabels'
    | 'showStartScreen'
    | 'blockAssetUrl'
    | 'blockPreviewMarkup'
    | 'brickPreviewMarkup'
    | 'steelPreviewMarkup'
    | 'lavaPreviewMarkup'
  >;

/** What the navigation publishes of it, under the same names, and the Hall of Fame's own timers. */
export type SocialRuntimeComposition = Pick<
  NavigationRuntimeAssembly,
  | 'ATTRACTOR_DEMO_MS'
  | 'ATTRACTOR_MAIN_IDLE_MS'
  | 'ATTRACTOR_RANKINGS_MS'
  | '_alignVolverToChip'
  | '_cancelPendingCommunityOpen'
  | '_closeOnlineDetail'
  | '_communitySlot'
  | '_creditsScreen'
  | '_eloRankingsStore'
  | '_qvLoadingBar'
  | '_rankingCursorController'
  | '_rankingsScreen'
  | '_refreshRankingCursor'
  | '_sharedBackHeaderAlignment'
  | 'closeCredits'
  | 'closeOnlineScreen'
  | 'closeRankings'
  | 'escHtml'
  | 'openCommunityRankings'
  | 'openCredits'
  | 'openOnlineScreen'
  | 'openRankings'
  | 'openRankingsAfterRecord'
  | 'renderWorldScores'
  | 'scheduleRankingsReturnToMenu'
> &
  Pick<RankingsScreen, 'stopRankingsAutoScroll' | 'stopRankingsReturnTimer'>;

/** Everything social outside a game: the community's worlds, the Hall of Fame and the credits. */
export function createSocialRuntimeComposition(api: SocialRuntimePorts): SocialRuntimeComposition {
  const { window, document } = api;

  // The user is asked for at each reading instead of now: _identity is built after the navigation,
  // and who is signed in may change later.
  const player = { storage: pageStore(window, 'localStorage'), getUser: () => api._identity.googleUser };
  // returnToCommunity is hoisted and can be given here, but it uses community and backHeader,
  // which are set further down; the Hall of Fame may call it once this function has finished, not
  // while it is being created. Worlds and campaigns have separate lists of recent ids for the same
  // player.
  const rankings = createHallOfFame(api, {
    recentWorldIds: createCommunityRecentWorlds(player).all,
    recentCampaignIds: createCommunityRecentWorlds({ ...player, campaigns: true }).all,
    loadingBar: () => LOADING_BAR_MARKUP,
    escHtml: escapeMarkup,
    attractorRankingsMs: ATTRACTOR_RANKINGS_MS,
    attractorMainIdleMs: ATTRACTOR_MAIN_IDLE_MS,
    returnToCommunity,
  });
  const { screen } = rankings;

  // blockAssetUrl, tLabel and the preview markups are read from api now and passed without it, so
  // they must exist already and work detached. The language and the translation are looked up at
  // each call and so follow a change of language.
  const credits = installCredits({
    window,
    document,
    language: () => api._languagePreferences.language,
    translate: (key) => api.t(key),
    blockDefinitions: BLOCK_DEFS,
    normalBlockCount: NORMAL_BLOCK_COUNT,
    configuredStandardTypes,
    blockAssetUrl: api.blockAssetUrl,
    blockLabel: api.tLabel,
    blockPreviewMarkup: api.blockPreviewMarkup,
    brickPreviewMarkup: api.brickPreviewMarkup,
    steelPreviewMarkup: api.steelPreviewMarkup,
    lavaPreviewMarkup: api.lavaPreviewMarkup,
    attractorStop: () => api._attractorStop(),
    syncVersionLabels: () => api.syncVersionLabels(),
    isBackActionKey: (event) => api._isBackActionKey(event),
  });
  const { openCredits, closeCredits } = credits;

  // One alignment serves two users: the community gets it as alignBack, and the game exit receives
  // it under the name _alignVolverToChip.
  const backHeader = createSharedBackHeaderAlignment({
    document,
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    rectToBodyRect: (rect) => api.rectToBodyRect(rect),
  });
  // The type is written out because the initializer refers to community itself, and TypeScript
  // can't infer a type from such a circle. The reference to onClose is read when the domain is
  // created, after the const has its value.
  const community: CommunityRuntimeSlot = createCommunityRuntimeSlot({
    // Both modules load side by side, and one failure fails the pair. The order of this array has
    // to match the destructuring in createDomain.
    loadDomain: () =>
      Promise.all([import('../../../community/runtime-domain'), import('./community-visit-ports')]),
    createDomain: ([{ createCommunityRuntimeDomain }, { _communityDomainPorts }]) =>
      createCommunityRuntimeDomain(
        _communityDomainPorts(api, {
          alignBack: backHeader.align,
          onClose: community.onClose,
          openCommunityRankings,
          attractorIdleMs: ATTRACTOR_MAIN_IDLE_MS,
        }),
      ),
    isAvailable: () => api._isOnlineFeatureAvailable(),
    // Takes back the mark that an earlier failure may have left, so a new try starts with the
    // online entry in reach. The function it returns ends the cover and asks for at least 280 ms
    // of visibility, also when the load took just 50.
    coverWait() {
      markOutOfReach(document, 'online', false);
      const cover = api._beginGameplayTransition(api.t('start.modeCommunity'), {
        // Other keys stop at the first half of the condition and do nothing here; a back key calls
        // off both pending opens, not the community's alone.
        onKey: (event) => api._isBackActionKey(event) && cancelPendingOpens(),
      });
      return () => void api._finishGameplayTransition(cover, { minVisibleMs: 280, showReady: false });
    },
    // Besides being logged, a failed load marks the online entry as out of reach; the next attempt
    // takes the mark off again in coverWait.
    logError(error) {
      window.console.error('Community screen failed to load', error);
      markOutOfReach(document, 'online', true);
    },
  });

  /** For whoever opens something else meanwhile: neither of the two screens that load first still comes. */
  function cancelPendingOpens(): void {
    // Both are called off without asking which one is loading, so a caller needn't know.
    community.cancelPending();
    api._worldsScreenLauncher.invalidate();
  }

  /** The world's page is back as the player left it, if it is still the one that is open. */
  function returnToCommunity(worldId: string): void {
    // With world a open, a return for world b ends here and changes nothing, and so does a return
    // when there is no detail state at all.
    if (community.detailState?.worldId !== worldId) return;
    // Undoes the class removal in openCommunityRankings. It has to come before the focus, because
    // an element that isn't displayed can't take it; preventScroll leaves the scroll position
    // alone.
    findStartScreen(document)?.classList.add('online-open');
    backHeader.align();
    document.querySelector<HTMLElement>('#online-body .online-detail-play')?.focus({ preventScroll: true });
  }

  // Published in place of the screen's own openRankings, so that a screen which is still loading
  // can't appear over the rankings afterwards.
  const openRankings: SocialRuntimeComposition['openRankings'] = (options) => {
    cancelPendingOpens();
    return screen.openRankings(options);
  };

  // An empty id returns false before anything on the page changes. A missing or empty name becomes
  // the translated community.unnamed, while a number such as 42 becomes the text "42". True means
  // that the opening was started; its outcome isn't awaited.
  function openCommunityRankings(worldId: string, worldName?: unknown): boolean {
    if (!worldId) return false;
    // The community's screen gives way, and stays as it is.
    findStartScreen(document)?.classList.remove('online-open');
    void openRankings({
      initialMode: 'community',
      communityWorld: { worldId, name: String(worldName || api.t('community.unnamed')) },
    });
    return true;
  }

  return {
    ATTRACTOR_DEMO_MS,
    ATTRACTOR_MAIN_IDLE_MS,
    ATTRACTOR_RANKINGS_MS,

    _communitySlot: community,
    // Gives up the worlds screen alone. cancelPendingOpens would also call off a community open
    // that is already loading, which is the very thing asked for here.
    openOnlineScreen() {
      api._worldsScreenLauncher.invalidate();
      return community.open();
    },
    closeOnlineScreen: community.close,
    _cancelPendingCommunityOpen: cancelPendingOpens,
    _closeOnlineDetail: community.closeDetail,

    _rankingsScreen: screen,
    _eloRankingsStore: rankings.store,
    _rankingCursorController: rankings.cursor,
    _refreshRankingCursor: rankings.refreshCursor,
    renderWorldScores: rankings.renderer.renderWorldScores,
    openRankings,
    openCommunityRankings,
    openRankingsAfterRecord: screen.openRankingsAfterRecord,
    closeRankings: screen.closeRankings,
    scheduleRankingsReturnToMenu: screen.scheduleRankingsReturnToMenu,
    stopRankingsReturnTimer: screen.stopRankingsReturnTimer,
    stopRankingsAutoScroll: screen.stopRankingsAutoScroll,

    _creditsScreen: credits,
    openCredits,
    closeCredits,

    _sharedBackHeaderAlignment: backHeader,
    _alignVolverToChip: backHeader.align,
    _qvLoadingBar: () => LOADING_BAR_MARKUP,
    escHtml: escapeMarkup,
  };
}
