import type { Services } from '../services';
import type { LeaseBook } from './leases';
import type { MatchTimings } from './rules/timings';
import { applyReturn } from './rules/transition';
import { recordOf, updateChallenge } from './store';

/** Notices when the process stood still, the database was gone or the service was started anew. */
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
): AbsenceWatch {
  let sweptAt = -Infinity;
  let ending: Promise<void> | undefined;

  async function comeBack(now: number): Promise<void> {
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
        await updateChallenge(tx, record, applyReturn(record, now), { now, timings });
      }
    });
    sweptAt = now;
  }

  return {
    async end() {
      const now = clock();
      if (now <= sweptAt + timings.absenceMs) return;
      ending ??= comeBack(now).finally(() => {
        ending = undefined;
      });
      await ending;
    },
    noteSweep(startedAt) {
      sweptAt = Math.max(sweptAt, startedAt);
    },
  };
}
