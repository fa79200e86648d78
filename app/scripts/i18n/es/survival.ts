/**
 * Words survival mode in Spanish. The level-up text holds a line break, which needs styling that
 * keeps it, and the parasite text brings its own minus, so `points` comes unsigned.
 */
export const survival = {
  'survival.name': 'Supervivencia',
  'survival.levelUp': 'NIVEL {n}\nSUPERVIVENCIA',
  'survival.statsTitle': 'PROGRESO',
  'survival.standardTypes': 'ESTÁNDAR',
  'survival.specialTypes': 'ESPECIALES',
  'survival.hazards': 'EVENTOS',
  'survival.hazardHit': '¡{card}!',
  'survival.hazardIncoming': 'ATAQUE EN CAMINO',
  'survival.parasiteDrain': 'PARÁSITOS -{points}',
  'survival.fallSpeed': 'VELOCIDAD DE CAÍDA',
} as const;
