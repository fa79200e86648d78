/**
 * Explains secrets in Chinese; `{creature}` and `{world}` must both stay.
 */
export const legendarySecrets = {
  'legendarySecrets.kicker': '秘密揭晓',
  'legendarySecrets.body':
    '收藏了{creature}之后，你就能感应到{world}的秘密。进入关卡时，两声铃响和一闪而过的光芒会标出隐藏的位置。把正确的方块放到那里，就能获得奖励。',
  'legendarySecrets.ok': '知道了',
} as const;
