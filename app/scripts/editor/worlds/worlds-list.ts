/*
 * Turns the service's answer into lists that can be used without further checks, and sorts worlds
 * into the tabs. Missing lists become empty, and those for administrators are dropped unless the
 * admin mode is on and the answer bears out the right to it.
 */
import type { UserCampaign } from '../campaigns/types';
import { worldIdOf } from '../document/records';
import type { EditorWorld } from '../document/types';

export const WORLD_CATEGORIES = ['designing', 'approved', 'pending', 'campaign'] as const;
export type WorldCategory = (typeof WORLD_CATEGORIES)[number];

/** The categories that have a tab. */
export const TAB_CATEGORIES = ['designing', 'approved', 'pending'] as const;
export type TabCategory = (typeof TAB_CATEGORIES)[number];

/** What the service lists for a designer. The last three members are for administrators. */
export interface WorldsListAnswer {
  worlds?: EditorWorld[];
  campaigns?: UserCampaign[];
  isAdmin?: boolean;
  campaignWorlds?: EditorWorld[];
  moderationWorlds?: EditorWorld[];
  moderationCampaigns?: UserCampaign[];
}

export interface WorldsList {
  isAdmin: boolean;
  ownWorlds: EditorWorld[];
  /** The designer's own, then those that he moderates. */
  worlds: EditorWorld[];
  campaigns: UserCampaign[];
  campaignWorlds: EditorWorld[];
}

const listOf = <T>(value: T[] | undefined): T[] => (Array.isArray(value) ? value : []);

function firstOfEach<T>(entries: T[], idOf: (entry: T) => string): T[] {
  const seen = new Set<string>();
  // Set.add returns the set, which is truthy, so an entry passes the first time its id is seen. Of
  // ids a, b, a the first a and b remain; a designer's own entry thus wins over the moderated one.
  return entries.filter((entry) => !seen.has(idOf(entry)) && seen.add(idOf(entry)));
}

export function readWorldsList(answer: WorldsListAnswer, adminMode: boolean): WorldsList {
  // A list of campaign worlds, even an empty one, counts as proof as much as the flag does.
  const isAdmin = adminMode && (answer.isAdmin === true || Array.isArray(answer.campaignWorlds));
  const forAdmin = <T>(value: T[] | undefined): T[] => (isAdmin ? listOf(value) : []);
  const ownWorlds = listOf(answer.worlds);
  // Marks copies, so the entries of the answer stay as they came.
  const moderated = forAdmin(answer.moderationCampaigns).map((entry) => ({ ...entry, moderation: true }));
  return {
    isAdmin,
    ownWorlds,
    worlds: firstOfEach([...ownWorlds, ...forAdmin(answer.moderationWorlds)], worldIdOf),
    campaigns: firstOfEach([...listOf(answer.campaigns), ...moderated], (entry) => String(entry.campaignId)),
    campaignWorlds: forAdmin(answer.campaignWorlds),
  };
}

export function categoryOf(world: EditorWorld): TabCategory {
  // Asked first, so a world that is approved but not public still counts as designing.
  if (!world.isPublic) return 'designing';
  return world.approved ? 'approved' : 'pending';
}
