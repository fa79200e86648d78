/**
 * Tells in Chinese that the black hole has become stable.
 */
export const blackHole = {
  'blackHole.stabilized': '黑洞已稳定',
} as const;
