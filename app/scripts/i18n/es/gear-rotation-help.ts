/**
 * Explains manual rotation in Spanish. The keys and the 90° clockwise turn are written into the
 * sentence, so changed controls need a new wording here.
 */
export const gearRotationHelp = {
  'gearRotationHelp.kicker': 'AYUDA',
  'gearRotationHelp.title': 'Rotación manual',
  'gearRotationHelp.body':
    'Pulsa W, ↑, Y o el botón derecho del ratón mientras cae un bloque para girarlo 90° a la derecha. Los bloques girados llevan una muesca y solo se enlazan con bloques en la misma orientación.',
} as const;
