/**
 * Holds the one English heading that stands over a hint.
 */
export const helper = {
  'helper.kicker': 'HINT',
} as const;
