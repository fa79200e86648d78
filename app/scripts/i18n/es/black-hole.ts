/**
 * Words the notice that a black hole has been stabilized, in Spanish.
 */
export const blackHole = {
  'blackHole.stabilized': 'Agujero negro estabilizado',
} as const;
