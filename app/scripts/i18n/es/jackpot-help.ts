/**
 * Explains the jackpot in Spanish. Its factor and percentages are plain prose, so they must be
 * kept in step with the scoring rules by hand.
 */
export const jackpotHelp = {
  'jackpotHelp.kicker': 'AYUDA',
  'jackpotHelp.body':
    'Alinea tres símbolos iguales. Si fallas, conservas los puntos del enlace; un trío distinto del bloque de arriba suma puntos, y si coincide con él los multiplica por 10. Una calavera te roba el 5% de la puntuación, dos te roban el 10% y tres te dan un +10%. La Suerte activa puede librarte de las calaveras.',
} as const;
