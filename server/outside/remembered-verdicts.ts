import type { Clock } from '../services';
import type { Identity, Verifier } from './identity';

const KEPT_VERDICTS = 20_000;

/** Asks once for a credential that comes in parallel or again within `lifeMs`. Failures to ask aren't kept. */
export function rememberVerdicts(verify: Verifier, lifeMs: number, clock: Clock): Verifier {
  const verdicts = new Map<string, { until: number; verdict: Promise<Identity | undefined> }>();
  return (credential) => {
    const now = clock();
    for (const [oldest, { until }] of verdicts) {
      if (until > now && verdicts.size < KEPT_VERDICTS) break;
      verdicts.delete(oldest);
    }
    const known = verdicts.get(credential);
    if (known) return known.verdict;
    const verdict = verify(credential);
    verdicts.set(credential, { until: now + lifeMs, verdict });
    verdict.catch(() => verdicts.delete(credential));
    return verdict;
  };
}
