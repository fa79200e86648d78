/*
 * Assembles the bridge through which the lobby of a human player reaches the game. Ready handlers
 * and events are passed on as they are, and the rest is made from the game's actions and session
 * objects. Most of these entries are functions, so the lobby reads the current state at each call
 * rather than the state at creation.
 */
import type {
  GameLobbyBridge,
  LobbyBotTransport,
  LobbyEvents,
  OfferedWorld,
  VersusLobbyRuntimeDeps,
} from './lobby-runtime-types';

/** The lobby knows of its own changes already. */
const FROM_LOBBY = Object.freeze({ save: true, updateLobby: false });

export function onlineLobbyBridge<World extends OfferedWorld>(
  deps: VersusLobbyRuntimeDeps<World>,
  events: LobbyEvents,
  botTransport: LobbyBotTransport | null,
): GameLobbyBridge {
  const { environment, actions, handlers, config, runMode, challengePauseSession: pause } = deps;
  const { window, document } = environment;
  const host = document.getElementById('start-screen');
  // Stops the setup here, because the host element is used by the bridge from the start.
  if (!host) throw new Error('The lobby needs the start screen');

  // Entries written below the two spreads win if a name should occur twice.
  return {
    ...handlers,
    ...events,
    environment,
    host,
    operational: () => !host.classList.contains('splash'),
    // All conditions must hold. A missing notice element counts as hidden, since undefined !==
    // false, and a missing start menu counts as closed.
    mainMenuActive: () =>
      !actions.bootPreloadIsActive() &&
      actions.mainMenuScreenActive() &&
      !handlers.modalActive() &&
      !document.getElementById('start-menu')?.classList.contains('play-modes-open') &&
      document.getElementById('versus-challenge-notice')?.hidden !== false,
    // The attract cycle rests while the banner is visible and begins anew when it goes.
    onFriendsBannerVisibilityChange: (visible) =>
      visible ? actions.stopAttractor() : actions.resetAttractor(),
    authRevision: () => deps.identity.revision,
    language: () => deps.languagePreferences.language,
    onRulePreferencesChange: (rules) => actions.storeRulePreferences(rules, FROM_LOBBY),
    onQuickMessagesChange: (messages, mode) =>
      actions.storeMultiplayerQuickMessages(messages, mode, FROM_LOBBY),
    // Co-op has its own key and version. With version 3 the guide counts as seen at 3 or at 0,
    // with nothing in between.
    controlsGuide(mode) {
      const key = mode === 'coop' ? config.coopControlsIntroKey : config.controlsIntroKey;
      const version = mode === 'coop' ? config.coopControlsIntroVersion : config.controlsIntroVersion;
      return {
        controlsGuideSupported: version,
        controlsGuideSeen: actions.hasSeenHelper(key, version) ? version : 0,
      };
    },
    backHint: () => actions.translate('nav.esc'),
    botTransport,
    botScores: () => botTransport?.scores() ?? {},
    onBotRank: actions.storeLiveRank,
    // Copies each world to add its map image, so the campaign's own records stay unchanged.
    worlds: () =>
      actions
        .campaignMapWorlds()
        .map((world) => ({ ...world, image: actions.worldUiAsset(world, 'map.png') })),
    // Needs a running game, whereas inMatch below already holds when a match mode is set.
    gameplayActive: () => (runMode.versus || runMode.coop) && runMode.running,
    inMatch: () => runMode.versus || runMode.coop,
    onPreaccepted: () => actions.showStartScreen({ playMusic: true }),
    showStartScreen: () => actions.showStartScreen({ playMusic: true }),
    gamepad: () => deps.inputModeSession.source() === 'gamepad',
    physicalKeyboard: () => actions.setControlInputMode('keyboard'),
    onNotificationFocus: (active) => pause.setNoticeFocused(active),
    onChallengeRoomActive(active, challenge) {
      window.dispatchEvent(
        new window.CustomEvent('quorravel:challenge-room', { detail: { active, challenge } }),
      );
      // First: the pause stays when the solo game is put by for a match that starts.
      deps.interruptedGameSession.roomActive(active, challenge);
      pause.setRoomActive(active);
      // Behind the room, the attract cycle would take the presses that are meant for the world picker.
      if (active) {
        actions.leaveAttractor();
        // The room covers the title and takes its keys, and online play only begins behind the title.
        window.enterMainMenuFromSplash?.('challenge');
      }
      // Reached on opening as well as on closing the room.
      actions.resetAttractor();
    },
  };
}
