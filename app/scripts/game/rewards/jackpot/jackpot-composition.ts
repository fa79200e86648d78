/*
 * Builds the parts of the jackpot once and connects them with each other and with the game's
 * ports. They share one held state, with the round, the sequence and the closing timer, which they
 * read through small functions so that they see its present value. Requests to stop a reel, from
 * the pointer, the gamepad, a timer or a caller outside, pass through `shared` before they reach
 * `motion`. Some parts need others that are built further down; those references sit inside arrow
 * functions and must not run before the composition is complete.
 */
import type { GamePorts } from '../../../app/ports/game-ports';
import type { JackpotSounds } from '../../../audio/cues/jackpot-sounds';
import { translateMountedDom } from '../../../i18n/translate-mounted-dom';
import { hourglassTimeRewardSeconds, TREASURE_CHEST_SCORE_REWARDS } from '../../../rules/block-catalog';
import {
  BLOCK_DEFS,
  BOARD_CLEAR_TYPE,
  CARD_UPGRADE_TYPE,
  CHEST_BRONZE_TYPE,
  CHEST_GOLD_TYPE,
  CHEST_JEWELS_TYPE,
  CHEST_SILVER_TYPE,
  configuredStandardTypes,
  EARTHQUAKE_TYPE,
  GOLDBAG_TYPE,
  HOURGLASS_BRONZE_TYPE,
  HOURGLASS_GOLD_TYPE,
  HOURGLASS_SILVER_TYPE,
  isHourglassType,
  isTreasureChestType,
  POTION_TYPE,
  SKULL_TYPE,
} from '../../../rules/block-table';
import { BOARD_ROWS, JACKPOT_TRIGGER_LINK_SIZE } from '../../../rules/board-tuning';
import { groupScore, linkMultiplier } from '../../../rules/link-scoring';
import { GOLDBAG_SCORE_REWARD } from '../../blocks/treasure-reward-session';
import type { GameplayIntroController } from '../../launch/hints/gameplay-intro-types';
import { isUnlimitedTimeMs } from '../../launch/unlimited-time';
import { createAdminJackpotTest } from './admin-jackpot-test';
import { type JackpotTextKey, jackpotEffectLabel, jackpotText, jackpotTimeEffectLabel } from './jackpot-copy';
import { createJackpotHudController } from './jackpot-hud-controller';
import { createJackpotMotionController, type JackpotMotionController } from './jackpot-motion-controller';
import { createJackpotOutcomeResolver } from './jackpot-outcome-resolver';
import { createJackpotRoundController, type JackpotRoundController } from './jackpot-round-controller';
import { createJackpotRuntimePolicy, type JackpotRuntimePolicy } from './jackpot-runtime-policy';
import { createJackpotSessionLifecycle, type JackpotSessionLifecycle } from './jackpot-session-lifecycle';
import { JACKPOT_VIEW, type JackpotView } from './jackpot-view';
import { createSharedJackpotRounds } from './shared-jackpot-rounds';

/**
 * Naming the ports one by one makes the compiler reject any use of `api` that is not listed here.
 */
export type JackpotPorts = Pick<
  GamePorts,
  | '_addCascadeWaveScore'
  | '_awardBoardClear'
  | '_awardEarthquake'
  | '_awardGoldBag'
  | '_awardPotion'
  | '_awardTreasureChest'
  | '_awardUpgradeCard'
  | '_boardDimensions'
  | '_boardLevelState'
  | '_bombEarthquakeQueue'
  | '_canUseTestingShortcuts'
  | '_cardActivationRules'
  | '_cardInnerMarkup'
  | '_cardState'
  | '_cardText'
  | '_completeFinishedMissionsBeforeResume'
  | '_coopModal'
  | '_earthquakeSession'
  | '_finalizeCascadeScore'
  | '_flushJackpotRewardNotices'
  | '_gamepadButtonEdge'
  | '_gameplayIntroController'
  | '_inputModeSession'
  | '_isDeathmatchMode'
  | '_isPotionAvailable'
  | '_jackpotRuntimeState'
  | '_jackpotSounds'
  | '_jokerTransformSession'
  | '_languagePreferences'
  | '_levelCompletionState'
  | '_maybeStartJackpotSequence'
  | '_mysteryRevealSession'
  | '_newCascadeState'
  | '_pushedBoardState'
  | '_queueJackpotRewardNotice'
  | '_resetGameplayInputState'
  | '_runMode'
  | '_runProgress'
  | '_setControlInputMode'
  | '_setPointerInputActive'
  | '_specialIntroSession'
  | '_trailerCapture'
  | '_updateRankDisplay'
  | '_versusNextGameplayRandomGenerator'
  | 'blockAssetUrl'
  | 'cancelFrame'
  | 'cancelTimeout'
  | 'CARD_DEFS'
  | 'CARD_STACK_LIMITS'
  | 'document'
  | 'localeForLang'
  | 'performance'
  | 'playJackpotResultSound'
  | 'requestFrame'
  | 'resumeGameplayIfNotPaused'
  | 'showFloatingText'
  | 'showPauseMenu'
  | 'startTimeout'
  | 't'
  | 'tLabel'
  | 'triggerScoreCounter'
  | 'updateUI'
>;

/** The jackpot as the rest of the game reaches it. */
export interface JackpotComposition {
  _jackpotPolicy: JackpotRuntimePolicy;
  /** For the screen of a co-op partner: `activate` and `applyRemoteStop`. */
  _jackpotMotion: JackpotMotionController;
  _jackpotRoundController: JackpotRoundController;
  /** Every stop goes through it. */
  _jackpotStopNextReel(forcedKey?: string | null, allowWithoutInput?: boolean): boolean;
  /**
   * These types come from the part that supplies the method, so a change to its signature carries
   * over to callers.
   */
  _pauseJackpotForMenu: JackpotSessionLifecycle['pause'];
  _resumeJackpotAfterPause: JackpotSessionLifecycle['resume'];
  _cancelJackpotSequenceForExit: JackpotSessionLifecycle['cancel'];
  _updateJackpotInstruction(): void;
  _showJackpotHelp: GameplayIntroController['showJackpot'];
  _adminForceJackpotOutcome: JackpotMotionController['forceOutcome'];
  _launchAdminJackpotTest(): boolean;
}

/**
 * The keys are the names under which the policy receives these block types.
 */
const SPECIAL_TYPES = {
  skull: SKULL_TYPE,
  potion: POTION_TYPE,
  earthquake: EARTHQUAKE_TYPE,
  goldbag: GOLDBAG_TYPE,
  boardClear: BOARD_CLEAR_TYPE,
  cardUpgrade: CARD_UPGRADE_TYPE,
};
const CHEST_TYPES = {
  bronze: CHEST_BRONZE_TYPE,
  silver: CHEST_SILVER_TYPE,
  gold: CHEST_GOLD_TYPE,
  jewels: CHEST_JEWELS_TYPE,
};
const HOURGLASS_TYPES = {
  bronze: HOURGLASS_BRONZE_TYPE,
  silver: HOURGLASS_SILVER_TYPE,
  gold: HOURGLASS_GOLD_TYPE,
};
/**
 * The place of the text for lost points, in the coordinates `showFloatingText` takes.
 */
const PENALTY_NOTICE = { x: 0, y: 0.55 };

export function createJackpotComposition(
  api: JackpotPorts,
  view: JackpotView = JACKPOT_VIEW,
): JackpotComposition {
  // Taken off `api` once and called without it, so these functions can't depend on `this`. Ports
  // written as `api.name()` inside an arrow function are looked up at each call instead.
  const { document, startTimeout, cancelTimeout, cancelFrame } = api;
  // Both objects are kept for good and their fields read when needed. Their contents may change at
  // any time, but a new object put on `api` later would go unseen here.
  const { _jackpotRuntimeState: held, _runMode: runMode } = api;
  const random = Math.random;
  const now = () => api.performance.now();
  // Looked up at each use, so the sounds need not exist while the composition is built.
  const sounds = () => api._jackpotSounds as JackpotSounds;
  // Read for each text, so a change of language shows in the next one drawn.
  const language = (): string => api._languagePreferences.language;
  const text = (key: JackpotTextKey) => jackpotText(language(), key);
  const standardTypes = () => configuredStandardTypes();
  // Passed on below under the name `isDeathmatchMode`, so wherever a part asks for deathmatch, an
  // inferno run gets the same answer.
  const hasNoJackpot = () => api._isDeathmatchMode() || runMode.inferno;
  // Without a round this passes undefined as the reels.
  const startReelSounds = () => sounds().startReels(held.round?.reels);
  // Settings that came with a shared round. Where they exist, they go before this player's own
  // policy.
  const sharedConfig = () => held.round?.sharedConfig;

  // Stacks, round and run mode are passed as functions, because cards and modes change after the
  // policy is built.
  const policy = createJackpotRuntimePolicy({
    appliedCardStacks: (family) => api._cardActivationRules.appliedFamilyStackCount(family),
    stackLimits: api.CARD_STACK_LIMITS,
    luckStacks: () => api._cardState.luckCount,
    round: () => held.round,
    standardTypes,
    blockDefs: BLOCK_DEFS,
    assetUrl: (def) => api.blockAssetUrl(def),
    chestTypes: CHEST_TYPES,
    hourglassTypes: HOURGLASS_TYPES,
    unlimitedTime: () => isUnlimitedTimeMs(api._runProgress.activeLevelConfig.timeMs),
    survivalMode: () => runMode.survival,
    potionAvailable: () => api._isPotionAvailable(),
    specialTypes: SPECIAL_TYPES,
    linkSize: JACKPOT_TRIGGER_LINK_SIZE,
    groupScore,
    linkMultiplier,
  });

  // The effects stored with the running sequence, if there is one. The HUD prefers them to the
  // present card state, so what it shows stays in step with the sequence.
  const effects = () => held.sequence?.effects;
  const hud = createJackpotHudController({
    ...view,
    document,
    state: () => held.round,
    cardState: () => effects() ?? api._cardState,
    cardDefs: () => api.CARD_DEFS,
    cardText: (field) => api._cardText(field),
    cardInnerMarkup: (def) => api._cardInnerMarkup(def),
    // Only null or undefined falls through to the policy: a stored 0 stays 0, even when the policy
    // would now answer 2.
    brakeStacks: () => effects()?.brakeStacks ?? policy.brakeStacks(),
    timeStacks: () => effects()?.timeStacks ?? policy.timeStacks(),
    luckAssistPercent: () => effects()?.luckAssistPercent ?? policy.luckAssistPercent(),
    effectLabel: (kind, percent) => jackpotEffectLabel(language(), kind, percent),
    timeEffectLabel: (stacks) => jackpotTimeEffectLabel(language(), stacks),
    text,
    inputSource: () => api._inputModeSession.source(),
    timerSegmentMs: policy.reelTimeSegmentMs,
    playTimerSegmentSpentSound: () => sounds().playTimerSegmentSpent(),
    now,
  });

  // Handles the timers, the pause and the cancelling of a round. It works on the same held state
  // as the round controller, so what one of them clears is gone for the other too.
  const lifecycle = createJackpotSessionLifecycle({
    startTimeout,
    cancelTimeout,
    cancelFrame,
    getState: () => held.round,
    getExitTimer: () => held.exitTimer,
    setExitTimer(timer) {
      held.exitTimer = timer;
    },
    clearSession: held.clearRound,
    renderReelTimer: hud.renderReelTimer,
    // With 5 segments in the shared settings and 3 from the policy, the timer gets 5; without
    // shared settings it gets 3. The time limit below is chosen the same way.
    reelTimeSegmentCount: () => sharedConfig()?.segments ?? policy.reelTimeSegmentCount(),
    reelTimeLimitMs: () => sharedConfig()?.timeLimit ?? policy.reelTimeLimitMs(),
    playTimerSegmentSpentSound: () => sounds().playTimerSegmentSpent(),
    // `shared` is declared further down. Naming its method directly here would read it before it
    // is set and throw, while the arrow function reads it when a timer asks for a stop.
    stopNextReel: (forcedKey, allowWithoutInput) => shared.stopNextReel(forcedKey, allowWithoutInput),
    now,
    stopReelSounds: (immediate) => sounds().stopAllReels(immediate),
    startReelSounds,
    updateInstruction: hud.updateInstruction,
    setViewPaused: (paused) => view.setJackpotViewPaused(document, paused),
    releaseView: () => view.releaseJackpotView(document),
  });

  // `motion` and `shared` need each other: `shared` receives the function that stops a reel, while
  // `motion` waits for the start, reports stops and sends its own stop requests through `shared`.
  // That is why one side of each pair is wrapped in a function.
  const motion: JackpotMotionController = createJackpotMotionController({
    startTimeout,
    cancelTimeout,
    requestFrame: api.requestFrame,
    state: () => held.round,
    waitForSharedStart: () => shared.waitForStart(),
    onStop: (round, index) => shared.relayStop(round, index),
    now,
    random,
    renderReel: view.renderJackpotReel,
    renderReelTimer: hud.renderReelTimer,
    updateInstruction: hud.updateInstruction,
    startReelTimer: lifecycle.startReelTimer,
    clearReelTimer: lifecycle.clearReelTimer,
    scheduleAutoStop: (round) => lifecycle.scheduleNextAutoStop(round),
    clearAutoStopTimers: lifecycle.clearAutoStopTimers,
    startReelSounds,
    stopReelSound: (index) => sounds().stopReel(index),
    playReelStopSound: (index) => sounds().playReelStop(index),
    assistWindow: policy.assistWindow,
    // Resolving belongs to the round controller, which is built after this part.
    resolveRound: () => rounds.resolveRound(),
    canUseTestingShortcuts: () => api._canUseTestingShortcuts(),
    // Goes to `shared` and not straight to the function of `motion` itself, so these stops take
    // the same path as a press of the pointer.
    stopNextReel: (key, allowWithoutInput) => shared.stopNextReel(key, allowWithoutInput),
  });

  const centreRow = Math.floor(BOARD_ROWS / 2);
  // Chest and gold bag awards expect a cell, and a jackpot has none on the board, so they get the
  // middle one. Columns are read at each award, since the board's width can change; with 7 columns
  // the middle is 3, counted from 0.
  const centreColumn = () => Math.floor(api._boardDimensions.cols / 2);
  // One options object shared by the four awards below that take it.
  const silent = { silent: true };
  // Turns the symbols on the reels into score changes and awards. It reads and writes the real
  // score directly, while bonus points take the way through the cascade.
  const outcomes = createJackpotOutcomeResolver({
    score: () => api._runProgress.score,
    setScore(value) {
      api._runProgress.score = value;
    },
    scoreDeltaRounding: policy.scoreDeltaRounding,
    updateScoreUi: () => api.updateUI({ preserveScore: true }),
    updateRankDisplay: () => api._updateRankDisplay(),
    triggerScoreCounter: () => api.triggerScoreCounter(),
    showPenalty: (loss) => api.showFloatingText(loss, PENALTY_NOTICE.x, PENALTY_NOTICE.y, 'danger'),
    skullLuckSaveChance: policy.skullLuckSaveChance,
    random,
    tripleLinkScore: policy.tripleLinkScore,
    rewardMultiplier: policy.rewardMultiplier,
    addBonus(points) {
      // The bonus goes to the cascade of the running sequence and not to the score. Without a
      // sequence the points are dropped.
      const cascade = held.sequence?.cascadeState;
      // A missing or unreadable bonus counts as 0: 200 added to nothing gives 200, and another 300
      // makes 500.
      if (cascade) cascade.jackpotBonus = (Number(cascade.jackpotBonus) || 0) + points;
    },
    text,
    locale: () => api.localeForLang(),
    // The result takes the way through `shared`, which gets the view's own function for it below.
    setResult: (label, value, state, variant) => shared.setResult({ label, value, state, variant }),
    awardPotion: () => api._awardPotion(silent),
    awardEarthquake: () => api._awardEarthquake(silent),
    awardBoardClear: () => api._awardBoardClear(silent),
    awardUpgradeCard: () => api._awardUpgradeCard(silent),
    queueRewardNotice: (kind, value) => api._queueJackpotRewardNotice(kind, value),
    isTreasureChestType,
    // A chest type without an entry in the table is worth 0 here.
    treasureChestScore: (type) => TREASURE_CHEST_SCORE_REWARDS.get(type) ?? 0,
    awardTreasureChest: (type) => api._awardTreasureChest(type, centreRow, centreColumn()),
    isHourglassType,
    hourglassTimeRewardSeconds,
    awardGoldBag: () => api._awardGoldBag(centreRow, centreColumn()),
    goldbagType: GOLDBAG_TYPE,
    goldbagScore: GOLDBAG_SCORE_REWARD,
  });

  // Of the parts built here, only this one is told whether the run is co-op. The others use the
  // functions it offers for stops, results, held score and outcomes, so they need no case of their
  // own for it. `motion` and `outcomes` exist by now, so their methods can be handed over
  // directly.
  const shared = createSharedJackpotRounds({
    isCoopMode: () => runMode.coop,
    dialog: () => api._coopModal,
    round: () => held.round,
    sequence: () => held.sequence,
    stopNextReel: motion.stopNextReel,
    resolveOutcome: outcomes.resolve,
    showResult: ({ label, value, state, variant }) =>
      view.setJackpotResult(document, label, value, state, variant),
    addCascadeWaveScore: (cascade, points) => api._addCascadeWaveScore(cascade, points),
  });

  function onPointerDown(event: PointerEvent): void {
    // Only the main button stops a reel; other buttons pass through untouched.
    if (event.button !== 0) return;
    event.preventDefault();
    // Keeps the press from reaching handlers further out, which could take it as a second action.
    event.stopPropagation();
    api._setPointerInputActive();
    shared.stopNextReel();
  }

  function mountView(): void {
    const { overlay, fresh } = view.mountJackpotView(document);
    // The listener, the label and the translation belong to the overlay, so they are added only
    // when the view reports a new one. A later round on the same overlay returns here.
    if (!fresh) return;
    overlay.addEventListener('pointerdown', onPointerDown);
    overlay.setAttribute('aria-label', api.t('jackpot.aria'));
    translateMountedDom(overlay, api.t);
  }

  // The intro controller is fetched at each call, so it may be created after the jackpot.
  const showHelp: JackpotComposition['_showJackpotHelp'] = (afterClose, options) =>
    api._gameplayIntroController().showJackpot(afterClose, options);

  // Leads a round from its start to the return to play. It uses the view, the policy, `motion` and
  // `lifecycle`, and stores round and sequence in the held state, where the other parts find them.
  const rounds: JackpotRoundController = createJackpotRoundController({
    startTimeout,
    cancelTimeout,
    cancelFrame,
    gamePaused: () => runMode.paused,
    // A hint still counts as open while it closes.
    hintOpen: () => api._specialIntroSession.active || api._specialIntroSession.closing,
    gamepadButtonEdge: (pad, button) => api._gamepadButtonEdge(pad, button),
    markGamepadInput: () => api._setControlInputMode('gamepad'),
    showPauseMenu: () => api.showPauseMenu({ jackpot: true }),
    stopNextReel: () => shared.stopNextReel(),
    state: () => held.round,
    // The HUD, `motion`, `lifecycle`, `shared` and the policy all read this same field, so a new
    // round reaches them at once.
    setState(round) {
      held.round = round;
    },
    sequence: () => held.sequence,
    setSequence(sequence) {
      held.sequence = sequence;
    },
    exitTimer: () => held.exitTimer,
    // The same slot that `lifecycle` uses, so either part can find and cancel a closing timer set
    // by the other.
    setExitTimer(timer) {
      held.exitTimer = timer;
    },
    clearReelTimer: lifecycle.clearReelTimer,
    clearStateTimers: lifecycle.clearStateTimers,
    suspendSession: lifecycle.suspend,
    stopAllReelSounds: () => sounds().stopAllReels(),
    playIntroSound: () => sounds().playIntro(),
    playResultSound: (tier) => api.playJackpotResultSound(tier),
    addCascadeWaveScore: shared.addHeldScore,
    resolveOutcome: shared.resolveOutcome,
    mountView,
    prepareView: (options) => view.prepareJackpotRoundView(document, options),
    showView: () => view.showJackpotRoundView(document),
    closeView: () => view.closeJackpotView(document),
    releaseView: () => view.releaseJackpotView(document),
    playFailShake: () => view.playJackpotFailShake(document),
    renderReel: view.renderJackpotReel,
    updateInstruction: hud.updateInstruction,
    renderActiveCards: hud.renderActiveCards,
    symbolPool: policy.symbolPool,
    tripleLinkScore: policy.tripleLinkScore,
    reelSpeed: policy.reelSpeed,
    introPreviewMs: policy.introPreviewMs,
    exitAnimationMs: policy.exitAnimationMs,
    nextRandomGenerator: (domain) => api._versusNextGameplayRandomGenerator(domain),
    random,
    blockDefs: BLOCK_DEFS,
    blockAssetUrl: (def) => api.blockAssetUrl(def),
    labelForBlock: (def) => api.tLabel(def),
    now,
    activateMotion: motion.activate,
    showHelp: (afterClose) => showHelp(afterClose),
    flushRewardNotices: (notices) => api._flushJackpotRewardNotices(notices),
    completeMissionsBeforeResume: (source) => api._completeFinishedMissionsBeforeResume(source),
    // The error is written to the console and goes no further from here.
    reportContinuationError(error) {
      console.error('Jackpot continuation recovered after an error', error);
    },
    isDeathmatchMode: hasNoJackpot,
    isDemoMode: () => runMode.demo,
    isTrailerCaptureMode: () => api._trailerCapture.active,
    trailerPerfectArmed: () => runMode.trailerPerfectJackpotArmed,
    // Kept in the run mode and not in the held state, so clearing a round does not disarm it.
    setTrailerPerfectArmed(armed) {
      runMode.trailerPerfectJackpotArmed = armed;
    },
    stopGameplay() {
      // The administrator's launch reads this flag too, so it is refused until play runs again.
      runMode.running = false;
    },
    resetInputState: (options) => api._resetGameplayInputState(options),
  });

  const adminTest = createAdminJackpotTest({
    canUseTestingShortcuts: () => api._canUseTestingShortcuts(),
    isDeathmatchMode: hasNoJackpot,
    isDemoMode: () => runMode.demo,
    isRunning: () => runMode.running,
    // Either one is enough, so a launch is also refused when only the round or only the sequence
    // is left.
    jackpotUnderWay: () => Boolean(held.round || held.sequence),
    // The list mixes flags, states and counts, and any truthy entry means busy: two open reveals
    // block a launch, while 0 or null does not.
    isBoardBusy: () =>
      [
        api._boardLevelState.resolvingCombo,
        api._pushedBoardState.cascade,
        api._earthquakeSession.state,
        api._earthquakeSession.resolutionPending,
        api._bombEarthquakeQueue.state(),
        api._mysteryRevealSession.reveals.length,
        api._jokerTransformSession.transforms.length,
        api._levelCompletionState.waitingForSpace,
        api._levelCompletionState.pendingCascade,
      ].some(Boolean),
    standardTypes,
    random,
    newCascadeState: () => api._newCascadeState(0),
    // The returned flag goes back through `launch`, so the caller learns whether the sequence has
    // really started.
    startSequence: (cascade, continuation) => api._maybeStartJackpotSequence(cascade, continuation),
    finalizeCascadeScore: (cascade) => api._finalizeCascadeScore(cascade),
    resumeGameplayIfNotPaused: () => api.resumeGameplayIfNotPaused(),
  });

  // The methods leave without their objects, so the parts must not rely on `this`. The stop
  // offered here is the one from `shared`; calling the one on `_jackpotMotion` would go past it.
  return {
    _jackpotPolicy: policy,
    _jackpotMotion: motion,
    _jackpotRoundController: rounds,
    _jackpotStopNextReel: shared.stopNextReel,
    _pauseJackpotForMenu: lifecycle.pause,
    _resumeJackpotAfterPause: lifecycle.resume,
    _cancelJackpotSequenceForExit: lifecycle.cancel,
    _updateJackpotInstruction: hud.updateInstruction,
    _showJackpotHelp: showHelp,
    _adminForceJackpotOutcome: motion.forceOutcome,
    _launchAdminJackpotTest: adminTest.launch,
  };
}
