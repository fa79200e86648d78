/*
 * Sifts the reports of a run and passes on those that count. Each handler asks first whether the
 * game supports that kind of event and the play isn't a custom one. Finishes and records are then
 * checked and remembered by sequence in the visit, so a repeat is dropped. What is passed on isn't
 * waited for, and a failure ends in the console.
 */
import { awardClassicPortal, isClassicFinish, isClassicRecord } from '../classic-record';
import type { Stage, VisitState } from './stage-types';

/** Turns what a run reports into achievements and high scores. A test play earns nothing. */
export interface RunReports {
  gameFinished(result: unknown): void;
  record(record: unknown): void;
  portalCompleted(portal: unknown): void;
}

async function logFailure(message: string, step: () => unknown): Promise<void> {
  try {
    // Awaited inside the try, so a throw and a rejected promise are both caught, and callers can
    // let the result go.
    await step();
  } catch (failure) {
    console.error(message, failure);
  }
}

export function createRunReports({ deps, portalAchievements }: Stage, visit: VisitState): RunReports {
  const { achievements } = deps;
  const counts = (support: `supports${'Finish' | 'Record' | 'Portal'}Events`) =>
    !visit.customPlay && visit.game?.[support] === true;

  return {
    gameFinished(result) {
      if (!counts('supportsFinishEvents') || !isClassicFinish(result)) return;
      if (visit.finishedGames.has(result.sequence)) return;
      // Marked before the score is submitted, so a submission that fails isn't tried again when
      // the same finish is reported.
      visit.finishedGames.add(result.sequence);
      // The achievement goes to the visit's owner in any case, but the score only while the scope
      // is still that owner's. Without an owner the score is submitted all the same.
      const owner = visit.achievementOwner;
      if (owner) achievements?.recordClassicGameFinished(owner);
      // Whoever has signed in since then didn't play this game.
      if (owner && achievements?.scope() !== owner) return;
      void logFailure('Classic terminal score submission failed', () =>
        deps.onRecord({ ...result, player: 1, initials: '' }),
      );
    },
    record(record) {
      if (!counts('supportsRecordEvents') || !isClassicRecord(record) || visit.records.has(record.sequence))
        return;
      // Player 1's score comes with the end of the game.
      if (record.player === 1 && counts('supportsFinishEvents')) return;
      // Reached only by records that are passed on; one of player 1 that the finish stands for has
      // returned above and isn't remembered.
      visit.records.add(record.sequence);
      void logFailure('Classic record submission failed', () => deps.onRecord(record));
    },
    portalCompleted(portal) {
      if (!counts('supportsPortalEvents')) return;
      void logFailure('Classic portal achievement failed', () =>
        awardClassicPortal(portalAchievements(), portal),
      );
    },
  };
}
