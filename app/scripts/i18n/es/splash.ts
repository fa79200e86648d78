/**
 * Words the splash prompt; `updateSplashPrompt` picks the gamepad text while one is connected.
 */
export const splash = {
  'splash.press': 'Pulsa una tecla para continuar',
  'splash.pressGamepad': 'Pulsa un botón para continuar',
} as const;
