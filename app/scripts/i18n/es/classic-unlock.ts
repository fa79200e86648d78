/**
 * Tells the player in Spanish that finishing the first world opened Classic. The gamepad prompt
 * carries key cap markup, so it has to be inserted as HTML; as plain text its tags would show.
 */
export const classicUnlock = {
  'classicUnlock.title': 'MODO CLASSIC DESBLOQUEADO',
  'classicUnlock.body':
    'Has completado tu primer mundo y tu lugar en la historia de Quorravel no ha hecho más que empezar. Esta carta abre la puerta de Classic: el juego original de los 90, donde empezó todo. Un pedacito de nuestra historia que ahora también es tuya.',
  'classicUnlock.continueGamepad': 'PULSA <span class="keycap">A</span> PARA CONTINUAR',
} as const;
