/**
 * The Chinese word that heads a hint.
 */
export const helper = {
  'helper.kicker': '提示',
} as const;
