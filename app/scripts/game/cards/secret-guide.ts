import type { RunMode } from '../engine/types';
import type { ActiveCard, CardDefinition } from './types';

export interface SecretGuideFacts {
  worldKey: string;
  editorPlaytest: boolean;
  activeCards: readonly Pick<ActiveCard, 'id'>[];
  cardDefs: readonly CardDefinition[];
  /** The signed-in player, and whose profile is loaded. */
  userSub(): string | undefined;
  loadedSub(): string | null | undefined;
  ownedIds(): readonly string[];
}

/** The creature of a world that tells its owner about the world's secrets; the first of the catalogue. */
export function ownedSecretGuide(facts: SecretGuideFacts): CardDefinition | null {
  const guideAmong = (ids: readonly string[]): CardDefinition | undefined =>
    facts.cardDefs.find(
      ({ id, collectible, worldKey }) => collectible && worldKey === facts.worldKey && ids.includes(id),
    );
  const previewed = facts.editorPlaytest && guideAmong(facts.activeCards.map(({ id }) => id));
  if (previewed) return previewed;
  const user = facts.userSub();
  return (user && facts.loadedSub() === user && guideAmong(facts.ownedIds())) || null;
}

export interface HelpSessionFacts {
  runMode: Pick<RunMode, 'survival' | 'inferno' | 'versus' | 'coop' | 'practice' | 'demo'>;
  worldKey: string | undefined;
  officialWorldKeys: readonly string[];
  onlineWorld: unknown;
  editorPlaytest: boolean;
}

/** Only the official campaign, played alone and for real, gives help with its secrets. */
export function isOfficialCampaignHelpSession(facts: HelpSessionFacts): boolean {
  const { survival, inferno, versus, coop, practice, demo } = facts.runMode;
  if (survival || inferno || versus || coop || practice || demo) return false;
  if (facts.onlineWorld || facts.editorPlaytest) return false;
  return facts.officialWorldKeys.includes(facts.worldKey ?? '');
}

/** Goggles are of use only to who owns the guide of an official world. */
export const secretGogglesAvailable = (facts: {
  /** Below 0 when the game has no such block. */
  secretGogglesType: number;
  officialCampaign(): boolean;
  ownedGuide(): unknown;
}): boolean => facts.secretGogglesType >= 0 && facts.officialCampaign() && Boolean(facts.ownedGuide());
