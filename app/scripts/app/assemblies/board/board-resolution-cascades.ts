/*
 * Gives the cascade resolver its view of the running game. State that belongs to the level, its
 * completion and the XP reward stays where it is; the resolver gets pairs of functions that read
 * and write it, so there is no second copy to keep in step. The work itself, such as match waves,
 * scores, rewards and the next piece, is passed through from the ports.
 */
import {
  type BoardCascadeResolver,
  createBoardCascadeResolver,
} from '../../../game/board/matching/cascade-resolver';
import type { BoardResolutionPorts } from './board-resolution-assembly-parts';

/**
 * The caller supplies the two waits because it builds the push settlement and the bomb queue. They
 * stay functions, so the resolver sees the state at the time it asks.
 */
export function createCascades(
  api: BoardResolutionPorts,
  waits: { pushedSettleDelayReady(): boolean; bombEarthquakeQueued(): boolean },
): BoardCascadeResolver {
  const { _runMode: runMode, _boardLevelState: levelState, _levelCompletionState: completion } = api;

  return createBoardCascadeResolver({
    ...waits,
    running: () => runMode.running,
    // Reads go to the run mode, but writes go through the play gate. `void` drops whatever the
    // gate returns, so the resolver does not wait for it.
    setRunning: (value) => void api._playGate.setRunning(value),
    current: () => api._gameBoard.current,
    boardGravitySettledReady: api.boardGravitySettledReady,
    hasMysteryReveals: () => api._mysteryRevealSession.reveals.length > 0,
    hasJokerTransforms: () => api._jokerTransformSession.transforms.length > 0,
    // Reads the size of the collection that the level state also holds, so zero means that no gear
    // match is pending.
    pendingGearMatchCount: () => api._pendingGearMatchResolutions.size,
    pushedBoardState: () => api._pushedBoardState,
    resolvingCombo: () => levelState.resolvingCombo,
    setResolvingCombo(cascade) {
      levelState.resolvingCombo = cascade;
    },
    boardIceAsyncResolution: () => levelState.iceAsyncResolution,
    setBoardIceAsyncResolution(value) {
      levelState.iceAsyncResolution = value;
    },

    newCascadeState: api._newCascadeState,
    processMatchWave: api.processMatchWave,
    cascadeWaveHadMatches: api._cascadeWaveHadMatches,
    addCascadeWaveScore: api._addCascadeWaveScore,
    finalizeCascadeScore: api._finalizeCascadeScore,
    currentGravityBlockers: api._currentGravityBlockers,
    playMatchSound: api.playMatchSound,

    releasePendingDeathmatchTripleRewards: api._releasePendingDeathmatchTripleRewards,
    releasePendingSecretRewards: api._releasePendingSecretRewards,
    secretRewardsNeedResolution: api._secretRewardsNeedResolution,
    maybeStartJackpotSequence: api._maybeStartJackpotSequence,

    levelCompletePendingCascade: () => completion.pendingCascade,
    setLevelCompletePendingCascade(value) {
      completion.pendingCascade = value;
    },
    holdLevelCompletionForXPRewardIfNeeded: api._holdLevelCompletionForXPRewardIfNeeded,
    setTimerFrozen(value) {
      completion.timerFrozen = value;
    },
    presentLevelCompletion: api._presentLevelCompletion,
    advanceLevelFromMissions: api.advanceLevelFromMissions,

    // Turns the port's answer into a strict boolean, so an empty answer such as `undefined` counts
    // as false.
    resolveTurnEndBoardEffects: () => Boolean(api._resolveTurnEndBoardEffects()),
    deferXPRewardUntilBoardSettled: () => api._xpState.deferRewardUntilBoardSettled,
    setDeferXPRewardUntilBoardSettled(value) {
      api._xpState.deferRewardUntilBoardSettled = value;
    },
    flushDeferredXPRewardIfReady: api._flushDeferredXPRewardIfReady,
    applyPendingSurvivalHazard: api._applyPendingSurvivalHazard,
    spawnBlock: api.spawnBlock,
  });
}
