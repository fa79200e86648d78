import type { FastifyRequest } from 'fastify';
import { decodeJwt } from 'jose';
import type { Caller } from '../accounts/callers';
import { findPlayer, isAlive } from '../matches/rules/record';
import { readOpen } from '../matches/store';
import type { Services } from '../services';

const REMEMBER_MS = 5 * 60_000;

export type SocialCaller = (request: FastifyRequest) => Promise<Caller>;

export function createSocialCaller({ callers, db, clock, every }: Services): SocialCaller {
  /** Checking a signature is the dearest part of a heartbeat, and nothing revokes an ID token before its end. */
  const verified = new Map<string, { caller: Caller; until: number }>();
  every(REMEMBER_MS, async () => {
    for (const [header, { until }] of verified) if (until <= clock()) verified.delete(header);
  });

  /** A 401 would drop the player's match, so a token that ran out during it serves while they are alive in it. */
  const isPlayingSince = async (sub: string, expiredAt: number): Promise<boolean> =>
    (await readOpen(db, sub, clock())).some(({ challenge }) => {
      const player = findPlayer(challenge, sub);
      return (
        challenge.state === 'started' && (challenge.startedAt ?? 0) <= expiredAt && player && isAlive(player)
      );
    });

  return async (request) => {
    const { authorization = '' } = request.headers;
    const known = verified.get(authorization);
    if (known && clock() < known.until) return known.caller;
    const caller = await callers.player(request, isPlayingSince);
    const token = /^Bearer (\S+)$/.exec(authorization)?.[1];
    if (token) {
      const until = Math.min(clock() + REMEMBER_MS, (decodeJwt(token).exp ?? 0) * 1000);
      verified.set(authorization, { caller, until });
    }
    return caller;
  };
}
