/*
 * Answers requests for the campaign directly, hands the catalogue, editor, campaign and image
 * routes to their own modules, and sets a recurring job that draws missing covers.
 */
import type { FastifyInstance } from 'fastify';
import type { Services } from '../services';
import { registerCampaignRoutes } from './campaign-routes';
import { registerCatalogueRoutes } from './catalogue-routes';
import { drawMissingCovers } from './covers';
import { registerEditorRoutes } from './editor-routes';
import { registerImageRoutes } from './image-routes';
import { readOfficialCampaign } from './official-campaign';

const COVER_RETRY_MS = 30_000;

/** The official campaign, the community's catalogue, and the editor's side of both. */
export async function registerWorldRoutes(api: FastifyInstance, services: Services): Promise<void> {
  api.get('/campaign', async () => {
    const data = await readOfficialCampaign(services.db);
    // While none is stored, `data` is undefined and JSON leaves it out of the answer.
    return { found: data !== undefined, data };
  });
  registerCatalogueRoutes(api, services);
  registerEditorRoutes(api, services);
  registerCampaignRoutes(api, services);
  // A child scope of its own: hooks and parsers added there don't reach the routes above.
  await api.register(async (scope) => registerImageRoutes(scope, services));
  services.every(COVER_RETRY_MS, () => drawMissingCovers(services));
}
