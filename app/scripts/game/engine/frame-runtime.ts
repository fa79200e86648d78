/*
 * Puts together the frame of the game: a render loop that runs for each call of `loop`, and a slot
 * with the gameplay session that ticks inside it. The board turn, the recoveries and the board
 * pipeline are made once and outlive the single game, while the session is made anew when a game
 * is mounted. A frame goes from the loop to the session in the slot, which reads the run through
 * `frameReads` and acts through `frameSteps`. Since the turn is shared between games, mounting and
 * releasing also have to clear what it left behind.
 */
import { type AppFrameScheduler, createAppFrameScheduler } from '../../runtime/frame-clock';
import { matchStream } from '../../runtime/lobby-window';
import { createAppRenderLoop } from '../../runtime/render-loop';
import { createRuntimeDomainSlot, type RuntimeDomainSlot } from '../../runtime/runtime-domain-slot';
import { isGameShown } from '../../runtime/start-screen';
import type { BoardFlipRequest } from '../blocks/board-flip/session';
import { createBoardResolutionPipeline } from '../board/board-resolution-pipeline';
import { type BoardTurn, createBoardTurn } from './board-turn';
import { createFrameRecoveries, type FrameRecoveries, type FrameRuntimePorts } from './frame-recoveries';
import {
  createGameplayFrameSession,
  type GameplayFrameDeps,
  type GameplayFrameSession,
} from './gameplay-frame';
import type { IdleGameplayRecovery } from './idle-gameplay-recovery';

/** One frame after the other: the clock, the loop, and the game that ticks in it. */
export interface FrameRuntimeComposition {
  /** Runs one frame at the time `now` in ms. */
  loop(now: number): void;
  _appFrameScheduler: AppFrameScheduler;
  /** Holds the game that ticks; empty on the menu. */
  _gameplayFrameSlot: RuntimeDomainSlot<GameplayFrameSession>;
  /**
   * Starts a new session and lets go of the one before it, if there was one.
   */
  _mountGameplayFrameSession(): void;
  /**
   * Ends a turn under way, drops its picture for the rivals and empties the slot.
   */
  _releaseGameplayFrameSession(): void;
  _boardFlipActive(): boolean;
  /** Whether the board turns, or is still to turn on request: until then, no other may take its place. */
  _boardFlipPending(): boolean;
  /** False when the request was refused. */
  _requestBoardFlip(options?: BoardFlipRequest): boolean;
  _hasPendingBoardResolution: IdleGameplayRecovery['hasPendingBoardResolution'];
  /** True when the level is won, so that play must not resume. */
  _completeFinishedMissionsBeforeResume(source?: string): boolean;
  /** How every hold of the game ends. The last one starts play. */
  resumeGameplayIfNotPaused(): void;
  _pauseGameplayLoopForAdmin(): boolean;
  _resumeGameplayLoopAfterAdmin(): boolean;
}

/**
 * The ports passed on by value are read during this call, so they have to be in place before it.
 */
export function createFrameRuntimeComposition(api: FrameRuntimePorts): FrameRuntimeComposition {
  // One turn serves the loop, the session's reads and steps, and the requests from outside, so
  // they agree on whether the board is turning.
  const turn = createBoardTurn(api);
  const recoveries = createFrameRecoveries(api);
  const pipeline = createBoardPipeline(api);

  const scheduler = createAppFrameScheduler({
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    now: () => api.performance.now(),
    isBot: () => api._botRunnerMode,
  });

  // The function runs when the slot is filled, not here, so each game gets its own reads and steps
  // around the shared turn, recoveries and pipeline.
  const slot = createRuntimeDomainSlot(() =>
    createGameplayFrameSession({
      read: frameReads(api, turn),
      step: frameSteps(api, turn, recoveries, pipeline.resolve),
    }),
  );
  const renderLoop = createGameRenderLoop(api, turn, slot);

  return {
    loop: (now) => renderLoop.tick(now),
    _appFrameScheduler: scheduler,
    _gameplayFrameSlot: slot,
    _mountGameplayFrameSession() {
      // A picture armed by the last game would otherwise go out in the new one, as soon as its
      // delay is over and the board rests.
      turn.capture.cancel();
      slot.replace((session) => session.release());
    },
    _releaseGameplayFrameSession() {
      // First: a turn that already stands in the grid still reports itself as committed.
      turn.session.abort();
      // Has to follow the abort: a turn that reports itself as committed arms the capture again,
      // and a cancel before that would leave it pending after the game is gone.
      turn.capture.cancel();
      slot.close((session) => session.release());
    },
    _boardFlipActive: () => turn.session.active,
    // Wider than `active`, as it also covers a turn that is asked for but has not begun.
    _boardFlipPending: () => turn.session.pending,
    _requestBoardFlip: (options) => turn.session.requestFlip(options),
    _hasPendingBoardResolution: (besides) => recoveries.idle.hasPendingBoardResolution(besides),
    _completeFinishedMissionsBeforeResume: (source) => recoveries.completion.completeBeforeResume(source),
    // `void` drops the result, because callers are not told whether play really started.
    resumeGameplayIfNotPaused: () => void recoveries.idle.resumeIfNotPaused(),
    _pauseGameplayLoopForAdmin: () => api._adminShortcuts.pauseGameplayLoop(),
    _resumeGameplayLoopAfterAdmin: () => api._adminShortcuts.resumeGameplayLoop(),
  };
}

function createBoardPipeline(api: FrameRuntimePorts) {
  return createBoardResolutionPipeline({
    // Nothing on the board is resolved while the game stands still, nor while the use of a level
    // completion potion is pending.
    canResolve: () => api._runMode.running && !api._potionLevelCompletion.usePending,
    // Counts from the moment a bomb's earthquake is queued, not just while one shakes, so there is
    // no gap between the two.
    earthquakeActive: () => Boolean(api._bombEarthquakeQueue.state() || api._earthquakeSession.state),
    resolveEarthquake: api.resolveEarthquakeConsequencesIfSettled,
    resolvePortals: api.resolveBoardPortalEntries,
    resolvePushedSkullDeaths: api.resolvePushedSkullDeathsIfSettled,
    resolveSkullDeaths: api.resolveBoardSkullDeathsIfSettled,
    resolveIceLandings: api.resolveBoardIceLandingsIfSettled,
    resolveJokers: api.resolveBoardJokersIfSettled,
    resolvePushedMatches: api.resolvePushedBoardMatchesIfSettled,
    resolveMysteryReveals: api.resolveMysteryRevealsIfSettled,
    resolveAnvilImpacts: api.resolveBoardAnvilImpactsIfSettled,
    resolveCombo: api.resolveComboIfSettled,
  });
}

/**
 * Handed over as functions because the session outlives a single frame and the flags change under
 * it.
 */
function frameReads(api: FrameRuntimePorts, { session, capture }: BoardTurn): GameplayFrameDeps['read'] {
  return {
    paused: () => api._runMode.paused,
    running: () => api._runMode.running,
    coopModalBlocked: () => api._runMode.coopModalBlocked,
    versus: () => api._runMode.versus,
    coop: () => api._runMode.coop,
    inferno: () => api._runMode.inferno,
    boardFlipActive: () => session.active,
    // The turn arms the capture in any mode, but its tick lets go of it in a running versus match
    // alone. Without the check for versus, a turn in another mode would count as settling until
    // the next mount or release.
    boardFlipSettling: () => capture.pending && api._runMode.versus,
    // The attack states are objects or empty; the session is told no more than whether they are
    // there.
    shrinkZone: () => Boolean(api._versusAttackState.shrinkZone),
    wallRise: () => Boolean(api._versusAttackState.wallRise),
    versusMess: () => Boolean(api._versusAttackState.mess),
    boardExchange: () => Boolean(api._versusBoardExchangeSession.state()),
  };
}

/** Taken from the ports when a game starts. */
function frameSteps(
  api: FrameRuntimePorts,
  turn: BoardTurn,
  recoveries: FrameRecoveries,
  resolveBoard: () => void,
): GameplayFrameDeps['step'] {
  // A port named directly is fixed for the whole game once the session is made; one wrapped in a
  // function is looked up again at each call.
  return {
    // Moves the turn on. It may write the turned grid and arm the capture, which `tickGameplay`
    // looks at later in the same frame.
    updateBoardFlip: (delta) => turn.session.tick(delta),
    reconcileLevelCompletion: () => void recoveries.completion.reconcile(),
    resolveBoard,
    // At most one of the two repairs takes effect in a frame: `||` skips the idle recovery when
    // the missionless one has done something.
    repairIdleGameplayIfNeeded: () =>
      void (recoveries.missionless.repairIfNeeded() || recoveries.idle.repairIfNeeded()),
    updateVersusHallucinations: (delta) => api._versusHallucinations.tick(delta),

    syncEnvironmentalProtectionVisuals: api._syncEnvironmentalProtectionVisuals,
    syncItemAvailability: () => api._syncItemAvailability(),
    updateMouseAimGuide: api._updateMouseAimGuide,
    updateVersusBoardExchange: api.updateVersusBoardExchange,
    updateAdminBotDecisions: api._updateAdminBotDecisions,
    startNextVersusWallAttack: api._startNextVersusWallAttack,
    startNextVersusShrinkZoneAttack: api._startNextVersusShrinkZoneAttack,
    startNextVersusMessAttack: api._startNextVersusMessAttack,
    updateDeathmatchSpeed: api._updateDeathmatchSpeed,
    updateInfernoSpeed: api._updateInfernoSpeed,
    repairCoopReplacementPieceIfNeeded: api._repairCoopReplacementPieceIfNeeded,

    updateDemoBot: api._updateDemoBot,
    updateAdminBot: api._updateAdminBot,
    updateTimer: api.updateTimer,
    updateVersusIncomingInvasion: api._updateVersusIncomingInvasion,
    updateLavaHeatTimer: api._updateLavaHeatTimer,
    updateCursedStatueTimer: api._updateCursedStatueTimer,
    updateBlackHoleField: api._updateBlackHoleField,
    updateVersusTimedAttacks: api._tickTimedVersusAttacks,
    updateHookStealTimers: api._updateHookStealTimers,
    updateFall: api.updateFall,
    revealMysteriesNearCurrent: api.revealMysteriesNearCurrent,
    refreshPushGravity: api._refreshPushGravity,

    updateVersusShrinkZone: api.updateVersusShrinkZone,
    updateVersusWallRise: api.updateVersusWallRise,
    updateGravityLerp: api.updateGravityLerp,
    updateAnvilSequences: api.updateAnvilSequences,
    updateDyingBlocks: api.updateDyingBlocks,
    startPendingBombEarthquakeIfReady: api._startPendingBombEarthquakeIfReady,
    updateEarthquake: api.updateEarthquake,

    updateBoardClear: api.updateBoardClear,
    updateVersusParasites: api.updateVersusParasites,
    updateClosingPortals: api.updateClosingPortals,
    updateSkullAwakenedFx: api.updateSkullAwakenedFx,
    updateCursedStatueAwakenedFx: api.updateCursedStatueAwakenedFx,
    updateSkullDeathAnim: api.updateSkullDeathAnim,
    updateJokerTransforms: api.updateJokerTransforms,
    updateGearRotationAnims: api._updateGearRotationAnims,
    updateGearIndicatorAnims: api._updateGearIndicatorAnims,
    updateOrientationMismatchShakes: api.updateOrientationMismatchShakes,
    updateMysteryReveals: api.updateMysteryReveals,
    updateLuckyHalo: api.updateLuckyHalo,
    updateBlackHoleVisuals: api._updateBlackHoleVisuals,
    syncLavaHeatVisuals: api._syncLavaHeatVisuals,
    updateLavaSizzleFx: api.updateLavaSizzleFx,
    updateIceFrostTrailFx: api.updateIceFrostTrailFx,
    updateMaterialConversionFx: api.updateMaterialConversionFx,
    updateCentinelBrickGlow: api.updateCentinelBrickGlow,
    tickHookScoreAnim: api._tickHookScoreAnim,
    updateVersusMess: api.updateVersusMess,
    flushDeferredXPRewardIfReady: api._flushDeferredXPRewardIfReady,
  };
}

function createGameRenderLoop(
  api: FrameRuntimePorts,
  { session, capture }: BoardTurn,
  slot: RuntimeDomainSlot<GameplayFrameSession>,
) {
  const { document, window } = api;

  // The view needs both the opponent's element and the player's position on the body. A custom
  // property that is not set reads as an empty string, which counts as broken.
  function versusViewIntact() {
    if (!document.getElementById('versus-opponent')) return false;
    return document.body.style.getPropertyValue('--versus-player-x') !== '';
  }

  return createAppRenderLoop({
    now: () => api.performance.now(),
    wallTime: () => Date.now(),
    modalOnly: () => api._adminEndgamePreview.active(),
    isBot: () => api._botRunnerMode,
    // Stores the simulated time for the rest of the game to read and returns it unchanged.
    advanceBotSimulation(now) {
      api._runMode.botSimulationNow = now;
      return now;
    },
    gameplayActive: () => isGameShown(document),
    isVersus: () => api._runMode.versus,
    isCoop: () => api._runMode.coop,

    // A turn that something holds up half-way leaves the frame to whatever that is.
    boardFlipActive: () => session.active && api._runMode.running && !api._runMode.paused,
    // Gives up the turn through the same abort that releasing the game uses.
    recoverBoardFlip: () => session.abort(),
    tickGameplay(now, delta, gameplayNow) {
      // The slot is empty on the menu, and then there is no game to tick.
      slot.current?.tick(now, delta, gameplayNow);
      // Comes after the game's tick, so that it judges the board as this frame leaves it. It gets
      // `now` and not `gameplayNow` because its delay is set on the performance clock: a turn
      // written at 10000 goes out at 10500 at the earliest.
      capture.tick(now);
    },
    // With no game in the slot there is nothing to recover, and the answer is an empty list.
    recoverGameplayFault: () => slot.current?.recoverAfterError() ?? [],
    updateActiveEffects() {
      api._skullShieldRetention.refresh();
      api._activeEffectsRuntime.update();
    },

    versusViewIntact,
    relayout: api.onResize,
    updateMenu: api.updateStartCubes,
    updateInput: api.updateGamepadInput,
    updateCardFlips: api.updateCardUpgradeFlips,
    updateHiddenRewards: api.updateHiddenPortalRewards,
    updateSecretClue: api._updateSecretClueFlash,
    updateSecretGoggles: api._updateSecretGogglesPreview,
    // Skipped when the window has no match stream.
    tickSocialStream: (now) => matchStream(window)?.tick(now),
    renderOpponent: api._renderVersusOpponent,
    updateInvasion: api._updateVersusInvasionSession,
    updateCoopPeer: api._updateCoopPeerPiece,
    accumulateRankingDuration: api._accumulateHighscoreRunDuration,
    accumulateGameplayTime: api._accumulateGameplayStatsPlayTime,
    broadcastCoopPiece: api._coopBroadcastPieceState,

    // Covers a view that has no renderer yet or any more, and a lost WebGL context.
    canRender: () => Boolean(api._gameplayViewLifecycle.renderer) && !api._webglRecovery.lost,
    // The `!` on the renderer leans on `canRender` having said yes first.
    renderGame: () => api._gameplayViewLifecycle.renderer!.render(api.scene, api._gameplayCamera.camera!),
    reportError(label, error) {
      // The console comes first and does not depend on the reporter, which may be absent from the
      // window.
      console.error(label, error);
      window.QuorravelErrorReporter?.report(label, error);
    },
  });
}
