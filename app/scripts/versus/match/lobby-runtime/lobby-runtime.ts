import { botHostBridge, botRunnerBridge } from './bot-bridges';
import type {
  LobbyBotTransport,
  LobbyEvents,
  LobbyRuntimeMakers,
  OfferedWorld,
  VersusLobbyRuntimeDeps,
} from './lobby-runtime-types';
import { onlineLobbyBridge } from './online-lobby-bridge';

/** The long-lived objects of online play in one game. */
export interface VersusLobbyRuntime<Lobby, Transport> {
  /** Null in a bot's own game. */
  readonly botTransport: Transport | null;
  readonly events: LobbyEvents;
  /** A bot's has no screen, and talks to the match's host instead of the service. */
  readonly lobby: Lobby;
}

export function createVersusLobbyRuntime<
  Lobby,
  Transport extends LobbyBotTransport,
  World extends OfferedWorld,
>(
  deps: VersusLobbyRuntimeDeps<World>,
  makers: LobbyRuntimeMakers<Lobby, Transport>,
): VersusLobbyRuntime<Lobby, Transport> {
  const botTransport = deps.botRunnerMode ? null : makers.createBotTransport(botHostBridge(deps));
  const events = makers.createEvents({
    detachInterruptedGame: () => deps.interruptedGameSession.detach(),
    updateBotOpponentRank: (playerId, rank) => botTransport?.updateOpponentRank(playerId, rank),
    updateBotTransport: (challenge) => botTransport?.update(challenge),
    currentUserId: () => deps.identity.googleUser?.sub,
  });
  const lobby = deps.botRunnerMode
    ? makers.createRunnerLobby(botRunnerBridge(deps))
    : makers.createLobby(onlineLobbyBridge(deps, events, botTransport));
  return { botTransport, events, lobby };
}
