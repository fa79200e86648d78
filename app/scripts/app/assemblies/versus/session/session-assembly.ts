/*
 * Wires together the pause, the interrupted solo game, the connection guard, the world launch, the
 * match exit, the result flow and the lobby, and then brings the session online. The pieces reach
 * each other through closures, and several of these refer to constants assigned further down. They
 * work only when called after the composition has got that far; called during construction, they
 * would throw. Ending a match runs from the result flow to the match exit's stop, then back to the
 * menu or to the interrupted game.
 */
import { createVersusInterruptedFieldRegistry } from '../../../../game/outcome/solo-save/interrupted-game-fields';
import { isJackpotUnderWay } from '../../../../game/rewards/jackpot-runtime-state';
import {
  activeChallenge,
  forgetMatch,
  lobbyChallenges,
  publishedLobby,
} from '../../../../runtime/lobby-window';
import { isMenuScreenInFront, isStartScreenShown, LOBBY_OPEN } from '../../../../runtime/start-screen';
import { createChallengePauseSession } from '../../../../versus/challenges/challenge-pause-session';
import { createInterruptedGameComposition } from '../../../../versus/interrupted/composition';
import {
  createVersusConnectionGuard,
  VERSUS_CONNECTION_LOSS_GRACE_MS,
} from '../../../../versus/match/connection-guard';
import { createVersusControlsGuideController } from '../../../../versus/match/controls-guide';
import { createMatchResultFlow } from '../../../../versus/match/result/result-flow';
import { createVersusWorldLaunchController } from '../../../../versus/match/session/world-launch';
import type { VersusSessionAssembly, VersusSessionAssemblyPorts } from '../../../ports/versus-session';
import { restoreCardTextures } from '../../flow/solo-resume-composition';
import { createBotLaunch } from './bot-wiring';
import { connectLobby } from './lobby-wiring';
import { createMatchStop } from './match-stop';
import { openScreenAgain } from './open-screen';

/** What lives between the online lobby and the running game. A callback may name what is made further down. */
export function createVersusSessionRuntimeComposition(
  api: VersusSessionAssemblyPorts,
): VersusSessionAssembly {
  const { window, _runMode: runMode } = api;
  // Read anew at every call, like the challenge and the match below, because sign-in and lobby can
  // change after the composition is built.
  const ownPlayerId = () => api._identity.googleUser?.sub;
  const challenge = () => activeChallenge(window);
  const match = () => lobbyChallenges(window)?.match;

  const pause = createChallengePauseSession({
    mode: runMode,
    // A jackpot counts as running although `running` may be false by then, so a challenge can
    // pause it too.
    isRunning: () => runMode.running || isJackpotUnderWay(api._jackpotRuntimeState),
    showPause: () => api.showPauseMenu({ source: 'versus_challenge' }),
    hidePause() {
      // Nobody there to play: the menu then waits for the player.
      if (!api._appFocusSession.isAway()) api.hidePauseMenu();
    },
    // Both conditions are needed: the starting flag without a snapshot has no solo game to refer
    // to.
    interruptedGameStarting: () => interrupted.starting && interrupted.snapshot !== null,
  });

  const fields = createVersusInterruptedFieldRegistry(api);
  const interrupted = createInterruptedGameComposition(api, {
    fields,
    restoreCardTextures: () => restoreCardTextures(api),
    clearPausedGame: pause.clearPausedGame,
    console,
  });

  // Registers a screen to be opened after the return to the menu. Null returns at once and leaves
  // an earlier registration as it was. The opener runs one microtask after the menu is reported,
  // when the code that shows it has finished. If the lobby is in front, the same opener is
  // registered again for the next return; if the start screen isn't shown either, it is dropped.
  function keepForMenu(open: (() => unknown) | null): void {
    if (!open) return;
    // The menu comes first. The page may also be ending.
    const openInMenu = () =>
      api.enqueueMicrotask(() => {
        // A host is back in the room, and comes to the menu from there.
        if (isMenuScreenInFront(api.document, LOBBY_OPEN)) keepForMenu(open);
        else if (isStartScreenShown(api.document)) void open();
      });
    interrupted.keepForMenu(openInMenu);
  }

  const connectionGuard = createVersusConnectionGuard({
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    graceMs: VERSUS_CONNECTION_LOSS_GRACE_MS,
    activeChallenge: challenge,
    ownPlayerId,
    // Co-op is included, so losing the connection counts there as it does in a race.
    isVersusMode: () => runMode.versus || runMode.coop,
    // The strict comparison turns a missing lobby, or one without `connected`, into "not
    // connected" instead of undefined.
    isConnected: () => publishedLobby(window)?.connected?.() === true,
    eliminateForfeit: () => match()?.eliminate('forfeit', 'disconnect'),
  });

  const controlsGuide = createVersusControlsGuideController({
    show: (options) => api._showControlsIntro(options),
    active: () => api._controlsIntro.active(),
    mode: () => api._controlsIntro.mode(),
    close: (options) => api._closeControlsIntro(options),
  });

  const worldLaunch = createVersusWorldLaunchController({
    loadCommunityContent: (started) => online.loadCommunityContent(started),
    deathmatchWorldRef: api.DEATHMATCH_WORLD_REF,
    getCampaignWorlds: () => api.getCampaignMapWorlds(),
    activeChallenge: challenge,
    preloadWorldUiAssets: (world) => api.preloadWorldUiAssets(world),
    prepareWorldUiForDisplay: (world) => api.prepareWorldUiForDisplay(world),
    campaignWorldStartGlobalLevel: (worlds, worldId) => api.campaignWorldStartGlobalLevel(worlds, worldId),
    // The lobby is told that a game is starting, which sets this closing apart from one by the
    // player.
    closeLobby: () => publishedLobby(window)?.close?.({ startingGame: true }),
    cacheCoopMissionPlayerCards: (started) => api._cacheCoopMissionPlayerCards(started),
    ownPlayerId,
    launchPreparedGameplay: (request) => api._launchPreparedGameplay(request),
    warn: (message, error) => console.warn(message, error),
  });

  const botLaunch = createBotLaunch(api, worldLaunch);

  // The order of construction matters from here on: the match exit needs the bot launch's
  // `cancel`, the result flow needs the exit's `stop`, and the lobby needs all of them.
  const parts = { pause, interrupted, connectionGuard, controlsGuide, worldLaunch, keepForMenu };
  const matchExit = createMatchStop(api, { ...parts, cancelBotLaunch: botLaunch.cancel });

  const resultFlow = createMatchResultFlow({
    // `online` is assigned below, which is fine because this runs only at the end of a match. The
    // transport may be missing.
    closeBotTransport: () => online.botTransport?.close(),
    clearConnectionLossTimer: connectionGuard.clear,
    activeChallenge: challenge,
    stopMatchRuntime: matchExit.stop,
    isCoopLost: () => api._coopSessionState.gameOverActive,
    leaveCoopMatch: () => match()?.leave({ notify: false }),
    clearActiveChallenge: () => forgetMatch(window),
    showStartScreen() {
      // Before its first world, the match has closed nothing yet.
      keepForMenu(openScreenAgain(api));
      // Comes after `openScreenAgain`, which reads the start screen's present classes. Showing the
      // menu first could change what it finds.
      api.showStartScreen();
    },
    openLobby: (mode, content) => publishedLobby(window)?.open?.({ mode, content }),
    emitFinished: (detail) =>
      window.dispatchEvent(new api.PageCustomEvent('quorravel:match-finished', { detail })),
    ownPlayerId,
    profileState: () => api._profileStateSession.state,
    saveProfileState(state) {
      // The session state is replaced before it is cached, so code that runs during the caching
      // already reads the new profile.
      api._profileStateSession.state = state;
      api._cacheUserState(state);
    },
    updateSettingsPanel: () => api.updateSettingsSessionPanel(),
    steamAchievement: (id) => api._steamAchievement(id),
    playVictory: () => api.ZUZeziz.victory(),
    restoreInterruptedGame: (ended) => interrupted.restore(ended),
  });

  const online = connectLobby(api, { ...parts, botLaunch, matchExit, resultFlow });

  return {
    _interruptedGameFields: fields,
    _challengePauseSession: pause,
    _leaveMatch(goOn) {
      // Stopping comes first because the result flow can bring the interrupted solo game back, and
      // the clean-up must not reach into that game. The null stands where a match result would.
      matchExit.stop();
      resultFlow.leave(null, goOn);
    },
    _syncChallengePause: pause.sync,
    _versusBotTransport: online.botTransport,
    _versusInterruptedGameSession: interrupted,
    _versusInvitationAudioUnlock: online.invitationAudioUnlock,
    _versusWorldLaunch: worldLaunch,
  };
}

/** The last of the game's parts to be built, and so the one that takes it online. */
export function createVersusSessionAssembly(api: VersusSessionAssemblyPorts): VersusSessionAssembly {
  const session = createVersusSessionRuntimeComposition(api);
  // Looked up after the composition, since that is where the lobby gets connected. With no lobby
  // published the call is skipped.
  void publishedLobby(api.window)?.syncSession?.(true);
  api._updateCampaignEditorBtn();
  // Only an explicit false counts as offline, so a browser that doesn't report `onLine` is taken
  // to be online.
  api._setNetworkAvailable(api.navigator.onLine !== false);
  // A failed upload is ignored here, so it neither stops the start nor shows up as an unhandled
  // rejection.
  if (api._isOnlineFeatureAvailable()) api._syncPendingHighscores().catch(() => {});
  return session;
}
