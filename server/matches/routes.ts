/*
 * Offers the challenges to clients over HTTP, with a GET for the inbox and a POST for the actions.
 * A POST identifies the caller, parses the body, checks whether this caller is bound to certain
 * matches, and leaves the rest to answer, which picks the operation by the action.
 */
import type { FastifyInstance } from 'fastify';
import type { z } from 'zod';
import type { ChallengeInbox } from '../../app/scripts/rules/wire/challenge';
import type { Player } from '../../app/scripts/rules/wire/social';
import { notFound, parse, unauthorized } from '../http/refusal';
import type { Services } from '../services';
import type { OnlineCaller, SocialCaller } from '../social/caller';
import type { EmailLookup } from '../social/email-lookup';
import { readPlayers } from '../social/players';
import { readRelationships } from '../social/relationships';
import { showPlayer } from '../social/visibility';
import { busy, type Challenges } from './challenges';
import { challengeRequest } from './schemas';

export interface MatchRouteDeps {
  challenges: Challenges;
  callerOf: SocialCaller;
  lookUpEmail: EmailLookup;
}

/** Turning down an invitation stays possible. A 401 would end the match that is being played. */
function refuseOtherMatches({ onlyFor }: OnlineCaller, body: z.output<typeof challengeRequest>): void {
  // Callers without onlyFor are not limited. For the others, bodies without a challengeId pass,
  // but create carries one, so opening a room under a new id is refused as well.
  if (!onlyFor || !('challengeId' in body) || body.action === 'decline') return;
  if (!onlyFor.matchIds.includes(body.challengeId)) throw onlyFor.isPlaying ? busy() : unauthorized();
}

export function registerMatchRoutes(
  api: FastifyInstance,
  { db, clock }: Services,
  deps: MatchRouteDeps,
): void {
  const { challenges, callerOf, lookUpEmail } = deps;

  async function resolveEmail(sub: string, email: string): Promise<Player> {
    const id = await lookUpEmail(sub, email);
    if (!id) throw notFound('PLAYER_NOT_FOUND');
    const [known] = await readPlayers(db, [id], clock());
    // True because the caller has just found this player by address; inviteGuest passes on the
    // same fact from knownByEmail.
    return showPlayer(known, (await readRelationships(db, sub)).get(id), true);
  }

  /** Counted like any other look-up, or invitations would be a way to try addresses without end. */
  async function confirmEmails(sub: string, guests: string[], emails: Record<string, string> = {}) {
    const confirmed: string[] = [];
    for (const [id, email] of Object.entries(emails)) {
      // Guests are checked first, so no look-up is spent on others: with guests p1 and p2 and
      // addresses for p1 and p3, only p1 is looked up. An address that leads to somebody else is
      // left out without an error, and the guest then counts as one whose address isn't known.
      if (guests.includes(id) && (await lookUpEmail(sub, email)) === id) confirmed.push(id);
    }
    return confirmed;
  }

  async function answer(sub: string, body: z.output<typeof challengeRequest>) {
    switch (body.action) {
      case 'reset':
        return { ignoredIds: await challenges.reset(sub) };
      case 'resolve_email':
        return { user: await resolveEmail(sub, body.targetEmail) };
      case 'create': {
        const knownByEmail = await confirmEmails(sub, body.participants, body.participantEmails);
        return { challenge: await challenges.create(sub, body.challengeId, { ...body, knownByEmail }) };
      }
      default:
        return { challenge: await challenges.act(sub, body.challengeId, body) };
    }
  }

  api.get('/social/challenges', async (request): Promise<ChallengeInbox> => {
    const { sub } = await callerOf(request);
    // The clock is read after the inbox is ready, so the time spent on the database doesn't make
    // serverTimeMs stale.
    return { ...(await challenges.inbox(sub)), serverTimeMs: clock() };
  });

  api.post('/social/challenges', async (request) => {
    const caller = await callerOf(request);
    const body = parse(challengeRequest, request.body);
    refuseOtherMatches(caller, body);
    return { ...(await answer(caller.sub, body)), serverTimeMs: clock() };
  });
}
