/**
 * English texts for a completed level, alone or against others. The "s" after {n} is the unit, so
 * {n} is a bare number.
 */
export const lc = {
  'lc.title': 'Level complete',
  'lc.bonusTime': 'TIME BONUS',
  'lc.bonusLines': 'LINES BONUS',
  'lc.hint': 'Press a key or click to continue',
  'lc.versusWaiting': 'Waiting for other players…',
  'lc.versusAdvancing': 'Moving to the next level…',
  'lc.versusStarting': 'STARTING IN {n}s',
} as const;
