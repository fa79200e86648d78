import type { FastifyRequest } from 'fastify';
import { decodeJwt } from 'jose';
import type { Caller } from '../accounts/callers';
import { isPlayingIn, isSeenThrough, RESULT_MS } from '../matches/grace';
import { readOpen } from '../matches/store';
import type { Services } from '../services';

const REMEMBER_MS = 5 * 60_000;

export interface OnlineCaller extends Caller {
  /** Whoever shows a token that ran out may see these matches through, and enter no other. */
  onlyFor?: { matchIds: string[]; isPlaying: boolean };
}

export type SocialCaller = (request: FastifyRequest) => Promise<OnlineCaller>;

export function createSocialCaller({ callers, db, clock, every }: Services): SocialCaller {
  /** Checking a signature is the dearest part of a heartbeat, and nothing revokes an ID token before its end. */
  const verified = new Map<string, { caller: Caller; until: number }>();
  every(REMEMBER_MS, async () => {
    for (const [header, { until }] of verified) if (until <= clock()) verified.delete(header);
  });

  /** A 401 would drop the player's match, so a token that ran out during it serves until the result has been seen. */
  async function findMatches(sub: string, expiredAt: number): Promise<OnlineCaller['onlyFor']> {
    const now = clock();
    const matches = (await readOpen(db, sub, now, now - RESULT_MS)).filter((record) =>
      isSeenThrough(record, sub, expiredAt),
    );
    return matches.length > 0
      ? {
          matchIds: matches.map(({ challenge }) => challenge.id),
          isPlaying: matches.some((record) => isPlayingIn(record, sub)),
        }
      : undefined;
  }

  return async (request) => {
    const { authorization = '' } = request.headers;
    const known = verified.get(authorization);
    if (known && clock() < known.until) return known.caller;
    let onlyFor: OnlineCaller['onlyFor'];
    const caller = await callers.player(request, async (sub, expiredAt) => {
      onlyFor = await findMatches(sub, expiredAt);
      return onlyFor !== undefined;
    });
    if (onlyFor) return { ...caller, onlyFor };
    const token = /^Bearer (\S+)$/.exec(authorization)?.[1];
    if (token) {
      const until = Math.min(clock() + REMEMBER_MS, (decodeJwt(token).exp ?? 0) * 1000);
      verified.set(authorization, { caller, until });
    }
    return caller;
  };
}
