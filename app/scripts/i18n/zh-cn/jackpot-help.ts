/**
 * Chinese rules for lining up three symbols, with rewards and skull penalties.
 */
export const jackpotHelp = {
  'jackpotHelp.kicker': '玩法说明',
  'jackpotHelp.body':
    '让三个图案对齐。没对上时，保留原来的连接得分；对上的图案与上方方块不同，会增加分数，相同则分数 ×10。一个骷髅会偷走你 5% 的分数，两个偷走 10%，三个则奖励 +10%。生效中的好运卡可以挡住骷髅的惩罚。',
} as const;
