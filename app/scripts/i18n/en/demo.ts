/**
 * The English prompt that invites a player to leave the demo.
 */
export const demo = {
  'demo.playPrompt': 'PRESS ANY KEY TO PLAY',
} as const;
