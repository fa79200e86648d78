/**
 * Words the Spanish dialog that asks before closing the game.
 */
export const desktop = {
  'desktop.quit.title': 'Salir del juego',
  'desktop.quit.body': '¿Quieres cerrar Quorravel?',
  'desktop.quit.exit': 'Salir',
  'desktop.quit.cancel': 'Cancelar',
} as const;
