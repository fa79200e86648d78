/**
 * Introduces XP in Chinese: matching blocks fills the bar, and a full bar brings an upgrade card.
 */
export const xpIntro = {
  'xpIntro.kicker': '经验值',
  'xpIntro.title': '赚取 XP，获得升级',
  'xpIntro.body': 'XP 就是经验值，连接相同方块即可获得。填满经验条后，可以选择一张升级卡。',
  'xpIntro.advice': '连接 3 个或 4+ 个方块能获得更多 XP。骷髅给得更多！',
  'xpIntro.simple': '配对',
  'xpIntro.double': '三连',
  'xpIntro.triple': '四连',
  'xpIntro.skulls': '骷髅四连',
} as const;
