/**
 * Holds the Spanish heading shared by helper messages.
 */
export const helper = {
  'helper.kicker': 'AYUDA',
} as const;
