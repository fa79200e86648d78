/**
 * Chinese score label, with its full-width colon as part of the text.
 */
export const overlay = {
  'overlay.score': '分数：',
} as const;
