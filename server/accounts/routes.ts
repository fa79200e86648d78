/*
 * Registers all account routes and clears out old operations and sessions every hour.
 */
import type { FastifyInstance } from 'fastify';
import type { Services } from '../services';
import { registerFavoriteRoutes } from './favorite-routes';
import { registerProfileRoutes } from './profile-routes';
import { registerProgressRoutes } from './progress-routes';
import { registerSessionRoutes } from './session-routes';

const HOUR_MS = 60 * 60 * 1000;
const OPERATION_MEMORY_MS = 90 * 24 * HOUR_MS;

export function registerAccountRoutes(api: FastifyInstance, services: Services): void {
  const { db, clock } = services;
  registerSessionRoutes(api, services);
  registerProfileRoutes(api, services);
  registerProgressRoutes(api, services);
  registerFavoriteRoutes(api, services);

  services.every(HOUR_MS, async () => {
    // Once its row is gone, an operation id can be claimed anew, so a repeat is recognised for 90
    // days.
    await db
      .deleteFrom('operation')
      .where('at', '<', clock() - OPERATION_MEMORY_MS)
      .execute();
    // This is the end of the refresh token, so a row outlives its access token by far.
    await db.deleteFrom('session').where('expiresAt', '<', clock()).execute();
  });
}
