import type { ActiveCard, CardDefinition } from '../types';

export interface EditorPreviewFacts {
  playtest: unknown;
  campaign: unknown;
  demo: boolean;
  trailer: boolean;
  videoRecording: boolean;
  testingLevelSkip: boolean;
}

/** A playtest of the campaign's editor, where creatures are tried out and nothing is saved. */
export function isCampaignEditorLegendaryPreviewSession(facts: EditorPreviewFacts): boolean {
  if (facts.demo || facts.trailer || facts.videoRecording || facts.testingLevelSkip) return false;
  return Boolean(facts.playtest && facts.campaign);
}

export interface OfficialSessionFacts {
  activeWorldKey: string;
  officialWorldKeys: readonly string[];
  editorPreview: boolean;
  progressEligible: boolean;
  practice: boolean;
  versus: boolean;
  /** The match goes through the campaign. */
  versusCampaign: boolean;
  onlineWorld: unknown;
  admin: boolean;
  demo: boolean;
  trailer: boolean;
  videoRecording: boolean;
  editorPlaytest: boolean;
  testingLevelSkip: boolean;
}

/** A game in which creatures may be offered. */
export function isOfficialCampaignCardSession(facts: OfficialSessionFacts): boolean {
  if (!facts.officialWorldKeys.includes(facts.activeWorldKey)) return false;
  if (facts.editorPreview) return true;
  const isStaged =
    facts.demo || facts.trailer || facts.videoRecording || facts.editorPlaytest || facts.testingLevelSkip;
  if (isStaged || facts.admin || facts.onlineWorld) return false;
  return facts.versus ? facts.versusCampaign : facts.progressEligible || facts.practice;
}

export interface LegendaryOfferFacts {
  def: CardDefinition;
  /** The signed-in player, and whose profile is loaded. */
  userSub: string | undefined;
  profileReady: boolean;
  loadedSub: string | null | undefined;
  officialSession: boolean;
  activeWorldKey: string;
  /** Asked last. */
  alreadyCollected: boolean | (() => boolean);
}

/** Whether a creature may come into the next hand. */
export function canOfferLegendaryCollectible({
  def,
  alreadyCollected,
  ...facts
}: LegendaryOfferFacts): boolean {
  if (!def.collectible || def.victoryOnly || !def.worldKey) return false;
  if (!facts.userSub || !facts.profileReady || facts.loadedSub !== facts.userSub) return false;
  if (!facts.officialSession || facts.activeWorldKey !== def.worldKey) return false;
  return !(typeof alreadyCollected === 'function' ? alreadyCollected() : alreadyCollected);
}

export interface PauseLegendaryFacts {
  versus: boolean;
  onlineWorld: unknown;
  worldKey(): string;
  ownedIds(): readonly string[];
  activeCards: readonly Pick<ActiveCard, 'id'>[];
  cardDefs: readonly CardDefinition[];
  /** The creatures in the order of the collection. */
  legendaryDefs(): readonly CardDefinition[];
}

/** The creatures of the active world that the player holds. */
export function pauseLegendaryCardDefs(facts: PauseLegendaryFacts): readonly CardDefinition[] {
  const worldKey = !facts.versus && !facts.onlineWorld && facts.worldKey();
  if (!worldKey) return [];
  const previewed = facts.activeCards
    .map(({ id }) => id)
    .filter((id) => facts.cardDefs.some((card) => card.id === id && card.collectible));
  const held = new Set([...facts.ownedIds(), ...previewed]);
  return facts.legendaryDefs().filter((card) => card.worldKey === worldKey && held.has(card.id));
}
