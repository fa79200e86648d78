/*
 * Checks a Steam ticket by asking Steam's web API and turns the answer into an identity. A ticket
 * that Steam turns down gives nothing, while a failed, late or unreadable answer becomes an error
 * that asks to try again.
 */
import { z } from 'zod';
import { tryAgain } from '../http/refusal';
import type { Settings } from '../settings';
import type { Identity, Verifier } from './identity';

export const TICKET_IDENTITY = 'Quorravel';
const TIME_LIMIT_MS = 5000;

/**
 * An answer of any other shape fails to parse and counts as a failure to ask, not as a refusal.
 */
const verdictSchema = z.object({
  response: z.union([
    z.object({ params: z.object({ result: z.string(), steamid: z.string().regex(/^\d{1,20}$/) }) }),
    z.object({ error: z.object({}) }),
  ]),
});

/**
 * The colon keeps these apart from the subs of ID tokens, which can't contain one.
 */
export const steamIdentity = (steamId: string): Identity => ({
  sub: `steam:${steamId}`,
  provider: 'steam',
  email: '',
  name: '',
  picture: '',
});

export function createSteamVerifier({ steamApiKey, steamAppId, steamApiOrigin }: Settings): Verifier {
  async function ask(ticket: string) {
    const query = new URLSearchParams({
      key: steamApiKey,
      appid: steamAppId,
      ticket,
      identity: TICKET_IDENTITY,
    });
    const answer = await fetch(`${steamApiOrigin}/ISteamUserAuth/AuthenticateUserTicket/v1/?${query}`, {
      signal: AbortSignal.timeout(TIME_LIMIT_MS),
    });
    return verdictSchema.parse(await answer.json()).response;
  }

  return async (ticket) => {
    // Lower-case hex only, so `c0ffee` is asked about and `C0FFEE` is refused without a request.
    if (!/^[\da-f]{2,8192}$/.test(ticket)) return undefined;
    // The failure itself stays here: it may quote the address, which holds the key.
    const verdict = await ask(ticket).catch(() => Promise.reject(tryAgain()));
    return 'params' in verdict && verdict.params.result === 'OK'
      ? steamIdentity(verdict.params.steamid)
      : undefined;
  };
}
