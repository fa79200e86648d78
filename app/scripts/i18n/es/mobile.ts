/**
 * Asks the player in Spanish to use a computer or tablet.
 */
export const mobile = {
  'mobile.wall': 'Juega desde un ordenador o tablet',
} as const;
