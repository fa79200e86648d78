/**
 * Chinese cascade bonus; `{n}` follows the multiplication sign, as in ×3.
 */
export const combo = {
  'combo.cascadeBoost': '连锁奖励 ×{n}',
} as const;
