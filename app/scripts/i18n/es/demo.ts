/**
 * Words the demo's Spanish prompt to press a key and play.
 */
export const demo = {
  'demo.playPrompt': 'PULSA UNA TECLA PARA JUGAR',
} as const;
