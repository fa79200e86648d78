/**
 * The jackpot's Chinese name, under an aria key.
 */
export const jackpot = {
  'jackpot.aria': '大奖',
} as const;
