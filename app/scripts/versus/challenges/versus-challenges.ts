/*
 * Wires the match, the worlds, the level for lobby rules and the piece choice into the challenge
 * service as plain functions. The document and the store are taken from the bridge's environment
 * once, at creation, and the piece functions close over them.
 */
import {
  nextPlayerPiece,
  playerHasGold,
  rememberedPlayerPiece,
  rememberPlayerPiece,
} from '../../rules/versus/piece-choice';
import { competitiveLevelForLobbyRules } from '../lobby/rules/competitive-presets';
import { createPlayerPieceSelector, reconcilePlayerPieceSelectors } from '../lobby/rules/piece-selector';
import { createVersusMatch } from '../match/session/versus-match';
import { createVersusWorlds } from '../world-picker/versus-worlds';
import { createChallengeService } from './challenge-service';
import type { ChallengeBridge, VersusChallenges } from './challenge-types';

export function createVersusChallenges(bridge: ChallengeBridge): VersusChallenges {
  const { document, persistentStore } = bridge.environment;
  return createChallengeService(bridge, {
    createMatch: createVersusMatch,
    createWorlds: createVersusWorlds,
    competitiveLevel: competitiveLevelForLobbyRules,
    pieces: {
      remembered: (playerId) => rememberedPlayerPiece(persistentStore, playerId),
      remember: (playerId, piece) => rememberPlayerPiece(persistentStore, playerId, piece),
      // Gold is asked for at each step, so a change in it counts at the next call. The store isn't
      // handed on here: keeping the choice takes a separate call of `remember`.
      next: (playerId, piece, direction) => nextPlayerPiece(piece, direction, playerHasGold(playerId)),
      selector: (options) => createPlayerPieceSelector(document, options),
      reconcile: reconcilePlayerPieceSelectors,
    },
  });
}
