/*
 * Answers which country the caller is in, readable by pages of any origin, or refuses with a 503.
 */
import type { FastifyInstance } from 'fastify';
import { Refusal } from '../http/refusal';
import type { Services } from '../services';

export function registerCountryRoute(api: FastifyInstance, { outside }: Services): void {
  api.get('/country', async (_request, reply) => {
    reply.header('access-control-allow-origin', '*');
    const country = await outside.findCountry();
    // An empty string is a good answer, for an unknown country, so only `undefined` is a failure.
    if (country === undefined)
      throw new Refusal(503, 'COUNTRY_UNAVAILABLE', 'Countries cannot be looked up right now.');
    return { country };
  });
}
