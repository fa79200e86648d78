/*
 * Connects the bot's tactics to the running game by turning the game's ports into small functions
 * and snapshots. Situation, valuation, decisions and forecast each get a set of their own, and the
 * values are read when a function is called, so the tactics follow the game without being rebuilt.
 * Whether the next piece is hidden is decided in one place and respected by both the valuation and
 * the forecast. Commands such as picking a card or using an item go back to the game through the
 * same ports.
 */
import type { AutomatedPlayPorts } from '../../app/assemblies/flow/launch-runtime-composition-parts';
import { SKULL_TYPE } from '../../rules/block-table';
import { matchStream } from '../../runtime/lobby-window';
import type { TrailerCapture } from '../../trailer/trailer-types';
import { isUnlimitedTimeMs } from '../launch/unlimited-time';
import { ADMIN_BOT_LOOKAHEAD_LIMIT } from '../piece/spawn/next-piece-forecast';
import { botSkill } from './bot-skills';
import type { RivalStream } from './situation';
import {
  createAdminBotTacticalRuntime,
  type TacticalRuntime,
  type TacticalRuntimeDeps,
} from './tactical-runtime';
import type { BotOwnState } from './valuation';

interface TacticalParts {
  trailerCapture: Pick<TrailerCapture, 'active'>;
  disableBot(): void;
}

/**
 * The flag for a hidden preview only counts in versus, survival and inferno; in other modes the
 * preview is open even if the flag is set.
 */
const isPreviewCovered = ({ _runMode: mode, _versusAttackState: attacks }: AutomatedPlayPorts): boolean =>
  (mode.versus || mode.survival || mode.inferno) && attacks.hideNextActive;

/**
 * Takes a new snapshot at each call, so the numbers in it do not change afterwards. The grid is
 * the exception: it is handed on as the live board, not copied, and must only be read.
 */
function readOwnState(api: AutomatedPlayPorts): BotOwnState {
  const { activeLevelConfig } = api._runProgress;
  const cards = api._cardState;
  const level = api._boardLevelState;
  return {
    xpValue: api._xpState.value,
    xpMax: api._xpState.threshold,
    isUnlimitedTime: isUnlimitedTimeMs(activeLevelConfig.timeMs),
    timeLeftMs: api._gameplayTiming.timeLeftMs,
    isDeathmatch: api._isDeathmatchMode(),
    deathmatchHealth: api._deathmatchRunState.health,
    deathmatchMaxHealth: api._versusRules.deathmatchMaxHealth,
    missionsComplete: api.missionsComplete(),
    cols: api._boardDimensions.cols,
    expandZoneMaxCols: api._versusExpandZoneMaxCols(),
    itemCount: api._inventoryState.visible.length,
    queuedItemCount: api._inventoryState.queued.length,
    scoreX2Count: cards.scoreX2Count,
    scoreX2Max: api.CARD_STACK_LIMITS.score_x2 ?? Infinity,
    luckCount: cards.luckCount,
    grid: api._gameBoard.grid,
    iceBootActive: level.iceBootActive,
    hookShieldActive: level.hookShieldActive || cards.hookShieldCount > 0,
    hasLockedSecret: Boolean(activeLevelConfig.secret) && !level.secretState.unlocked,
    isVersus: api._runMode.versus,
    parasiteCount: api._versusParasiteSession.entries.length,
    activeCardCount: cards.activeCards.length,
    isSkullNext: api._nextPieceChoices.type === SKULL_TYPE && !isPreviewCovered(api),
  };
}

/**
 * The state flags alone are not enough: the dialog element must also carry the class "active". If
 * the element does not exist, the optional chain gives undefined and the dialog counts as not
 * ready.
 */
function cardDialogReady(api: AutomatedPlayPorts): boolean {
  const { dialogOpen, dialogClosing, cardSelected, rerollAnimating } = api._xpState;
  return (
    !api._runMode.trailerUpgradeShowcaseArmed &&
    dialogOpen &&
    !dialogClosing &&
    !cardSelected &&
    !rerollAnimating &&
    Boolean(api.document.getElementById('xp-modal')?.classList.contains('active'))
  );
}

/**
 * Items may only be used while the run is going and the board has come to rest. An open overlay, a
 * pending resolution, an inventory exchange, a rising wall or a trailer capture each rule it out
 * by themselves.
 */
const canUseInventory = (api: AutomatedPlayPorts, { trailerCapture }: TacticalParts): boolean =>
  !trailerCapture.active &&
  api._runMode.running &&
  !api._hasBlockingOverlayOpen() &&
  !api._hasPendingBoardResolution() &&
  api.boardGravitySettledReady() &&
  !api._versusInventoryExchangeSession.state() &&
  !api._versusAttackState.wallRise;

const decisionPorts = (api: AutomatedPlayPorts, parts: TacticalParts): TacticalRuntimeDeps['decisions'] => ({
  // The skill is looked up at each call, so a change of the bot's level takes effect during a run.
  skill: () => botSkill(api._runMode.adminBotLevel),
  random: Math.random,

  xpDialogReady: () => cardDialogReady(api),
  // Weaker than the ready check above: this can hold while a reroll is still being animated or a
  // card has already been picked.
  xpDialogOpen: () => api._xpState.dialogOpen,
  cardRoll: () => api._cardState.pendingCardRoll,
  xpDialogCycle: () => api._xpState.dialogCycle,
  xpRerollsRemaining: () => api._xpState.rerollsRemaining,
  // The result is dropped, so the bot does not wait for the reroll; it notices the outcome through
  // the dialog state it reads later.
  rerollExperienceCards: () => void api._rerollExperienceCards(),
  selectXPCard: (index, card) => api._selectXPCard(index, card),

  jackpotState: () => api._jackpotRuntimeState.round,
  stopJackpotReel: () => void api._jackpotStopNextReel(),

  canUseInventory: () => canUseInventory(api, parts),
  items: () => api._inventoryState.visible,
  useItem: (index) => api._useItem(index),

  botActive: () => api._runMode.adminBot,
  demoActive: () => api._runMode.demo,
  runnerMode: () => api._botRunnerMode,
  canUseTestingShortcuts: () => api._canUseTestingShortcuts(),
  disableBot: parts.disableBot,
  specialIntro: () => api._specialIntroSession,
  closeSpecialIntro: () => api._closeSpecialIntro(),
});

/**
 * Puts the next piece first and the lookahead queue after it. The lucky flags lie in a second list
 * and are paired by index; a missing flag counts as false. A queue of types 4 and 7 with the flags
 * [true] gives the next piece, a lucky 4 and a plain 7.
 */
function visibleChoices(api: AutomatedPlayPorts) {
  const { type, lucky } = api._nextPieceChoices;
  const { lookaheadQueue, lookaheadLuckyQueue } = api._cardState;
  return [
    { type, lucky },
    ...lookaheadQueue.map((type, index) => ({ type, lucky: Boolean(lookaheadLuckyQueue[index]) })),
  ];
}

/** Gives the bot's tactics what they know and what they may do. */
export function createTacticalComposition(api: AutomatedPlayPorts, parts: TacticalParts): TacticalRuntime {
  // This object is kept for as long as the runtime lives. Its fields may change, but a new object
  // put in api._runMode would not be noticed by the functions that use this constant.
  const runMode = api._runMode;
  // Without an active method nothing counts as revealed. Situation and valuation share this
  // function, so they agree on what the bot may know.
  const isVersusRevealActive = (family: string) => Boolean(api._versusOpponentReveal.active?.(family));
  return createAdminBotTacticalRuntime({
    situation: {
      getGrid: () => api._gameBoard.grid,
      isBoardClearTarget: (cell) => api._isBoardClearTarget(cell),
      isVersus: () => runMode.versus,
      // The cast is not checked at run time, which is why the methods of RivalStream are optional
      // and are called with "?.".
      getStream: () => matchStream(api.window) as RivalStream | undefined,
      getOpponentSample: () => api._versusOpponentUiSession.sample(),
      getOpponentIntel: () => api._versusOpponentUiSession.intel(),
      isVersusRevealActive,
      getCols: () => api._boardDimensions.cols,
      getScore: () => api._runProgress.score,
      isDeathmatchMode: () => api._isDeathmatchMode(),
      getDeathmatchHealth: () => api._deathmatchRunState.health,
      getDeathmatchMaxHealth: () => api._versusRules.deathmatchMaxHealth,
    },
    valuation: { state: () => readOwnState(api), isVersusRevealActive },
    decisions: decisionPorts(api, parts),
    forecast: {
      config: () => api._runProgress.activeLevelConfig,
      level: () => api._runProgress.level,
      // A demo needs the forecast as well, even when the admin bot is off.
      active: () => runMode.adminBot || runMode.demo,
      limit: () => ADMIN_BOT_LOOKAHEAD_LIMIT,
      // Counts the queue alone, whereas visibleChoices also holds the next piece: a queue of two
      // gives 2 here and three choices there.
      visibleCount: () => api._cardState.lookaheadQueue.length,
      normalize: (choice) => api._normalizeSpawnChoice(choice),
      randomNextType: () => api.randomNextType(),
      previewCovered: () => isPreviewCovered(api),
      visibleChoices: () => visibleChoices(api),
    },
  });
}
