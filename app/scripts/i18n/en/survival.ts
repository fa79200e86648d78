/**
 * English texts for a survival run. The level message contains a line break that translations
 * should keep, and the drain text brings its own minus sign.
 */
export const survival = {
  'survival.name': 'Survival',
  'survival.levelUp': 'LEVEL {n}\nSURVIVAL',
  'survival.statsTitle': 'STATS',
  'survival.standardTypes': 'STANDARD',
  'survival.specialTypes': 'SPECIAL',
  'survival.hazards': 'EVENTS',
  'survival.hazardHit': '{card}!',
  'survival.hazardIncoming': 'INCOMING ATTACK',
  'survival.parasiteDrain': 'PARASITES -{points}',
  'survival.fallSpeed': 'FALL SPEED',
} as const;
