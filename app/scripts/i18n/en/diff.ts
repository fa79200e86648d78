/**
 * English names of the difficulty grades, from extreme down to very easy, plus one for unrated.
 */
export const diff = {
  'diff.unrated': 'UNRATED',
  'diff.extreme': 'EXTREME',
  'diff.veryDifficult': 'VERY DIFFICULT',
  'diff.difficult': 'DIFFICULT',
  'diff.medium': 'MEDIUM',
  'diff.easy': 'EASY',
  'diff.veryEasy': 'VERY EASY',
} as const;
