/** What the application gives to one visit of the community's screen. Loaded with that screen. */
import { communityContentSelection } from '../../../community/match-content';
import {
  type CommunityActions,
  type CommunityEnvironment,
  type CommunityRuntimePorts,
  createCommunityRuntimePorts,
} from '../../../community/visit-ports';
import { findStartScreen } from '../../../menu/child-screens';
import { publishedLobby } from '../../../runtime/lobby-window';
import type { LobbyOpenOptions } from '../../../versus/lobby/lobby-types';
import type { GamePorts } from '../../ports/game-ports';

/**
 * Names exactly the game ports a visit may use. Reaching for another one below fails to compile
 * until it is added to this list, which keeps the dependency visible.
 */
export type CommunityVisitApi = CommunityEnvironment &
  Pick<
    GamePorts,
    | 'EDITOR_API'
    | 'HS_API'
    | 'STATS_API'
    | '_attractorReset'
    | '_attractorSchedule'
    | '_attractorStop'
    | '_attractorTick'
    | '_authenticateVersusSession'
    | '_cacheUserState'
    | '_cancelGameplayTransition'
    | '_clampEditorCols'
    | '_editorFetch'
    | '_fetchCommunityRatingEligibility'
    | '_hasPlayedCommunityWorld'
    | '_identity'
    | '_isOnlineFeatureAvailable'
    | '_launchPreparedGameplay'
    | '_levelDisplayName'
    | '_loadCachedUserState'
    | '_loadPublicProfileMap'
    | '_loadUserStateFromServer'
    | '_profileStateSession'
    | '_savePendingRating'
    | '_worldRunContent'
    | 'applyI18n'
    | 'cancelPracticeUpgradesDialog'
    | 'closeInventoryScreen'
    | 'communityAssetUrl'
    | 'communityBackgroundUrl'
    | 'communityMapUrl'
    | 'getAudioCtx'
    | 'levelSketchMarkup'
    | 'localizedContentText'
    | 'openCampaignWorldsScreen'
    | 'openRatingModal'
    | 'playCampaignPracticeAdvanceSound'
    | 'playMenuConfirmSound'
    | 'showPracticeUpgradesDialog'
    | 't'
  >;

/**
 * Callbacks that belong to the surrounding screen and not to the game, which is why they arrive
 * apart from the api.
 */
export interface CommunityVisitShell
  extends Pick<CommunityActions, 'alignBack' | 'onClose' | 'openCommunityRankings'> {
  /**
   * Ends up in the config, while the other members go into the actions.
   */
  attractorIdleMs: number;
}

/**
 * Translates the game's port names into those the community code uses, and adds openCooperative,
 * the one action with logic of its own here. Taking attractorIdleMs out by destructuring leaves in
 * shell just what may be spread into the actions.
 */
export function _communityDomainPorts(
  api: CommunityVisitApi,
  { attractorIdleMs, ...shell }: CommunityVisitShell,
): CommunityRuntimePorts {
  const { window, document } = api;

  // Searches at each use, as the start screen may be replaced or absent. When absent, the optional
  // calls below simply do nothing.
  const screenClasses = () => findStartScreen(document)?.classList;

  /** The lobby covers the screen, which stays as it is beneath. */
  function openLobby(options: LobbyOpenOptions, button: HTMLElement | null | undefined): boolean {
    // With no published lobby, or one without open, this is undefined and counts as not opened.
    const opened = publishedLobby(window)?.open?.({
      ...options,
      // Stands after the spread, so it takes the place of an onClose in the options. The class
      // returns before alignBack runs, which thus works on the screen as it is shown again. The
      // button may have left the page meanwhile, so focus goes back only if it is still connected,
      // and without scrolling the list away.
      onClose() {
        screenClasses()?.add('online-open');
        shell.alignBack();
        if (button?.isConnected) button.focus({ preventScroll: true });
      },
    });
    // Removed only on success. After a failed attempt the class stays, and openCooperative relies
    // on it to tell that the screen is still showing.
    if (opened) screenClasses()?.remove('online-open');
    return opened === true;
  }

  /** A guest is asked to sign in first, as in the menu. */
  const openCooperative: CommunityActions['openCooperative'] = async (type, entry, button, mode = 'coop') => {
    api.playMenuConfirmSound();
    // Built once and used for both attempts, so signing in does not change the chosen content or
    // mode.
    const options = { mode, content: communityContentSelection(type, entry) };
    // Succeeds at once when the lobby can open; only a false result leads on to the sign-in.
    if (openLobby(options, button)) return true;
    // A rejected sign-in is treated like a refusal, so the caller gets false and no exception from
    // it.
    const isAccepted = await api._authenticateVersusSession(button).catch(() => false);
    // The user may have left the screen while signing in, hence the second look at the class.
    // Accepted but with the class gone gives false and opens nothing; accepted with the class
    // present tries the lobby once more, and that outcome is the answer.
    return isAccepted && screenClasses()?.contains('online-open') === true && openLobby(options, button);
  };

  // Api members are read now and passed without a wrapper, so they must work when called apart
  // from the api, and a member exchanged later is not noticed by this visit.
  return createCommunityRuntimePorts({
    environment: {
      window,
      document,
      fetch: api.fetch,
      startTimeout: api.startTimeout,
      cancelTimeout: api.cancelTimeout,
      requestFrame: api.requestFrame,
      cancelFrame: api.cancelFrame,
      enqueueMicrotask: api.enqueueMicrotask,
      rectToBodyRect: api.rectToBodyRect,
      clientToBodyPoint: api.clientToBodyPoint,
    },
    identity: api._identity,
    profileStateSession: api._profileStateSession,
    config: { ratingsApi: api.HS_API, statsApi: api.STATS_API, editorApi: api.EDITOR_API, attractorIdleMs },
    actions: {
      ...shell,
      openCooperative,
      translate: api.t,
      applyI18n: api.applyI18n,
      localizedContentText: api.localizedContentText,
      levelDisplayName: api._levelDisplayName,
      levelSketchMarkup: api.levelSketchMarkup,
      clampEditorCols: api._clampEditorCols,
      communityMapUrl: api.communityMapUrl,
      communityAssetUrl: api.communityAssetUrl,
      communityBackgroundUrl: api.communityBackgroundUrl,
      playConfirm: api.playMenuConfirmSound,
      playAdvance: api.playCampaignPracticeAdvanceSound,
      isOnlineAvailable: api._isOnlineFeatureAvailable,
      fetchUser: api._editorFetch,
      loadCachedUserState: api._loadCachedUserState,
      cacheUserState: api._cacheUserState,
      loadUserStateFromServer: api._loadUserStateFromServer,
      loadPublicProfileMap: api._loadPublicProfileMap,
      getAudioCtx: api.getAudioCtx,
      launchGameplay: api._launchPreparedGameplay,
      worldRunContent: api._worldRunContent,
      openCampaignMap: api.openCampaignWorldsScreen,
      cancelGameplayTransition: api._cancelGameplayTransition,
      showPracticeUpgrades: api.showPracticeUpgradesDialog,
      cancelPracticeUpgrades: api.cancelPracticeUpgradesDialog,
      fetchCommunityRatingEligibility: api._fetchCommunityRatingEligibility,
      hasPlayedCommunityWorld: api._hasPlayedCommunityWorld,
      savePendingRating: api._savePendingRating,
      openRatingModal: api.openRatingModal,
      onActivity: api._attractorReset,
      stopAttractor: api._attractorStop,
      scheduleAttractor: api._attractorSchedule,
      attractorTick: api._attractorTick,
      closeInventory: api.closeInventoryScreen,
    },
  });
}
