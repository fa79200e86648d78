/**
 * The English name of the jackpot for assistive technology.
 */
export const jackpot = {
  'jackpot.aria': 'Jackpot',
} as const;
