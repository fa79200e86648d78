/**
 * English label for a cascade bonus, with {n} as the multiplier.
 */
export const combo = {
  'combo.cascadeBoost': 'CASCADE BONUS ×{n}',
} as const;
