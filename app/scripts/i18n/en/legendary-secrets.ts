/**
 * Explains in English what a creature in the collection reveals. {creature} and {world} are filled
 * in when the text is shown.
 */
export const legendarySecrets = {
  'legendarySecrets.kicker': 'Secrets revealed',
  'legendarySecrets.body':
    'With {creature} in your collection, you can sense the secrets of {world}. A double chime and a brief sparkle will reveal the hidden positions when you enter a level. Place the right pieces there to uncover its rewards.',
  'legendarySecrets.ok': 'Got it',
} as const;
