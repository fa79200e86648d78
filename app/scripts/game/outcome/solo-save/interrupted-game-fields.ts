/*
 * Gathers the run's scattered state into one flat record and writes it back to the same owners.
 * The registry pairs each stored name with a reader and, in nearly all cases, a writer; the
 * checkpoint turns that table into capture and restore. Values go through untouched unless a field
 * has its own rule, such as wrapping lava heat or ignoring an empty mode. Restore follows the
 * order of the table, which the next piece's type, luck and details depend on. The running, paused
 * and social session flags are captured but not written.
 */
import type { InventoryState } from '../../../inventory/types';
import { LAVA_HEAT_INTERVAL_MS } from '../../../rules/board-tuning';
import type { EarthquakeSession } from '../../blocks/earthquake/session';
import type { HiddenRewardCellSession } from '../../blocks/hidden-reward/cells';
import type { PotionLevelCompletion } from '../../blocks/potion-level-completion';
import type { SkullPotionProgress } from '../../blocks/skull/potion-progress';
import type { TransformResolutionSession } from '../../board/transform-resolution';
import type { BoardLevelState, LevelSecretState } from '../../board/types';
import type { GameplayModeSession } from '../../engine/gameplay-mode-session';
import type { CardsMode, GameplayTiming, RunMode, RunProgress } from '../../engine/types';
import type { NextPieceChoices } from '../../piece/spawn/next-piece-choices';
import type { PieceTurnController } from '../../piece/steering/piece-turn-controller';
import type { PieceDetails } from '../../piece/types';
import type { HudAwardsSession } from '../../rewards/hud/hud-awards';
import type { JackpotRuntimeState } from '../../rewards/jackpot-runtime-state';
import type { WorldRunContent } from '../../stage/world-run-content';
import type { RunStateOwner } from '../run-state-owners';
import type { LevelCompletionState, MissionState } from '../types';

/** How a field is read, and how it is written back. Without a writer it is only told. */
export type RunField = readonly [read: () => unknown, write?: (value: unknown) => void];

/** Reads and writes a fixed list of fields, in its order. */
export interface RunFieldCheckpoint {
  /**
   * Nested objects may still be the live ones, so a caller that needs a frozen moment has to copy
   * the result.
   */
  capture(): Record<string, unknown>;
  restore(state: Readonly<Record<string, unknown>>): void;
}

/**
 * Lists the table once, so capture and restore share the same names and order. Freezing protects
 * the two methods from being replaced, not the records they reach.
 */
export function createVersusInterruptedStateCheckpoint(
  fields: Readonly<Record<string, RunField>>,
): Readonly<RunFieldCheckpoint> {
  const table = Object.entries(fields);
  return Object.freeze({
    capture: () => Object.fromEntries(table.map(([name, [read]]) => [name, read()])),
    restore(state: Readonly<Record<string, unknown>>) {
      // The table leads, not the state: unknown names in the state are ignored, and a missing name
      // calls its writer with undefined. A writer that can't take undefined needs its own
      // fallback.
      for (const [name, [, write]] of table) write?.(state[name]);
    },
  });
}

/** The live records of the run. They are read and written in place, never copied. */
export interface InterruptedGameRecords {
  _runMode: RunMode;
  /**
   * The next piece is changed through setNextType rather than by assignment, because details
   * depend on the type.
   */
  _nextPieceChoices: Pick<NextPieceChoices, 'type' | 'lucky' | 'details' | 'setNextType'>;
  _runProgress: RunProgress;
  _hudAwards: Pick<
    HudAwardsSession,
    'displayedScore' | 'syncScore' | 'hookScoreAnim' | 'pendingHookStealPoints'
  >;
  _gameplayTiming: GameplayTiming;
  _levelOvertime: RunStateOwner;
  _hiddenRewardCells: Pick<HiddenRewardCellSession, 'automaticDisabled'>;
  _boardLevelState: BoardLevelState;
  _jackpotRuntimeState: JackpotRuntimeState;
  _levelCompletionState: LevelCompletionState;
  _campaignSession: {
    progressEligible: boolean;
    worldMode: string;
    practiceReturnContext: unknown;
    currentWorldNum: number | string;
  };
  _editorMode: { playtest: boolean; playContext: unknown };
  _worldRunContent: Pick<WorldRunContent, 'levelsCompletedThisRun'>;
  _gameplayModeSession: Pick<GameplayModeSession, 'socialGameplayActive'>;
  _missionState: Pick<MissionState, 'uid' | 'currentMissions'>;
  /**
   * Captured just while runMode.inferno is on; otherwise the field holds null.
   */
  _inferno: { capture(): unknown; restore(saved: unknown): void };
  _skullPotionProgress: Pick<SkullPotionProgress, 'count' | 'target'>;
  _inventoryState: InventoryState;
  _potionLevelCompletion: Pick<PotionLevelCompletion<never>, 'usePending' | 'autoRescueActive'>;
  _transformResolution: Pick<TransformResolutionSession, 'pendingFullBoardMatch'>;
  _pieceTurnController: Pick<PieceTurnController, 'boardItemCollectedThisTurn'>;
  _earthquakeSession: Pick<EarthquakeSession, 'state' | 'resolutionPending'>;
}

/** A field that goes back to where it was read. */
function kept<Owner extends object, Key extends keyof Owner>(owner: Owner, key: Key): RunField {
  return [
    () => owner[key],
    (value) => {
      owner[key] = value as Owner[Key];
    },
  ];
}

/**
 * Like kept, but turned into a boolean both ways, so a missing or null value becomes false.
 */
function flag<Owner extends object>(owner: Owner, key: keyof Owner): RunField {
  return [
    () => Boolean(owner[key]),
    (value) => {
      owner[key] = Boolean(value) as Owner[keyof Owner];
    },
  ];
}

/**
 * Brings any saved value into the range from 0 up to, but not including, one interval. With an
 * interval of 5000, 12500 gives 2500; -1 is raised to 0, and a text such as 'long' is not a number
 * and gives 0.
 */
function heatElapsed(value: unknown): number {
  const elapsed = Number(value);
  return Number.isFinite(elapsed) ? Math.max(0, elapsed) % LAVA_HEAT_INTERVAL_MS : 0;
}

/**
 * The plain fields of a run. They make way for an online match and come back after it, and every saved game holds
 * them: their names are keys of stored saves.
 */
export function createVersusInterruptedFieldRegistry(
  records: InterruptedGameRecords,
): Readonly<RunFieldCheckpoint> {
  // These names hold the owners, not their values, so later changes inside an owner are seen.
  // Putting a different owner into the records afterwards wouldn't reach the fields built here.
  const {
    _runMode: runMode,
    _nextPieceChoices: next,
    _runProgress: progress,
    _hudAwards: awards,
    _gameplayTiming: timing,
    _levelOvertime: overtime,
    _boardLevelState: boardLevel,
    _jackpotRuntimeState: jackpot,
    _levelCompletionState: gates,
    _campaignSession: campaign,
    _editorMode: editor,
    _inferno: inferno,
    _inventoryState: inventory,
    _potionLevelCompletion: potion,
    _earthquakeSession: earthquake,
  } = records;

  // Entries are written from top to bottom. Take a saved lucky type 3 with a red brick while type
  // 9 is next: the first writer sets type 3 with the old luck, the second sets the luck, and the
  // third passes the details. If the details came first, the change of type after them could empty
  // them again.
  return createVersusInterruptedStateCheckpoint({
    wasRunning: [() => runMode.running],
    wasPaused: [() => runMode.paused],
    nextType: [() => next.type, (type) => next.setNextType(type as number, next.lucky)],
    nextTypeLucky: [() => next.lucky, (lucky) => next.setNextType(next.type, lucky as boolean)],
    // The last of the three: it settles type, luck and details together.
    nextDetails: [
      () => next.details,
      (details) => next.setNextType(next.type, next.lucky, (details as PieceDetails) ?? {}),
    ],
    score: kept(progress, 'score'),
    displayedScore: [() => awards.displayedScore, (score) => awards.syncScore(score as number)],
    level: kept(progress, 'level'),
    adminUsedForRun: flag(progress, 'adminUsed'),
    cardsMode: [
      () => runMode.cardsMode,
      (mode) => {
        // An empty or missing mode keeps the one already set, so cardsMode doesn't end up blank.
        if (mode) runMode.cardsMode = mode as CardsMode;
      },
    ],
    testingLevelSkip: flag(runMode, 'testingLevelSkip'),
    dropMs: kept(timing, 'dropMs'),
    timeLeftMs: kept(timing, 'timeLeftMs'),
    levelOvertime: [() => overtime.snapshot(), (saved) => overtime.restore(saved as object)],
    automaticHiddenRewardsDisabledForLevel: kept(records._hiddenRewardCells, 'automaticDisabled'),
    activeLevelConfig: kept(progress, 'activeLevelConfig'),
    levelSecretState: [
      () => ({
        unlocked: boardLevel.secretState.unlocked,
        pendingRewards: [...boardLevel.secretState.pendingRewards],
      }),
      (secret) => {
        // Without a saved secret the level gets a locked one with no rewards, since the reader
        // above opens secretState without checking it. That reader copies the reward list, so
        // later additions don't reach a capture.
        boardLevel.secretState = (secret as LevelSecretState) ?? { unlocked: false, pendingRewards: [] };
      },
    ],
    resolvingCombo: kept(boardLevel, 'resolvingCombo'),
    jackpotState: kept(jackpot, 'round'),
    jackpotSequence: kept(jackpot, 'sequence'),
    boardIceAsyncResolution: kept(boardLevel, 'iceAsyncResolution'),
    pendingLevelAdvance: kept(gates, 'pendingAdvance'),
    timerFrozen: kept(gates, 'timerFrozen'),
    levelCompletePendingCascade: kept(gates, 'pendingCascade'),
    levelCompleteWaitingForXPReward: kept(gates, 'waitingForXPReward'),
    levelCompletionTransitionStarted: kept(gates, 'transitionStarted'),
    levelCompleteWaitingForSpace: kept(gates, 'waitingForSpace'),
    advancingThroughMap: kept(gates, 'advancingThroughMap'),
    practiceMode: kept(runMode, 'practice'),
    survivalMode: kept(runMode, 'survival'),
    campaignProgressEligible: kept(campaign, 'progressEligible'),
    campaignWorldMode: kept(campaign, 'worldMode'),
    practiceReturnContext: kept(campaign, 'practiceReturnContext'),
    editorPlayMode: kept(editor, 'playtest'),
    editorPlayContext: kept(editor, 'playContext'),
    levelsCompletedThisRun: kept(records._worldRunContent, 'levelsCompletedThisRun'),
    currentWorldNum: kept(campaign, 'currentWorldNum'),
    socialGameplaySessionActive: [() => records._gameplayModeSession.socialGameplayActive],
    mUid: kept(records._missionState, 'uid'),
    currentMissions: kept(records._missionState, 'currentMissions'),
    infernoMode: kept(runMode, 'inferno'),
    infernoBossState: [
      () => (runMode.inferno ? inferno.capture() : null),
      (saved) => {
        // A run outside inferno was captured as null, and then the boss session is left alone.
        if (saved) inferno.restore(saved);
      },
    ],
    skullTripleLinkCount: kept(records._skullPotionProgress, 'count'),
    skullTriplePotionTarget: kept(records._skullPotionProgress, 'target'),
    itemSlots: kept(inventory, 'visible'),
    queuedItemSlots: kept(inventory, 'queued'),
    gamepadSelectedItemIdx: kept(inventory, 'selectedIdx'),
    potionUseFxPending: kept(potion, 'usePending'),
    autoPotionRescueActive: kept(potion, 'autoRescueActive'),
    portalSeq: kept(boardLevel, 'portalSeq'),
    pendingMysteryRevealMatch: kept(records._transformResolution, 'pendingFullBoardMatch'),
    hookScoreAnim: kept(awards, 'hookScoreAnim'),
    pendingHookStealPoints: kept(awards, 'pendingHookStealPoints'),
    lavaHeatElapsedMs: [
      () => boardLevel.lavaHeatElapsedMs,
      (elapsed) => {
        // Wrapped on the way in, so a long saved time counts as part of one interval, not several
        // at once.
        boardLevel.lavaHeatElapsedMs = heatElapsed(elapsed);
      },
    ],
    boardItemCollectedThisTurn: kept(records._pieceTurnController, 'boardItemCollectedThisTurn'),
    lastPlacedCol: kept(boardLevel, 'lastPlacedCol'),
    earthquakeState: kept(earthquake, 'state'),
    earthquakeResolutionPending: kept(earthquake, 'resolutionPending'),
    iceBootActiveForLevel: kept(boardLevel, 'iceBootActive'),
    hookShieldActiveForLevel: kept(boardLevel, 'hookShieldActive'),
  });
}
