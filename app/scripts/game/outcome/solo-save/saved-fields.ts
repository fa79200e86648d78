// What each field of a saved game may hold. A new field of the record belongs here too.

import { BLACK_HOLE_BLOCK_TYPE, BLOCK_DEFS, STEAMPUNK_GEAR_BLOCK_TYPE } from '../../../rules/block-table';
import { isRecord } from '../../../rules/is-record';
import { CARD_COUNTER_SAVE_KEYS } from '../../cards/card-runtime-state';
import {
  all,
  either,
  flag,
  listOf,
  number,
  oneOf,
  orNull,
  partial,
  positive,
  record,
  type Shape,
  tableOf,
  text,
  whole,
} from './shape';

/** A type that a running board can hold: no placeholder of the editor. */
export const boardType: Shape = (type) =>
  type === BLACK_HOLE_BLOCK_TYPE ||
  (whole(type) && (type as number) >= STEAMPUNK_GEAR_BLOCK_TYPE && (type as number) < BLOCK_DEFS.length);

/** Games are saved at rest, so nothing that holds a running sequence holds anything. */
const idle = oneOf(null, false);
/**
 * Stricter than idle, as null isn't listed. It marks modes and waits that a kept game can't be in,
 * such as practice, inferno or an editor playtest.
 */
const never = oneOf(false);

/**
 * Spread into larger shapes. The size of the board isn't known here; places off the grid are
 * dropped when parasites and holes are restored.
 */
const place = { row: whole, col: whole };
/**
 * Cells of a secret. Their type may be any whole number, which is looser than the boardType asked
 * of pieces.
 */
const pattern = listOf(record({ ...place, type: whole }));
/**
 * A reward has a column but no row.
 */
const rewards = listOf(record({ col: whole, type: whole }));
/**
 * The id is the one field checked, both for cards waiting in a roll and for a pending upgrade tip.
 */
const card = record({ id: text });

/**
 * A plain table rather than a finished shape, so it can be spread into cells or joined with a
 * type. The next piece, the lookahead queue and the bot's forecast use it too, so a change here
 * reaches them all.
 */
const pieceDetails = {
  boardFlipIntervalMs: orNull(number),
  ...all(orNull(whole), ['mysteryTargetType', 'hiddenRewardType']),
  brickColor: orNull(text),
};

/** Of a cell or of the falling piece. */
export const cellData = partial({
  ...pieceDetails,
  kind: orNull(text),
  ...all(orNull(number), [
    'resistance',
    'anvilStrength',
    'portalSeq',
    'lockTimer',
    'spawnAge',
    'iceDir',
    '_rotation',
    '_blackHoleInitialSize',
    '_gearTurnCount',
    '_curseElapsedMs',
    '_lavaHeat',
    '_lavaHeatVisual',
    '_lavaHeatPulseOffset',
    '_hookStealCooldownMs',
    '_anvilVisualFallCellsPerSecond',
    '_secretRewardFallCellsPerSecond',
    '_skullAwakenedOpacity',
    '_curseAwakenedOpacity',
  ]),
  ...all(idle, ['portalAnim', 'portalSourceCell', 'iceSlide', '_anvilResistanceImpactFx']),
});

/**
 * Exactly three numbers. The length is read after listOf has passed, which is what makes the cast
 * hold.
 */
const point: Shape = (value) => listOf(number)(value) && (value as unknown[]).length === 3;
/**
 * The six axis orders that a three.js Euler knows.
 */
const eulerOrder = oneOf('XYZ', 'XZY', 'YXZ', 'YZX', 'ZXY', 'ZYX');

export const cellVisual = record(
  { angle: number },
  {
    ...all(flag, ['lucky', 'oriented']),
    ...all(orNull(number), ['boardFlipRemainingMs', 'boardFlipIntervalMs']),
    frontAngle: number,
    position: point,
    scale: point,
    // Three angles followed by their order, as in [0, 1.5, 0, 'XYZ']. The first three go through
    // point, so a shorter list fails on its length.
    rotation: (value) => Array.isArray(value) && point(value.slice(0, 3)) && eulerOrder(value[3]),
  },
);

/**
 * The settings of the level in play. A world may be a number or a text, just like currentWorldNum
 * in the run, and inferno must be false to agree with infernoMode there.
 */
const levelConfig = record(
  { ...all(positive, ['fallMs', 'boardCols', 'maxTypes']), ...all(number, ['level', 'globalLevel']) },
  {
    ...all(text, ['id', 'worldKey', 'worldName', 'musicTheme', 'levelTitle', 'hint']),
    ...all(flag, ['survival', 'hasSteampunkGear']),
    ...all(number, ['specialSpawnChance', 'completedMinutes']),
    world: either(number, text),
    timeMs: orNull(number),
    allowedSpecials: orNull(tableOf(flag)),
    specialSpawnPercents: orNull(tableOf(number)),
    secret: orNull(record({ pattern, rewards })),
    inferno: never,
  },
);

const mission = record(
  { kind: text, count: number, completed: number },
  { ...all(orNull(whole), ['blockIdx', 'comboSize', '_uid']), linkSize: orNull(text) },
);
/**
 * A slot holds either a plain name, such as 'potion', or a card with its id. What a card carries
 * in its payload is checked no further than being a record.
 */
const item = either(text, record({ type: oneOf('card'), cardId: text }, { payload: isRecord }));
/**
 * A card may count down in levels or in seconds, and either count may be null.
 */
const activeCard = record(
  { id: text },
  { ...all(orNull(number), ['levelsRemaining', 'secondsRemaining']), pendingActivation: flag },
);
/**
 * Takes the shape of its cells as a parameter, because goggles show cells with their types while a
 * clue shows bare places.
 */
const secretShow = (cells: Shape): Shape => orNull(record({ pattern: cells, elapsedMs: number }));

/**
 * The hazards session captures whatever plain values the attack state holds, so a value added
 * there turns up in saves without any change to the capturing code. It then needs a line here.
 * Queues are checked apart, under attackQueues.
 */
const attacks = partial({
  ...all(flag, ['reverseControlsActive', 'hideNextActive']),
  ...all(listOf(either(number, isRecord)), ['timedFallSpeed', 'timedTimeSpeed']),
  ...all(number, [
    'fallSpeedAttackBonus',
    'survivalFallSpeedSeconds',
    'survivalFallSpeedBonus',
    'reverseSecondsRemaining',
    'timeSpeedAttackBonus',
    'hideNextSecondsRemaining',
    'hideNextTurnsRemaining',
    'fallSpeedLevelGeneration',
    'reverseLevelGeneration',
    'timeSpeedLevelGeneration',
    'hideNextLevelGeneration',
    'shrinkZoneLevelGeneration',
    'messLevelGeneration',
  ]),
});

/**
 * Follows the record that the runtime checkpoint captures, with the hazards' fields at the same
 * level as the clocks. Falling rain and forecast pieces must have a type that a board can hold. A
 * bot level has to be one of the three names; if it is missing, restoring picks 'expert'.
 */
const runtime = partial({
  ...all(number, ['introBonusSeconds', 'hallucinationSeconds', 'lavaPulse']),
  timer: partial({ lastWarningSecond: orNull(number), hurryActive: flag }),
  pieceRain: orNull(
    record({
      ...all(number, ['remaining', 'untilNext']),
      falling: listOf(record({ type: boardType, ...all(number, ['row', 'col', 'elapsed', 'duration']) })),
    }),
  ),
  bombQueue: partial({ remainingMs: orNull(number), resonanceSteps: number }),
  horizontal: partial({
    ...all(oneOf(-1, 0, 1), ['currentLastDir', 'bufferedDir']),
    bufferedRemainingMs: number,
  }),
  attacks,
  attackQueues: tableOf(listOf(isRecord)),
  // Its owner takes only the counters that are any.
  campaignStats: orNull(isRecord),
  helpers: partial({
    pendingUpgradeTip: orNull(card),
    pendingSecretHint: orNull(isRecord),
    lastSecretHintIndex: whole,
    presented: listOf((value) => Array.isArray(value) && text(value[0]) && number(value[1])),
  }),
  secretReveal: partial({ goggles: secretShow(pattern), clue: secretShow(listOf(record(place))) }),
  botForecast: partial({
    choices: listOf(record({ type: boardType }, pieceDetails)),
    levelKey: orNull(text),
  }),
  adminBotLevel: oneOf('beginner', 'intermediate', 'expert'),
  adminBot: flag,
});

/**
 * The whole saved run: the fields of the interrupted-game registry together with cards,
 * experience, lookahead, board effects and runtime. Names must match the stored keys exactly.
 * Several entries lean on how capturing works: infernoBossState is null outside inferno, and a
 * falling parasite is stored as attached, so 'falling' isn't a phase here. Holes are checked just
 * as records, and restoring drops those without a core cell.
 */
export const runState = record(
  {
    // Needs both tests, since neither covers the other: 2.5 isn't whole, and -3 isn't positive.
    level: (level) => whole(level) && positive(level),
    score: positive,
    timeLeftMs: orNull(number),
    activeCards: listOf(activeCard),
    pendingCardRoll: listOf(card),
    currentMissions: listOf(mission),
    itemSlots: listOf(item),
    queuedItemSlots: listOf(item),
    lookaheadQueue: listOf(boardType),
  },
  {
    ...all(idle, [
      'resolvingCombo',
      'jackpotState',
      'jackpotSequence',
      'pendingLevelAdvance',
      'infernoBossState',
      'hookScoreAnim',
      'earthquakeState',
    ]),
    ...all(never, [
      'practiceMode',
      'infernoMode',
      'editorPlayMode',
      'boardIceAsyncResolution',
      'levelCompletePendingCascade',
      'levelCompleteWaitingForXPReward',
      'levelCompletionTransitionStarted',
      'levelCompleteWaitingForSpace',
      'potionUseFxPending',
      'xpDialogOpen',
      'xpRewardQueued',
      'xpRewardDeferred',
    ]),
    ...all(flag, [
      'wasRunning',
      'wasPaused',
      'nextTypeLucky',
      'testingLevelSkip',
      'automaticHiddenRewardsDisabledForLevel',
      'timerFrozen',
      'advancingThroughMap',
      'survivalMode',
      'campaignProgressEligible',
      'socialGameplaySessionActive',
      'autoPotionRescueActive',
      'pendingMysteryRevealMatch',
      'boardItemCollectedThisTurn',
      'earthquakeResolutionPending',
      'iceBootActiveForLevel',
      'hookShieldActiveForLevel',
      'xpCardSelected',
      'deferXPRewardUntilBoardSettled',
      'xpDialogClosing',
      'xpRerollAnimating',
      'levelBonusXPDeferredResolution',
      'xpDialogUsesDeferredChoice',
      'hideNextActive',
    ]),
    ...all(number, [
      ...CARD_COUNTER_SAVE_KEYS,
      'displayedScore',
      'levelsCompletedThisRun',
      'mUid',
      'skullTripleLinkCount',
      'skullTriplePotionTarget',
      'gamepadSelectedItemIdx',
      'portalSeq',
      'pendingHookStealPoints',
      'lavaHeatElapsedMs',
      'lastPlacedCol',
      'xpValue',
      'xpKbIdx',
      'xpPendingValue',
      'xpDialogCycle',
      'xpRerollsRemaining',
      'xpDeferredRewardChoices',
      'legendaryResonanceEarthquakes',
      'highscoreRunDurationSeconds',
      'bombDroughtCount',
      'hideNextTurnsRemaining',
    ]),
    ...all(positive, ['dropMs', 'xpThreshold']),
    ...all(text, [
      'campaignWorldMode',
      'xpActionFocus',
      'xpForcedLegendaryCardId',
      'legendaryResonanceWorldKey',
      'legendaryResonanceRolledLevelKey',
    ]),
    ...all(orNull(isRecord), ['practiceReturnContext', 'editorPlayContext']),
    adminUsedForRun: orNull(flag),
    cardsMode: oneOf('mixed', 'versus'),
    currentWorldNum: either(number, text),
    nextType: boardType,
    nextDetails: partial(pieceDetails),
    lookaheadLuckyQueue: listOf(flag),
    lookaheadDetailsQueue: listOf(partial(pieceDetails)),
    activeLevelConfig: levelConfig,
    levelSecretState: record({ unlocked: flag, pendingRewards: rewards }),
    levelOvertime: partial({
      ...all(number, ['elapsedMs', 'extraTimeMs', 'speedFloor']),
      officialMs: orNull(number),
      ...all(flag, ['active', 'overtime', 'timeCardsBlocked']),
    }),
    survivalProgress: partial({ level: positive, matchPoints: number, economy: tableOf(number) }),
    survivalHazards: partial({ pendingId: text, ...all(number, ['warningTurns', 'recoveryTurns']) }),
    hiddenRewards: listOf(whole),
    parasites: listOf(
      record({
        ...place,
        data: partial({
          phase: oneOf('attached', 'draining'),
          ...all(number, ['drainElapsedMs', 'drainPoints', 'baseScale', 'offsetX', 'offsetY']),
        }),
      }),
    ),
    boardEffects: record({ holes: listOf(isRecord), skullShields: listOf(record(place)) }),
    runtime,
  },
);
