import type { FastifyInstance } from 'fastify';
import { registerAccountRoutes } from './accounts/routes';
import { registerClassicRoutes } from './classic/routes';
import { registerCounterRoutes } from './counters/routes';
import { registerErrorLogRoutes } from './error-log/routes';
import type { MatchTimings } from './matches/rules/timings';
import { registerOnlinePlay } from './online-play';
import { registerCountryRoute } from './outside/country-route';
import { registerRatingRoutes } from './scores/rating-routes';
import { registerRecordRoutes } from './scores/record-routes';
import type { Services } from './services';
import { registerWorldRoutes } from './worlds/routes';

/** Every subject of the service adds its routes and chores here. */
export async function registerSubjects(
  api: FastifyInstance,
  services: Services,
  timings?: Partial<MatchTimings>,
): Promise<void> {
  registerAccountRoutes(api, services);
  registerRecordRoutes(api, services);
  registerRatingRoutes(api, services);
  registerCounterRoutes(api, services);
  registerErrorLogRoutes(api, services);
  registerClassicRoutes(api, services);
  registerCountryRoute(api, services);
  await registerWorldRoutes(api, services);
  await registerOnlinePlay(api, services, timings);
}
