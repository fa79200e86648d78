/*
 * Creates the state that the layers of a session share: the running game, survival, controller
 * input, inventory and rank. The game runtime comes first, because survival, inventory and rank
 * are given its objects. Survival reaches the inventory through a callback, since the inventory is
 * built after it. The result exposes these same objects under the names that the other layers use,
 * so a change made by one is seen by the others.
 */
import { createGameplayStateRuntime } from '../../../game/engine/gameplay-state-runtime';
import type { ActiveLevelConfig } from '../../../game/launch/types';
import { createSurvivalRuntime } from '../../../game/survival/survival-runtime';
import { createControllerInputState } from '../../../input/gamepad/controller-input-state';
import {
  createGameplayInventoryRuntime,
  type GameplayInventoryRuntime,
} from '../../../inventory/gameplay-inventory-runtime';
import type { GameplayRankDeps } from '../../../rankings/gameplay-rank-session';
import { BOARD_GRAVITY_SETTLE_DELAY_MS, BOARD_ROWS } from '../../../rules/board-tuning';
import type { PlayerSessionAssembly } from '../../ports/player-session';
import { gameplayInventoryOptions } from './session-state-composition-inventory';
import type { SessionStateParts, SessionStatePorts } from './session-state-composition-parts';
import { survivalRuntimeDeps } from './session-state-composition-survival';

/** The records of the game being played, as the rest of the game reads them. */
export interface SessionStateRuntimeComposition
  extends Pick<
    PlayerSessionAssembly,
    | '_applyLeaderboardScores'
    | '_boardArrival'
    | '_boardGravitySession'
    | '_bombDrought'
    | '_computeRank'
    | '_controllerInputState'
    | '_gameBoard'
    | '_gameplayLeaderboard'
    | '_gameplayTiming'
    | '_inventoryState'
    | '_jackpotRuntimeState'
    | '_levelActivation'
    | '_levelCompletionState'
    | '_refreshLeaderboardForGameplay'
    | '_runProgress'
    | '_skullPotionProgress'
    | '_survivalHazards'
    | '_survivalProgress'
    | '_survivalRun'
    | '_updateRankDisplay'
    | '_versusLivePlacement'
  > {
  /**
   * The whole runtime; the fields after it are parts of this same object, not copies.
   */
  _inventoryRuntime: GameplayInventoryRuntime;
  _gameplayItems: GameplayInventoryRuntime['items'];
  _autoPotionConsumeView: GameplayInventoryRuntime['autoPotionView'];
  _inventoryPanelController: GameplayInventoryRuntime['panel'];
  _inventoryCardUse: GameplayInventoryRuntime['cardUse'];
  _inventoryItemUseSession: GameplayInventoryRuntime['itemUse'];
  _environmentalItems: GameplayInventoryRuntime['environmental'];
  _autoPotionRescue: GameplayInventoryRuntime['autoPotionRescue'];
}

/**
 * Some inventory members of `api` lead to a layer that isn't built yet. They may be handed on or
 * wrapped here, but not called during the build.
 */
export function createSessionStateRuntimeComposition(
  api: SessionStatePorts,
  parts: SessionStateParts,
): SessionStateRuntimeComposition {
  // The first entry of the level table is the active level from the start, so
  // `progress.activeLevelConfig` can be read before a level is launched.
  const game = createGameplayStateRuntime({
    initialLevel: api.LEVEL_CONFIGS[0] as ActiveLevelConfig,
    rows: BOARD_ROWS,
    // The number of rows is fixed, but the columns are asked for when needed, because the board's
    // width can change.
    cols: () => api._boardDimensions.cols,
    now: () => api.performance.now(),
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    hasWallRise: () => Boolean(api._versusAttackState.wallRise),
    hasConversionEffect: () => api._materialConversionView.hasPour(),
    settleDelayMs: () => BOARD_GRAVITY_SETTLE_DELAY_MS,
  });

  // The callback names `inventory`, which is declared below. That works because it runs when a
  // level advances, after the build is complete.
  const survival = createSurvivalRuntime(
    survivalRuntimeDeps(api, game, () => {
      // The order matters: the old level's protection ends, then the cards' durations tick, then
      // their effects for the new level apply. A reset placed last would also end a protection
      // that such an effect had just switched on.
      inventory.environmental.resetForLevel();
      api._tickCardDurations();
      api._applyLevelStartCardEffects();
    }),
  );
  const controller = createControllerInputState();
  // The runtime's options refer back to the runtime, so they get a function rather than the value,
  // which is unassigned until this call returns. The written type is needed too, as TypeScript
  // can't infer it from an initializer that mentions the constant itself.
  const inventory: GameplayInventoryRuntime = createGameplayInventoryRuntime(
    gameplayInventoryOptions(api, game, controller, () => inventory),
  );
  const rank = parts.createGameplayRankSession(gameplayRankDeps(api, game));

  return {
    _gameBoard: game.board,
    _boardArrival: game.arrival,
    _gameplayTiming: game.timing,
    _runProgress: game.progress,
    _boardGravitySession: game.gravity,
    _jackpotRuntimeState: game.jackpot,
    _levelCompletionState: game.completion,
    _levelActivation: game.activation,
    _skullPotionProgress: game.skullPotion,

    _survivalRun: survival.run,
    _survivalProgress: survival.progress,
    _survivalHazards: survival.hazards,
    _bombDrought: survival.bombDrought,

    _controllerInputState: controller,

    _inventoryRuntime: inventory,
    _inventoryState: inventory.state,
    _gameplayItems: inventory.items,
    _autoPotionConsumeView: inventory.autoPotionView,
    _inventoryPanelController: inventory.panel,
    _inventoryCardUse: inventory.cardUse,
    _inventoryItemUseSession: inventory.itemUse,
    _environmentalItems: inventory.environmental,
    _autoPotionRescue: inventory.autoPotionRescue,

    _gameplayLeaderboard: rank.leaderboard,
    // Called bare, it applies an empty list. The mode is always `campaign`, whatever the current
    // run is.
    _applyLeaderboardScores: (scores = []) => rank.leaderboard.applyScores(scores, 'campaign'),
    _refreshLeaderboardForGameplay: rank.refresh,
    _computeRank: (score: number) => rank.leaderboard.computeRank(score),
    // The default is worked out at each call, so it follows a change of sign-in. It is undefined
    // when nobody is signed in.
    _versusLivePlacement: (playerId = api._identity.googleUser?.sub) => rank.livePlacement(playerId),
    _updateRankDisplay: rank.updateDisplay,
  };
}

/**
 * Gives the rank session functions instead of values. `progress` is taken out once, so a new run
 * has to change that object and not replace it.
 */
function gameplayRankDeps(
  api: SessionStatePorts,
  { progress }: ReturnType<typeof createGameplayStateRuntime>,
): GameplayRankDeps {
  return {
    document: api.document,
    translate: api.t,
    localeForLang: api.localeForLang,
    durationSeconds: api._currentHighscoreDurationSeconds,
    readCache: (mode) => api._readHighscoresCache(mode),
    fetchTop: (mode, count) => api._fetchHighscoresTop(mode, count),
    // Each call makes a new snapshot: with score 90 and level 4 set on `progress`, the next one
    // holds 90 and 4. An earlier snapshot doesn't change.
    state: () => ({
      playerId: api._identity.googleUser?.sub,
      versusMode: api._runMode.versus,
      practiceMode: api._runMode.practice,
      survivalMode: api._runMode.survival,
      editorPlayMode: api._editorMode.playtest,
      deathmatchMode: api._isDeathmatchMode(),
      level: progress.level,
      score: progress.score,
      health: api._deathmatchRunState.health,
    }),
    challenge: () => api.window.QuorravelActiveChallenge,
    liveRanks: () => api._versusLiveRankByPlayer,
    // The port may be absent, and then nothing happens.
    syncOpponentBadges: () => api._syncVersusOpponentPlacementBadges?.(),
  };
}
