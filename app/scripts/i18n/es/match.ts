/**
 * Labels matches by block count, the number in the key matching the text.
 */
export const match = {
  'match.blocks2': '×2',
  'match.blocks3': '×3',
  'match.blocks4': '×4',
} as const;
