/**
 * Words the creator's hint, with separate prompts for keyboard and gamepad.
 */
export const creatorHint = {
  'creatorHint.title': 'CONSEJO DEL CREADOR',
  'creatorHint.pressKey': 'PULSA UNA TECLA PARA CONTINUAR',
  'creatorHint.pressButton': 'PULSA UN BOTÓN PARA CONTINUAR',
} as const;
