import type { Services } from '../services';
import { findByEmail } from './players';

const LOOKUPS_A_MINUTE = 10;
const MINUTE_MS = 60_000;

/** The id of the player with this address. */
export type EmailLookup = (askerSub: string, email: string) => Promise<string | undefined>;

/** Who asks too often finds nobody. A 429 would also hold up the client's `accept` and `start`. */
export function createEmailLookup({ db, clock, every }: Services): EmailLookup {
  const askedAt = new Map<string, number[]>();
  const recent = (sub: string): number[] =>
    (askedAt.get(sub) ?? []).filter((time) => time > clock() - MINUTE_MS);
  every(MINUTE_MS, async () => {
    for (const sub of askedAt.keys()) if (recent(sub).length === 0) askedAt.delete(sub);
  });
  return async (askerSub, email) => {
    const times = recent(askerSub);
    if (times.length >= LOOKUPS_A_MINUTE) return undefined;
    askedAt.set(askerSub, [...times, clock()]);
    return findByEmail(db, email);
  };
}
