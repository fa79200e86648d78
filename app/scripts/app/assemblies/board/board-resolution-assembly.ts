/*
 * Connects what follows a landing or a removal: gravity, contacts between blocks, cascades, Board
 * Clear, earthquakes and the end of the game. The parts form a ring: gravity marks landings in the
 * contacts, the contacts apply gravity and can end the game, and the bomb queue triggers an
 * earthquake that is itself built with that queue. Arrow functions close the ring by reading later
 * constants when called, so none of them may run during construction. The board, run mode and
 * lists of running effects are shared through the ports.
 */
import {
  type BombEarthquakeQueue,
  createBombEarthquakeQueue,
} from '../../../game/blocks/bomb/earthquake-queue';
import { createCoopCellReports } from '../../../game/blocks/coop-cell-reports';
import { createBoardClearRuntime } from '../../../game/board/board-clear';
import {
  type BoardContactRuntime,
  createBoardContactRuntime,
} from '../../../game/board/contacts/board-contacts';
import { createBoardGravityRuntime } from '../../../game/board/gravity/runtime';
import { createPushedBoardSettlement, PUSH_SETTLE_DELAY_MS } from '../../../game/board/pushed-board';
import { MATCH_BREAK_DURATION_MS } from '../../../game/effects/block-death-effects';
import { createEarthquakeBoardView } from '../../../game/effects/earthquake-board-view';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { extendPorts } from '../../../runtime/extend-ports';
import { createEndFlowRuntimeComposition } from '../flow/end-flow-composition';
import { type BoardEnvironmentRuntime, createBoardEnvironmentRuntime } from './board-environment-runtime';
import type {
  BoardResolutionAssembly,
  BoardResolutionPorts,
  EndFlowRuntimeComposition,
} from './board-resolution-assembly-parts';
import { createCascades } from './board-resolution-cascades';
import { createBoardClearState } from './board-resolution-clear';

/**
 * The order of creation matters wherever a part is passed directly: gravity before the contacts,
 * contacts and bomb queue before the environment, and the environment before the end flow. A part
 * that needs a later one has to reach it through a function.
 */
export function createBoardResolutionAssembly(api: BoardResolutionPorts): BoardResolutionAssembly {
  const { _gameBoard: board, _boardDimensions: boardDimensions, _runMode: runMode } = api;
  const now = () => api.performance.now();
  // Any earthquake state at all counts as active. `environment` is created further down, so this
  // must not be called until it exists.
  const earthquakeActive = () => Boolean(environment.earthquake.state);

  // Works on the same pushed-board state that the cascades read from the ports. Its `ready` is
  // handed to them as well, so skull deaths and matches after a push wait for one and the same
  // delay.
  const pushed = createPushedBoardSettlement({
    state: api._pushedBoardState,
    now,
    delayMs: PUSH_SETTLE_DELAY_MS,
    piecesSettled: api.gridPiecesSettled,
    running: () => runMode.running,
    checkSkullDeaths: api._checkPushedSkullDeaths,
  });
  const cascades = createCascades(api, {
    pushedSettleDelayReady: pushed.ready,
    // A queued bomb earthquake is reported to the cascades through this function, which reads the
    // queue that is built below.
    bombEarthquakeQueued: () => Boolean(bombQueue.state()),
  });
  const gravity = createBoardGravityRuntime({
    grid: () => board.grid,
    rows: BOARD_ROWS,
    // The width can differ between levels, so it is read on each call, while the number of rows is
    // a constant.
    cols: () => boardDimensions.cols,
    invasionBlockers: api._versusInvasionGravityBlockers,
    beforeMove: api._clearLavaHeatBeforeCellRemoval,
    // The contacts need `gravity.apply` and gravity needs their landing marks. Gravity is built
    // first, so its side of the link is the one put off.
    markLanding: (cell, row, col) => contacts.landing.markGravityLanding(cell, row, col),
    addAnvilFallStrength: api.addAnvilFallStrength,
    markMotion: api._markBoardGravityMotion,
  });
  const boardClear = createBoardClearRuntime({
    readState: createBoardClearState(api),
    isStructuralObstacleCell: api._isRuntimeStructuralObstacleCell,
    hasPendingBoardResolution: api._hasPendingBoardResolution,
    // Looks the transform up by the block's scene object, as the next line does for a mystery
    // reveal, so neither is tied to a square of the grid.
    removeJokerForObject: (obj) => api._jokerTransformSession.removeForObject(obj),
    removeMysteryForObject: (obj) => api._mysteryRevealSession.removeForObject(obj),
    clearLavaHeatBeforeRemoval: api._clearLavaHeatBeforeCellRemoval,
    killBlockEffect: api._killBlockEffect,
    coopCellChanges: createCoopCellReports(api),
    playSound: api.playMatchSound,
    now,
    breakDurationMs: MATCH_BREAK_DURATION_MS,
  });

  const boardFrame = createEarthquakeBoardView({ document: api.document });
  const bombQueue: BombEarthquakeQueue = createBombEarthquakeQueue({
    now,
    // Finds when the last dying block is done, but never earlier than `time`. With `time` 1000 and
    // blocks ending at 900 + 300 and 950 + 150, the result is 1200; with no dying blocks it is
    // 1000.
    explosionEnd: (time) =>
      Math.max(time, ...api.dyingBlocks.map(({ startMs, duration }) => startMs + duration)),
    // Follows the same rule, but a blast already carries its end time, so no duration is added.
    blastEnd: (time) => Math.max(time, ...api._bombBlastFxActive.map(({ endAt }) => endAt)),
    // Checks whether the lists have entries, not whether their times have run out. A finished
    // effect thus holds the earthquake back until it has been taken off its list.
    isBlocked: () => earthquakeActive() || api.dyingBlocks.length > 0 || api._bombBlastFxActive.length > 0,
    trigger: (steps) => environment.earthquake.trigger({ legendaryResonanceSteps: steps }),
  });
  const contacts: BoardContactRuntime = createBoardContactRuntime({
    gameBoard: board,
    runMode,
    boardDimensions,
    boardLevelState: api._boardLevelState,
    cardState: api._cardState,
    earthquakeActive,
    // The contacts get plain counts here and below, so they can wait for reveals and transforms
    // without touching the sessions.
    mysteryRevealCount: () => api._mysteryRevealSession.reveals.length,
    jokerTransformCount: () => api._jokerTransformSession.transforms.length,
    gravitySettledReady: api.boardGravitySettledReady,
    isSkullLethalVictim: api._isSkullLethalVictim,
    isSkullShieldRetained: (skull) => api._skullShieldRetention.isProtected(skull),
    resolveVersusInvaderSkullDeath: api._resolveSettledVersusInvaderSkullDeath,
    // The end flow is built last, so it is looked up when a skull actually ends the game.
    triggerSkullGameOver: (skull) => endFlow.triggerSkullGameOver(skull),
    cursedStatueCanWake: api._cursedStatueCanWake,
    refreshCursedStatueTexture: api._cursedStatueRefreshTexture,
    cellPos: api.cellPos,
    spawnIceFrostContact: api._spawnIceFrostContact,
    beginIceFrostTrail: api._beginIceFrostTrail,
    playIceSlideSound: api.playIceSlideSound,
    lastDirection: () => api._horizontalMotionState.currentLastDir,
    random: Math.random,
    gravityBlockers: api._currentGravityBlockers,
    applyGravity: gravity.apply,
    newCascadeState: api._newCascadeState,
    spawnBlock: api.spawnBlock,
  });
  // Receives the bomb queue, whose `trigger` in turn calls the earthquake made in here. The
  // landings are the ones that gravity marks, so both work on the same record.
  const environment: BoardEnvironmentRuntime = createBoardEnvironmentRuntime(api, {
    gravity,
    landings: contacts.landing,
    bombQueue,
    boardFrame,
  });
  const { earthquake, gravityView, clearEarthquakeResolutionState } = environment;

  // The end flow also needs to clear the earthquake's state. That function comes from the
  // environment and is not among the ports, so it is added to them here.
  const endFlow: EndFlowRuntimeComposition = createEndFlowRuntimeComposition(
    extendPorts(api, { _clearEarthquakeResolutionState: clearEarthquakeResolutionState }),
  );

  // Many methods are handed out detached from their sessions, so those sessions must not rely on
  // `this`. Names listed after the spread win over members of the end flow with the same name.
  return {
    ...endFlow,

    applyGravity: gravity.apply,
    _boardGravityView: gravityView,
    updateGravityLerp: gravityView.update,

    _boardClearSession: boardClear.session,
    _isBoardClearTarget: boardClear.isTarget,
    _useBoardClearCard: boardClear.session.start,
    updateBoardClear: boardClear.session.update,
    _clearBoardClearState: boardClear.session.reset,

    _earthquakeSession: earthquake,
    triggerEarthquake: earthquake.trigger,
    updateEarthquake: earthquake.update,
    resolveEarthquakeConsequencesIfSettled: earthquake.resolveConsequencesIfSettled,
    _clearEarthquakeResolutionState: clearEarthquakeResolutionState,
    _bombEarthquakeQueue: bombQueue,
    _startPendingBombEarthquakeIfReady: bombQueue.startIfReady,

    _markBoardGravityLanding: contacts.landing.markGravityLanding,
    resolveBoardSkullDeathsIfSettled: contacts.landing.resolveSkullDeathsIfSettled,
    resolveBoardIceLandingsIfSettled: contacts.ice.resolveIfSettled,
    // Looked up on the port at each call, unlike the detached methods above, and so is the portal
    // entry below.
    resolveBoardJokersIfSettled: () => api._jokerTransformSession.resolveBoardJokersIfSettled(),
    resolveBoardPortalEntries: () => api._portalTravelerSession.resolveBoardEntries(),
    resolvePushedSkullDeathsIfSettled: pushed.resolveSkullDeaths,
    resolvePushedBoardMatchesIfSettled: cascades.resolvePushedBoardMatchesIfSettled,
    resolveComboIfSettled: cascades.resolveComboIfSettled,
  };
}
