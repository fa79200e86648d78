/**
 * Holds the one English message for a stabilized black hole.
 */
export const blackHole = {
  'blackHole.stabilized': 'Black hole stabilized',
} as const;
