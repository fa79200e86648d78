/*
 * Holds back rule changes until 220 ms pass without a new one, then passes the latest to the
 * hosted challenge. The queue has one place, so a newer change replaces an older unsent one.
 */
import type { VersusRules } from '../../../rules/versus/versus-rules';
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import type { VersusChallenges } from '../../challenges/challenge-types';

const QUIET_MS = 220;

export interface RuleSyncDeps {
  environment: Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'>;
  challenges(): Pick<VersusChallenges, 'hosted' | 'configure'>;
}

/** Tells an open room the host's rules: the last of a burst of changes, one request at a time. */
export interface RuleSync {
  schedule(rules: VersusRules): void;
  discard(): void;
}

export function createRuleSync({ environment, challenges }: RuleSyncDeps): RuleSync {
  let queued: VersusRules | null = null;
  let timer: TimerHandle | null = null;
  let sending = false;

  function flushIn(delayMs: number): void {
    environment.cancelTimeout(timer);
    timer = environment.startTimeout(() => void flush(), delayMs);
  }

  async function flush(): Promise<void> {
    // While a request runs the queue is left alone; the end of that request looks at it again.
    if (sending || !queued) return;
    const rules = queued;
    const hosted = challenges().hosted();
    queued = null;
    // The queue is already emptied here, so rules for a room that is past waiting are dropped.
    if (hosted?.state !== 'waiting' || !hosted.preflight) return;
    sending = true;
    try {
      await challenges().configure(rules);
    } finally {
      sending = false;
      if (queued && challenges().hosted()?.preflight) flushIn(0);
    }
  }

  return {
    schedule(rules) {
      if (!challenges().hosted()?.preflight) return;
      queued = rules;
      flushIn(QUIET_MS);
    },

    discard() {
      environment.cancelTimeout(timer);
      // A request that is already running goes on, but nothing is left to follow it.
      queued = timer = null;
    },
  };
}
