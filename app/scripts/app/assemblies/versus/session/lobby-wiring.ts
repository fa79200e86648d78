/*
 * Joins the match lobby to the game in both directions. The handlers answer the lobby's questions
 * about the player and the screen and carry its news into the game, the events do the same for the
 * course of a challenge, and `publishLobby` puts the lobby on the window and lets its stream
 * sample the board. In a player's game a waiting lobby comes first, and the online one takes its
 * place once its code has loaded. `connectLobby` ties these together and keeps the few variables
 * that its callbacks share.
 */
import { syncVersusCampaignMapPawns } from '../../../../campaign/map/route/race-pawns';
import type { CommunityMatchContentLoader } from '../../../../community/match-content-loader';
import type { OnlineWorldRun } from '../../../../game/stage/world-run-content';
import { createCardPresses } from '../../../../input/card-presses';
import type { Challenge } from '../../../../rules/wire/challenge';
import { isMenuScreenInFront, LOBBY_OPEN } from '../../../../runtime/start-screen';
import type { BotChallengeLaunch } from '../../../../versus/bots/runner/challenge-launch';
import { type BotRunnerLobby, createBotRunnerLobby } from '../../../../versus/bots/runner/runner-lobby';
import type { VersusLobby } from '../../../../versus/lobby/lobby-types';
import { createWaitingLobby } from '../../../../versus/lobby/waiting-lobby';
import { createVersusLobbyRuntime } from '../../../../versus/match/lobby-runtime/lobby-runtime';
import type {
  BotHostBridge,
  GameLobbyBridge,
  LobbyBotTransport,
  LobbyEvents,
  LobbyHandlers,
  RuntimeEventLinks,
} from '../../../../versus/match/lobby-runtime/lobby-runtime-types';
import type { MatchResultFlow } from '../../../../versus/match/result/result-flow';
import type { VersusMatchExitController } from '../../../../versus/match/session/match-exit';
import { createVersusRuntimeEvents } from '../../../../versus/match/session/runtime-events';
import type { VersusSessionAssemblyPorts } from '../../../ports/versus-session';
import { botTransportOnDemand } from './bot-wiring';
import { createMakeWay } from './make-way';
import type { OnlineLobby } from './online-lobby';
import type { SessionParts } from './session-parts';

/**
 * These parts must be finished before `connectLobby` runs, because some of their methods are read
 * while the handlers are put together and not when an event comes.
 */
interface LobbyParts extends SessionParts {
  botLaunch: BotChallengeLaunch;
  matchExit: VersusMatchExitController;
  resultFlow: MatchResultFlow;
}

export interface ConnectedLobby {
  /** Null in a bot's own game. */
  botTransport: LobbyBotTransport | null;
  invitationAudioUnlock: { release(): void };
  loadCommunityContent(challenge: Challenge): Promise<OnlineWorldRun>;
}

const CONTROLS_GUIDES = {
  controlsIntroKey: 'controlsIntroVersus',
  controlsIntroVersion: 1,
  coopControlsIntroKey: 'controlsIntroCoop',
  coopControlsIntroVersion: 2,
};

/**
 * Calls into `api` are wrapped so that the port is looked up at the moment of the event. The
 * methods taken from `parts` are bound to nothing here, so they must work without their `this`.
 */
const lobbyHandlers = (api: VersusSessionAssemblyPorts, parts: LobbyParts): LobbyHandlers => ({
  user: () => api._identity.googleUser,
  displayName: () => api._profilePublicName(),
  // Gives a number in every case: a rating stored as '1200' becomes 1200, while a missing profile
  // or a text that is no number yields NaN and so 0.
  profileElo: () => Number(api._profileStateSession.state?.profile?.elo) || 0,
  authenticated: () => api._isVersusOnlineAuthenticated(),
  accountState: () => api._authDomain.online.state,
  authenticate: (returnFocus) => api._authenticateVersusSession(returnFocus),
  onAuthRejected: () => api._invalidateVersusOnlineSession(),
  onIncomingCountChange: (count) => api._setPendingFriendRequestCount(count),
  activity: () => api._socialPresenceActivity(),
  rulePreferences: () => api._readVersusRulePreferences(),
  quickMessages: (mode) => api._readMultiplayerQuickMessages(mode),

  isPressUsed: createCardPresses(api),
  keyboardActive: () => api._virtualKeyboardState.active,
  modalActive: () => api._hasBlockingOverlayOpen(),
  openKeyboard: (field) => api._openVirtualKeyboard(field),
  releaseFocusWithin: (root) => api._editorGamepadModal.clearFocusedWithin(root),
  navigate: () => api.playCampaignPracticeAdvanceSound(),
  confirm: () => api.playMenuConfirmSound(),
  ruleSelect: () => api.playMenuRuleSelectionSound(),
  onChallengeRulesUpdated: () => api.playCampaignPracticeAdvanceSound(),
  onInvitationReceived: () => api.playVersusInvitationSound(),
  playDeathSound: () => api.playSkullDeathSound(),

  onOpponentBoard: (sample, card) => api._setVersusOpponentBoard(sample, card),
  onOpponentIntel: (intel, card) => api._setVersusOpponentIntel(intel, card),
  onAttack: (attack, context) => api._receiveVersusAttack(attack, context),
  onAttackResult: (result, context) => api._receiveVersusAttackResult(result, context),
  onAttackNotice: (notice) => api._showVersusOpponentAttackNotice(notice),
  onQuickMessage: (packet) => api._showVersusQuickMessageBubble(packet),
  onConnectionState: parts.connectionGuard.handleConnectionState,
  // The last words of a match stay over its result.
  onMatchEliminated: (challenge) => parts.matchExit.stop({ preserveQuickMessages: Boolean(challenge) }),
  onMatchResult: parts.resultFlow.result,
  onMatchExit: parts.resultFlow.exit,
});

/**
 * `links` is spread first, so an entry below replaces a link of the same name.
 */
const lobbyEvents = (
  api: VersusSessionAssemblyPorts,
  parts: LobbyParts,
  links: RuntimeEventLinks,
): LobbyEvents =>
  createVersusRuntimeEvents({
    ...links,
    window: api.window,
    document: api.document,
    console,
    apiBase: api.EDITOR_API,
    fetch: (url, options) => api._editorFetch(url, options),
    // A match that never began is left like any other: back to the solo game, the room or the menu.
    restoreInterruptedGame(challenge) {
      // Stops without `preserveQuickMessages`, unlike an elimination, and before `exit`, so the
      // way out starts from a match that has ended.
      parts.matchExit.stop();
      parts.resultFlow.exit(challenge);
    },
    makeWay: createMakeWay(api, parts.keepForMenu),
    launchWorld: parts.worldLaunch.launch,
    prepareWorldUi: parts.worldLaunch.prepare,
    syncConnectionGuard: parts.connectionGuard.sync,
    syncControlsGuide: parts.controlsGuide.sync,
    receiveRankUpdate: (packet) => api._receiveVersusRankUpdate(packet),
    cacheCoopMissionCards: (challenge) => api._cacheCoopMissionPlayerCards(challenge),
    syncMissionAssigneeBadges: () => api._syncMissionAssigneeBadges(),
    renderOpponentAvatars: (challenge) => api._renderVersusOpponentAvatars(challenge),
    renderOpponentStats: () => api._renderVersusOpponentStats(),
    updateRankDisplay: () => api._updateRankDisplay(),
    syncLevelAdvance: (challenge) => api._syncVersusLevelAdvance(challenge),
    // The user's id is asked for at each sync, so a change of account is followed.
    syncMapPawns: (challenge) => syncVersusCampaignMapPawns(api.document, challenge, links.currentUserId()),
    stopAttractor: () => api._attractorStop(),
    resetAttractor: () => api._attractorReset(),
    playMenuConfirmSound: () => api.playMenuConfirmSound(),
    focusMenuAfterReturn: () => api.StartCarousel.focusMenuAfterReturn(),
    backInMenu: parts.interrupted.backInMenu,
  });

/** From here on the game finds this lobby, and the lobby's stream samples this game. */
function publishLobby(api: VersusSessionAssemblyPorts, lobby: Partial<VersusLobby> | BotRunnerLobby): void {
  api.window.QuorravelVersusLobby = lobby;
  // A partial lobby may have no stream; then it is merely put on the window.
  lobby.stream?.setCapture((now) => api._captureVersusBoard(now));
  lobby.stream?.setCaptureIntel(() => api._captureVersusIntel());
  lobby.stream?.setCaptureRank(() => api._captureVersusRank());
  // Not every stream takes a summary, hence the second question mark.
  lobby.stream?.setCaptureSummary?.(() => api._captureVersusBotSummary());
}

export function connectLobby(api: VersusSessionAssemblyPorts, parts: LobbyParts): ConnectedLobby {
  // Stays null until the online lobby has been created; the transport and the audio unlock below
  // look here at each use.
  let online: OnlineLobby | null = null;
  let content: CommunityMatchContentLoader | undefined;
  // Set when the runtime asks for a bot transport and needed only later, when the online lobby is
  // created.
  let hostBridge: BotHostBridge | undefined;
  // Openers of what the lobby closed, held until the start screen is shown. They are taken out
  // with `splice(0)`, so the next visit doesn't pass the same ones on again.
  const closed: (() => unknown)[] = [];
  // Clearing reports twice, once for an open screen and once for a record put aside, and either
  // may be null. The check keeps the nulls out, so one clearing adds from none to two openers.
  const clearForLobby = createMakeWay(api, (open) => open && closed.push(open), { forLobby: true });

  const lobbyOnDemand = (bridge: GameLobbyBridge) =>
    createWaitingLobby({
      isSignedIn: () => bridge.user() !== null,
      // The code is fetched when the waiting lobby calls this. `loadCommunityContent` imports the
      // same module, and whichever comes second gets the one already loaded.
      load: () => import('./online-lobby'),
      create({ createOnlineLobby }) {
        // Assigned before publishing, so whoever finds the new lobby on the window can already
        // reach its bot transport.
        online = createOnlineLobby(api, bridge, hostBridge);
        publishLobby(api, online.lobby);
        return online.lobby;
      },
      onError: (error) => console.error('Versus lobby failed to load', error),
    });

  const { botTransport, lobby } = createVersusLobbyRuntime(
    {
      environment: api,
      botRunnerMode: api._botRunnerMode,
      identity: api._identity,
      languagePreferences: api._languagePreferences,
      runMode: api._runMode,
      inputModeSession: api._inputModeSession,
      challengePauseSession: parts.pause,
      interruptedGameSession: parts.interrupted,
      opponentReveal: api._versusOpponentReveal,
      config: CONTROLS_GUIDES,
      handlers: lobbyHandlers(api, parts),
      actions: {
        storeLiveRank: (playerId, rank) => api._storeVersusLiveRank(playerId, rank),
        onBotRunnerChallenge: parts.botLaunch.handle,
        bootPreloadIsActive: () => api._bootPreloadIsActive(),
        mainMenuScreenActive: () => api._isMainMenuScreenActive(),
        stopAttractor: () => api._attractorStop(),
        resetAttractor: () => api._attractorReset(),
        leaveAttractor: () => api._menuAttractor.returnAfterLogin(),
        storeRulePreferences: (rules, options) => api._storeVersusRulePreferences(rules, options),
        storeMultiplayerQuickMessages: (messages, mode, options) =>
          api._storeMultiplayerQuickMessages(messages, mode, options),
        hasSeenHelper: (key, version) => api._hasSeenHelper(key, version),
        translate: (key) => api.t(key),
        campaignMapWorlds: () => api.getCampaignMapWorlds(),
        worldUiAsset: (world, file) => api.worldUiAsset(world, file),
        // Three steps in a fixed order: clear the screen if the menu isn't in front already, show
        // the start screen, then hand the openers over. With nothing to clear, `closed` is empty
        // and the last step does nothing.
        showStartScreen(options) {
          if (!isMenuScreenInFront(api.document, LOBBY_OPEN)) clearForLobby();
          api.showStartScreen(options);
          // What they hold waits until the player is back from the lobby.
          for (const open of closed.splice(0)) parts.keepForMenu(open);
        },
        setControlInputMode: (mode) => api._setControlInputMode(mode),
      },
    },
    {
      createBotTransport(bridge) {
        hostBridge = bridge;
        return botTransportOnDemand(() => online?.botTransport);
      },
      createEvents: (links) => lobbyEvents(api, parts, links),
      createLobby: (bridge): Partial<VersusLobby> | BotRunnerLobby => lobbyOnDemand(bridge),
      createRunnerLobby: (bridge) => createBotRunnerLobby({ ...bridge, environment: api }),
    },
  );
  // Comes before the publication in `create`, which has to wait for an import and so can't run
  // during this synchronous call. The other way round, the waiting lobby would push the online one
  // off the window.
  publishLobby(api, lobby);

  return {
    botTransport,
    invitationAudioUnlock: { release: () => online?.invitationAudioUnlock.release() },
    // The loader is kept and reused by later calls. If the import fails, the promise rejects and
    // `content` stays unset, so the next call tries again.
    async loadCommunityContent(challenge) {
      // A bot's game has no online lobby, and plays the community's worlds too.
      content ??= (await import('./online-lobby')).createMatchContentLoader(api);
      return content.load(challenge);
    },
  };
}
