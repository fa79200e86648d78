/**
 * Words the level-complete screen in Spanish, including the versus waits; with `n` 5 the countdown
 * reads "COMENZANDO EN 5s".
 */
export const lc = {
  'lc.title': 'Nivel completado',
  'lc.bonusTime': 'BONUS TIEMPO',
  'lc.bonusLines': 'BONUS LÍNEAS',
  'lc.hint': 'PULSA UNA TECLA PARA CONTINUAR',
  'lc.versusWaiting': 'Esperando a los demás jugadores…',
  'lc.versusAdvancing': 'Avanzando al siguiente nivel…',
  'lc.versusStarting': 'COMENZANDO EN {n}s',
} as const;
