import type { Relay } from '../realtime/relay';
import type { Services } from '../services';
import type { LeaseBook } from './leases';
import type { MatchTimings } from './rules/timings';
import { applyReturn } from './rules/transition';
import { recordOf, updateChallenge } from './store';

/**
 * Notices when the process stood still, the database was gone or the service was started anew, and when another
 * process stands still: its players' heartbeats wait there.
 */
export interface AbsenceWatch {
  /**
   * After an absence, gives the players their time anew. To be awaited before anything is judged: what they sent
   * meanwhile was lost or still waits to be read.
   */
  end(): Promise<void>;
  /** The deadlines were looked at. */
  noteSweep(startedAt: number): void;
}

export function createAbsenceWatch(
  { database, clock }: Services,
  timings: MatchTimings,
  leases: Pick<LeaseBook, 'renewAll'>,
  relay: Pick<Relay, 'reportSweep' | 'lastLostProcess'>,
): AbsenceWatch {
  let sweptAt = -Infinity;
  let returnedAt = -Infinity;
  let ending: Promise<void> | undefined;

  async function comeBack(now: number, forgivenUntil: number): Promise<void> {
    await leases.renewAll(now);
    await database.transaction(async (tx) => {
      const running = tx
        .selectFrom('challenge')
        .select('document')
        .where('state', '=', 'started')
        // In one order, since another process may do the same at this moment.
        .orderBy('id');
      for (const row of await database.forUpdate(running).execute()) {
        const record = recordOf(row);
        await updateChallenge(tx, record, applyReturn(record, now, forgivenUntil), { now, timings });
      }
    });
    sweptAt = now;
    returnedAt = now;
  }

  return {
    async end() {
      const now = clock();
      const wasAway = now > sweptAt + timings.absenceMs;
      const lostAnother = relay.lastLostProcess(timings.absenceMs) + timings.absenceMs > returnedAt;
      if (!wasAway && !lostAnother) return;
      const forgivenMs = lostAnother ? timings.forgivenLongMs : timings.forgivenMs;
      ending ??= comeBack(now, now + forgivenMs).finally(() => {
        ending = undefined;
      });
      await ending;
    },
    noteSweep(startedAt) {
      sweptAt = Math.max(sweptAt, startedAt);
      relay.reportSweep();
    },
  };
}
