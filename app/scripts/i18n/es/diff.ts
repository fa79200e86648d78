/**
 * Names the difficulty ratings in Spanish, from extreme down to very easy, plus a label for
 * unrated.
 */
export const diff = {
  'diff.unrated': 'SIN VALORAR',
  'diff.extreme': 'EXTREMO',
  'diff.veryDifficult': 'MUY DIFÍCIL',
  'diff.difficult': 'DIFÍCIL',
  'diff.medium': 'MEDIO',
  'diff.easy': 'FÁCIL',
  'diff.veryEasy': 'MUY FÁCIL',
} as const;
