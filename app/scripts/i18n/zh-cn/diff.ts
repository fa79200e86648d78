/**
 * Chinese difficulty names from very easy to extreme, and one for unrated.
 */
export const diff = {
  'diff.unrated': '未评级',
  'diff.extreme': '极难',
  'diff.veryDifficult': '很难',
  'diff.difficult': '困难',
  'diff.medium': '中等',
  'diff.easy': '简单',
  'diff.veryEasy': '很简单',
} as const;
