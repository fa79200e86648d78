/*
 * Turns a record of the DOS game into a pending high score. A record that fails the check, or any
 * while the administrators' mode is active, is refused before the store is touched. Otherwise the
 * name is chosen, gaps are filled, and the entry is queued before the sync begins. True means that
 * it was queued, not that it has arrived.
 */
import type { HighscoreStore } from '../rankings/record-types';
import { classicEstimatedDurationSeconds } from '../rules/classic/estimated-duration';
import { isClassicRecord } from './classic-record';

export interface ClassicRecordSubmissionDeps {
  store: Pick<HighscoreStore, 'queuePendingHighscore' | 'syncPendingHighscores'>;
  /** Empty when nobody is signed in. */
  getUser(): object | null | undefined;
  currentPublicName(): string;
  translate(key: string): string;
  isAdminModeActive(): boolean;
}

/** Decides whose a DOS record is, and queues it for the hall of fame. False when it is refused. */
export function createClassicRecordSubmission(
  deps: ClassicRecordSubmissionDeps,
): (record: unknown) => boolean {
  const anonymousName = (initials: string) =>
    deps.translate('community.anonymous') + (initials ? ` (${initials})` : '');

  return function submitClassicRecord(record) {
    if (!isClassicRecord(record) || deps.isAdminModeActive()) return false;
    const { player, score, world, level, initials, cause, durationSeconds } = record;
    // The account's name goes to player 1 alone; player 2 is anonymous even while somebody is
    // signed in.
    const anonymous = player === 2 || !deps.getUser();
    // A cause that is missing or 'unknown' is queued as 'overflow'. A duration of 0 is kept, and
    // only a missing one is estimated.
    deps.store.queuePendingHighscore(
      {
        worldId: 'classic',
        score,
        world,
        level,
        cause: cause && cause !== 'unknown' ? cause : 'overflow',
        durationSeconds: durationSeconds ?? classicEstimatedDurationSeconds(world, level),
        name: anonymous ? anonymousName(initials) : deps.currentPublicName(),
      },
      { anonymous },
    );
    void deps.store.syncPendingHighscores();
    return true;
  };
}
