/**
 * Announces classic mode in Chinese; the line for going on carries a key cap as markup.
 */
export const classicUnlock = {
  'classicUnlock.title': '经典模式已解锁',
  'classicUnlock.body':
    '你完成了第一个世界，而你在 Quorravel 中的故事才刚刚开始。这张卡牌为你打开经典模式的大门：那款 90 年代的原版游戏，一切开始的地方。我们历史中的一小块，如今也属于你。',
  'classicUnlock.continueGamepad': '按 <span class="keycap">A</span> 继续',
} as const;
