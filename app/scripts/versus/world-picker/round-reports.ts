/** The player's two reports of a level, repeated until the service has them or the match is over. */
import type { VersusWorldsBridge } from '../challenges/collaborators';
import { waitForSocialRetry } from '../stream/socket/social-retry';
import { isStillPlaying, type MatchSnapshot } from './picker-rules';

/**
 * Serves both as the action that is sent and as the key under which a delivery is shared.
 */
type ReportAction = 'level_finish' | 'level_complete';

export interface RoundReports {
  reportFinish(level: number): Promise<boolean>;
  reportLevel(level: number, score: number): Promise<boolean>;
  /** What is under way gives up. */
  drop(): void;
}

export function createRoundReports(
  bridge: Pick<VersusWorldsBridge, 'environment' | 'user' | 'send'>,
  current: () => MatchSnapshot | null,
): RoundReports {
  const inFlight = new Map<ReportAction, Promise<boolean>>();
  let life = new bridge.environment.window.AbortController();

  async function deliver(action: ReportAction, challengeId: string, data: object): Promise<boolean> {
    // Held from the start, because `drop` puts a new controller in place: reading `life` again
    // after a wait would miss the abort meant for this delivery.
    const { signal } = life;
    for (let attempt = 0; ; attempt++) {
      const snapshot = current();
      if (signal.aborted || snapshot?.id !== challengeId) return false;
      if (!isStillPlaying(snapshot, bridge.user()?.sub)) return false;
      try {
        await bridge.send(action, challengeId, { data });
        return !signal.aborted;
      } catch (error) {
        if (!(await waitForSocialRetry(bridge.environment, attempt, error, signal))) return false;
      }
    }
  }

  function report(action: ReportAction, fields: object): Promise<boolean> {
    const snapshot = current();
    if (snapshot?.state !== 'started') return Promise.resolve(false);
    // A second report of the same action joins the first, and its own fields are not sent. The
    // round is fixed here too, so a retry repeats the same data.
    const result: Promise<boolean> =
      inFlight.get(action) ??
      deliver(action, snapshot.id, { round: snapshot.match.world.round, ...fields }).finally(() => {
        // After `drop`, a newer report may hold this place, and the late end of an old one must
        // not remove it.
        if (inFlight.get(action) === result) inFlight.delete(action);
      });
    inFlight.set(action, result);
    return result;
  }

  return {
    reportFinish: (level) => report('level_finish', { level }),
    reportLevel: (level, score) => report('level_complete', { level, score: Math.round(score) }),
    drop() {
      // The abort has to come before the replacement, or the deliveries under way would never hear
      // of it.
      life.abort();
      life = new bridge.environment.window.AbortController();
      inFlight.clear();
    },
  };
}
