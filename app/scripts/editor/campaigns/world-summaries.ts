/*
 * Derives what the picker shows and searches from a campaign world: id, level count, names and
 * map. Apart from the id, these accept a world that is undefined or incomplete and fall back to 0,
 * no names or the default map.
 */
import { foldLetters } from '../../rules/search-text';
import type { CampaignWorld, EditorCampaignsDeps } from './types';

export const DEFAULT_MAP = 'assets/levels/community/base/map.png';

export const campaignWorldId = (world: CampaignWorld): string => String(world.worldId ?? world.id);

export const levelCountOf = (world: CampaignWorld | undefined): number =>
  world?.levelCount ?? world?.levels?.length ?? 0;

export const namesOf = (world: CampaignWorld | undefined): (string | undefined)[] =>
  typeof world?.name === 'string' ? [world.name] : Object.values(world?.name ?? {});

export const worldMapUrl = (
  deps: Pick<EditorCampaignsDeps, 'mapUrl'>,
  world: CampaignWorld | undefined,
): string => (world && deps.mapUrl?.(world)) || DEFAULT_MAP;

/** The worlds whose names and creator hold every word of the query. */
export function matchingWorlds(worlds: readonly CampaignWorld[], query: string): CampaignWorld[] {
  // A blank query splits into empty words, which every text includes, so it keeps all worlds. The
  // words may match in any order and across different names.
  const words = foldLetters(query).split(/\s+/);
  return worlds.filter((world) => {
    const text = foldLetters([...namesOf(world), world.creatorName].join(' '));
    return words.every((word) => text.includes(word));
  });
}
