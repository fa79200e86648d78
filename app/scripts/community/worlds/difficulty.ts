/**
 * Rates how hard a level is by the share of plays that completed it. Under ten plays there is no
 * verdict; otherwise the first threshold above the percentage decides.
 */
export interface DifficultyRating {
  /** Its text is that of `diff.<id>`. */
  id: string;
  css: string;
}

const LEAST_PLAYS = 10;
const UNRATED: DifficultyRating = { id: 'unrated', css: 'diff-unrated' };

/** By the percentage of plays that ended with the level completed. */
export const DIFFICULTY_THRESHOLDS = [
  { below: 5, id: 'extreme', css: 'diff-extreme' },
  { below: 10, id: 'veryDifficult', css: 'diff-very-difficult' },
  { below: 20, id: 'difficult', css: 'diff-difficult' },
  { below: 80, id: 'medium', css: 'diff-medium' },
  { below: 90, id: 'easy', css: 'diff-easy' },
  { below: Number.POSITIVE_INFINITY, id: 'veryEasy', css: 'diff-very-easy' },
] as const;

export function getDifficultyRating(played: number, completed: number): DifficultyRating {
  if (played < LEAST_PLAYS) return UNRATED;
  const percentage = (completed / played) * 100;
  // Bounds are exclusive and must ascend: 1 completion in 10 plays is 10, not below 10, so it
  // gives 'difficult'.
  const { id, css } = DIFFICULTY_THRESHOLDS.find(({ below }) => percentage < below) ?? UNRATED;
  return { id, css };
}
