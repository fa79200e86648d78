/*
 * Wires the spawn rules into one object and hands out their functions. A next piece starts as a
 * weighted or lucky draw, passes through the board-flip draws, gets its details from the versus
 * random session and ends up in the choice session with its lookahead. Mode, level, grid and card
 * state are read when a draw happens, not when the parts are built. The order of construction
 * matters: the special rules feed the luck rules, these feed the level choice, and that feeds the
 * flip draws, which refer back to the choice session.
 */
import type { SpawnRuntimeComposition, SpawnRuntimeCompositionPorts } from '../../../app/ports/spawn-runtime';
import {
  BOMB_TYPE,
  blockIdToIndex,
  configuredStandardTypes,
  HOOK_TYPE,
  NORMAL_BLOCK_COUNT,
  PORTAL_TYPE,
  SKULL_TYPE,
  SPECIAL_TYPE_BY_ID,
} from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { matchKind } from '../../../rules/link-scoring';
import {
  DEATHMATCH_SPECIAL_SPAWN_WEIGHTS,
  DEATHMATCH_SPECIAL_UNLOCK_ORDER,
  NON_DROPPABLE_SPECIAL_IDS,
  SPECIAL_SPAWN_WEIGHTS,
} from '../../../rules/special-spawn-odds';
import { isHiddenRewardContainerType } from '../../blocks/hidden-reward/containers';
import { createLuckSpawnRules } from '../../board/spawn/luck-spawn-rules';
import { createSpecialSpawnRuntime } from '../../board/spawn/special-spawn-runtime';
import { createDeathmatchProgression } from '../../deathmatch/deathmatch-progression';
import { survivalBombPressure } from '../../survival/survival-bomb-pressure';
import { createSurvivalSpecialRules } from '../../survival/survival-special-rules';
import { createPieceDetailDraws } from '../piece-details';
import { createVersusSynchronizedRandomSession } from '../versus-random';
import { createLevelSpawnChoice, type LevelSpawnChoiceDeps } from './level-spawn-choice';
import { createNextPieceChoiceSession, type NextPieceChoices } from './next-piece-choices';
import { createSingleBoardFlipDraws } from './single-board-flip';
import { survivalBrickType, survivalFallMs } from './survival-pieces';

/** Special pieces of a level that sets no chance of its own. */
export const DEFAULT_SPECIAL_SPAWN_CHANCE_PERCENT = 10;
/**
 * These bounds and the default are percentages, not fractions, and go to the spawn rules as one
 * set.
 */
export const MIN_SPECIAL_SPAWN_CHANCE_PERCENT = 0;
export const MAX_SPECIAL_SPAWN_CHANCE_PERCENT = 100;
/** Designers set chances in these steps. */
export const SPECIAL_SPAWN_PERCENT_STEP = 0.1;

/** Everything that decides what enters the board. */
export function createSpawnRuntimeComposition(api: SpawnRuntimeCompositionPorts): SpawnRuntimeComposition {
  // Taken once, so a Math.random replaced later doesn't reach the parts that receive it here.
  const random = Math.random;
  // Both objects are kept from here on: a changed field such as the grid or a mode flag is seen,
  // but a new object put on the api is not.
  const { _gameBoard: gameBoard, _runMode: runMode } = api;
  // Goes through the api on each call, so a replaced card state is picked up; the same holds for
  // the config below.
  const cardState = () => api._cardState;
  const config = () => api._runProgress.activeLevelConfig;
  const isDeathmatch = (): boolean => api._isDeathmatchMode();
  const isProgressiveMode = (): boolean => runMode.survival || isDeathmatch();
  const survivalLevel = (): number => api._survivalProgress.level;
  // A level that asks for more types than there are normal blocks gets NORMAL_BLOCK_COUNT.
  const activeTypeCount = (): number => Math.min(config().maxTypes, NORMAL_BLOCK_COUNT);

  const bombDroughtBonus = (): number =>
    api._bombDrought.bonusPercent({
      survival: runMode.survival,
      deathmatch: isDeathmatch(),
      survivalLevel: survivalLevel(),
      count: api._bombDrought.count,
    });

  // Percentage points from the state of the grid, plus the drought bonus: 5 and 3 would give 8.
  const survivalBombBonus = (): number =>
    survivalBombPressure({
      grid: gameBoard.grid,
      rows: BOARD_ROWS,
      cols: api._boardDimensions.cols,
    }).bonusPercent + bombDroughtBonus();

  const rules = createSpecialSpawnRuntime({
    createDeathmatchProgression,
    createSurvivalSpecialRules,
    deathmatchDeps: {
      unlockOrder: DEATHMATCH_SPECIAL_UNLOCK_ORDER,
      spawnWeights: DEATHMATCH_SPECIAL_SPAWN_WEIGHTS,
      progressionIntervalSeconds: api.DEATHMATCH_PROGRESSION_INTERVAL_SECONDS,
      initialSpecialTypes: api.DEATHMATCH_INITIAL_SPECIAL_TYPES,
      initialStandardTypes: api.DEATHMATCH_INITIAL_STANDARD_TYPES,
      maxSpeedMinutes: api.DEATHMATCH_MAX_SPEED_MINUTES,
    },
    survivalDeps: { spawnWeights: SPECIAL_SPAWN_WEIGHTS },
    spawnDeps: {
      specialWeights: SPECIAL_SPAWN_WEIGHTS,
      deathmatchWeights: DEATHMATCH_SPECIAL_SPAWN_WEIGHTS,
      specialTypeById: SPECIAL_TYPE_BY_ID,
      nonDroppableIds: NON_DROPPABLE_SPECIAL_IDS,
      defaultChance: DEFAULT_SPECIAL_SPAWN_CHANCE_PERCENT,
      minChance: MIN_SPECIAL_SPAWN_CHANCE_PERCENT,
      maxChance: MAX_SPECIAL_SPAWN_CHANCE_PERCENT,
    },
    getConfig: config,
    isDeathmatch,
    bombDroughtBonus,
    // Null outside survival, which the rules can tell from a bonus of 0. In survival the sum
    // already contains the drought bonus that is also passed on its own.
    survivalBombBonus: () => (runMode.survival ? survivalBombBonus() : null),
  });

  // In survival a drawn brick is rolled again for its condition, from the same source: 0.59 gives
  // a damaged one, 0.6 a whole one. A brick therefore uses up one more number than the weighted
  // draw alone, which shifts what a seeded source yields next.
  const weightedSpecialType: LevelSpawnChoiceDeps['weightedSpecialType'] = (entries, source) => {
    const type = rules.spawn.weightedType(entries, source);
    return runMode.survival ? survivalBrickType(type, source) : type;
  };

  // Receives the wrapped weighted draw, so the survival split of bricks also holds for the
  // specials that luck draws with it.
  const luck = createLuckSpawnRules({
    getCardCount: () => cardState().luckCount,
    getGrid: () => gameBoard.grid,
    getCols: () => api._boardDimensions.cols,
    getRows: () => BOARD_ROWS,
    getMissions: () => api._missionState.currentMissions,
    activeTypeCount,
    configuredStandardTypes,
    blockIdToIndex,
    // Looked up on the api at each call, which also keeps its `this`.
    anchoredMatchGroup: (row, col) => api.anchoredMatchGroup(row, col),
    matchKind,
    specialRollPool: rules.spawn.rollPool,
    weightedSpecialType,
    random,
    normalBlockCount: NORMAL_BLOCK_COUNT,
    skullType: SKULL_TYPE,
    bombType: BOMB_TYPE,
    portalType: PORTAL_TYPE,
    hookType: HOOK_TYPE,
  });

  const levelChoice = createLevelSpawnChoice({
    activeTypeCount,
    specialRollPool: rules.spawn.rollPool,
    weightedSpecialType,
    luckyBoardChoice: luck.randomChoice,
    random,
  });

  // Gets the mode flags as functions, because the session outlives a change of mode. The piece
  // details below take their randomness from it, so it has to exist before them.
  const versusRandom = createVersusSynchronizedRandomSession({
    activeLevelConfig: config,
    isVersusMode: () => runMode.versus,
    isCoopMode: () => runMode.coop,
    rollXPCards: (count, options) => api._rollXPCards(count, options),
    experienceChoiceCount: () => api._experienceChoiceCount(),
    // Empties the queues in place, so other holders of these arrays see the change too. All three
    // go together with the bot's forecast; entries left in one would date from before the reset.
    resetForecast() {
      const { lookaheadQueue, lookaheadLuckyQueue, lookaheadDetailsQueue } = cardState();
      for (const queue of [lookaheadQueue, lookaheadLuckyQueue, lookaheadDetailsQueue]) queue.length = 0;
      api._adminBotForecast.resetForLevel();
    },
    random,
  });

  const draws = createSingleBoardFlipDraws({
    ...levelChoice,
    gameBoard,
    coopPeerPiece: () => api._coopPeerPieceSession.piece,
    // `choices` is declared further down, so this may run only after the composition is built. A
    // call during the construction of the draws would throw a ReferenceError.
    nextType: () => choices.type,
    lookahead: cardState,
  });

  // Closes the circle with the flip draws: they read the next type from here, and this session
  // draws its level choices through them.
  const choices: NextPieceChoices = createNextPieceChoiceSession({
    lookahead: cardState,
    prepareChoice: createPieceDetailDraws({
      nextGameplayRandom: versusRandom.nextGameplayRandom,
      nextGameplayRandomGenerator: versusRandom.nextGameplayRandomGenerator,
      randomMysteryRevealType: levelChoice.randomMysteryRevealType,
      isHiddenRewardContainerType,
      chooseBrickHiddenRewardType: (value) => api._hiddenRewardCells.chooseBrickHiddenRewardType(value),
    }),
    randomLevelSpawnChoice: draws.randomLevelSpawnChoice,
    isVersusMode: () => runMode.versus,
    piecesSynchronized: versusRandom.piecesSynchronized,
    pieceRandom: versusRandom.pieceRandom,
    isProgressiveMode,
    // A special other than a bomb is recorded too, with false. The mode is asked at that moment,
    // and survival and deathmatch both count as progressive.
    recordSpecialGeneratedChoice: (type) =>
      api._bombDrought.recordGenerated(type === BOMB_TYPE, isProgressiveMode()),
    prependHiddenChoice: (choice) => api._adminBotForecast.prependHiddenChoice(choice),
  });

  // The session functions are handed out detached from their objects, so they must not rely on
  // `this`; called from here, it would be this composition.
  return {
    DEFAULT_SPECIAL_SPAWN_CHANCE_PERCENT,
    SPECIAL_SPAWN_PERCENT_STEP,

    _nextPieceChoices: choices,
    _normalizeSpawnChoice: choices.normalize,
    _setNextChoice: choices.setNextChoice,
    _pushLookaheadChoice: choices.pushLookaheadChoice,
    _popLookaheadChoice: choices.popLookaheadChoice,
    randomNextType: choices.randomNextType,

    activeTypeCount,
    randomConfiguredStandardType: levelChoice.randomConfiguredStandardType,
    randomTypeFromPool: draws.randomTypeFromPool,
    // Drops whatever a caller passes, so a random source can't be given from outside. The piece
    // details get the unwrapped function instead.
    randomMysteryRevealType: () => levelChoice.randomMysteryRevealType(),
    clampSpecialSpawnChancePercent: rules.spawn.clampChance,
    roundSpecialSpawnPercent: rules.spawn.roundPercent,
    // Undefined, NaN and text that isn't a number show as 0%. The language is asked on each call;
    // in English 12.346 becomes 12.35%.
    formatSpawnPercent: (value) =>
      `${(Number(value) || 0).toLocaleString(api.localeForLang(), { maximumFractionDigits: 2 })}%`,

    _versusRandom: versusRandom,
    _configureVersusPieceSequence: versusRandom.configure,
    _resetVersusPieceSequenceForLevel: versusRandom.resetForLevel,
    _rollSynchronizedCardOffer: versusRandom.rollSynchronizedCardOffer,
    _versusGameplayRandomForEvent: versusRandom.gameplayRandomForEvent,
    _versusNextGameplayRandom: versusRandom.nextGameplayRandom,
    _versusNextGameplayRandomGenerator: versusRandom.nextGameplayRandomGenerator,

    // The default is worked out at each call, so leaving the level out asks for the current one.
    // Level 3 has two completed levels: 500 × 0.98² = 480.2 ms, before the value is normalized for
    // play.
    _survivalFallMs: (level = survivalLevel()) => survivalFallMs(level),
    _survivalSpecialConfiguration: (level = survivalLevel()) => rules.survival.configuration(level),
    _survivalUnlockedSpecialIds: (level = survivalLevel()) => rules.survival.unlockedSpecialIds(level),
    // Without an argument it answers for the present moment of the run. The versus rules are read
    // on each call, so changed settings count from the next question on.
    _deathmatchProgressionConfiguration: (elapsedSeconds = api._deathmatchRunState.elapsedSeconds) =>
      rules.deathmatch.configuration({
        elapsedSeconds,
        specialChance: api._versusRules.deathmatchSpecialChance,
        blockTypes: api._versusRules.deathmatchBlockTypes,
        initialSpeedPercent: api._versusRules.deathmatchInitialSpeedPercent,
        maxSpeedPercent: api._versusRules.deathmatchMaxSpeedPercent,
      }),
  };
}
