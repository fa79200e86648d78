/*
 * Puts the online part of the server together: the caller and email lookups, the relay, the
 * challenges, the routes that use them, and last the demo friends. The relay and the challenges
 * need each other, so the order of the steps matters.
 */
import type { FastifyInstance } from 'fastify';
import { type Challenges, createChallenges } from './matches/challenges';
import { registerMatchRoutes } from './matches/routes';
import { MATCH_TIMINGS, type MatchTimings } from './matches/rules/timings';
import { readRunningMatches } from './matches/store';
import { createRelay } from './realtime/relay';
import { registerRealtimeRoutes } from './realtime/routes';
import { playDemoFriends } from './seed/demo-friends';
import type { Services } from './services';
import { createSocialCaller } from './social/caller';
import { createEmailLookup } from './social/email-lookup';
import { registerSocialRoutes } from './social/routes';

/** Everything under `/social`: friends, challenges, and the socket that both tell their news through. */
export async function registerOnlinePlay(
  api: FastifyInstance,
  services: Services,
  timings?: Partial<MatchTimings>,
): Promise<void> {
  const callerOf = createSocialCaller(services);
  const lookUpEmail = createEmailLookup(services);
  const relay = await createRelay(services, {
    loadRunningMatches: () => readRunningMatches(services.db),
    // `challenges` is read when this runs, not when the relay is made, because the relay has to
    // exist first. A call before `createChallenges` has answered would throw a ReferenceError.
    saveRanks: (id) => challenges.saveRanks(id),
  });
  await registerRealtimeRoutes(api, services, relay, callerOf);
  // Given timings replace single defaults; the rest stay.
  const challenges: Challenges = await createChallenges(services, { ...MATCH_TIMINGS, ...timings }, relay);
  registerSocialRoutes(api, services, { relay, callerOf, lookUpEmail });
  registerMatchRoutes(api, services, { challenges, callerOf, lookUpEmail });
  await playDemoFriends(services, challenges);
}
