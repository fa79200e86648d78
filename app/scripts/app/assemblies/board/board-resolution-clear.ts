/*
 * Gathers the state that Board Clear checks into one flat object. It is drawn from the board, the
 * run mode, the level's completion, XP, the jackpot, potions and versus play.
 */
import type { BoardClearDeps } from '../../../game/board/board-clear';
import type { BoardResolutionPorts } from './board-resolution-assembly-parts';

/** Everything in the running game that a Board Clear must not cut into. */
export function createBoardClearState(api: BoardResolutionPorts): BoardClearDeps['readState'] {
  // These three holders are captured once, so they must be changed in place; their fields are read
  // later.
  const { _gameBoard: board, _runMode: runMode, _levelCompletionState: completion } = api;

  // Makes a new snapshot on each call, so a caller should ask again and not keep an old one.
  // Without a falling piece, `currentIceSlide` and `currentPortalAnim` are `undefined`.
  return () => ({
    grid: board.grid,
    running: runMode.running,
    paused: runMode.paused,
    pendingAdvance: completion.pendingAdvance,
    waitingForSpace: completion.waitingForSpace,
    pendingCascade: completion.pendingCascade,
    xpDialogOpen: api._xpState.dialogOpen,
    xpRewardQueued: api._xpState.rewardQueued,
    xpDialogClosing: api._xpState.dialogClosing,
    jackpotRoundActive: Boolean(api._jackpotRuntimeState.round?.active),
    jackpotSequenceActive: api._jackpotRuntimeState.sequence,
    potionUsePending: api._potionLevelCompletion.usePending,
    inventoryExchangeActive: Boolean(api._versusInventoryExchangeSession.state()),
    messActive: Boolean(api._versusAttackState.mess),
    currentIceSlide: board.current?.iceSlide,
    currentPortalAnim: board.current?.portalAnim,
    materialConversionActive: api._materialConversionView.active(),
  });
}
