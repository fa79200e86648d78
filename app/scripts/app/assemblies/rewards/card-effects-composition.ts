/*
 * Wires up what cards do in a running game: the legendary cards, the cards offered for a choice,
 * the application of a chosen card, the lifecycle that activates, ticks and resets effects, and
 * the ticker for timed versus attacks. The parts are built in the order they need each other, as
 * the offer and the application take methods straight from the legendary runtime. State stays in
 * the sessions behind `api` and is mostly read through closures at call time, so a later change is
 * seen by the next call. The result is one flat record of methods that the caller can merge into
 * its ports.
 */
import { createCardApplication } from '../../../game/cards/card-application';
import {
  type CardEffectLifecycle,
  type CardResetPorts,
  createCardEffectLifecycle,
} from '../../../game/cards/card-effect-lifecycle';
import type {
  CardEffectsComposition,
  CardEffectsParts,
  CardEffectsPorts,
  ExperienceCardOffer,
  LegendaryReadRecord,
  LegendaryRuntime,
} from '../../../game/cards/card-effects-types';
import { cardFamilyId } from '../../../game/cards/card-families';
import { isDeathmatchExclusiveCard, isNativeVersusCard } from '../../../game/cards/card-mode-policy';
import { createCardRunModes } from '../../../game/cards/card-run-modes';
import { resetExperienceDialogView } from '../../../game/rewards/card-choice/card-choice-view';
import {
  VERSUS_FALL_SPEED_ATTACK_BONUS,
  VERSUS_TIME_SPEED_ATTACK_BONUS,
} from '../../../rules/versus/attack-tuning';
import { WORLD_DEFS } from '../../../rules/worlds/world-defs';
import { createVersusEffectTicker, type VersusEffectTicker } from '../../../versus/effect-ticker';

/**
 * Taken once when the module loads, so each request for the official world keys gets the same
 * array, in the order of WORLD_DEFS.
 */
const OFFICIAL_WORLD_KEYS = WORLD_DEFS.map((world) => world.key);

/**
 * Adapts the game's ports to what the legendary runtime asks for. All of it is handed over as
 * functions, so no profile, run or campaign state is read here while the runtime is being built.
 */
function createLegendary(api: CardEffectsPorts, parts: CardEffectsParts): LegendaryRuntime {
  // Makes a new record on each call. The record holds the references of that moment, so one that
  // is kept across an await or a level change still shows the old level and profile; read again
  // after such a gap.
  const read = (): LegendaryReadRecord => ({
    profileState: api._profileStateSession.state,
    loadedSub: api._profileStateSession.loadedSub,
    activeCards: api._cardState.activeCards,
    activeLevelConfig: api._runProgress.activeLevelConfig,
    level: api._runProgress.level,
    user: api._identity.googleUser,
    editorMode: api._editorMode,
    runMode: api._runMode,
    trailerCapture: api._trailerCapture,
    campaignSession: api._campaignSession,
    versusRules: api._versusRules,
    worldRunContent: api._worldRunContent,
  });
  return parts.createLegendaryRuntime({
    read,
    definitions: () => api.CARD_DEFS,
    collectibleDefs: () => api._legendaryCollectibleDefs(),
    campaignWorldDef: (world) => api.getCampaignWorldDef(world),
    officialWorldKeys: () => OFFICIAL_WORLD_KEYS,
    activeWorldLevelInfo: (globalLevel) => api._activeWorldLevelInfo(globalLevel),
    isLegalCampaignSession: () => api._isLegalCampaignProgressSession(),
    isAdminModeActive: () => api._isAdminModeActive(),
    ownedGuide: () => api._ownedSecretGuide(),
    mysteryAsset: (card) => api._legendaryMysteryAsset(card),
    trophyName: (card) => api._legendaryTrophyName(card),
    showFloatingText: (...notice) => api.showFloatingText(...notice),
    translate: (key) => api.t(key),
    locale: () => api.localeForLang(),
    unlockAchievement: (id) => api._steamAchievement(id),
    // Writes to the same session field that `read` returns as `profileState`. The next read sees
    // the new profile, while a record taken earlier keeps the old one.
    setProfileState(profile) {
      api._profileStateSession.state = profile;
    },
    cacheProfile: (profile) => api._cacheUserState(profile),
    send: (url, options) => api._authenticatedJsonWrite(url, options),
    editorApi: () => api.EDITOR_API,
    enqueue: (write) => api._enqueueAuthWrite(write),
    flush: () => api._flushAuthWriteQueue(),
    queuedWrites: () => parts.queuedAuthWrites(),
    startTimeout: (callback, delayMs) => api.startTimeout(callback, delayMs),
  });
}

/**
 * Joins live readings of the run with members of the legendary runtime. Those members are passed
 * as bare references, so they can't rely on `this` being the legendary runtime.
 */
function createOffer(
  api: CardEffectsPorts,
  parts: CardEffectsParts,
  legendary: LegendaryRuntime,
): ExperienceCardOffer {
  const { resonance } = legendary;
  // The type is written out because closures inside the initializer refer to `offer` itself; its
  // type then doesn't hang on inferring that same expression.
  const offer: ExperienceCardOffer = parts.createExperienceCardOffer({
    economy: () => api._survivalProgress.economy,
    timeLeftMs: () => api._gameplayTiming.timeLeftMs,
    board: () => api._gameBoard,
    random: Math.random,
    cardDefinitions: () => api.CARD_DEFS,
    isSurvival: () => Boolean(api._runMode.survival),
    isInferno: () => Boolean(api._inferno.active),
    isVersus: () => api._runMode.versus,
    // A missing mode counts as 'mixed' here. The eligibility rules in the session composition
    // receive `cardsMode` without this fallback, so a change to the default has to consider both
    // places.
    versusCardsMode: () => api._runMode.cardsMode ?? 'mixed',
    piecesSynchronized: () => api._versusRandom.piecesSynchronized(),
    cardFamilyId,
    cardUseful: (card, options) => api._isCardUsefulForActiveWorld(card, options),
    canApplyCard: (card) => api._canApplyCardDef(card),
    collectionAvailable: () => api._legendaryCollectionAvailableForCurrentUser(),
    canOfferCollectible: legendary.canOfferCollectible,
    resonanceLevelKey: legendary.resonanceLevelKey,
    resonanceWorldKey: resonance.worldKey,
    activeLegendaryWorldKey: legendary.activeWorldKey,
    resonanceEarthquakes: resonance.earthquakes,
    resonanceRolledLevelKey: resonance.rolledLevelKey,
    setResonanceRolledLevelKey: resonance.setRolledLevelKey,
    legendaryOfferChance: legendary.offerChance,
    legendaryConditionalChance: legendary.conditionalChance,
    // Leads back to the offer that is being created. This works once createExperienceCardOffer has
    // returned; a call during construction would reach the constant before it is initialized and
    // throw. The same holds for `offerWeight` below.
    mixedKinds: (...request) => offer.mixedKinds(...request),
    isDeathmatchExclusive: isDeathmatchExclusiveCard,
    isNativeVersus: isNativeVersusCard,
    offerWeight: (card) => offer.weight(card),
  });
  return offer;
}

/**
 * Gathers the clean-up steps for the lifecycle. Each function says only what its step does; when
 * the steps run, and in which order, is up to the lifecycle.
 */
function resetPorts(api: CardEffectsPorts): CardResetPorts {
  // Taken at build time, so `resetEffects`, `clearOffers` and `clearLookahead` belong to the card
  // state object that exists now. Replacing `_cardState` later would leave these three working on
  // the old one.
  const { _cardState: state } = api;
  return {
    clearCardVisualEffects() {
      api._cursedStatueSpread.clear();
      api._cursedStatueEffects.clear();
      api._magicMirrorReflectionView.clear();
      api._versusMissionTransferView.clear();
    },
    resetEffects: state.resetEffects,
    refreshBrickRewardOverlays: () => api.refreshBrickRewardOverlays(),
    // Looks the normal textures up at the moment of the reset, so textures that were set after the
    // build are the ones put back.
    restoreSpecialTextures() {
      api._applyBombTexture(api._textureRefs.bombNormal);
      api._skullShieldRetention.reset();
      api._applySkullTexture(api._textureRefs.skullNormal);
    },
    clearOffers: state.clearOffers,
    releaseDecodedImages: () => api._releaseDecodedCardImages(),
    clearPendingSecretHint() {
      api._gameplayHelperSession.pendingSecretHint = null;
    },
    clearLookahead: state.clearLookahead,
    cancelIntroTimeBonus: () => api._levelIntroTimeBonus.cancel({ clearPending: true }),
    releaseXPFlow: () => api._xpFlowSession.release(),
    cancelVersusXPSkip: () => api._cancelVersusXPSkipCountdown(),
    // Resets the dialog's view in the document together with its state in `_xpState`. Doing just
    // one of them would leave the two disagreeing about the dialog.
    resetXPDialog() {
      resetExperienceDialogView(api.document);
      api._xpState.resetDialog();
    },
    clearWaitingForXPReward() {
      api._levelCompletionState.waitingForXPReward = false;
    },
  };
}

/**
 * Drives card seconds and versus attacks from one ticker. The lifecycle has to exist first, since
 * its `tickSeconds` is passed by reference.
 */
function createTicker(api: CardEffectsPorts, lifecycle: CardEffectLifecycle): VersusEffectTicker {
  const { _runMode: run, _levelCompletionState: completion } = api;
  return createVersusEffectTicker({
    // Copies the flags into a new object on each call, so the values don't change under the ticker
    // while it works with them. `run` and `completion` were captured once above, so these two
    // objects must be changed in place; swapping either for a new one would leave the ticker
    // reading stale flags.
    readState: () => ({
      running: run.running,
      paused: run.paused,
      versus: run.versus,
      inferno: run.inferno,
      survival: run.survival,
      xpDialogOpen: api._xpState.dialogOpen,
      pendingAdvance: completion.pendingAdvance,
      pendingCascade: completion.pendingCascade,
    }),
    tickCardSeconds: lifecycle.tickSeconds,
    tickPieceRain: (deltaSeconds) => api._versusPieceRain.tick(deltaSeconds),
    tickAttackSeconds: (deltaSeconds, bonuses) => api._versusAttackState.tickSeconds(deltaSeconds, bonuses),
    tickAttackTurns: () => api._versusAttackState.tickDeathmatchTurns(),
    fallBonus: VERSUS_FALL_SPEED_ATTACK_BONUS,
    timeBonus: VERSUS_TIME_SPEED_ATTACK_BONUS,
    resetHorizontalInput: () => api._resetVersusHorizontalControlInput(),
    refreshNextDisplay: () => api.refreshNextDisplay(),
  });
}

/** Turns the rules for cards into what happens in the game. */
export function createCardEffectsComposition(
  api: CardEffectsPorts,
  parts: CardEffectsParts,
): CardEffectsComposition {
  // Both are read at once and not through closures, so the duration rules must already be among
  // the ports when this function is called.
  const { _cardDurationRules: durations, _levelCompletionState: completion } = api;
  const modes = createCardRunModes({
    runMode: api._runMode,
    isDeathmatchMode: () => api._isDeathmatchMode(),
  });
  // Spread into both the application and the lifecycle, so that the two judge a card by the same
  // definitions, active cards, durations and modes.
  const cards = {
    definitions: () => api.CARD_DEFS,
    activeCards: () => api._cardState.activeCards,
    durations,
    isDeathmatch: modes.lasting.isDeathmatch,
    isSurvival: modes.lasting.isSurvival,
  };

  const legendary = createLegendary(api, parts);
  const offer = createOffer(api, parts, legendary);
  const application = createCardApplication({
    ...cards,
    isRealAdminUser: () => api._isRealAdminUser(),
    isAdminModeActive: () => api._isAdminModeActive(),
    forcedLegendaryCardId: () => api._xpState.forcedLegendaryCardId,
    clearForcedLegendaryCard() {
      api._xpState.forcedLegendaryCardId = '';
    },
    canOfferCollectible: legendary.canOfferCollectible,
    resetLegendaryResonance: legendary.resetResonance,
    saveOwnedCard: legendary.saveOwnedCard,
    isEditorPreviewSession: legendary.editorPreviewSession,
    isDemo: () => api._runMode.demo,
    steamAchievement: (id) => api._steamAchievement(id),
    awardItem: (item, options) => api._awardItem(item, options),
    storeInventoryCard: (card, options) => api._storeInventoryCard(card, options),
    canApplyCard: (card) => api._canApplyCardDef(card),
    queueUpgradeCardsTip: (card) => api._queueUpgradeCardsTip(card),
    // One truthy condition out of the four is enough. With the three completion flags false and a
    // `levelStartContinuation` set, the result is true; Boolean keeps the continuation itself from
    // leaking out as the answer.
    betweenLevels: () =>
      Boolean(
        completion.pendingAdvance ||
          completion.waitingForSpace ||
          completion.pendingCascade ||
          api._xpState.levelStartContinuation,
      ),
    updateItemsPanel: () => api._updateItemsPanel(),
  });
  const lifecycle: CardEffectLifecycle = createCardEffectLifecycle({
    ...cards,
    ...resetPorts(api),
    syncLookahead: () => api._oracleLookahead.sync(),
    updateItems: () => api._updateItemsPanel(),
    renderPauseUpgrades: () => api._pauseUpgradesView.renderIfOpen(),
    // The ticker needs the lifecycle and the lifecycle needs the ticker, so this side is bound
    // late. `ticker` is declared further down, and the closure works as long as no turn is ticked
    // while the lifecycle is still being created; that would throw.
    tickVersusAttackTurns: () => ticker.tickTurns(),
  });
  const ticker = createTicker(api, lifecycle);

  // Runs the legendary runtime's owned cards through the classic unlock on each call.
  // `_ownedProfileCards` and `_ownsProfileCard` both use this function, so they agree on what
  // counts as owned.
  const ownedProfileCards = () => api._classicUnlock.ownedCards(legendary.ownedCards());

  return {
    _activatePendingCards: lifecycle.activatePending,
    _activeLegendaryWorldKey: legendary.activeWorldKey,
    // Counts a card for the endgame statistics after the application has reported success, so a
    // refused card leaves no trace there. The string 'a' and an object with the id 'a' are both
    // counted as 'a'; null has no id and is not counted. The application's own result is returned
    // unchanged.
    _applyCard(card) {
      const applied = application.apply(card);
      const id = typeof card === 'string' ? card : card?.id;
      if (applied && id && api._trackCampaignEndgameStats()) api._campaignEndgameStats.addCard(id);
      return applied;
    },
    _applyLevelStartCardEffects: lifecycle.applyLevelStart,
    // The defaults replace just undefined; a null list or context would be passed on as null.
    _applyPracticeUpgradeCards: (chosen = [], context = {}) => application.applyPrepared(chosen, context),
    _captureSelectedCollectibleNow: application.captureSelectedCollectible,
    _cardRuntimeDuration: durations.runtimeDuration,
    _clearAdminGrantedCardEffects: lifecycle.clearAdminGranted,
    _deathmatchCardTurnDuration: durations.turnDuration,
    _deathmatchEquivalentTurns: durations.equivalentTurns,
    _isOfficialCampaignCardSession: legendary.officialCardSession,
    _legendaryNotices: legendary.notices,
    _legendaryResonance: legendary.resonance,
    _legendaryRuntime: legendary,
    _ownedProfileCards: ownedProfileCards,
    _ownsAnyLegendaryCreature: legendary.ownsAnyCreature,
    _ownsProfileCard: (id) => ownedProfileCards().includes(id),
    _recordLegendaryEarthquake: (steps = 1) => legendary.recordEarthquake(steps),
    _resetCards: lifecycle.resetAll,
    _resetLegendaryResonance: legendary.resetResonance,
    // The default count is evaluated for each roll, so a changed choice count takes effect with
    // the next one. An explicit count wins, even 0.
    _rollXPCards: (count = api._experienceChoiceCount(), options) => offer.roll(count, options),
    _saveOwnedProfileCard: legendary.saveOwnedCard,
    _syncOracleLookaheadQueue: () => api._oracleLookahead.sync(),
    _tickCardDurations: lifecycle.tickLevels,
    _tickDeathmatchCardTurns: lifecycle.tickTurns,
    _tickTimedVersusAttacks: ticker.tickSeconds,
    _unlockLegendaryHunterIfComplete: legendary.unlockHunter,
  };
}
