/*
 * Decides who plays a jackpot won in a cascade. In co-op a win goes to the shared start, which
 * prepares one request for both players; otherwise the round controller of the jackpot runs it
 * locally. Both ways use the same jackpot policy.
 */
import { chainsOf } from '../board/matching/joined-chains';
import { createJackpotComposition } from './jackpot/jackpot-composition';
import type { RewardPorts } from './reward-ports';
import { createSharedJackpotStart } from './shared-jackpot-start';

/** The jackpot, and who plays it: the player alone, or both players of a co-op game. */
export function createRunJackpot(api: RewardPorts) {
  const jackpot = createJackpotComposition(api);
  // One map serves both the shared start, which fills it, and the other parts, which find it under
  // _coopJackpotContexts. It must not be replaced by a new one later.
  const contexts: RewardPorts['_coopJackpotContexts'] = new Map();
  const startShared = createSharedJackpotStart({
    policy: jackpot._jackpotPolicy,
    cardState: api._cardState,
    // Player, level and the calls below are looked up when a jackpot starts, so they reflect the
    // game at that moment and not at construction.
    playerIndex: () => api._coopSessionState.playerIndex,
    level: () => api._runProgress.level,
    randomId: () => api.crypto.randomUUID(),
    contexts,
    addCascadeWaveScore: (cascade, points) => api._addCascadeWaveScore(cascade, points),
    request: (...dialog) => api._coopModal.request(...dialog),
    completeFinishedMissions: (source) => api._completeFinishedMissionsBeforeResume(source),
  });
  return {
    ...jackpot,
    _coopJackpotContexts: contexts,
    _maybeStartJackpotSequence(cascade, continuation) {
      // The first chain with targets wins the search. A chain without a target list compares
      // undefined with 0, which is false, so it is passed over.
      const winner = chainsOf(cascade).find(({ jackpotTargets }) => jackpotTargets?.length > 0);
      // The shared start gets the whole cascade, whereas the local controller gets the winning
      // chain. Without a winner the controller still receives the cascade and the continuation, in
      // co-op as well.
      if (winner && api._runMode.coop) return startShared(cascade, continuation);
      return jackpot._jackpotRoundController.maybeStartSequence(winner ?? cascade, continuation);
    },
  } satisfies Partial<RewardPorts>;
}
