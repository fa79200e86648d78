/**
 * Tells the player that the gamepad is gone and the keyboard still works.
 */
export const gamepad = {
  'gamepad.disconnectedTitle': 'Mando desconectado',
  'gamepad.disconnectedSubtitle': 'Vuelve a conectar el mando o sigue con el teclado',
} as const;
