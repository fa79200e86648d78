/**
 * Words the cascade bonus; with `n` 3 it reads "BONUS DE CASCADA ×3".
 */
export const combo = {
  'combo.cascadeBoost': 'BONUS DE CASCADA ×{n}',
} as const;
