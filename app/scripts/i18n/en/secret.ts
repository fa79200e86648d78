/**
 * English calls for finding a secret and for matching one.
 */
export const secret = {
  'secret.found': 'SECRET FOUND!',
  'secret.match': 'SECRET MATCH!',
} as const;
