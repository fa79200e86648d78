/*
 * Derives the editor, statistics and campaign addresses from the one service origin, adds them to
 * the ports and builds the campaign runtime over the result.
 */
import { createCampaignRuntimeComposition } from '../../../campaign/campaign-runtime-composition';
import type { CampaignRuntimeParts } from '../../../campaign/campaign-runtime-parts';
import { extendPorts } from '../../../runtime/extend-ports';
import { API_ORIGIN } from '../../../runtime/service-origins';
import type { CampaignDataAssembly, CampaignDataAssemblyPorts } from '../../ports/campaign-data';

/** The campaign's data, its levels and the player's progress in them. Loads nothing by itself. */
export function createCampaignDataAssembly(
  api: CampaignDataAssemblyPorts,
  parts: CampaignRuntimeParts,
): CampaignDataAssembly {
  const EDITOR_API = API_ORIGIN;
  const STATS_API = `${EDITOR_API}/stats`;
  const CAMPAIGN_API = `${EDITOR_API}/campaign`;
  const ports = extendPorts(api, { EDITOR_API, STATS_API, CAMPAIGN_API });
  // CAMPAIGN_API goes to the runtime and isn't added here. The two addresses come last, so they
  // win over members of the same name.
  return { ...createCampaignRuntimeComposition(ports, parts), EDITOR_API, STATS_API };
}
