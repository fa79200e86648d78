/*
 * Declares how the creatures, the drawing of hands and the cards at work fit together, with no
 * runtime code: its imports are type-only and vanish when compiled. CardEffectsPorts lists what is
 * taken in, CardEffectsParts adds the factories, and CardEffectsComposition names what comes out.
 * The legendary runtime gets its state through read(), and the offer takes the runtime's chances
 * among its own deps. Many members borrow their type by indexed access, so a signature changed at
 * its source changes here too.
 */
import type { CardSystemAssembly } from '../../app/assemblies/rewards/card-system-assembly';
import type { GamePorts } from '../../app/ports/game-ports';
import type { QueuedWrite } from '../../rules/profile-progress';
import type { VersusEffectTicker } from '../../versus/effect-ticker';
import type { GameBoard } from '../board/types';
import type { CardsMode } from '../engine/types';
import type { SurvivalEconomySession } from '../survival/survival-economy';
import type { CardApplication } from './card-application';
import type { CardDurationRules } from './card-durations';
import type { CardEffectLifecycle } from './card-effect-lifecycle';
import type { cardFamilyId } from './card-families';
import type { CardSessionComposition } from './card-session-types';
import type { ActiveCard, CardDefinition, OfferedCard } from './types';

/** Everything that decides on creatures, read afresh at every question. */
export interface LegendaryReadRecord {
  /**
   * Both the profile and its ownedCards can be absent, so a reader has to handle either gap.
   */
  profileState: { ownedCards?: readonly string[]; [field: string]: unknown } | null;
  /** Whose profile that is. */
  loadedSub: string | null | undefined;
  /**
   * Readonly guards the list, not its entries, whose counters the lifecycle lowers in place.
   */
  activeCards: readonly ActiveCard[];
  activeLevelConfig: GamePorts['_runProgress']['activeLevelConfig'];
  level: number;
  /**
   * Its sub can be compared with loadedSub to tell whether profileState belongs to this user.
   */
  user: { sub?: string } | null | undefined;
  editorMode: GamePorts['_editorMode'];
  runMode: GamePorts['_runMode'];
  trailerCapture: GamePorts['_trailerCapture'];
  campaignSession: GamePorts['_campaignSession'];
  versusRules: GamePorts['_versusRules'];
  worldRunContent: GamePorts['_worldRunContent'];
}

export interface LegendaryRuntimeDeps {
  /**
   * Ask again after an await: a record kept across one can still hold a list of active cards that
   * an interrupted game has since swapped.
   */
  read(): LegendaryReadRecord;
  definitions(): readonly CardDefinition[];
  /** The creatures in the order of the collection. */
  collectibleDefs(): readonly CardDefinition[];
  campaignWorldDef: GamePorts['getCampaignWorldDef'];
  officialWorldKeys(): readonly string[];
  activeWorldLevelInfo: GamePorts['_activeWorldLevelInfo'];
  isLegalCampaignSession(): boolean;
  isAdminModeActive(): boolean;
  ownedGuide(): CardDefinition | null;
  mysteryAsset(card: CardDefinition): string;
  trophyName(card: CardDefinition): string;
  showFloatingText: GamePorts['showFloatingText'];
  translate(key: string): string;
  locale(): string;
  unlockAchievement(id: string): void;
  setProfileState(profile: LegendaryReadRecord['profileState']): void;
  cacheProfile: GamePorts['_cacheUserState'];
  send: GamePorts['_authenticatedJsonWrite'];
  editorApi(): string;
  enqueue: GamePorts['_enqueueAuthWrite'];
  flush: GamePorts['_flushAuthWriteQueue'];
  /** The writes of all players that still wait for the network. */
  queuedWrites(): readonly QueuedWrite[];
  startTimeout: GamePorts['startTimeout'];
}

export interface LegendaryNotices {
  secretFound(): unknown;
  resonance(card: CardDefinition | null | undefined): boolean;
}

/** How strongly earthquakes draw a world's creatures near. */
export interface LegendaryResonance {
  /**
   * The bare object type tells callers nothing of the shape, so they can only hand it back to
   * restore, which takes unknown and has to check what it gets.
   */
  snapshot(): object;
  restore(value: unknown): void;
  worldKey(): string;
  earthquakes(): number;
  rolledLevelKey(): string;
  setRolledLevelKey(key: string): void;
}

/** The creatures: where they may be offered, who owns them, what draws them near. */
export interface LegendaryRuntime {
  ownedCards(): readonly string[];
  ownsProfileCard(id: string): boolean;
  ownsAnyCreature(): boolean;
  hasCollectible(id: string): boolean;
  officialCardSession(): boolean;
  editorPreviewSession(): boolean;
  /**
   * CardApplication asks its port of this name before it captures an applied creature, unless an
   * administrator forced that one. A creature picked from a hand is captured without asking again.
   */
  canOfferCollectible(card: CardDefinition): boolean;
  /** The creatures of the active world that the player holds. */
  pauseCards(): readonly CardDefinition[];
  editorCampaignCardIds(world: unknown): readonly string[];
  /** True when the collection of the worlds is complete. */
  unlockHunter(ownedCards?: readonly string[]): boolean;
  /** False without a signed-in player. */
  saveOwnedCard(id: string): Promise<boolean>;
  notices: LegendaryNotices;
  resonance: LegendaryResonance;
  activeWorldKey(): string;
  resonanceLevelKey(): string;
  /**
   * CardApplication resets the resonance before it starts the save and doesn't bring it back when
   * the save answers false.
   */
  resetResonance(): void;
  missingCollectibles(worldKey?: string): readonly CardDefinition[];
  resonanceChance(base?: number): number;
  offerChance(card: CardDefinition, useResonance?: boolean): number;
  /** The chance that makes up for an offer that was tried before. */
  conditionalChance(target: number, prior?: number): number;
  formatChance(chance?: number): string;
  noticeDef(cards?: readonly CardDefinition[]): CardDefinition | null | undefined;
  recordEarthquake(steps?: number): boolean;
}

export type CardKind = 'versus' | 'standard';

export interface CardRollOptions {
  random?(): number;
  /** One hand for all players of a match. */
  sharedVersusOffer?: boolean;
  includeCollectibles?: boolean;
}

/** Draws the hands of cards to choose from. */
export interface ExperienceCardOffer {
  weight(card: CardDefinition): number;
  /** The kind that each slot asks for; null when any will do. */
  mixedKinds(
    count: number,
    standardAlreadySelected?: number,
    random?: () => number,
    sharedBaseCount?: number,
  ): readonly CardKind[] | null;
  roll(count: number, options?: CardRollOptions): OfferedCard[];
}

export interface ExperienceCardOfferDeps {
  /**
   * Null has to be handled at each call. The Pick keeps the offer to reserving and recording; the
   * rest of the economy session stays out of its reach.
   */
  economy(): Pick<SurvivalEconomySession, 'reserveTimeOffer' | 'recordOffer'> | null;
  timeLeftMs(): number;
  board(): GameBoard;
  random(): number;
  cardDefinitions(): readonly CardDefinition[];
  isSurvival(): boolean;
  isInferno(): boolean;
  isVersus(): boolean;
  versusCardsMode(): CardsMode;
  piecesSynchronized(): boolean;
  /**
   * The function is handed in: the type-only import gives its signature but no value to call.
   */
  cardFamilyId: typeof cardFamilyId;
  cardUseful: CardSessionComposition['_isCardUsefulForActiveWorld'];
  canApplyCard: CardSessionComposition['_canApplyCardDef'];
  collectionAvailable(): boolean;
  canOfferCollectible(card: CardDefinition): boolean;
  resonanceLevelKey(): string;
  resonanceWorldKey(): string;
  activeLegendaryWorldKey(): string;
  resonanceEarthquakes(): number;
  resonanceRolledLevelKey(): string;
  setResonanceRolledLevelKey(key: string): void;
  /**
   * This and the next member come from the legendary runtime, whose own deps ask nothing of the
   * offer, so the runtime can be built first.
   */
  legendaryOfferChance: LegendaryRuntime['offerChance'];
  legendaryConditionalChance: LegendaryRuntime['conditionalChance'];
  /**
   * Typed from the very offer that these deps build, as offerWeight is: the offer receives both
   * rules from outside, and the signatures can't drift apart.
   */
  mixedKinds: ExperienceCardOffer['mixedKinds'];
  isDeathmatchExclusive(card: CardDefinition): boolean;
  isNativeVersus(card: CardDefinition): boolean;
  offerWeight: ExperienceCardOffer['weight'];
}

/** What the effects of cards are built from besides. */
export interface CardEffectsParts {
  createLegendaryRuntime(deps: LegendaryRuntimeDeps): LegendaryRuntime;
  createExperienceCardOffer(deps: ExperienceCardOfferDeps): ExperienceCardOffer;
  queuedAuthWrites(): readonly QueuedWrite[];
}

/**
 * Pick accepts only names that exist in its source, so a port renamed there fails to compile here.
 * Code that needs a further port has to add its name to this list first.
 */
export type CardEffectsPorts = Pick<
  GamePorts,
  | 'EDITOR_API'
  | '_activeWorldLevelInfo'
  | '_applyBombTexture'
  | '_applySkullTexture'
  | '_authenticatedJsonWrite'
  | '_awardItem'
  | '_cacheUserState'
  | '_campaignEndgameStats'
  | '_campaignSession'
  | '_classicUnlock'
  | '_cursedStatueEffects'
  | '_cursedStatueSpread'
  | '_editorMode'
  | '_enqueueAuthWrite'
  | '_experienceChoiceCount'
  | '_flushAuthWriteQueue'
  | '_gameBoard'
  | '_gameplayHelperSession'
  | '_gameplayTiming'
  | '_identity'
  | '_inferno'
  | '_isAdminModeActive'
  | '_isDeathmatchMode'
  | '_isLegalCampaignProgressSession'
  | '_isRealAdminUser'
  | '_legendaryCollectibleDefs'
  | '_legendaryCollectionAvailableForCurrentUser'
  | '_legendaryMysteryAsset'
  | '_legendaryTrophyName'
  | '_levelCompletionState'
  | '_levelIntroTimeBonus'
  | '_magicMirrorReflectionView'
  | '_ownedSecretGuide'
  | '_pauseUpgradesView'
  | '_profileStateSession'
  | '_queueUpgradeCardsTip'
  | '_releaseDecodedCardImages'
  | '_resetVersusHorizontalControlInput'
  | '_runMode'
  | '_runProgress'
  | '_skullShieldRetention'
  | '_steamAchievement'
  | '_storeInventoryCard'
  | '_survivalProgress'
  | '_textureRefs'
  | '_trackCampaignEndgameStats'
  | '_trailerCapture'
  | '_updateItemsPanel'
  | '_versusAttackState'
  | '_versusMissionTransferView'
  | '_versusPieceRain'
  | '_versusRandom'
  | '_versusRules'
  | '_worldRunContent'
  | '_xpFlowSession'
  | '_xpState'
  | 'document'
  | 'getCampaignWorldDef'
  | 'localeForLang'
  | 'refreshBrickRewardOverlays'
  | 'refreshNextDisplay'
  | 'showFloatingText'
  | 'startTimeout'
  | 't'
> &
  Pick<CardSystemAssembly, 'CARD_DEFS' | '_cardState' | '_oracleLookahead'> &
  Pick<CardSessionComposition, '_canApplyCardDef' | '_cardDurationRules' | '_isCardUsefulForActiveWorld'> & {
    /**
     * Written out because none of the picks above supplies it; the reset of all cards has a port
     * of the same shape, cancelVersusXPSkip.
     */
    _cancelVersusXPSkipCountdown(): void;
  };

/** The cards at work. */
export interface CardEffectsComposition {
  /**
   * Has to run before _applyLevelStartCardEffects. It clears the pending mark but leaves cards
   * with a levelStartEffect unpaid; in the reverse order the level-start pass would skip them as
   * still pending.
   */
  _activatePendingCards: CardEffectLifecycle['activatePending'];
  /** Empty outside the worlds that have creatures. */
  _activeLegendaryWorldKey(): string;
  /**
   * For a creature that isn't refused the answer is a Promise, which a plain truth test takes for
   * true even if the save later answers false; await it.
   */
  _applyCard: CardApplication['apply'];
  /**
   * Each call pays every active card that isn't pending, so a second call in the same level would
   * pay twice.
   */
  _applyLevelStartCardEffects: CardEffectLifecycle['applyLevelStart'];
  _applyPracticeUpgradeCards(
    cards?: Parameters<CardApplication['applyPrepared']>[0],
    context?: Parameters<CardApplication['applyPrepared']>[1],
  ): void;
  /**
   * In a playtest of the editor nothing is saved: the capture is marked on the list of active
   * cards and the answer is true.
   */
  _captureSelectedCollectibleNow: CardApplication['captureSelectedCollectible'];
  /**
   * The answer 0 stands for a permanent card, but also for one that pays at once and so never
   * becomes an active entry.
   */
  _cardRuntimeDuration: CardDurationRules['runtimeDuration'];
  _clearAdminGrantedCardEffects: CardEffectLifecycle['clearAdminGranted'];
  /**
   * Answers 0 outside deathmatch, in survival and for cards that pay at once, while
   * _deathmatchEquivalentTurns ignores the mode: a "luck" card of 2 levels gives 2 * 15 = 30
   * there, even in survival.
   */
  _deathmatchCardTurnDuration: CardDurationRules['turnDuration'];
  _deathmatchEquivalentTurns: CardDurationRules['equivalentTurns'];
  _isOfficialCampaignCardSession: LegendaryRuntime['officialCardSession'];
  _legendaryNotices: LegendaryNotices;
  _legendaryResonance: LegendaryResonance;
  _legendaryRuntime: LegendaryRuntime;
  /** With the card that unlocks the classic mode, once it is earned. */
  _ownedProfileCards(): readonly string[];
  _ownsAnyLegendaryCreature: LegendaryRuntime['ownsAnyCreature'];
  _ownsProfileCard(id: string): boolean;
  _recordLegendaryEarthquake(steps?: number): boolean;
  /**
   * Undoes the active cards without taking their entries off the list, and skips pending ones,
   * whose effect hasn't begun.
   */
  _resetCards: CardEffectLifecycle['resetAll'];
  _resetLegendaryResonance: LegendaryRuntime['resetResonance'];
  /** A hand as large as the player's hands are now, when no size is given. */
  _rollXPCards(count?: number, options?: CardRollOptions): ReturnType<ExperienceCardOffer['roll']>;
  _saveOwnedProfileCard: LegendaryRuntime['saveOwnedCard'];
  /**
   * Belongs after a change to the active cards: the activation rules and the lifecycle call their
   * sync port once the entry has left the list.
   */
  _syncOracleLookaheadQueue(): void;
  /**
   * Does nothing in versus or deathmatch outside survival, where cards run by the clock; pending
   * and permanent cards keep their count.
   */
  _tickCardDurations: CardEffectLifecycle['tickLevels'];
  /**
   * Can be true when only a rival's attack changed. In survival the attacks are still counted, but
   * no card loses a turn.
   */
  _tickDeathmatchCardTurns: CardEffectLifecycle['tickTurns'];
  /**
   * Comes from the versus ticker; the tickSeconds of CardEffectLifecycle, which runs cards down,
   * is a different method.
   */
  _tickTimedVersusAttacks: VersusEffectTicker['tickSeconds'];
  _unlockLegendaryHunterIfComplete: LegendaryRuntime['unlockHunter'];
}
