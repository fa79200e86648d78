/**
 * Asks in Chinese for any key to start the game.
 */
export const demo = {
  'demo.playPrompt': '按任意键开始游戏',
} as const;
