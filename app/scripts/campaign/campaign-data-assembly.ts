/*
 * Derives the backend addresses from one origin, adds them to the caller's ports and composes the
 * campaign runtime from the result.
 */
import type { CampaignDataAssembly, CampaignDataAssemblyPorts } from '../app/ports/campaign-data';
import { extendPorts } from '../app/ports/extend-ports';
import { API_ORIGIN } from '../app/service-origins';
import { createCampaignRuntimeComposition } from './campaign-runtime-composition';
import type { CampaignRuntimeParts } from './campaign-runtime-parts';

/** The campaign's data, its levels and the player's progress in them. Loads nothing by itself. */
export function createCampaignDataAssembly(
  api: CampaignDataAssemblyPorts,
  parts: CampaignRuntimeParts,
): CampaignDataAssembly {
  const EDITOR_API = API_ORIGIN;
  const STATS_API = `${EDITOR_API}/stats`;
  const CAMPAIGN_API = `${EDITOR_API}/campaign`;
  const ports = extendPorts(api, { EDITOR_API, STATS_API, CAMPAIGN_API });
  // The addresses stand last, so they win over members of the same name; `CAMPAIGN_API` reaches
  // the composition through the ports only.
  return { ...createCampaignRuntimeComposition(ports, parts), EDITOR_API, STATS_API };
}
