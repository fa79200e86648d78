/*
 * Decides which legendary collectibles the player holds, whether one may be offered in the current
 * session, and which achievements the owned ones unlock. Game state is fetched through `read()` at
 * the moment of use, so profile, level and run mode are current in each answer. The resonance
 * session, the notice view and the persistence of captures are built once and joined by closures;
 * resonance and notices need each other, which fixes their order. The result is a frozen object
 * that also offers many of the resonance functions directly.
 */
import { createCollectiblePersistence } from '../../../auth/collectible-persistence';
import type { LegendaryRuntime, LegendaryRuntimeDeps } from '../../../game/cards/card-effects-types';
import { createLegendaryNoticeView } from '../../../game/cards/legendary/legendary-notices';
import {
  createLegendaryResonanceSession,
  type LegendaryResonanceSession,
} from '../../../game/cards/legendary/legendary-resonance';
import {
  canOfferLegendaryCollectible,
  isCampaignEditorLegendaryPreviewSession,
  isOfficialCampaignCardSession,
  pauseLegendaryCardDefs,
} from '../../../game/cards/legendary/legendary-session-rules';
import type { CardDefinition } from '../../../game/cards/types';
import {
  LEGENDARY_COLLECTION_CARD_IDS,
  LEGENDARY_HUNTER_CARD_IDS,
} from '../../../rules/legendary-collection-ids';

/** The creatures: who may meet them, who owns them, and how a capture is kept. */
export function createLegendaryRuntime(
  deps: LegendaryRuntimeDeps,
): LegendaryRuntime & { readonly resonance: LegendaryResonanceSession } {
  const { read } = deps;

  // A missing profile, or one whose `ownedCards` isn't an array, counts as owning nothing, so
  // callers can search the result without a check.
  function ownedCards(): readonly string[] {
    const owned = read().profileState?.ownedCards;
    return Array.isArray(owned) ? owned : [];
  }
  const ownsProfileCard = (id: string): boolean => ownedCards().includes(id);

  function editorPreviewSession(): boolean {
    const { editorMode, runMode, trailerCapture } = read();
    return isCampaignEditorLegendaryPreviewSession({
      playtest: editorMode.playtest,
      campaign: editorMode.campaign,
      demo: runMode.demo,
      trailer: trailerCapture.active,
      videoRecording: runMode.videoRecording,
      testingLevelSkip: runMode.testingLevelSkip,
    });
  }

  // A card is held if the profile owns it or, in an editor preview only, if an active card with
  // this id is marked as captured there. Outside a preview that mark counts for nothing.
  const hasCollectible = (id: string): boolean =>
    ownsProfileCard(id) ||
    (editorPreviewSession() &&
      read().activeCards.some((entry) => entry.id === id && entry.editorPreviewCaptured));

  const resonance = createLegendaryResonanceSession({
    activeLevelConfig: () => read().activeLevelConfig,
    level: () => read().level,
    activeWorldLevelInfo: deps.activeWorldLevelInfo,
    definitions: deps.definitions,
    hasCollectibleInCurrentSession: hasCollectible,
    isLegalCampaignSession: deps.isLegalCampaignSession,
    isEditorPreviewSession: editorPreviewSession,
    user: () => read().user,
    profileState: () => read().profileState,
    loadedUserSub: () => read().loadedSub,
    // `notices` is declared further down, so it may be touched only when a notice is really shown.
    // Passing `notices.resonance` itself would throw here, before the constant has its value.
    showNotice: (creature) => notices.resonance(creature),
    locale: deps.locale,
  });

  // Takes several resonance functions directly, and so can be built only after the resonance
  // session.
  const notices = createLegendaryNoticeView({
    ownedGuide: deps.ownedGuide,
    activeWorldKey: resonance.activeWorldKey,
    noticeDef: resonance.noticeDef,
    definitions: deps.definitions,
    mysteryAsset: deps.mysteryAsset,
    trophyName: deps.trophyName,
    showFloatingText: deps.showFloatingText,
    translate: deps.translate,
    formatChance: resonance.formatChance,
    offerChance: resonance.offerChance,
    locale: deps.locale,
  });

  // Gathers the current flags for the rule. The editor appears twice: `editorPreview` is the
  // outcome of the preview rule, while `editorPlaytest` is the bare flag.
  function officialCardSession(): boolean {
    const { campaignSession, editorMode, runMode, trailerCapture, versusRules, worldRunContent } = read();
    return isOfficialCampaignCardSession({
      activeWorldKey: resonance.activeWorldKey(),
      officialWorldKeys: deps.officialWorldKeys(),
      editorPreview: editorPreviewSession(),
      progressEligible: campaignSession.progressEligible,
      practice: runMode.practice,
      versus: runMode.versus,
      versusCampaign: versusRules.missionsMode === 'campaign',
      onlineWorld: worldRunContent.onlineWorld,
      admin: deps.isAdminModeActive(),
      demo: runMode.demo,
      trailer: trailerCapture.active,
      videoRecording: runMode.videoRecording,
      editorPlaytest: editorMode.playtest,
      testingLevelSkip: runMode.testingLevelSkip,
    });
  }

  // Asks for one achievement for each owned card of the collection, named by the id in capitals:
  // `some_card` gives `SOME_CARD`. A caller can pass its own list of cards; otherwise the
  // profile's is used. Nothing is remembered here, so a second call asks for the same achievements
  // again.
  function unlockHunter(cards: readonly string[] = ownedCards()): boolean {
    const owned = new Set<string>(cards);
    for (const id of LEGENDARY_COLLECTION_CARD_IDS) {
      if (owned.has(id)) deps.unlockAchievement(id.toUpperCase());
    }
    // Completeness is measured against the hunter list, not the collection list used above. One
    // missing id makes the answer false, but the single achievements have been requested by then.
    const isComplete = LEGENDARY_HUNTER_CARD_IDS.every((id) => owned.has(id));
    if (isComplete) deps.unlockAchievement('LEGENDARY_HUNTER');
    return isComplete;
  }

  const collectibles = createCollectiblePersistence({
    user: () => read().user,
    ownedCards,
    profileState: () => read().profileState,
    setProfileState: deps.setProfileState,
    cacheProfile: deps.cacheProfile,
    unlockAchievements: unlockHunter,
    editorApi: deps.editorApi,
    send: deps.send,
    enqueue: deps.enqueue,
    flush: deps.flush,
    queuedWrites: deps.queuedWrites,
    startTimeout: deps.startTimeout,
  });

  return Object.freeze({
    ownedCards,
    ownsProfileCard,
    // In an editor preview any active card with an id from the hunter list is enough, even without
    // the captured mark that `hasCollectible` demands.
    ownsAnyCreature() {
      const previewed = editorPreviewSession() ? read().activeCards.map(({ id }) => id) : [];
      const held = new Set([...ownedCards(), ...previewed]);
      return LEGENDARY_HUNTER_CARD_IDS.some((id) => held.has(id));
    },
    hasCollectible,
    officialCardSession,
    editorPreviewSession,
    canOfferCollectible(def: CardDefinition) {
      const { user, profileState, loadedSub } = read();
      return canOfferLegendaryCollectible({
        def,
        userSub: user?.sub,
        profileReady: Boolean(profileState),
        loadedSub,
        officialSession: officialCardSession(),
        activeWorldKey: resonance.activeWorldKey(),
        // Passed as a function, so ownership is looked up only if the rule asks for it.
        alreadyCollected: () => hasCollectible(def.id),
      });
    },
    // The world key, the owned ids and the legendary definitions go in as functions and are worked
    // out only when called; the other values are fixed at this point.
    pauseCards() {
      const { runMode, worldRunContent, activeCards } = read();
      return pauseLegendaryCardDefs({
        versus: runMode.versus,
        onlineWorld: worldRunContent.onlineWorld,
        worldKey: resonance.activeWorldKey,
        ownedIds: ownedCards,
        activeCards,
        cardDefs: deps.definitions(),
        legendaryDefs: deps.collectibleDefs,
      });
    },
    editorCampaignCardIds(world: Parameters<LegendaryRuntimeDeps['campaignWorldDef']>[0]) {
      // Outside the editor's campaign the world definition isn't even looked up. The check for an
      // empty key matters: without it, an undefined key would match each definition that has no
      // `worldKey`.
      const key = read().editorMode.campaign && deps.campaignWorldDef(world)?.key;
      if (!key) return [];
      return deps
        .collectibleDefs()
        .filter(({ worldKey }) => worldKey === key)
        .map(({ id }) => id);
    },
    unlockHunter,
    saveOwnedCard: collectibles.save,
    notices,
    resonance,
    activeWorldKey: resonance.activeWorldKey,
    resonanceLevelKey: resonance.levelKey,
    resetResonance: resonance.reset,
    missingCollectibles: resonance.missingCollectibles,
    resonanceChance: resonance.chance,
    offerChance: resonance.offerChance,
    conditionalChance: resonance.conditionalChance,
    formatChance: resonance.formatChance,
    noticeDef: resonance.noticeDef,
    recordEarthquake: resonance.recordEarthquake,
  });
}
