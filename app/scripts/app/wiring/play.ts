/*
 * Connects the rules of a running level to the game's live state: raining blocks, survival
 * effects, overtime, mystery cells and the left and right keys. Each factory passes functions or
 * getters where the state can change, so the modules see the current board, mode and level without
 * being rebuilt. Overtime and the keys go furthest with this and gather a full set of flags at
 * every check. Results flow back through callbacks that move pieces, play sounds or show notices.
 */
import { createMysteryCellFactory, type MysteryCellFactory } from '../../game/blocks/mystery/cell';
import {
  type CampaignOvertimeController,
  createCampaignOvertimeController,
} from '../../game/outcome/clock/overtime-controller';
import type { ObstacleRain } from '../../game/piece/obstacle-rain-types';
import { createPieceRainRuntime } from '../../game/piece/piece-rain';
import {
  canCaptureGameplayHorizontalInput,
  createGameplayHorizontalKeyHandler,
  createHorizontalInputSession,
  type HorizontalInputSession,
} from '../../game/piece/steering/horizontal-key-capture';
import { createSurvivalEffects, type SurvivalEffects } from '../../game/survival/survival-effects';
import { createInfernoObstacleRain } from '../../inferno/obstacle-rain';
import { configuredStandardTypes } from '../../rules/block-table';
import { extendPorts } from '../../runtime/extend-ports';
import type { GamePorts } from '../ports/game-ports';

/** The blocks that rain onto the board, as a hazard or as a rival's card. */
export const createPieceRain = (game: GamePorts): ObstacleRain =>
  createPieceRainRuntime(
    extendPorts(game, {
      createObstacleRain: createInfernoObstacleRain,
      random: undefined,
      // Grid, size and falling piece are functions because each can be replaced during play. A
      // stored reference would leave the rain working on an old board.
      grid: () => game._gameBoard.grid,
      cols: () => game._boardDimensions.cols,
      current: () => game._gameBoard.current,
      // Derived anew at each call, so the choice of blocks follows the number of types active at
      // that moment.
      obstacleTypes: () => configuredStandardTypes(game.activeTypeCount()),
      // The scene's return value is dropped on purpose, as the rain expects nothing back.
      addToScene: (object: Parameters<GamePorts['scene']['add']>[0]) => void game.scene.add(object),
      setPortalTravelerForeground: (...traveler: Parameters<GamePorts['_setPortalTravelerForeground']>) =>
        game._setPortalTravelerForeground(...traveler),
      invalidateBotPlan: () => void game._invalidateAdminBotPlanAfterBoardChange(),
    }),
  );

/** What survival's hazards do to the player's own board. */
export const createPlayerSurvivalEffects = (game: GamePorts): SurvivalEffects =>
  createSurvivalEffects({
    grid: () => game._gameBoard.grid,
    // Getters put off the read until the effects need the object. A plain property would pin
    // whatever stood there when this object was built, and a later replacement would go unnoticed.
    get attackState() {
      return game._versusAttackState;
    },
    get hallucinations() {
      return game._versusHallucinations;
    },
    get pieceRain() {
      return game._versusPieceRain;
    },
    get xpState() {
      return game._xpState;
    },
    boardFlipActive: () => game._boardFlipActive(),
    requestBoardFlip: (options) => game._requestBoardFlip(options),
    resetHorizontalControlInput: () => game._resetVersusHorizontalControlInput(),
    updateXPUI: () => game._updateXPUI(),
    playFallSpeedSound: () => game.playVersusFallSpeedAttackSound(),
    playReverseSound: () => game.playVersusReverseAttackSound(),
  });

export interface OvertimePorts {
  _levelOvertime: CampaignOvertimeController;
  _campaignOvertimeEnabled: CampaignOvertimeController['eligible'];
  _resetLevelOvertime: CampaignOvertimeController['reset'];
}

/**
 * The ports share one controller, so a reset through _resetLevelOvertime acts on the same overtime
 * that _levelOvertime exposes.
 */
export function createOvertimePorts(game: GamePorts): OvertimePorts {
  const overtime = createCampaignOvertimeController({
    // Builds a fresh snapshot per call. A mode that is switched after wiring, such as playtest or
    // trailer capture, is therefore taken into account at the next check.
    context: () => ({
      versus: game._runMode.versus,
      coop: game._runMode.coop,
      practice: game._runMode.practice,
      survival: game._runMode.survival,
      demo: game._runMode.demo,
      videoRecording: game._runMode.videoRecording,
      missionsMode: game._versusRules.missionsMode,
      editorPlay: game._editorMode.playtest,
      editorCampaign: game._editorMode.campaign,
      trailerCapture: game._trailerCapture.active,
      community: isCommunityWorld(game),
    }),
    // No active level and a level without a time both give null. A time of 0 is kept, because only
    // null and undefined are replaced.
    officialTimeMs: () => game._runProgress.activeLevelConfig?.timeMs ?? null,
    showNotice: (...notice) => game.showFloatingText(...notice),
    playSound: () => game.playCampaignHurryUpSound(),
    preloadSound: () => game.preloadCampaignHurryUpSound(),
    setMusicOvertime: (active) => game.ZUZeziz.setOvertime(active),
  });
  return {
    _levelOvertime: overtime,
    _campaignOvertimeEnabled: overtime.eligible,
    _resetLevelOvertime: overtime.reset,
  };
}

/** A world without that field was published by a player. */
function isCommunityWorld({ _worldRunContent: { onlineWorld } }: GamePorts): boolean {
  // Without an online world the result is false. With one, only an explicit false in isCommunity
  // turns it off: a missing field and true both count as a community world.
  return Boolean(onlineWorld) && onlineWorld?.isCommunity !== false;
}

export const createMysteryPorts = (game: GamePorts): MysteryCellFactory =>
  createMysteryCellFactory({
    // Asked per call, so the answer changes with the active level and the factory need not be made
    // again.
    secretGogglesAvailable: () => game._secretGogglesAvailableForActiveLevel(),
    randomMysteryRevealType: () => game.randomMysteryRevealType(),
    syncBrickRewardOverlay: (cell) => game.syncBrickRewardOverlay(cell),
  });

/** Left and Right belong to the board while it is really being played. The stage binds the session. */
export function createBoardKeySession(game: GamePorts): HorizontalInputSession {
  // Every key event is judged on the state of that moment, so a pause, a blocking overlay or an
  // open quick message takes effect from the next key press. Quick messages exist only in versus
  // and coop. A missing start screen counts as not hidden, because undefined is not 'none'.
  const canMove = (event: KeyboardEvent): boolean =>
    canCaptureGameplayHorizontalInput({
      running: game._runMode.running,
      paused: game._runMode.paused,
      demo: game._runMode.demo,
      adminBot: game._runMode.adminBot,
      hasQuickMessages: game._runMode.versus || game._runMode.coop,
      startScreenHidden: game.document.getElementById('start-screen')?.style.display === 'none',
      blockingOverlay: game._hasBlockingOverlayOpen(),
      quickMessageActive: Boolean(game._versusQuickMessageInput.source()),
      ctrlKey: event.ctrlKey,
      waitingForSpace: game._levelCompletionState.waitingForSpace,
      bonusPhase: game._bonusSequence.phase,
    });
  // The consume function is read from the game now and must already be set. The movement callbacks
  // are looked up at the key press, so they may be assigned after the session is made.
  return createHorizontalInputSession({
    document: game.document,
    onKeyDown: createGameplayHorizontalKeyHandler({
      canMove,
      consume: game._consumeGameplayKey,
      markKeyboardInput: () => game._markKeyboardGameplayInput(),
      inputDirection: (direction) => game._versusHorizontalInputDirection(direction),
      setPortalSlideDirection: (direction) => game._setPortalSlideDirFromInput(direction),
      startHeldMove: (direction) => game._startHeldMove(direction),
      moveLeft: () => game.moveLeft(),
      moveRight: () => game.moveRight(),
    }),
  });
}
