import type { GamePorts } from '../../app/ports/game-ports';

/** What may keep a board busy; anything truthy counts. */
export interface BoardAttackState {
  versus: unknown;
  /** Survival and the boss encounter, where attacks come from the game itself. */
  survival: unknown;
  running: unknown;
  paused: unknown;
  /** Everything that changes the board by itself, or waits to. */
  busy: readonly unknown[];
}

export const canStartBoardAttack = (state: BoardAttackState): boolean =>
  Boolean((state.versus || state.survival) && state.running && !state.paused) && !state.busy.some(Boolean);

export type BoardAttackOwners = Pick<
  GamePorts,
  | '_anvilChains'
  | '_boardFlipPending'
  | '_boardLevelState'
  | '_bombEarthquakeQueue'
  | '_earthquakeSession'
  | '_gameBoard'
  | '_jackpotRuntimeState'
  | '_jokerTransformSession'
  | '_levelCompletionState'
  | '_mysteryRevealSession'
  | '_pendingGearMatchResolutions'
  | '_portalCloseView'
  | '_pushedBoardState'
  | '_runMode'
  | '_versusAttackState'
  | '_versusBoardExchangeSession'
  | '_versusInvasionState'
>;

/** Whether an attack may change the whole board now. The owners are asked anew each time. */
export function createBoardAttackReadiness(readOwners: () => BoardAttackOwners): () => boolean {
  return () => {
    const owners = readOwners();
    const { _runMode: run, _versusAttackState: attacks, _levelCompletionState: completion } = owners;
    const { _boardLevelState: level, _pushedBoardState: pushed, _earthquakeSession: earthquake } = owners;
    const { current } = owners._gameBoard;
    return canStartBoardAttack({
      versus: run.versus,
      survival: run.survival || run.inferno,
      running: run.running,
      paused: run.paused,
      busy: [
        attacks.wallRise,
        attacks.shrinkZone,
        attacks.mess,
        owners._versusBoardExchangeSession.state(),
        owners._boardFlipPending(),
        completion.pendingAdvance,
        completion.waitingForSpace,
        completion.pendingCascade,
        earthquake.state,
        earthquake.resolutionPending,
        owners._bombEarthquakeQueue.state(),
        level.resolvingCombo,
        level.iceAsyncResolution,
        pushed.cascade,
        pushed.pendingBoardMatch,
        owners._mysteryRevealSession.reveals.length,
        owners._jokerTransformSession.transforms.length,
        owners._pendingGearMatchResolutions.size,
        owners._anvilChains.activeCount > 0,
        owners._portalCloseView.active(),
        owners._jackpotRuntimeState.round?.active,
        owners._jackpotRuntimeState.sequence,
        current?.iceSlide,
        current?.portalAnim,
        // The blow knows its block by the slot.
        current?._anvilResistanceImpactFx,
        owners._versusInvasionState?.inbound?.activePiece,
        owners._versusInvasionState?.outbound?.crossingVisual,
      ],
    });
  };
}
