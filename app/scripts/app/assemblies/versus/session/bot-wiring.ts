/*
 * Wires the two ends of a bot's match. `createBotLaunch` lists what the launch of a challenge may
 * do to the game in which the bot plays. `botTransportOnDemand` serves the other side, standing in
 * for a transport whose code arrives later and passing calls on to it.
 */
import { versusBot } from '../../../../rules/versus/versus-bots';
import { createDeferredDomainCalls } from '../../../../runtime/deferred-domain-calls';
import {
  type BotChallengeLaunch,
  createBotChallengeLaunch,
} from '../../../../versus/bots/runner/challenge-launch';
import type { LobbyBotTransport } from '../../../../versus/match/lobby-runtime/lobby-runtime-types';
import type { VersusWorldLaunchController } from '../../../../versus/match/session/world-launch';
import type { VersusSessionAssemblyPorts } from '../../../ports/versus-session';

/** In a bot's own game: how the host's snapshots become its identity, its skill and its world. */
export const createBotLaunch = (
  api: VersusSessionAssemblyPorts,
  worldLaunch: VersusWorldLaunchController,
): BotChallengeLaunch =>
  createBotChallengeLaunch({
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    profileForBot: versusBot,
    // The bot takes the place of the signed-in player, so code that asks for `googleUser?.sub`
    // gets the bot's id without knowing that it is one.
    setIdentity({ id, name, avatar }) {
      api._identity.googleUser = { sub: id, name, picture: avatar, provider: 'bot' };
    },
    setSkill: (level) => api._setAdminBotLevel(level),
    setActiveChallenge(challenge) {
      api.window.QuorravelActiveChallenge = challenge;
    },
    renderOpponents: (challenge) => api._renderVersusOpponentAvatars(challenge),
    syncLevelAdvance: (challenge) => api._syncVersusLevelAdvance(challenge),
    isBooting: () => api._bootPreloadIsActive(),
    prepareWorldUi: worldLaunch.prepare,
    launchWorld: worldLaunch.launch,
    setBotMode: (active) => api._setAdminBotMode(active, { announce: false }),
    reportError: (text, error) => console.error(text, error),
  });

const LOBBY_CALLS = [
  'update',
  'updateOpponentRank',
  'scores',
  'handleNetworkMessage',
  'observe',
  'authoritative',
  'active',
  'sendAttack',
  'sendAttackResult',
  'needsLocalState',
  'sendLocalState',
] as const;

/** The transport's code comes with the lobby's. Until then all that anybody may want is to close it. */
export function botTransportOnDemand(loaded: () => LobbyBotTransport | undefined): LobbyBotTransport {
  // Passed on as a function and not called here, so the transport is looked up when it is used. A
  // call that comes too early throws instead of vanishing, so a lost attack can't go unnoticed.
  function transport(): LobbyBotTransport {
    const current = loaded();
    if (!current) throw new Error('The bot transport is not loaded');
    return current;
  }
  // `close` goes round the lookup that throws: with nothing loaded it simply returns.
  return { ...createDeferredDomainCalls(transport, LOBBY_CALLS), close: () => loaded()?.close() };
}
