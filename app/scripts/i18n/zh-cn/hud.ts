/**
 * Short Chinese labels for score, level, time, rank and items during play.
 */
export const hud = {
  'hud.score': '分数',
  'hud.level': '关卡',
  'hud.world': '世界',
  'hud.finalChallenge': '最终挑战',
  'hud.next': '下一个',
  'hud.time': '时间',
  'hud.rank': '排名',
  'hud.unranked': '未上榜',
  'hud.items': '道具',
} as const;
