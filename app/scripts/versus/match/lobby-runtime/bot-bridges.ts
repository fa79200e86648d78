/*
 * Builds the two ends of bot play: one bridge ties the bots' transport to the host's lobby and
 * game, the other ties a bot's own game to the parent window. Both mostly forward calls, and the
 * host's side answers false when the lobby or the wanted method isn't there.
 */
import type {
  BotHostBridge,
  BotRunnerBridge,
  OfferedWorld,
  VersusLobbyRuntimeDeps,
} from './lobby-runtime-types';

/** The transport is older than the lobby, so it looks the lobby up for every call. */
export function botHostBridge<World extends OfferedWorld>(
  deps: VersusLobbyRuntimeDeps<World>,
): BotHostBridge {
  const { environment, identity, runMode, actions, handlers } = deps;
  const lobby = () => environment.window.QuorravelVersusLobby;
  return {
    ownerId: () => identity.googleUser?.sub,
    connected: () => lobby()?.realtimeConnected?.() ?? false,
    send: (message) => lobby()?.sendRealtime?.(message) ?? false,
    // Falls back to the local clock until the lobby has its challenges.
    serverNow: () => lobby()?.challenges?.serverNow() ?? Date.now(),
    isMatchShown: () => runMode.versus && runMode.running,
    onFrame: (...frame) => lobby()?.stream?.receiveBotFrame?.(...frame) ?? false,
    onRank: actions.storeLiveRank,
    onAttack: (botId, attack) => lobby()?.stream?.receiveBotAttack?.(botId, attack) ?? false,
    onAttackResult: (botId, result) => lobby()?.stream?.receiveBotAttackResult?.(botId, result) ?? false,
    onAttackNotice: handlers.onAttackNotice,
    onQuickMessage: (packet) => lobby()?.receiveBotQuickMessage?.(packet) ?? false,
    // Awaited before the fallback, since a promise is never nullish and ?? would otherwise not see
    // a missing answer inside it.
    onAction: async (...action) => (await lobby()?.challenges?.botAction?.(...action)) ?? false,
  };
}

export function botRunnerBridge<World extends OfferedWorld>(
  deps: VersusLobbyRuntimeDeps<World>,
): BotRunnerBridge {
  const { environment, opponentReveal, actions, handlers } = deps;
  const { window, parent, location } = environment;
  return {
    channel: {
      send(packet) {
        parent.postMessage(packet, location.origin === 'null' ? '*' : location.origin);
        return true;
      },
      subscribe(receive) {
        const listener = ({ source, origin, data }: MessageEvent) => {
          // Other frames and scripts can post to this window too, so a packet must come from the
          // parent and from the same origin.
          if (source === parent && origin === location.origin) receive(data);
        };
        window.addEventListener('message', listener);
        // Removal needs the very same listener function, so it is kept in this closure.
        return () => window.removeEventListener('message', listener);
      },
    },
    onChallenge: actions.onBotRunnerChallenge,
    // Hidden cards and items become empty lists, so the receiver still finds both fields.
    filterIntel: (intel) => ({
      ...intel,
      cards: opponentReveal.active('vs_reveal_cards') ? intel.cards : [],
      items: opponentReveal.active('vs_reveal_items') ? intel.items : [],
    }),
    // The arguments change places here: the lobby tells the rank first, the store takes the player
    // first.
    onRank: (rank, playerId) => actions.storeLiveRank(playerId, rank),
    onAttack: handlers.onAttack,
    onAttackResult: handlers.onAttackResult,
  };
}
